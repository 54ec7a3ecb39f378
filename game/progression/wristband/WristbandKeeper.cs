using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Who was given a wristband wears it on later visits, too, on the same arm.</summary>
public class WristbandKeeper : ChangesUnnoticed
{
    [Authored] private GoalData goalWhenGiven;
    [Authored] private WristbandController wristbandPrefab;

    private Handedness savedSide = Handedness.Left;

    private static WristbandUser Wearer => Rig.Hands.Select(static h => h.Get<WristbandUser>()).FirstOrDefault(static u => u.Band != null);

    [SaveAndLoad]
    private Handedness Side
    {
        get => Wearer is { } wearer ? wearer.Get<HandController>().Handedness : savedSide;
        set => savedSide = value;
    }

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
        var wearer = Wearer;
        bool isOwned = GoalManager.Instance.IsGoalCompleted(goalWhenGiven);
        if (isOwned == (wearer is not null)) return;

        if (!isOwned)
        {
            Destroy(wearer.Band.SceneObject);
            return;
        }
        var hand = Rig.Hands.FirstOrDefault(h => h.Handedness == savedSide) ?? Rig.Hands[0];
        hand.Get<WristbandUser>().AttachExistingWristband(SpawnUtils.SpawnFromTemplate(wristbandPrefab, hand.Transform.Position, Quaternion.Identity));
    }
}
