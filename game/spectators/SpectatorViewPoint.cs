using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>A place from which the player can be watched.</summary>
public class SpectatorViewPoint : Component
{
    /// <summary>These are the player's own eyes.</summary>
    [Authored] private bool playerViewPoint;

    /// <summary>The player carries it, so it doesn't turn by itself.</summary>
    [Authored] private bool playerMoveable;

    /// <summary>Whom it sees. Below a zone, it is that one.</summary>
    [Authored] private TeleportZone teleportZone;

    /// <summary>Comes first among those of its zone.</summary>
    [Authored] private bool defaultViewPoint;
    [Authored] private bool showPlayerHead = true, showSpectatorCamera = true;

    /// <summary>What the drone throws while it serves this place, and how hard. None leaves what it has.</summary>
    [Authored] private PickupableItem launchablePrefab;
    [Authored] private float launchStrength = 0.55f;

    public bool PlayerViewPoint => playerViewPoint;
    public bool PlayerMoveable => playerMoveable;
    public bool ShowPlayerHead => showPlayerHead;
    public bool ShowSpectatorCamera => showSpectatorCamera;
    public PickupableItem LaunchablePrefab => launchablePrefab;
    public float LaunchStrength => launchStrength;
    public TeleportZone TeleportZone { get => teleportZone; set => teleportZone = value; }
    public bool DefaultViewPoint { get => defaultViewPoint; set => defaultViewPoint = value; }

    protected override void OnStarted()
    {
        if (teleportZone == null) teleportZone = GetAbove<TeleportZone>();
        if (SpectatorViewManager.Instance.Alive is { } views) views.AddViewPoint(this);
        else Log.Error("SpectatorViewManager not found!", this);
    }

    protected override void OnDestroyed()
    {
        SpectatorViewManager.Instance?.RemoveViewPoint(this);
    }

    public void ForceActiveViewPoint() => SpectatorViewManager.Instance.SetViewPoint(this);
}

/// <summary>Whoever looks on sees from here, from the moment it is switched on.</summary>
public class ForceActiveSpectatorViewPoint : Component
{
    private SpectatorViewPoint spectatorViewPoint;

    protected override void OnCreated() => spectatorViewPoint = Get<SpectatorViewPoint>();

    protected override void OnEnabled()
    {
        if (SpectatorViewManager.Instance) spectatorViewPoint.ForceActiveViewPoint();
    }
}
