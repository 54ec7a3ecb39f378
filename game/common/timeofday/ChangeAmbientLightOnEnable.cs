/// <summary>Sets the light from all around whenever it is enabled.</summary>
public class ChangeAmbientLightOnEnable : Component
{
    /// <summary>Brings back the light that there was when this woke.</summary>
    [Authored] private bool UseOriginalColor;
    [Authored] private Color AmbientLightColor;

    protected override void OnCreated()
    {
        if (UseOriginalColor) AmbientLightColor = SceneLook.Active.Ambient;
    }

    protected override void OnEnabled() => SceneLook.Active.Ambient = AmbientLightColor;
}
