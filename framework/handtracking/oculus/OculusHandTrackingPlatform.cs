/*
 * Turns what the Quest runtime tells of two hands into HandPose objects in the world. Both
 * skeletons are fetched once and kept, and neither hand is read until both are there. Read then
 * sets the flags and the wrist, lets the skeleton chain the bones from the wrist, and hands them
 * to HandPose to be stored parent by parent. The buffers for bones and state serve both hands in
 * turn, so the hands must be read one after the other.
 */
namespace QuillfenVR.HandTracking;

/// <summary>What a Quest headset tells of a hand in each frame, in its own right-handed space.</summary>
public struct OculusHandState
{
    public bool IsTracked, IsConfident;
    public float Scale;
    public HandBonePose Root;

    /// <summary>One for each bone of the skeleton.</summary>
    public Quaternion[] BoneRotations;
}

/// <summary>The part of a Quest headset's runtime that knows hands.</summary>
public interface IOculusHands
{
    bool AreHandsInUse { get; }

    /// <summary>Null until the runtime is ready.</summary>
    OculusSkeletonHierarchy GetSkeleton(HandSide side);
    bool TryGetState(HandSide side, ref OculusHandState state);
}

/// <summary>Hands as a Quest headset sees them.</summary>
public class OculusHandTrackingPlatform(IOculusHands runtime) : HandTrackingPlatform
{
    /// <summary>
    /// Bones are mirrored in x but the wrist in z, and WristFixup, a half turn about y, joins the
    /// two: (1, 2, 3) becomes (-1, 2, 3) in the skeleton, and the turn makes it (1, 2, -3), just as
    /// FlipZ would.
    /// </summary>
    private static readonly Quaternion WristFixup = new(0f, 1f, 0f, 0f), LeftOffset = Quaternion.Euler(180f, 90f, 0f), RightOffset = Quaternion.Euler(0f, 90f, 0f);

    private readonly HandBonePose[] bones = new HandBonePose[(int)HandBoneId.Max];
    private OculusSkeletonHierarchy left, right;
    private OculusHandState state = new() { BoneRotations = new Quaternion[OculusSkeletonHierarchy.BoneCount] };

    public override bool IsHandTrackingEnabled => true;
    protected override bool GetHandTrackingInUse() => runtime.AreHandsInUse;

    protected override void GetRawHandPoses(HandPose leftPose, HandPose rightPose)
    {
        if (runtime.AreHandsInUse) (left, right) = (left ?? runtime.GetSkeleton(HandSide.Left), right ?? runtime.GetSkeleton(HandSide.Right));
        if (left is null || right is null) return;

        Read(HandSide.Left, left, leftPose);
        Read(HandSide.Right, right, rightPose);
    }

    private void Read(HandSide side, OculusSkeletonHierarchy skeleton, HandPose pose)
    {
        if (!runtime.TryGetState(side, ref state)) return;

        (pose.Side, pose.Scale, pose.IsTracked, pose.IsPoseValid, pose.IsPoseHighConfidence) =
            (side, state.Scale, state.IsTracked, state.IsTracked, state.IsTracked && state.IsConfident);
        // The flags are already set to false by now; wrist and bones are left as they were.
        if (!state.IsTracked) return;

        var offset = side == HandSide.Right ? RightOffset : LeftOffset;
        var origin = Rig.Origin;
        pose.RootPose = new(origin.ToWorldPoint(FlipZ(state.Root.Position)), origin.Rotation * FlipZ(state.Root.Rotation) * WristFixup * offset);
        // Clears what the other hand left in the shared buffer, as Fill writes only the bones this
        // skeleton has.
        Array.Fill(bones, HandBonePose.Default);
        skeleton.Fill(bones, pose, state.BoneRotations);
        var root = HandBonePose.Default;
        // RootPose already ends in the same offset, so this root starts from the default pose and
        // is thrown away afterwards.
        pose.SetBonePosesInTrackingSpace(bones, ref root, offset);
    }

    private static Vector3 FlipZ(Vector3 p) => new(p.x, p.y, -p.z);
    private static Quaternion FlipZ(Quaternion q) => new(-q.x, -q.y, q.z, q.w);
}
