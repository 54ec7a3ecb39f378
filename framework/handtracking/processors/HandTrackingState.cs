using Hands = QuillfenVR.HandTracking.HandTracking;

namespace QuillfenVR.HandTracking;

/// <summary>Knows whether the hand is seen, how well, and since when.</summary>
public class HandTrackingState : HandTrackingProcessor
{
    /// <summary>A hand that nobody sees takes nothing.</summary>
    [Authored] private SceneObject handGrabZone;

    public override int ExecutionOrder => 0;
    public override bool RunsAlways => true;

    public override void UpdateProcessor()
    {
        bool tracked = Hands.IsTracked(hand.Side), sharp = Hands.IsPoseHighConfidence(hand.Side);
        var state = hand.Tracking;
        state.Tracking.Set(tracked);
        state.ValidPose.Set(Hands.IsPoseValid(hand.Side));
        state.HighQuality.Set(sharp);
        state.LowQuality.Set(tracked && !sharp);
        state.HandEverTrackedHighQuality |= sharp;
        if (tracked) state.LastTrackingTime = Time.Now;
        handGrabZone.SetActive(tracked || !hand.IsUsingHand);
    }
}
