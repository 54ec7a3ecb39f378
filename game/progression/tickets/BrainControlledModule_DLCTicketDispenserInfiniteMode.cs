using QuillfenVR.Brain;

/// <summary>Lets the player out of a task, which is only possible once the story is over.</summary>
public class BrainControlledModule_DLCTicketDispenserInfiniteMode : BrainControlledModule
{
    [Authored] private DLCTicketDispenser ticketDispenser;

    /// <summary>Offers a skip ticket soon, and waits until it is pulled in time.</summary>
    public void WaitForSkipTicket(BrainEffectInstance requestingEffect)
    {
        ticketDispenser.DispenseNewTicketForSkip();
        RegisterCallback(new BrainCallback_SkipTicketPulled(requestingEffect, AutoUnregisterCallbackAndComplete, ticketDispenser));
    }

    public void DeleteCurrentDispenserTicket() => ticketDispenser.DestroyCurrentDispenserTicket();
}

/// <summary>Waits until a task is skipped.</summary>
public class BrainCallback_SkipTicketPulled : BrainCallback
{
    public BrainCallback_SkipTicketPulled(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, DLCTicketDispenser dispenser) : base(effect, complete) =>
        Listen<Action<GigTicket>>(
            ticket => FinishIf(ticket == null || (ticket.IsSkipTicket && !dispenser.IsTaskComplete)),
            h => dispenser.OnTicketPulled += h,
            h => dispenser.OnTicketPulled -= h);
}
