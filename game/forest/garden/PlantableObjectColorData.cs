/// <summary>What a plant made of a head and a stem wears in each style.</summary>
public class PlantableObjectColorData : Asset
{
    [Authored] private string prefix = "";
    [Authored] private PlantableObjectColorSet[] meshSetArray = [new(), new(), new(), new(), new(), new(), new(), new()];

    public string Prefix => prefix;
    public PlantableObjectColorSet[] MeshSetArray => meshSetArray;
}

/// <summary>Head and stem, each also with less detail.</summary>
public class PlantableObjectColorSet<T>
{
    [Authored] private Color color = Color.White;
    [Authored] private T primaryMesh, primaryMeshLOD, secondaryMesh, secondaryMeshLOD;

    public Color Color { get => color; set => color = value; }
    public T PrimaryMesh { get => primaryMesh; set => primaryMesh = value; }
    public T PrimaryMeshLOD { get => primaryMeshLOD; set => primaryMeshLOD = value; }
    public T SecondaryMesh { get => secondaryMesh; set => secondaryMesh = value; }
    public T SecondaryMeshLOD { get => secondaryMeshLOD; set => secondaryMeshLOD = value; }
}

/// <summary>The looks of one style.</summary>
public class PlantableObjectColorSet : PlantableObjectColorSet<Mesh>;

/// <summary>The parts of an item that wear them.</summary>
public class PlantableObjectColorFilters : PlantableObjectColorSet<MeshRenderer>;
