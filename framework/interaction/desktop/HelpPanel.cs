namespace QuillfenVR;

/// <summary>Shows what mouse, keys and pad do: as soon as somebody touches them, and whenever the player asks.</summary>
public class HelpPanel : Component
{
    [Authored] private DesktopControls controls;
    [Authored] private SceneObject card;

    private const float SecondsToRead = 20f;

    private bool wasShown;
    private float hideAt = float.PositiveInfinity;

    protected override void OnStarted()
    {
        foreach (var hint in card.AllBelow<KeyHint>(includeInactive: true))
            if (typeof(DesktopControls).GetField(hint.Name)?.GetValue(controls) is InputAction action) hint.Action = action;
    }

    protected override void OnFrame()
    {
        // A run that nobody watches stays free of it.
        bool isSomebodyThere = Input.Mouse.Moved != Vector2.Zero || Input.Keys.HasChanged || Input.Pad.HasChanged;
        bool asked = controls.help.WentDown;
        if (asked || (!wasShown && isSomebodyThere))
        {
            wasShown = true;
            card.SetActive(!card.ActiveSelf);
            // Whoever asked for it closes it; the first one makes way for the game.
            hideAt = asked ? float.PositiveInfinity : Time.RealNow + SecondsToRead;
        }
        if (Time.RealNow < hideAt) return;

        card.SetActive(false);
        hideAt = float.PositiveInfinity;
    }
}
