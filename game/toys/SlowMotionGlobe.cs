using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shaken for a moment, it slows the world down for a while.</summary>
public class SlowMotionGlobe : Component
{
    // Metres a second that count as shaking, metres of it that it takes, and how soon they are forgotten.
    private const float LeastSpeed = 0.45f, Enough = 0.9f, ForgottenPerSecond = 0.35f;

    [Authored] private PickupableItem item;
    [Authored] private PointVelocityTracker shaking;

    /// <summary>Real ones.</summary>
    [Authored] private float seconds = 7f;
    [Authored] private SoundClip slowDown, speedUp;

    private float shaken;
    private bool wasSlow;

    private static SimulationTimeManager Clock => SimulationTimeManager.Instance;

    protected override void OnEnabled() => Clock.OnTimeIsSlowedWasSet += Clock_OnTimeIsSlowedWasSet;

    protected override void OnDisabled()
    {
        if (Clock) Clock.OnTimeIsSlowedWasSet -= Clock_OnTimeIsSlowedWasSet;
    }

    protected override void OnFrame()
    {
        float speed = item.IsCurrInHand && !Clock.IsTimeSlowed ? shaking.Velocity.Length : 0f;
        shaken = speed > LeastSpeed ? shaken + (speed * Time.Delta) : MathF.Max(0f, shaken - (ForgottenPerSecond * Time.Delta));
        if (shaken < Enough) return;

        shaken = 0f;
        Clock.SetTimeIsSlowed(true, seconds);
    }

    private void Clock_OnTimeIsSlowedWasSet(bool isSlow)
    {
        if (isSlow != wasSlow) AudioManager.Instance.Play(isSlow ? slowDown : speedUp, Transform.Position, 1f, 1f);
        wasSlow = isSlow;
    }
}
