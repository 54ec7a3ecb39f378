namespace QuillfenVR.Teleportation;

/// <summary>Tells whether the player stands indoors, where the sounds from outside are muffled.</summary>
public class TeleportationAudioOcclusionStatus : Component
{
    [Authored] private TeleportZoneData[] indoorTeleportZoneData = [];

    public bool IsIndoor { get; private set; }

    /// <summary>Raised at the start, and whenever it changes.</summary>
    public event Action<bool> OnIndoorStatusChange;

    public void Initialize(TeleportZoneData current) => Report(Contains(current));

    protected override void OnCreated() => Initialize(TeleportManager.Instance.CurrentZoneData);

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += OnTeleport;
        bool indoor = Contains(TeleportManager.Instance.CurrentZoneData);
        if (indoor != IsIndoor) Report(indoor); // the player came while this slept
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= OnTeleport;

    private void OnTeleport(TeleportZone to, TeleportZone from)
    {
        bool indoor = Contains(to.TeleportZoneData);
        // Without a listener nothing is noted, so that the first one still hears of the change.
        if (OnIndoorStatusChange is not null && indoor != IsIndoor) Report(indoor);
    }

    private bool Contains(TeleportZoneData zone) => zone != null && indoorTeleportZoneData.Contains(zone);

    private void Report(bool indoor)
    {
        IsIndoor = indoor;
        OnIndoorStatusChange?.Invoke(indoor);
    }
}
