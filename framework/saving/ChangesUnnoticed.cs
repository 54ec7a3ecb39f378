namespace QuillfenVR.Saving;

/// <summary>A behaviour that nobody tells when its state changes: it counts as changed at each save, also while its place sleeps.</summary>
public abstract class ChangesUnnoticed : PropertyItem
{
    protected override void OnStarted()
    {
        base.OnStarted();
        SaveStateManager.Instance?.OnPreprocessSave += TakeNewLook;
    }

    protected override void OnDestroyed()
    {
        SaveStateManager.Instance?.OnPreprocessSave -= TakeNewLook;
        base.OnDestroyed();
    }

    protected virtual void TakeNewLook(ProposedSave save) => StateChanged();
}
