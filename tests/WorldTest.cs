// Game code reaches its world through World.Current, so there can be one at a time.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Tidewick.Tests;

/// <summary>Gives each test a world of its own and keeps what is logged meanwhile.</summary>
public abstract class WorldTest : IDisposable
{
    /// <summary>Of a frame and of a physics step: a sum of such times is exact.</summary>
    private const float FrameSeconds = 1f / 64f;

    protected WorldTest()
    {
        World = new World();
        World.Clock.StepLength = FrameSeconds;
        Log.OnMessage += Keep;
    }

    protected World World { get; }

    /// <summary>Messages of all levels, oldest first.</summary>
    protected List<string> Logged { get; } = [];

    public virtual void Dispose()
    {
        Log.OnMessage -= Keep;
        World.Dispose();
        GC.SuppressFinalize(this);
    }

    protected void Step(int frames = 1, float seconds = FrameSeconds)
    {
        for (int i = 0; i < frames; i++) World.Step(seconds);
    }

    private void Keep(LogLevel level, string message, string stack, object about) => Logged.Add(message);
}
