namespace QuillfenVR.Audio;

/// <summary>Finds the captions that are still to come in a line of several clips, also where a language puts them together in another order.</summary>
public static class CaptionTimingHelper
{
    private const int LineTypeField = 5;
    private const string Prefix = "1", Suffix = "2", NoLineType = "n";

    // What belongs to the end of the word before it, with and without a new line after it.
    private static readonly string[] PunctuationsWithBreak = ["を、\n", "\n", "...\n"];
    private static readonly string[] PunctuationsWithoutBreak = ["...", "?", "!", ".", ",", "を、"];

    /// <summary>None while captions are off.</summary>
    /// <param name="bufferTimes">The pause after each clip, if there are any.</param>
    /// <param name="clipPlayTime">Seconds since the first clip began, with pauses.</param>
    public static List<SpeechCaptionTimingData> GetCaptionTimingDataForAudioClips(List<SoundClip> audioClips, float[] bufferTimes, float clipPlayTime)
    {
        var library = SelectedLibrary;
        if (library == null) return null;

        var timings = new List<SpeechCaptionTimingData>();
        float at = 0f;
        int next = 0;
        if (FindCombo(audioClips, library.AudioClipToComboDictionary) is var (combo, first, middle, last))
        {
            AddUntil(first);
            float length = 0f;
            for (; next <= last; next++) length += LengthOf(next);
            AddCombo(timings, combo, library.CaptionsOf(audioClips[middle]), length, clipPlayTime, ref at);
        }
        AddUntil(audioClips.Count);
        return timings;

        float LengthOf(int i) => audioClips[i].Length + (bufferTimes is not null && i < bufferTimes.Length ? bufferTimes[i] : 0f);

        void AddUntil(int end)
        {
            for (; next < end; at += LengthOf(next++)) AddShifted(timings, library.CaptionsOf(audioClips[next]), at, clipPlayTime);
        }
    }

    /// <inheritdoc cref="GetCaptionTimingDataForAudioClips"/>
    public static List<SpeechCaptionTimingData> GetCaptionTimingDataForAudioClip(SoundClip clip, float clipPlayTime)
    {
        var library = SelectedLibrary;
        if (library == null) return null;

        var timings = new List<SpeechCaptionTimingData>();
        AddShifted(timings, library.CaptionsOf(clip), 0f, clipPlayTime);
        return timings;
    }

    /// <summary>Seconds since the first clip began, without pauses.</summary>
    public static float GetCurrentPlayTimeFromAudioClips(float currentTime, SoundClip current, List<SoundClip> audioClips) =>
        audioClips.TakeWhile(c => c != current).Sum(static c => c.Length) + currentTime;

    /// <summary>The sixth part of a clip's name says whether it begins or ends a line that is put together.</summary>
    public static string GetLineType(string fileName) => fileName.Split('_') is { Length: > LineTypeField } fields ? fields[LineTypeField] : NoLineType;

    /// <summary>Moves a punctuation mark off the start of a suffix, for the word before it. True when the first caption was nothing else.</summary>
    public static bool IsSuffixLinePunctuation(ref List<SpeechCaptionTimingData> sufTimings, out string punctuation)
    {
        punctuation = "";
        if (sufTimings.Count == 0) return false;

        var first = sufTimings[0];
        if (PunctuationsWithoutBreak.Contains(first.Text))
        {
            punctuation = first.Text;
            return true;
        }
        int cut;
        if (Array.Find(PunctuationsWithBreak, p => first.Text.StartsWith(p, StringComparison.Ordinal)) is { } broken)
            (punctuation, cut) = (broken[..^1], broken.Length);
        else if (Array.Find(PunctuationsWithoutBreak, p => first.Text.StartsWith(p, StringComparison.Ordinal)) is { } mark)
            (punctuation, cut) = (mark, mark.Length + (first.Text[mark.Length] == ' ' ? 1 : 0));
        else return false;

        sufTimings[0] = new(first.Text[cut..], first.StartTime, first.EndTime);
        return false;
    }

    private static CaptionLibraryData SelectedLibrary => CaptionManager.Instance?.SelectedCaptionLibraryData;

    private static void AddShifted(List<SpeechCaptionTimingData> to, List<SpeechCaptionTimingData> captions, float clipStart, float playTime)
    {
        foreach (var caption in captions) Add(to, caption.Text, clipStart + caption.StartTime, clipStart + caption.EndTime, playTime);
    }

    private static void Add(List<SpeechCaptionTimingData> to, string text, float start, float end, float playTime)
    {
        if (end > playTime) to.Add(new(text, MathF.Max(start - playTime, 0f), end - playTime));
    }

    /// <summary>The first line that is put together, with its first, middle and last clip: a prefix
    /// and what follows it, or a suffix and what comes before it.</summary>
    private static (CaptionLibraryComboEntry Combo, int First, int Middle, int Last)? FindCombo(List<SoundClip> clips, Dictionary<SoundClip, CaptionLibraryComboEntry> combos)
    {
        for (int i = 0; i < clips.Count; i++)
        {
            if (!combos.TryGetValue(clips[i], out var combo)) continue;

            string type = GetLineType(clips[i].Name);
            if (type == Prefix && i + 1 < clips.Count)
                return (combo, i, i + 1, i + 2 < clips.Count && GetLineType(clips[i + 2].Name) == Suffix ? i + 2 : i + 1);
            if (type == Suffix && i > 0) return (combo, i - 1, i - 1, i);
        }
        return null;
    }

    /// <summary>Half of the time is shared out equally among the captions, half by their length.</summary>
    private static void AddCombo(List<SpeechCaptionTimingData> to, CaptionLibraryComboEntry combo, List<SpeechCaptionTimingData> middle, float length, float playTime, ref float at)
    {
        List<SpeechCaptionTimingData> suffix = [.. combo.SufEntry?.CaptionTimings ?? []], words = [.. middle];
        if (IsSuffixLinePunctuation(ref suffix, out string punctuation)) suffix.RemoveAt(0);
        if (punctuation.Length > 0 && words.Count > 0) words[^1] = new(words[^1].Text + punctuation, words[^1].StartTime, words[^1].EndTime);

        List<SpeechCaptionTimingData> all = [.. combo.PreEntry?.CaptionTimings ?? [], .. words, .. suffix];
        float each = length / 2f / all.Count, eachChar = length / 2f / all.Sum(static t => t.Text.Length);
        foreach (var caption in all)
        {
            float start = at;
            at += each + (eachChar * caption.Text.Length);
            Add(to, caption.Text, start, at, playTime);
        }
    }
}
