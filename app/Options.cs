/*
 * Turns the words of the command line into one Options object, or into null when the player only
 * asked for something to read. Read goes through the words once and hands each option to Set,
 * together with a function that fetches the next word if the option needs one. Whatever can't be
 * understood ends in an OptionException, whose message Program prints before it returns 1.
 */
using System.Globalization;

namespace Tidewick.App;

/// <summary>What the command line asks for.</summary>
internal sealed class Options
{
    private const string Help = """
        Tidewick: a resort where you may touch everything.

            ./play [--scene NAME] [--script FILE] [--frames N] [--size WxH] [--picture FILE.png] [--data FOLDER] [--hands FILE.json] [--live]

          --scene    starts in this group of scenes, such as Beach
          --script   plays input from a file
          --frames   ends after so many frames, each of 1/90 s; needs no display and no sound card
          --size     of the picture, 1280x720 unless told
          --picture  stores the last frame
          --hands    plays recorded bare hands, again and again
          --live     reads what to do line by line, and needs no display either
          --data     keeps saved games and settings in this folder; with --frames, only then

            ./play --verbs    lists what brains can do, ask and wait for

        The exit code is 0 if the run reached its end and logged no error.


        """;

    public string? Scene { get; private set; }
    public string? Script { get; private set; }
    /// <summary>
    /// Null unless asked for. A number makes the run unattended, and Program then steps that many
    /// frames instead of opening the window loop.
    /// </summary>
    public int? Frames { get; private set; }
    public (int Width, int Height) Size { get; private set; } = (1280, 720);
    public string? Picture { get; private set; }
    public string? Data { get; private set; }
    public string? Hands { get; private set; }
    public bool IsLive { get; private set; }

    /// <summary>The options; null when the player only wanted to read about them.</summary>
    /// <exception cref="OptionException">A word makes no sense.</exception>
    public static Options? Read(string[] words)
    {
        var options = new Options();
        for (int i = 0; i < words.Length; i++)
        {
            string option = words[i];
            // Answers at once: options before it are dropped and words after it are not looked at.
            if (option is "--help" or "-h")
            {
                Console.Write(Help + LiveGame.Help + InputScript.Help);
                return null;
            }
            if (option is "--verbs")
            {
                Console.Write(QuillfenVR.Brain.VerbList.Write());
                return null;
            }
            // Set gets the function and not a value, so that --live doesn't swallow the word after
            // it.
            options.Set(option, Value);

            // Moves the loop's own index on: with "--frames 90 --live", i goes from 0 to 1 here,
            // and the loop goes on at 2.
            string Value() => ++i < words.Length ? words[i] : throw new OptionException($"{option} needs a value");
        }
        return options;
    }

    /// <summary>
    /// An option given twice keeps its last value.
    /// </summary>
    private void Set(string option, Func<string> value)
    {
        switch (option)
        {
            case "--scene":
                Scene = value();
                break;
            case "--script":
                Script = value();
                break;
            case "--frames":
                Frames = Number(value());
                break;
            case "--size":
                // Takes exactly two parts around a small x: "1280" and "1x2x3" both end in the
                // exception.
                Size = value().Split('x') is [var width, var height]
                    ? (Number(width), Number(height))
                    : throw new OptionException("--size is written 1280x720");
                break;
            case "--picture":
                Picture = value();
                break;
            case "--hands":
                Hands = value();
                break;
            case "--data":
                Data = value();
                break;
            case "--live":
                IsLive = true;
                break;
            default:
                throw new OptionException($"There is no option '{option}'; --help lists them");
        }
    }

    /// <summary>
    /// NumberStyles.None allows digits alone, so "-5", "+5", " 5" and "1,000" are refused, as are 0
    /// and what is too large for an int.
    /// </summary>
    private static int Number(string text) => int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out int number) && number > 0
        ? number : throw new OptionException($"'{text}' is not a number above 0");
}

/// <summary>The command line asks for something that can't be done. The message is for the player.</summary>
internal sealed class OptionException(string message) : Exception(message);
