using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Celebrates when its wheel comes to rest on the one lucky field.</summary>
public class WheelOfLuck : Component
{
    [Authored] private GrabbableSpinner wheel;
    [Authored] private int luckyField;
    [Authored] private OneShotEffect celebration;
    [Authored] private SoundClip luckySound, otherSound;

    private float? lastAngle;

    protected override void OnEnabled() => wheel.OnSnapped += Wheel_OnSnapped;
    protected override void OnDisabled() => wheel.OnSnapped -= Wheel_OnSnapped;

    private void Wheel_OnSnapped(float angle)
    {
        // Nobody wins with a nudge, or because the wheel has just been put up.
        bool wasSpun = MathF.Abs(angle - lastAngle ?? 0f) >= 180f;
        lastAngle = angle;
        if (!wasSpun) return;

        bool isLucky = wheel.GetSnappedSegment() == luckyField;
        this.PlayHere(isLucky ? luckySound : otherSound);
        if (isLucky) OneShotEffectManager.Instance.PlayEffect(celebration, Transform.Position);
    }
}
