/*
 * Watches one AttachPoint and reports when the pin with the right data is put on it. Init sets
 * that data and can make the place supply its own pin, which LabelPin marks with the data and a
 * label, again when a refill starts. IsCorrectPinAttached follows attaching and detaching;
 * HikingMapController reads it for its places when OnCorrectPinAttached is raised.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A place on a map, and the pin that belongs there.</summary>
public class HikingMapPinAttachPoint : Component
{
    [Authored] private AttachPoint attachPoint;
    [Authored] private WorldItemData correctPinItemData;
    [Authored] private SoundClip correctPinClip;

    public event Action<HikingMapPinAttachPoint> OnCorrectPinAttached = delegate { };

    /// <summary>Goes onto each pin that this place hands out.</summary>
    public SceneObject PinLabel { get; private set; }
    public bool IsCorrectPinAttached { get; private set; }

    /// <param name="pinData">What belongs here.</param>
    /// <param name="optionalPin">What hangs here from the start, and grows back.</param>
    /// <param name="pinLabel">Its name.</param>
    public void Init(WorldItemData pinData, SceneObject optionalPin, SceneObject pinLabel)
    {
        correctPinItemData = pinData;
        // Without a pin of its own the place only learns what is right, and waits for one to be
        // brought.
        if (optionalPin == null) return;

        attachPoint.ChildPrefabs.Add(optionalPin);
        attachPoint.MinChildCount = 1;
        attachPoint.ForceRefill(immediate: true, playAudio: true);
        // Set after the refill, so that an OnRefillStarted raised by it finds no label yet and the
        // first pin isn't labelled twice.
        PinLabel = pinLabel;
        LabelPin();
    }

    protected override void OnEnabled()
    {
        attachPoint.OnAttached += AttachPoint_OnAttached;
        attachPoint.OnDetached += AttachPoint_OnDetached;
        attachPoint.OnRefillStarted += AttachPoint_OnRefillStarted;
    }

    protected override void OnDisabled()
    {
        attachPoint.OnAttached -= AttachPoint_OnAttached;
        attachPoint.OnDetached -= AttachPoint_OnDetached;
        attachPoint.OnRefillStarted -= AttachPoint_OnRefillStarted;
    }

    private void AttachPoint_OnRefillStarted(AttachPoint point, Attachment attachment) => LabelPin();

    private void LabelPin()
    {
        // Only the first attachment is labelled; with no label or nothing attached there is
        // nothing to do.
        if (PinLabel == null || attachPoint.Attachments is not [var first, ..]) return;

        first.ChildItem.Add<LabelledPin>().PutOn(PinLabel);
        // The pin takes on this place's data, so it passes the comparison in
        // AttachPoint_OnAttached when it is hung here again.
        first.ChildItem.WorldItem.ManualSetData(correctPinItemData);
    }

    private void AttachPoint_OnAttached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.WorldItem.Data != correctPinItemData) return;

        // Must be set before the event, since the map's handler reads this flag.
        IsCorrectPinAttached = true;
        // A pin put back by loading counts as right, but sets off neither event nor sound.
        if (point.AttachItem.IsBeingRestored) return;

        OnCorrectPinAttached(this);
        if (correctPinClip != null) this.PlayHere(correctPinClip);
    }

    private void AttachPoint_OnDetached(AttachPoint point, Attachment attachment) => IsCorrectPinAttached = false;
}
