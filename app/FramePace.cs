using System.Diagnostics;
using static SDL.SDL3;

namespace Tidewick.App;

/// <summary>Keeps the display's rhythm, and says how long each frame lasted.</summary>
internal sealed class FramePace(float displayRate)
{
    private readonly double period = 1 / displayRate;

    /// <summary>Before the first frame it is as if there had been one: nothing is there to wait for.</summary>
    private long last = Stopwatch.GetTimestamp() - (long)(Stopwatch.Frequency / displayRate);

    /// <summary>Waits for the next frame's turn, where the display hasn't done so already. Returns the seconds since the last one.</summary>
    public float Next()
    {
        double early = period - Stopwatch.GetElapsedTime(last).TotalSeconds;

        // A display that sets the pace is early or late by a little each time: that is no reason to wait.
        if (early > period * 0.2) SDL_DelayPrecise((ulong)(early * 1e9));

        long now = Stopwatch.GetTimestamp();
        double seconds = Stopwatch.GetElapsedTime(last, now).TotalSeconds;
        last = now;
        return (float)seconds;
    }

    /// <summary>Forgets the time since the last frame, as after a pause.</summary>
    public void Restart() => last = Stopwatch.GetTimestamp();
}
