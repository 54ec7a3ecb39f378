/*
 * Runs after the hand has been moved, and turns its step since the last frame into a velocity
 * relative to the cabin.
 */
namespace QuillfenVR.HandTracking;

/// <summary>Remembers how the hand moved last, for throws.</summary>
public class HandTrackingVelocityInput : HandTrackingProcessor
{
    private Vector3 lastHandPosition;
    private bool wasTracking;

    public override int ExecutionOrder => 3;

    public override void UpdateProcessor()
    {
        var holding = hand.HandController.InteractionHandController;
        var position = holding.Transform.Position;
        // Needs two tracked frames in a row, or the jump on return would count as speed. 0.02 m in
        // 0.01 s gives 2 m/s.
        if (hand.IsTracking && wasTracking) hand.Velocity.Add(position, ((position - lastHandPosition) / Time.Delta) - holding.CabinVelocity);
        (lastHandPosition, wasTracking) = (position, hand.IsTracking);
    }
}
