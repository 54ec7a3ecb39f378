using QuillfenVR;

/// <summary>The menu button of either controller. Held, it brings a menu to the hand; pressed again, it puts it away.</summary>
public class MenuButton
{
    private const TrackedController.ControllerButton Menu = TrackedController.ControllerButton.Menu;

    private bool currentPressCausedMenuToHide;
    private float secondsHeld;

    public static bool IsHeld => Rig.GetButtonEitherHand(Menu);
    public static bool WentDown => Rig.GetButtonDownEitherHand(Menu);
    public static HandController HandOfPress => Rig.Hands.Last(static h => h.TrackedController.GetButton(Menu));

    /// <summary>The press that put the menu away doesn't bring it back.</summary>
    public bool IsSpent(bool hidesMenu) => currentPressCausedMenuToHide = (currentPressCausedMenuToHide || hidesMenu) && IsHeld;

    /// <summary>Asked each frame.</summary>
    public bool IsHeldLongerThan(float seconds, bool isAsked)
    {
        secondsHeld = isAsked ? secondsHeld + Time.Delta : 0f;
        return secondsHeld > seconds;
    }
}
