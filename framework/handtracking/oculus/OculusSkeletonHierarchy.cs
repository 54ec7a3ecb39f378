/*
 * Chains the Quest's own bones from the wrist outward and files them under HandBoneId. Fill
 * multiplies each bone's fixed place and current rotation onto its parent's pose, then writes the
 * result and the bone's info for those that have a HandBoneId. The static table links the two
 * numberings by position.
 */
namespace QuillfenVR.HandTracking;

/// <summary>The bones of a hand as a Quest headset has them, each with its place on its parent and its thickness. Parents come first.</summary>
public sealed class OculusSkeletonHierarchy(int[] parents, Vector3[] places, float[] radii)
{
    public const int BoneCount = 24;

    private const HandBoneId None = HandBoneId.Invalid; // a stub of the forearm

    /// <summary>
    /// The order is that of the runtime's bone indices: entry 6 is IndexProximal, so bone 6 lands
    /// in slot 7 of the target array.
    /// </summary>
    private static readonly HandBoneId[] Bones =
    [
        HandBoneId.WristRoot, None, HandBoneId.ThumbTrapezium, HandBoneId.ThumbMetacarpal, HandBoneId.ThumbProximal, HandBoneId.ThumbDistal,
        HandBoneId.IndexProximal, HandBoneId.IndexMiddle, HandBoneId.IndexDistal, HandBoneId.MiddleProximal, HandBoneId.MiddleMiddle, HandBoneId.MiddleDistal,
        HandBoneId.RingProximal, HandBoneId.RingMiddle, HandBoneId.RingDistal, HandBoneId.PinkyMetacarpal, HandBoneId.PinkyProximal, HandBoneId.PinkyMiddle, HandBoneId.PinkyDistal,
        HandBoneId.ThumbTip, HandBoneId.IndexTip, HandBoneId.MiddleTip, HandBoneId.RingTip, HandBoneId.PinkyTip,
    ];

    private readonly HandBonePose[] poses = new HandBonePose[BoneCount];

    public static HandBoneId BoneOf(int oculusBone) => oculusBone is >= 0 and < BoneCount ? Bones[oculusBone] : None;

    /// <summary>Poses as seen from the wrist.</summary>
    public void Fill(HandBonePose[] into, HandPose pose, Quaternion[] rotations)
    {
        for (int i = 0; i < BoneCount; i++)
        {
            // Reads a pose worked out earlier in this same loop; were a child listed before its
            // parent, it would get the parent's pose from the last call.
            var parent = parents[i] < 0 ? HandBonePose.Default : poses[parents[i]];
            poses[i] = parent * new HandBonePose(new(-places[i].x, places[i].y, places[i].z), new(rotations[i].x, -rotations[i].y, -rotations[i].z, rotations[i].w));
            // The stub's pose stays in poses for any bone that hangs on it, but is not handed out.
            if (BoneOf(i) is not (not None and var bone)) continue;

            into[(int)bone] = poses[i];
            pose.SetBoneInfo(bone, new HandBoneInfo { Id = bone, Radius = i < radii.Length ? radii[i] : 0f, IsTracking = true, IsUsed = true });
        }
    }
}
