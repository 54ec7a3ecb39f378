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

    /// <summary>As a guest left it on another day. Its machine knows already, and nobody else hears of it.</summary>
    public void BeDone()
    {
        Active = true;
        Start(ShowDoneSoon());
    }

    /// <summary>Levers that have just come to be start at their own place first.</summary>
    private IEnumerator ShowDoneSoon()
    {
        yield return null;
        ShowDone();
    }

    /// <summary>All its parts are as they have to be.</summary>
    protected abstract void ShowDone();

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
