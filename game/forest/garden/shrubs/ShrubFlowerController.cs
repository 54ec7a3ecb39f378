using QuillfenVR;

/// <summary>One of the small flowers on a shrub.</summary>
public class ShrubFlowerController : Component
{
    [Authored] private HighlightModel highlightModel;
    [Authored] private MeshRenderer flowerRenderer;

    public HighlightModel HighlightModel => highlightModel;

    public void SetMaterial(Material material) => flowerRenderer.SharedMaterial = material;
}
