using QuillfenVR;
using QuillfenVR.Saving;

public enum CrystalColor { Blue, Yellow, Green, Purple }

/// <summary>A crystal of one of four colors.</summary>
public class CrystalColorItem : PropertyItem
{
    [Authored, SaveAndLoad] private CrystalColor crystalColor;
    [Authored] private List<MeshRenderer> crystalRenderers = [];

    /// <summary>How each color looks, for crystals of a saved game.</summary>
    [Authored] private Material[] looks = [];

    /// <summary>What it leaves when it breaks.</summary>
    [Authored] private ParticleRenderer breakingParticle;

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if ((int)crystalColor < looks.Length) SetColor(crystalColor, looks[(int)crystalColor]);
    }

    /// <param name="material">None for what only has to know its color: nothing is seen of it.</param>
    public void SetColor(CrystalColor color, Material material)
    {
        crystalColor = color;
        StateChanged();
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
        foreach (var point in attachPoints)
            if (!point.AttachItem.IsRestored) Color(point.FirstAttachedItem); // else the guest may have swapped them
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
