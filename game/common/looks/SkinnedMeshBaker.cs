/// <summary>Changes a thing with joints into a plain one that keeps its present pose, and back.</summary>
public class SkinnedMeshBaker : Component
{
    [Authored] private SkinnedMeshRenderer skinnedMeshRenderer;
    [Authored] private MeshRenderer meshRenderer;

    private Mesh baked;

    public void Bake()
    {
        Find();
        // Made at the first bake and overwritten by later ones, so the plain renderer shows the
        // pose of the latest call.
        baked ??= new Mesh(Name);
        skinnedMeshRenderer.Bake(baked);
        meshRenderer.Mesh = baked;
        Show(skinned: false);
    }

    public void SwitchToSkinnedMesh()
    {
        Find();
        Show(skinned: true);
    }

    protected override void OnDestroyed() => Destroy(baked);

    private void Find()
    {
        if (!skinnedMeshRenderer) skinnedMeshRenderer = Get<SkinnedMeshRenderer>();
        // An object without a plain renderer gets one at first use.
        if (!meshRenderer) meshRenderer = Get<MeshRenderer>() ?? Add<MeshRenderer>();
    }

    /// <summary>
    /// One flag sets both, so the two are never drawn over each other.
    /// </summary>
    private void Show(bool skinned) => (skinnedMeshRenderer.Enabled, meshRenderer.Enabled) = (skinned, !skinned);
}
