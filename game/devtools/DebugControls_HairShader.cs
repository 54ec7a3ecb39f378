/*
 * Lets two push buttons set or clear a shader keyword on the hair, which is the renderer on the
 * same object. Both handlers end in Clip, and are attached only while the component is enabled.
 */
using QuillfenVR;

/// <summary>Presses its hair flat as a hat would, and lets it rise again.</summary>
public class DebugControls_HairShader : Component
{
    private const int Layers = 2;

    private static readonly PropertyName ClipsTop = new("HAT_CLIPPING_DEFAULT");

    [Authored] private PushableButton on, off;

    protected override void OnEnabled()
    {
        on.OnButtonPushed += HatOnButton;
        off.OnButtonPushed += HatOffButton;
    }

    protected override void OnDisabled()
    {
        on.OnButtonPushed -= HatOnButton;
        off.OnButtonPushed -= HatOffButton;
    }

    private void HatOnButton(PushableButton button) => Clip(true);
    private void HatOffButton(PushableButton button) => Clip(false);

    private void Clip(bool isOn)
    {
        Log.Info($"Hat Clip Shader is {(isOn ? "ON" : "OFF")}");
        // Materials after the first two keep their state, and a renderer with fewer is no error,
        // as Take just ends early.
        foreach (var material in Get<Renderer>().Materials.Take(Layers)) material.SetKeyword(ClipsTop, isOn);
    }
}
