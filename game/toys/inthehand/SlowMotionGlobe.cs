using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shaken for a moment, it slows the world down for a while.</summary>
public class SlowMotionGlobe : Component
{
    /// <summary>Metres a second that count as shaking.</summary>
    private const float LeastSpeed = 0.2f;

    // So often it has to go back and forth, with no more seconds in between.
    private const int EnoughTurns = 4;
    private const float Patience = 0.7f;

    [Authored] private PickupableItem item;
    [Authored] private PointVelocityTracker shaking;

    /// <summary>Real ones.</summary>
    [Authored] private float seconds = 7f;
    [Authored] private SoundClip slowDown, speedUp;

    private Vector3 way;
    private int turns;
    private float timeOfLastTurn;
    private bool wasSlow;

    private static SimulationTimeManager Clock => SimulationTimeManager.Instance;

    protected override void OnEnabled() => Clock.OnTimeIsSlowedWasSet += Clock_OnTimeIsSlowedWasSet;

    protected override void OnDisabled()
    {
        if (Clock) Clock.OnTimeIsSlowedWasSet -= Clock_OnTimeIsSlowedWasSet;
    }

    protected override void OnFrame()
    {
        if (!item.IsCurrInHand || Clock.IsTimeSlowed || Time.Now - timeOfLastTurn > Patience) turns = 0;
        if (!item.IsCurrInHand || shaking.Velocity.Length < LeastSpeed) return;

        if (Vector3.Dot(shaking.Velocity, way) > 0f) return;

        (way, timeOfLastTurn) = (shaking.Velocity, Time.Now);
        turns++;
        if (turns >= EnoughTurns) Clock.SetTimeIsSlowed(true, seconds);
    }

    private void Clock_OnTimeIsSlowedWasSet(bool isSlow)
    {
        if (isSlow != wasSlow) this.PlayHere(isSlow ? slowDown : speedUp);
        wasSlow = isSlow;
    }
}
