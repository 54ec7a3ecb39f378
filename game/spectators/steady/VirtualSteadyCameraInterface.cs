/*
 * Switches the steady camera on and off and keeps its settings. TurnOn(true) remembers what
 * onlookers saw, makes or wakes the camera, configures the view and then begins to listen to Views
 * and to journeys; TurnOn(false) stops listening first and then gives everything back. In between,
 * the controls go through Adjust to the camera and to storage, with separate settings for first
 * and third person. If somebody else takes the view away, EndUnlessFilming switches the whole
 * thing off.
 */
using QuillfenVR.Teleportation;
using UI;

namespace VirtualSteadyCamera;

/// <summary>The film-maker's card: a steady camera, who is in the picture, and where to go for the next shot.</summary>
public partial class VirtualSteadyCameraInterface : Component
{
    private const string PositionalSmoothingKey = "PS", RotationalSmoothingKey = "RS", FieldOfViewKey = "FOV", RollLockedKey = "RL", PilotSpeedKey = "TSC_CPS";

    // Set in the template.
    [Authored] private VirtualSteadyCameraManager virtualSteadyCameraPrefab;
    [Authored] private SceneObject cameraEnabledPanel, thirdPersonPanel;
    [Authored] private Label viewLabel;
    [Authored] private Button enableButton, disableButton, resetCameraButton, keepSpotButton, recallSpotButton;
    [Authored] private Toggle firstPersonToggle, pivotModeToggle, rollLockedToggle;
    [Authored] private EditableSlider positionSlider, rotationSlider, fovSlider, speedSlider;

    /// <summary>
    /// Made at the first TurnOn(true) and kept afterwards, merely inactive while off.
    /// </summary>
    private VirtualSteadyCameraManager steadyCameraManager;
    /// <summary>
    /// This and the next two lines hold what was in force before filming. TurnOn(true) must fill
    /// them before ConfigureView changes Views.
    /// </summary>
    private SpectatorViewPoint former;
    private global::CameraSettings formerSettings;
    private bool formerRollLock, wasSpectating, isChanging;

    public bool IsOn { get; private set; }
    public VirtualSteadyCameraManager Camera => steadyCameraManager;

    /// <summary>
    /// Names the view in the storage keys, so it must be read after the toggle has its new value.
    /// </summary>
    private string ViewKey => firstPersonToggle.IsOn ? "FPS" : "TPS";
    private static SpectatorViewManager Views => SpectatorViewManager.Instance;

    protected override void OnCreated()
    {
        cameraEnabledPanel.SetActive(false);
        SetUpScene();
    }

    protected override void OnEnabled()
    {
        enableButton.OnClicked += SwitchOn;
        disableButton.OnClicked += SwitchOff;
        resetCameraButton.OnClicked += ResetCamera;
        keepSpotButton.OnClicked += KeepSpot;
        recallSpotButton.OnClicked += RecallSpot;
        firstPersonToggle.OnChanged += ChangeView;
        pivotModeToggle.OnChanged += ChangePivot;
        rollLockedToggle.OnChanged += LockRoll;
        positionSlider.Changed += Adjust;
        rotationSlider.Changed += Adjust;
        fovSlider.Changed += Adjust;
        speedSlider.Changed += ChangeSpeed;
    }

    protected override void OnDisabled()
    {
        // Ends filming properly, so that the former view, clothes and sound don't stay changed
        // while the card is disabled.
        if (IsOn) TurnOn(false);
        enableButton.OnClicked -= SwitchOn;
        disableButton.OnClicked -= SwitchOff;
        resetCameraButton.OnClicked -= ResetCamera;
        keepSpotButton.OnClicked -= KeepSpot;
        recallSpotButton.OnClicked -= RecallSpot;
        firstPersonToggle.OnChanged -= ChangeView;
        pivotModeToggle.OnChanged -= ChangePivot;
        rollLockedToggle.OnChanged -= LockRoll;
        positionSlider.Changed -= Adjust;
        rotationSlider.Changed -= Adjust;
        fovSlider.Changed -= Adjust;
        speedSlider.Changed -= ChangeSpeed;
    }

