namespace QuillfenVR;

/// <summary>Places joined by curved ways. Bots cross a place in a straight line, and leave it where a way begins.</summary>
public partial class NavNetwork : Component
{
    /// <summary>Points along each way.</summary>
    public const int BEZIER_CURVE_DIVISIONS = 10;

    private const float FirstPoint = 0.05f, LastPoint = 0.95f;

    // Set in the scene.
    [Authored] private List<NavNetworkArea> areas = [];
    [Authored] private List<Connection> connections = [];

    /// <summary>What the areas hang under, for authors.</summary>
    [Authored] private SceneObject areaParent;

    public IReadOnlyList<NavNetworkArea> Areas => areas;
    public SceneObject AreaParent => areaParent;
    public void EditorSetAreaParent(SceneObject parent) => areaParent = parent;

    protected override void OnEnabled()
    {
        RebuildLookup();
        NavManager.Instance.RegisterNetwork(this);
    }

    protected override void OnStarted() => RebuildLookup();

    protected override void OnDisabled()
    {
        NavManager.Instance?.UnregisterNetwork(this);
    }

    /// <summary>The place in the list of the area that a point belongs to; -1 without any areas.</summary>
    /// <param name="minFudgedEdgeDist">How far off it is: below zero inside, and no plain distance.</param>
    public int FindNearestArea(Vector3 point, out float minFudgedEdgeDist)
    {
        minFudgedEdgeDist = float.PositiveInfinity;
        int nearest = -1;
        for (int i = 0; i < areas.Count; i++)
        {
            float score = areas[i].DistanceScore(point);
            if (score < minFudgedEdgeDist) (nearest, minFudgedEdgeDist) = (i, score);
        }
        return nearest;
    }

    public NavNetworkArea GetNearestArea(Vector3 point) => FindNearestArea(point, out _) is >= 0 and var nearest ? areas[nearest] : null;

    /// <summary>A way between two areas of the network.</summary>
    public class Connection
    {
        [Authored] private NavNetworkArea areaA, areaB;

        // From each area's middle to where the way leaves its rim, and how far it runs on straight from there.
        [Authored] private Vector3 directionA = Vector3.Forward, directionB = Vector3.Back;
        [Authored] private float tangentLengthA, tangentLengthB;

        /// <summary>The link leads from A to B only.</summary>
        [Authored] private bool isOneWay;
        [Authored] private bool enabled;

        public NavNetworkArea AreaA => areaA;
        public NavNetworkArea AreaB => areaB;
        public Vector3 DirectionA => directionA.Normalized;
        public Vector3 DirectionB => directionB.Normalized;
        public float TangentLengthA => tangentLengthA;
        public float TangentLengthB => tangentLengthB;
        public bool IsOneWay => isOneWay;
        public bool Enabled => enabled;

        public void EditorSetAreaA(NavNetworkArea area) => areaA = area;
        public void EditorSetAreaB(NavNetworkArea area) => areaB = area;
        public void EditorSetDirectionA(Vector3 direction) => directionA = direction.Normalized;
        public void EditorSetDirectionB(Vector3 direction) => directionB = direction.Normalized;
        public void EditorSetTangentLengthA(float metres) => tangentLengthA = metres;
        public void EditorSetTangentLengthB(float metres) => tangentLengthB = metres;
        public void EditorSetIsOneWay(bool oneWay) => isOneWay = oneWay;
        public void EditorSetEnabled(bool value) => enabled = value;
    }
}
