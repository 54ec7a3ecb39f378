namespace QuillfenVR.HandTracking;

public enum HandSide { Unknown, Left, Right }

/// <summary>As a camera sees it, or smoothed.</summary>
public enum ProcessingStage { Raw, Final }

/// <summary>What a bone's pose is seen from.</summary>
public enum HandCoordinateSpace { Unknown, ParentJoint, Wrist, World }

public enum HandFinger { Thumb, Index, Middle, Ring, Pinky, Max }

/// <summary>The bones of a hand. Every parent comes before its children; the ring finger has no bone in the palm.</summary>
public enum HandBoneId
{
    Invalid = -1,
    WristRoot,
    ThumbTrapezium, ThumbMetacarpal, ThumbProximal, ThumbDistal, ThumbTip,
    IndexMetacarpal, IndexProximal, IndexMiddle, IndexDistal, IndexTip,
    MiddleMetacarpal, MiddleProximal, MiddleMiddle, MiddleDistal, MiddleTip,
    RingProximal, RingMiddle, RingDistal, RingTip,
    PinkyMetacarpal, PinkyProximal, PinkyMiddle, PinkyDistal, PinkyTip,
    Max,
}

public static class HandTrackingExtensions
{
    /// <summary>-1 for the wrist, and for what is no bone.</summary>
    public static HandBoneId Parent(this HandBoneId bone) => bone switch
    {
        <= HandBoneId.WristRoot or >= HandBoneId.Max => HandBoneId.Invalid,
        HandBoneId.ThumbTrapezium or HandBoneId.IndexMetacarpal or HandBoneId.MiddleMetacarpal or HandBoneId.RingProximal or HandBoneId.PinkyMetacarpal =>
            HandBoneId.WristRoot,
        _ => bone - 1,
    };

    public static HandBoneId Tip(this HandFinger finger) => finger switch
    {
        HandFinger.Thumb => HandBoneId.ThumbTip,
        HandFinger.Index => HandBoneId.IndexTip,
        HandFinger.Middle => HandBoneId.MiddleTip,
        HandFinger.Ring => HandBoneId.RingTip,
        HandFinger.Pinky => HandBoneId.PinkyTip,
        _ => HandBoneId.Invalid,
    };

    public static HandSide ToHandSide(this Handedness hand) => hand switch
    {
        Handedness.Left => HandSide.Left,
        Handedness.Right => HandSide.Right,
        _ => HandSide.Unknown,
    };
}
