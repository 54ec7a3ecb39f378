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

    /// <summary>How much of the sun they take away: 0 to 1.</summary>
    [Authored] public float shadowStrength = 1f;

    // How light becomes colour.
    [Authored] public float exposure = 1.08f;
    [Authored] public float saturation = 1.16f;
    [Authored] public float contrast = 0.48f;

    // For scenes that have none of their own.
    private static readonly SceneLook Plain = new();

    /// <summary>The look of the active scene, or any if that has none.</summary>
    public static SceneLook Active
    {
        get
        {
            var looks = World.Current.Stage.Looks;
            foreach (var look in looks)
                if (look.SceneObject.Scene == World.Current.Scenes.Active) return look;
            return looks.Count > 0 ? looks[0] : Plain;
        }
    }

    /// <summary>What is drawn behind everything. Without one, the colours of the look.</summary>
    public static Material? Sky { get => World.Current.Stage.Sky; set => World.Current.Stage.Sky = value; }

    /// <summary>The light from all around as a painted colour. Setting it keeps how much warmer it is from below.</summary>
    public Color Ambient
    {
        get => new(MathF.Pow(skyLight.x, 1f / 2.2f), MathF.Pow(skyLight.y, 1f / 2.2f), MathF.Pow(skyLight.z, 1f / 2.2f));
        set
        {
            var light = new Vector3(MathF.Pow(value.r, 2.2f), MathF.Pow(value.g, 2.2f), MathF.Pow(value.b, 2.2f));
            groundLight = new Vector3(Part(groundLight.x, skyLight.x) * light.x, Part(groundLight.y, skyLight.y) * light.y, Part(groundLight.z, skyLight.z) * light.z);
            skyLight = light;

            static float Part(float below, float above) => above > 0f ? below / above : 1f;
        }
    }

    /// <summary>The middle colour that gives the sky this light at a height: up to 0.12, where 1 is straight above.</summary>
    public Vector3 MiddleThrough(float height, Vector3 light) => horizon + ((light - horizon) / (1f - MathF.Exp(-height * 6.5f)));

    /// <summary>Takes over light and air from somewhere between two others; how far shadows reach stays as it is.</summary>
    public void Blend(SceneLook from, SceneLook to, float share)
    {
        toSun = Vector3.Lerp(from.toSun.Normalized, to.toSun.Normalized, share);
        sunLight = Vector3.Lerp(from.sunLight, to.sunLight, share);
        (skyLight, groundLight) = (Vector3.Lerp(from.skyLight, to.skyLight, share), Vector3.Lerp(from.groundLight, to.groundLight, share));
        horizon = Vector3.Lerp(from.horizon, to.horizon, share);
        (middleSky, zenith) = (Vector3.Lerp(from.middleSky, to.middleSky, share), Vector3.Lerp(from.zenith, to.zenith, share));
        haze = Maths.Lerp(from.haze, to.haze, share);
        (exposure, saturation, contrast) = (
            Maths.Lerp(from.exposure, to.exposure, share),
            Maths.Lerp(from.saturation, to.saturation, share),
            Maths.Lerp(from.contrast, to.contrast, share));
    }

    protected internal override void OnEnabled() => World.Current.Stage.Looks.Add(this);
    protected internal override void OnDisabled() => World.Current.Stage.Looks.Remove(this);
}
