using QuillfenVR.Teleportation;
using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>Signposts and gates are ways too: a click leads there.</summary>
internal sealed class Signposts(DesktopPlayer player)
{
    private const float FarthestSign = 20f, SignToZone = 1.1f; // metres
    private const float SecondsToOpen = 0.15f;

    private Collider look;
    private TeleportZone shown;

    /// <summary>Where the sign under the pointer leads; null for none.</summary>
    public TeleportZone Meant { get; private set; }

    /// <summary>A click leads there, unless somebody stands before them, and is no wave to who stands beside them.</summary>
    public void Point()
    {
        bool isFree = player.Hand.Held == null && player.Travelling is { HasLookedAround: true, IsChoosing: false };
        bool isAtRest = Time.RealNow > player.View.LastPush + SecondsToOpen;
        if (!isFree) Meant = null;
        else if (player.Hand.Guide.Wanted == null && !player.Hand.Interaction.IsCurrClosestGrabbleItem) Meant = FindSign();
        else Meant = isAtRest && player.Walking.Steps == Vector2.Zero ? shown : null; // as a door opens, it may bring what lies on it under the pointer
        if (Meant != shown) Show(isAtRest ? Meant : null);
        if (Meant && player.Controls.grab.WentDown && !player.GoingOn.IsForLeverAgain && !Panel.HasMouse) TeleportManager.Instance.Teleport(Meant, instant: false);
    }

    /// <summary>Only to who rests the pointer there: a door that opened for who passes would take along what they reach for on its shelf.</summary>
    private void Show(TeleportZone zone)
    {
        if (shown == zone) return;

        if (shown) shown.StopFocus();
        if (zone) zone.StartFocus(activeLink: true);
        shown = zone;
    }

    /// <summary>Where the door, gate or sign under the pointer leads; null for none.</summary>
    public TeleportZone FindSign()
    {
        var ray = player.Pointing.Ray;
        if (!player.FindSurface(ray.origin, ray.direction, out var hit, FarthestSign, Hittable) || hit.Collider.GetAbove<HighlightModel>() is null) return null;

        var scenery = hit.Collider.GetAbove<TeleportScenery>();
        if (scenery == null && !hit.Collider.SceneObject.IsStatic) return null;
        if (hit.Collider == look && Meant) return Meant;

        look = hit.Collider;
        return scenery is { Target: { } target } && TeleportManager.Instance.CanReach(target) && !IsShut(scenery, target) ? target
            : TeleportManager.Instance.FindWayOutAt(player.Origin.ToWorldPoint(hit.Point), SignToZone);
    }

    /// <summary>For who goes there and stands before it, and so for who sees it from afar.</summary>
    private static bool IsShut(TeleportScenery way, TeleportZone target)
    {
        var teleports = TeleportManager.Instance;
        var before = teleports.GetNearestZoneInRegisteredNetworks(way.Transform.Position);
        return teleports.CanReach(before) && teleports.DoesLinkExistBetweenZones(before, target) && !teleports.IsLinkBetweenZonesActive(before, target);
    }
}
