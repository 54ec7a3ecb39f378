using QuillfenVR;

/// <summary>A shell to live in. Each has a shape and a colour of its own.</summary>
public class HermitCrabShellController : Component
{
    [Authored] private WorldItem worldItem;
    [Authored] private MeshRenderer meshFilter, lodMeshFilter;

    public void Setup(Mesh mesh, Mesh lodMesh, Color color)
    {
        (meshFilter.Mesh, lodMeshFilter.Mesh) = (mesh, lodMesh);
        worldItem.AddOverrideColor(color, this);
        if (TryGet(out ColorableGradientItem heritage)) heritage.ColorA = heritage.ColorB = color;
    }
}

/// <summary>Says what a shell looks like.</summary>
public class HermitCrabShellPrefabIniter : ComponentTemplateIniter<HermitCrabShellController>
{
    [Authored] private Mesh shellMesh, shellLODMesh;
    [Authored] private Color overrideColor = Color.White;

    protected override void Init(HermitCrabShellController copy) => copy.Setup(shellMesh, shellLODMesh, overrideColor);
}
