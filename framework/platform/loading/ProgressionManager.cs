namespace QuillfenVR;

/// <summary>Knows in which mode this run of the game goes on. It never changes meanwhile.</summary>
public class ProgressionManager : SingletonBehaviour<ProgressionManager>
{
    public enum GameModes { Normal, Freeplay, Demo }

    public GameModes CurrentGameMode { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        CurrentGameMode = FenBuildInfo.GameMode;
        Log.Info($"<b>Starting game progression in {CurrentGameMode} mode.</b>", this);
    }
}

/// <summary>Leaves its object out of some modes.</summary>
public class ModeBasedActivator : Component
{
    [Authored] private ProgressionManager.GameModes[] deactivateInTheseModes = [];

    protected override void OnCreated()
    {
        if (deactivateInTheseModes.Contains(ProgressionManager.Instance.CurrentGameMode)) SceneObject.SetActive(false);
    }
}
