using QuillfenVR.Teleportation;
using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>On foot, in a place and on to the next one.</summary>
internal sealed class Walking(DesktopPlayer player)
{
    private const float SecondsAtEdge = 0.5f, SecondsToLookForWay = 4f;
    private const float MostAside = 55f, MostAsideOfFar = 42f, MostAsideOfGate = 30f, MostAsideOfBarrier = 35f; // degrees
    private const float FarthestWalk = 25f, Far = 19f, FarthestGate = 9f; // metres; beyond, one points at a place to get there
    private const float Stride = 0.5f, WayRound = 2f, GateToPlace = 2.5f, LeanReach = 0.65f, LongestBridge = 9f, MostSlope = 0.3f, WadingDepth = 2f;
    private const float LadderReach = 3f, LongestLadder = 4f;
    private const float LapHeight = 0.68f, LapWidth = 0.03f, ChestHeight = 1f, ChestWidth = 0.13f, HeadWidth = 0.42f, FaceWidth = 0.25f; // half as wide; the head has room to see what it stands before

    private const float StepSpeed = 5f, GoingSpeed = 2.4f; // metres a second
    private const float BeforeThing = 0.5f; // metres

    private const float CrouchedEyeHeight = 1.05f;

    private readonly Collider[] aroundPointer = new Collider[32];

    private float secondsAtEdge;
    private Vector2? steppedFrom, stepsTo; // for what opens before the eyes
    private Vector2? goesTo; // for what was clicked
    private bool hasWalkedOn, hasArrived;
    private float lastDeadEnd = float.NegativeInfinity;

    /// <summary>Where the player stands in the play space, to the right and ahead.</summary>
    public Vector2 Feet { get; private set; }

    public float EyesAt { get; private set; } = EyeHeight;

    /// <summary>The player would like to walk on, and has just found that there is no way.</summary>
    public bool IsAtDeadEnd => Time.RealNow < lastDeadEnd + SecondsToLookForWay;

    /// <summary>Goes back to where one arrives: there is room for what opens before the eyes, but not close to a post or in a crab's hole. False on the way there.</summary>
    public bool StepsBack()
    {
        if (Feet == Vector2.Zero) return true;

        steppedFrom ??= Feet;
        stepsTo = Vector2.Zero;
        return false;
    }

    /// <summary>Goes to where the player stood before that, unless they have walked on since.</summary>
    public void StepForth()
    {
        if (steppedFrom is { } place) (stepsTo, steppedFrom) = (place, null);
    }

    /// <summary>On the way to what was clicked.</summary>
    public bool GoesThere => goesTo is not null;

    /// <summary>Whoever clicks at something out of reach that lies in the same place goes there. False where that leads no nearer.</summary>
    public bool GoesTo(Vector3 thing)
    {
        if (!LeadsTo(thing)) return false;

        goesTo = PlaceBefore(thing);
        return true;
    }

    /// <summary>From somewhere in this place, the player could bend down to it.</summary>
    public bool LeadsTo(Vector3 thing)
    {
        var before = PlaceBefore(thing);
        return Vector2.Distance(before, Feet) > Arrived
            && !player.StandsStill
            && Vector3.Distance(thing, new(before.x, ChestHeight, before.y)) < Reach + MostLean;
    }

    private Vector2 PlaceBefore(Vector3 thing)
    {
        var there = new Vector2(thing.x, thing.z);
        var before = Vector2.MoveTowards(there, Feet, BeforeThing);
        return new(Math.Clamp(before.x, -player.PlaySpace.x, player.PlaySpace.x), Math.Clamp(before.y, -player.PlaySpace.y, player.PlaySpace.y));
    }

    private void GoOn(float seconds)
    {
        if (goesTo is not { } there) return;

        var next = Past(Vector2.MoveTowards(Feet, there, GoingSpeed * seconds));
        if (next == Feet || player.Hand.Held != null) goesTo = null;
        Feet = next;
    }

    /// <summary>Whoever has come to what waits for their face, say, walks on past it only with the next step.</summary>
    public void Stay() => hasArrived = true;

    /// <summary>A walk about the room doesn't carry over to another place.</summary>
    public void Arrive() => (Feet, steppedFrom, stepsTo, goesTo) = (Vector2.Zero, null, null, null);

    private bool IsSteppingBack => steppedFrom is not null && stepsTo is not null;

