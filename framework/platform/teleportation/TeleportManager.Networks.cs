/*
 * Keeps the graph of zones the player can travel between, and whether each way in it is open. A
 * way is known by an unordered pair of zone ids. Its state lies in linkEnabledState while its
 * network is registered and moves to sleepingLinks when that network leaves, so a locked way is
 * still locked on return. CanReach weighs that state against CurrentZone, which a teleport sets,
 * and the searches for a zone look through the registered networks alone.
 */
namespace QuillfenVR.Teleportation;

// Which zones there are, and which of them are joined.
public partial class TeleportManager
{
    private readonly List<TeleportNetwork> registeredNetworks = [];
    /// <summary>
    /// Holds two links with the same key when two networks name one way, while linkEnabledState has
    /// a single entry for both.
    /// </summary>
    private readonly List<TeleportLink> allLinks = [];
    private readonly Dictionary<(int, int), bool> linkEnabledState = [];

    /// <summary>Of networks that sleep: whoever locks a way says so once, and the guest comes and goes.</summary>
    private readonly Dictionary<(int, int), (TeleportLink Link, bool IsOpen)> sleepingLinks = [];

    /// <summary>Gone for good, also when their networks wake again.</summary>
    private readonly HashSet<(int, int)> destroyedLinks = [];

    /// <summary>No way leads there, even if the place at its other end is opened.</summary>
    private readonly HashSet<TeleportZoneData> closedZones = [];

    public event Action<TeleportNetwork> OnTeleportNetworkRegistered;
    public event Action<TeleportNetwork> OnTeleportNetworkUnregistered;

    public IReadOnlyList<TeleportNetwork> RegisteredNetworks => registeredNetworks;
    public IReadOnlyList<TeleportLink> AllLinks => allLinks;

    public void RegisterNetwork(TeleportNetwork network)
    {
        // A second pass would put the same links into allLinks again and raise the event twice.
        if (registeredNetworks.Contains(network)) return;

        registeredNetworks.Add(network);
        foreach (var link in network.Links.Concat(network.OffNetworkLinks))
            if (!destroyedLinks.Contains(KeyOf(link.ZoneA, link.ZoneB))) Add(link);
        OnTeleportNetworkRegistered?.Invoke(network);
    }

    public void UnregisterNetwork(TeleportNetwork network)
    {
        if (!registeredNetworks.Remove(network)) return;

        foreach (var link in network.Links.Concat(network.OffNetworkLinks))
        {
            var key = KeyOf(link.ZoneA, link.ZoneB);
            // A destroyed link, or the second of two with one key, has no state left to remove, so
            // nothing is written for it and the entry stored first stands.
            if (linkEnabledState.Remove(key, out bool isOpen)) sleepingLinks[key] = (link, isOpen);
        }
        // All at once: there are thousands.
        HashSet<TeleportLink> gone = [.. network.Links, .. network.OffNetworkLinks];
        allLinks.RemoveAll(gone.Contains);
        OnTeleportNetworkUnregistered?.Invoke(network);
    }

    /// <summary>Its scene is gone, and comes as new another time.</summary>
    internal void Forget(TeleportNetwork network)
    {
        // Clears what is remembered for the next waking, so these ways then start open.
        // UnregisterNetwork has to run before this, or it would fill sleepingLinks again.
        foreach (var link in network.Links.Concat(network.OffNetworkLinks))
        {
            var key = KeyOf(link.ZoneA, link.ZoneB);
            sleepingLinks.Remove(key);
            destroyedLinks.Remove(key);
        }
        // A zone named just in OffNetworkLinks keeps its closed mark.
        foreach (var link in network.Links) closedZones.ExceptWith([link.ZoneA, link.ZoneB]);
    }

    private void Add(TeleportLink link)
    {
        var key = KeyOf(link.ZoneA, link.ZoneB);
        // An unknown way starts open, and one that slept takes up its old state: a stored false
        // gives !true || false, so closed.
        bool isOpen = !sleepingLinks.Remove(key, out var before) || before.IsOpen;
        // For the second network the sleeping entry is already used up and isOpen comes out true;
        // TryAdd keeps the first value, so a locked way stays locked.
        linkEnabledState.TryAdd(key, isOpen); // two networks may name the same way
        allLinks.Add(link);
    }

