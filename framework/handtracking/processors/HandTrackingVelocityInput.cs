namespace QuillfenVR.HandTracking;

/// <summary>Remembers how the hand moved last, for throws.</summary>
public class HandTrackingVelocityInput : HandTrackingProcessor
{
    private Vector3 lastHandPosition;

    public override int ExecutionOrder => 3;

    public override void UpdateProcessor()
    {
        if (!hand.IsTracking) return;

        var position = hand.HandController.InteractionHandController.Transform.Position;
        hand.Velocity.Add((position - lastHandPosition) / Time.Delta);
        lastHandPosition = position;
    }
}
