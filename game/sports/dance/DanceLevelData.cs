namespace QuillfenVR;

/// <summary>The steps of a dance: two digits are a pose, first the left hand's and then the right one's, and a dash is a rest.</summary>
/// <remarks>1 raised, 2 lowered, 3 beside the head, 4 above it, 5 below it, 6 stretched out, 7 across the body.</remarks>
public class DanceLevelData : Asset
{
    [Authored] private string danceLevelString = "";

    /// <summary>Beats of the music.</summary>
    [Authored] private int beatsPerPose = 2;

    public string DanceLevelString => danceLevelString;
    public int BeatsPerPose => beatsPerPose;
}
