namespace QuillfenVR;

/// <summary>What the player does with mouse, keys or pad, and what it is bound to.</summary>
public class DesktopControls : Asset
{
    [Authored] public InputAction point, look, walk;
    [Authored] public InputAction left, right, ahead, back, crouch, jump;
    [Authored] public InputAction strikeLeft, strikeRight;
    [Authored] public InputAction grab, switchHands, turnItem, toFace, nearer, farther, use, teleport, backpack, readWatch, seeMyself, onlookers;
    [Authored] public InputAction options, help, freeMouse;

    /// <summary>Turn of the view for a push of the mouse across half the picture, in degrees.</summary>
    [Authored] public float mouseSpeed = 55f;
    [Authored] public float padPointerSpeed = 2.6f, padLookSpeed = 110f, walkSpeed = 1.3f;

    /// <summary>Has the hints on a panel show the keys of the controls that they are named after.</summary>
    public void Label(SceneObject panel)
    {
        foreach (var hint in panel.AllBelow<KeyHint>(includeInactive: true))
            if (typeof(DesktopControls).GetField(hint.Name)?.GetValue(this) is InputAction action) hint.Action = action;
    }

    protected override void OnLoaded()
    {
        foreach (var action in new[]
        {
            point, look, walk, left, right, ahead, back, crouch, jump, strikeLeft, strikeRight, grab, switchHands, turnItem, toFace, nearer, farther, use,
            teleport, backpack, readWatch, seeMyself, onlookers, options, help, freeMouse,
        })
            if (action != null) action.Enable();
    }
}
