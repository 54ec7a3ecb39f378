/*
 * Carries a wristband's arm and calls through saving, and on arrival in a scene group makes the
 * band match the goal. While someone wears one, the saved properties read from the live band;
 * otherwise they give back what was last loaded. Arrived spawns a band from those loaded values,
 * or destroys one whose goal is not completed.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Who was given a wristband wears it on later visits, too, on the same arm, and misses no call.</summary>
public class WristbandKeeper : ChangesUnnoticed
{
    [Authored] private GoalData goalWhenGiven;
    [Authored] private WristbandController wristbandPrefab;

    private Handedness savedSide = Handedness.Left;
    private string[] savedCalls = [], savedWaiting = []; // where their sounds are kept

    [SaveAndLoad]
    private Handedness Side
    {
        get => WristbandUser.Wearer is { } wearer ? wearer.Get<HandController>().Handedness : savedSide;
        set => savedSide = value;
    }

    [SaveAndLoad]
    private string[] Calls
    {
        get => WristbandUser.Wearer is { } wearer ? PathsOf(wearer.Band.Viewed) : savedCalls;
        set => savedCalls = value ?? [];
    }

    /// <summary>They rang, and nobody heard them to their end.</summary>
    [SaveAndLoad]
    private string[] WaitingCalls
    {
        // A call broken off midway is saved in both lists: SpeakNext adds it to the viewed ones as
        // it starts, and Pending keeps it until WasHeard. So it rings again after loading.
        get => WristbandUser.Wearer is { } wearer ? PathsOf(wearer.Band.Pending) : savedWaiting;
        set => savedWaiting = value ?? [];
    }

    private static string[] PathsOf(SoundClip[] calls) => Array.ConvertAll(calls, static c => c.AssetPath);
    private static SoundClip[] Load(string[] paths) => [.. paths.Select(Assets.Load<SoundClip>).Where(static c => c is not null)];

    protected override void OnEnabled()
    {
        base.OnEnabled();
        MultiSceneController.Instance.OnSceneGroupTransitionSettlingTimeBegan += Arrived;
    }

    protected override void OnDisabled()
    {
        MultiSceneController.Instance?.OnSceneGroupTransitionSettlingTimeBegan -= Arrived;
        base.OnDisabled();
    }

    private void Arrived(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        var wearer = WristbandUser.Wearer;
        bool isOwned = GoalManager.Instance.IsGoalCompleted(goalWhenGiven);
        // Owned and worn, or neither: nothing to do. Past this line, not owned means that there is
        // a wearer.
        if (isOwned == (wearer is not null)) return;

        if (!isOwned)
        {
            Destroy(wearer.Band.SceneObject);
            return;
        }
        var hand = Rig.Hands.FirstOrDefault(h => h.Handedness == savedSide) ?? Rig.Hands[0];
        var band = SpawnUtils.SpawnFromTemplate(wristbandPrefab, hand.Transform.Position, Quaternion.Identity);
        // Before the band is attached it has no hand, so the waiting calls are queued without a
        // buzz; PutOn starts it.
        band.Remember(Load(savedCalls), Load(savedWaiting));
        hand.Get<WristbandUser>().AttachExistingWristband(band);
    }
}