    // ---- on and off ----
    private void SwitchOn(Button button) => TurnOn(true);
    private void SwitchOff(Button button) => TurnOn(false);

    public void TurnOn(bool isOn)
    {
        // Asking for the present state does nothing, so a call that comes back while switching off
        // can't run the whole ending twice.
        if (isOn == IsOn || !Views) return;

        // Set before the rest, because ChangeView, Adjust and Mute look at it while the controls
        // are being set below.
        IsOn = isOn;
        Rig?.DisablePausing = isOn; // whoever films may take the headset off
        Show(isOn);
        if (isOn)
        {
            (former, formerSettings, formerRollLock, wasSpectating) =
                (Views.CurrentViewPoint, Views.Settings, ExternalCameraController.Instance.SmoothFollow.IsRollLocked, Views.ViewActive);
            if (!steadyCameraManager) steadyCameraManager = virtualSteadyCameraPrefab.Copy(Transform);
            steadyCameraManager.SceneObject.SetActive(true);
            steadyCameraManager.Driver.ResetTransform();
            // The driver must exist by now, since ChangeSpeed passes the slider's value on to it.
            // Without a saved speed the driver keeps its own.
            speedSlider.Value = Settings.GetFloat(PilotSpeedKey, steadyCameraManager.Driver.Speed);
            ConfigureView();
            // Listened to only after ConfigureView, so that the card's first change of view
            // doesn't come back as somebody else's.
            Views.ViewPointChanged += ViewChanged;
            Views.ViewActiveChanged += ViewSwitched;
            TeleportManager.Instance.OnTeleport += Teleported;
            PrepareScene();
            return;
        }
        // Let go before the former view is restored, or that change would come back through
        // ViewChanged.
        Views.ViewPointChanged -= ViewChanged;
        Views.ViewActiveChanged -= ViewSwitched;
        TeleportManager.Instance?.OnTeleport -= Teleported;
        TidyScene();
        bool wasFilming = steadyCameraManager.IsFilming;
        steadyCameraManager.SceneObject.SetActive(false);
        // The roll lock belongs to the shared external camera, so it is given back even when
        // somebody else has taken over the view.
        steadyCameraManager.CameraRollLocked = formerRollLock;
        if (!wasFilming) return; // somebody has asked for another view

        Views.ApplyCameraSettings(formerSettings);
        // If nobody was looking on before, the view is switched off instead of being handed to the
        // former view point.
        if (wasSpectating) Views.GiveBackTo(former);
        else Views.EnableShowSpectatorView(false);
    }

    /// <summary>Open, it needs the mouse; who wants to play hides it, and is filmed all the same.</summary>
    public void ShowOrHide() => Show(!cameraEnabledPanel.ActiveSelf);

    /// <summary>
    /// Concerns only the card and the size of the window; IsOn and the picture stay as they are.
    /// </summary>
    private void Show(bool isShown)
    {
        cameraEnabledPanel.SetActive(isShown);
        SpectatorInterfaceController.Instance?.IsLarge = isShown;
    }

    private void ViewSwitched(bool isActive) => EndUnlessFilming();

    private void ViewChanged(SpectatorViewPoint point)
    {
        // Moving the toggle leads through ChangeView to ConfigureView, so filming goes on with the
        // first-person settings instead of ending.
        if (!isChanging && Views.ShowingPlayerView) firstPersonToggle.IsOn = true; // somebody else asked for the player's eyes
        EndUnlessFilming();
    }

    private void EndUnlessFilming()
    {
        // The player's own view counts as filming too. What ends it is a different view point, or
        // the view being switched off.
        if (!isChanging && !steadyCameraManager.IsFilming) TurnOn(false);
    }

    /// <summary>
    /// The mark's old position belongs to the zone just left, and the places and stage figures
    /// differ as well, so all three are renewed.
    /// </summary>
    private void Teleported(TeleportZone to, TeleportZone from)
    {
        steadyCameraManager.Driver.ResetTransform();
        ListPlaces();
        HideBots(hideBotsToggle.IsOn);
    }

