namespace Tidewick.Bench;

/// <summary>What is counted in every scene, not timed. No pace of the machine changes it, so each scene has a program of its own, and all run side by side.</summary>
public abstract class CountInScenes : Limit
{
    /// <summary>Given to this very program, with a class and a scene, makes it count there.</summary>
    public const string Part = "--count";

    /// <summary>Each takes a core and up to a gigabyte.</summary>
    private static readonly SemaphoreSlim Room = new(Math.Clamp((int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 30), 1, Environment.ProcessorCount));

    private Task<(string Name, double Value)[]>[] counts = [];

    public abstract IEnumerable<(string Name, double Value)> MeasureIn(string scene);

    /// <summary>Call it for all kinds before the first one is asked: while one scene takes long, others are counted.</summary>
    public void Begin() => counts = [.. GuestPlaces.Scenes.Select(Count)];

    public sealed override IEnumerable<(string Name, double Value)> Measure() => counts.SelectMany(static c => c.GetAwaiter().GetResult());

    /// <summary>What the program of one scene does.</summary>
    public static int Tell(string kind, string scene) =>
        OwnProgram.Tell(((CountInScenes)Activator.CreateInstance(Type.GetType($"{typeof(CountInScenes).Namespace}.{kind}")!)!).MeasureIn(scene));

    private async Task<(string Name, double Value)[]> Count(string scene)
    {
        await Room.WaitAsync().ConfigureAwait(false);
        try
        {
            return await OwnProgram.Ask(Part, GetType().Name, scene).ConfigureAwait(false);
        }
        finally
        {
            Room.Release();
        }
    }
}
