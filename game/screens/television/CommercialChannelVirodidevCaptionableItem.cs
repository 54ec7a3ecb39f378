using QuillfenVR.Audio;

/// <summary>Subtitles for a sound that was put together from several, each with words of its own.</summary>
public class CommercialChannelVirodidevCaptionableItem : VirodidevCaptionableItem
{
    /// <summary>The parts in the order in which they are heard.</summary>
    [Authored] private SoundClip[] clipsThatHaveBeenCombined = [];

    protected override List<SpeechCaptionTimingData> FindWords(CaptionLibraryData library, SoundClip clip)
    {
        var words = new List<SpeechCaptionTimingData>();
        float start = 0f;
        foreach (var part in clipsThatHaveBeenCombined)
        {
            foreach (var timing in library.CaptionsOf(part)) words.Add(new(timing.Text, start + timing.StartTime, start + timing.EndTime));
            start += part.Length;
        }
        return words;
    }
}
