/*
 * Translates SDL's mouse buttons, pad axes, pad buttons and key codes into the engine's
 * MouseControl, PadControl and Key. The Take methods of the window look an event's code up here
 * and report the result to the matching device. The lookups keep no state, so they can be called
 * in any order. A code without a counterpart gives null, or Key.None for a key, and the caller
 * then reports nothing for that event.
 */
using SDL;

namespace Tidewick.Engine;

// What the window calls a control, and what the game calls it.
public sealed partial class DesktopWindow
{
    /// <summary>
    /// Shares its name with the pad's lookup; the type of the argument picks between them. A button
    /// beyond the five named here gives null, which fails the pattern "is { } button" in Take, so
    /// its press and release are both dropped.
    /// </summary>
    private static MouseControl? ButtonOf(SDLButton button) => button switch
    {
        SDLButton.SDL_BUTTON_LEFT => MouseControl.Left,
        SDLButton.SDL_BUTTON_RIGHT => MouseControl.Right,
        SDLButton.SDL_BUTTON_MIDDLE => MouseControl.Middle,
        SDLButton.SDL_BUTTON_X1 => MouseControl.Back,
        SDLButton.SDL_BUTTON_X2 => MouseControl.Forward,
        _ => null,
    };

    /// <summary>
    /// Names the axis but leaves the value alone: TakePadAxis turns the sign of the two y axes
    /// itself. The result is nullable because PadControl's zero is Action1, so a default for an
    /// unknown axis would press a face button.
    /// </summary>
    private static PadControl? AxisOf(SDL_GamepadAxis axis) => axis switch
    {
        SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX => PadControl.LeftStickX,
        SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTY => PadControl.LeftStickY,
        SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTX => PadControl.RightStickX,
        SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTY => PadControl.RightStickY,
        SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFT_TRIGGER => PadControl.LeftTrigger,
        SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHT_TRIGGER => PadControl.RightTrigger,
        _ => null,
    };

    /// <summary>
    /// Face buttons go by their place and not by the letter printed on them: south, east, west and
    /// north become Action1 to Action4, the order lower, right, left, upper that PadControl
    /// promises. A button without an arm here, such as the guide button, gives null and is not
    /// reported.
    /// </summary>
    private static PadControl? ButtonOf(SDL_GamepadButton button) => button switch
    {
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_SOUTH => PadControl.Action1,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_EAST => PadControl.Action2,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_WEST => PadControl.Action3,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_NORTH => PadControl.Action4,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_SHOULDER => PadControl.LeftBumper,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_SHOULDER => PadControl.RightBumper,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_STICK => PadControl.LeftStickPress,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_STICK => PadControl.RightStickPress,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_UP => PadControl.Up,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_DOWN => PadControl.Down,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_LEFT => PadControl.Left,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_RIGHT => PadControl.Right,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_START => PadControl.Start,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_BACK => PadControl.Select,
        _ => null,
    };

    /// <summary>Characters have the same number on both sides; the others are looked up.</summary>
    private static Key KeyOf(SDL_Keycode key) => (int)key is > 0 and < 128 ? (Key)key : key switch
    {
        >= SDL_Keycode.SDLK_F1 and <= SDL_Keycode.SDLK_F12 => Key.F1 + (int)(key - SDL_Keycode.SDLK_F1),
        >= SDL_Keycode.SDLK_F13 and <= SDL_Keycode.SDLK_F15 => Key.F13 + (int)(key - SDL_Keycode.SDLK_F13),
        >= SDL_Keycode.SDLK_KP_1 and <= SDL_Keycode.SDLK_KP_9 => Key.Keypad1 + (int)(key - SDL_Keycode.SDLK_KP_1),
        SDL_Keycode.SDLK_KP_0 => Key.Keypad0,
        SDL_Keycode.SDLK_KP_PERIOD => Key.KeypadPeriod,
        SDL_Keycode.SDLK_KP_DIVIDE => Key.KeypadDivide,
        SDL_Keycode.SDLK_KP_MULTIPLY => Key.KeypadMultiply,
        SDL_Keycode.SDLK_KP_MINUS => Key.KeypadMinus,
        SDL_Keycode.SDLK_KP_PLUS => Key.KeypadPlus,
        SDL_Keycode.SDLK_KP_ENTER => Key.KeypadEnter,
        SDL_Keycode.SDLK_KP_EQUALS => Key.KeypadEquals,
        SDL_Keycode.SDLK_UP => Key.Up,
        SDL_Keycode.SDLK_DOWN => Key.Down,
        SDL_Keycode.SDLK_RIGHT => Key.Right,
        SDL_Keycode.SDLK_LEFT => Key.Left,
        SDL_Keycode.SDLK_INSERT => Key.Insert,
        SDL_Keycode.SDLK_HOME => Key.Home,
        SDL_Keycode.SDLK_END => Key.End,
        SDL_Keycode.SDLK_PAGEUP => Key.PageUp,
        SDL_Keycode.SDLK_PAGEDOWN => Key.PageDown,
        SDL_Keycode.SDLK_PAUSE => Key.Pause,
        SDL_Keycode.SDLK_NUMLOCKCLEAR => Key.NumLock,
        SDL_Keycode.SDLK_CAPSLOCK => Key.CapsLock,
        SDL_Keycode.SDLK_SCROLLLOCK => Key.ScrollLock,
        SDL_Keycode.SDLK_LSHIFT => Key.LeftShift,
        SDL_Keycode.SDLK_RSHIFT => Key.RightShift,
        SDL_Keycode.SDLK_LCTRL => Key.LeftControl,
        SDL_Keycode.SDLK_RCTRL => Key.RightControl,
        SDL_Keycode.SDLK_LALT => Key.LeftAlt,
        SDL_Keycode.SDLK_RALT or SDL_Keycode.SDLK_MODE => Key.RightAlt,
        _ => Key.None,
    };
}
