/*
 * Stops time by a request for a scale of zero and fixes the camera to a chosen spot of a chosen
 * place. Toggle switches all of this on and off together: time, fader, tracking, drone and
 * spectator camera. While it is on, OnFrame turns keys into steps of Set and View, whose setters
 * wrap the index and move the camera. OnLateFrame then sets the camera on its spot again.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Holds the game still and looks at it from known spots, so that what two builds take to draw the same picture can be compared.</summary>
/// <remarks>Keypad 5 begins and ends it, or three buttons of a controller together. 8 and 2 change the place, 6 and 4 the spot.</remarks>
public class PSVRSpectatorGPUProfiling : Component
{
    /// <summary>
    /// Counted from OnStarted: begun at frame 20, the pause comes at frame 200.
    /// </summary>
    private const int FramesBeforePause = 180;

    /// <summary>A place, and from where to look at it.</summary>
    public struct ProfilingSet
    {
        [Authored] public TeleportZoneData teleportZone;
        [Authored] public Transform[] viewTransforms;
    }

    [Authored] private ProfilingSet[] sets = [];
    [Authored] private bool pauseAtStart;

    private readonly LensRequest<float> standstill = new(nameof(PSVRSpectatorGPUProfiling), 0f);
    /// <summary>
    /// Local pose of the camera, noted by ApplySet and put back by Toggle at the end.
    /// </summary>
    private Vector3 startPosition;
    private Quaternion startRotation;
    private int frameCountAtStart, setIndex, viewIndex;
    private bool toggledSetProfiling;

    public bool IsProfiling { get; private set; }

    /// <summary>Past the last comes the first.</summary>
    public int Set
    {
        get => setIndex;
        set
        {
            // Stepping past the only place still gets by this check, as 1 isn't 0, and teleports
            // there anew.
            if (value == setIndex) return;

            (setIndex, viewIndex) = (Wrap(value, sets.Length), 0);
            // The place comes first, since ApplySet notes the camera's pose and ApplyView then
            // changes it.
            ApplySet();
            ApplyView();
        }
    }

    public int View
    {
        get => viewIndex;
        set
        {
            // Of four spots, 3 + 1 gives 0 and 0 - 1 gives 3.
            viewIndex = Wrap(value, sets[setIndex].viewTransforms.Length);
            ApplyView();
        }
    }

    private static SpectatorDroneController Drone => SpectatorDroneEnvironment.Instance?.ActiveDrone;

    protected override void OnStarted() => frameCountAtStart = Time.FrameCount;

    protected override void OnDisabled()
    {
        // Toggle gives back tracking, fader and the rest. The removal after it also covers the
        // pause at the start, which needs no profiling.
        if (IsProfiling) Toggle();
        QuillfenVRStorage.Instance?.TimeScaleLens.RemoveRequest(standstill);
    }

    protected override void OnFrame()
    {
        if (pauseAtStart && Time.FrameCount >= frameCountAtStart + FramesBeforePause) QuillfenVRStorage.Instance.TimeScaleLens.AddRequest(standstill);
        bool isAsked = Input.Keys[Key.Keypad5].IsDown || IsChord(Rig.Hands[0].TrackedController) || IsChord(Rig.Hands[1].TrackedController);
        // Compared with the last frame, so holding the keys toggles once.
        if (isAsked && !toggledSetProfiling) Toggle();
        toggledSetProfiling = isAsked;
        // A and X belong to the chord and also change the place, so nothing moves while the chord
        // is held.
        if (isAsked || !IsProfiling) return;

        if (WentDown(Key.Keypad8, TrackedController.ControllerButton.XButton)) Set++;
        if (WentDown(Key.Keypad2, TrackedController.ControllerButton.AButton)) Set--;
        if (WentDown(Key.Keypad6, TrackedController.ControllerButton.YButton)) View++;
        if (WentDown(Key.Keypad4, TrackedController.ControllerButton.BButton)) View--;
    }

    private static bool IsChord(TrackedController hand) =>
        hand.GetButton(TrackedController.ControllerButton.Trigger)
        && hand.GetButton(TrackedController.ControllerButton.AButton)
        && hand.GetButton(TrackedController.ControllerButton.XButton);

    private static bool WentDown(Key key, TrackedController.ControllerButton button) => Input.Keys[key].WentDown || Rig.GetButtonDownEitherHand(button);
    /// <summary>
    /// Made for single steps, not a remainder: of five, both 5 and 7 give 0, and anything below
    /// zero gives 4.
    /// </summary>
    private static int Wrap(int index, int count) => index >= count ? 0 : index < 0 ? count - 1 : index;

    private void Toggle()
    {
        IsProfiling = !IsProfiling;
        Log.Info($"Set Profiling turned {(IsProfiling ? "on" : "off")}...");
        if (IsProfiling) QuillfenVRStorage.Instance.TimeScaleLens.AddRequest(standstill);
        else QuillfenVRStorage.Instance.TimeScaleLens.RemoveRequest(standstill);
        ExternalCameraController.Instance?.ReducedFrameRateCamera.RenderEveryFrame = IsProfiling;
        if (Drone.Alive is { } drone) drone.DisableCameraAimUpdate = IsProfiling;
        Rig.ScreenFader.Enabled = !IsProfiling;
        if (IsProfiling)
        {
            // Tracking ends before the camera is placed, or it would go on moving it; at the end
            // the pose is put back before tracking returns.
            Rig.DisableTracking();
            ApplySet();
            ApplyView();
            return;
        }
        Rig.CameraTransform.SetLocalPose(startPosition, startRotation);
        Rig.EnableTracking();
    }

    private void ApplySet()
    {
        TeleportManager.Instance.Teleport(sets[setIndex].teleportZone, instant: true);
        (startPosition, startRotation) = (Rig.CameraTransform.LocalPosition, Rig.CameraTransform.LocalRotation);
    }

    private void ApplyView()
    {
        LookFromSpot();
        if (Drone.Alive is { } drone) drone.SnapToGoal();
    }

    /// <summary>Looks from the spot anew in each frame: the way to another place takes some, and would carry the eyes along.</summary>
    protected override void OnLateFrame()
    {
        if (IsProfiling) LookFromSpot();
    }

    private void LookFromSpot()
    {
        // Each set needs at least one spot, or this index fails.
        var spot = sets[setIndex].viewTransforms[viewIndex];
        Rig.CameraTransform.SetPose(spot.Position, spot.Rotation);
    }
}