    /// <summary>A key for the way between two zones, in whichever direction.</summary>
    private static (int, int) KeyOf(TeleportZoneData a, TeleportZoneData b)
    {
        // Ids 7 and 3 give (3, 7) in either order; a missing zone counts as id 0.
        int first = a == null ? 0 : a.Id, second = b == null ? 0 : b.Id;
        return first < second ? (first, second) : (second, first);
    }

    // ---- links ----
    public bool DoesLinkExistBetweenZones(TeleportZone a, TeleportZone b) => linkEnabledState.ContainsKey(KeyOf(a.TeleportZoneData, b.TeleportZoneData));
    public bool IsLinkBetweenZonesActive(TeleportZone a, TeleportZone b) => IsLinkBetweenZonesActive(a.TeleportZoneData, b.TeleportZoneData);
    /// <summary>
    /// False also for a way that sleeps or is unknown.
    /// </summary>
    public bool IsLinkBetweenZonesActive(TeleportZoneData a, TeleportZoneData b) => linkEnabledState.GetValueOrDefault(KeyOf(a, b));

    /// <summary>Also one whose place is asleep, or wakes just now.</summary>
    public TeleportLink GetLinkByDatas(TeleportZoneData a, TeleportZoneData b) =>
        allLinks.Find(link => KeyOf(link.ZoneA, link.ZoneB) == KeyOf(a, b)) ?? sleepingLinks.GetValueOrDefault(KeyOf(a, b)).Link;

    /// <summary>Whether there is such a way, though its place may be asleep.</summary>
    public bool IsLinkKnown(TeleportZoneDataPair pair) =>
        KeyOf(pair.ZoneA, pair.ZoneB) is var key
        && (linkEnabledState.ContainsKey(key) || sleepingLinks.ContainsKey(key));

    public void SetEnabledStateOfLink(TeleportZoneDataPair pair, bool linkEnabled) => SetEnabledStateOfLink(pair.ZoneA, pair.ZoneB, linkEnabled);

    /// <summary>
    /// Does not ask closedZones: a single way can be opened though the zone at its end is closed.
    /// </summary>
    public void SetEnabledStateOfLink(TeleportZoneData a, TeleportZoneData b, bool linkEnabled)
    {
        var key = KeyOf(a, b);
        if (linkEnabledState.ContainsKey(key)) linkEnabledState[key] = linkEnabled;
        else if (sleepingLinks.TryGetValue(key, out var asleep)) sleepingLinks[key] = (asleep.Link, linkEnabled);
        else Log.Error($"Can't set the state of a link that does not exist: {TeleportLink.GetStringForLinkedZones(a, b)}", SceneObject);
    }

    public void SetEnabledStateOfAllLinksGoingToZone(TeleportZone zone, bool linksEnabled) =>
        SetEnabledStateOfAllLinksGoingToZone(zone.TeleportZoneData, linksEnabled);

    public void SetEnabledStateOfAllLinksGoingToZone(TeleportZoneData zone, bool linksEnabled)
    {
        if (linksEnabled) closedZones.Remove(zone);
        else closedZones.Add(zone);
        foreach (var link in allLinks)
            if (IsMeant(link)) linkEnabledState[KeyOf(link.ZoneA, link.ZoneB)] = linksEnabled;
        // Goes over a copy, since the body writes to the same dictionary.
        foreach (var (key, (link, _)) in sleepingLinks.ToArray())
            if (IsMeant(link)) sleepingLinks[key] = (link, linksEnabled);

        // Closing takes in all links of the zone, opening skips those whose other end is still
        // closed. With A and B both closed, opening A leaves A–B shut, and opening B afterwards
        // opens it.
        bool IsMeant(TeleportLink link) => link.GoesTo(zone) && (!linksEnabled || !closedZones.Contains(link.ZoneA == zone ? link.ZoneB : link.ZoneA));
    }

    /// <summary>Such a link belongs to no network, and stays until it is destroyed.</summary>
    public void ManuallyCreateLinkBetweenZones(TeleportZone a, TeleportZone b) => ManuallyCreateLinkBetweenZones(a.TeleportZoneData, b.TeleportZoneData);

