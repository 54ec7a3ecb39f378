using QuillfenVR.UI;

namespace QuillfenVR.Computer;

/// <summary>Base of the computer's programs. The object is active while the program runs; it first wakes when it first runs.</summary>
/// <remarks>Build widgets when created, subscribe to buttons when enabled. After changing the screen
/// by yourself call <see cref="ComputerOS.SetContextDirty"/>.</remarks>
public class ComputerProgram : Component
{
    public delegate void QuitEventHandler(ComputerProgram program);

    /// <summary>The computer knows the program by it.</summary>
    [Authored] private string fileName = "";

    /// <summary>One for each view, or none there. Left out, it is the container on the same object.</summary>
    [Authored] private UIContainer[] uiContainers;
    [Authored] private bool blocksScreensaver;
    [Authored] private bool cursorVisibleByDefault = true;
    [Authored] private bool needsTitleBar = true, needsCloseButton = true;
    [Authored] private Sprite defaultIcon;
    [Authored] private string defaultTitle = "";

    public event QuitEventHandler OnQuit;

    public string FileName => fileName;
    public ComputerOS OS { get; private set; }
    public UIContainer[] UIContainers => uiContainers ??= TryGet<UIContainer>(out var own) ? [own] : [];
    public UIContainer MainUIContainer => UIContainers is [var main, ..] ? main : null;
    public bool BlocksScreensaver => blocksScreensaver;
    public bool CursorVisibleByDefault => cursorVisibleByDefault;
    public bool _NeedsTitleBar => needsTitleBar;
    public string[] Arguments { get; private set; } = [];
    public ComputerProgramTitleBar TitleBar { get; private set; }
    public string DefaultTitle => defaultTitle;
    public bool IsRunning => SceneObject.ActiveSelf;

    /// <summary>Where in it somebody is, for a saved game; empty for the first page.</summary>
    public virtual string[] Page { get => []; set { } }

    public void Quit() => OnQuit?.Invoke(this);
    public void CloseButton_OnClicked(UIButton button) => Quit();

    /// <summary>After each start. A program that wakes with its place goes on where it was.</summary>
    public virtual void OnOpened() { }

    public void _SetOS(ComputerOS owner) => OS = owner;
    public void _SetArguments(string[] arguments) => Arguments = arguments;

    public void _SetTitleBar(ComputerProgramTitleBar bar)
    {
        TitleBar = bar;
        bar.SetIcon(defaultIcon);
        bar.SetTitle(defaultTitle);
        if (MainUIContainer != null) MainUIContainer.AddChildElement(bar.Container);
        bar.CloseButton.SceneObject.SetActive(needsCloseButton);
        if (needsCloseButton) bar.CloseButton.OnClicked += CloseButton_OnClicked;
    }

    // ---- input; keys as in ComputerKeys, positions from 0 to 1 across the screen and up ----
    public virtual void OnKeyDown(int key) { }
    public virtual void OnKeyUp(int key) { }
    public virtual void OnMousePositionChanged(Vector2 position) { }
    public virtual void OnMouseButtonDown(int button) { }
    public virtual void OnMouseButtonUp(int button) { }
}
