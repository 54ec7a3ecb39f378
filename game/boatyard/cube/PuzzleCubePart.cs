using QuillfenVR;

/// <summary>Something on a plate that changes whenever its tool taps it.</summary>
public abstract class PuzzleCubePart : Component
{
    [Authored] private WorldItemData tool;

    /// <summary>Seconds in which it feels no other tap.</summary>
    [Authored] private float cooldown = 0.25f;
    [Authored] private OneShotEffect particleEffect;
    [Authored] private TriggerEvents zone;

    private float readyAt;

    protected override void OnEnabled()
    {
        readyAt = Time.Now + cooldown; // a tool that was left lying on it taps nothing when the guest returns
        zone.OnEnterTrigger += Zone_OnEnterTrigger;
    }

    protected override void OnDisabled() => zone.OnEnterTrigger -= Zone_OnEnterTrigger;

    private void Zone_OnEnterTrigger(Collider other)
    {
        if (Time.Now < readyAt || other.Body?.Get<WorldItem>() is not { } item || item.Data != tool) return;

        readyAt = Time.Now + cooldown;
        Tapped();
        if (GetAbove<PuzzleCubeFace>() is { } plate) plate.PartChanged();
        if (particleEffect != null) OneShotEffectManager.Instance.PlayEffect(particleEffect, zone.Transform.Position);
    }

    protected abstract void Tapped();
}
