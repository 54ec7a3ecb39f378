namespace Tidewick.Engine;

/// <summary>How a collider's surface grips and bounces.</summary>
public sealed class SurfaceMaterial : Asset
{
    [Authored] private float friction = 0.6f;
    [Authored] private float bounciness;

    public float Friction { get => friction; set => friction = value; }

    /// <summary>The share of the speed that comes back, 0 to 1.</summary>
    public float Bounciness { get => bounciness; set => bounciness = value; }
}
