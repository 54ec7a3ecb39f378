using QuillfenVR;

/// <summary>Shows some things in slow motion, and others at the usual speed.</summary>
public class SlomoDependentObject : Component
{
    [Authored] private List<SceneObject> slomoObjects = [], normalSpeedObjects = [];

    private bool isEventConnected;

    protected override void OnCreated() => Show(isSlow: false);
    protected override void OnEnabled() => Connect();

    /// <summary>The manager may have come later.</summary>
    protected override void OnStarted() => Connect();

    protected override void OnDisabled()
    {
        if (isEventConnected) SimulationTimeManager.Instance?.OnTimeIsSlowedWasSet -= Show;
        isEventConnected = false;
    }

    private void Connect()
    {
        if (isEventConnected || !SimulationTimeManager.Instance) return;

        isEventConnected = true;
        SimulationTimeManager.Instance.OnTimeIsSlowedWasSet += Show;
        Show(SimulationTimeManager.Instance.IsTimeSlowed); // it may have changed while this place slept
    }

    private void Show(bool isSlow)
    {
        foreach (var thing in slomoObjects) thing.SetActive(isSlow);
        foreach (var thing in normalSpeedObjects) thing.SetActive(!isSlow);
    }
}

/// <summary>Taken for the first time, it wakes everybody from slow motion.</summary>
public class RestoreTimeOnceWhenGrabbed : Component
{
    private PickupableItem item;

    protected override void OnCreated()
    {
        item = Get<PickupableItem>();
        if (item != null) item.OnGrabbed += Item_OnGrabbed;
    }

    protected override void OnStarted()
    {
        if (item == null) Destroy(this);
    }

    protected override void OnDestroyed()
    {
        if (item is not null) item.OnGrabbed -= Item_OnGrabbed;
    }

    private void Item_OnGrabbed(GrabbableItem grabbed, InteractionHandController hand)
    {
        SimulationTimeManager.Instance?.SetTimeIsSlowed(false, 0f);
        Destroy(this);
    }
}
