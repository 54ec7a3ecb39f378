/*
 * Takes the time between now and a start moment, and leaves out a pause by moving that start
 * forward when it ends.
 */
namespace QuillfenVR.Utils;

/// <summary>Counts real seconds from its creation on, without its pauses.</summary>
public sealed class TimeKeeper
{
    private float timeStarted = Now, timePaused;

    public bool IsPaused { get; private set; }

    /// <summary>Seconds so far.</summary>
    public float Time => Now - timeStarted - CalcTimePaused();

    private static float Now => Tidewick.Engine.Time.RealNow;

    public void Reset() => timeStarted = Now;

    public void Pause()
    {
        if (IsPaused) return;

        (IsPaused, timePaused) = (true, Now);
    }

    public void Unpause()
    {
        // Must come before IsPaused is cleared, or the pause would count as 0. Started at 10 and
        // paused from 14 to 20, the start becomes 16 and the time stays 4.
        timeStarted += CalcTimePaused();
        IsPaused = false;
    }

    private float CalcTimePaused() => IsPaused ? Now - timePaused : 0f;
}
