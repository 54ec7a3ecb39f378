using QuillfenVR.Saving;

/// <summary>A place on the trail, and what lies around it.</summary>
[CreateAssetPathDataLookup]
public class HikeSpotData : Asset
{
    [Authored] private HikeSpotConnections connections = new();

    /// <summary>What the path that leads to it is called.</summary>
    [Authored] private string wayThere;

    public string WayThere => wayThere;

    /// <summary>Null where no path leads.</summary>
    public HikeSpotData GetHikeSpotInDirection(HikeDirection direction) => direction switch
    {
        HikeDirection.North => connections.north,
        HikeDirection.East => connections.east,
        HikeDirection.South => connections.south,
        HikeDirection.West => connections.west,
        _ => null,
    };
}

public class HikeSpotConnections
{
    [Authored] public HikeSpotData north, south, east, west;
}
