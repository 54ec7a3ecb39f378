namespace Tidewick.Bench;

/// <summary>Frames of a world, in milliseconds of this thread's work.</summary>
internal static class Frames
{
    public static void Run(World world, int count)
    {
        for (int i = 0; i < count; i++) world.Step(1f / 90f);
    }

    /// <summary>The middle one, once all is warm.</summary>
    public static double Median(World world, int warm, int count)
    {
        Run(world, warm);
        double[] times = [.. Enumerable.Range(0, count).Select(_ => One(world)).Order()];
        return times[count / 2];
    }

    public static double Longest(World world, int count)
    {
        double longest = 0;
        for (int i = 0; i < count; i++) longest = Math.Max(longest, One(world));
        return longest;
    }

    private static double One(World world) => ThreadTime.Of(() => world.Step(1f / 90f));
}
