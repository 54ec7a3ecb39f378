/// <summary>A game that the lodge's selector brings to its table. Derive to say what happens then.</summary>
public abstract class MountainGameController : Component
{
    [Authored] public MountainSportsController sportsController;

    /// <summary>It is the one that has been chosen.</summary>
    public virtual void GameActivated() { }
    public virtual void GameDeactivated() { }

    /// <summary>The player has had enough of the running game.</summary>
    public virtual void PlayerForfeit() { }
}
