using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>A flick of the mouse throws: to where the player pointed before it, or is pointing now.</summary>
internal sealed class Throwing(DesktopPlayer player)
{
    /// <summary>Nearer, a thing is put down.</summary>
    public const float NearestAim = 1.6f;

    private const float GentleThrow = 5f, HardThrow = 10f, FastestThrow = 12f; // m/s
    private const float FlickFrom = 1.8f, LightestFlick = 0.5f, HardestFlick = 6f; // half pictures a second
    private const float LeastRiseOfFlick = 0.8f; // for each push to the side: few flick straight up
    private const float FarthestAim = 15f, NearestTarget = 1f, LeastRise = 0.35f;
    private const float AimedAtWithin = 9f; // degrees
    private const float ThickestTarget = 0.3f; // metres
    private const float ShortestToss = 0.2f, LongestToss = 1.5f, SecondsOfToss = 0.45f; // metres, from the hand
    private const float SecondsOfLob = 0.8f, FarthestLob = 5f, FarthestIntoWater = 3f, BehindWall = 0.1f; // metres
    private const float FarthestMeant = 4f; // metres, from the eyes

    private const float SwingAhead = 0.12f; // metres
    private const float AsideOfFlick = 1.2f; // for each metre ahead
    private const int LobsAlongFlick = 3;

    private const float LongestFlick = 0.35f, SteadyAfterFlick = 0.3f, LateRelease = 0.1f; // seconds

    private readonly Collider[] inTheWay = new Collider[32];
    private readonly Collider[] aroundPointer = new Collider[32];

    private Ray aimBeforeFlick; // in the play space
    private Vector2 pastEdge; // how far the flick has gone out of the picture: the eyes don't turn after it
    private Vector3? swungFrom; // where the hand was before the flick
    private float hardestFlick, flickSince, lastFlick = float.NegativeInfinity, thrownAt = float.NegativeInfinity;

    /// <summary>A flick that throws doesn't turn the eyes.</summary>
    public bool IsSteady => Time.RealNow < lastFlick + SteadyAfterFlick;

    /// <summary>Whoever lets go a moment after the flick still means it. Whoever slows down first puts the thing down.</summary>
    public bool IsThrowing => Time.RealNow < lastFlick + LateRelease;

    /// <summary>Who looks after what has just left the hand doesn't reach for it.</summary>
    public bool HasThrown => Time.RealNow < thrownAt + SteadyAfterFlick && !player.Controls.grab.IsDown;

    public void NoteRelease()
    {
        if (IsThrowing) thrownAt = Time.RealNow;
    }

    public void NoteFlick(Vector2 beyond)
    {
        if (!IsSteady) (aimBeforeFlick, hardestFlick, pastEdge) = (player.Pointing.Ray, 0f, Vector2.Zero);
        pastEdge += beyond;
        hardestFlick = MathF.Max(hardestFlick, player.View.Speed.y);
        bool couldThrow = player.Hand.Held == null ? player.Clicks.IsRelieved && player.Controls.grab.IsDown // also what a host has just taken
            : !player.PuttingDown.HasLetGo && (!IsTethered(player.Hand.Held) || Swings(player.Hand.Held));
        float least = MathF.Max(LeastFlick(player.Hand.Held), MathF.Abs(player.View.Speed.x) * LeastRiseOfFlick);
        if (!couldThrow || player.View.Speed.y <= least) flickSince = Time.RealNow;
        else lastFlick = Time.RealNow < flickSince + LongestFlick ? Time.RealNow : float.NegativeInfinity; // who goes on pushing wants to look there

        // A flick up from below a target means it.
        if (IsThrowing
            && !IsAtSomebody(aimBeforeFlick)
            && FindTarget(aimBeforeFlick, NearestTarget) is null
            && FindTarget(new(player.Eyes, player.Sight(player.View.Pointer + pastEdge)), NearestTarget) is { } target)
        {
            aimBeforeFlick = target;
        }
    }

    /// <summary>The pointer leaves the target, but the hand goes ahead at it: lifted over that, it would throw down on it.</summary>
    public bool Swing(DesktopHand hand, float seconds)
    {
        if (!IsThrowing || (swungFrom is null && !IsMeantForFar(aimBeforeFlick)))
        {
            swungFrom = null;
            return false;
        }
        swungFrom ??= hand.Position;
        hand.Follow(swungFrom.Value + (aimBeforeFlick.direction * SwingAhead), hand.Rotation, seconds);
        return true;
    }

    /// <summary>Off a table, a thing is only lifted, and comes along at once.</summary>
    private bool IsMeantForFar(Ray sight) =>
        FindTarget(sight, NearestTarget) is not null
        || !player.FindSurface(sight.origin, sight.direction, out _, NearestAim);

