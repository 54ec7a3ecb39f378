using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Prints a ticket for each task, and calls for the player until it is pulled.</summary>
/// <remarks>Here: the tickets. The light and the beeps stand beside it.</remarks>
public partial class DLCTicketDispenser : BrainControlledModule
{
    private enum Paper { None, Ticket, SkipTicket }

    /// <summary>Seconds: nobody skips a task that they have not read, and the skipped one is gone before the next begins.</summary>
    private const float UntilSkipTicket = 3f, UntilNextTask = 0.1f;

    // Set in the template.
    [Authored] private AttachPoint ticketAttach;
    [Authored] private TaskBoardController taskBoardController;
    [Authored] private OneShotEffect poofEffect;

    /// <summary>Paper that is still to be printed, also when the place has been asleep meanwhile.</summary>
    private Paper due;
    private Routine printing;
    private GigTicket currentDispenserTicket, currentPulledTicket;
    private bool isTaskSkipped;

    /// <summary>With none when a task was skipped, and the next begins without a ticket of its own.</summary>
    public event Action<GigTicket> OnTicketPulled = delegate { };

    public bool IsTaskComplete { get; private set; }

    // ---- life ----

    protected override void OnCreated()
    {
        base.OnCreated();
        lightGO.SetActive(false);
        shouldPlaySound = VEROdiravManager.Instance is not { TaskOrder: [var first, ..] } job || job.NextTaskToRun != first;
    }

    protected override void OnEnabled()
    {
        ticketAttach.OnChildDetached += TicketDetached;
        taskBoardController.OnTaskCompleted += TaskCompleted;
        taskBoardController.OnAllSubtasksCompleted += TaskCompleted;
        if (due != Paper.None) Print(due);
        if (isFlashing) ScheduleToggle();
    }

    protected override void OnDisabled()
    {
        ticketAttach.OnChildDetached -= TicketDetached;
        taskBoardController.OnTaskCompleted -= TaskCompleted;
        taskBoardController.OnAllSubtasksCompleted -= TaskCompleted;
        TimeManager.CancelInvoke(ToggleLight);
    }

    protected override void OnDestroyed()
    {
        TimeManager.CancelInvoke(GoOnAfterSkip);
        base.OnDestroyed();
    }

    // ---- verbs ----

    public void DispenseTicket(BrainEffectInstance requestingEffect, TaskData taskData = null, bool isEndlessBeep = true)
    {
        (shouldPlaySound, soundCounter) = (isEndlessBeep, 0);
        ThrowAway();
        if (isTaskSkipped) TimeManager.Invoke(GoOnAfterSkip, UntilNextTask);
        else
        {
            StopFlashing();
            lightGO.SetActive(true);
            if (taskData != null) IsTaskComplete = false;
            Print(Paper.Ticket);
        }
        Complete(requestingEffect);
    }

    public void WaitForTicketPulled(BrainEffectInstance requestingEffect) =>
        RegisterCallback(new BrainCallback_TicketPulled(requestingEffect, AutoUnregisterCallbackAndComplete, this));

    public void SetLightFlashing(BrainEffectInstance requestingEffect, bool setFlashing)
    {
        if (setFlashing) StartFlashing();
        else StopFlashing();
        Complete(requestingEffect);
    }

    // ---- tickets ----

    /// <summary>Offers a way out of the task, in a moment.</summary>
    public void DispenseNewTicketForSkip() => Print(Paper.SkipTicket);

    public void DestroyCurrentDispenserTicket()
    {
        if (due == Paper.SkipTicket) due = Paper.None;
        if (currentDispenserTicket != null) ThrowAway();
        currentDispenserTicket = null;
    }

    private void Print(Paper paper)
    {
        due = paper;
        Stop(printing);
        if (IsActive) printing = Start(PrintDue());
    }

    private IEnumerator PrintDue()
    {
        if (due == Paper.SkipTicket) yield return Wait.Seconds(UntilSkipTicket);
        if (due == Paper.None) yield break;

        ThrowAway();
        if (due == Paper.SkipTicket) StopFlashing();
        while (ticketAttach.IsRefilling) yield return null;

        ticketAttach.Refill(immediate: false, playAudio: due == Paper.Ticket);
        var ticket = ticketAttach.FirstAttachedItem.Get<GigTicket>();
        if (due == Paper.SkipTicket)
        {
            currentDispenserTicket = ticket;
            ticket.SetSkipTicket(true);
        }
        DeletePreviousPulledTicket(ticket);
        due = Paper.None;
    }

    /// <summary>What hangs there, unread.</summary>
    private void ThrowAway()
    {
        if (ticketAttach.FirstAttachedItem is not { } ticket) return;

        ticket.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: true);
        Destroy(ticket.SceneObject);
    }

    /// <summary>The ticket of the last task vanishes as soon as there is a new one.</summary>
    private void DeletePreviousPulledTicket(GigTicket newTicket)
    {
        if (currentPulledTicket != null)
        {
            OneShotEffectManager.Instance.PlayEffect(poofEffect, currentPulledTicket.Transform.Position, currentPulledTicket.Transform.Rotation);
            Destroy(currentPulledTicket.SceneObject);
        }
        currentPulledTicket = newTicket;
    }

    private void TicketDetached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.IsBeingDestroyed) return;

        var ticket = attachment.ChildItem.Get<GigTicket>();
        StopFlashing();
        lightGO.SetActive(false);
        ticket.SetAttachPointActive(false);
        OnTicketPulled(ticket);
        if (ticket.IsSkipTicket && !IsTaskComplete)
        {
            taskBoardController.TransitionToSkip();
            isTaskSkipped = true;
        }
        shouldPlaySound = false;
    }

    private void GoOnAfterSkip()
    {
        StopFlashing();
        lightGO.SetActive(false);
        OnTicketPulled(null);
        isTaskSkipped = false;
    }

    private void TaskCompleted(TaskData task)
    {
        IsTaskComplete = true;
        DestroyCurrentDispenserTicket();
    }
}
