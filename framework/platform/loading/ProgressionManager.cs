/*
 * Settles the game mode once, when the manager is created, and offers it to the rest of the game.
 * A runtime override comes before the mode of the build. Components such as the activator below
 * read the result when they are created, so the manager has to exist before them.
 */
namespace QuillfenVR;

/// <summary>Knows in which mode this run of the game goes on. It never changes meanwhile.</summary>
public class ProgressionManager : SingletonBehaviour<ProgressionManager>
{
    public enum GameModes { Normal, Freeplay, Demo }

    public event Action<GameModes> OnGameModeStateChanged;

    public GameModes CurrentGameMode { get; private set; }
    /// <summary>
    /// While there is no manager, this and the two tests below are all false, so a false answer
    /// does not prove that another mode is running.
    /// </summary>
    public static bool IsNormalGame => Instance is { CurrentGameMode: GameModes.Normal };
    public static bool IsFreeplay => Instance is { CurrentGameMode: GameModes.Freeplay };
    public static bool IsDemo => Instance is { CurrentGameMode: GameModes.Demo };

    protected override void OnCreated()
    {
        base.OnCreated();
        if (RuntimeOverridesManager.GameMode is { } wanted)
        {
            CurrentGameMode = wanted;
            Log.Warning("Applied ProgressionManager GameMode Override!", this);
        }
        else CurrentGameMode = FenBuildInfo.GameMode;
        Log.Info($"<b>Starting game progression in {CurrentGameMode} mode.</b>", this);
        // Raised only here, during creation. Whoever subscribes later must read CurrentGameMode
        // instead.
        OnGameModeStateChanged?.Invoke(CurrentGameMode);
    }
}

/// <summary>A mode as an asset, for those who choose one.</summary>
public class GameProgressionModeData : Asset
{
    [Authored] private ProgressionManager.GameModes gameMode;

    public ProgressionManager.GameModes GameMode => gameMode;

    /// <summary>
    /// Changes the asset alone; the mode of the running game stays as it is.
    /// </summary>
    public void SetGameMode(ProgressionManager.GameModes mode) => gameMode = mode;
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
