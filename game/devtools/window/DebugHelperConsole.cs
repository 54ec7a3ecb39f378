/*
 * Mirrors the listener's messages in a list of line items and serves the clear, save and pause
 * buttons. A new message only marks the page as stale; the next frame redraws it, so many messages
 * in one frame cost one redraw. Line items are made when needed and later emptied and hidden for
 * reuse. While the page is paused the listener goes on collecting, and resuming draws whatever it
 * holds by then.
 */
using System.Collections;

namespace QuillfenVRTools.DebugHelper;

/// <summary>The page that shows what was logged: to read, hold still, clear and save.</summary>
public class DebugHelperConsole : Component
{
    private const float Blinks = 3f; // a second

    [Authored] private SceneObject _contentRoot;
    [Authored] private DebugConsoleListener _listener;
    [Authored] private DebugHelperConsoleLineItem lineItemPrefab;
    [Authored] private Button _clearButton, _saveButton, _pauseButton;
    [Authored] private PanelImage _saveIconImage, _pauseIconImage;
    [Authored] private Sprite _pauseIcon, _playIcon;

    /// <summary>However fast the file is written, one sees that it was.</summary>
    [Authored] private float _minSaveRoutineTime = 2f;

    private readonly List<DebugHelperConsoleLineItem> _lineItems = [];
    private DebugConsoleListener.LogMessage _expandedMessage;
    private Routine _saveRoutine;
    private bool _isPaused, isStale;

    protected override void OnEnabled()
    {
        _clearButton.OnClicked += ClearButton_OnClicked;
        _saveButton.OnClicked += SaveButton_OnClicked;
        _pauseButton.OnClicked += PauseButton_OnClicked;
        if (_listener == null) return;

        // Nothing is heard while the page is disabled, so this catches up, unless it is paused.
        RefreshLogText();
        _listener.LogUpdated += Listener_LogUpdated;
    }

    protected override void OnDisabled()
    {
        _clearButton.OnClicked -= ClearButton_OnClicked;
        _saveButton.OnClicked -= SaveButton_OnClicked;
        _pauseButton.OnClicked -= PauseButton_OnClicked;
        if (_listener != null) _listener.LogUpdated -= Listener_LogUpdated;
    }

    private void ClearButton_OnClicked(Button button) => Clear();
    private void SaveButton_OnClicked(Button button) => Save();
    private void PauseButton_OnClicked(Button button) => TogglePause();

    /// <summary>Somebody may log while the page is drawn.</summary>
    private void Listener_LogUpdated() => isStale = true;

    protected override void OnFrame()
    {
        if (isStale) RefreshLogText();
    }

    public void RefreshLogText()
    {
        // Reset before the pause check, or a paused page would come back here every frame. Nothing
        // is lost by it, since resuming redraws in any case.
        isStale = false;
        if (_isPaused) return;

        for (int i = 0; i < _listener.Lines.Count; i++)
        {
            // The index rises by one from 0 and can't jump past the count, so testing for equality
            // is enough.
            if (i == _lineItems.Count) _lineItems.Add(MakeLine());
            var (item, message) = (_lineItems[i], _listener.Lines[i]);
            item.SceneObject.SetActive(true);
            item.SetMessage(message);
            // Messages are equal by text and stack trace alone, so the open one stays open when it
            // is repeated and moves to another line.
            item.SetExpanded(message == _expandedMessage);
        }
        // With five items and three messages, items 3 and 4 are emptied and hidden.
        for (int i = _listener.Lines.Count; i < _lineItems.Count; i++) Empty(_lineItems[i]);
        RefreshClearButton();
    }

    private DebugHelperConsoleLineItem MakeLine()
    {
        var line = lineItemPrefab.Copy(_contentRoot.Transform);
        line.ExpandRequested += OnExpandMessageRequested;
        return line;
    }

    private static void Empty(DebugHelperConsoleLineItem line)
    {
        line.Clear();
        line.SceneObject.SetActive(false);
    }

    public void RefreshClearButton() => _clearButton.IsUsable = _listener.Lines.Count > 0;

    public void OnExpandMessageRequested(DebugHelperConsoleLineItem line)
    {
        // Only one message is remembered, so opening one folds the one before, and asking for the
        // open one again folds it.
        _expandedMessage = line.Message == _expandedMessage ? default : line.Message;
        // A hidden item holds the default message, which equals _expandedMessage when nothing is
        // open; the check for activity keeps it from counting as expanded.
        foreach (var item in _lineItems) item.SetExpanded(item.SceneObject.ActiveSelf && item.Message == _expandedMessage);
    }

    public void TogglePause()
    {
        _isPaused = !_isPaused;
        _pauseIconImage.Sprite = _isPaused ? _playIcon : _pauseIcon;
        if (!_isPaused) RefreshLogText();
    }

    public void Clear()
    {
        // The listener keeps its full log, so a later save still contains what was cleared here.
        // The lines are emptied directly because a redraw would do nothing while paused.
        _listener.Clear();
        foreach (var line in _lineItems) Empty(line);
        RefreshClearButton();
    }

    public void Save()
    {
        _saveRoutine?.Stop();
        _saveRoutine = Start(SaveRoutine(_listener.SaveToFile()));
    }

    private IEnumerator SaveRoutine(Task writing)
    {
        _saveButton.IsUsable = false;
        try
        {
            // Both conditions have to be met: a write of 0.3 seconds still blinks for the minimum
            // time, and a longer one blinks until it is done.
            for (float t = 0f; t < _minSaveRoutineTime || !writing.IsCompleted; t += Time.RealDelta)
            {
                // The negative half of the wave is cut to 0, so the icon rests at an alpha of 0.25
                // for half of each blink and peaks at 1.
                float light = Maths.Clamp01(MathF.Cos(2f * Blinks * MathF.PI * t));
                _saveIconImage.Color = Color.Black with { a = 0.25f + (0.75f * light) };
                yield return null;
            }
        }
        finally
        {
            _saveIconImage.Color = Color.Black;
            _saveButton.IsUsable = true;
        }
    }
}
