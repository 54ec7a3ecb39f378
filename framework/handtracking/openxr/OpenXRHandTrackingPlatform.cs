namespace QuillfenVR.HandTracking;

/// <summary>Hands that come as the 26 joints of an OpenXR runtime: palm, wrist, and each finger from its root to its tip.</summary>
public abstract class OpenXRHandTrackingPlatform : HandTrackingPlatform
{
    private const int WristJoint = 1, FirstThumbJoint = 2, FirstIndexJoint = 6, FirstRingJoint = 17;

    private readonly HandBonePose[] poses = new HandBonePose[(int)HandBoneId.Max];

    public override bool IsHandTrackingEnabled => true;

    /// <summary>Fills a hand that is seen. The joints are seen from the middle of the play space.</summary>
    protected void Read(HandPose pose, ReadOnlySpan<HandJoint> joints)
    {
        for (var bone = HandBoneId.WristRoot; bone < HandBoneId.Max; bone++)
        {
            int joint = JointOf(bone);
            if (joint < 0) continue;

            var seen = joints[joint];
            poses[(int)bone] = ToWorld(seen);
            pose.SetBoneInfo(bone, new HandBoneInfo { Id = bone, Radius = seen.Radius, IsTracking = seen.IsValid, IsUsed = true });
        }
        var root = pose.RootPose = ToWorld(joints[WristJoint]);
        pose.SetBonePosesInTrackingSpace(poses, ref root, Quaternion.Identity);
    }

    /// <summary>There are also the palm and the ring finger's bone in it, but not the root of the thumb.
    /// The bones in the palm count too, or a solid hand would have holes before two of its fingers.</summary>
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
        return Rig == null ? new(joint.Position, joint.Rotation) : new(Rig.Origin.ToWorldPoint(joint.Position), Rig.Origin.Rotation * joint.Rotation);
    }
}
