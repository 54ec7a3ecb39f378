/*
 * Keeps a hand's input type and tells listeners only of changes; it starts as Controllers, so
 * setting that first raises nothing.
 */
namespace QuillfenVR.HandTracking;

public enum InputType { Unknown, Controllers, Hands }

/// <summary>Whether a hand holds a controller, or is bare.</summary>
public sealed class InputTypeState
{
    private InputType currentInputType = InputType.Controllers;

    public event Action<InputType> TypeChanged = delegate { };

    public bool IsUsingHand => currentInputType == InputType.Hands;

    public InputType CurrentInputType
    {
        get => currentInputType;
        set
        {
            if (value == currentInputType) return;

            // Stored before the event, so that listeners who read it back see the new type.
            currentInputType = value;
            TypeChanged(value);
        }
    }
}
