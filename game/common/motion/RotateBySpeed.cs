/// <summary>Turns as fast as it is carried along, like a wheel or a pinwheel.</summary>
public class RotateBySpeed : Component
{
    /// <summary>For each metre in a <see cref="Time.UsualStep"/>.</summary>
    private const float SpeedPerMetre = 100f;
    private const float Smoothing = 10f;

    /// <summary>Degrees a second about each axis, at a speed of 1.</summary>
    [Authored] private Vector3 rotationSpeed;
    [Authored] private float SpeedCap = 100000f;

    private Vector3 lastPosition;

    public float Speed { get; private set; }
    public Vector3 RotationSpeed => rotationSpeed;

    public void SetSpeed(Vector3 speed) => rotationSpeed = speed;
    public void IncreaseSpeed() => rotationSpeed *= 2f;
    public void DecreaseSpeed() => rotationSpeed *= 0.5f;

    protected override void OnEnabled() => lastPosition = Transform.Position;

    protected override void OnFrame()
    {
        if (Time.Delta == 0f) return;

        float metres = Vector3.Distance(Transform.Position, lastPosition) * Time.UsualStep / Time.Delta;
        Speed = Maths.Lerp(Speed, metres * SpeedPerMetre, Smoothing * Time.Delta);
        if (Speed > 0f) Transform.Rotate(Vector3.ClampLength(rotationSpeed * (Time.Delta * Speed), SpeedCap));
    }

    protected override void OnLateFrame() => lastPosition = Transform.Position;
}
