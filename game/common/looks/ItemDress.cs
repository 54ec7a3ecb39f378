/*
 * Swaps the materials and smooths the meshes of an item's renderers, and records for each what it
 * had before and what it wears. PutOn runs three steps that can also be called alone; the record
 * keeps a renderer that turns up in several of them from being dressed twice. Mend renews what was
 * changed since, and TakeOff restores the renderers and empties the record. Meshes aren't
 * recorded: MeshProcessManager leads each smoothed copy back to its original, so it must exist for
 * dressing and undressing.
 */
using QuillfenVR;

/// <summary>Other materials on all of an item, on meshes whose edges are smooth. Taken off, they leave it as it was.</summary>
/// <param name="cut">What is worn in place of a material.</param>
public sealed class ItemDress(PropertyItem owner, Func<Material, Material> cut)
{
    private readonly Dictionary<Renderer, (Material[] Before, Material[] Worn)> dressed = [];

    /// <summary>
    /// Null without a grabbable item; the steps that use the model then go through an empty list.
    /// </summary>
    private HighlightModel Model => owner.GrabbableItem == null ? null : owner.GrabbableItem.HighlightModel;

    /// <summary>Hears of each renderer that has been dressed.</summary>
    public event Action<Renderer> OnPutOn = delegate { };

    /// <summary>
    /// Leaves out renderers destroyed since they were dressed, whose keys stay in the record until
    /// TakeOff.
    /// </summary>
    public IEnumerable<Renderer> Renderers => dressed.Keys.Where(static r => r != null);

    public void PutOn()
    {
        PutOnSkinned();
        PutOnMeshes();
        PutOnDetailLevels();
    }

    public void PutOnSkinned()
    {
        foreach (var renderer in Model?.SkinnedMeshRenderers ?? [])
        {
            if (renderer == null) Log.Error($"Missing skinned mesh renderer on {owner.Name}'s highlight model", owner.SceneObject);
            else if (!dressed.ContainsKey(renderer))
            {
                if (renderer.Mesh != null) renderer.Mesh = Smooth(renderer.Mesh);
                else
                    Log.Error($"Missing mesh on skinned mesh renderer {StringUtils.GetPathOfSceneObjectFromRoot(renderer.SceneObject, owner.SceneObject)}", owner.SceneObject);
                PutOn(renderer);
            }
        }
    }

    public void PutOnMeshes()
    {
        foreach (var renderer in Model?.MeshFilters ?? [])
        {
            if (renderer == null) Log.Error($"Missing mesh renderer on {owner.Name}'s highlight model", owner.SceneObject);
            else PutOnMesh(renderer);
        }
    }

    public void PutOnDetailLevels()
    {
        if (!owner.TryGet(out LODController levels)) return;

        // Renderers that aren't a MeshRenderer get only materials here; PutOnSkinned is what
        // smooths skinned meshes, so it has to come first.
        foreach (var renderer in (Renderer[])[.. levels.HighDetailRenderers, .. levels.LowDetailRenderers])
        {
            if (renderer == null) Log.Error($"Missing mesh renderer on {owner.Name}'s LOD Low Detail Renderer", owner.SceneObject);
            else if (renderer is MeshRenderer mesh) PutOnMesh(mesh);
            else if (!dressed.ContainsKey(renderer)) PutOn(renderer);
        }
    }

    /// <summary>A flat picture stays one.</summary>
    private void PutOnMesh(MeshRenderer renderer)
    {
        if (renderer.Mesh == null)
            Log.Error($"Missing mesh on mesh renderer {StringUtils.GetPathOfSceneObjectFromRoot(renderer.SceneObject, owner.SceneObject)}", owner.SceneObject);
        // A quad with 4 vertices keeps its mesh and materials; from 5 on a mesh is dressed.
        if (renderer.Mesh is not { VertexCount: > 4 } mesh || dressed.ContainsKey(renderer)) return;

        renderer.Mesh = Smooth(mesh);
        PutOn(renderer);
    }

    private void PutOn(Renderer renderer)
    {
        var before = renderer.SharedMaterials;
        // Each slot gets its own cut, so 3 materials stay 3; a renderer with none gets one cut
        // from Material.Plain.
        renderer.SharedMaterials = before.Length == 0 ? [cut(Material.Plain)] : [.. before.Select(m => cut(m == null ? Material.Plain : m))];
        // The worn set is read back from the renderer, since Mend later compares it with what the
        // renderer returns.
        dressed[renderer] = (before, renderer.SharedMaterials);
        OnPutOn(renderer);
    }

    /// <summary>Covers what has changed its materials meanwhile, as food does when it is cooked.</summary>
    public void Mend()
    {
        // Copied first, because PutOn writes to the dictionary that Renderers reads. The changed
        // materials become the new Before, so TakeOff brings back the cooked look, not the raw
        // one.
        foreach (var renderer in Renderers.ToArray())
            if (!renderer.SharedMaterials.SequenceEqual(dressed[renderer].Worn)) PutOn(renderer);
    }

    public void TakeOff()
    {
        foreach (var renderer in Renderers)
        {
            // A mesh that is nobody's copy comes back as itself, so one put in meanwhile is kept.
            if (renderer is MeshRenderer mesh) mesh.Mesh = Original(mesh.Mesh);
            else if (renderer is SkinnedMeshRenderer skinned) skinned.Mesh = Original(skinned.Mesh);
            renderer.SharedMaterials = dressed[renderer].Before;
        }
        dressed.Clear();
    }

    private static Mesh Smooth(Mesh mesh) => MeshProcessManager.Instance.GetProcessedMesh(MeshProcessType.SmoothShade, mesh);
    private static Mesh Original(Mesh mesh) => mesh == null ? null : MeshProcessManager.Instance.GetOriginalMesh(MeshProcessType.SmoothShade, mesh);
}
