using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>A wood in which each way closes behind the player, until they are back where they began; and places for what is found in it.</summary>
public class LostWoodsController : Component
{
    [Authored] private WorldItem worldItem;
    [Authored] private TeleportZone originZone;
    [Authored] private AudioSourceHelper returnToOriginSource, bugCollectSource, finishCollectSource;
    [Authored] private AttachPoint[] attachPoints = [];

    private readonly List<TeleportZoneDataPair> traversedZoneLinks = [];

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
        foreach (var point in attachPoints) point.OnAttached += Point_OnAttached;
    }

    protected override void OnDisabled()
    {
        foreach (var point in attachPoints) point.OnAttached -= Point_OnAttached;
        if (!TeleportManager.Instance) return;

        TeleportManager.Instance.OnTeleport -= TeleportManager_OnTeleport;
        OpenWays(); // for who left from the middle of the wood
    }

    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from)
    {
        var origin = originZone.TeleportZoneData;
        if (to.TeleportZoneData == origin)
        {
            OpenWays();
            returnToOriginSource.Play();
        }
        // who leaves by a door or the map has walked no way
        else if (from != null && from.TeleportZoneData != origin && TeleportManager.Instance.IsLinkBetweenZonesActive(from, to))
        {
            var link = new TeleportZoneDataPair();
            link.SetZones(from.TeleportZoneData, to.TeleportZoneData);
            TeleportManager.Instance.SetEnabledStateOfLink(link, false);
            traversedZoneLinks.Add(link);
        }
    }

    private void OpenWays()
    {
        foreach (var link in traversedZoneLinks) TeleportManager.Instance.SetEnabledStateOfLink(link, true);
        traversedZoneLinks.Clear();
    }

    private void Point_OnAttached(AttachPoint point, Attachment attachment)
    {
        if (point.AttachItem.IsBeingRestored) return;

        bool isFull = Array.TrueForAll(attachPoints, static p => p.HasChildren);
        (isFull ? finishCollectSource : bugCollectSource).Play();
        worldItem.Report(isFull ? WorldEvents.CLOSED : WorldEvents.DELIVERED);
    }
}
