/// <summary>What waits on the way up a climbing wall.</summary>
public class ClimbingWallDifficultyData : Asset
{
    /// <summary>Metres that a plank of the wall takes.</summary>
    [Authored] private float segmentBoundsHeight = 0.3f;

    /// <summary>Metres above the ground: one for each memory, the lowest first.</summary>
    [Authored] private float[] checkpoints = [];

    public IReadOnlyList<float> Checkpoints => checkpoints;

    /// <summary>Whether one lies on this plank.</summary>
    public bool IsCheckpoint(int segment) => Array.Exists(checkpoints, height => (int)(height / segmentBoundsHeight) == segment);
}
