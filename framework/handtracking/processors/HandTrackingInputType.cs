using Hands = QuillfenVR.HandTracking.HandTracking;

namespace QuillfenVR.HandTracking;

/// <summary>Hands the rig's hand over when the player lays the controllers down, and back when they take them up.</summary>
public class HandTrackingInputType : HandTrackingProcessor
{
    /// <summary>Moves the hand while it holds a controller.</summary>
    [Authored] private TrackedPoseDriver controllerPose;

    public override int ExecutionOrder => -1;
    public override bool RunsAlways => true;

    public override void UpdateProcessor()
    {
        var type = Hands.IsHandTrackingInUse ? InputType.Hands : InputType.Controllers;
        if (type == hand.InputType) return;

        controllerPose.Enabled = type == InputType.Controllers;
        // A gesture ends with the hand that made it: the next one begins its own.
        hand.Teleport.Set(false);
        hand.MouseClick.Set(false);
        if (type == InputType.Controllers)
        {
            hand.Tracking.HandEverTrackedHighQuality = false;
            hand.Velocity.Clear();
        }
        hand.InputType = type;
        // What a bare hand held would stick to a controller that nobody grips.
        var interaction = hand.HandController.InteractionHandController;
        if (type == InputType.Controllers && !interaction.IsGrabInputButton()) interaction.TryRelease(applyReleaseForces: false, forced: false);
        bool isNew = Rig.IsUsingHandTracking != hand.IsUsingHand;
        Rig.IsUsingHandTracking = hand.IsUsingHand;
        if (isNew) Rig.RaiseHandTrackingUseChanged();
    }
}
