using QuillfenVR.Environment;

/// <summary>The light of a place at some time of day.</summary>
public class LightingPreset
{
    /// <summary>The light from all around. Black leaves it to the look.</summary>
    public Color AmbientLightColor = Color.Black;

    /// <summary>Sun or moon, and the air. None is the place's own look.</summary>
    public SceneLook Look;
    public SkyboxRenderer Sky;
}