    /// <summary>Whoever only lifted a thing quickly has it there as quickly; in half pictures a second.</summary>
    public float Haste => IsSteady ? hardestFlick : 0f;

    private bool IsAtSomebody(Ray sight) =>
        player.FindSurface(sight.origin, sight.direction, out var hit, FarthestAim, Hittable)
        && Greeting.IsHost(hit);

    /// <summary>How the held thing flies if the hand lets go now; null where the hand's own motion tells. It
    /// still moves while the mouse doesn't: then the thing is only put down.</summary>
    public Vector3? FindThrow(DesktopHand hand, in Aim aim)
    {
        if (hand.Held is not PickupableItem held || (IsTethered(held) && !(IsThrowing && Swings(held)))) return null;
        if (player.PuttingDown.HasLetGo) return Vector3.Zero; // the mouse is on its way to the next thing
        if (!IsThrowing) return player.View.Speed.Length < MovedOnPurpose ? FindToss(hand, aim) ?? Vector3.Zero : FindThrowAside(held);

        if (FindLob(held) is { } lob) return lob;

        float speed = SpeedOf(hardestFlick);
        if (held.Get<IThrownUp>() is not null) return Vector3.Up * speed;
        if (Swings(held)) return (SpotBeforeFlick - held.PhysicsItem.PrimaryRigidbody.WorldCenterOfMass).Normalized * speed;
        if (held.Get<IFlipped>() is not null
            && player.FindSurface(aimBeforeFlick.origin, aimBeforeFlick.direction, out var floor, FarthestLob, Hittable)
            && floor.Normal.y > MostlyUp)
        {
            return Arc(player.Origin.ToWorldPoint(floor.Point) - held.Transform.Position, IFlipped.Seconds);
        }

        var thrown = FindWay(held, player.Pointing.Ray.direction) * speed;
        if ((FindRing(aimBeforeFlick) ?? FindAim(aimBeforeFlick, 1f) ?? FindRing(player.Pointing.Ray) ?? FindAim(player.Pointing.Ray, MostlyUp)) is { } target)
            thrown = Vector3.ClampLength(
                PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(
                    held.Transform.Position, target, 0f, IGlides.GravityOn(held), speed, out _),
                FastestThrow);
        return HandTrackingController.ApplyAimAssist(held.PhysicsItem, thrown);
    }

    /// <summary>What the pointer was on, in the world.</summary>
    private Vector3 SpotBeforeFlick => player.Origin.ToWorldPoint(
        player.FindSurface(aimBeforeFlick.origin, aimBeforeFlick.direction, out var struck) ? struck.Point
        : aimBeforeFlick.origin + (aimBeforeFlick.direction * FarthestSight));

    /// <summary>Paper planes go off at a touch.</summary>
    private static float LeastFlick(GrabbableItem held) =>
        held == null ? FlickFrom : FlickFrom * MathF.Max(IGlides.WeightOf(held), LightestFlick);

    private static float SpeedOf(float flick) => Maths.Lerp(GentleThrow, HardThrow, Maths.InverseLerp(FlickFrom, HardestFlick, flick));

    /// <summary>The direction of a throw in the world. It leads a little up: the heavier the thing, the more.</summary>
    private Vector3 FindWay(PickupableItem held, Vector3 way) =>
        player.Origin.ToWorldDirection(MathUtils.SetY(way, MathF.Max(way.y, LeastRise * IGlides.WeightOf(held))).Normalized);

    /// <summary>The hand has hardly set out when somebody flicks a thing aside and lets go.</summary>
    private Vector3? FindThrowAside(PickupableItem held)
    {
        var flick = player.View.Speed;
        if (flick.Length < LeastFlick(held)
            || flick.y < -MathF.Abs(flick.x)
            || flick.y > MathF.Abs(flick.x) * LeastRiseOfFlick)
        {
            return null;
        }

        float aside = flick.x - (MathF.CopySign(MathF.Max(0f, flick.y), flick.x) / LeastRiseOfFlick);
        return FindWay(held, player.Pointing.Ray.direction + (player.HeadRotation * Vector3.Right * (AsideOfFlick * aside / flick.Length))) * SpeedOf(flick.Length);
    }

    /// <summary>On a rope's end: it can't rise in an arc, and flies straight at what is meant.</summary>
    private static bool Swings(GrabbableItem held) =>
        held.Get<BodyLink>() is { ConnectedBody: { } end }
        && end.GetAbove<Rope>() is not null;

    /// <summary>A throw would go to a target, which is too far off to put anything there by hand.</summary>
    public bool IsAimedAtTarget(in Aim aim) => FindTarget(new(aim.Eye, aim.Way), NearestAim) is not null;

