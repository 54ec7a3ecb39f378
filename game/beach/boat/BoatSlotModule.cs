using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A step of the boat's repair in which the right thing has to go into a slot. Before and after it, the slot keeps what it holds.</summary>
public abstract class BoatSlotModule : BrainControlledModule
{
    [Authored] protected AttachPoint attachPoint;

    private bool isOpen;

    protected override void OnCreated()
    {
        base.OnCreated();
        attachPoint.OnAttached += AttachPoint_OnAttached;
    }

    protected override void OnStarted() => attachPoint.Enabled = isOpen;

    protected override void OnDestroyed()
    {
        attachPoint.OnAttached -= AttachPoint_OnAttached;
        base.OnDestroyed();
    }

    protected void SetOpen(bool open) => attachPoint.Enabled = isOpen = open;

    private void AttachPoint_OnAttached(AttachPoint slot, Attachment attachment)
    {
        if (isOpen) ThingPutIn(attachment);
        else attachPoint.Enabled = false; // a saved game opens it, to put back what it held
    }

    protected abstract void ThingPutIn(Attachment attachment);
}
