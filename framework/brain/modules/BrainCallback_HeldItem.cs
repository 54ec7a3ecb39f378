/*
 * Completes a brain effect once an item in the player's hand is of the wanted kind and meets the
 * condition. The constructor listens to both hands and to whatever they hold already; a grab adds
 * a listener to the new item and a release takes it off. Grabs and state changes both lead to
 * Check, which hands the result to FinishIf. Cancel takes off what is still attached.
 */
using QuillfenVR.Brain;

namespace QuillfenVR;

/// <summary>Waits until a hand of the player holds an item that meets a condition.</summary>
public class BrainCallback_HeldItem : BrainCallback
{
    private readonly PropertyItemConditionParameterList condition;
    private readonly WorldItemData wid;

    /// <summary>Without a kind, any will do.</summary>
    public BrainCallback_HeldItem(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, PropertyItemConditionParameterList condition, WorldItemData wid)
        : base(effect, complete)
    {
        (this.condition, this.wid) = (condition, wid);
        foreach (var hand in Hands)
        {
            // No grab event will come for an item that is in the hand already, so its listener is
            // added here. It is not checked now, only when it next changes.
            if (hand.CurrGrabbedItem) hand.CurrGrabbedItem.WorldItem.OnPropertyItemChangedState += HeldItem_OnPropertyItemChangedState;
            hand.OnGrabSuccess += HandController_OnGrabSuccess;
            hand.OnReleasedGrabbable += HandController_OnReleasedGrabbable;
        }
    }

    internal static IEnumerable<InteractionHandController> Hands =>
        Rig.Hands.Select(static h => h.InteractionHandController);

    public override void Cancel(bool beingDestroyed)
    {
        // Without a storage instance the hands are not touched and the listeners stay as they are.
        if (!QuillfenVRStorage.Instance) return;

        foreach (var hand in Hands)
        {
            // Mirrors the constructor. Only items still held need this, since a release has
            // already removed the listener from the others.
            if (hand.CurrGrabbedItem) hand.CurrGrabbedItem.WorldItem.OnPropertyItemChangedState -= HeldItem_OnPropertyItemChangedState;
            hand.OnGrabSuccess -= HandController_OnGrabSuccess;
            hand.OnReleasedGrabbable -= HandController_OnReleasedGrabbable;
        }
    }

    private void HandController_OnGrabSuccess(InteractionHandController hand, GrabbableItem grabbed)
    {
        // What is held can still become what is wanted.
        grabbed.WorldItem.OnPropertyItemChangedState += HeldItem_OnPropertyItemChangedState;
        // The item may meet the condition already, and then no change of state need follow to
        // report it.
        Check(grabbed.WorldItem);
    }

    private void HandController_OnReleasedGrabbable(InteractionHandController hand, GrabbableItem released) =>
        released.WorldItem.OnPropertyItemChangedState -= HeldItem_OnPropertyItemChangedState;

    private void HeldItem_OnPropertyItemChangedState(PropertyItem changed) => Check(changed.WorldItem);

    // Both hands can tell of the same change.
    private void Check(WorldItem item) => FinishIf((wid == null || item.Data == wid) && condition.Evaluate(item));
}
