using QuillfenVR;

/// <summary>Signs in the river that say what it could be like. Whoever hits one with the paddle asks for that game.</summary>
public class RiverGameSigns : Component
{
    [Authored] private BrainControlledModule_RiverGames riverGames;
    [Authored] private RaftingDifficultySelectionTarget[] signs = [];

    // What they say, and the games that they stand for.
    [Authored] private string[] labels = [];
    [Authored] private WorldItemData[] games = [];

    protected override void OnCreated()
    {
        for (int i = 0; i < signs.Length; i++) signs[i].SetLabel(labels[i]);
    }

    protected override void OnEnabled()
    {
        foreach (var sign in signs) sign.OnHitByPaddle += Sign_OnHitByPaddle;
        riverGames.OnCurrentGameChanged += RiverGames_OnCurrentGameChanged;
    }

    protected override void OnDisabled()
    {
        foreach (var sign in signs) sign.OnHitByPaddle -= Sign_OnHitByPaddle;
        riverGames.OnCurrentGameChanged -= RiverGames_OnCurrentGameChanged;
        StandUp();
    }

    private void Sign_OnHitByPaddle(RaftingDifficultySelectionTarget sign) =>
        WorldEventsManager.Instance.EventOccurredSingleItem(games[Array.IndexOf(signs, sign)], WorldEvents.ACTIVATED);

    private void RiverGames_OnCurrentGameChanged(RiverGameController game)
    {
        if (game == null) StandUp();
    }

    private void StandUp()
    {
        foreach (var sign in signs)
            if (sign) sign.StandUp();
    }
}
