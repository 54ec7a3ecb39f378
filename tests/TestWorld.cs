using System.Diagnostics;
using System.Runtime.CompilerServices;

// Game code reaches its world through World.Current, so there can be one at a time.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Tidewick.Tests;

/// <summary>A fresh world for one test. Logged errors that the test did not expect fail it at the end.</summary>
public sealed class TestWorld : IDisposable
{
    public const float Frame = 1f / 90f;

    /// <summary>Most tests take seconds, also on a busy machine. Who waits in vain would make all others wait, too.</summary>
    private const double MostMinutes = 4;

    private readonly Stopwatch begun = Stopwatch.StartNew();
    private readonly World world;
    private readonly List<string> errors = [];
    private string contentFolder;
    private float picture = Frame;

    public TestWorld()
    {
        Settings.DeleteAll(); // another test's guest may have made himself taller
        world = new World();
        world.Sound.IsUnheard = true;
        SharedRandom.Seed(int.Parse(System.Environment.GetEnvironmentVariable("TEST_SEED") ?? "1"));
        Log.OnMessage += Hear;
    }

    public Clock Clock => world.Clock;
    public SceneList Scenes => world.Scenes;
    public PhysicsWorld Physics => world.Physics;
    public SoundWorld Sound => world.Sound;

    /// <summary>For who renders the sound: mixing it takes a third of a frame.</summary>
    public bool IsHeard { init => world.Sound.IsUnheard = !value; }

    /// <summary>Pictures a second, once the scene is open: from then on each step shows one of them, as a window does on such a display.</summary>
    public float DisplayRate
    {
        set
        {
            world.Clock.FitTo(value);
            picture = 1f / value;
        }
    }

    /// <summary>Warnings so far.</summary>
    public List<string> Warnings { get; } = [];

    /// <summary>Runs frames of one physics step each, unless told how long they are.</summary>
    public void Step(int frames = 1, float? seconds = null)
    {
        Assert.True(begun.Elapsed.TotalMinutes < MostMinutes, "What this test waits for never comes about");
        for (int i = 0; i < frames; i++)
        {
            if (seconds is { } length) world.Step(length);
            else world.StepToPicture(picture);
        }
    }

    /// <summary>Runs whole frames until so much time has passed.</summary>
    public void Run(float seconds) => Step(FramesIn(seconds, picture));

    public static int FramesIn(float seconds, float frame = Frame) => (int)MathF.Ceiling((seconds / frame) - 0.01f);

    /// <summary>Runs frames until something has come about, which must be so within that time.</summary>
    public void RunUntil(Func<bool> isSo, float seconds = 20f)
    {
        for (float time = 0f; time < seconds && !isSo(); time += picture) Step();
        Assert.True(isSo());
    }

    /// <summary>For what a server, a disk or another thread does: they work by the clock on the wall, on a machine that may have much to do.</summary>
    public void WaitFor(Func<bool> isSo)
    {
        for (var spent = Stopwatch.StartNew(); !isSo() && spent.Elapsed.TotalSeconds < 60; Thread.Sleep(1)) Step();
    }

    /// <summary>Whatever is awake in one of the resort's places; also what was made there later.</summary>
    public T[] FindAt<T>(string place) where T : Component
    {
        var middle = world.Scenes.Active.Roots[0].Transform.Find(place).Position;
        return [.. world.Scenes.FindAll<T>().Where(c => Vector3.Distance(c.Transform.Position, middle) < 10f)];
    }

    /// <summary>An object with one component, awake.</summary>
    public T Make<T>(string name = "Thing", Vector3 at = default) where T : Component, new() => new SceneObject(name, null, at).Add<T>();

    /// <summary>Adds a file to this test's own content, which hides the game's.</summary>
    public void WriteContent(string name, string text)
    {
        contentFolder ??= Directory.CreateTempSubdirectory("tidewick-content").FullName;
        string file = Path.Combine(contentFolder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
        Folders.Content = contentFolder;
        Assets.Reset();
    }

    /// <summary>Takes one logged error off the list; fails when none holds this text.</summary>
    public void ExpectError(string part)
    {
        int at = errors.FindIndex(e => e.Contains(part));
        Assert.True(at >= 0, $"No error says '{part}'. Logged: {string.Join('\n', errors)}");
        errors.RemoveAt(at);
    }

    public void Dispose()
    {
        world.Dispose();
        Log.OnMessage -= Hear;
        if (contentFolder is not null)
        {
            Directory.Delete(contentFolder, recursive: true);
            Folders.Content = null;
            Assets.Reset();
        }
        Assert.True(errors.Count == 0, $"Unexpected errors:\n{string.Join('\n', errors)}");
    }

    // Tests must not touch the player's own files, whatever runs first.
    [ModuleInitializer]
    internal static void MoveOut()
    {
        string home = Folders.Persistent = Directory.CreateTempSubdirectory("tidewick-tests").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(home, recursive: true);
    }

    private void Hear(LogLevel level, string message, string stack, object about)
    {
        if (level == LogLevel.Error) errors.Add($"{message}\n{stack}");
        if (level == LogLevel.Warning) Warnings.Add(message);
    }
}
