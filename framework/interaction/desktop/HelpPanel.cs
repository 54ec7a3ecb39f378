namespace QuillfenVR;

/// <summary>Shows what mouse, keys and pad do: as soon as somebody touches them, and whenever the player asks.</summary>
public class HelpPanel : Component
{
    [Authored] private DesktopControls controls;
    [Authored] private SceneObject card;

    private bool wasShown;

    protected override void OnStarted()
    {
        foreach (var hint in card.AllBelow<KeyHint>(includeInactive: true))
            if (typeof(DesktopControls).GetField(hint.Name)?.GetValue(controls) is InputAction action) hint.Action = action;
    }

    protected override void OnFrame()
    {
        // A run that nobody watches stays free of it.
        bool isSomebodyThere = Input.Mouse.Moved != Vector2.Zero || Input.Keys.HasChanged || Input.Pad.HasChanged;
        if (controls.help.WentDown || (!wasShown && isSomebodyThere))
        {
            wasShown = true;
            card.SetActive(!card.ActiveSelf);
        }
    }
}
