/*
 * Keeps the opened pages on a stack whose top is the page on show. OnStarted hides all pages and
 * opens the first; OpenView pushes a page and Back pops one, and both end in DisplayView, which
 * sets the title and the back button. The speech modal lies over the top page, whose controls are
 * off from OpenSpeechModal until CloseSpeechModal.
 */
namespace QuillfenVRTools.DebugHelper;

public delegate void SpeechRecognitionReceiverDelegate(string text);

/// <summary>Turns the pages of the debug window, and back.</summary>
public class DebugHelperViewManager : Component
{
    [Authored] private DebugHelperView _startMenu, _consoleMenu;
    [Authored] private Label _titleText;
    [Authored] private Button _backButton;
    [Authored] private DebugHelperSpeechRecognitionModalView _speechModal;

    private static readonly PerWorld<DebugHelperViewManager> Latest = new();

    private readonly Stack<DebugHelperView> _viewStack = new();

    public static DebugHelperViewManager Instance => Latest.Value;

    protected override void OnCreated()
    {
        Latest.Value = this;
        _backButton.OnClicked += _ => Back();
    }

    /// <summary>
    /// Puts away a modal that was still open when the window was switched off. While the stack is
    /// empty this only hides the modal and turns the back button off.
    /// </summary>
    protected override void OnEnabled() => CloseSpeechModal("");

    protected override void OnStarted()
    {
        // Has to come before the first OpenView, or the page just opened would be hidden again.
        foreach (var view in SceneObject.AllBelow<DebugHelperView>(includeInactive: true)) view.SceneObject.SetActive(false);
        _speechModal.SceneObject.SetActive(false);

        if (DebugHelper.OpensConsoleOnPlay && _consoleMenu != null)
        {
            // Pushed without being shown, so that the start menu lies below the console: the stack
            // then holds two pages and Back works at once.
            _viewStack.Push(_startMenu);
            OpenView(_consoleMenu);
        }
        else if (_startMenu != null) OpenView(_startMenu);
    }

    public void RequestViewChange(DebugHelperView view) => OpenView(view);

    public void OpenView(DebugHelperView view)
    {
        // The main menu makes the buttons of such pages unusable, but other callers get here too.
        // Refusing before the stack is touched keeps the present page on show.
        if (view.EditorOnly)
        {
            Log.Warning($"Cannot open Editor Only view {view.Title}");
            return;
        }
        if (_viewStack.TryPeek(out var shown)) shown.SceneObject.SetActive(false);
        // Pushed before DisplayView, which counts the stack to decide whether the back button
        // works.
        _viewStack.Push(view);
        DisplayView(view);
    }

    public void DisplayView(DebugHelperView view)
    {
        view.SceneObject.SetActive(true);
        _titleText.Text = view.Title;
        _backButton.IsUsable = _viewStack.Count > 1;
    }

    public void Back()
    {
        // The bottom page stays, so Peek below finds a page after the Pop.
        if (_viewStack.Count < 2) return;

        _viewStack.Pop().SceneObject.SetActive(false);
        DisplayView(_viewStack.Peek());
    }

    public void DisableActiveView()
    {
        if (_viewStack.TryPeek(out var view)) view.DisableInteraction();
        _backButton.IsUsable = false;
    }

    public void EnableActiveView()
    {
        if (_viewStack.TryPeek(out var view)) view.EnableInteraction();
        _backButton.IsUsable = _viewStack.Count > 1;
    }

    public void OpenSpeechModal(SpeechRecognitionReceiverDelegate receiver)
    {
        DisableActiveView();
        _speechModal.SceneObject.SetActive(true);
        // Assigned, not added, which drops the receiver of an earlier opening. CloseSpeechModal is
        // first in the chain, so the page has its controls back by the time the receiver gets the
        // text.
        _speechModal.OnTranscriptionAccepted = CloseSpeechModal;
        _speechModal.OnTranscriptionAccepted += receiver;
    }

    public void CloseSpeechModal(string text)
    {
        _speechModal.SceneObject.SetActive(false);
        EnableActiveView();
    }
}

/// <summary>Covers a page while somebody dictates. Nothing here understands speech yet.</summary>
public class DebugHelperSpeechRecognitionModalView : Component
{
    public SpeechRecognitionReceiverDelegate OnTranscriptionAccepted;
}
