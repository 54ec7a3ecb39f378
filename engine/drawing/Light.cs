namespace Tidewick.Engine;

public enum LightKind { Point, Spot, Sun }

/// <summary>A lamp. The sun of a scene belongs to its <see cref="SceneLook"/>; one here wins over it.</summary>
public sealed class Light : Component
{
    // Set in the template.
    [Authored] private LightKind kind;
    [Authored] private Color color = new(1f, 0.85f, 0.6f);
    [Authored] private float intensity = 1f;
    [Authored] private float range = 5f;
    [Authored] private float spotAngle = 40f;
    [Authored] private bool hasShadows;

    public LightKind Kind { get => kind; set => kind = value; }
    public Color Color { get => color; set => color = value; }
    public float Intensity { get => intensity; set => intensity = value; }

    /// <summary>Metres up to which it reaches.</summary>
    public float Range { get => range; set => range = value; }

    /// <summary>Degrees from edge to edge.</summary>
    public float SpotAngle { get => spotAngle; set => spotAngle = value; }
    public bool HasShadows { get => hasShadows; set => hasShadows = value; }
}
