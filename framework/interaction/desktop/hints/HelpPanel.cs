namespace QuillfenVR;

/// <summary>Shows what mouse, keys and pad do, whenever the player asks.</summary>
public class HelpPanel : Component
{
    [Authored] private DesktopControls controls;
    [Authored] private SceneObject card;

    public bool IsOpen => card.ActiveSelf;

    protected override void OnStarted() => controls.Label(card);

    protected override void OnFrame()
    {
        if (controls.help.WentDown) card.SetActive(!card.ActiveSelf);
    }
}
