namespace QuillfenVR;

/// <summary>The parts of a book's looks.</summary>
public class BookMeshes
{
    public Mesh frontCoverMesh, backCoverMesh, sideCoverMesh, spineMesh;
    public Mesh fullyOpenMesh, fullyOpenLodMesh, fullyClosedMesh, fullyClosedLodMesh;

    /// <summary>In the order above.</summary>
    public Mesh this[int part] => part switch
    {
        0 => frontCoverMesh,
        1 => backCoverMesh,
        2 => sideCoverMesh,
        3 => spineMesh,
        4 => fullyOpenMesh,
        5 => fullyOpenLodMesh,
        6 => fullyClosedMesh,
        _ => fullyClosedLodMesh,
    };
}

/// <summary>Makes one certain book out of the common one.</summary>
public class BookPrefabIniter : ComponentTemplateIniter<BookController>
{
    [Authored, WorldItemDataOverride] private WorldItemData worldItemData;
    [Authored] private Material material;

    /// <summary>Without a front cover the common book keeps its looks.</summary>
    [Authored] private BookMeshes meshes = new();

    /// <summary>For the left side and the right one.</summary>
    [Authored] private SceneObject[] contentPrefabs = [];
    [Authored] private bool shouldOverrideWIDOnFrontAndBack;
    [Authored] private bool supportsInstancedAtlas;
    [Authored] private int atlasIndexX, atlasIndexY;

    protected override void Init(BookController copy) => copy.Init(worldItemData, material, meshes, contentPrefabs,
        supportsInstancedAtlas, atlasIndexX, atlasIndexY, shouldOverrideWIDOnFrontAndBack);
}
