/*
 * Gives scenery its pointers, its hanging name and its highlight, and implements the simple case
 * of an object that stands for one zone. PointTo hands a zone to the pointers, which the rays of
 * TeleportManager hit while the player aims. The manager then focuses that zone, and the zone's
 * events come back to the scenery, which lights up or goes dark. TryToInit must bear being called
 * repeatedly, since creation, enabling and start all lead to it.
 */
namespace QuillfenVR.Teleportation;

/// <summary>Scenery through which the player can aim at a zone. It is highlighted meanwhile.</summary>
public abstract class TeleportScenery : Component
{
    /// <summary>Highlighted too, in another colour, while the link is closed.</summary>
    public static bool DO_HIGHLIGHT_IF_LINK_INACTIVE => true;

    [Authored] private Collider[] collidersToActAsPointers = [];

    /// <summary>Where the name of the place hangs while the player chooses a way; otherwise it hangs over the place itself.</summary>
    [Authored] private Transform namePlace;

    private TeleportZonePointer[] pointers;
    private TeleportZone named; // whose name hangs there
    private protected HighlightController highlight;

    public HighlightModel HighlightModel { get; private set; }
    public bool IsBeingHighlighted => highlight is not null;

    /// <summary>Where it leads from where the player stands; null when nowhere.</summary>
    public abstract TeleportZone Target { get; }

    protected override void OnCreated()
    {
        // Fetched before TryToInit, which may already attach the focus handlers that need it.
        HighlightModel = Get<HighlightModel>();
        TryToInit();
    }

    protected override void OnEnabled() => TryToInit();
    protected override void OnStarted() => TryToInit();

    /// <summary>Zones of other scenes may wake later, so this is tried more than once.</summary>
    public abstract void TryToInit();

    /// <summary>
    /// Null both for missing data and for a zone that isn't registered yet; callers take it as a
    /// reason to try again later.
    /// </summary>
    private protected static TeleportZone Find(TeleportZoneData data) =>
        data != null && UniqueObjectManager.Instance.UniqueObjectExists(data)
            ? UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TeleportZone>(data)
            : null;

    private protected void PointTo(TeleportZone zone)
    {
        // Made once, on the first call. The aiming rays search only this layer and accept
        // triggers, so both settings are needed for a hit. Scenery marks the pointer as a door or
        // sign, which the manager prefers to a zone's own trigger in front of it.
        pointers ??= Array.ConvertAll(collidersToActAsPointers, collider =>
        {
            collider.IsTrigger = true;
            collider.SceneObject.Layer = Layers.TELEPORT_ZONE_INT;
            var pointer = collider.Add<TeleportZonePointer>();
            pointer.Scenery = this;
            return pointer;
        });
        foreach (var pointer in pointers)
        {
            pointer.Zone = zone;
            // Without a zone the whole object is switched off, so that rays pass through it.
            pointer.SceneObject.SetActive(zone != null);
        }
        // Stopping at an unchanged zone keeps the same sign from being added twice. On a change
        // from A to B it leaves A's list before it joins B's, so it hangs in one list at a time.
        if (namePlace == null || zone == named) return;

        if (named != null) named.Signs.Remove(namePlace);
        if (zone != null) zone.Signs.Add(namePlace);
        named = zone;
    }

    private protected virtual void ShowHighlight(bool linkIsEnabled)
    {
        var teleports = TeleportManager.Instance;
        highlight = HighlightManager.Instance.ShowBoundHighlight(HighlightModel, linkIsEnabled ? teleports.TeleportHighlightMaterial : teleports.InvalidTeleportHighlightMaterial);
    }

    private protected virtual void HideHighlight()
    {
        if (highlight is null) return;

        HighlightManager.Instance?.HideHighlight(highlight);
        // Cleared even when the manager is already gone, so IsBeingHighlighted turns false in
        // either case.
        highlight = null;
    }
}

/// <summary>An object that stands for one zone.</summary>
public class TeleportEnvironmentHighlight : TeleportScenery
{
    [Authored] private TeleportZoneData singleZone;

    private TeleportZone zone;
    private bool areEventsAttached;

    public override TeleportZone Target => zone;

    public void ManuallySetZoneAndInit(TeleportZoneData data)
    {
        // Needs the old zone, which the next statement sets to null.
        UnregisterEvents();
        (singleZone, zone) = (data, null);
        TryToInit();
    }

    public override void TryToInit()
    {
        // The zone is kept when the object is disabled, so enabling it again only attaches the
        // handlers.
        if (zone == null)
        {
            zone = Find(singleZone);
            if (zone == null) return;

            PointTo(zone);
        }
        RegisterEvents();
    }

    protected override void OnDisabled() => UnregisterEvents();

    private void RegisterEvents()
    {
        if (areEventsAttached) return;

        areEventsAttached = true;
        zone.OnFocusStarted += FocusBegan;
        zone.OnFocusStopped += FocusEnded;
    }

    private void UnregisterEvents()
    {
        if (!areEventsAttached) return;

        areEventsAttached = false;
        zone.OnFocusStarted -= FocusBegan;
        zone.OnFocusStopped -= FocusEnded;
        // After detaching, no end of focus arrives any more that could hide it.
        HideHighlight();
    }

    private void FocusBegan(TeleportZone focused, bool linkIsEnabled)
    {
        // A second start without an end in between would replace the highlight and lose the first.
        if (IsBeingHighlighted || HighlightModel == null || !(linkIsEnabled || DO_HIGHLIGHT_IF_LINK_INACTIVE)) return;

        if (!linkIsEnabled) TeleportManager.Instance.PlayInvalidTeleportLinkSound();
        ShowHighlight(linkIsEnabled);
    }

    private void FocusEnded(TeleportZone focused, bool linkIsEnabled) => HideHighlight();
}
