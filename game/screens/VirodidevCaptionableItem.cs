/*
 * Routes the captions of a content into a queue of its own and shows the first active one on the
 * subtitle label of the VirodidevController above it. Callers only change the queue; its OnAdded
 * and OnRemoved events then lead to RefreshCaption, and OnFrame keeps the queue running.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shows what a content says as subtitles on its screen, instead of cards before the player's eyes.</summary>
public class VirodidevCaptionableItem : CaptionableItem
{
    private readonly CaptionQueue captions = new();
    private VirodidevController virodidev;

    protected override void OnCreated()
    {
        virodidev = GetAbove<VirodidevController>();
        captions.OnAdded += _ => RefreshCaption();
        captions.OnRemoved += _ => RefreshCaption();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        virodidev.SetSubtitleShown(false);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        virodidev.SetSubtitleShown(false);
    }

    protected override void OnFrame() => captions.Update();

    public bool QueueCaption(Caption caption, float relativeStartTime) => captions.Queue(caption, relativeStartTime);
    public bool AddCaption(Caption caption) => captions.Add(caption);
    public void RemoveCaption(Caption caption) => captions.Remove(caption);
    public void ClearLocalCaptions() => captions.Clear();

    public void RefreshCaption()
    {
        // With nothing active the label is only hidden and keeps its last text; with several, just
        // the first shows.
        virodidev.SetSubtitleShown(captions.Active.Count > 0);
        if (captions.Active.Count > 0) virodidev.SetSubtitleCaption(captions.Active[0]);
    }

    protected override Caption[] Show(SpeechCaptionTimingData[] timings, AudioSourceHelper source, WorldItemData captionedItem)
    {
        var shown = Array.ConvertAll(timings, t => new Caption(CaptionType.Speech, t.Text, t.Duration, source));
        // Times are paired by index, and the same Caption objects are returned, so that Withdraw
        // can be given them to take out.
        for (int i = 0; i < shown.Length; i++) captions.Queue(shown[i], timings[i].StartTime);
        return shown;
    }

    protected override void Withdraw(Caption[] withdrawn)
    {
        foreach (var caption in withdrawn) captions.Remove(caption);
    }

    protected override void Instance_OnCaptionLanguageChanged(CaptionLibraryData captionLibraryData)
    {
        // Captions queued in the old language go before the base handles the change.
        ClearLocalCaptions();
        base.Instance_OnCaptionLanguageChanged(captionLibraryData);
    }

    protected override void RemoveAllCaptions()
    {
        base.RemoveAllCaptions();
        ClearLocalCaptions();
    }
}
