/*
 * Finishes the waiting effect as soon as the dispenser raises OnTicketPulled, and gives Listen
 * both the way to subscribe and the way to unsubscribe.
 */
using QuillfenVR.Brain;

/// <summary>Waits until a ticket is pulled.</summary>
public class BrainCallback_TicketPulled : BrainCallback
{
    /// <summary>
    /// The ticket itself is ignored, so the call without one after a skipped task also ends the
    /// wait.
    /// </summary>
    public BrainCallback_TicketPulled(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, DLCTicketDispenser dispenser) : base(effect, complete) =>
        Listen<Action<GigTicket>>(_ => Finish(), h => dispenser.OnTicketPulled += h, h => dispenser.OnTicketPulled -= h);
}
