namespace Tidewick.Engine;

/// <summary>How a collider's surface grips and bounces.</summary>
/// <remarks>Of two surfaces that meet, the mean friction and the greater bounciness count.</remarks>
public sealed class SurfaceMaterial : Asset
{
    private const float UsualFriction = 0.6f;

    [Authored] private float friction = UsualFriction;
    [Authored] private float bounciness;

    public float Friction { get => friction; set => friction = value; }

    /// <summary>The share of the speed that comes back, 0 to 1.</summary>
    public float Bounciness { get => bounciness; set => bounciness = value; }

    internal static float FrictionOf(SurfaceMaterial? surface) => surface == null ? UsualFriction : MathF.Max(surface.friction, 0f);
    internal static float BouncinessOf(SurfaceMaterial? surface) => surface == null ? 0f : Math.Clamp(surface.bounciness, 0f, 1f);
}
