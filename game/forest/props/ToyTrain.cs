/// <summary>How a toy train is to roll. Whoever pushes it does the rest.</summary>
public class ToyTrain : Component
{
    [Authored] private Transform[] wheels = [];

    /// <summary>Metres below a wheel in which it feels the ground.</summary>
    [Authored] private float raycastLength;
    [Authored] private float maxWheelSpeed, wheelSpeedMultiplier, wheelDragUngrounded, wheelDragGrounded;
}
