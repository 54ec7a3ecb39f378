/*
 * Dresses an item's renderers in the shrub material and can take it off again. The three Dress
 * methods gather renderers from the highlight model and the detail levels, give their meshes
 * smooth edges and pass them to PutOn, which notes the former look in preShrubDresses. Undress
 * works through those notes. Separately, SpawnLeafPFX lets leaves burst from the item's largest
 * mesh.
 */
using QuillfenVR;

// Leaves instead of all materials, on meshes whose edges are smooth, since leaves stand off the surface.
public partial class ShrubItem
{
    /// <summary>What a renderer wore before.</summary>
    private readonly record struct Dress(Renderer Renderer, Material[] Materials, bool IsTinted);

    private readonly List<Dress> preShrubDresses = [];
    /// <summary>
    /// The same renderer can be in the highlight model and in the detail levels. Dressed twice, it
    /// would have leaves noted as its former materials, and Undress would put those back last.
    /// </summary>
    private readonly HashSet<Renderer> processedRenderers = [];
    /// <summary>
    /// Shared by all renderers: it holds whatever was read last, so GetPropertyBlock has to come
    /// before SetColor, or one renderer's properties would end up on another.
    /// </summary>
    private readonly PropertyBlock materialPropertyBlock = new();

    private void DressSkinned()
    {
        foreach (var renderer in GrabbableItem?.HighlightModel?.SkinnedMeshRenderers ?? [])
        {
            if (renderer == null) Log.Error($"Missing skinned mesh renderer on {Name}'s highlight model", SceneObject);
            else if (processedRenderers.Add(renderer))
            {
                if (renderer.Mesh != null) renderer.Mesh = Smooth(renderer.Mesh);
                else Log.Error($"Missing mesh on skinned mesh renderer {PathOf(renderer)}", SceneObject);
                PutOn(renderer);
            }
        }
    }

    private void DressMeshes()
    {
        foreach (var renderer in GrabbableItem?.HighlightModel?.MeshFilters ?? [])
        {
            if (renderer == null) Log.Error($"Missing mesh renderer on {Name}'s highlight model", SceneObject);
            else DressMesh(renderer);
        }
    }

    private void DressDetailLevels()
    {
        if (!TryGet(out LODController levels)) return;

        foreach (var renderer in (Renderer[])[.. levels.HighDetailRenderers, .. levels.LowDetailRenderers])
        {
            if (renderer == null) Log.Error($"Missing mesh renderer on {Name}'s LOD Low Detail Renderer", SceneObject);
            else if (renderer is MeshRenderer mesh) DressMesh(mesh);
            else if (processedRenderers.Add(renderer)) PutOn(renderer);
        }
    }

    /// <summary>A flat picture stays one.</summary>
    private void DressMesh(MeshRenderer renderer)
    {
        // A quad has 4 vertices and is passed over, as is a renderer without a mesh. Neither is
        // entered in processedRenderers, because the size is tested first.
        if (renderer.Mesh is not { VertexCount: > 4 } mesh || !processedRenderers.Add(renderer)) return;

        renderer.Mesh = Smooth(mesh);
        PutOn(renderer);
    }

    private static Mesh Smooth(Mesh mesh) => MeshProcessManager.Instance.GetProcessedMesh(MeshProcessType.SmoothShade, mesh);
    /// <summary>
    /// Finds the way back from a smooth mesh, which is why a Dress need not hold the mesh.
    /// </summary>
    private static Mesh Original(Mesh mesh) => mesh == null ? null : MeshProcessManager.Instance.GetOriginalMesh(MeshProcessType.SmoothShade, mesh);
    private string PathOf(Renderer renderer) => StringUtils.GetPathOfSceneObjectFromRoot(renderer.SceneObject, SceneObject);

    private void PutOn(Renderer renderer)
    {
        var before = renderer.SharedMaterials;
        // One leaf material for each slot, so that no part of the mesh keeps its old look: three
        // materials become three, and none becomes one.
        var leaves = new Material[Math.Max(before.Length, 1)];
        Array.Fill(leaves, shrubSettings.ShrubMaterial);
        renderer.SharedMaterials = leaves;

        renderer.GetPropertyBlock(materialPropertyBlock);
        // Only a renderer that already has properties of its own is tinted, and not on a living or
        // colorable item.
        bool isTinted = !materialPropertyBlock.IsEmpty && !IsLiving && !TryGet(out ColorableItem _);
        if (isTinted) SetColor(renderer, shrubSettings.ShrubColor);
        preShrubDresses.Add(new(renderer, before, isTinted));
    }

    private void SetColor(Renderer renderer, Color color)
    {
        materialPropertyBlock.SetColor(PropertyName.Color, color);
        renderer.SetPropertyBlock(materialPropertyBlock);
    }

    private void Undress()
    {
        foreach (var (renderer, materials, isTinted) in preShrubDresses)
        {
            // The renderer may have been destroyed since it was dressed.
            if (renderer == null) continue;

            if (renderer is MeshRenderer mesh) mesh.Mesh = Original(mesh.Mesh);
            else if (renderer is SkinnedMeshRenderer skinned) skinned.Mesh = Original(skinned.Mesh);
            renderer.SharedMaterials = materials;
            if (!isTinted) continue;

            // Read again so that only the colour changes and other properties set meanwhile stay.
            renderer.GetPropertyBlock(materialPropertyBlock);
            SetColor(renderer, Color.White);
        }
        preShrubDresses.Clear();
    }

    /// <summary>Leaves fly off its largest part.</summary>
    public void SpawnLeafPFX(Transform parent)
    {
        MeshRenderer largest = null;
        foreach (var renderer in GrabbableItem?.HighlightModel?.MeshFilters ?? [])
            if (renderer is { Mesh: not null, SceneObject.ActiveInHierarchy: true } && (largest == null || SizeOf(renderer) > SizeOf(largest))) largest = renderer;
        if (largest == null || shrubSettings.LeafDestroyPFXPrefab == null) return;

        var leaves = SpawnUtils.SpawnFromTemplate(shrubSettings.LeafDestroyPFXPrefab, largest.Transform.Position, largest.Transform.Rotation, parent);
        leaves.Shape.mesh = largest.Mesh;
        leaves.Play();

        // The squared diagonal is enough to compare by and saves a root: a box of 1, 2 and 2 gives
        // 9. It is the mesh's own size, without the scale of its object.
        static float SizeOf(MeshRenderer renderer) => renderer.Mesh.Bounds.Size.LengthSquared;
    }
}
