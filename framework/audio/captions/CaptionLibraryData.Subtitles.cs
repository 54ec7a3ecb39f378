using System.Globalization;
using System.Text;

namespace QuillfenVR.Audio;

// Files for translators, who know them from films: one for each clip.
public partial class CaptionLibraryData
{
    private const string Ending = "srt", TimeFormat = @"hh\:mm\:ss\,fff", Arrow = "-->";

    /// <summary>The blocks of a subtitle file. One whose times can't be read starts and ends at 0.</summary>
    public static List<SpeechCaptionTimingData> ParseSpeechCaptionTimingDataFromSRTFile(string filePath)
    {
        string[] lines = File.ReadAllLines(filePath);
        var timings = new List<SpeechCaptionTimingData>();
        for (int i = 0; i + 2 < lines.Length; i++)
        {
            if (!int.TryParse(lines[i], out _)) continue;

            var (start, end) = ParseTimes(lines[++i]);
            int first = ++i;
            while (i < lines.Length && !string.IsNullOrWhiteSpace(lines[i])) i++;
            timings.Add(new(string.Join('\n', lines[first..i]).Trim(), start, end));
        }
        return timings;
    }

    /// <param name="indexOffset">Blocks that stand before these.</param>
    /// <param name="offsetTime">Seconds added to all times.</param>
    public static string GetSRTTextFromTimingDataList(List<SpeechCaptionTimingData> captionTimings, int indexOffset, float offsetTime)
    {
        var text = new StringBuilder();
        for (int i = 0; i < captionTimings.Count; i++)
        {
            var timing = captionTimings[i];
            text.Append(CultureInfo.InvariantCulture, $"{indexOffset + i + 1}\n{Write(timing?.StartTime)} {Arrow} {Write(timing?.EndTime)}\n");
            if (!string.IsNullOrWhiteSpace(timing?.Text)) text.Append(timing.Text.Trim()).Append('\n');
            text.Append('\n');
        }
        return text.ToString();

        string Write(float? seconds) =>
            TimeSpan.FromMilliseconds(seconds is null ? 0 : Math.Round((offsetTime + (double)seconds) * 1000, MidpointRounding.AwayFromZero))
                .ToString(TimeFormat, CultureInfo.InvariantCulture);
    }

    /// <summary>False when there is no such entry, or nothing in it.</summary>
    public bool ExportCaptionTimingDataToFile(string path, int entryIndex)
    {
        if (Entries is null || entryIndex >= entries.Count || entries[entryIndex]?.CaptionTimings is not { } timings) return false;

        File.WriteAllText(path, GetSRTTextFromTimingDataList(timings, 0, 0f).Trim());
        return true;
    }

    public void ExportAllCaptionsToFiles(string folderPath)
    {
        if (string.IsNullOrWhiteSpace(folderPath)) return;

        for (int i = 0; i < (Entries?.Count ?? 0); i++)
        {
            var clip = entries[i]?.AudioFile;
            ExportCaptionTimingDataToFile(Path.Combine(folderPath, $"{(clip == null ? $"Element_{i}" : FileNameOf(clip))}.{Ending}"), i);
        }
    }

    /// <summary>Takes over the captions of all clips that have a file in a folder. Files without a clip are left alone.</summary>
    public void ImportAllSubtitlesFromFiles(string folderPath)
    {
        if (string.IsNullOrWhiteSpace(folderPath) || Entries is null) return;

        var files = Directory.GetFiles(folderPath, $"*.{Ending}").ToDictionary(Path.GetFileNameWithoutExtension);
        for (int i = 0; i < entries.Count; i++)
        {
            var clip = entries[i]?.AudioFile;
            // A second entry of the same clip finds no file any more.
            if (clip == null || !files.Remove(FileNameOf(clip), out string file)) continue;

            if (ParseSpeechCaptionTimingDataFromSRTFile(file) is { Count: > 0 } timings) entries[i] = NewEntry(clip, timings);
        }
    }

    /// <summary>A clip's name may hold what leads to another folder.</summary>
    private static string FileNameOf(SoundClip clip) => string.Join('_', clip.Name.Split('/', '\\', ':'));

    private CaptionLibraryEntry NewEntry(SoundClip clip, List<SpeechCaptionTimingData> timings) =>
        new(clip, null, timings, charReadingRate, minCaptionDuration, maxCaptionDuration, onlyRequiresSimpleSplit: true);

    private static (float Start, float End) ParseTimes(string line)
    {
        string[] times = line.Replace(" ", "").Replace('.', ',').Split(Arrow, StringSplitOptions.RemoveEmptyEntries);
        return times.Length == 2 && Parse(times[0], out float start) && Parse(times[1], out float end) ? (start, end) : (0f, 0f);

        static bool Parse(string text, out float seconds)
        {
            bool isTime = TimeSpan.TryParseExact(text.Trim(), TimeFormat, CultureInfo.InvariantCulture, out var time);
            seconds = (float)time.TotalSeconds;
            return isTime;
        }
    }
}
