/*
 * Keeps currentGameID in step with the cartridge in the slot and tells the subclass through
 * GameChanged when it turns into another. Attaching, detaching and OnStarted lead to Play, which
 * alone decides whether anything has changed; an empty slot counts as Game0. Attaching can also
 * complete goals, unless a subclass turns CompletesGoals off.
 */
using QuillfenVR;

/// <summary>What all consoles do: they play the cartridge in their slot.</summary>
public abstract class CartridgeConsole : Component
{
    [Authored] private AttachPoint cartridgeAttachPoint;
    [Authored] private VirodidevContentID currentGameID = VirodidevContentID.Game0;

    /// <summary>Goals for putting in a certain cartridge.</summary>
    [Authored] private WIDToGoal[] goalsToUnlockWhenCartridgeAttached = [];

    public VirodidevContentID CurrentGameID => currentGameID;
    protected AttachPoint Slot => cartridgeAttachPoint;
    protected virtual bool CompletesGoals => true;

    protected abstract void GameChanged();

    protected override void OnEnabled()
    {
        cartridgeAttachPoint.OnAttached += CartridgeAttached;
        cartridgeAttachPoint.OnDetached += CartridgeDetached;
    }

    protected override void OnDisabled()
    {
        cartridgeAttachPoint.OnAttached -= CartridgeAttached;
        cartridgeAttachPoint.OnDetached -= CartridgeDetached;
    }

    /// <summary>One may have been in it from the start.</summary>
    protected override void OnStarted()
    {
        // Goes straight to Play, so a cartridge found here completes no goals.
        if (cartridgeAttachPoint.FirstAttachedItem is { } item) Play(item.WorldItem);
    }

    private void CartridgeAttached(AttachPoint slot, Attachment attachment)
    {
        var item = attachment.ChildItem.WorldItem;
        Play(item);
        if (!CompletesGoals) return;

        foreach (var (data, goal) in goalsToUnlockWhenCartridgeAttached)
            if (data == item.Data) GoalManager.Instance.CompleteGoal(goal);
    }

    /// <summary>It may have been pushed out by the next one.</summary>
    private void CartridgeDetached(AttachPoint slot, Attachment attachment) => Play(slot.FirstAttachedItem is { } next ? next.WorldItem : null);

    private void Play(WorldItem cartridge)
    {
        var game = cartridge == null ? VirodidevContentID.Game0 : cartridge.GetPropertyItem<GameCartridge>().GameID;
        // Swapping one cartridge for another of the same game, or emptying a slot already at
        // Game0, calls nothing.
        if (game == currentGameID) return;

        // Set first, so that GameChanged can read the new game from CurrentGameID.
        currentGameID = game;
        GameChanged();
    }

    private struct WIDToGoal
    {
        [Authored] private WorldItemData data;
        [Authored] private GoalData goalToComplete;

        /// <summary>
        /// Lets the foreach in CartridgeAttached take an entry apart into data and goal.
        /// </summary>
        public readonly void Deconstruct(out WorldItemData item, out GoalData goal) => (item, goal) = (data, goalToComplete);
    }
}
