/*
 * Draws one material on each enabling and gives it to both lists of renderers, so that the parts
 * of one thing match each other.
 */
using QuillfenVR;

/// <summary>Wears another material each time that it appears.</summary>
public class RandomizeMaterialOnSpawn : Component
{
    [Authored] private MeshRenderer[] renderers = [];
    [Authored] private SkinnedMeshRenderer[] skinnedRenderers = [];
    [Authored] private Material[] materials = [];

    protected override void OnEnabled()
    {
        var drawn = MathUtils.Random(materials);
        foreach (var renderer in renderers) renderer.SharedMaterial = drawn;
        foreach (var renderer in skinnedRenderers) renderer.SharedMaterial = drawn;
    }
}
