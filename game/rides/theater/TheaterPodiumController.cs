using QuillfenVR;

/// <summary>Where an act is chosen with a dial, and begun with a lever.</summary>
public class TheaterPodiumController : Component
{
    [Authored] private GrabbableHinge performanceSelectionDial, performanceStartLever;

    /// <summary>The podium itself, if a track carries it.</summary>
    [Authored] private TheaterTrackPayload payload;

    public event Action<TheaterPodiumController> OnStartLeverPulled = delegate { };

    public int SelectedPerformanceIndex => performanceSelectionDial.CurrentSnapIndex;

    protected override void OnEnabled()
    {
        performanceStartLever.OnHingeActivated += LeverPulled;
        if (payload == null) return;

        payload.OnLocked += MindLock;
        payload.OnUnlocked += MindLock;
        MindLock(payload); // a track that comes to rest as the place falls asleep tells nobody
    }

    protected override void OnDisabled()
    {
        performanceStartLever.OnHingeActivated -= LeverPulled;
        if (payload == null) return;

        payload.OnLocked -= MindLock;
        payload.OnUnlocked -= MindLock;
    }

    private void LeverPulled(GrabbableHinge lever)
    {
        if (!lever.IsBeingRestored) OnStartLeverPulled(this);
    }

    private void MindLock(TheaterTrackPayload carried) => performanceStartLever.Grabbable.Enabled = !carried.IsLocked;
}
