using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>The controls of one device. They stand still for a frame; what is reported meanwhile counts from the next one on.</summary>
public abstract class ControlSet
{
    /// <summary>Seconds that the player's press shows at least, or a pause between two: about as long as a usual frame, also where
    /// frames are shorter. Else a tap would be over before a finger has bent.</summary>
    private protected const double ShortestTap = 0.9 * Time.UsualStep;

    private readonly double shortest;
    private readonly float[] now, before;
    private readonly double[] mayTurnFrom;
    private readonly List<(int Control, float Value)> reports = [];
    private double clock;

    private protected ControlSet(int count, double shortest) =>
        (this.shortest, now, before, mayTurnFrom) = (shortest, new float[count], new float[count], new double[count]);

    /// <summary>Some control moved, went down or came up in this frame.</summary>
    public bool HasChanged => !now.AsSpan().SequenceEqual(before);

    /// <summary>Lets go of everything, as when the device is unplugged or the player turns to another window.</summary>
    public void ReleaseAll()
    {
        for (int i = 0; i < now.Length; i++) Report(i, 0);
    }

    /// <summary>The number of a control by its name; -1 when there is none.</summary>
    internal abstract int Find(string name);

    internal Control At(int control) => (uint)control < (uint)now.Length ? new(now[control], before[control]) : default;

    internal virtual void BeginFrame(float seconds)
    {
        clock += seconds;
        now.CopyTo(before, 0);
        int waiting = 0;
        foreach (var report in CollectionsMarshal.AsSpan(reports))
        {
            // However short a tap is, its press shows in one frame and its release in a later one.
            bool turns = At(report.Control).IsDown != Control.IsPressed(report.Value);
            if ((turns && clock <= mayTurnFrom[report.Control]) || IsWaiting(report.Control, waiting))
            {
                reports[waiting++] = report;
                continue;
            }
            if (turns) mayTurnFrom[report.Control] = clock + shortest;
            now[report.Control] = report.Value;
        }
        reports.RemoveRange(waiting, reports.Count - waiting);
    }

    internal void Report(int control, float value)
    {
        if ((uint)control < (uint)now.Length) reports.Add((control, value));
    }

    private bool IsWaiting(int control, int waiting)
    {
        for (int i = 0; i < waiting; i++)
            if (reports[i].Control == control) return true;
        return false;
    }
}

/// <summary>Controls named by an enumeration.</summary>
public class ControlSet<T> : ControlSet where T : struct, Enum
{
    internal ControlSet(double shortest = ShortestTap) : base(Enum.GetValues<T>().Max(Number) + 1, shortest) { }

    public Control this[T control] => At(Number(control));

    public void Report(T control, float value) => Report(Number(control), value);
    public void Report(T control, bool isDown) => Report(Number(control), isDown ? 1 : 0);

    internal override int Find(string name) => Enum.TryParse(name, ignoreCase: true, out T control) ? Number(control) : -1;

    private static int Number(T control) => Unsafe.As<T, int>(ref control);
}
