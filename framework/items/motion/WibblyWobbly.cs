namespace QuillfenVR;

/// <summary>Jelly: it stretches and squashes along its way when it comes to a halt.</summary>
public class WibblyWobbly : Component
{
    private const int VELOCITY_HISTORY_LENGTH = 5;
    private const float SPEED_THRESHOLD = 0.01f, SPEED_ROTATION_RATIO = 1f, DECELERATION_INTENSITY_RATIO = 0.65f;

    // Stretching begins a little before squashing, and is the stronger of the two.
    private const float Behind = 0.3f, Across = 0.6f;

    private static readonly Curve _sinusoid = new(new CurveKey(0f, -0.5f), new CurveKey(0.5f, 0.5f), new CurveKey(1f, -0.5f)) { Before = CurveEnd.Loop, After = CurveEnd.Loop };

    [Authored] private float _amplitude = 0.5f;

    /// <summary>Wobbles a second, and the share of its strength that it loses in one.</summary>
    [Authored] private float _frequency = 5f, _decay = 1f;

    /// <summary>Whose motion counts; what turns along it and is stretched; and, inside that, what is seen, which doesn't turn.</summary>
    [Authored] private Transform _root, _wobbler, _content;

    private readonly Vector3[] _velocityHistory = new Vector3[VELOCITY_HISTORY_LENGTH];
    private int currentVelocityHistoryIndex;
    private Vector3 _prevPosition;
    private float _phase, _intensity, _prevSmoothSpeed;
    private bool scaleIsDefault = true;
    private Body _rigidbody;

    protected override void OnCreated() => _rigidbody = GetAbove<Body>();
    protected override void OnStarted() => _prevPosition = _root.Position;

    protected override void OnFrame()
    {
        if (_rigidbody != null && _rigidbody.IsAsleep) Slow(0f);
        else
        {
            var velocity = GetSmoothVelocity();
            float speed = velocity.Length;
            if (speed >= SPEED_THRESHOLD)
                SetWobblerDirection(Vector3.Slerp(_wobbler.Forward, velocity.Normalized, MathF.Max(speed, 0.1f) * SPEED_ROTATION_RATIO * Time.Delta));
            Slow(speed);
        }
        if (_intensity > 0f) Show();
        else if (!scaleIsDefault)
        {
            _wobbler.LocalScale = Vector3.One;
            scaleIsDefault = true;
        }
    }

    private void Slow(float speed)
    {
        _intensity = Math.Clamp((_prevSmoothSpeed - speed) * DECELERATION_INTENSITY_RATIO, MathF.Min(_intensity, 1f), 1f);
        _prevSmoothSpeed = speed;
    }

    private void Show()
    {
        float across = 1f + (_sinusoid.Evaluate(_phase) * _amplitude * _intensity * Across);
        _wobbler.LocalScale = new Vector3(across, across, 1f + (_sinusoid.Evaluate(_phase - Behind) * _amplitude * _intensity));
        scaleIsDefault = false;
        _phase += Time.Delta * _frequency;
        _intensity -= _decay * Time.Delta;
    }

    /// <summary>Gives it a push, from a side or from nowhere.</summary>
    public void Wobble(Vector3 direction = default)
    {
        if (direction != Vector3.Zero) SetWobblerDirection(direction);
        (_phase, _intensity) = (0f, 1f);
    }

    public void SetWobblerDirection(Vector3 direction)
    {
        _wobbler.Rotation = Quaternion.LookRotation(direction, Vector3.Up);
        _content.Rotation = _root.Rotation;
    }

    /// <summary>The mean of the last few frames.</summary>
    public Vector3 GetSmoothVelocity()
    {
        if (Time.Delta > 0f) _velocityHistory[currentVelocityHistoryIndex] = (_root.Position - _prevPosition) / Time.Delta;
        _prevPosition = _root.Position;
        currentVelocityHistoryIndex = (currentVelocityHistoryIndex + 1) % VELOCITY_HISTORY_LENGTH;
        var sum = Vector3.Zero;
        foreach (var velocity in _velocityHistory) sum += velocity;
        return sum / VELOCITY_HISTORY_LENGTH;
    }
}