    public bool PointsAtTarget => FindTarget(player.Pointing.Ray, NearestAim) is not null;

    /// <summary>Loose things in reach that a ball is for, such as a pile of tins. One of them is put back onto the others.</summary>
    public bool IsAimedAtSkittles(DesktopHand hand, in Aim aim) =>
        aim.Touches
        && IsLoose(aim.Hit.Body)
        && hand.Held.Transform.Parent != aim.Hit.Body.Transform.Parent
        && FindTarget(new(aim.Eye, aim.Way), NearestTarget) is not null;

    /// <summary>The line of sight to the target right beside this one.</summary>
    private Ray? FindTarget(Ray sight, float nearest) =>
        FindMiddle(sight, nearest) is { } middle ? new(sight.origin, (middle - sight.origin).Normalized) : null;

    /// <summary>The middle of the target right beside a line of sight, in the play space.</summary>
    private Vector3? FindMiddle(Ray sight, float nearest)
    {
        var (eye, way) = (player.Origin.ToWorldPoint(sight.origin), player.Origin.ToWorldDirection(sight.direction));
        var targets = ThrowTarget.Targets;
        float least = AimedAtWithin;
        Vector3? found = null;
        for (int i = 0; i < targets.Count; i++)
        {
            var there = targets[i].Transform.Position - eye;
            float aside = Vector3.Angle(way, there);
            if (there.Length > nearest
                && there.Length < FarthestAim
                && aside < least)
            {
                (least, found) = (aside, player.Origin.ToLocalPoint(targets[i].Transform.Position));
            }
        }
        return found;
    }

    /// <summary>Whoever throws through a ring doesn't mean what is seen behind it; but who points at the last tin of a pile means that.</summary>
    private Vector3? FindRing(Ray sight)
    {
        if (FindMiddle(sight, NearestTarget) is not { } middle) return null;

        var way = middle - sight.origin;
        if (player.FindSurface(sight.origin, sight.direction, out var seen, way.Length + ThickestTarget, Hittable)
            && IsLoose(seen.Body))
        {
            return null;
        }

        return player.FindSurface(sight.origin, way.Normalized, out _, way.Length + ThickestTarget, Hittable) ? null : player.Origin.ToWorldPoint(middle);
    }

    /// <summary>What a line is cast at: something that swims, also below the water's surface, else the surface.</summary>
    public (Vector3 Place, Vector3 Velocity) FindFarMark(Ray sight)
    {
        var (from, way) = (sight.origin, sight.direction);
        var place = player.Shooting.FindMark(player.Origin.ToLocalDirection(way));
        float distance = Vector3.Distance(from, place), least = ThumbWidth;
        place = FindWater(sight, distance) ?? place;

        var velocity = Vector3.Zero;
        int count = Physics.OverlapCapsule(from + (way * NearestAim), from + (way * distance), ThumbWidth * distance, inTheWay, Hittable);
        for (int i = 0; i < count; i++)
        {
            if (!CanBeFished(inTheWay[i].Body) || player.IsHeld(inTheWay[i]) || inTheWay[i].Bounds.Size.Length > LargestMeant) continue;

            var seen = inTheWay[i].Bounds.center - from;
            float aside = Vector3.ProjectOnPlane(seen, way).Length / seen.Length;
            if (aside < least) (least, place, velocity) = (aside, inTheWay[i].Bounds.center, inTheWay[i].Body.Velocity);
        }
        return (place, velocity);
    }

    /// <summary>Where a line of sight, in the world, meets a water's surface from above.</summary>
    private static Vector3? FindWater(Ray sight, float distance) =>
        Physics.Raycast(sight.origin, sight.direction, out var water, distance, Water, triggers: true)
        && water.Collider.GetAbove<BuoyancyFluidArea>() is { } area
        && area.SurfaceHeight < sight.origin.y
            ? sight.origin + (sight.direction * ((area.SurfaceHeight - sight.origin.y) / sight.direction.y)) : null;

    /// <summary>A hook can catch it: what lies loose, and what swims along a way of its own.</summary>
    private static bool CanBeFished(Body body) => IsLoose(body) || (body is not null && body.TryGet<PickupableItem>(out _));

    /// <summary>Into water, or where throwing is meant; null for anything else.</summary>
    private Vector3? FindToss(DesktopHand hand, in Aim aim)
    {
        if (player.PuttingDown.HasLetGo || player.Taken.IsUnmoved(aim) || StaysInAir(hand.Held)) return null;

        if (hand.Held.Get<ISwims>() is not null
            && player.Greeting.FindHostBefore(aim) is null
            && (FindFarWater(hand.Held.Transform.Position) ?? (FindWaterBehind(aim) - hand.Held.Transform.Position)) is { } far)
        {
            return Arc(far, SecondsOfLob);
        }

        var meant = FindMeantThrow(aim);
        var target = meant ?? FindWater(player.LineOfSight, aim.Touches ? Vector3.Distance(aim.Eye, aim.Hit.Point) : FarthestSight);
        if (target is not { } place) return null;

        var way = place - hand.Held.Transform.Position;
        return meant is not null || (way.Length < LongestToss && MathUtils.SetY(way, 0f).Length > ShortestToss) ? Arc(way, SecondsOfToss) : null;
    }

