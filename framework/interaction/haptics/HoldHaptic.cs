namespace QuillfenVR;

/// <summary>A vibration in the hand that holds a thing. Begin it when that has reason to tremble; it ends with the hold.</summary>
public sealed class HoldHaptic
{
    private readonly GrabbableItem item;
    private readonly HapticInfoObject haptic;
    private InteractionHandController hand;

    public HoldHaptic(GrabbableItem item, float pulseRate)
    {
        this.item = item;
        haptic = new(pulseRate);
        haptic.SetAsPermanent();
        item.OnReleased += Item_OnReleased;
    }

    /// <inheritdoc cref="HapticInfoObject.PulseRateMicroSec"/>
    public float PulseRate { set => haptic.PulseRateMicroSec = value; }

    /// <summary>Does nothing while nobody holds it.</summary>
    public void Begin()
    {
        if (!item.IsCurrInHand || item.CurrInteractableHand == hand) return;

        End();
        hand = item.CurrInteractableHand;
        hand.HapticsController.AddNewHaptic(haptic);
    }

    public void End()
    {
        if (hand) hand.HapticsController.RemoveHaptic(haptic);
        hand = null;
    }

    private void Item_OnReleased(GrabbableItem released, InteractionHandController by)
    {
        if (by == hand) End();
    }
}
