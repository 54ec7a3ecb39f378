using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Lets a saved game find a door, drawer, dial or wheel as it was left, with all that lies in it.</summary>
public class LeverMemory : PropertyItem
{
    private ISetByHand lever;
    private float savedValue;

    [SaveAndLoad]
    public float Value
    {
        get => lever.NormalizedAxisValue;
        set => savedValue = value;
    }

    protected override void FlexibleAwake() => lever = Get<ISetByHand>();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (SaveStateManager.Instance) SaveStateManager.Instance.OnPreprocessSave += TakeNewLook;
    }

    protected override void OnDisabled()
    {
        if (SaveStateManager.Instance) SaveStateManager.Instance.OnPreprocessSave -= TakeNewLook;
        base.OnDisabled();
    }

    private void TakeNewLook(ProposedSave save) => StateChanged();

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        Start(Restore());
    }

    /// <summary>Its own start comes first, which may shut it.</summary>
    private IEnumerator Restore()
    {
        yield return null;

        lever.Restore(savedValue);
    }
}
