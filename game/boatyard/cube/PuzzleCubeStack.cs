using QuillfenVR;

/// <summary>A pile of pucks, of which the hammer takes off the topmost. After the last one they are all there again.</summary>
public class PuzzleCubeStack : Component
{
    /// <summary>From the bottom up.</summary>
    [Authored] private SceneObject[] pucks = [];
    [Authored] private WorldItemData hammer;

    /// <summary>Seconds until the next one is loose.</summary>
    [Authored] private float cooldown = 0.3f;
    [Authored] private OneShotEffect particleEffect;
    [Authored] private TriggerEvents zone;

    private float readyAt;

    public int PuckCount { get; private set; }

    protected override void OnCreated() => PuckCount = pucks.Length;
    protected override void OnEnabled() => zone.OnEnterTrigger += Zone_OnEnterTrigger;
    protected override void OnDisabled() => zone.OnEnterTrigger -= Zone_OnEnterTrigger;

    private void Zone_OnEnterTrigger(Collider other)
    {
        if (Time.Now < readyAt || other.Body?.Get<WorldItem>() is not { } item || item.Data != hammer) return;

        readyAt = Time.Now + cooldown;
        PuckCount = PuckCount == 0 ? pucks.Length : PuckCount - 1;
        for (int i = 0; i < pucks.Length; i++) pucks[i].SetActive(i < PuckCount);
        if (particleEffect != null) OneShotEffectManager.Instance.PlayEffect(particleEffect, pucks[Math.Min(PuckCount, pucks.Length - 1)].Transform.Position, Quaternion.Identity);
    }
}
