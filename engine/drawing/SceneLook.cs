namespace Tidewick.Engine;

/// <summary>The light and the air of a scene. The one in the active scene counts.</summary>
/// <remarks>Lights are linear and may exceed 1.</remarks>
public sealed class SceneLook : Component
{
    // Set in the scene; may change at any time.
    /// <summary>Points to the sun.</summary>
    [Authored] public Vector3 toSun = new(-0.66f, 0.6f, -0.5f);
    [Authored] public Vector3 sunLight = new(1f, 0.79f, 0.54f);

    // Light from all around, as it falls on what faces up and down.
    [Authored] public Vector3 skyLight = new(0.57f, 0.57f, 0.79f);
    [Authored] public Vector3 groundLight = new(0.57f, 0.41f, 0.29f);

    // The sky from the horizon up.
    [Authored] public Vector3 horizon = new(1.25f, 1.42f, 1.42f);
    [Authored] public Vector3 middleSky = new(0.34f, 0.86f, 1.35f);
    [Authored] public Vector3 zenith = new(0.09f, 0.42f, 1.05f);

    /// <summary>How much the air hides per metre.</summary>
    [Authored] public float haze = 0.0027f;

    /// <summary>Metres around the viewer within which shadows are fine. Coarser ones reach six times as far, except in lean drawing.</summary>
    [Authored] public float shadowReach = 5.5f;
    [Authored] public float shadowSoftness = 1.3f;

    // How light becomes colour.
    [Authored] public float exposure = 1.08f;
    [Authored] public float saturation = 1.16f;
    [Authored] public float contrast = 0.48f;

    /// <summary>For scenes that have none of their own.</summary>
    internal static SceneLook Plain { get; } = new();

    protected internal override void OnEnabled() => World.Current.Stage.Looks.Add(this);
    protected internal override void OnDisabled() => World.Current.Stage.Looks.Remove(this);
}
