/// <summary>A light whose shadows the <see cref="LightingManager"/> may take away for a while.</summary>
public class ManagedLight : Component
{
    /// <summary>None is the sun of the <see cref="SceneLook"/> beside it.</summary>
    [Authored] private Light lightComponent;

    public Light LightComponent => lightComponent;

    protected override void OnEnabled() => LightingManager.Instance.RegisterLight(this);

    protected override void OnDisabled()
    {
        LightingManager.Instance?.UnregisterLight(this);
    }
}
