using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Its wick burns down, with sparks where the fire is. Some shine, hiss and tingle less and less meanwhile.</summary>
public class Sparkler : ExplosiveObject
{
    // Fresh, and what it loses until it is burnt.
    private const float Brightness = 0.85f, BrightnessLost = 0.15f, Flicker = 0.04f, FlickerSpeed = 45f;
    private const float Pitch = 1.1f, PitchLost = 0.35f, Pulse = 50f, PulseLost = 20f;

    [Authored] private SceneObject wick;
    [Authored] private Vector3 wickTargetScale = new(1f, 0f, 1f);
    [Authored] private SceneObject sparkleEffect;
    [Authored] private Vector3 sparkleEffectTargetPosition;

    // Only of those that fade.
    [Authored] private Light sparklerLight;
    [Authored] private SoundSource burningLoop;

    /// <summary>What is left of one that a guest has taken. Where others stand in a pot, the next one comes.</summary>
    [Authored] private GrabbableItem burntStick;

    private Vector3 wickStartingScale, sparkleEffectStartingPosition;
    private bool leavesStick;

    /// <summary>Where it burns, or will.</summary>
    public override Ray Tip => new(sparkleEffect.Transform.Position, Transform.Up);

    protected override void OnCreated()
    {
        base.OnCreated();
        wickStartingScale = wick.Transform.LocalScale;
        sparkleEffectStartingPosition = sparkleEffect.Transform.LocalPosition;
    }

    protected override void OnStateChange(ExplosiveState newState)
    {
        if (newState != ExplosiveState.Reacting) sparkleEffect.SetActive(newState == ExplosiveState.Lit);
        if (sparklerLight != null) sparklerLight.Enabled = !FenPlatformManager.IsPerformanceLevelBelowStandard;
        if (newState == ExplosiveState.Reacting) leavesStick = burntStick != null && !AttachItem.IsItemAttachedToParent(Grabbable.WorldItem);
        if (newState == ExplosiveState.Exploded && leavesStick) LeaveStick();
    }

    private void LeaveStick()
    {
        var stick = SpawnUtils.SpawnFromTemplate(burntStick, Transform.Position, Transform.Rotation, this.GetTransientSceneRoot());
        if (Grabbable.CurrInteractableHand.Alive is not { } hand) return;

        hand.TryRelease(applyReleaseForces: false, forced: true);
        hand.ReGrabGrabbable(stick);
    }

    protected override void SpawnExplosion()
    {
        if (!leavesStick) base.SpawnExplosion();
    }

    protected override void LitTick(float progress)
    {
        wick.Transform.LocalScale = Vector3.Lerp(wickStartingScale, wickTargetScale, progress);
        sparkleEffect.Transform.LocalPosition = Vector3.Lerp(sparkleEffectStartingPosition, sparkleEffectTargetPosition, progress);
        if (sparklerLight == null) return;

        sparklerLight.Intensity = Brightness - (BrightnessLost * progress) + (Flicker * MathF.Sin(FlickerSpeed * Time.Now));
        burningLoop.Pitch = Pitch - (PitchLost * progress);
        Trembling.PulseRate = Pulse - (PulseLost * progress);
        Trembling.Begin(); // it may have been lit by the hand that took it
    }
}
