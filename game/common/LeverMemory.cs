using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Lets a saved game find a door, drawer, dial or wheel as it was left, with all that lies in it.</summary>
/// <remarks>On a part that only drives a machine, it keeps how far the machine above it has come.</remarks>
[DontAddIfMissing]
public class LeverMemory : ChangesUnnoticed
{
    private ISetByHand lever;
    private CarriedLevers carrier;
    private float savedValue;
    private float[] savedParts;
    private bool isWaiting; // to be put back

    [SaveAndLoad]
    public float Value
    {
        get => isWaiting ? savedValue : lever.RestingValue;
        set => savedValue = value;
    }

    [SaveAndLoad]
    public float[] Parts
    {
        get => isWaiting ? savedParts : lever.Parts;
        set => savedParts = value;
    }

    /// <summary>What it sits on goes about, and keeps its value.</summary>
    public bool IsCarried => carrier is not null;

    protected override void FlexibleAwake()
    {
        lever = GetAbove<ISetByHand>();
        carrier = CarriedLevers.Of(this);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if (GrabbableItem) GrabbableItem.OnReleased += LetGo; // a rope is pulled by its grips
    }

    protected override void OnDestroyed()
    {
        if (GrabbableItem) GrabbableItem.OnReleased -= LetGo;
        base.OnDestroyed();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (isWaiting) Start(Restore());
    }

    private void LetGo(GrabbableItem item, InteractionHandController hand) => TakeNewLook(null);

    protected override void TakeNewLook(ProposedSave save)
    {
        base.TakeNewLook(save);
        if (carrier) carrier.StateChanged();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        PutBack(savedValue);
    }

    internal void PutBack(float value)
    {
        (savedValue, isWaiting) = (value, true);
        if (IsActive) Start(Restore());
    }

    /// <summary>Its own start comes first, which may shut it. If its place falls asleep at once, that is for when the guest comes.</summary>
    private IEnumerator Restore()
    {
        yield return null;

        isWaiting = false;
        lever.Restore(savedValue, savedParts);
    }
}
