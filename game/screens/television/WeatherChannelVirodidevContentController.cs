using System.Collections;

/// <summary>The weather in two days, in three days, in four. The announcer puts each number together from recorded words.</summary>
public class WeatherChannelVirodidevContentController : ShowVirodidevContentController
{
    private const int FirstDay = 2, HelpFromDay = 11, HelpOneIn = 999, HighestNumber = 999999;

    [Authored] private SoundClip intro, theWeather, daysFromNow, report, help, and, hundred, thousand;

    /// <summary>One to nineteen.</summary>
    [Authored] private SoundClip[] ones = [];

    /// <summary>Twenty, thirty, up to ninety.</summary>
    [Authored] private SoundClip[] tens = [];

    public int CurrentDay { get; private set; } = FirstDay;

    /// <summary>The word that is heard belongs to <see cref="CurrentDay"/>.</summary>
    public bool IsCurrentlyCaptioningNumber { get; private set; }

    protected override IEnumerator PlayShow()
    {
        (CurrentDay, IsCurrentlyCaptioningNumber) = (FirstDay, false);
        yield return Play(intro);
        yield return Play(report);

        for (; ; CurrentDay++)
        {
            yield return Play(theWeather);

            IsCurrentlyCaptioningNumber = true;
            foreach (var word in WordsOf(CurrentDay, sayAnd: true)) yield return Play(word);
            IsCurrentlyCaptioningNumber = false;

            yield return Play(daysFromNow);
            yield return Play(CurrentDay >= HelpFromDay && SharedRandom.Range(0, HelpOneIn) == 0 ? help : report);
        }
    }

    /// <param name="number">None beyond 999,999 is read.</param>
    /// <param name="sayAnd">Two hundred and forty, rather than two hundred forty.</param>
    public IEnumerable<SoundClip> WordsOf(int number, bool sayAnd) => number switch
    {
        <= 0 or > HighestNumber => [],
        < 20 => [ones[number - 1]],
        < 100 => [tens[(number / 10) - 2], .. WordsOf(number % 10, sayAnd)],
        < 1000 => [.. WordsOf(number / 100, sayAnd: true), hundred, .. Rest(number % 100, saysAnd: sayAnd || number % 100 < 20)],
        _ => [.. WordsOf(number / 1000, sayAnd: false), thousand, .. Rest(number % 1000, saysAnd: number % 1000 < 100)],
    };

    private IEnumerable<SoundClip> Rest(int number, bool saysAnd) =>
        number == 0 ? [] : saysAnd ? [and, .. WordsOf(number, sayAnd: true)] : WordsOf(number, sayAnd: true);
}
