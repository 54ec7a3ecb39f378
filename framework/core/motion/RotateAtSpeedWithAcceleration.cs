namespace QuillfenVR;

/// <summary>Spins about its own axes and takes its time to change speed.</summary>
public class RotateAtSpeedWithAcceleration : Component
{
    // Degrees a second, and degrees a second each second.
    [Authored] private Vector3 defaultRotationSpeed;
    [Authored] private float acceleration = 100f;

    private Vector3 targetRotationSpeed;

    public Vector3 CurrentRotationSpeed { get; private set; }

    public void SetSpeed(Vector3 speed) => targetRotationSpeed = speed;

    protected override void OnCreated() => CurrentRotationSpeed = targetRotationSpeed = defaultRotationSpeed;

    protected override void OnFrame()
    {
        CurrentRotationSpeed = Vector3.MoveTowards(CurrentRotationSpeed, targetRotationSpeed, acceleration * Time.Delta);
        Transform.Rotate(CurrentRotationSpeed * Time.Delta);
    }
}
