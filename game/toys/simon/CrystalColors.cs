using QuillfenVR;

public enum CrystalColor { Blue, Yellow, Green, Purple }

/// <summary>A crystal of one of four colors.</summary>
public class CrystalColorItem : PropertyItem
{
    [Authored] private CrystalColor crystalColor;
    [Authored] private List<MeshRenderer> crystalRenderers = [];

    /// <summary>What it leaves when it breaks.</summary>
    [Authored] private ParticleRenderer breakingParticle;

    /// <param name="material">None for what only has to know its color.</param>
    public void SetColor(CrystalColor color, Material material)
    {
        crystalColor = color;
        if (material == null) return;

        foreach (var renderer in crystalRenderers) renderer.SharedMaterials = [.. renderer.SharedMaterials.Select(_ => material)];
        if (breakingParticle != null) breakingParticle.SharedMaterial = material;
    }

    public static bool IsColor(WorldItem item, CrystalColor color) => Of(item)?.crystalColor == color;
    public static bool DoColorsMatch(WorldItem a, WorldItem b) => Of(a) is { } first && Of(b)?.crystalColor == first.crystalColor;

    private static CrystalColorItem Of(WorldItem item) => item == null ? null : item.GetPropertyItem<CrystalColorItem>();
}

/// <summary>Colors the crystals that grow on its points.</summary>
public class CrystalColorController : Component
{
    [Authored] private List<AttachPoint> attachPoints = [];
    [Authored] private CrystalColor crystalColor;
    [Authored] private Material crystalMaterial;

    protected override void OnStarted()
    {
        foreach (var point in attachPoints) Color(point.FirstAttachedItem);
    }

    protected override void OnEnabled()
    {
        foreach (var point in attachPoints) point.OnRefillStarted += Point_OnRefillStarted;
    }

    protected override void OnDisabled()
    {
        foreach (var point in attachPoints) point.OnRefillStarted -= Point_OnRefillStarted;
    }

    private void Point_OnRefillStarted(AttachPoint point, Attachment attachment) => Color(attachment.ChildItem);

    private void Color(AttachItem item)
    {
        if (item != null && item.TryGet<CrystalColorItem>(out var crystal)) crystal.SetColor(crystalColor, crystalMaterial);
    }
}
