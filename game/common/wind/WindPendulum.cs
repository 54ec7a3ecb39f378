namespace QuillfenVR.Environment;

/// <summary>Something that hangs between two points, or from a hook, and swings about its own x axis: lampions, signs, washing.</summary>
public class WindPendulum : Component, IManualUpdate
{
    [Authored] private WindSampler windSampler;

    private const float Gravity = 9.81f;

    // Set in the template: metres from the axis to the weight, how much wind it catches, and what share of the swing is lost in a second.
    [Authored] private float length = 0.5f;
    [Authored] private float area = 0.12f;
    [Authored] private float damping = 0.5f;

    private Quaternion rest;
    private float angle, speed;

    protected override void OnCreated() => rest = Transform.LocalRotation;

    protected override void OnEnabled() => UpdateManager.RegisterManualUpdate(this);
    protected override void OnDisabled() => UpdateManager.UnRegisterManualUpdate(this);

    void IManualUpdate.ManualUpdate()
    {
        float push = Vector3.Dot(windSampler.LastSampledWind, Transform.Forward) * area;
        float step = MathF.Min(Time.Delta, 0.03f);
        speed += ((-Gravity * MathF.Sin(angle)) + push - (speed * damping * length)) / length * step;
        angle += speed * step;
        Transform.LocalRotation = rest * Quaternion.Euler(-angle * Maths.ToDegrees, 0f, 0f);
    }
}
