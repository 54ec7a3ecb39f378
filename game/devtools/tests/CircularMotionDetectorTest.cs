using QuillfenVR;

/// <summary>Shows the circle that somebody seems to draw in the air, the clearer the surer it is.</summary>
public class CircularMotionDetectorTest : Component
{
    private const float FollowSpeed = 20f;

    // Metres and seconds of the smallest circle and of the largest.
    [Authored] private float minRadius = 0.1f, maxRadius = 0.5f, minDuration = 0.25f, maxDuration = 1f;

    /// <summary>Frames from one look to the next.</summary>
    [Authored] private int sampleInterval = 1;

    /// <summary>What draws; the right hand, if nothing is given.</summary>
    [Authored] private Transform target;

    /// <summary>Shows each place that counts.</summary>
    [Authored] private ParticleSystem sampleTrail;
    [Authored] private SceneObject circleRoot;
    [Authored] private SpriteRenderer[] circleRenderers = [];

    private CircularMotionDetector detector;
    private float circleIntensity;
    private int frames;

    protected override void OnCreated()
    {
        detector = new(minRadius, maxRadius, minDuration, maxDuration);
        circleRoot.SetActive(false);
    }

    protected override void OnStarted()
    {
        if (!target) target = Rig.Hands[1].Transform;
    }

    protected override void OnFrame()
    {
        if (++frames % sampleInterval != 0 || !detector.Step(target.Position)) return;

        sampleTrail.Transform.Position = target.Position;
        sampleTrail.Emit(1);
    }

    protected override void OnLateFrame()
    {
        bool isSure = detector.Confidence > 0f, isNew = isSure && !circleRoot.ActiveSelf;
        circleRoot.SetActive(isSure);
        if (!isSure) return;

        var (center, axis, radius) = detector.DetectedCircle;
        float share = isNew ? 1f : Maths.Clamp01(FollowSpeed * Time.Delta);
        var circle = circleRoot.Transform;
        circle.SetPose(Vector3.Lerp(circle.Position, center, share), Quaternion.Slerp(circle.Rotation, Quaternion.LookRotation(axis), share));
        circle.LocalScale = Vector3.Lerp(circle.LocalScale, Vector3.One * radius, share);
        circleIntensity = Maths.Lerp(circleIntensity, detector.Confidence, share);
        foreach (var renderer in circleRenderers) renderer.Color = renderer.Color.WithAlpha(circleIntensity);
    }
}
