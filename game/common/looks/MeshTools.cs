using QuillfenVR;

/// <summary>Widens the box by which a mesh is found in view, for shaders that move its corners. All who wear the mesh get it.</summary>
public class MeshBoundsResize : Component
{
    [Authored] private float boundsScale = 3f;

    protected override void OnCreated() => UpdateBounds();

    public void UpdateBounds()
    {
        var mesh = Get<MeshRenderer>().Mesh;
        mesh.ComputeBounds();
        mesh.Bounds = new Bounds(mesh.Bounds.center * boundsScale, mesh.Bounds.extents * boundsScale);
    }
}

/// <summary>A mesh that is put together from others.</summary>
public class MutableMesh
{
    private readonly Mesh sum = new();

    public void AddMesh(Mesh mesh, Matrix4x4 localToWorld) => sum.Append(mesh, localToWorld);
    public Mesh CreateMesh() => sum.Copy();
}

/// <summary>Changes a thing with joints into a plain one that keeps its present pose, and back.</summary>
public class SkinnedMeshBaker : Component
{
    [Authored] private SkinnedMeshRenderer skinnedMeshRenderer;
    [Authored] private MeshRenderer meshRenderer;

    private Mesh baked;

    public void Bake()
    {
        Find();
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
        if (!meshRenderer) meshRenderer = Get<MeshRenderer>() ?? Add<MeshRenderer>();
    }

    private void Show(bool skinned) => (skinnedMeshRenderer.Enabled, meshRenderer.Enabled) = (skinned, !skinned);
}

/// <summary>Throws simpler particles on weak devices.</summary>
public class ChangeParticleSystemMeshBasedOnPerformance : Component
{
    [Authored] private PerformanceLevel performanceThreshold;
    [Authored] private ParticleRenderer[] systems = [];
    [Authored] private Mesh meshWhenBelowThreshold, meshWhenAtOrAboveThreshold;

    protected override void OnCreated()
    {
        var mesh = FenPlatformManager.GetPerformanceLevel() < performanceThreshold ? meshWhenBelowThreshold : meshWhenAtOrAboveThreshold;
        foreach (var system in systems) system.Meshes = [mesh];
        Destroy(this);
    }
}