    public void ManuallyCreateLinkBetweenZones(TeleportZoneData a, TeleportZoneData b)
    {
        if (linkEnabledState.ContainsKey(KeyOf(a, b))) return;

        // With the mark left in place, RegisterNetwork would go on skipping this way.
        destroyedLinks.Remove(KeyOf(a, b));
        // Add takes over the state of a sleeping link with this key, so the new way may start
        // closed.
        Add(new TeleportLink(a, b));
    }

    public void PermanentlyDestroyLinkBetweenZones(TeleportZone a, TeleportZone b) =>
        PermanentlyDestroyLinkBetweenZones(a.TeleportZoneData, b.TeleportZoneData);

    public void PermanentlyDestroyLinkBetweenZones(TeleportZoneData a, TeleportZoneData b)
    {
        var key = KeyOf(a, b);
        // A way that is not known leaves no mark, so a network can still bring it later.
        if (!linkEnabledState.Remove(key) && !sleepingLinks.Remove(key)) return;

        destroyedLinks.Add(key);
        // Compares keys, so both links go when two networks named the way.
        allLinks.RemoveAll(link => KeyOf(link.ZoneA, link.ZoneB) == key);
    }

    public void PermanentlyDestroyAllLinksGoingToZone(TeleportZone zone) => PermanentlyDestroyAllLinksGoingToZone(zone.TeleportZoneData);

    public void PermanentlyDestroyAllLinksGoingToZone(TeleportZoneData zone)
    {
        // A copy, because each destruction removes from the collections read here, and a list
        // changed during foreach throws.
        TeleportLink[] all = [.. allLinks, .. sleepingLinks.Values.Select(static asleep => asleep.Link)];
        foreach (var link in all)
            if (link.GoesTo(zone)) PermanentlyDestroyLinkBetweenZones(link.ZoneA, link.ZoneB);
    }

    // ---- zones ----

    /// <summary>Where the player can go from here, the nearest first.</summary>
    public IReadOnlyList<TeleportZone> GetReachableZones()
    {
        if (CurrentZone == null) return [];

        var here = CurrentZone.Position;
        return [.. registeredNetworks.SelectMany(static n => n.Zones).Where(CanReach).OrderBy(z => Vector3.Distance(z.Position, here))];
    }

    /// <summary>
    /// The null check comes first because the last condition reads CurrentZone's data. Teleport
    /// does not ask this itself.
    /// </summary>
    public bool CanReach(TeleportZone zone) =>
        CurrentZone != null
        && zone != CurrentZone
        && zone.IsActive
        && zone.GenerateRoomTrigger
        && IsLinkBetweenZonesActive(zone, CurrentZone);

    /// <summary>The nearest way to another scene, however high it lies.</summary>
    public TeleportZone FindWayOutAt(Vector3 place, float farthest)
    {
        TeleportZone nearest = null;
        foreach (var network in registeredNetworks)
        {
            for (int i = 0; i < network.Zones.Count; i++)
            {
                var zone = network.Zones[i];
                // Measured at the zone's own height: from (0, 0, 0) to a zone at (3, 10, 4) it is
                // 5. Other point types get infinity, which is below no limit.
                float distance = zone.PointType == TeleportZone.TeleportPointTypes.SceneLink
                    ? Vector3.Distance(MathUtils.SetY(place, zone.Position.y), zone.Position)
                    : float.PositiveInfinity;
                // The limit shrinks with each find: from 5, a zone at 4 and then one at 3 leave
                // the second. One exactly at the limit is not taken.
                if (distance < farthest && CanReach(zone)) (nearest, farthest) = (zone, distance);
            }
        }
        return nearest;
    }

    public TeleportZone GetZoneByData(TeleportZoneData data)
    {
        // The first match in order of registration wins; a zone whose network is not registered
        // gives null.
        foreach (var network in registeredNetworks)
            if (network.GetZoneByData(data) is { } zone) return zone;
        return null;
    }

    public TeleportZone GetNearestZoneInRegisteredNetworks(Vector3 position)
    {
        TeleportZone nearest = null;
        float least = float.PositiveInfinity;
        foreach (var network in registeredNetworks)
        {
            var zone = network.GetClosestZoneToPosition(position, out float distance);
            // Distance alone decides, whether or not a way leads there; on a tie the network
            // registered earlier wins.
            if (distance < least) (nearest, least) = (zone, distance);
        }
        return nearest;
    }
}
