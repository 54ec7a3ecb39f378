using QuillfenVR;
using QuillfenVR.HandTracking;

namespace Tidewick.App;

/// <summary>The desktop program: chooses the parts, wires them and runs the game, in a window or unattended.</summary>
internal static class Program
{
    private const float UnattendedFrame = 1f / 90f;
    private const int DrawnFrames = 15, FramesUntilPicture = 6;

    private static int Main(string[] words)
    {
        using var errors = new ErrorList();
        AppDomain.CurrentDomain.UnhandledException += static (_, end) => EngineCrashReporter.Report((Exception)end.ExceptionObject); // of other threads
        try
        {
            if (Options.Read(words) is { } options) Run(options);
        }
        catch (Exception fault) when (fault is OptionException or NoGraphicsException)
        {
            Console.Error.WriteLine(fault.Message);
            return 1;
        }
        catch (Exception fault)
        {
            Log.Exception(fault);
            EngineCrashReporter.Report(fault);
        }
        errors.Print();
        return errors.IsEmpty ? 0 : 1;
    }

    private static void Run(Options options)
    {
        if (!options.IsLive) LastStart.Repeat();
        var first = new FirstPicture();
        bool isUnattended = options.Frames is not null || options.IsLive;
        // Unattended runs begin afresh, unless they name a folder.
        bool keepsProgress = !isUnattended || options.Data is not null;
        using var passing = keepsProgress ? null : new PassingFolder();
        if (options.Data is { } folder) KeepIn(folder);
        using var claim = keepsProgress ? Claim() : null;
        if (isUnattended) SharedRandom.Seed(1); // the same run again gives the same picture

        Resort.Prepare(options.Scene, isWatched: !isUnattended);
        using var device = GraphicsDevice.Open(options.Size.Width, options.Size.Height, "Tidewick", isHidden: isUnattended);
        if (options.IsLive)
        {
            using var live = new LiveGame(device, options.Scene);
            live.Run();
            return;
        }
        using var world = World.Current;
        using var drawing = new WorldDrawing(world, device);

        if (keepsProgress) ContinueSavedGame.Slot = 0;
        Resort.Open(options.Scene);
        first.Expect();
        if (options.Script is { } script) PlayScript(script, world);
        if (options.Hands is { } hands && HandTrackingDebuggerUtility.LoadHandTrackingFrames(hands) is { } recorded)
            HandTracking.Instance.OverridePlatform(new RecordedHandTrackingPlatform(recorded, loops: true));

        if (options.Frames is { } frames) RunFrames(world, drawing, first, frames, endsInPicture: options.Picture is not null);
        else new WindowLoop(world, device, first).Run();

        if (options.Picture is { } picture) device.SavePng(picture);
        world.Quit(); // saves the game, while photos and paintings can still be fetched from the graphics card
    }

    private static void KeepIn(string folder)
    {
        try
        {
            Folders.Persistent = folder;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            throw new OptionException($"The game can't be kept in '{folder}': {fault.Message}");
        }
    }

    /// <summary>Who starts the game twice would lose what was played in one window to the other, which saves last.</summary>
    private static IDisposable? Claim() => Folders.TryClaim(out var claim)
        ? claim
        : throw new OptionException("The game is running already. To play another one beside it, give that a folder of its own with --data.");

    private static void PlayScript(string file, World world)
    {
        try
        {
            _ = new InputScript(File.ReadAllText(file), world);
        }
        catch (SheetException fault)
        {
            throw new OptionException($"{file}:{fault.Line}: {fault.Message}");
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            throw new OptionException(fault.Message);
        }
    }

    private static void RunFrames(World world, WorldDrawing drawing, FirstPicture first, int frames, bool endsInPicture)
    {
        for (int i = 0; i < frames; i++)
        {
            // Without a graphics card, drawing takes most of the time: a sample shows the faults, and the end must be whole.
            drawing.IsSkipped = drawing.Device!.IsSoftware && i % DrawnFrames != 0 && frames - i > FramesUntilPicture;
            // The frame that is kept may take its time.
            if (endsInPicture && i + 1 == frames) drawing.Quality = Quality.Full;
            world.Step(UnattendedFrame);
            drawing.Device.Present();
            first.Show();
            if (world.IsQuitting && i + 1 < frames)
            {
                Log.Error($"The game ended itself in frame {i + 1} of {frames}");
                return;
            }
        }
    }
}
