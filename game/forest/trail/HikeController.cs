/*
 * Keeps the player at one home zone and changes the spot around them instead. Teleports come in
 * through TeleportManager_OnTeleport: one onto a direction zone is called off, the player is put
 * at the home zone and the neighbour on that side becomes the current spot, while a zone from the
 * authored pairs picks its spot directly. Both ways end in ChangeHikeSpot, which sets the paths
 * and raises the events that HikeSpot, HikeMemory and HikeAmbienceController listen to. Brain
 * effects can wait for a spot to be reached or left.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>A hike without a step: who follows a path is put back, and finds other scenery around.</summary>
public class HikeController : BrainControlledModule
{
    private const float DarkFor = 0.05f, FadeTime = 0.25f; // seconds

    // Set in the template.
    [Authored] private HikeSpotData firstHikeSpot;

    /// <summary>Where the paths lead.</summary>
    [Authored] private TeleportZoneData[] directionZoneDatas = [];
    [Authored] private ZoneToHikeSpotPairs[] zoneToHikeSpotPairs = [];
    [Authored] private SceneObject northPath, eastPath, southPath, westPath;

    /// <summary>What lies in here stays at its spot.</summary>
    [Authored] private PickupableItemCollectionZone pickupableZone;
    [Authored] private TeleportZoneData homeZoneData, northZoneData, eastZoneData, southZoneData, westZoneData;

    private readonly Dictionary<TeleportZoneData, HikeSpotData> zoneToHikeSpotMap = [];
    private HikeSpotData currentHikeSpot;

    /// <summary>From, and to.</summary>
    public event Action<HikeSpotData, HikeSpotData> OnChangedHikeSpot = delegate { };
    public event Action<HikeSpotData> OnEnteredHikeSpot = delegate { };
    public event Action<HikeSpotData> OnExitedHikeSpot = delegate { };

    public PickupableItemCollectionZone PickupableZone => pickupableZone;
    public HikeSpotData CurrentHikeSpot => currentHikeSpot;

    protected override void OnCreated()
    {
        base.OnCreated();
        // With two pairs for one zone the first one counts; TryAdd passes over the second without
        // an exception.
        foreach (var pair in zoneToHikeSpotPairs) zoneToHikeSpotMap.TryAdd(pair.zoneData, pair.hikeSpotData);
        // Tied to creation and destruction, not to enabling, so teleports are heard while the
        // controller is disabled too.
        TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Skipped on a first enabling with no spot yet, which OnStarted sees to. Later it sets the
        // paths and raises the events again, for a HikeSpot hides its scenery when it is enabled.
        if (currentHikeSpot != null) ChangeHikeSpot(currentHikeSpot);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        // A spot that HikeMemory has loaded before the start is kept.
        if (currentHikeSpot == null) ChangeHikeSpot(firstHikeSpot);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
    }

    // ---- for brains ----
    public void WaitTillInHikeSpot(BrainEffectInstance requestingEffect, HikeSpotData hikeSpot) => WaitFor(requestingEffect, hikeSpot, matchTo: true);
    public void WaitTillOutsideHikeSpot(BrainEffectInstance requestingEffect, HikeSpotData hikeSpot) => WaitFor(requestingEffect, hikeSpot, matchTo: false);

    private void WaitFor(BrainEffectInstance requestingEffect, HikeSpotData hikeSpot, bool matchTo)
    {
        // Reads as (current == asked) == matchTo. At spot A, waiting to be outside A gives true ==
        // false, so a callback is registered; waiting to be in A completes at once.
        if (currentHikeSpot == hikeSpot == matchTo) Complete(requestingEffect);
        else RegisterCallback(new BrainCallback_HikeController(requestingEffect, AutoUnregisterCallbackAndComplete, this, hikeSpot, matchTo));
    }

    // ---- ways ----
    public SceneObject GetPathInDirection(HikeDirection direction) => direction switch
    {
        HikeDirection.North => northPath,
        HikeDirection.East => eastPath,
        HikeDirection.South => southPath,
        HikeDirection.West => westPath,
        _ => null,
    };

    public HikeDirection GetDirectionOfZoneData(TeleportZoneData zone) =>
        zone == northZoneData ? HikeDirection.North
        : zone == eastZoneData ? HikeDirection.East
        : zone == southZoneData ? HikeDirection.South
        : zone == westZoneData ? HikeDirection.West : HikeDirection.None;

    /// <summary>Who left it hears of that first, and can still tidy up.</summary>
    public void ChangeHikeSpot(HikeSpotData next)
    {
        // Null on the first call, so listeners must bear a null spot here. The next one is used
        // unchecked and must not be null.
        var previous = currentHikeSpot;
        currentHikeSpot = next;
        for (var direction = HikeDirection.North; direction < HikeDirection.None; direction++)
        {
            if (GetPathInDirection(direction).Alive is not { } path) continue;

            var there = next.GetHikeSpotInDirection(direction);
            path.SetActive(there != null);
            if (there != null) path.GetBelow<TeleportZone>(includeInactive: true)?.Title = there.WayThere;
        }
        // The old spot must go first: it gathers what lies in the shared pickup zone, where things
        // of the new spot could otherwise lie already. When both are the same spot, this order
        // also leaves it shown, not hidden.
        OnExitedHikeSpot(previous);
        OnEnteredHikeSpot(next);
        OnChangedHikeSpot(previous, next);
    }

    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from)
    {
        var zone = to.TeleportZoneData;
        if (Array.IndexOf(directionZoneDatas, zone) < 0)
        {
            if (zoneToHikeSpotMap.TryGetValue(zone, out var spot)) ChangeHikeSpot(spot);
            return;
        }
        var direction = GetDirectionOfZoneData(zone);
        // A zone that is listed as a direction but is none of the four leaves the teleport as it
        // is.
        if (direction == HikeDirection.None) return;

        // Called off before the way home is asked for, so that the cancelling can't hit that one.
        TeleportManager.Instance.CancelTeleport();
        if (SaveStateManager.Instance.SaveNextTeleport) SaveStateManager.Instance.SaveFullSaveState(allowAsync: true);
        TeleportManager.Instance.Teleport(homeZoneData, instant: true);
        if (currentHikeSpot.GetHikeSpotInDirection(direction).Alive is { } next) ChangeHikeSpot(next);
        // Not tied to the condition above, since the player has been sent home even where no spot
        // lies that way.
        TimeManager.Invoke(FadeIn, DarkFor);
    }

    public void FadeIn() => Rig.ScreenFader.FadeIn(FadeTime, isSceneLoad: false, FadeContext.Teleport, FadePriority.Low, fadeAudio: false);
}
