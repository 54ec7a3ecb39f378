namespace QuillfenVR.HandTracking;

/// <summary>Hands as the engine's own devices report them: from a headset, a script or a recording.</summary>
public class EngineHandTrackingPlatform : OpenXRHandTrackingPlatform
{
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
        Read(pose, hand.Joints);
    }
}
