/*
 * Holds a brain effect open until a BotInventoryController reports what it waits for: eating done,
 * a state, a count or a handover. The waits subscribe to the controller's events and finish from
 * the handlers. State, count and handover also look at the present situation in WasRegistered,
 * because something already true raises no event. The handover moves its items in the constructor,
 * so after that only the receiver's Idle state is left to await.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Waits until a bot has finished eating.</summary>
public class BrainCallback_BotEatInventory : BrainCallback
{
    /// <summary>
    /// Only the event ends this wait: no state is read, so it must exist before the bot finishes
    /// eating.
    /// </summary>
    public BrainCallback_BotEatInventory(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BotInventoryController inventoryController)
        : base(effect, complete) =>
        Listen<Action>(() => Finish(), h => inventoryController.OnCallbackInventoryEatingComplete += h, h => inventoryController.OnCallbackInventoryEatingComplete -= h);
}

/// <summary>Waits until things are, or no longer are, on their way to a bot.</summary>
public class BrainCallback_BotInventoryState(
    BrainEffectInstance effect, Action<BrainEffectInstance, string> complete,
    BotInventoryController inventory, BrainCallback_BotInventoryState.States state)
    : BrainCallback(effect, complete)
{
    public enum States { Idle, TweeningItems }

    public override void WasRegistered()
    {
        Listen<Action<States>>(now => FinishIf(now == state), h => inventory.OnCallbackStateChanged += h, h => inventory.OnCallbackStateChanged -= h);
        // Comes after the listening has started. A bot that is idle already, awaited as Idle,
        // finishes here without any change.
        FinishIf(inventory.CallbackState == state);
    }
}

/// <summary>Waits until a bot has exactly so many things.</summary>
public class BrainCallback_BotInventoryCount(
    BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BotInventoryController inventory, int targetCount)
    : BrainCallback(effect, complete)
{
    public override void WasRegistered()
    {
        Listen<Action<WorldItem>>(Count, h => inventory.OnItemAdded += h, h => inventory.OnItemAdded -= h);
        Listen<Action<WorldItem>>(Count, h => inventory.OnItemRemoved += h, h => inventory.OnItemRemoved -= h);
        // Checks the count as it stands; null will do, since Count ignores its argument.
        Count(null);
    }

    /// <summary>
    /// Equality, not a minimum: with a target of 2, going from 3 things to 4 waits on, and from 3
    /// to 2 finishes.
    /// </summary>
    private void Count(WorldItem changed) => FinishIf(inventory.CurrentInventory.Count == targetCount);
}

/// <summary>Hands what one bot has to another, and waits until that one holds it.</summary>
public class BrainCallback_GiveInventory : BrainCallback
{
    private readonly BotInventoryController targetInventoryController;

    public BrainCallback_GiveInventory(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete,
        BotInventoryController inventoryController, BotInventoryController targetInventoryController, WorldItemData filter = null) : base(effect, complete)
    {
        this.targetInventoryController = targetInventoryController;
        // Only warns: the loop then has nothing to do, and an idle receiver still lets the wait
        // finish at registration.
        if (inventoryController.CurrentInventory.Count == 0)
            Log.Warning("Can't transfer inventory if the bot has no inventory!", inventoryController.SceneObject);
        // Goes over a copy, as detaching or handing over may change the list on the way.
        foreach (var entry in inventoryController.CurrentInventory.ToArray())
        {
            // One that sleeps takes nothing: it would fall to the ground between them.
            if (!targetInventoryController.SceneObject.ActiveInHierarchy || (filter != null && entry.WorldItem.Data != filter)) continue;

            if (entry.WorldItem.GetPropertyItem<AttachItem>() is { } attached)
                attached.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
            targetInventoryController.AddItemToInventory(entry.WorldItem);
        }
        // Subscribed only after the handover; whatever state that led to is read in WasRegistered.
        targetInventoryController.OnCallbackStateChanged += StateChanged;
    }

    /// <summary>With nothing to give it is done.</summary>
    public override void WasRegistered() => StateChanged(targetInventoryController.CallbackState);
    public override void Cancel(bool beingDestroyed) => targetInventoryController.OnCallbackStateChanged -= StateChanged;

    private void StateChanged(BrainCallback_BotInventoryState.States state)
    {
        if (state == BrainCallback_BotInventoryState.States.Idle) Finish();
    }
}
