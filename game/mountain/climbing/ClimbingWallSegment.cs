/*
 * Holds what a plank of the wall looks like and shows it. The data describe a height by its index
 * and know nothing of the scene, while ClimbingWallSegment makes its rocks once in OnCreated and
 * dresses them in other data each time Load is called. So planks can be used again at another
 * height, and nothing about a height may be kept in the plank itself.
 */
using System.Globalization;

/// <summary>A hold as it is at its height, whether it is in view or not.</summary>
public class ClimbingRockData(ClimbingWallSegmentData segment)
{
    public ClimbingWallSegmentData ClimbingWallSegmentData { get; } = segment;
    public bool Enabled { get; set; } = true;
    public int ColorIndex { get; set; }
    public int ShapeIndex { get; set; }

    /// <summary>Degrees.</summary>
    public float Rotation { get; set; }

    /// <summary>
    /// One of the two is enough: colour 2 with shape 1 matches colour 2 with shape 0, but not
    /// colour 0 with shape 3.
    /// </summary>
    public bool CheckForMatchingShapeOrColor(ClimbingRockData other) => ColorIndex == other.ColorIndex || ShapeIndex == other.ShapeIndex;
}

public class ClimbingWallSegmentData : SegmentData
{
    public const int RockCount = 3;

    public ClimbingWallSegmentData(int dataIndex) : base(dataIndex)
    {
        // Each rock's data point back to the plank, through which a grab finds its height.
        for (int i = 0; i < RockCount; i++) ClimbingRockDatas[i] = new ClimbingRockData(this);
    }

    public ClimbingRockData[] ClimbingRockDatas { get; } = new ClimbingRockData[RockCount];
    public bool IsCheckPoint { get; set; }
}

/// <summary>A plank of the wall with its holds.</summary>
public class ClimbingWallSegment : TrackSegment
{
    [Authored] private Transform[] climbingRockLocations = [];
    [Authored] private MeshRenderer segmentRenderer;
    [Authored] private ClimbingRock climbingRockPrefab;

    /// <summary>Shown where a memory waits.</summary>
    [Authored] private SceneObject checkPointArtRoot;
    /// <summary>
    /// Used for the label only; checkpoints are placed with the height in
    /// ClimbingWallDifficultyData, so the two must agree.
    /// </summary>
    [Authored] private float segmentHeight = 0.3f;

    /// <summary>How high it is, in metres.</summary>
    [Authored] private Text segmentText;

    public MeshRenderer Renderer => segmentRenderer;
    public ClimbingRock ClimbingRockPrefab => climbingRockPrefab;
    public ClimbingRock[] ClimbingRocks { get; private set; } = [];

    protected override void OnCreated()
    {
        if (checkPointArtRoot) checkPointArtRoot.SetActive(false);
        ClimbingRocks = Array.ConvertAll(climbingRockLocations, place => climbingRockPrefab.Copy(place.Position, place.Rotation, place));
    }

    public override void Load(SegmentData segmentData)
    {
        base.Load(segmentData);
        var data = (ClimbingWallSegmentData)segmentData;
        if (segmentText) segmentText.Value = (segmentHeight * data.DataIndex).ToString("0", CultureInfo.InvariantCulture);
        // There may be no more rock locations than RockCount, or this reads past the end of the
        // data.
        for (int i = 0; i < ClimbingRocks.Length; i++) ClimbingRocks[i].Load(data.ClimbingRockDatas[i]);
        if (checkPointArtRoot) checkPointArtRoot.SetActive(data.IsCheckPoint);
    }
}
