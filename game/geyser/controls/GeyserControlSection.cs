using System.Collections;

/// <summary>One control of a machine that opens panel by panel: it decides for itself when it counts as done.</summary>
public abstract class GeyserControlSection : Component
{
    /// <summary>Set by the machine, which hears it again with each of the two events.</summary>
    protected int controlSectionIndex;

    public event Action<int> OnSectionActivated = delegate { };
    public event Action<int> OnSectionDeactivated = delegate { };

    public bool Active { get; private set; }

    public void SetControlSectionIndex(int index) => controlSectionIndex = index;

    /// <summary>How far each of its parts is: 1 is where it has to be.</summary>
    protected abstract float[] Parts { get; }

    /// <summary>Of several controls, one after the other. What is done is done altogether.</summary>
    internal static float[] PartsOf(IEnumerable<GeyserControlSection> controls) =>
        [.. controls.SelectMany(static c => c.Active ? c.Parts.Select(static _ => 1f) : c.Parts)];

    /// <summary>Controls are as a guest left them on another day. Their machine knows already, and nobody else hears of it.</summary>
    /// <param name="parts">Null when all are done.</param>
    internal static void Restore(IEnumerable<GeyserControlSection> controls, float[] parts)
    {
        int next = 0;
        foreach (var control in controls)
        {
            float[] own = [.. control.Parts.Select(_ => parts?[next++] ?? 1f)];
            control.Active = Array.TrueForAll(own, static p => p == 1f);
            control.Start(control.ShowSoon(own));
        }
    }

    /// <summary>Levers that have just come to be start at their own place first.</summary>
    private IEnumerator ShowSoon(float[] parts)
    {
        yield return null;
        for (int i = 0; i < parts.Length; i++)
            if (parts[i] > 0f) Show(i, parts[i]);
    }

    protected abstract void Show(int part, float progress);

    protected void Activate()
    {
        Active = true;
        OnSectionActivated(controlSectionIndex);
    }

    protected void Deactivate()
    {
        Active = false;
        OnSectionDeactivated(controlSectionIndex);
    }

    /// <summary>What follows from all parts of a control being right, or no longer. False when nothing changes.</summary>
    protected bool Become(bool done)
    {
        if (done == Active) return false;

        if (done) Activate();
        else Deactivate();
        return true;
    }
}
