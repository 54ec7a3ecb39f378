/*
 * Watches a set of pins until all are down, then plays a sound and completes the goal if one is
 * set. The check then rests until the lever puts the pins back into the poses recorded at the
 * start. Both the check and the lever first look for replacements of lost pins, by name.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Things to be knocked over. A lever sets them up again, wherever they have gone.</summary>
public class Skittles : Component
{
    /// <summary>
    /// Up.y is the cosine of the tilt, so below 0.7 a pin leans by more than about 45 degrees.
    /// </summary>
    private const float Fallen = 0.7f; // of the way up

    [Authored] private GrabbableHinge lever;
    [Authored] private Body[] pins = [];
    [Authored] private OneShotEffect puff;
    [Authored] private SoundClip setUp, allDown;
    [Authored] private GoalData cleared;

    private (string Name, Vector3 Position, Quaternion Rotation)[] places = [];
    private bool isCleared;

    protected override void OnStarted() => places = [.. pins.Select(static p => (p.Name, p.Position, p.Rotation))];
    protected override void OnEnabled() => lever.OnHingeActivated += SetUp;
    protected override void OnDisabled() => lever.OnHingeActivated -= SetUp;

    protected override void OnFrame()
    {
        if (isCleared || Time.FrameCount % 10 != 0) return;

        FindReturned();
        // A pin that is still missing fails the test, so a lost one doesn't count as fallen.
        if (!Array.TrueForAll(pins, static p => p && (p.Transform.Up.y < Fallen || p.Position.y < 0.3f))) return;

        isCleared = true;
        AudioManager.Instance?.Play(allDown, Transform);
        if (cleared) GoalManager.Instance?.CompleteGoal(cleared);
    }

    private void SetUp(GrabbableHinge pulled)
    {
        // A lever that is only being restored must leave the pins where they are.
        if (pulled.IsBeingRestored) return;

        FindReturned();
        for (int i = 0; i < pins.Length; i++)
        {
            if (!pins[i]) continue;

            pins[i].Halt();
            pins[i].SetPose(places[i].Position, places[i].Rotation);
        }
        isCleared = false;
        OneShotEffectManager.Instance?.PlayEffect(puff, Transform.Position);
        AudioManager.Instance?.Play(setUp, Transform);
    }

    /// <summary>Another one may have come back for a lost one.</summary>
    private void FindReturned()
    {
        // A lost pin can't be asked for its name, so it comes from places, which shares its index
        // with pins.
        for (int i = 0; i < pins.Length; i++)
            if (!pins[i]) pins[i] = Transform.Find(places[i].Name)?.Get<Body>();
    }
}
