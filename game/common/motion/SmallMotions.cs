/// <summary>Turns as fast as it is carried along, like a wheel or a pinwheel.</summary>
public class RotateBySpeed : Component
{
    private const float SpeedPerMetre = 100f, Smoothing = 10f;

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
        Speed = Maths.Lerp(Speed, Vector3.Distance(Transform.Position, lastPosition) * SpeedPerMetre, Smoothing * Time.Delta);
        if (Speed > 0f) Transform.Rotate(Vector3.ClampLength(rotationSpeed * (Time.Delta * Speed), SpeedCap));
    }

    protected override void OnLateFrame() => lastPosition = Transform.Position;
}

/// <summary>Leans with the way that it is carried. It adds to a rotation that something else sets each frame.</summary>
public class SwayBySpeed : Component
{
    private const float Smoothing = 90f;

    [Authored] private Vector3 rotationAxis = Vector3.Forward;

    /// <summary>In whose frame the way is measured; none takes this object's own.</summary>
    [Authored] private Transform motionRef;
    [Authored] private Vector3 motionAxis = Vector3.Left;
    [Authored] private float rotationMultiplier = 20f, maxRotation = 90f, dampSpeed = 1f;

    private Vector3 lastPosition;
    private float rotationAmount;

    protected override void OnEnabled()
    {
        if (!motionRef) motionRef = Transform;
        lastPosition = Transform.Position;
    }

    protected override void OnFrame()
    {
        var axis = motionRef.ToWorldDirection(motionAxis);
        var way = Transform.Position - lastPosition;
        float along = Vector3.Project(way, axis).Length * MathF.Sign(-Vector3.Dot(way, axis));
        float target = Math.Clamp(along * rotationMultiplier, -maxRotation, maxRotation);
        rotationAmount = Maths.Lerp(rotationAmount, target, dampSpeed * Smoothing * Time.Delta);
    }

    protected override void OnLateFrame()
    {
        Transform.LocalEulerAngles += rotationAxis * rotationAmount;
        lastPosition = Transform.Position;
    }
}

/// <summary>Tumbles slowly, to show itself from all sides.</summary>
public class AutoRotate : Component
{
    [Authored] private float degreesPerSecond = 40f;

    protected override void OnFrame()
    {
        float step = degreesPerSecond * Time.Delta;
        Transform.Rotate(new(step, 0f, 0f));
        Transform.Rotate(new(0f, 0f, step));
    }
}

/// <summary>Floats after another object.</summary>
public class SmoothedMatchPosition : Component
{
    [Authored] private Transform transformToMatch;
    [Authored] private bool positionIsLocal = true;
    [Authored] private float matchSpeed = 1f, positionMultiplier = 1f;

    protected override void OnFrame()
    {
        float share = Time.Delta * matchSpeed;
        if (positionIsLocal) Transform.LocalPosition = Vector3.Lerp(Transform.LocalPosition, transformToMatch.LocalPosition * positionMultiplier, share);
        else Transform.Position = Vector3.Lerp(Transform.Position, transformToMatch.Position * positionMultiplier, share);
    }
}
