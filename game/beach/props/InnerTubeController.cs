using QuillfenVR;

/// <summary>A swimming ring. One template serves for all: what makes it says how it looks, and what it is.</summary>
public class InnerTubeController : Component
{
    [Authored] private MeshRenderer mesh;

    /// <summary>For who is far away.</summary>
    [Authored] private MeshRenderer LOD_mesh;
    [Authored] private WorldItem myWorldItem;

    public void Setup(Material material, Mesh normalMesh, Mesh lodMesh, WorldItemData data)
    {
        (mesh.SharedMaterial, mesh.Mesh) = (material, normalMesh);
        if (LOD_mesh != null) (LOD_mesh.SharedMaterial, LOD_mesh.Mesh) = (material, lodMesh);
        myWorldItem.ManualSetData(data);
    }
}

public class InnerTubePrefabIniter : ComponentTemplateIniter<InnerTubeController>
{
    [Authored] private Material material = Material.Plain;
    [Authored] private Mesh normalMesh, lodMesh;
    [Authored] private WorldItemData worldItemData;

    protected override void Init(InnerTubeController tube) => tube.Setup(material, normalMesh, lodMesh, worldItemData);
}
