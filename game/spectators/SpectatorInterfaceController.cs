using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shows the onlookers' view in a corner of the window, so that who plays there sees themself, too.</summary>
public class SpectatorInterfaceController : SingletonBehaviour<SpectatorInterfaceController>, IKeptClear
{
    private const float FrameShare = 0.006f;

    // Set in the template. Shares of the window's height.
    [Authored] private SpectatorViewManager viewManager;
    [Authored] private DesktopControls controls;
    [Authored] private float pictureHeight = 0.27f, largeHeight = 0.46f, gap = 0.025f;
    [Authored] private Color frameColor = Color.White;

    private readonly CommandList showing = new("Onlookers' view");
    private readonly Material picture = new(Shader.Find("Copy")), frame = new(Shader.Find("Copy"));
    private Camera window;
    private (int, int) windowSize;
    private Rect place; // in the window, in pixels
    private bool isDrawnLarge;

    public event Action<bool> OnSpectatingChanged;

    /// <summary>The picture takes more room, for who steers by it.</summary>
    public bool IsLarge
    {
        get;
        set
        {
            field = value;
            Reflect();
        }
    }

    /// <summary>The player has a screen of their own before their eyes.</summary>
    public bool IsShownElsewhere
    {
        get;
        set
        {
            field = value;
            Reflect();
        }
    }

    public bool IsSpectating => viewManager.ViewActive;

    /// <summary>False while a screen in the world shows the picture.</summary>
    public bool IsInWindow { get; private set; } = true;

    Vector3 IKeptClear.Middle => InWorld(place.x + (place.width / 2f), place.y + (place.height / 2f));
    Vector2 IKeptClear.HalfSize => new Vector2(
        Vector3.Distance(InWorld(place.x, place.y), InWorld(place.x + place.width, place.y)),
        Vector3.Distance(InWorld(place.x, place.y), InWorld(place.x, place.y + place.height))) / 2f;
    bool IKeptClear.IsBeforeEyes => true;

    protected override void OnCreated()
    {
        base.OnCreated();
        frame.Color = frameColor;
    }

    protected override void OnEnabled()
    {
        picture.MainTexture = viewManager.ViewTexture;
        viewManager.ViewActiveChanged += ViewManager_ViewActiveChanged;
    }

    protected override void OnDisabled()
    {
        viewManager.ViewActiveChanged -= ViewManager_ViewActiveChanged;
        Hide();
    }

    /// <summary>What is asked last holds, also within a frame: switches that only follow ask for what is so already.</summary>
    public void SetSpectating(bool isSpectating, bool inWindow = true)
    {
        if (isSpectating == IsSpectating) return;

        if (!isSpectating)
        {
            viewManager.EnableShowSpectatorView(false);
            return;
        }
        IsInWindow = inWindow;
        viewManager.ForceDefaultViewPoint(defaultToPlayerViewPoint: false);
    }

    private void ViewManager_ViewActiveChanged(bool isActive)
    {
        if (!isActive) IsInWindow = true;
        Reflect();
        OnSpectatingChanged?.Invoke(isActive);
    }

    /// <summary>Who steers by the picture has it in any case.</summary>
    private void Reflect()
    {
        Hide();
        if (!IsSpectating || !QuillfenVRStorage.Instance || (!IsLarge && (!IsInWindow || IsShownElsewhere))) return;

        window = Rig.HMDCamera;
        window.AddCommands(CameraMoment.AfterAll, showing);
        Lay(IsLarge && !DesktopPlayer.HasPaused);
        CaptionManager.Instance.KeptClear.Add(this);
    }

    private void Hide()
    {
        if (window is not null) window.RemoveCommands(CameraMoment.AfterAll, showing);
        window = null;
        CaptionManager.Instance?.KeptClear.Remove(this);
    }

    protected override void OnFrame()
    {
        if (controls.seeMyself.WentDown) viewManager.ShowNextViewPoint();
        if (window is null) return;

        bool isLarge = IsLarge && !DesktopPlayer.HasPaused; // it would lie over the options
        if (windowSize != (window.PixelWidth, window.PixelHeight) || isDrawnLarge != isLarge) Lay(isLarge);
    }

    private void Lay(bool isLarge)
    {
        (windowSize, isDrawnLarge) = ((window.PixelWidth, window.PixelHeight), isLarge);
        float height = windowSize.Item2,
            high = height * (isLarge ? largeHeight : pictureHeight),
            wide = high * viewManager.ViewTexture.Width / viewManager.ViewTexture.Height,
            edge = height * FrameShare;
        place = new Rect(windowSize.Item1 - wide - (gap * height), height - high - (gap * height), wide, high);
        showing.Clear();
        showing.SetViewport(new Rect(place.x - edge, place.y - edge, wide + (2f * edge), high + (2f * edge)));
        showing.Cover(frame);
        showing.SetViewport(place);
        showing.Cover(picture);
        showing.SetViewport(new Rect(0f, 0f, windowSize.Item1, height));
    }

    /// <summary>What lies behind a pixel, as far away as cards float.</summary>
    private Vector3 InWorld(float x, float y) => window.ViewportToWorld(new(x / windowSize.Item1, y / windowSize.Item2, 1f));
}
