namespace Tidewick.Engine;

public enum LightKind { Point, Spot, Sun }

/// <summary>A lamp. The sun itself belongs to the <see cref="SceneLook"/>; a light of that kind takes its place.</summary>
/// <remarks>The eight that matter most to the viewer shine; only the sun throws shadows.</remarks>
public sealed class Light : Component
{
    // Set in the template.
    [Authored] private LightKind kind;
    [Authored] private Color color = new(1f, 0.85f, 0.6f);
    [Authored] private float intensity = 1f;
    [Authored] private float range = 5f;
    [Authored] private float spotAngle = 40f;
    [Authored] private ShadowMode shadows = ShadowMode.On;
    [Authored] private float shadowStrength = 1f;

    public LightKind Kind { get => kind; set => kind = value; }
    public Color Color { get => color; set => color = value; }
    public float Intensity { get => intensity; set => intensity = value; }

    /// <summary>Metres up to which it reaches.</summary>
    public float Range { get => range; set => range = value; }

    /// <summary>Degrees from edge to edge.</summary>
    public float SpotAngle { get => spotAngle; set => spotAngle = value; }

    /// <summary>Off takes the shadows from a sun.</summary>
    public ShadowMode Shadows { get => shadows; set => shadows = value; }

    /// <summary>How much of a sun's light they take away: 0 to 1.</summary>
    public float ShadowStrength { get => shadowStrength; set => shadowStrength = value; }

    /// <summary>Linear, as it arrives nearby.</summary>
    internal Vector3 Strength => new(Linear(color.r) * intensity, Linear(color.g) * intensity, Linear(color.b) * intensity);

    protected internal override void OnEnabled() => World.Current.Stage.Lights.Add(this);
    protected internal override void OnDisabled() => World.Current.Stage.Lights.Remove(this);

    private static float Linear(float painted) => MathF.Pow(painted, 2.2f);
}
