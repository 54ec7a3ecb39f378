/*
 * Turns the buttons and sliders of a desk into orders for the film camera and the spectator view.
 * Buttons act at once through their events, while OnFrame polls the sliders and passes on a value
 * once it has moved far enough from the last one applied. ReflectCameraSettings goes the other
 * way, from settings to sliders, and has to follow whatever changes the settings from here without
 * them, as Reset does.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>The director's desk: calls camera and drone and sends them away, asks others for
/// their view, and says how wide and how calmly they all see.</summary>
public class FilmDesk : Component
{
    private const float Widest = 100f, Closest = 24f, Calmest = 1.2f; // degrees, seconds
    /// <summary>
    /// For zoom that is 0.002 * 76, about 0.15 degrees.
    /// </summary>
    private const float LeastMove = 0.002f; // of a slider's way

    // Set in the template.
    [Authored] private SpectatorCameraController filmCamera;
    [Authored] private Transform mark;
    [Authored] private PushableButton callButton, eyesButton, nextButton, droneButton, resetButton;
    [Authored] private GrabbableSlider zoomSlider, calmSlider;

    private float zoom, calm;
    /// <summary>
    /// True only while the eyes were the last view asked for at this desk; the other view buttons
    /// clear it, so that Leave doesn't switch off a view chosen with them.
    /// </summary>
    private bool showsEyes;

    protected override void OnEnabled()
    {
        callButton.OnButtonPushed += Call;
        eyesButton.OnButtonPushed += ShowEyes;
        nextButton.OnButtonPushed += ShowNext;
        droneButton.OnButtonPushed += ToggleDrone;
        resetButton.OnButtonPushed += Reset;
        TeleportManager.Instance.OnTeleport += Leave;
        ReflectCameraSettings();
    }

    protected override void OnDisabled()
    {
        callButton.OnButtonPushed -= Call;
        eyesButton.OnButtonPushed -= ShowEyes;
        nextButton.OnButtonPushed -= ShowNext;
        droneButton.OnButtonPushed -= ToggleDrone;
        resetButton.OnButtonPushed -= Reset;
        TeleportManager.Instance?.OnTeleport -= Leave;
    }

    private void Call(PushableButton button)
    {
        showsEyes = false;
        filmCamera.JumpTo(mark.Position, mark.Rotation);
    }

    private void ShowEyes(PushableButton button)
    {
        showsEyes = true;
        filmCamera.FollowHead();
    }

    private void ShowNext(PushableButton button)
    {
        showsEyes = false;
        SpectatorViewManager.Instance.ShowNextViewPoint();
    }

    private void ToggleDrone(PushableButton button)
    {
        showsEyes = false;
        SpectatorViewManager.Instance.ToggleSpectatorDrone();
    }

    /// <summary>Elsewhere, nobody needs a small picture of what they see anyway.</summary>
    private void Leave(TeleportZone to, TeleportZone from)
    {
        if (showsEyes) SpectatorViewManager.Instance.EnableShowSpectatorView(false);
        showsEyes = false;
    }

    private void Reset(PushableButton button)
    {
        filmCamera.ResetSettings();
        ReflectCameraSettings();
    }

    /// <summary>The sliders show what is set.</summary>
    private void ReflectCameraSettings()
    {
        // Turned round, so that the slider's far end is the closest view: 100 degrees gives 0, 62
        // gives 0.5 and 24 gives 1. OnFrame's Lerp is the inverse.
        zoomSlider.SetNormalizedAxisValue((Widest - SpectatorCameraController.FOV) / (Widest - Closest), suppressEvents: true, suppressSounds: true);
        calmSlider.SetNormalizedAxisValue(SpectatorCameraController.PositionalSmoothing / Calmest, suppressEvents: true, suppressSounds: true);
        (zoom, calm) = (zoomSlider.NormalizedAxisValue, calmSlider.NormalizedAxisValue); // what was set elsewhere may be beyond their ends
    }

    protected override void OnFrame()
    {
        // Compared with the value last applied, not with the last frame, so that a very slow push
        // adds up and still gets through.
        if (MathF.Abs(zoomSlider.NormalizedAxisValue - zoom) > LeastMove)
        {
            zoom = zoomSlider.NormalizedAxisValue;
            SpectatorCameraController.SetFOV(Maths.Lerp(Widest, Closest, zoom));
        }
        if (MathF.Abs(calmSlider.NormalizedAxisValue - calm) > LeastMove)
        {
            calm = calmSlider.NormalizedAxisValue;
            // One slider sets both kinds of smoothing, but its place is read back from the
            // positional one alone.
            filmCamera.SetPositionalSmoothing(calm * Calmest);
            SpectatorCameraController.SetRotationalSmoothing(calm * Calmest);
        }
    }
}
