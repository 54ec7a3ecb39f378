using QuillfenVR.Saving;

/// <summary>A castle as a card carries it.</summary>
[SaveAndLoadSupportedClass]
public class SandcastleSerializable
{
    [SaveAndLoad] public SandCubeSerializable[] SandCubes = [];
    [SaveAndLoad] public TableDecoSerializable[] TableDecos = [];

    /// <summary>The highest layer with a cube.</summary>
    [SaveAndLoad] public int Height;
}

/// <summary>One cube of a castle.</summary>
public class SandCubeSerializable
{
    /// <summary>Row, column and layer.</summary>
    public Vector3Int coordinates;
    public string sandCubeDataName;

    /// <summary>How the cube lies in its cell: the turn of the point by which it hangs there.</summary>
    public Vector3 attachLocationEulerAngles;

    /// <summary>None for a cube that nobody has painted.</summary>
    public Color color;

    // One for each place that takes a decoration; no name where there is none.
    public string[] decorationsDataNames = [];
    public Vector3[] decorationEulerAngles = [];
    public WorldItemState[] decorationStates = [];
}

/// <summary>A decoration that stands on the table.</summary>
[SaveAndLoadSupportedClass]
public class TableDecoSerializable
{
    [SaveAndLoad] public Vector3Int coordinates;
    [SaveAndLoad] public WorldItemState decoItem;
}
