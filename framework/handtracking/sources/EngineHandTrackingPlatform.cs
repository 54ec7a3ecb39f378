namespace QuillfenVR.HandTracking;

/// <summary>Hands as the engine's own devices report them: from a headset, a script or a recording.</summary>
public class EngineHandTrackingPlatform : HandTrackingPlatform
{
    private const int WristJoint = 1, FirstThumbJoint = 2, FirstIndexJoint = 6, FirstRingJoint = 17;

    private readonly HandBonePose[] poses = new HandBonePose[(int)HandBoneId.Max];

    public override bool IsHandTrackingEnabled => true;
    protected override bool GetHandTrackingInUse() => Input.LeftHand.IsBare || Input.RightHand.IsBare;

    protected override void GetRawHandPoses(HandPose left, HandPose right)
    {
        Read(Input.LeftHand, left, HandSide.Left);
        Read(Input.RightHand, right, HandSide.Right);
    }

    private void Read(TrackedHand hand, HandPose pose, HandSide side)
    {
        (pose.Side, pose.Scale) = (side, 1f);
        if (!hand.IsBare) return;

        pose.IsTracked = hand.IsValid;
        pose.IsPoseValid = pose.IsPoseHighConfidence = hand.IsTracked;
        for (var bone = HandBoneId.WristRoot; bone < HandBoneId.Max; bone++)
        {
            int joint = JointOf(bone);
            if (joint < 0) continue;

            var seen = hand.Joints[joint];
            poses[(int)bone] = ToWorld(seen);
            pose.SetBoneInfo(bone, new HandBoneInfo { Id = bone, Radius = seen.Radius, IsTracking = seen.IsValid, IsUsed = true });
        }
        var root = pose.RootPose = ToWorld(hand.Joints[WristJoint]);
        pose.SetBonePosesInTrackingSpace(poses, ref root, Quaternion.Identity);
    }

    /// <summary>The devices also have the palm and the ring finger's bone in it, but not the root of the thumb.</summary>
    private static int JointOf(HandBoneId bone) => bone switch
    {
        HandBoneId.WristRoot => WristJoint,
        HandBoneId.ThumbTrapezium => -1,
        <= HandBoneId.ThumbTip => bone - HandBoneId.ThumbMetacarpal + FirstThumbJoint,
        <= HandBoneId.MiddleTip => bone - HandBoneId.IndexMetacarpal + FirstIndexJoint,
        _ => bone - HandBoneId.RingProximal + FirstRingJoint,
    };

    private static HandBonePose ToWorld(in HandJoint joint)
    {
        var rig = QuillfenVRStorage.Instance ? QuillfenVRStorage.Instance.MasterHMDAndInputController : null;
        return rig == null ? new(joint.Position, joint.Rotation) : new(rig.Origin.ToWorldPoint(joint.Position), rig.Origin.Rotation * joint.Rotation);
    }
}
