using PSC;

namespace QuillfenVR.Teleportation;

/// <summary>The zones of a scene, and the links between them.</summary>
public class TeleportNetwork : Component
{
    /// <summary>Who enters the group of scenes arrives here.</summary>
    [Authored] private bool useDefaultZone = true;
    [Authored] private TeleportZoneData defaultZone;
    [Authored] private List<TeleportZone> zones = [];
    [Authored] private List<TeleportLink> links = [];

    /// <summary>What brains call a scene that is one place.</summary>
    [Authored] private WorldItemData kind;

    /// <summary>Every zone leads to every other one, also where no link says so; of several ways to the same place elsewhere, to the nearest.</summary>
    [Authored] private bool areAllLinked;

    /// <summary>Nobody gets there until something opens the links.</summary>
    [Authored] private List<TeleportZoneData> closedZones = [];

    /// <summary>Links to zones of other networks.</summary>
    [Authored] private List<TeleportLink> offNetworkLinks = [];
    [Authored] private ItemRetrievalManager.PlayspaceLayoutPairing[] overridePlayspacePrefabsPerLayout = [];

    private bool hasBeenAwake;

    public bool UseDefaultZone => useDefaultZone;
    public TeleportZoneData DefaultZone => defaultZone;
    public IReadOnlyList<TeleportZone> Zones => zones;
    public IReadOnlyList<TeleportLink> Links => links;
    public IReadOnlyList<TeleportLink> OffNetworkLinks => offNetworkLinks;

    protected override void OnCreated()
    {
        // The zones' poses are meant for the world.
        Transform.SetToDefaultPosRotScale();
        foreach (var zone in zones)
        {
            if (kind != null && zone.WorldItemData == null) zone.WorldItemData = kind;
            zone.SetupSelf();
        }
        if (areAllLinked) LinkAll();
    }

    private void LinkAll()
    {
        var linked = links.Select(static l => (l.ZoneA, l.ZoneB)).ToHashSet();
        for (int i = 0; i < zones.Count; i++)
        {
            for (int j = 0; j < i; j++)
            {
                if (IsFartherWay(zones[i], zones[j]) || IsFartherWay(zones[j], zones[i])) continue;

                var (a, b) = (zones[j].TeleportZoneData, zones[i].TeleportZoneData);
                if (!linked.Contains((b, a)) && linked.Add((a, b))) links.Add(new TeleportLink(a, b));
            }
        }
    }

    /// <summary>Another one leads to the same place, and is nearer.</summary>
    private bool IsFartherWay(TeleportZone way, TeleportZone from)
    {
        if (way.PointType != TeleportZone.TeleportPointTypes.SceneLink) return false;

        float distance = Vector3.Distance(way.Position, from.Position);
        return zones.Exists(z => z.PointType == way.PointType && z.LinkedSceneName == way.LinkedSceneName
            && z.LinkedSceneDestinationZone == way.LinkedSceneDestinationZone && Vector3.Distance(z.Position, from.Position) < distance);
    }

    protected override void OnEnabled()
    {
        TeleportManager.Instance.RegisterNetwork(this);
        if (hasBeenAwake) return; // by now some may have been opened

        hasBeenAwake = true;
        foreach (var zone in closedZones) TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(zone, false);
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.UnregisterNetwork(this);
    }

    protected override void OnDestroyed()
    {
        TeleportManager.Instance?.Forget(this);
    }

    public TeleportZone GetZoneByData(TeleportZoneData data) => zones.Find(z => z != null && z.TeleportZoneData == data);

    public TeleportZone GetClosestZoneToPosition(Vector3 position, out float distance)
    {
        TeleportZone closest = null;
        distance = float.PositiveInfinity;
        foreach (var zone in zones)
        {
            float there = Vector3.Distance(zone.Position, position);
            if (there < distance) (closest, distance) = (zone, there);
        }
        return closest;
    }

    public void DeselectAllZones()
    {
        foreach (var zone in zones)
            if (zone.IsActive) zone.StopFocus();
    }

    public TeleportZone ManuallyAddTeleportZone(
        Vector3 position, Quaternion rotation, float scaleFactor, TeleportZoneData uniqueData, WorldItemData worldItemData, bool canMove)
    {
        var thing = new SceneObject(uniqueData.UniqueName, Transform);
        thing.Transform.SetPose(position, rotation);
        thing.Transform.LocalScale = Vector3.One * scaleFactor;
        var zone = thing.Add<TeleportZone>();
        zone.SetupManually(uniqueData, worldItemData, canMove);
        zones.Add(zone);
        return zone;
    }

    /// <summary>How lost items come back in this network, for a size of play area.</summary>
    public ItemRetrievalPlayspace GetOverridePlayspacePrefab(LayoutConfiguration layout) =>
        Array.Find(overridePlayspacePrefabsPerLayout, p => p.layout == layout)?.playspacePrefab;
}
