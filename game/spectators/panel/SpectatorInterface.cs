/*
 * Runs the window for the onlookers' view: a key opens and closes it, its buttons turn the view on
 * or off and switch between headset and drone, and its sliders tune the camera. Each of these two
 * views has its own settings, held in memory and in storage. A click asks Views for a change, and
 * the events of Views come back through ViewSwitched and ViewChanged, which apply the remembered
 * settings and refresh the controls. Slider moves go the other way, to Views and then through
 * SaveCamera to storage.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using UI;
using VirtualSteadyCamera;

namespace Spectator;

/// <summary>The window in which one sets how onlookers see the player. What is chosen there holds on every later day, too.</summary>
public partial class SpectatorInterface : Component
{
    /// <summary>
    /// KeyFor joins these into the storage keys, so a changed text would leave what players have
    /// saved unread.
    /// </summary>
    private const string PositionalSmoothingKey = "PS", RotationalSmoothingKey = "RS", FieldOfViewKey = "FOV", FirstPersonSettingsKey = "FPS", ThirdPersonSettingsKey = "TPS";
    private const float DefaultFirstPersonFieldOfView = 60f, DefaultFirstPersonSmoothing = 0.2f;

    /// <summary>
    /// In the order positional smoothing, rotational smoothing, field of view. Reset applies all
    /// three, while OnStarted takes just the field of view from here.
    /// </summary>
    private static readonly CameraSettings DefaultThirdPersonSettings = new(0.05f, 0.05f, 70f);

    // Set in the template.
    [Authored] private DesktopControls controls;
    [Authored] private VirtualSteadyCameraInterface steadyCam;
    [Authored] private SceneObject enabledPanel, spectatorSettingsPanel, spectatorPerformanceWarning, spectatorUnavailableLabel;
    [Authored] private Button spectatorToggleButton, viewToggleButton, resetButton, disableButton, steadyCamButton;
    [Authored] private EditableSlider positionSlider, rotationSlider, fovSlider;

    private CameraSettings firstPersonSettings, thirdPersonSettings;
    /// <summary>
    /// firstPerson tells which of the two settings is in use, and follows Views in ViewChanged.
    /// showsCamera is true while ShowState fills the sliders, so that their handlers don't take
    /// this for the player's hand.
    /// </summary>
    private bool firstPerson = true, showsCamera;

    public bool IsOpen => enabledPanel.ActiveSelf;

    private static SpectatorViewManager Views => SpectatorViewManager.Instance;
    private static SpectatorInterfaceController Window => SpectatorInterfaceController.Instance;

    protected override void OnCreated()
    {
        enabledPanel.SetActive(false);
        // The label's text from the template is the format that Teleported fills in. It must be
        // kept before the first journey writes a finished sentence over it.
        sceneTransitionFormat = sceneTransitionLabel.Text;
        SetUpSwitches();
    }

    protected override void OnEnabled()
    {
        spectatorToggleButton.OnClicked += ToggleView;
        viewToggleButton.OnClicked += SwitchView;
        resetButton.OnClicked += Reset;
        disableButton.OnClicked += Close;
        steadyCamButton.OnClicked += Close;
        positionSlider.Changed += SmoothPosition;
        rotationSlider.Changed += SmoothRotation;
        fovSlider.Changed += Widen;
        HookAvatar();
        foreach (var item in switches) item.Listen();
        TeleportManager.Instance.OnTeleport += Teleported;
    }

    protected override void OnStarted()
    {
        (firstPersonSettings, thirdPersonSettings) =
            (Load(FirstPersonSettingsKey, DefaultFirstPersonFieldOfView), Load(ThirdPersonSettingsKey, DefaultThirdPersonSettings.FieldOfView));
        // Both settings are loaded by now, so ViewChanged can't apply unset ones. These two are
        // paired with OnDestroyed, not OnDisabled, so the window keeps following Views while it is
        // disabled.
        Views.ViewActiveChanged += ViewSwitched;
        Views.ViewPointChanged += ViewChanged;
        foreach (var item in switches) item.Load();
    }

    protected override void OnDisabled()
    {
        spectatorToggleButton.OnClicked -= ToggleView;
        viewToggleButton.OnClicked -= SwitchView;
        resetButton.OnClicked -= Reset;
        disableButton.OnClicked -= Close;
        steadyCamButton.OnClicked -= Close;
        positionSlider.Changed -= SmoothPosition;
        rotationSlider.Changed -= SmoothRotation;
        fovSlider.Changed -= Widen;
        foreach (var item in switches) item.Forget();
        GiveBack();
        TeleportManager.Instance?.OnTeleport -= Teleported;
    }

    protected override void OnDestroyed()
    {
        // Views may be gone before this window is, and then there is nothing to let go of.
        if (!Views) return;

        Views.ViewActiveChanged -= ViewSwitched;
        Views.ViewPointChanged -= ViewChanged;
    }

    protected override void OnFrame()
    {
        // With the steady camera on and this window closed, the key shows or hides the
        // film-maker's card instead. If this window is open, the key closes it even while the
        // steady camera is on.
        if (controls.onlookers.WentDown && steadyCam.IsOn && !IsOpen) steadyCam.ShowOrHide();
        else if (controls.onlookers.WentDown) Open(!IsOpen);
        var keys = Input.Keys;
        if (!keys.IsTyping && keys[Key.Slash].WentDown && keys.Shift) CallClapperBoard();
    }

    public void Open(bool isOpen)
    {
        if (isOpen)
        {
            HookAvatar();
            ShowReadOuts();
        }
        // The panel must be active before ShowState, which returns early while IsOpen is false.
        enabledPanel.SetActive(isOpen);
        ShowState();
    }

    /// <summary>
    /// Just hides the window; what onlookers see goes on as before.
    /// </summary>
    private void Close(Button button) => Open(false);

    // ---- whose view ----
    private void ToggleView(Button button) => Window.SetSpectating(!Views.ViewActive);

    /// <summary>Each view keeps its own settings.</summary>
    private void SwitchView(Button button)
    {
        // The live values are put by before the view changes, because ViewChanged then applies the
        // other view's settings over them. While ShowingOwnCamera holds, they are not counted as
        // either view's.
        if (!Views.ShowingOwnCamera)
        {
            if (firstPerson) firstPersonSettings = Views.Settings;
            else thirdPersonSettings = Views.Settings;
        }
        // Asks for the opposite of the present view: if firstPerson is true, it passes false. The
        // field itself changes later, in ViewChanged.
        Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: !firstPerson);
    }

    private void ViewSwitched(bool isActive) => ShowState();

    private void ViewChanged(SpectatorViewPoint point)
    {
        firstPerson = Views.ShowingPlayerView;
        // This runs whoever asked for the view, so the matching settings follow even when the
        // change didn't start in this window.
        if (!Views.ShowingOwnCamera) Views.ApplyCameraSettings(firstPerson ? firstPersonSettings : thirdPersonSettings);
        ShowState();
    }

    private void ShowState()
    {
        if (!IsOpen) return;

        spectatorToggleButton.Text = Views.ViewActive ? "Disable" : "Enable";
        spectatorSettingsPanel.SetActive(Views.ViewActive);
        viewToggleButton.Text = firstPerson ? "Headset View" : "Drone Cam";
        // Without this flag, filling the sliders could run their handlers, which would write to
        // Views and save although nobody had moved anything.
        showsCamera = true;
        (positionSlider.Value, rotationSlider.Value, fovSlider.Value) = Views.Settings;
        showsCamera = false;
    }

    // ---- the camera ----
    private void SmoothPosition(float seconds)
    {
        if (showsCamera) return;

        Views.PositionalSmoothing = seconds;
        SaveCamera();
    }

    private void SmoothRotation(float seconds)
    {
        if (showsCamera) return;

        Views.RotationalSmoothing = seconds;
        SaveCamera();
    }

    private void Widen(float degrees)
    {
        if (showsCamera) return;

        Views.CameraFOV = degrees;
        SaveCamera();
    }

    private void SaveCamera()
    {
        // While ShowingOwnCamera holds, a slider still steers Views, but nothing is kept, or it
        // would replace the settings of the headset or drone view.
        if (Views.ShowingOwnCamera) return;

        string view = firstPerson ? FirstPersonSettingsKey : ThirdPersonSettingsKey;
        var settings = Views.Settings;
        // The copy in memory must keep step with storage, since ViewChanged reads the copy and
        // would otherwise bring back older values.
        if (firstPerson) firstPersonSettings = settings;
        else thirdPersonSettings = settings;
        Settings.Set(KeyFor(view, PositionalSmoothingKey), settings.PositionalSmoothing);
        Settings.Set(KeyFor(view, RotationalSmoothingKey), settings.RotationalSmoothing);
        Settings.Set(KeyFor(view, FieldOfViewKey), settings.FieldOfView);
        Settings.Flush();
    }

    /// <summary>
    /// The drone's field of view, for example, is kept under "S_TPS_FOV".
    /// </summary>
    private static string KeyFor(string view, string setting) => $"S_{view}_{setting}";

    /// <summary>
    /// What was never saved falls back: smoothing to whatever Views has at that moment, the field
    /// of view to 60 for the headset and 70 for the drone. Views must therefore exist before
    /// OnStarted.
    /// </summary>
    private static CameraSettings Load(string view, float usualFieldOfView) => new(
        Settings.GetFloat(KeyFor(view, PositionalSmoothingKey), Views.PositionalSmoothing),
        Settings.GetFloat(KeyFor(view, RotationalSmoothingKey), Views.RotationalSmoothing),
        Settings.GetFloat(KeyFor(view, FieldOfViewKey), usualFieldOfView));

    /// <summary>Also back to the usual view.</summary>
    private void Reset(Button button)
    {
        // The view point goes first. ViewChanged may answer it with the remembered settings, which
        // would cover the defaults if those were applied earlier.
        if (Views.ViewActive) Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: firstPerson);
        Views.ApplyCameraSettings(firstPerson ? new(DefaultFirstPersonSmoothing, DefaultFirstPersonSmoothing, DefaultFirstPersonFieldOfView) : DefaultThirdPersonSettings);
        SaveCamera();
        foreach (var item in switches) item.IsOn = false;
        ShowState();
    }

    // ---- journeys ----
    private void Teleported(TeleportZone to, TeleportZone from)
    {
        bool isAllowed = SpectatorViewManager.LetsOthersLookOn(to);
        // A running view is ended on arrival in a zone that doesn't let others look on, and both
        // buttons stay unusable until a journey leads to one that does.
        if (!isAllowed && Views.ViewActive) Window.SetSpectating(false);
        spectatorToggleButton.IsUsable = steadyCamButton.IsUsable = isAllowed;
        spectatorPerformanceWarning.SetActive(isAllowed);
        spectatorUnavailableLabel.SetActive(!isAllowed);
        sceneTransitionLabel.SceneObject.SetActive(to.PointType == TeleportZone.TeleportPointTypes.SceneLink);
        if (to.PointType == TeleportZone.TeleportPointTypes.SceneLink)
            sceneTransitionLabel.Text = string.Format(sceneTransitionFormat, TitleOf(to.LinkedSceneName));
    }
}
