namespace Tidewick.Engine;

/// <summary>The light and the air of a scene: sun, sky, haze and sea. The one in the active scene counts.</summary>
public sealed class SceneLook : Component
{
    // Set in the scene.
    /// <summary>Points to the sun.</summary>
    [Authored] public Vector3 sun = new(-0.66f, 0.6f, -0.5f);
    [Authored] public Color sunColor = new(1f, 0.898f, 0.756f);

    /// <summary>Thickens the air with distance, per metre.</summary>
    [Authored] public float haze = 0.0027f;

    /// <summary>Metres around the viewer in which things throw fine shadows.</summary>
    [Authored] public float shadowReach = 5.5f;
    [Authored] public float shadowSoftness = 1.3f;

    [Authored] public bool hasSea = true;
    [Authored] public float seaLevel = -5f;
}
