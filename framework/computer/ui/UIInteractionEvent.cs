/*
 * Tells an element which pointer step reached it; the position travels beside it.
 */
namespace QuillfenVR.UI;

public enum UIInteractionEventType { PointerMove, PointerEnter, PointerExit, PointerDown, PointerUp }

public class UIInteractionEvent(UIInteractionEventType eventType)
{
    public UIInteractionEventType EventType { get; set; } = eventType;
}
