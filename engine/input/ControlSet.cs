using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>The controls of one device. They stand still for a frame; what is reported meanwhile counts from the next one on.</summary>
public abstract class ControlSet
{
    private readonly float[] now, before;
    private readonly List<(int Control, float Value)> reports = [];

    private protected ControlSet(int count) => (now, before) = (new float[count], new float[count]);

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

    internal virtual void BeginFrame()
    {
        now.CopyTo(before, 0);
        int waiting = 0;
        foreach (var report in CollectionsMarshal.AsSpan(reports))
        {
            // However short a tap is, its press shows in one frame and its release in the next.
            if (UndoesThisFrame(report) || IsWaiting(report.Control, waiting)) reports[waiting++] = report;
            else now[report.Control] = report.Value;
        }
        reports.RemoveRange(waiting, reports.Count - waiting);
    }

    internal void Report(int control, float value)
    {
        if ((uint)control < (uint)now.Length) reports.Add((control, value));
    }

    private bool UndoesThisFrame((int Control, float Value) report)
    {
        var control = At(report.Control);
        return control.WentDown ? !Control.IsPressed(report.Value) : control.WentUp && Control.IsPressed(report.Value);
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
    internal ControlSet() : base(Enum.GetValues<T>().Max(Number) + 1) { }

    public Control this[T control] => At(Number(control));

    public void Report(T control, float value) => Report(Number(control), value);
    public void Report(T control, bool isDown) => Report(Number(control), isDown ? 1 : 0);

    internal override int Find(string name) => Enum.TryParse(name, ignoreCase: true, out T control) ? Number(control) : -1;

    private static int Number(T control) => Unsafe.As<T, int>(ref control);
}
