using QuillfenVR;

/// <summary>Lets one template serve many kinds of item, which differ in identity, material and shape.</summary>
public class CommonPropertiesController : Component
{
    // Set in the template that they share.
    [Authored] private WorldItem worldItem;
    [Authored] private Renderer[] renderersToChangeMaterial = [];
    [Authored] private MeshRenderer filterToChangeMesh, filterToChangeMeshLOD;

    /// <summary>What isn't given stays as it is.</summary>
    public void Setup(WorldItemData data, Material material, Mesh mesh, Mesh lodMesh)
    {
        if (data != null)
        {
            if (worldItem != null) worldItem.ManualSetData(data);
            else Complain("WID", "WorldItem is");
        }
        if (material != null)
        {
            foreach (var renderer in renderersToChangeMaterial) renderer.SharedMaterial = material;
            if (renderersToChangeMaterial is not { Length: > 0 }) Complain("material", "renderers to override are");
        }
        SetMesh(filterToChangeMesh, mesh, "mesh");
        SetMesh(filterToChangeMeshLOD, lodMesh, "LOD mesh");
    }

    private void SetMesh(MeshRenderer renderer, Mesh mesh, string what)
    {
        if (mesh == null) return;

        if (renderer != null) renderer.Mesh = mesh;
        else Complain(what, "meshFilter to override is");
    }

    private void Complain(string what, string missing) =>
        Log.Error($"{this} was told to override its {what} but no {missing} specified on the base prefab", this);
}

/// <summary>Says what one kind of item has of its own.</summary>
public class CommonPropertiesPrefabIniter : ComponentTemplateIniter<CommonPropertiesController>
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private Material material;
    [Authored] private Mesh mesh, lodMesh;

    protected override void Init(CommonPropertiesController copy) => copy.Setup(worldItemData, material, mesh, lodMesh);
}
