namespace QuillfenVR;

/// <summary>How much each moment of a shaking hand counts while it holds something delicate: by how far it was off, how far turned, and how long ago.</summary>
public class HandTrackingFilterCustomValues : Component
{
    [Authored] private Curve distanceFromLatestPositionBias = Curve.Constant(1f), angleFromLatestRotationBias = Curve.Constant(1f), positionInQueueBias = Curve.Constant(1f);

    public Curve DistanceFromLatestPositionBias => distanceFromLatestPositionBias;
    public Curve AngleFromLatestRotationBias => angleFromLatestRotationBias;
    public Curve PositionInQueueBias => positionInQueueBias;
}
