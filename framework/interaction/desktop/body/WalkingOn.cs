using QuillfenVR.Teleportation;
using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>Who goes on walking at the edge of a place comes to the next one that way.</summary>
internal sealed class WalkingOn(DesktopPlayer player)
{
    private const float SecondsAtEdge = 0.5f, SecondsToLookForWay = 4f;
    private const float MostAside = 55f, MostAsideOfFar = 42f, MostAsideOfGate = 30f, MostAsideOfBarrier = 35f; // degrees
    private const float FarthestWalk = 25f, Far = 19f, FarthestGate = 9f; // metres; beyond, one points at a place to get there
    private const float Stride = 0.5f, WayRound = 2f, GateToPlace = 2.5f, LeanReach = 0.65f, LongestBridge = 9f, MostSlope = 0.3f, WadingDepth = 2f;
    private const float LadderReach = 3f, LongestLadder = 4f;

    private float secondsAtEdge;
    private bool hasWalkedOn;
    private float lastDeadEnd = float.NegativeInfinity;

    /// <summary>The player would like to walk on, and has just found that there is no way.</summary>
    public bool IsAtDeadEnd => Time.RealNow < lastDeadEnd + SecondsToLookForWay;

    /// <summary>Who has arrived somewhere stands there until the next step.</summary>
    public bool StaysThere(Vector3 step) => hasWalkedOn &= step != default;

    /// <summary>Not with a lever in the hand.</summary>
    public void Walk(Vector3 step, bool isAtEdge)
    {
        secondsAtEdge = isAtEdge && !player.Levers.IsHeld ? secondsAtEdge + Time.RealDelta : 0f;
        if (secondsAtEdge < SecondsAtEdge) return;

        var next = FindFootOfLadder() ?? FindNextPlace(player.Origin.ToWorldDirection(step));
        hasWalkedOn = next is not null && TeleportManager.Instance.Teleport(next, instant: false) is not null;
        if (!hasWalkedOn) lastDeadEnd = Time.RealNow;
    }

    /// <summary>
    /// It may lie aside; but to another scene, or over a footbridge, one walks on purpose: straight, and with open eyes.
    /// With something in between, a gate is hardly what the player walks to; and over the counter before them, they only lean.
    /// </summary>
    private TeleportZone FindNextPlace(Vector3 way)
    {
        if (IsBehindBarrier(way.Normalized * FarthestGate)) return null;

        bool looksAhead = Vector3.Angle(way, player.Origin.ToWorldDirection(player.Heading * Vector3.Forward)) < MostAside;
        TeleportZone next = null;
        float least = float.PositiveInfinity;
        var zones = TeleportManager.Instance.GetReachableZones();
        foreach (var zone in zones)
        {
            var there = MathUtils.SetY(zone.Position - player.Origin.Position, 0f);
            bool isGate = IsGate(zone);
            if (there.Length > (isGate ? FarthestGate : FarthestWalk) || IsBehindBarrier(there)) continue;

            if (isGate && (StandsBesidePlace(zone) || IsBarred(player.Origin.Position, zone.Position, LeanReach))) continue;

            float detour = isGate && IsBarred(player.Origin.Position, zone.Position, there.Length - Stride) ? WayRound : 1f;
            float aside = Vector3.Angle(way, there) * detour, effort = there.Length * detour * (1f + (aside / MostAside));
            bool isStraight = looksAhead && aside < MostAsideOfGate;
            if (aside < (there.Length < Far ? MostAside : MostAsideOfFar)
                && (isStraight || !isGate)
                && effort < least
                && HasWayTo(zone.Position, isStraight))
            {
                (next, least) = (zone, effort);
            }
        }
        return next;

        static bool IsGate(TeleportZone zone) => zone.PointType == TeleportZone.TeleportPointTypes.SceneLink;

        // To where one comes first.
        bool StandsBesidePlace(TeleportZone gate) => zones.Any(z => !IsGate(z) && Vector3.Distance(z.Position, gate.Position) < GateToPlace);
    }

    /// <summary>Beyond lava, say, or a gate, that the player has yet to find a way past.</summary>
    private static bool IsBehindBarrier(Vector3 way)
    {
        var (manager, here) = (TeleportManager.Instance, TeleportManager.Instance.CurrentZone);
        foreach (var link in manager.AllLinks)
        {
            if (!link.GoesTo(here.TeleportZoneData) || manager.IsLinkBetweenZonesActive(link.ZoneA, link.ZoneB)) continue;

            var there = manager.GetZoneByData(link.ZoneA == here.TeleportZoneData ? link.ZoneB : link.ZoneA);
            if (there == null || MathF.Abs(there.Position.y - here.Position.y) > ChestHeight) continue; // up there one climbs

            var closed = MathUtils.SetY(there.Position - here.Position, 0f);
            if (closed.Length < MathF.Min(way.Length, FarthestGate) && Vector3.Angle(way, closed) < MostAsideOfBarrier) return true;
        }
        return false;
    }

    /// <summary>From a perch, every step leads down.</summary>
    private TeleportZone FindFootOfLadder()
    {
        foreach (var zone in TeleportManager.Instance.GetReachableZones())
        {
            var way = zone.Position - player.Origin.Position;
            if (way.y < -ChestHeight && way.y > -LongestLadder && MathUtils.SetY(way, 0f).Length < LadderReach) return zone;
        }
        return null;
    }

    /// <summary>One can walk there: over ground, and over water as far as a footbridge leads; not up a wall, nor over a counter into the sea.</summary>
    private bool HasWayTo(Vector3 place, bool crossesWater)
    {
        var from = player.Origin.Position;
        float length = Vector3.Distance(from, place), climb = MathF.Abs(place.y - from.y), overWater = 0f;
        if (climb > length * MostSlope) return false;

        for (float walked = Stride; walked < length && overWater < LongestBridge; walked += Stride)
        {
            var over = MathUtils.SetY(Vector3.Lerp(from, place, walked / length), MathF.Max(from.y, place.y) + ChestHeight);
            bool isGround = Physics.Raycast(over, Vector3.Down, out _, ChestHeight + climb + WadingDepth, Touchable);
            if (!isGround && overWater == 0f && (!crossesWater || IsBarred(from, place, walked))) return false;

            overWater = isGround ? 0f : overWater + Stride;
        }
        return overWater < LongestBridge;
    }

    private static bool IsBarred(Vector3 from, Vector3 to, float metres) =>
        Physics.Raycast(from + (Vector3.Up * LapHeight), MathUtils.SetY(to - from, 0f), out var bar, metres, Touchable & ~(1 << HandleOnly))
        && bar.Body is null;
}
