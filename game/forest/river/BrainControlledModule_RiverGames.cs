using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains choose which game is played on the river, one at a time.</summary>
public class BrainControlledModule_RiverGames : BrainControlledModule
{
    [Authored] private List<RiverGameController> riverGames = [];

    private RiverGameController currentRiverGame, targetRiverGame;
    private bool isSwitching; // also while the place sleeps

    /// <summary>With the game that can be played now, or none.</summary>
    public event Action<RiverGameController> OnCurrentGameChanged = delegate { };

    /// <summary>Ends when that game can be played.</summary>
    /// <param name="effect">None when code asks.</param>
    /// <param name="gameWID">None for no game.</param>
    /// <param name="delayBeforeLoad">Seconds between the old game and the new one.</param>
    public void LoadRiverGame(BrainEffectInstance effect, WorldItemData gameWID, float delayBeforeLoad)
    {
        var game = gameWID == null ? null : GetRiverGame(gameWID);
        if (gameWID != null && game == null) Log.Error($"Could not find river game with WID: {gameWID.Name}", this);
        if (game == targetRiverGame || (gameWID != null && game == null))
        {
            Complete(effect);
            return;
        }
        targetRiverGame = game;
        RegisterCallback(new BrainCallback_RiverGameSelection(effect, AutoUnregisterCallbackAndComplete, this, game));
        if (isSwitching) return;

        isSwitching = true;
        if (IsActive) Start(SwitchGames(delayBeforeLoad)); // or once the place is awake again
    }

    public void UnloadAllRiverGames(BrainEffectInstance effect) => LoadRiverGame(effect, null, 0f);

    [BrainEffectOutcomes("true", "false")]
    public void IfAnyGameLoaded(BrainEffectInstance effect) => Complete(effect, currentRiverGame != null ? "true" : "false");

    public RiverGameController GetRiverGame(WorldItemData gameWID) => riverGames.Find(g => g.GameWID == gameWID);

    // A change that ended with the place begins anew with it.
    protected override void OnEnabled()
    {
        if (isSwitching) Start(SwitchGames(0f));
    }

    private IEnumerator SwitchGames(float delay)
    {
        do
        {
            if (currentRiverGame is { } old)
            {
                old.OnGameFinished -= CurrentGameFinished;
                currentRiverGame = null;
                yield return Wait.Seconds(old.UnloadGame());
            }
            if (targetRiverGame is { } next)
            {
                currentRiverGame = next;
                next.OnGameFinished += CurrentGameFinished;
                yield return Wait.Seconds(delay);
                yield return Wait.Seconds(next.LoadGame());
            }
            delay = 0f;
            OnCurrentGameChanged(currentRiverGame);
        }
        while (currentRiverGame != targetRiverGame);
        isSwitching = false;
    }

    private void CurrentGameFinished(RiverGameController game)
    {
        if (game == currentRiverGame) LoadRiverGame(null, null, 0f);
    }
}

/// <summary>Waits until a game can be played, or until there is none.</summary>
public class BrainCallback_RiverGameSelection : BrainCallback
{
    public BrainCallback_RiverGameSelection(
        BrainEffectInstance effect,
        Action<BrainEffectInstance, string> complete,
        BrainControlledModule_RiverGames riverGamesManager,
        RiverGameController desiredGame)
        : base(effect, complete) =>
            Listen<Action<RiverGameController>>(
                game => FinishIf(game == desiredGame),
                h => riverGamesManager.OnCurrentGameChanged += h,
                h => riverGamesManager.OnCurrentGameChanged -= h);
}
