/// <summary>Its wick burns down, with sparks where the fire is.</summary>
public class Sparkler : ExplosiveObject
{
    [Authored] private SceneObject wick;
    /// <summary>
    /// The scale at the end, not a factor: from (1, 1, 1) the wick shrinks along its own Y alone,
    /// to nothing.
    /// </summary>
    [Authored] private Vector3 wickTargetScale = new(1f, 0f, 1f);
    [Authored] private SceneObject sparkleEffect;
    [Authored] private Vector3 sparkleEffectTargetPosition;

    private Vector3 wickStartingScale, sparkleEffectStartingPosition;

    /// <summary>Where it burns, or will.</summary>
    public override Ray Tip => new(sparkleEffect.Transform.Position, Transform.Up);

    protected override void OnCreated()
    {
        base.OnCreated();
        // Kept because LitTick overwrites both values; blending from the current ones would add up
        // from tick to tick.
        wickStartingScale = wick.Transform.LocalScale;
        sparkleEffectStartingPosition = sparkleEffect.Transform.LocalPosition;
    }

    protected override void OnStateChange(ExplosiveState newState)
    {
        // Reacting leaves the sparks as they are; every other state but Lit puts them out.
        if (newState != ExplosiveState.Reacting) sparkleEffect.SetActive(newState == ExplosiveState.Lit);
    }

    protected override void LitTick(float progress)
    {
        wick.Transform.LocalScale = Vector3.Lerp(wickStartingScale, wickTargetScale, progress);
        sparkleEffect.Transform.LocalPosition = Vector3.Lerp(sparkleEffectStartingPosition, sparkleEffectTargetPosition, progress);
    }
}
