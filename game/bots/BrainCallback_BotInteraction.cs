/*
 * Lets brain effects wait for something to happen with a bot. BrainCallback_BotInteraction
 * registers with the bot through BeginWaiting as it is built, is then offered waves through
 * OfferWave, and leaves either by completing or by Cancel. The other two callbacks subscribe to a
 * bot event through Listen and finish from its handler.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Teleportation;

public enum BotInteractionCallbackType { WhenNearby, WhenInZone, WhileHoldingItem }

/// <summary>Waits until the player waves to a bot from the right place, or with the right thing in the hand.</summary>
public class BrainCallback_BotInteraction : BrainCallback
{
    private readonly Bot bot;

    /// <summary>
    /// Private, so that each kind is made by its factory below, which passes the zone or item that
    /// kind needs.
    /// </summary>
    private BrainCallback_BotInteraction(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, Bot bot,
        BotInteractionCallbackType type, Bot.InteractionImportance importance, TeleportZoneData zone = null, WorldItemData held = null) : base(effect, complete)
    {
        (this.bot, Type, Importance, InteractionZone, HeldWorldItemData) = (bot, type, importance, zone, held);
        // Comes last, as the bot gets this object and can read its properties from here on.
        bot.BeginWaiting(this);
    }

    public static BrainCallback_BotInteraction WhenNearby(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, Bot bot, Bot.InteractionImportance importance) =>
        new(effect, complete, bot, BotInteractionCallbackType.WhenNearby, importance);

    public static BrainCallback_BotInteraction WhenInZone(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, Bot bot, Bot.InteractionImportance importance, TeleportZoneData zone) =>
        new(effect, complete, bot, BotInteractionCallbackType.WhenInZone, importance, zone);

    public static BrainCallback_BotInteraction WhileHoldingItem(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, Bot bot, WorldItemData held) =>
        new(effect, complete, bot, BotInteractionCallbackType.WhileHoldingItem, Bot.InteractionImportance.Normal, held: held);

    public BotInteractionCallbackType Type { get; }
    public Bot.InteractionImportance Importance { get; }
    public TeleportZoneData InteractionZone { get; }
    public WorldItemData HeldWorldItemData { get; }

    /// <summary>
    /// Distance plays no part for WhenInZone. The other two kinds need the player within call, so
    /// the right item held too far away doesn't count.
    /// </summary>
    public bool CanInteractFromHere => Type == BotInteractionCallbackType.WhenInZone
        ? TeleportManager.Instance.CurrentZoneData == InteractionZone
        : bot.IsPlayerWithinCall;

    public void OfferWave(HandGestureController hand)
    {
        // A refused wave changes nothing, and the bot goes on waiting.
        if (HasCompleted || !CanInteractFromHere || (Type == BotInteractionCallbackType.WhileHoldingItem && !IsHeldBy(hand))) return;

        // The bot lets go of this callback before Complete, so whatever completion sets off finds
        // it no longer waiting.
        bot.StopWaiting(this, wasInteraction: true);
        Complete("");
    }

    public override void Cancel(bool beingDestroyed) => bot.StopWaiting(this, wasInteraction: false);

    /// <summary>
    /// False for an empty hand. Items are compared by their data, so any item with the wanted data
    /// will do.
    /// </summary>
    private bool IsHeldBy(HandGestureController hand) =>
        hand.TryGet(out HandController controller)
        && controller.InteractionHandController.CurrGrabbedItem is { WorldItem: { } held }
        && held.Data == HeldWorldItemData;

    public override string ToString() => "{InteractionCallback: " + Type switch
    {
        BotInteractionCallbackType.WhenInZone => $"From '{InteractionZone.UniqueName}' {RequestingEffect}",
        BotInteractionCallbackType.WhileHoldingItem => $"While holding '{HeldWorldItemData.ItemName}' {RequestingEffect}",
        _ => $"From nearby ({RequestingEffect})",
    } + "}";
}

/// <summary>Waits until a bot is, or no longer is, in a state of interaction.</summary>
public class BrainCallback_BotInteractionState : BrainCallback
{
    /// <summary>
    /// Reads as (state == desiredState) != reverse: with reverse set, the named state gives false
    /// and any other finishes. Only changes are heard; the present state isn't tested here.
    /// </summary>
    public BrainCallback_BotInteractionState(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, Bot bot, Bot.InteractionStates desiredState, bool reverse) : base(effect, complete) =>
        Listen<Action<Bot, Bot.InteractionStates>>(
            (_, state) => FinishIf(state == desiredState != reverse),
            h => bot.OnInteractionStateChanged += h,
            h => bot.OnInteractionStateChanged -= h);
}

/// <summary>Waits until a bot has somebody to greet.</summary>
public class BrainCallback_BotGuest : BrainCallback
{
    public BrainCallback_BotGuest(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, Bot bot) : base(effect, complete) =>
        Listen<Action>(() => Finish(), h => bot.OnGuestNoticed += h, h => bot.OnGuestNoticed -= h);
}
