namespace QuillfenVR.Audio;

/// <summary>What players read while a sound of this name speaks.</summary>
/// <remarks>
/// <code>
/// pip_finehat: { ja: "帽子だ！|いい趣味だね。"  ko: "…"  zh: "…" }
/// </code>
/// A <c>|</c> starts a new line; two lines make a caption. English is what the voice says, unless <c>en:</c> says otherwise.
/// </remarks>
[Content(Home = "Captions", Ending = "caption")]
public class SpokenLine : Asset
{
    private const int WidthOfOne = 28, BonusOfPause = 10;

    private readonly Dictionary<string, string> texts = [];
    private float seconds;

    /// <summary>The captions in a language, given by its culture code; null when it isn't translated.</summary>
    public SpeechCaptionTimingData[] CaptionsIn(string cultureCode, string words, float charReadingRate, float minDuration, float maxDuration)
    {
        string english = texts.GetValueOrDefault("en") ?? InLines(words);
        string language = cultureCode.Split('-')[0];
        if ((language == "en" ? english : texts.GetValueOrDefault(language)) is not { } text) return null;

        // All languages stay as long as it takes to read the English, and the voice to say it.
        float shown = seconds > 0f ? seconds : 1.2f + (english.Length / charReadingRate);
        return SpeechCaptionTimingData.GenerateFromFullText(text, shown, charReadingRate, minDuration, maxDuration, onlyRequiresSimpleSplit: true);
    }

    protected override void Read(ValueReader values, Sheet sheet)
    {
        foreach (var (name, value) in sheet.Entries)
        {
            if (name == "seconds") seconds = value.Number;
            else if (name.Length == 2) texts[name] = value.Text;
            else values.Fault(value.Line, name, "is neither 'seconds' nor a language, such as 'ja'");
        }
    }

    /// <summary>Breaks a text into lines of about the same length, rather where one pauses.</summary>
    private static string InLines(string words)
    {
        string text = "";
        for (int lines = words.Length <= WidthOfOne ? 1 : 1 + (words.Length / SpeechCaptionTimingData.MAX_CHARS_PER_LINE); lines > 1; lines--)
        {
            int ideal = words.Length / lines;
            int cut = Enumerable.Range(0, words.Length).Where(i => words[i] == ' ').DefaultIfEmpty(-1)
                .MinBy(i => Math.Abs(i - ideal) - (i > 0 && ".?!,;".Contains(words[i - 1]) ? BonusOfPause : 0));
            if (cut < 0) break;

            text += words[..cut] + '|';
            words = words[(cut + 1)..];
        }
        return text + words;
    }
}
