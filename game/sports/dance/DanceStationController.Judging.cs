/*
 * Turns level text into poses and compares a pose with where the dancer's hands are. EvaluatePose
 * gets each hand from FindHand, measured from the head and mirrored for the left, so that
 * EvaluateHandPose needs one set of limits for both.
 */
namespace QuillfenVR;

// What a pose is, and whether the dancer strikes it.
public partial class DanceStationController
{
    public static DancePose FixBadPose(DancePose pose) => pose.PairArms();

    /// <summary>One for each beat; see <see cref="DanceLevelData"/>.</summary>
    public static List<DancePose> ParseStringToDancePoses(string level)
    {
        var poses = new List<DancePose>();
        DanceHandPose? left = null;
        foreach (char sign in level)
        {
            // "12-3-45" gives four beats: a pose, two rests and a pose, as the dash drops the lone
            // 3. Other signs are skipped and keep a waiting digit. Digits follow the order of
            // DanceHandPose, so reordering that changes the levels.
            if (sign == '-')
            {
                poses.Add(new DancePose { isEmpty = true });
                left = null;
            }
            else if (sign is < '1' or > '7') continue;
            else if (left is not { } first) left = (DanceHandPose)(sign - '1');
            else
            {
                poses.Add(FixBadPose(new DancePose { LeftHandPose = first, RightHandPose = (DanceHandPose)(sign - '1') }));
                left = null;
            }
        }
        return poses;
    }

    /// <summary>The head may look anywhere.</summary>
    private (bool Head, bool Right, bool Left) EvaluatePose(DancePose pose) =>
        (true, EvaluateHandPose(pose.RightHandPose, FindHand(Handedness.Right)), EvaluateHandPose(pose.LeftHandPose, FindHand(Handedness.Left)));

    /// <summary>As seen from the head, with x out to the hand's own side.</summary>
    private Vector3 FindHand(Handedness side)
    {
        foreach (var hand in Rig.Hands)
            if (hand.Handedness == side)
            {
                var offset = danceRoot.ToLocalPoint(hand.Transform.Position) - danceRoot.ToLocalPoint(playerHeadTransform.Position);
                return side == Handedness.Left ? offset with { x = -offset.x } : offset;
            }
        // Without such a hand the offset is zero, which meets none of the named poses.
        return Vector3.Zero;
    }

    /// <summary>
    /// The ranges overlap: a hand at (0.3, 0.2) is both Raised and Stretched.
    /// </summary>
    public static bool EvaluateHandPose(DanceHandPose pose, Vector3 hand) => pose switch
    {
        DanceHandPose.Raised => hand.x >= 0.1f && hand.y >= 0.15f,
        DanceHandPose.Lowered => hand.x >= 0.1f && hand.y <= -0.25f,
        DanceHandPose.BesideHead => hand.x >= 0.1f && hand.y is >= -0.2f and <= 0.1f,
        DanceHandPose.AboveHead => hand.y >= 0.05f && hand.x is >= -0.2f and <= 0.2f,
        DanceHandPose.BelowHead => hand.y <= -0.1f && hand.x is >= -0.2f and <= 0.2f,
        DanceHandPose.Stretched => hand.x >= 0.2f,
        DanceHandPose.OutStretched => hand.x <= -0.2f,
        _ => true,
    };
}
