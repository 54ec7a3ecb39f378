/*
 * Turns a push of the button into an event that carries a clip. Subclasses override ButtonPushed
 * to choose another clip and send it through Press.
 */
using QuillfenVR;

/// <summary>Hands its sound to the board when it is hit.</summary>
public class DJDrumPadController : Component
{
    [Authored] private PushableButton button;
    [Authored] private SoundClip playClip;

    /// <summary>
    /// Starts with an empty handler, so Press needs no null check.
    /// </summary>
    public event Action<SoundClip> OnDrumPadButtonPressed = delegate { };

    protected override void OnEnabled() => button.OnButtonPushed += ButtonPushed;
    protected override void OnDisabled() => button.OnButtonPushed -= ButtonPushed;

    protected virtual void ButtonPushed(PushableButton pushed)
    {
        if (playClip != null) Press(playClip);
    }

    protected void Press(SoundClip clip) => OnDrumPadButtonPressed(clip);
}
