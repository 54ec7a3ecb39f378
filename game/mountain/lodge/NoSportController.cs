/*
 * Sends the host's Bot to noGamePosition and asks for a choice when no game is active, and to
 * outOfTheWayPosition when this controller is deactivated.
 */
using QuillfenVR;

/// <summary>No game is chosen: the host waits beside the table.</summary>
public class NoSportController : MountainGameController
{
    [Authored] private UniqueObjectData gameBotData, noGamePosition, outOfTheWayPosition;

    private Bot gameBot;

    /// <summary>
    /// Must have run before the game is activated or deactivated.
    /// </summary>
    protected override void OnCreated() => gameBot = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(gameBotData);

    public override void GameActivated()
    {
        gameBot.MoveToPosition(null, noGamePosition);
        gameBot.LookAtPlayer(null);
        sportsController.updateGameInfo("Select a game!", -1);
    }

    public override void GameDeactivated() => gameBot.MoveToPosition(null, outOfTheWayPosition);
}
