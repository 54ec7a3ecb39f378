using System.Diagnostics;
using System.Runtime;

namespace Tidewick.App;

/// <summary>The way from the command to the first picture. What is made on it is there to stay, so nobody looks for garbage.</summary>
internal sealed class FirstPicture
{
    private const long MostBytes = 200 << 20;

    private Task? question;
    private DateTime start;
    private bool isThere;

    public FirstPicture()
    {
        DrawingMemory.GetReady();
        if (GC.TryStartNoGCRegion(MostBytes) && OperatingSystem.IsLinux()) LargePages.AskFor(MostBytes);
    }

    /// <summary>Call it before the first one is drawn: to find out when the program began takes as long as some of the drawing.</summary>
    public void Expect() => question = Task.Run(AskForStart);

    /// <summary>Call it after each picture; only the first one counts.</summary>
    public void Show()
    {
        if (isThere) return;

        isThere = true;
        question?.GetAwaiter().GetResult();
        Log.Info(FormattableString.Invariant($"First picture after {(DateTime.UtcNow - start).TotalSeconds:F3} s"));
        DrawingMemory.Settle();
        if (GCSettings.LatencyMode == GCLatencyMode.NoGCRegion) GC.EndNoGCRegion();
        LastStart.Keep();
        Assets.ForgetTexts();
        // Now, while the player only looks: later it would be noticed.
        GC.Collect();
        SpareTime.Begin();
    }

    private void AskForStart()
    {
        using var program = Process.GetCurrentProcess();
        start = program.StartTime.ToUniversalTime();
        if (!OperatingSystem.IsLinux()) return;

        // A script that has turned into this program leaves it its own start, and may have built it first: the runtime's threads are younger.
        var first = DateTime.MaxValue;
        foreach (ProcessThread thread in program.Threads)
            if (thread.Id != program.Id && thread.StartTime < first) first = thread.StartTime;
        start = first.ToUniversalTime();
    }
}
