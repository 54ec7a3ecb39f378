/*
 * Dresses the item in the shrub material through one ItemDress, and undoes that again.
 * ShrubifyAsync puts the leaves on step by step; OnPutOn hands renderers to Tint, which colours
 * some of them and notes those in a set that Undress works back through. SpawnLeafPFX stands apart
 * and only reads the meshes.
 */
using QuillfenVR;

// Leaves instead of all materials, on meshes whose edges are smooth, since leaves stand off the surface.
public partial class ShrubItem
{
    private readonly HashSet<Renderer> tinted = [];
    private readonly PropertyBlock materialPropertyBlock = new();
    private ItemDress leaves;

    private ItemDress Leaves
    {
        get
        {
            if (leaves is not null) return leaves;

            leaves = new ItemDress(this, static _ => shrubSettings.ShrubMaterial);
            leaves.OnPutOn += Tint;
            return leaves;
        }
    }

    private void Tint(Renderer renderer)
    {
        // Only a renderer that has properties of its own is tinted. The block is one scratch
        // object, filled anew for each renderer.
        renderer.GetPropertyBlock(materialPropertyBlock);
        if (materialPropertyBlock.IsEmpty || IsLiving || TryGet(out ColorableItem _)) return;

        SetColor(renderer, shrubSettings.ShrubColor);
        tinted.Add(renderer);
    }

    private void SetColor(Renderer renderer, Color color)
    {
        // Reading first keeps the renderer's other properties in the block that is written back.
        renderer.GetPropertyBlock(materialPropertyBlock);
        materialPropertyBlock.SetColor(PropertyName.Color, color);
        renderer.SetPropertyBlock(materialPropertyBlock);
    }

    private void Undress()
    {
        Leaves.TakeOff();
        foreach (var renderer in tinted)
            if (renderer != null) SetColor(renderer, Color.White);
        tinted.Clear();
    }

    /// <summary>Leaves fly off its largest part.</summary>
    public void SpawnLeafPFX(Transform parent)
    {
        // Compared by the squared diagonal of the mesh's own bounds, without the transform's
        // scale: 3 by 4 by 0 gives 25. On a tie the earlier one stays.
        MeshRenderer largest = null;
        foreach (var renderer in GrabbableItem?.HighlightModel?.MeshFilters ?? [])
            if (renderer is { Mesh: not null, SceneObject.ActiveInHierarchy: true }
                && (largest == null || SizeOf(renderer) > SizeOf(largest)))
            {
                largest = renderer;
            }
        if (largest == null || shrubSettings.LeafDestroyPFXPrefab == null) return;

        var flying = SpawnUtils.SpawnFromTemplate(shrubSettings.LeafDestroyPFXPrefab, largest.Transform.Position, largest.Transform.Rotation, parent);
        flying.Shape.mesh = largest.Mesh;
        flying.Play();

        static float SizeOf(MeshRenderer renderer) => renderer.Mesh.Bounds.Size.LengthSquared;
    }
}
