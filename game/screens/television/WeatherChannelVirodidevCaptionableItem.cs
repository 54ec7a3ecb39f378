/*
 * Shows the whole number as the caption of each clip while the controller reads out a day, written
 * as the current culture counts, and leaves all other clips to the caption library.
 */
using System.Globalization;
using QuillfenVR.Audio;

/// <summary>Subtitles of the weather channel: with each word of a number one reads the whole of it.</summary>
public class WeatherChannelVirodidevCaptionableItem : VirodidevCaptionableItem
{
    [Authored] private WeatherChannelVirodidevContentController weatherChannelController;

    protected override List<SpeechCaptionTimingData> FindWords(CaptionLibraryData library, SoundClip clip) =>
        weatherChannelController is { IsCurrentlyCaptioningNumber: true } channel
            ? [new(Write(channel.CurrentDay), 0f, clip.Length)]
            : base.FindWords(library, clip);

    /// <summary>Some languages count in units of ten thousand.</summary>
    public static string Write(int day)
    {
        var manager = CaptionManager.Instance;
        return (manager.EnableBotStyledCaptions ? "" : manager.CurrentCultureCode) switch
        {
            "ja-JP" => InUnits(day, "万千百"),
            "ko-KR" => InUnits(day, "만천백"),
            _ => day.ToString("N0", CultureInfo.InvariantCulture),
        };
    }

    /// <summary>
    /// Needs the units in falling order from ten thousand, each worth a tenth of the one before.
    /// With 万千百, 12345 gives 1万2千3百45 and 10000 just 1万, since a rest of zero adds nothing.
    /// </summary>
    private static string InUnits(int number, string units)
    {
        string text = "";
        int worth = 10000;
        foreach (char unit in units)
        {
            if (number >= worth) text += $"{number / worth}{unit}";
            number %= worth;
            worth /= 10;
        }
        return number > 0 ? text + number : text;
    }
}
