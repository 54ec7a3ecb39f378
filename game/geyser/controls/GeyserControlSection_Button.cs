using QuillfenVR;

/// <summary>Each push turns it on or off.</summary>
public class GeyserControlSection_Button : GeyserControlSection
{
    [Authored] private PushableButton button;
    [Authored] private MeshRenderer[] renderers = [];
    [Authored] private Material activeMaterial, inactiveMaterial;

    protected override void OnEnabled() => button.OnButtonPushed += ButtonPushed;
    protected override void OnDisabled() => button.OnButtonPushed -= ButtonPushed;

    private void ButtonPushed(PushableButton pushed)
    {
        bool activated = !Active;
        foreach (var lamp in renderers) lamp.SharedMaterial = activated ? activeMaterial : inactiveMaterial;
        Become(activated);
    }
}
