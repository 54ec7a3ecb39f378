/*
 * Shows, hides and places one window for developers. Each frame it toggles the window on a key
 * press or on the hand pose that the opener reports, and feeds it the mouse while it is visible.
 * Toggling moves the window before the eyes only when it is about to show, and notes the time from
 * which the pose's debounce counts. A stored setting decides whether the window is open from the
 * start; its switch writes that setting and raises a static event.
 */
using QuillfenVR;

namespace QuillfenVRTools.DebugHelper;

/// <summary>A window for developers in the game: hold the little finger up, all others curled, and it comes before the eyes.</summary>
public class DebugHelper : SingletonBehaviour<DebugHelper>
{
    private const string OPEN_CONSOLE_LOG_ON_PLAY_KEY = "OpenConsoleLogOnPlay";

    /// <summary>A place as seen from the eyes.</summary>
    private static readonly Vector3 Ahead = new(0f, -0.25f, 0.5f);

    [Authored] private SceneObject _windowItem;
    [Authored] private DebugHelperHandTrackedOpener _handTrackedOpener;
    [Authored] private Toggle _showConsoleLogOnPlay;
    [Authored] private DebugHelperView _consoleView;

    /// <summary>For who has no bare hands.</summary>
    [Authored] private Key openKey = Key.F9;

    // Seconds until a pose that is still held counts again.
    [Authored] private float debounceMenuTime = 1f, debounceMenuTimeDebugHands = 0.25f;

    private readonly PanelPointer mouse = new();
    private Panel window;
    /// <summary>
    /// Below zero until the first toggle, so the first pose doesn't have to wait out the debounce.
    /// </summary>
    private float lastDebounceMenuOpenTime = -1f;
    private bool _isVisible, _isDebugHandsActivated, isInitialized;

    /// <summary>
    /// The empty handler keeps the event from being null, so it is raised without a check.
    /// </summary>
    public static event Action<bool> OnShowConsoleLogOnPlayChanged = delegate { };

    /// <summary>
    /// A setting that was never stored reads as 0, so the window stays closed at the start.
    /// </summary>
    public static bool OpensConsoleOnPlay => Settings.GetInt(OPEN_CONSOLE_LOG_ON_PLAY_KEY, 0) == 1;
    public bool IsVisible => _isVisible;
    public bool OpenDebugHelperInput => _handTrackedOpener.ReadyToOpen;

    protected override void OnStarted()
    {
        if (!OpensConsoleOnPlay) return;

        _showConsoleLogOnPlay.IsOn = true;
        MoveUIToView();
        Open();
    }

    protected override void OnEnabled() => _showConsoleLogOnPlay.OnChanged += OnShowConsoleLogOnPlayValueChanged;
    protected override void OnDisabled() => _showConsoleLogOnPlay.OnChanged -= OnShowConsoleLogOnPlayValueChanged;

    public void Open() => SetUIVisible(true);
    public void Close() => SetUIVisible(false);

    public void SetUIVisible(bool isVisible)
    {
        _windowItem.SetActive(isVisible);
        _isVisible = isVisible;
    }

    public void MoveUIToView()
    {
        var head = Rig.Head.Transform;
        var place = head.ToWorldPoint(Ahead);
        // The direction runs from the head to the window, so the window's forward axis points away
        // from the eyes.
        _windowItem.Transform.SetPose(place, Quaternion.LookRotation(place - head.Position, Vector3.Up));
    }

    public void OnShowConsoleLogOnPlayValueChanged(bool isOn)
    {
        Settings.Set(OPEN_CONSOLE_LOG_ON_PLAY_KEY, isOn ? 1 : 0);
        OnShowConsoleLogOnPlayChanged(isOn);
    }

    public void DebugManager_OnDebugHandsActivated(bool isActivated)
    {
        _isDebugHandsActivated = isActivated;
        MoveUIToView();
    }

    protected override void OnFrame()
    {
        if (!isInitialized)
        {
            isInitialized = true;
            MoveUIToView();
        }
        if (_isVisible) PointWithMouse();
        // The key takes no notice of the debounce, but restarts it through Toggle. The opener
        // stays ready while the pose is held, so holding on toggles again after each interval:
        // with 1 second, open at 0, closed just after 1, open just after 2.
        if (Input.Keys[openKey].WentDown) Toggle();
        else if (OpenDebugHelperInput
            && (lastDebounceMenuOpenTime < 0f || Time.Now - lastDebounceMenuOpenTime > (_isDebugHandsActivated ? debounceMenuTimeDebugHands : debounceMenuTime)))
        {
            Toggle();
        }
    }

    /// <summary>Whether it is free or leads a hand, which would only hide what it presses.</summary>
    private void PointWithMouse()
    {
        window = window ? window : _windowItem.Get<Panel>();
        var eyes = Rig.HMDCamera;
        var place = Input.Mouse.Position;
        // A free mouse aims through its pixel as a share of the view: 480 of 1920 gives 0.25. A
        // held one aims along the desktop player's line of sight, or with a default ray if no such
        // player is playing.
        var ray = !Input.Mouse.IsHeld ? eyes.ViewportRay(new Vector2(place.x / eyes.PixelWidth, place.y / eyes.PixelHeight))
            : Rig.TryGet(out DesktopPlayer player) && player.IsPlaying ? player.LineOfSight
            : default;
        if (window.Aim(mouse, ray, Input.Mouse[MouseControl.Left].IsDown)) Panel.KeepMouse();
    }

    private void Toggle()
    {
        if (!_isVisible) MoveUIToView();
        SetUIVisible(!_isVisible);
        lastDebounceMenuOpenTime = Time.Now;
    }
}
