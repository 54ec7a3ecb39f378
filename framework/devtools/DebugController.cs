/*
 * Reads keys and mouse each frame and steers a DebugHeadAndHands, which exists only while the
 * debug mode is on. A frame first handles the mode and panel keys, then chooses what moves, moves
 * it in the body's stored poses, and handles the reset keys. ApplyAll then writes the poses to the
 * scene, and grab and trackpad go to the hands last.
 */
namespace QuillfenVR;

/// <summary>The debug mode: keys and mouse move the head, or one hand on its own, to any place and through walls.</summary>
public class DebugController : SingletonBehaviour<DebugController>
{
    /// <summary>
    /// Must differ from the hand indexes 0 and 1 and from AllHands, which is -1.
    /// </summary>
    private const int HeadOnly = -2;
    private const float DegreesPerPixel = 0.12f, MetresPerPixel = 0.0008f;

    /// <summary>Players never come here by accident: only a setting other than 0 opens it.</summary>
    public const string SettingKey = "DebugMode";

    private static readonly Vector3 BeforeEyes = new(0f, 0f, 0.6f);

    [Authored] private DebugSettings settings;

    /// <summary>To be brought before the eyes, and sent away, by their keys.</summary>
    [Authored] private FloatingPanel console, profiler;

    private DebugHeadAndHands body;
    private FloatingPanel shownConsole, shownProfiler;
    /// <summary>
    /// What moves now: HeadOnly, AllHands or one hand's index. The second field remembers the
    /// latest single hand, for the key that returns to it and for grabbing in head mode.
    /// </summary>
    private int moved = HeadOnly, lastSingleHand = DebugHeadAndHands.SecondHand;

    protected override void OnFrame()
    {
        // Letters typed into a text field must not move the head or switch modes.
        if (Input.Keys.IsTyping) return;
        if (WentDown(settings.toggleDebugModeKey) && Settings.GetInt(SettingKey) != 0) Toggle();
        if (body is null) return;

        if (WentDown(settings.toggleConsoleKey)) shownConsole = Toggle(shownConsole, console);
        if (WentDown(settings.toggleProfilerKey)) shownProfiler = Toggle(shownProfiler, profiler);
        ChooseWhatMoves();
        if (moved == HeadOnly) MoveHead(Time.RealDelta);
        else MoveHands(Time.RealDelta);

        if (WentDown(settings.resetHeadKey)) body.ResetCameraOrientation();
        if (WentDown(settings.saveHeadKey)) body.SaveCurrentCameraOrientation();
        if (WentDown(settings.resetHandsKey)) body.ResetHandsOrientation();
        if (WentDown(settings.saveHandsKey)) body.SaveCurrentHandsOrientation();
        // Runs even if nothing moved, so the hands stay fixed to the camera.
        body.ApplyAll();

        // HeadOnly is no hand, so the last single hand acts instead: after hand 2 and then camera
        // mode, hand 2 grabs. With AllHands, both do.
        int hand = moved == HeadOnly ? lastSingleHand : moved;
        if (WentDown(settings.grabKey)) body.ToggleGrab(hand);
        body.SetTrackpadState(hand, IsDown(settings.trackpadKey));
    }

    private static bool WentDown(Key key) => Input.Keys[key].WentDown;
    private static bool IsDown(Key key) => Input.Keys[key].IsDown;

    /// <summary>
    /// The new body reads the camera's present pose, so the head stays where it is, while the hands
    /// are put at their resting place. Closing drops the body and its stored poses.
    /// </summary>
    private void Toggle()
    {
        Rig.DebugModeEnabled = !Rig.DebugModeEnabled;
        body = Rig.DebugModeEnabled ? new DebugHeadAndHands() : null;
        body?.ResetHandsOrientation();
    }

    /// <summary>
    /// Returns what the caller must store: a new copy 0.6 ahead of the camera, or null once the
    /// shown one is destroyed.
    /// </summary>
    private static FloatingPanel Toggle(FloatingPanel shown, FloatingPanel template)
    {
        if (!shown) return template.Copy(Rig.CameraTransform.ToWorldPoint(BeforeEyes), Rig.CameraTransform.Rotation);

        Destroy(shown.SceneObject);
        return null;
    }

    /// <summary>
    /// If several keys go down in one frame, the later line wins. AllHands leaves lastSingleHand
    /// alone: hand 1, both hands, then single hand leads back to hand 1.
    /// </summary>
    private void ChooseWhatMoves()
    {
        if (WentDown(settings.cameraModeKey)) moved = HeadOnly;
        if (WentDown(settings.hand1ModeKey)) moved = lastSingleHand = DebugHeadAndHands.FirstHand;
        if (WentDown(settings.hand2ModeKey)) moved = lastSingleHand = DebugHeadAndHands.SecondHand;
        if (WentDown(settings.bothHandsModeKey)) moved = DebugHeadAndHands.AllHands;
        if (WentDown(settings.singleHandModeKey)) moved = lastSingleHand;
    }

    /// <summary>
    /// Mouse travel is a distance already, so only the steps are multiplied by seconds. 100 pixels
    /// to the right turn the head by 12 degrees.
    /// </summary>
    private void MoveHead(float seconds)
    {
        var mouse = Input.Mouse.Moved * DegreesPerPixel;
        body.RotateCamera(new Vector3(-mouse.y, mouse.x, 0f));
        body.MoveCameraLocally(Steps() * ((IsDown(settings.runModifierKey) ? settings.runSpeed : settings.walkSpeed) * seconds));
    }

    /// <summary>
    /// The mouse turns the hands, or moves them aside and in depth, or aside and up; rotation wins
    /// if both modifiers are held. 100 pixels move them 0.08 metres. The step keys move them in
    /// each of these cases.
    /// </summary>
    private void MoveHands(float seconds)
    {
        var mouse = Input.Mouse.Moved;
        if (IsDown(settings.handRotationModifierKey)) body.RotateHandsRelativeToCamera(new Vector3(-mouse.y, mouse.x, 0f) * DegreesPerPixel, moved);
        else if (IsDown(settings.handDepthModifierKey)) body.MoveHandsRelativeToCamera(new Vector3(mouse.x, 0f, mouse.y) * MetresPerPixel, moved);
        else body.MoveHandsRelativeToCamera(new Vector3(mouse.x, mouse.y, 0f) * MetresPerPixel, moved);
        body.MoveHandsRelativeToCamera(Steps() * (settings.handSpeed * seconds), moved);
    }

    private Vector3 Steps() => new(
        Sign(settings.moveRightKey, settings.moveLeftKey), Sign(settings.moveUpKey, settings.moveDownKey), Sign(settings.moveForwardKey, settings.moveBackKey));

    /// <summary>
    /// Gives 1, -1 or 0; opposite keys held together cancel out.
    /// </summary>
    private static float Sign(Key more, Key less) => (IsDown(more) ? 1f : 0f) - (IsDown(less) ? 1f : 0f);
}
