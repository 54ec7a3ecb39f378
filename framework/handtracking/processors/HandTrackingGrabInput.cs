using System.Globalization;
using Hands = QuillfenVR.HandTracking.HandTracking;

namespace QuillfenVR.HandTracking;

/// <summary>Measures how far the hand and each finger is closed.</summary>
public class HandTrackingGrabInput : HandTrackingProcessor
{
    // Metres from the wrist to the tip of the index, squared, of a closed and an open hand.
    private const float Closed = 0.010201f, Open = 0.039204f;
    private const float StretchedFinger = 0.198f;
    private const float ThumbMaxCurlAngle = 90f, FingerMaxCurlAngle = 160f;

    /// <summary>For developers: at each fingertip, how far it is curled.</summary>
    public static bool DrawDebugCurledness { get; set; }

    public override int ExecutionOrder => 2;

    public override void UpdateProcessor()
    {
        if (!hand.IsTracking) return;

        hand.Grab.GrabPercentage = HowOpen(hand.Side, ProcessingStage.Raw);
        for (var finger = HandFinger.Thumb; finger < HandFinger.Max; finger++) hand.Grab.FingerCurlPercentage[(int)finger] = CurlOf(finger);
        if (DrawDebugCurledness) DrawCurls();
    }

    private void DrawCurls()
    {
        for (var finger = HandFinger.Thumb; finger < HandFinger.Max; finger++)
        {
            var tip = Hands.GetFingerTipPose(hand.Side, finger, ProcessingStage.Raw, HandCoordinateSpace.World);
            DebugGraphics.DrawLabel(tip.Position, hand.Grab.FingerCurlPercentage[(int)finger].ToString("0.0", CultureInfo.InvariantCulture), 0.05f);
            DebugGraphics.DrawAxes(tip.Position, tip.Rotation, axisThickness: 0.001f, axisLength: 0.015f);
        }
    }

    /// <summary>Metres from the wrist to a fingertip.</summary>
    public float InternalGetGrabbedDistanceByFinger(HandFinger finger) =>
        Hands.GetFingerTipPose(hand.Side, finger, ProcessingStage.Final, HandCoordinateSpace.Wrist).Position.Length;

    /// <summary>A child's hand is as open as a large one when its finger is stretched.</summary>
    public static float HowOpen(HandSide side, ProcessingStage stage)
    {
        float stretched = 0f;
        for (var bone = HandBoneId.IndexMetacarpal; bone <= HandBoneId.IndexTip; bone++)
            stretched += Hands.GetBonePose(side, bone, stage, HandCoordinateSpace.ParentJoint).Position.Length;
        if (stretched <= 0f) return 1f;

        var tip = Hands.GetFingerTipPose(side, HandFinger.Index, stage, HandCoordinateSpace.Wrist).Position * (StretchedFinger / stretched);
        return Maths.Clamp01((tip.LengthSquared - Closed) / (Open - Closed));
    }

    private float CurlOf(HandFinger finger)
    {
        var way = Hands.GetFingerTipPose(hand.Side, finger, ProcessingStage.Raw, HandCoordinateSpace.Wrist).Rotation * Vector3.Forward;
        bool isThumb = finger == HandFinger.Thumb;
        float side = hand.Side == HandSide.Left ? -1f : 1f;
        float angle = isThumb
            ? Vector3.SignedAngle(new Vector3(-0.72f * side, -0.2f, 0.66f), way, new Vector3(0.3f, 0.7f * side, 0.6f * side))
            : Vector3.SignedAngle(Vector3.Forward, new Vector3(0f, way.y, way.z), Vector3.Right);
        // A closed finger has turned by more than half a circle, one that is bent back by less than none.
        angle = Maths.Repeat(angle, 360f);
        return Maths.Clamp01((angle > 270f ? 0f : angle) / (isThumb ? ThumbMaxCurlAngle : FingerMaxCurlAngle));
    }
}
