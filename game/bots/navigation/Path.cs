namespace QuillfenVR;

/// <summary>A fixed way for bots: all objects below this one, from top to bottom.</summary>
public class Path : Component
{
    /// <summary>A factor of the speed of whoever takes it.</summary>
    [Authored] private float speedMultiplier = 1f;

    public float SpeedMultiplier => speedMultiplier;
    public Transform[] Waypoints { get; private set; } = [];

    /// <summary>Where the waypoints were when the path woke, or was rebuilt.</summary>
    public Vector3[] WaypointPositions { get; private set; } = [];

    protected override void OnCreated() => RebuildWaypointList();

    public void RebuildWaypointList()
    {
        Waypoints = Array.FindAll(AllBelow<Transform>(), t => t != Transform);
        WaypointPositions = Array.ConvertAll(Waypoints, static t => t.Position);
    }
}
