/*
 * Converts a HandPose to plain fields and back. Only the wrist is measured from the play space, as
 * the bones are relative to their parents, so a recording can be replayed wherever the play space
 * then stands. Arrays are matched by index, so a changed order of HandBoneId would misplace the
 * bones of older recordings.
 */
namespace QuillfenVR.HandTracking;

/// <summary>A hand as a recording keeps it, seen from the play space.</summary>
public struct SerializableHandPose
{
    public HandSide side;
    public bool isTracked, isPoseValid, isPoseHighConfidence;
    public HandBoneInfo[] bones;
    public HandBonePose root;
    public HandBonePose[] localPoses;

    /// <summary>Before there is any hand: files have no missing arrays.</summary>
    public static SerializableHandPose None => new() { bones = [], localPoses = [] };

    public SerializableHandPose(HandPose pose, Transform playSpace)
    {
        (side, isTracked, isPoseValid, isPoseHighConfidence) = (pose.Side, pose.IsTracked, pose.IsPoseValid, pose.IsPoseHighConfidence);
        bones = [.. pose.Bones];
        root = new(playSpace.ToLocalPoint(pose.RootPose.Position), playSpace.Rotation.Inverse * pose.RootPose.Rotation);
        localPoses = new HandBonePose[bones.Length];
        for (int i = 0; i < bones.Length; i++) localPoses[i] = pose.GetBonePose((HandBoneId)i, HandCoordinateSpace.ParentJoint);
    }

    /// <summary>
    /// With no bones the result is blank and IsUsed is false; otherwise bone must be a valid index
    /// into the array.
    /// </summary>
    public readonly HandBoneInfo GetBone(HandBoneId bone) => bones is null or [] ? default : bones[(int)bone];

    public readonly void WriteTo(HandPose pose, Transform playSpace)
    {
        (pose.Side, pose.Scale, pose.IsTracked, pose.IsPoseValid, pose.IsPoseHighConfidence) = (side, 1f, isTracked, isPoseValid, isPoseHighConfidence);
        // Side and flags are written even for an empty recording, with Scale 1 because none is
        // kept; wrist and bones then stay untouched.
        if (bones is null or [] || localPoses is null) return;

        pose.RootPose = new(playSpace.ToWorldPoint(root.Position), playSpace.Rotation * root.Rotation);
        for (int i = 0; i < bones.Length && i < localPoses.Length; i++)
        {
            pose.SetBoneInfo((HandBoneId)i, bones[i]);
            pose.SetBoneLocalPose((HandBoneId)i, localPoses[i]);
        }
    }
}