    private void Step(Vector2 walk, float seconds)
    {
        if (walk != Vector2.Zero) steppedFrom = stepsTo = goesTo = null;
        GoOn(seconds);
        if (stepsTo is not { } place) return;

        Feet = Vector2.MoveTowards(Feet, place, StepSpeed * seconds);
        if (Feet == place) stepsTo = null;
    }

    /// <summary>What keys or a stick say: to the right, and ahead.</summary>
    public Vector2 Steps => player.Controls.walk.Value2D + new Vector2(player.Controls.right.Value - player.Controls.left.Value, player.Controls.ahead.Value - player.Controls.back.Value);

    public void Walk(float seconds)
    {
        var step = new Vector3(Steps.x, 0f, Steps.y);
        if (step.LengthSquared > 1f) step = step.Normalized;
        bool crouches = player.Controls.crouch.IsDown;
        if (player.Steering.Steered is { } pilot)
        {
            pilot.Go(new(step.x, step.z), isFast: crouches, seconds);
            (step, crouches) = (default, false);
        }
        if (player.Steering.Tilt(new(step.x, step.z)) || player.Levers.Push(player.Heading * step)) step = default;
        // Who has arrived somewhere stands there until the next step.
        hasWalkedOn &= step != default;
        hasArrived &= step != default;
        if (player.StandsStill || IsSteppingBack || player.Pairs.IsOnPoles || player.Posing.IsPosing || hasWalkedOn) step = default;
        Step(new(step.x, step.z), seconds);
        step = player.Heading * step * (player.Controls.walkSpeed * seconds);
        var wanted = Feet + new Vector2(step.x, step.z);
        if (step != default) Feet = Past(new(Math.Clamp(wanted.x, -player.PlaySpace.x, player.PlaySpace.x), Math.Clamp(wanted.y, -player.PlaySpace.y, player.PlaySpace.y)));
        WalkOn(step, isAtEdge: step != default && !hasArrived && Vector2.Distance(Feet, wanted) > step.Length * 0.7f);
        float height = crouches ? CrouchedEyeHeight : EyeHeight;
        EyesAt = Maths.Lerp(EyesAt, height, 1f - MathF.Exp(-9f * seconds));
    }

    /// <summary>Along a railing or a wall, not through it. Over the edge of a table the player can lean.</summary>
    private Vector2 Past(Vector2 wanted)
    {
        if (!IsInTheWay(wanted)) return wanted;

        var aside = new Vector2(wanted.x, Feet.y);
        if (!IsInTheWay(aside)) return aside;

        var ahead = new Vector2(Feet.x, wanted.y);
        return IsInTheWay(ahead) ? Feet : ahead;

        bool IsInTheWay(Vector2 place) => Meets(place, LapHeight, ChestHeight, LapWidth) || Meets(place, ChestHeight, ChestHeight, ChestWidth)
            || Meets(place, EyesAt, EyesAt, HeadWidth) || Meets(place, EyesAt, EyesAt, FaceWidth);

        // Who stands at a counter already still doesn't walk into the wall behind it.
        bool Meets(Vector2 place, float from, float to, float width) => IsSolid(place, from, to, width) && !IsSolid(Feet, from, to, width);
    }

    private bool IsSolid(Vector2 place, float from, float to, float width)
    {
        bool isHead = from == EyesAt;
        int count = Physics.OverlapCapsule(player.Origin.ToWorldPoint(new(place.x, from, place.y)), player.Origin.ToWorldPoint(new(place.x, to, place.y)), width, aroundPointer, Touchable);
        for (int i = 0; i < count; i++)
            if ((StandsFirm(aroundPointer[i]) || (isHead && IsDoor(aroundPointer[i])))
                && aroundPointer[i].SceneObject.Layer != HandleOnly) return true;
        return false;
    }

    /// <summary>A door stays in its place, as does a mirror that slides, or a board that turns.</summary>
    private static bool IsDoor(Collider thing) => thing.Body.TryGet(out LimitedIndirectGrabbableController _);

    private static bool StandsFirm(Collider thing) =>
        thing.Body is null
        || (thing.Body.IsKinematic && thing.GetAbove<IStandsInTheWay>() is not null);

    /// <summary>Who goes on walking at the edge of a place comes to the next one that way, but not with a lever in the hand.</summary>
    private void WalkOn(Vector3 step, bool isAtEdge)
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
