/*
 * Gives one flavour's material to the listed renderers and its cereal to the attach point, both
 * through Setup.
 */
using QuillfenVR;

/// <summary>A small box of cereal, of any flavour.</summary>
public class MiniCerealController : Component
{
    [Authored] private AttachPoint cerealAttachPoint;
    [Authored] private MeshRenderer[] renderersToChangeMaterial = [];

    public void Setup(Material material, SceneObject cerealPrefab)
    {
        foreach (var renderer in renderersToChangeMaterial) renderer.SharedMaterial = material;
        cerealAttachPoint.SupplyOnly(cerealPrefab);
    }
}
