namespace QuillfenVR.Saving;

/// <summary>Knows how long the player has played this saved game, all days together. A game that was never loaded or begun in a slot isn't counted.</summary>
public class PlayTimeTrackingManager : SingletonPropertyItem<PlayTimeTrackingManager>
{
    private bool hasSomeSaveBeenLoaded;
    private float timeOfLastSave;
    [SaveAndLoad] private float totalTimePlayed;

    /// <summary>Real seconds until the last save.</summary>
    public float TotalTimePlayed => totalTimePlayed;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SaveStateManager.Instance.OnWillLoadSaveState += SaveIsBeingLoaded;
        SaveStateManager.Instance.OnPreprocessSave += GameIsAboutToSave;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        SaveStateManager.Instance?.OnWillLoadSaveState -= SaveIsBeingLoaded;
        SaveStateManager.Instance?.OnPreprocessSave -= GameIsAboutToSave;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        StartCountingFromCurrentTime();
    }

    public void StartCountingFromCurrentTime() => timeOfLastSave = Time.RealNow;

    private void SaveIsBeingLoaded(SaveState state)
    {
        hasSomeSaveBeenLoaded = true;
        totalTimePlayed = 0f;
        StateChanged();
        StartCountingFromCurrentTime();
    }

    /// <summary>Counts even if this save is forbidden: the next one will hold it.</summary>
    private void GameIsAboutToSave(ProposedSave save)
    {
        if (!hasSomeSaveBeenLoaded) return;

        totalTimePlayed += Time.RealNow - timeOfLastSave;
        StartCountingFromCurrentTime();
        StateChanged();
    }
}
