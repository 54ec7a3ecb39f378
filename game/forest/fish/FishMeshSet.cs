/// <summary>One thing for each part of a fish.</summary>
/// <typeparam name="T">What a part has: a mesh, or who shows it.</typeparam>
public class FishMeshSet<T> where T : class
{
    [Authored] private Color color = Color.White;

    /// <summary>How the main texture lies on it: its scale, then its shift.</summary>
    [Authored] private Vector4 materialTilingOffset = new(1f, 1f, 0f, 0f);
    [Authored] private T baseMesh, baseLODMesh, finTop1Mesh, finTop2Mesh, finBottom1Mesh, finBottom2Mesh, finLMesh, finRMesh, propellerMesh, propellerLODMesh;

    public Color Color { get => color; set => color = value; }
    public Vector4 MaterialTilingOffset => materialTilingOffset;
    public T BaseMesh { get => baseMesh; set => baseMesh = value; }
    public T BaseLODMesh { get => baseLODMesh; set => baseLODMesh = value; }
    public T FinTop1Mesh { get => finTop1Mesh; set => finTop1Mesh = value; }
    public T FinTop2Mesh { get => finTop2Mesh; set => finTop2Mesh = value; }
    public T FinBottom1Mesh { get => finBottom1Mesh; set => finBottom1Mesh = value; }
    public T FinBottom2Mesh { get => finBottom2Mesh; set => finBottom2Mesh = value; }
    public T FinLeftMesh { get => finLMesh; set => finLMesh = value; }
    public T FinRightMesh { get => finRMesh; set => finRMesh = value; }
    public T PropellerMesh { get => propellerMesh; set => propellerMesh = value; }
    public T PropellerLODMesh { get => propellerLODMesh; set => propellerLODMesh = value; }
}

/// <summary>How a fish looks in one colour.</summary>
public class FishMeshSet : FishMeshSet<Mesh>;

/// <summary>Who shows a fish's parts.</summary>
public class FishMeshFilterSet : FishMeshSet<MeshRenderer>
{
    /// <summary>Puts on another colour. Parts that the fish doesn't have stay out.</summary>
    public void Show(FishMeshSet look)
    {
        BaseMesh.Mesh = look.BaseMesh;
        Show(BaseLODMesh, look.BaseLODMesh);
        Show(FinBottom1Mesh, look.FinBottom1Mesh);
        Show(FinBottom2Mesh, look.FinBottom2Mesh);
        Show(FinTop1Mesh, look.FinTop1Mesh);
        Show(FinTop2Mesh, look.FinTop2Mesh);
        Show(PropellerMesh, look.PropellerMesh);
        Show(PropellerLODMesh, look.PropellerLODMesh);
        Show(FinLeftMesh, look.FinLeftMesh);
        Show(FinRightMesh, look.FinRightMesh);

        static void Show(MeshRenderer part, Mesh mesh)
        {
            if (part != null) part.Mesh = mesh;
        }
    }
}
