using Hands = QuillfenVR.HandTracking.HandTracking;

namespace QuillfenVR.HandTracking;

/// <summary>An open palm turned to the sky points to another place. Closing it goes there.</summary>
public class HandTrackingTeleportInput : HandTrackingProcessor
{
    [Authored] private float teleportDotThreshold = 0.94f;

    /// <summary>Metres from the wrist to a stretched finger's tip, thumb first; 0 leaves a finger out.</summary>
    [Authored] private float[] teleportDistances = [0f, 0.15f, 0.15f, 0.14f, 0f];

    public override int ExecutionOrder => 4;

    public override void UpdateProcessor()
    {
        var interaction = hand.HandController.InteractionHandController;
        bool isReady = hand.Tracking.HandEverTrackedHighQuality
            && hand.IsTracking
            && !interaction.IsGrabbableCurrInHand
            && hand.PalmDotSky >= teleportDotThreshold;
        bool isOpen = IsAnyFingerOpen(), wasAiming = hand.Teleport.IsDown;
        bool confirms = wasAiming && isReady && !isOpen && !interaction.IsCurrClosestGrabbleItem;
        hand.Teleport.Set(isReady && (wasAiming || isOpen) && !confirms);
        if (confirms) hand.Teleport.RaiseTeleportConfirmed();
    }

    private bool IsAnyFingerOpen()
    {
        for (int finger = 0; finger < teleportDistances.Length; finger++)
        {
            var tip = Hands.GetFingerTipPose(hand.Side, (HandFinger)finger, ProcessingStage.Final, HandCoordinateSpace.Wrist).Position;
            if (teleportDistances[finger] > 0f && tip.Length > teleportDistances[finger]) return true;
        }
        return false;
    }
}
