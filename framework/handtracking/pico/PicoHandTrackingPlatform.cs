namespace QuillfenVR.HandTracking;

/// <summary>What a PICO headset tells of a hand.</summary>
public struct PicoJointLocations
{
    public bool IsActive;
    public float Scale;

    /// <summary>26, or none.</summary>
    public HandJoint[] Joints;
}

/// <summary>The part of a PICO headset's runtime that knows hands.</summary>
public interface IPicoHands
{
    /// <summary>The player's own setting.</summary>
    bool AreHandsAllowed { get; }

    /// <summary>The player uses bare hands, and no controllers.</summary>
    bool AreHandsActive { get; }
    bool TryGetJoints(HandSide side, out PicoJointLocations hand);
}

/// <summary>Hands as a PICO headset sees them.</summary>
public class PicoHandTrackingPlatform(IPicoHands runtime) : OpenXRHandTrackingPlatform
{
    public override bool IsHandTrackingEnabled => runtime.AreHandsAllowed;
    protected override bool GetHandTrackingInUse() => runtime.AreHandsActive;

    protected override void GetRawHandPoses(HandPose left, HandPose right)
    {
        Read(HandSide.Left, left);
        Read(HandSide.Right, right);
    }

    private void Read(HandSide side, HandPose pose)
    {
        pose.Side = side;
        if (!runtime.TryGetJoints(side, out var hand)) return;

        (pose.Scale, pose.IsTracked, pose.IsPoseHighConfidence) = (hand.Scale, runtime.AreHandsActive, hand.IsActive);
        if (hand.Joints is not { Length: TrackedHand.JointCount } joints) return;

        Read(pose, joints);
        pose.IsPoseValid = Array.TrueForAll(pose.Bones, static b => b.IsTracking || !b.IsUsed);
    }
}
