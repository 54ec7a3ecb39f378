using QuillfenVR;

/// <summary>Shows the next colour each time it is tapped with its wand.</summary>
public class PuzzleCubeLight : Component
{
    [Authored] private ColorPalette colorPalette;
    [Authored] private MeshRenderer mesh;
    [Authored] private WorldItemData wand;

    /// <summary>Seconds in which it takes no other tap.</summary>
    [Authored] private float cooldown = 0.22f;
    [Authored] private OneShotEffect particleEffect;
    [Authored] private TriggerEvents zone;

    private readonly PropertyBlock look = new();
    private float readyAt;

    public int MyColor { get; private set; }

    protected override void OnEnabled()
    {
        zone.OnEnterTrigger += Zone_OnEnterTrigger;
        Show();
    }

    protected override void OnDisabled() => zone.OnEnterTrigger -= Zone_OnEnterTrigger;

    private void Zone_OnEnterTrigger(Collider other)
    {
        if (Time.Now < readyAt || other.Body?.Get<WorldItem>() is not { } item || item.Data != wand) return;

        readyAt = Time.Now + cooldown;
        MyColor = (MyColor + 1) % colorPalette.Colors.Length;
        Show();
        if (particleEffect != null) OneShotEffectManager.Instance.PlayEffect(particleEffect, Transform.Position, Quaternion.Identity);
    }

    private void Show()
    {
        look.SetColor(PropertyName.Color, colorPalette.Colors[MyColor]);
        mesh.SetPropertyBlock(look);
    }
}
