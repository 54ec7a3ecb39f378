/*
 * Carries input from SDL's event queue to the devices, and the devices' wishes about typing and
 * the mouse back to the window. Poll does both: first FollowWishes, then Take for each waiting
 * event. What Take reports shows in a device only after that device's next BeginFrame, so Poll has
 * to run before it for the input to count in that frame. Several pads can be open at once, but
 * reports come from the active one alone. The window belongs to the GraphicsDevice; Dispose closes
 * just the pads.
 */
using SDL;
using static SDL.SDL3;

namespace Tidewick.Engine;

/// <summary>The window from the player's side: passes keys, mouse and pads on to the world's devices, and the rest to the program.</summary>
public sealed unsafe partial class DesktopWindow(GraphicsDevice device, Devices devices) : IDisposable
{
    /// <summary>A stick at rest seldom stands quite in the middle.</summary>
    private const float StickRest = 0.12f;

    /// <summary>
    /// Opened pads by SDL's id. The handles are stored as nint because C# allows no pointer type as
    /// a type argument.
    /// </summary>
    private readonly Dictionary<SDL_JoystickID, nint> pads = [];
    /// <summary>
    /// Stays 0, an id that SDL gives to no pad, until a pad is first used.
    /// </summary>
    private SDL_JoystickID activePad;
    /// <summary>
    /// The wishes as last passed to SDL. FollowWishes compares them with the devices, and TakeKey
    /// reads isTyping.
    /// </summary>
    private bool isTyping, isMouseHeld, isMouseHidden;

    private SDL_Window* Window => (SDL_Window*)device.Window;

    /// <summary>The player closed it, or the program should end for another reason.</summary>
    public bool IsClosed { get; set; }
    public bool HasFocus { get; private set; } = true;

    public bool IsFullScreen
    {
        // Asks SDL instead of remembering what was set. Some window systems switch later, so the
        // old answer may still come right after a change.
        get => (SDL_GetWindowFlags(Window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        set => SDL_SetWindowFullscreen(Window, value);
    }

    /// <summary>Pictures that the display shows in a second.</summary>
    public float DisplayRate
    {
        get
        {
            // SDL gives null when it fails and a rate of 0 when the rate is unknown; both count as
            // 60.
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(Window));
            return mode is not null && mode->refresh_rate > 0 ? mode->refresh_rate : 60f;
        }
    }

    /// <summary>Takes what has happened since the last call.</summary>
    public void Poll()
    {
        // Comes before the events, so that TakeKey judges them by the current isTyping.
        FollowWishes();
        SDL_Event happening;
        while (SDL_PollEvent(&happening)) Take(in happening);
    }

    /// <summary>Listens for pads from now on. Looking for them takes a while, so it can wait until the first picture stands.</summary>
    public void ConnectPads() => SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD);

    public void Dispose()
    {
        foreach (nint pad in pads.Values) SDL_CloseGamepad((SDL_Gamepad*)pad);
        pads.Clear();
    }

    /// <summary>
    /// Runs at each Poll, so SDL is called only where a wish differs from the one passed on last.
    /// </summary>
    private void FollowWishes()
    {
        if (isTyping != devices.Keys.IsTyping)
        {
            isTyping = devices.Keys.IsTyping;
            if (isTyping) SDL_StartTextInput(Window);
            else SDL_StopTextInput(Window);
        }
        if (isMouseHeld != devices.Mouse.IsHeld)
        {
            isMouseHeld = devices.Mouse.IsHeld;
            SDL_SetWindowRelativeMouseMode(Window, isMouseHeld);
        }
        if (isMouseHidden != devices.Mouse.IsHidden)
        {
            isMouseHidden = devices.Mouse.IsHidden;
            // A hidden pointer is also kept inside the window, or it could wander out unseen.
            SDL_SetWindowMouseGrab(Window, isMouseHidden);
            if (isMouseHidden) SDL_HideCursor();
            else SDL_ShowCursor();
        }
    }

