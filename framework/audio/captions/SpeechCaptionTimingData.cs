using System.Text.RegularExpressions;

namespace QuillfenVR.Audio;

/// <summary>A text with its time in a clip, in seconds from the clip's start.</summary>
public partial class SpeechCaptionTimingData
{
    public const int MAX_CHARS_PER_LINE = 38;
    public const int MAX_LINES_PER_CAPTION = 2;
    public const float MIN_CAPTION_DURATION = 1f;
    public const float MAX_CAPTION_DURATION = 10f;

    /// <summary>Characters that people read in a second.</summary>
    public const float CHAR_READING_RATE = 17f;

    // A line ends with the sentence, else after the last comma that fits, else after the last word. A word too long for a line has one of its own.
    private const string Line = """\S(?:.{0,36}?[".?!\n\r](?=\s|$)|.{0,36}[,;](?:\s|$)|.{0,36}\w\b(?:\s|$)|\S*)""";

    public string Text = "";
    public float StartTime;
    public float EndTime;

    public SpeechCaptionTimingData() { }
    public SpeechCaptionTimingData(string text, float startTime, float endTime) => (Text, StartTime, EndTime) = (text, startTime, endTime);

    public float Duration => EndTime - StartTime;

    [GeneratedRegex($"({Line})({Line})?")]
    private static partial Regex CaptionSplitPattern { get; }

    /// <summary>Cuts a spoken text into captions, each as long as its share of the text.</summary>
    /// <param name="fullDuration">Of the sound; 0 paces the text by how fast people read.</param>
    /// <param name="onlyRequiresSimpleSplit">The translator has marked the lines: <c>One line|and the next</c>.</param>
    public static SpeechCaptionTimingData[] GenerateFromFullText(
        string fullText, float fullDuration, float charReadingRate, float minCaptionDuration, float maxCaptionDuration, bool onlyRequiresSimpleSplit)
    {
        var texts = onlyRequiresSimpleSplit ? SplitTranslatedText(fullText) : SplitCaptionText(fullText);
        bool hasDuration = fullDuration > 0f;
        float least = hasDuration ? minCaptionDuration : 0f;
        float secondsPerChar = hasDuration
            ? Math.Clamp(fullDuration - (texts.Count * minCaptionDuration), 0f, fullDuration) / texts.Sum(static t => t.Length)
            : 1f / charReadingRate;

        var timings = new SpeechCaptionTimingData[texts.Count];
        float start = 0f;
        for (int i = 0; i < timings.Length; i++)
        {
            float share = least + (secondsPerChar * texts[i].Length), shown = Math.Clamp(share, minCaptionDuration, maxCaptionDuration);
            timings[i] = new(texts[i], start, start + shown);
            start += MathF.Max(share, shown);
        }
        return timings;
    }

    public static List<string> SplitCaptionText(string fullText)
    {
        var captions = new List<string>();
        foreach (Match match in CaptionSplitPattern.Matches(fullText)) AddCaption(captions, match.Groups[1].Value.Trim(), match.Groups[2].Value.Trim());
        return captions;
    }

    /// <summary>Two marked lines make a caption.</summary>
    public static List<string> SplitTranslatedText(string translatedText)
    {
        var captions = new List<string>();
        foreach (string[] lines in translatedText.Split('|').Chunk(MAX_LINES_PER_CAPTION)) AddCaption(captions, lines);
        return captions;
    }

    private static void AddCaption(List<string> captions, params string[] lines)
    {
        string caption = string.Join('\n', lines).Trim();
        if (caption.Length > 0) captions.Add(caption);
    }
}
