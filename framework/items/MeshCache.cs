namespace QuillfenVR;

/// <summary>What an item looks like: its renderers, listed when it is built.</summary>
public class MeshCache : Component
{
    [Authored] private List<MeshRenderer> meshRenderers = [];
    [Authored] private List<SkinnedMeshRenderer> skinnedMeshRenderers = [];

    public List<MeshRenderer> MeshRenderers => meshRenderers;
    public List<SkinnedMeshRenderer> SkinnedMeshRenderers => skinnedMeshRenderers;
}
