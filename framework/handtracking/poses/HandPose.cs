/*
 * Stores a hand as local bone poses and works out poses from the wrist or the world on demand.
 * Writing a local pose marks the cache stale, and the next read of IsComplete or of a wrist or
 * world pose rebuilds it once. World poses are RootPose times the cached one, so moving the wrist
 * needs no rebuild.
 */
namespace QuillfenVR.HandTracking;

/// <summary>One whole hand: each bone as seen from its parent. A source has a few of them, and fills them anew in each frame.</summary>
public class HandPose
{
    private const int BoneCount = (int)HandBoneId.Max;

    public HandSide Side;
    public bool IsTracked, IsPoseValid, IsPoseHighConfidence;
    public float Scale;
    public HandBoneInfo[] Bones = new HandBoneInfo[BoneCount];

    /// <summary>The pose of the wrist, in the world.</summary>
    public HandBonePose RootPose;

    private readonly HandBonePose[] localSpacePoses = new HandBonePose[BoneCount], cachedHandSpacePoses = new HandBonePose[BoneCount];
    private bool posesDirty, isComplete;

    /// <summary>No bone that the source has is missing.</summary>
    public bool IsComplete
    {
        get
        {
            CacheBonePoses();
            return isComplete;
        }
    }

    public HandBoneInfo GetBoneInfo(HandBoneId bone) => bone == HandBoneId.Invalid ? HandBoneInfo.Default : Bones[(int)bone];

    /// <summary>
    /// Infos go in before poses: SetBonePosesInTrackingSpace reads them to decide which bones are
    /// seen, and this call does not mark the cache stale.
    /// </summary>
    public void SetBoneInfo(HandBoneId bone, HandBoneInfo info)
    {
        if (bone != HandBoneId.Invalid) Bones[(int)bone] = info;
    }

    public void SetBoneLocalPose(HandBoneId bone, in HandBonePose pose)
    {
        localSpacePoses[(int)bone] = pose;
        posesDirty = true;
    }

    /// <summary>Takes all bones as seen from one place. One that is not seen sits on its parent, and those after it are measured from there.</summary>
    public void SetBonePosesInTrackingSpace(HandBonePose[] poses, ref HandBonePose root, Quaternion offset)
    {
        // Changes both root and the poses array. Each bone ends up with the offset on its
        // rotation, while its position stays.
        root.Rotation *= offset;
        for (var bone = HandBoneId.WristRoot; bone < HandBoneId.Max; bone++)
        {
            // The parent's entry was already rewritten in this loop. If IndexMiddle is not seen,
            // it takes IndexProximal's pose, and IndexDistal is measured from there, so it still
            // ends up where it was seen.
            var parent = bone.Parent() is >= 0 and var above ? poses[(int)above] : root;
            var local = HandBonePose.Default;
            if (Bones[(int)bone] is { IsUsed: true, IsTracking: true })
            {
                local = parent.WorldToLocal(poses[(int)bone]);
                local.Rotation *= offset;
            }
            poses[(int)bone] = parent * local;
            SetBoneLocalPose(bone, local);
        }
    }

    public HandBonePose GetBonePose(HandBoneId bone, HandCoordinateSpace space)
    {
        if (bone == HandBoneId.Invalid)
        {
            Log.Warning("Cannot get pose for Invalid bone");
            return HandBonePose.Default;
        }
        if (space == HandCoordinateSpace.ParentJoint) return localSpacePoses[(int)bone];

        CacheBonePoses();
        return space switch
        {
            HandCoordinateSpace.Wrist => cachedHandSpacePoses[(int)bone],
            HandCoordinateSpace.World => RootPose * cachedHandSpacePoses[(int)bone],
            _ => HandBonePose.Default,
        };
    }

    /// <summary>
    /// Side and Scale stay as they were.
    /// </summary>
    public void Clean()
    {
        IsTracked = IsPoseValid = IsPoseHighConfidence = false;
        RootPose = default;
        CleanBones();
    }

    public void CleanBones()
    {
        // With no bone marked as used, nothing can count as missing, so IsComplete is true for a
        // cleaned hand.
        Array.Fill(Bones, HandBoneInfo.Default);
        Array.Fill(localSpacePoses, HandBonePose.Default);
        posesDirty = true;
    }

    public void CopyFrom(HandPose other)
    {
        (Side, Scale, RootPose) = (other.Side, other.Scale, other.RootPose);
        (IsTracked, IsPoseValid, IsPoseHighConfidence) = (other.IsTracked, other.IsPoseValid, other.IsPoseHighConfidence);
        // Copies the elements and not the arrays, so later changes to either hand leave the other
        // alone.
        other.Bones.CopyTo(Bones, 0);
        other.localSpacePoses.CopyTo(localSpacePoses, 0);
        posesDirty = true;
    }

    /// <summary>
    /// The blend is only as trustworthy as the weaker of the two hands, so the flags are joined
    /// with and. Side and Bones remain this hand's. Scales 1 and 2 with t 0.25 give 1.25.
    /// </summary>
    public void LerpTowards(HandPose other, float t)
    {
        IsTracked &= other.IsTracked;
        IsPoseValid &= other.IsPoseValid;
        IsPoseHighConfidence &= other.IsPoseHighConfidence;
        Scale = Maths.Lerp(Scale, other.Scale, Maths.Clamp01(t));
        RootPose = RootPose.LerpTowards(other.RootPose, t);
        for (int i = 0; i < BoneCount; i++) localSpacePoses[i] = localSpacePoses[i].LerpTowards(other.localSpacePoses[i], t);
        posesDirty = true;
    }

    private void CacheBonePoses()
    {
        if (!posesDirty) return;

        (posesDirty, isComplete) = (false, true);
        for (var bone = HandBoneId.WristRoot; bone < HandBoneId.Max; bone++)
        {
            var parent = bone.Parent() is >= 0 and var above ? cachedHandSpacePoses[(int)above] : HandBonePose.Default;
            var local = localSpacePoses[(int)bone];
            cachedHandSpacePoses[(int)bone] = parent * local;
            // An unseen bone was stored with the default local pose, so a used bone lying on its
            // parent counts as missing. The wrist is left out, because it may rightly coincide
            // with the root.
            if (Bones[(int)bone].IsUsed && bone != HandBoneId.WristRoot && local.IsNear(HandBonePose.Default)) isComplete = false;
        }
    }
}