    // ---- the camera ----
    private void ChangeView(bool isFirstPerson)
    {
        // The pivot is of use only to the mark in third person, so it is given up here.
        if (isFirstPerson) pivotModeToggle.IsOn = false;
        if (IsOn) ConfigureView();
    }

    /// <summary>Each view finds its own settings again.</summary>
    private void ConfigureView()
    {
        thirdPersonPanel.SetActive(!firstPersonToggle.IsOn);
        viewLabel.Text = firstPersonToggle.IsOn ? "1st PERSON CAMERA" : "3rd PERSON CAMERA";
        // Covers both the change of target and the filling of the controls. Otherwise the first
        // slider to change would make Adjust save it together with the other view's remaining
        // values, under the new view's keys.
        isChanging = true;
        // Stands in for whatever has no saved value, so a view used for the first time starts with
        // the settings in force.
        var now = steadyCameraManager.Settings;
        steadyCameraManager.SetTarget(firstPersonToggle.IsOn, new(
            Settings.GetFloat(KeyFor(ViewKey, PositionalSmoothingKey), now.PositionalSmoothing),
            Settings.GetFloat(KeyFor(ViewKey, RotationalSmoothingKey), now.RotationalSmoothing),
            Settings.GetFloat(KeyFor(ViewKey, FieldOfViewKey), now.FieldOfView),
            Settings.GetInt(KeyFor(ViewKey, RollLockedKey), now.RollLocked ? 1 : 0) == 1));
        (positionSlider.Value, rotationSlider.Value, fovSlider.Value, rollLockedToggle.IsOn) = steadyCameraManager.Settings;
        isChanging = false;
    }

    /// <summary>
    /// Gives "TSC_TPS_FOV", for example. The prefix keeps these apart from the spectator window's
    /// keys, which use the same names for views and settings.
    /// </summary>
    private static string KeyFor(string view, string setting) => $"TSC_{view}_{setting}";

    /// <summary>
    /// The 0 is only there to fit the signature; Adjust reads all four controls itself.
    /// </summary>
    private void LockRoll(bool isLocked) => Adjust(0f);

    private void Adjust(float value)
    {
        if (isChanging || !IsOn) return;

        steadyCameraManager.ApplyCameraSettings(new(positionSlider.Value, rotationSlider.Value, fovSlider.Value, rollLockedToggle.IsOn));
        Settings.Set(KeyFor(ViewKey, PositionalSmoothingKey), positionSlider.Value);
        Settings.Set(KeyFor(ViewKey, RotationalSmoothingKey), rotationSlider.Value);
        Settings.Set(KeyFor(ViewKey, FieldOfViewKey), fovSlider.Value);
        Settings.Set(KeyFor(ViewKey, RollLockedKey), rollLockedToggle.IsOn ? 1 : 0);
        Settings.Flush();
    }

    private void ChangeSpeed(float speed)
    {
        // Unlike the camera settings, the speed is the same for both views, so its key names none.
        steadyCameraManager.Driver.Speed = speed;
        Settings.Set(PilotSpeedKey, speed);
        Settings.Flush();
    }

    private void ResetCamera(Button button) => steadyCameraManager.Driver.ResetTransform();
    /// <summary>
    /// Does nothing unless pivot mode is on, since the driver stores the place relative to the
    /// pivot.
    /// </summary>
    private void KeepSpot(Button button) => steadyCameraManager.Driver.SavePivotData();
    private void RecallSpot(Button button) => steadyCameraManager.Driver.ApplyPivotData();
    /// <summary>
    /// The pivot is the player's head. With null the mark keeps its present turn, and Ctrl with the
    /// arrows can turn it again.
    /// </summary>
    private void ChangePivot(bool isOn) => steadyCameraManager.Driver.SetPivot(isOn ? Rig.CameraTransform : null);
}
