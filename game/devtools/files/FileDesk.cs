/*
 * Joins a file browser, a yes-or-no popup and a page of text. Choosing a file only raises the
 * question; Read runs on a yes and replaces the lines held in memory. Moving any of the controls
 * calls Show, which composes the page from those lines without touching the file again.
 */
using Experimental;

/// <summary>Shows a file that is chosen in the browser, if one says so: the part of it between two sliders.</summary>
public class FileDesk : Component
{
    private const int MostLetters = 200_000;

    [Authored] private PhysicalFileBrowser browser;
    [Authored] private RangeSlider part;
    [Authored] private NumberDial linesShown;
    [Authored] private BoolSlider numbered;
    [Authored] private Text page;

    /// <summary>Where it asks.</summary>
    [Authored] private Transform question;

    private string[] lines = ["Push the button beside a file."];
    private string asked = "";

    protected override void OnStarted() => browser.Populate("");

    protected override void OnEnabled()
    {
        browser.OnFileSelected += Ask;
        part.OnValueChanged += PartChosen;
        linesShown.OnValueChanged += NumberChosen;
        numbered.OnValueChanged += NumberingChosen;
    }

    protected override void OnDisabled()
    {
        browser.OnFileSelected -= Ask;
        part.OnValueChanged -= PartChosen;
        linesShown.OnValueChanged -= NumberChosen;
        numbered.OnValueChanged -= NumberingChosen;
    }

    private void PartChosen(float from, float to) => Show();
    private void NumberChosen(float number) => Show();
    private void NumberingChosen(bool isNumbered) => Show();

    private void Ask(PhysicalFileBrowserSlot slot)
    {
        string path = slot.CurrentItem.Path;
        // A question about another file is withdrawn, so that only the latest one waits. For the
        // same file it stays, and DoAlert merely reminds of it.
        if (asked != path) AlertManager.Instance.ForceClearAlert(asked);
        asked = path;
        // The callback holds the path and not the slot, because scrolling can give the slot
        // another item before the answer comes.
        AlertManager.Instance.DoAlert(path, question, $"Read {slot.CurrentItem.Title}?", "Yes", "No", () => Read(path), null);
    }

    private void Read(string path)
    {
        try
        {
            using var reader = new StreamReader(path);
            char[] letters = new char[MostLetters];
            // ReadBlock tells how many letters it got, and only these are used; what lies beyond
            // the limit is not shown. Even an empty file gives one empty line.
            lines = new string(letters, 0, reader.ReadBlock(letters)).Split('\n');
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            lines = [fault.Message];
        }
        Show();
    }

    private void Show()
    {
        int from = (int)(part.LowerAmount * lines.Length), to = Math.Min((int)MathF.Ceiling(part.UpperAmount * lines.Length), from + (int)linesShown.Value);
        page.Value = string.Join('\n', Enumerable.Range(from, Math.Max(to - from, 0)).Select(i => numbered.Value ? $"{i + 1}  {lines[i]}" : lines[i]));
    }
}
