using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Tidewick.Bench;

/// <summary>How long a thread has worked: other programs on a busy machine don't count. Where the system doesn't tell that, it is the clock's time.</summary>
internal static partial class ThreadTime
{
    private static readonly int Clock = OperatingSystem.IsLinux() ? 3 : OperatingSystem.IsMacOS() ? 16 : 0;

    /// <summary>Milliseconds that this thread works at a call.</summary>
    public static double Of(Action call)
    {
        double start = Now;
        call();
        return Now - start;
    }

    private static double Now
    {
        get
        {
            if (Clock == 0) return Stopwatch.GetTimestamp() * 1000d / Stopwatch.Frequency;

            _ = GetTime(Clock, out var time);
            return (time.Seconds * 1000d) + (time.Nanoseconds / 1e6);
        }
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int GetTime(int clock, out Time time);

    [StructLayout(LayoutKind.Sequential)]
    private struct Time
    {
        public long Seconds, Nanoseconds;
    }
}