    /// <summary>The way to water out of reach that the player points at; only a part of it to a far shore, if there is water, too.</summary>
    private Vector3? FindFarWater(Vector3 from)
    {
        if (FindOpenWater(player.LineOfSight) is not { } water) return null;

        var way = water - from;
        if (way.Length < LongestToss) return null;

        way = MathUtils.SetY(Vector3.ClampLength(MathUtils.SetY(way, 0f), FarthestIntoWater), way.y);
        return FindOpenWater(new(MathUtils.SetY(from + way, from.y), Vector3.Down)) is null ? null : way;
    }

    /// <summary>Whoever lets go of what swims before a wall or sign that stands in the water doesn't mean that.</summary>
    public bool IsBeforeWallInWater(GrabbableItem held, in Aim aim) => held.Get<ISwims>() is not null && FindWaterBehind(aim) is not null;

    private Vector3? FindWaterBehind(in Aim aim) =>
        aim.Touches && MathF.Abs(aim.Hit.Normal.y) < MostlyUp ? FindOpenWater(new(player.Origin.ToWorldPoint(aim.Hit.Point + (aim.Way * BehindWall)), Vector3.Down)) : null;

    /// <summary>With nothing before it.</summary>
    private Vector3? FindOpenWater(Ray sight)
    {
        bool ends = player.FindSurface(player.Origin.ToLocalPoint(sight.origin), player.Origin.ToLocalDirection(sight.direction), out var behind, FarthestAim);
        return FindWater(sight, ends ? behind.Distance : FarthestAim);
    }

    /// <summary>Into what the player pointed at, or first came to with the flick, or was about to.</summary>
    private Vector3? FindLob(PickupableItem held)
    {
        var flick = (player.Pointing.Ray.direction - aimBeforeFlick.direction) / LobsAlongFlick;
        for (int i = 0; i <= LobsAlongFlick + 1; i++)
            if (FindLob(held, new(aimBeforeFlick.origin, (aimBeforeFlick.direction + (flick * i)).Normalized)) is { } lob) return lob;
        return null;
    }

    /// <summary>Into a basket or a bin, from above, and not against its side.</summary>
    private Vector3? FindLob(PickupableItem held, Ray sight)
    {
        if (!player.FindSurface(sight.origin, sight.direction, out var hit, FarthestLob, Hittable)
            || hit.Distance < NearestAim
            || !player.Hollows.Find(hit, held.PhysicsItem, out var opening))
        {
            return null;
        }

        return Arc(player.Origin.ToWorldPoint(opening) - held.Transform.Position, SecondsOfLob);
    }

    private static Vector3 Arc(Vector3 way, float seconds) => (way / seconds) - (Physics.Gravity * (seconds * 0.5f));

    /// <summary>Where the pointer is on something that says that the held thing is thrown into it.</summary>
    public Vector3? FindMeantThrow(in Aim aim)
    {
        if (!player.FindSurface(aim.Eye, aim.Way, out var ground, FarthestMeant)) return null;

        var place = player.Origin.ToWorldPoint(ground.Point);
        int count = Physics.OverlapSphere(place, ThumbWidth, aroundPointer, triggers: true);
        for (int i = 0; i < count; i++)
            if (aroundPointer[i].TryGet(out MeansThrow sign) && sign.IsMeantFor(player.Hand.Held.WorldItem)) return sign.PlaceFor(place);
        return null;
    }

    /// <summary>What lies within an arm's reach is where the thing was taken, and not where it should go; unless it is somebody, or there to be hit.</summary>
    /// <param name="levelest">Who flicks over the ground means what is farther away.</param>
    private Vector3? FindAim(Ray sight, float levelest)
    {
        if (!player.FindSurface(sight.origin, sight.direction, out var hit, FarthestAim, Hittable) || hit.Normal.y > levelest) return null;

        // The table before a pile of tins isn't meant.
        var place = hit.Distance > NearestAim || Greeting.IsHost(hit) ? hit.Point
            : FindMiddle(sight, NearestTarget) is { } middle ? hit.Normal.y > MostlyUp && !IsLoose(hit.Body) ? middle : hit.Point : (Vector3?)null;
        return place is { } there ? player.Origin.ToWorldPoint(there) : null;
    }
}
