namespace QuillfenVR;

/// <summary>Hair that trails behind by each axis alone. It swings wider than <see cref="HairSwing"/>, needs no head above it, and suits tassels and tails, too.</summary>
public class HairSwing_OLD : Component, IManualLateUpdate
{
    [Authored] private int smoothFrames = 8;

    /// <summary>Beyond its limits a link goes on by so small a part.</summary>
    [Authored] private int damper = 3;

    /// <summary>How much of what tilts it the hair makes up for.</summary>
    [Authored] private float gravityStrength = 0.3f;

    /// <summary>Degrees for each metre a second.</summary>
    [Authored] private float rateMultiplier = 20f;
    [Authored] private float lowLimitY = -50f, highLimitY = 50f, lowLimitZ = -50f, highLimitZ = 50f;

    private readonly List<(Transform Link, Vector3 Offset, Quaternion Upright)> links = [];
    private SmoothSpeed speed;
    private float turnAtRest;

    protected override void OnStarted()
    {
        if (Transform.ChildCount == 0) Log.Error("ERROR: This object has no children, there are supposed to be child bones to swing around.", this);
        for (var link = Transform; link.ChildCount > 0;)
        {
            link = link.Children[0];
            links.Add((link, link.LocalRotation.EulerAngles, link.Rotation));
        }
        turnAtRest = Transform.Rotation.EulerAngles.y;
    }

    protected override void OnEnabled()
    {
        speed = new(Transform, smoothFrames);
        UpdateManager.RegisterManualLateUpdate(this);
    }

    protected override void OnDisabled() => UpdateManager.UnRegisterManualLateUpdate(this);

    public void ManualLateUpdate()
    {
        if (Time.Delta <= 0f) return;

        float turn = Transform.Rotation.EulerAngles.y;
        var rate = Quaternion.Euler(0f, -turn, 0f) * speed.Measure() * rateMultiplier;
        var turned = Quaternion.Euler(0f, turn - turnAtRest, 0f);
        foreach (var (link, offset, upright) in links)
        {
            link.LocalRotation = Quaternion.Euler(offset.x, offset.y - rate.z, offset.z - rate.x);
            link.Rotation = Quaternion.Slerp(link.Rotation, turned * upright, gravityStrength);
            var bent = link.LocalRotation.EulerAngles;
            link.LocalRotation = Quaternion.Euler(bent.x, Soften(bent.y, offset.y, lowLimitY, highLimitY), Soften(bent.z, offset.z, lowLimitZ, highLimitZ));
        }
    }

    private float Soften(float angle, float offset, float low, float high)
    {
        float bend = Maths.DeltaAngle(offset, angle), within = Math.Clamp(bend, low, high);
        return offset + within + ((bend - within) / damper);
    }
}
