/*
 * Turns a pointer position and button states into move, enter, exit, down and up events for the
 * elements of a context. Each frame the pointer is located first, then Move finds the element
 * under it and remembers it, then presses and releases go to that element, and last the button
 * states roll over. The position comes from the mouse or from NormalizedPointerPosition, in which
 * case the buttons are driven through PressPointerButton and ReleasePointerButton.
 */
namespace QuillfenVR.UI;

/// <summary>Points at a screen: tells elements when the pointer comes, goes, presses and lets go.</summary>
public class UIStandardInput : Component
{
    /// <summary>A pointer that moved less than this stood still.</summary>
    private const float StillWithinSquared = 1e-10f;

    /// <summary>
    /// Must be set before a frame runs; only SetContextDirty copes without it.
    /// </summary>
    [Authored] private UIContext context;

    /// <summary>Moved to the pointer.</summary>
    [Authored] private UIGraphic cursor;

    /// <summary>Follows the player's own mouse over a screen that the main camera sees.</summary>
    [Authored] private bool useMouseInput;

    /// <summary>The cursor alone shows where the player points.</summary>
    [Authored] private bool hideSystemCursorOnInteraction;

    private readonly VirtualButtons virtualButtons = new();
    private Vector3 _previousContextPointerPosition;
    private UIElement lastElementToReceiveEvent;

    public event Action<UIStandardInput, UIElement> OnPointerEnteredInteractiveElement;
    public event Action<UIStandardInput, UIElement> OnPointerExitedInteractiveElement;

    /// <summary>0 to 1 across the screen and up.</summary>
    public Vector2 NormalizedPointerPosition { get; set; }
    public UIGraphic Cursor => cursor;

    public void PressPointerButton(int button) => virtualButtons.SetButton(button, down: true);
    public void ReleasePointerButton(int button) => virtualButtons.SetButton(button, down: false);

    public void SetContextDirty()
    {
        if (context != null) context.SetDirty();
    }

    /// <summary>
    /// A context of 640 by 480 pixels at 100 pixels per unit measures 6.4 by 4.8, so (0.5, 0.5)
    /// becomes (3.2, 2.4, 0). Nothing is clamped.
    /// </summary>
    public Vector3 NormalizedPointToContextPoint(Vector2 point)
    {
        var size = context.CalculateUnitSize();
        return new Vector3(point.x * size.x, point.y * size.y, 0f);
    }

    public static void HideSystemCursor() => Input.Mouse.IsHidden = true;
    public static void ShowSystemCursor() => Input.Mouse.IsHidden = false;

    public void DispatchPointerEnteredInteractiveElementEvent(UIElement element) => OnPointerEnteredInteractiveElement?.Invoke(this, element);
    public void DispatchPointerExitedInteractiveElementEvent(UIElement element) => OnPointerExitedInteractiveElement?.Invoke(this, element);

    protected override void OnDisabled()
    {
        // OnFrame no longer sets the cursor's state once this is disabled, so a hidden cursor
        // would stay hidden.
        if (hideSystemCursorOnInteraction) ShowSystemCursor();
    }

    protected override void OnFrame()
    {
        bool isOnScreen = FindPointer(out var point);
        var last = _previousContextPointerPosition;
        // Stored on a miss too, when the point is zero, so coming back onto the screen normally
        // counts as movement.
        _previousContextPointerPosition = point;
        if (hideSystemCursorOnInteraction) Input.Mouse.IsHidden = isOnScreen;
        if (!isOnScreen) return;

        // The screen may have changed under a pointer that stands still: then a press looks anew, and so does what is gone.
        bool isGone = lastElementToReceiveEvent is { } pointedAt && (pointedAt == null || !pointedAt.IsActive);
        // Must run before the element is read below, so that a press goes to what lies under the
        // pointer now.
        if ((point - last).LengthSquared >= StillWithinSquared || isGone || virtualButtons.GetButtonDown(0)) Move(point);
        var element = lastElementToReceiveEvent;
        if (element != null && virtualButtons.GetButtonDown(0)) Send(element, point, UIInteractionEventType.PointerDown);
        if (element != null && virtualButtons.GetButtonUp(0)) Send(element, point, UIInteractionEventType.PointerUp);
        // Comes after both button checks, since it erases the difference they look for.
        virtualButtons.Update();
        if (cursor != null) cursor.Transform.LocalPosition = point;
    }

    private bool FindPointer(out Vector3 point)
    {
        if (!useMouseInput)
        {
            point = NormalizedPointToContextPoint(NormalizedPointerPosition);
            return true;
        }
        // Overwrites button 0 each frame, so in mouse mode a virtual press of it doesn't last.
        virtualButtons.SetButton(0, Input.Mouse[MouseControl.Left].IsDown);
        return context.ScreenPointToContextPoint(Input.Mouse.Position, out point);
    }

    private void Move(Vector3 point)
    {
        var element = context.SendInteractionEvent(point, new UIInteractionEvent(UIInteractionEventType.PointerMove));
        var left = lastElementToReceiveEvent;
        // Compares identity because a destroyed element equals null here: with plain equality it
        // would never be replaced by a real null, and would count as gone in every later frame.
        if (ReferenceEquals(element, left)) return;

        lastElementToReceiveEvent = element;
        if (left != null)
        {
            Send(left, point, UIInteractionEventType.PointerExit);
            DispatchPointerExitedInteractiveElementEvent(left);
        }
        if (element != null)
        {
            Send(element, point, UIInteractionEventType.PointerEnter);
            DispatchPointerEnteredInteractiveElementEvent(element);
        }
    }

    private void Send(UIElement element, Vector3 point, UIInteractionEventType type)
    {
        // The handler may change how the element looks, and the context redraws only when dirty.
        context.SetDirty();
        element.HandleInteractionEvent(point, new UIInteractionEvent(type));
    }
}
