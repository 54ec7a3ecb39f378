/*
 * Pairs one sound clip with its whole text and with the timed pieces of that text; when it is
 * built with only one of the two, it makes the other: text by joining the timings, or timings by
 * cutting the text over the clip's length.
 */
using System.Text.RegularExpressions;

namespace QuillfenVR.Audio;

/// <summary>What is said in a clip: the whole text, and when which part of it is shown.</summary>
public partial class CaptionLibraryEntry
{
    [Authored] private SoundClip audioFile;
    [Authored] private string fullCaptionText = "";
    [Authored] private List<SpeechCaptionTimingData> captionTimings = [];

    public CaptionLibraryEntry() { }

    /// <param name="captionTimings">Made of the text when left out.</param>
    public CaptionLibraryEntry(SoundClip audioFile, string fullCaptionText, List<SpeechCaptionTimingData> captionTimings,
        float charReadingRate, float minCaptionDuration, float maxCaptionDuration, bool onlyRequiresSimpleSplit)
    {
        this.audioFile = audioFile;
        this.fullCaptionText = fullCaptionText ?? "";
        if (captionTimings is not null)
        {
            // The caller's list is kept itself, not copied, so later changes to it show here too.
            // It has to be set before the text is made, because that method reads the field.
            this.captionTimings = captionTimings;
            if (string.IsNullOrWhiteSpace(fullCaptionText)) this.fullCaptionText = GetFullCaptionTextFromCaptionTimings();
        }
        else if (this.fullCaptionText.Length > 0)
        {
            float length = audioFile == null ? 0f : audioFile.Length;
            this.captionTimings.AddRange(SpeechCaptionTimingData.GenerateFromFullText(
                fullCaptionText, length, charReadingRate, minCaptionDuration, maxCaptionDuration, onlyRequiresSimpleSplit));
        }
    }

    public SoundClip AudioFile => audioFile;
    public string FullCaptionText => fullCaptionText;
    public List<SpeechCaptionTimingData> CaptionTimings => captionTimings;

    /// <summary>
    /// Each match ends at the nearest "&gt;", so "&lt;b&gt;Hi&lt;/b&gt;" loses two tags and leaves
    /// "Hi"; a "&lt;" that is never closed stays.
    /// </summary>
    [GeneratedRegex("<[^>]*?>")]
    private static partial Regex Tags { get; }

    /// <summary>All captions as one line, without tags.</summary>
    public string GetFullCaptionTextFromCaptionTimings() =>
        captionTimings is null ? "" : Tags.Replace(string.Join('\n', captionTimings.Select(static t => t.Text)).Replace('\n', ' ').Trim(), "");
}
