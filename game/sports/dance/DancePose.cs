namespace QuillfenVR;

public enum DanceHeadPose { LookForward, LookRight, LookLeft }

/// <summary>Where a hand is, as seen from the head: out to its own side unless its name says something else.</summary>
public enum DanceHandPose { Raised, Lowered, BesideHead, AboveHead, BelowHead, Stretched, OutStretched }

/// <summary>What a dancer does with head and hands on one beat.</summary>
public class DancePose
{
    public DanceHeadPose HeadPose { get; set; }
    public DanceHandPose RightHandPose { get; set; }
    public DanceHandPose LeftHandPose { get; set; }

    /// <summary>A rest.</summary>
    public bool isEmpty;

    /// <param name="numHeadPoses">Of the first so many.</param>
    /// <param name="numHandPoses">Of the first so many.</param>
    public static DancePose CreateRandomPose(int numHeadPoses, int numHandPoses) => new DancePose
    {
        HeadPose = (DanceHeadPose)Draw(numHeadPoses),
        RightHandPose = (DanceHandPose)Draw(numHandPoses),
        LeftHandPose = (DanceHandPose)Draw(numHandPoses),
    }.PairArms();

    /// <summary>Who stretches one arm out to its side lays the other across the body, so that both point the same way.</summary>
    public DancePose PairArms()
    {
        if (Across(RightHandPose) is { } left) LeftHandPose = left;
        else if (Across(LeftHandPose) is { } right) RightHandPose = right;
        return this;
    }

    private static DanceHandPose? Across(DanceHandPose pose) => pose switch
    {
        DanceHandPose.Stretched => DanceHandPose.OutStretched,
        DanceHandPose.OutStretched => DanceHandPose.Stretched,
        _ => null,
    };

    private static int Draw(int count) => SharedRandom.Range(0, Math.Max(1, count));
}
