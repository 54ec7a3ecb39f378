/*
 * Turns the blow events of a BlowableItem into sound and bubbles. The begin of a blow is reported
 * as use and starts the bubbles if the body is almost wholly under water; its updates go to the
 * subclass, which decides what sounds; its end silences the instrument and stops the bubbles.
 */
using QuillfenVR;

/// <summary>Sounds while a mouth blows into it, and bubbles under water.</summary>
public abstract class BlownInstrument : PropertyItem
{
    private const float Submerged = 0.9f;

    [Authored] private BlowableItem blowableItem;
    [Authored] private BuoyancyBodyController buoyancyBodyController;

    protected LiveMusic Music { get; private set; }
    protected abstract ParticleSystem Bubbles { get; }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Music = Get<LiveMusic>();
        blowableItem.OnBlowBegin += BlowBegin;
        blowableItem.OnBlowUpdate += BlowUpdate;
        blowableItem.OnBlowEnd += BlowEnd;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        blowableItem.OnBlowBegin -= BlowBegin;
        blowableItem.OnBlowUpdate -= BlowUpdate;
        blowableItem.OnBlowEnd -= BlowEnd;
        // Unsubscribed by now, so a blow still under way has to be ended by hand. This also runs
        // when nobody blows, so FallSilent has to cope with silence.
        BlowEnd(blowableItem, null);
    }

    private void BlowBegin(BlowableItem item, Transform mouth)
    {
        WorldItem.Report(WorldEvents.USED);
        if (buoyancyBodyController.PercentageUnderwater > Submerged) Bubbles.Play();
    }

    protected abstract void BlowUpdate(BlowableItem item, Transform mouth);

    /// <param name="mouth">None when the instrument itself goes away.</param>
    protected virtual void BlowEnd(BlowableItem item, Transform mouth)
    {
        FallSilent();
        Bubbles.Stop();
    }

    protected abstract void FallSilent();
}