    private void Take(in SDL_Event happening)
    {
        switch (happening.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
            case SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                IsClosed = true;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                device.Resize(happening.window.data1, happening.window.data2);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                if (!HasFocus) device.Present(); // the game stands still, but another window may have covered its picture
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                HasFocus = true;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                HasFocus = false;
                // A key let go while another window has the focus may send no event here and would
                // stay down.
                devices.ReleaseAll();
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
            case SDL_EventType.SDL_EVENT_KEY_UP:
                TakeKey(happening.key);
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                devices.Keys.Type(happening.text.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                TakeMouse(happening.motion);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN:
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                if (ButtonOf(happening.button.Button) is { } button) devices.Mouse.Report(button, happening.button.down);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                devices.Mouse.ReportWheel(new Vector2(happening.wheel.x, happening.wheel.y));
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_ADDED:
                // SDL sends axis and button events only for pads that are open. Opening one does
                // not make it the active pad.
                pads[happening.gdevice.which] = (nint)SDL_OpenGamepad(happening.gdevice.which);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_REMOVED:
                RemovePad(happening.gdevice.which);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION:
                TakePadAxis(happening.gaxis);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN:
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_UP:
                TakePadButton(happening.gbutton);
                break;
        }
    }

    private void TakeKey(in SDL_KeyboardEvent e)
    {
        if (isTyping && e.down)
        {
            // SDL's text events bring neither Backspace nor Return, so they are typed here. This
            // stands before the check for repeats: a held Backspace goes on deleting, while the
            // key itself is reported once.
            if (e.key == SDL_Keycode.SDLK_BACKSPACE) devices.Keys.Type("\b");
            if (e.key is SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER) devices.Keys.Type("\n");
        }
        if (!e.repeat && KeyOf(e.key) is not Key.None and var key) devices.Keys.Report(key, e.down);
    }

    private void TakeMouse(in SDL_MouseMotionEvent e)
    {
        // SDL counts in window units from the upper left corner, the engine in pixels from the
        // lower left. With density 2 and a height of 1200, (100, 50) becomes (200, 1100), and a
        // move of 5 downwards becomes -10.
        float density = SDL_GetWindowPixelDensity(Window);
        devices.Mouse.ReportMove(new Vector2(e.x * density, device.Height - (e.y * density)), new Vector2(e.xrel, -e.yrel) * density);
    }

    private void RemovePad(SDL_JoystickID pad)
    {
        if (pads.Remove(pad, out nint handle)) SDL_CloseGamepad((SDL_Gamepad*)handle);
        if (pad == activePad) devices.Pad.ReleaseAll();
    }

    private void TakePadAxis(in SDL_GamepadAxisEvent e)
    {
        // The raw value reaches down to -32768, which would come out just below -1.
        float value = Math.Max(e.value / 32767f, -1f);
        // Values under 0.12 become 0; the rest is not rescaled. Only a push of half the way makes
        // another pad the active one, so a drifting stick cannot take over.
        if (MathF.Abs(value) < StickRest) value = 0;
        else if (MathF.Abs(value) >= Control.PressedFrom) Activate(e.which);
        if (e.which != activePad) return;

        // Pads count y towards the player.
        if (e.Axis is SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTY or SDL_GamepadAxis.SDL_GAMEPAD_AXIS_RIGHTY) value = -value;
        if (AxisOf(e.Axis) is { } axis) devices.Pad.Report(axis, value);
    }

    private void TakePadButton(in SDL_GamepadButtonEvent e)
    {
        // Comes before the check below, so that the press that makes a pad active is itself
        // reported. A release from another pad changes nothing.
        if (e.down) Activate(e.which);
        if (e.which == activePad && ButtonOf(e.Button) is { } button) devices.Pad.Report(button, e.down);
    }

    /// <summary>The game hears one pad: the one that was pressed last.</summary>
    private void Activate(SDL_JoystickID pad)
    {
        if (pad == activePad) return;

        activePad = pad;
        // Releases from the former pad are ignored from now on, so what it held is let go here,
        // ahead of the new pad's first report.
        devices.Pad.ReleaseAll();
    }
}
