/*
 * Declares abstract bases that stand between ComputerHardwareComponent and concrete pieces. A
 * device names such a base as its relevant type, and ComputerOS matches a piece by
 * IsInstanceOfType, so a new model is found by deriving from the right base. Input kinds raise
 * events, while displays and speakers are driven by calls. A subclass that overrides OnEnabled or
 * OnDisabled must call its base, or the news that it was switched on or off is lost.
 */
using QuillfenVR.Audio;

namespace QuillfenVR.Computer;

// The kinds by which devices know their hardware.

public abstract class ComputerDisplay : ComputerHardwareComponent
{
    public abstract void SetSignalTexture(RenderTarget texture);
    public abstract void ClearSignal();
}

public abstract class ComputerKeyboard : ComputerHardwareComponent
{
    public delegate void KeyStateHandler(ComputerKeyboard keyboard, int key, bool isDown);

    /// <summary>
    /// An abstract event has no storage here, so the subclass declares and raises its own.
    /// </summary>
    public abstract event KeyStateHandler OnKeyStateChanged;
}

public abstract class ComputerMouse : ComputerHardwareComponent
{
    public delegate void ButtonStateHandler(ComputerMouse mouse, int button, bool isDown);
    public delegate void PositionHandler(ComputerMouse mouse, Vector2 position);

    public abstract event ButtonStateHandler OnButtonStateChanged;
    public abstract event PositionHandler OnPositionChanged;

    /// <summary>Where it lies now, 0 to 1 across its pad and up.</summary>
    public abstract Vector2 PollNormalizedPosition();
}

public abstract class ComputerSpeaker : ComputerHardwareComponent
{
    public delegate void SoundFinishedHandler(ComputerSpeaker speaker, int layer);

    public abstract event SoundFinishedHandler OnSoundFinished;

    public abstract void PlaySound(int layer, SoundClip clip, float volume, float pitch, bool looping);
    public abstract void StopSound(int layer);
    public abstract void StopAllSounds();
    public abstract void SetPaused(int layer, bool paused);
    public abstract void SetVolume(int layer, float volume);
    public abstract void SetPitch(int layer, float pitch);
    public abstract void SetLooping(int layer, bool looping);

    /// <summary>Where a layer is heard, if anybody is to read along.</summary>
    public virtual AudioSourceHelper GetSource(int layer) => null;
}

public abstract class ComputerGamepad : ComputerHardwareComponent
{
    /// <summary>
    /// A type of its own, apart from the mouse's delegate of the same name: handlers for the two
    /// are not interchangeable.
    /// </summary>
    public delegate void ButtonStateHandler(ComputerGamepad gamepad, int button, bool isDown);
    public delegate void AxisValueHandler(ComputerGamepad gamepad, int axis, float value);

    public abstract event ButtonStateHandler OnButtonStateChanged;
    public abstract event AxisValueHandler OnAxisValueChanged;

    public abstract int NumButtons { get; }
    public abstract int NumAxes { get; }
}
