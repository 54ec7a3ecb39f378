using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>Where there is room for what the hand puts down: on a table, on another thing, or beside that.</summary>
internal sealed class RoomFinder(DesktopPlayer player)
{
    public const float MostOverEdge = 0.7f; // of half its width
    public const float LowestRim = 0.005f; // metres, for a bottle to tip over
    public const float LowestTable = 0.3f, HighestFront = 0.7f; // metres
    private const float BetweenRings = 0.04f, FirstSeed = 0.05f, GoldenAngle = 137.5f;
    private const int Seeds = 400, FarSeeds = 1600; // as far as a metre away, and two
    private const float InPicture = 0.9f, BelowPicture = 1.4f; // of half its height: a slight nod shows what is below it
    private const float FootOfTable = 0.15f; // metres, from its post
    private const float SecondChoice = 15f, LastChoice = 90f; // as bad as looking so many degrees farther down
    private const float BelowHolder = 0.35f; // metres: what hangs on a wheel or stands in a rack has nothing else beside it
    private const float Slender = 3f, StraightDown = -20f; // height for its depth; for each metre ahead
    private const float Level = 0.9f, QuiteLevel = 0.985f; // the height of a normal: off what is steeper, a cookie slides; an egg rolls, and a full carafe tips over
    private const float RoomToRoll = 0.08f; // metres to all sides
    private const float Steepest = 0.2f; // rise for each metre, under what would tip over
    private const float OnEnd = 0.98f; // how far up a stick points, at least, that could fall to any side

    private readonly Collider[] inTheWay = new Collider[32];
    private readonly RayHit[] under = new RayHit[48];

    private Vector3? laidAlong; // where a long tool will point; null for straight ahead
    private Quaternion aside = Quaternion.Identity; // from how the hand holds it

    /// <summary>Something will lie there that the other hand still holds. In the play space.</summary>
    public Bounds? Kept { get; set; }

    /// <summary>How the held thing will be turned, in the play space. What stood before stands again, as a party popper; a tool lies
    /// on the side on which it lay; and a leaflet or a photo lies flat, however the hand took it. So does what has no foot, as a lollipop.</summary>
    public Quaternion Turn
    {
        get
        {
            var held = player.Hand.Held;
            var turn = aside * player.TurnOf(player.Hand, Way) * player.Hand.Interaction.TurnInGrip;
            if (player.Taken.HasStood || player.PuttingDown.IsForBed) turn = Quaternion.FromTo(turn * Vector3.Up, Vector3.Up) * turn;
            if (player.PuttingDown.IsForBed) return turn;
            if (!IsAimed(held)) return player.HasToLieDown(player.Hand) ? LaidDown(turn) : LaidOpen(held.PhysicsItem, turn, player.Heading);
            if (player.Taken.HasStood) return turn;

            var (size, face) = (held.PhysicsItem.LocalBounds.extents, turn * Vector3.Forward);
            if (IsStick(size)) return LaidFlat(turn, size);
            if (player.Taken.Lain is { } lain)
            {
                var top = turn * (lain.Inverse * Vector3.Up); // turned about as well, it would sweep its neighbours away
                return Quaternion.FromTo(top, Vector3.Up) * turn;
            }

            bool isLeaflet = size.z < MathF.Min(size.x, size.y) * Thin;
            return isLeaflet ? Quaternion.FromTo(face, face.y < 0f ? Vector3.Down : Vector3.Up) * turn : turn;
        }
    }

    /// <summary>The hand that points with a mallet holds it askew: let go like that, it would roll off a narrow table.</summary>
    private Quaternion LaidFlat(Quaternion turn, Vector3 size)
    {
        var along = turn * LongSideOf(size);
        return Quaternion.FromTo(along, MathF.Abs(along.y) > OnEnd ? player.Heading * Vector3.Forward : MathUtils.SetY(along, 0f)) * turn;
    }

    /// <summary>Its top towards the middle of the view, if it was held upright.</summary>
    private Quaternion LaidDown(Quaternion turn)
    {
        var top = turn * LongSideOf(player.Hand.Held.PhysicsItem.LocalBounds.extents);
        var along = MathF.Abs(top.y) > MostlyUp ? player.Heading * Vector3.Left * player.Hand.SideSign : MathUtils.SetY(top, 0f);
        return Quaternion.FromTo(top, along) * turn;
    }

    /// <summary>A slingshot doesn't stand on its grip, but lies on its face; nor does a pick stand on its point.</summary>
    public Vector3 Way
    {
        get
        {
            if (laidAlong is { } way) return way;

            var (size, level) = (player.Hand.Held.PhysicsItem.LocalBounds.Size, MathUtils.SetY(player.Pointing.Ray.direction, 0f));
            bool wouldStand = size.y > Slender * size.z
                && MathF.Abs((player.TurnOf(player.Hand, level) * player.Hand.Interaction.TurnInGrip * Vector3.Up).y) > MostlyUp;
            return wouldStand ? MathUtils.SetY(level, StraightDown) : level;
        }
    }

    /// <summary>As far below is the floor, also on a slope, and also for what is held over one's head.</summary>
    public static float ToFloor(Vector3 middle) => MathF.Max(EyeHeight, middle.y + KneeHeight);

    /// <summary>It can't be let go before the hand has turned it.</summary>
    public bool IsAside => aside != Quaternion.Identity;

    public void LayStraight() => (laidAlong, aside) = (null, Quaternion.Identity);

    /// <summary>Half of it once it is put down: to the right, up and ahead in the play space.</summary>
    public Vector3 SizeThere(PhysicsItem held) => SizeOf(held, Turn);

    /// <summary>What has no room there as it is held, as a pan with its handle towards the player, is turned.</summary>
    /// <param name="first">The side that is tried first.</param>
    public Aim? FindBeside(PhysicsItem thing, in Aim aim, Vector3 first)
    {
        if (!thing) return null;

        var (middle, taken) = (player.MiddleOf(thing), HalfWidth(thing) + Clearance);
        float depth = thing.Get<AttachItem>() is { HasParent: true } ? BelowHolder : SmallItem;
        return Find(middle, taken, aim, first, depth) ?? Find(middle, taken, aim, first, depth, isTurned: true);
    }

    /// <summary>The nearest place where the held thing has room; null where there is none. Whoever
    /// points into a full tray doesn't mean the table beside it.</summary>
    /// <param name="taken">So far around the middle.</param>
    /// <param name="depth">So far below the middle, at most.</param>
    /// <param name="isTurned">It lies along the table, however it is held.</param>
    public Aim? Find(Vector3 middle, float taken, in Aim aim, Vector3? first = null, float depth = SmallItem, bool isTurned = false)
    {
        if (player.Hand.Held is not PickupableItem { PhysicsItem: { } held }) return null;

        // A long tool is laid along the bench, or across it.
        bool isLong = IsStick(held.LocalBounds.Size) && IsAimed(held);
        ReadOnlySpan<Vector3?> ways = isLong ? [null, Vector3.Left * player.Hand.SideSign, Vector3.Forward] : [null];
        LayStraight();
        if (isTurned) aside = ToTable(held.LocalBounds.extents);
        float width = HalfWidth(held), nearest = taken > 0f ? taken + width : 0f;
        var aroundIt = Rings.Around(first ?? player.Heading * Vector3.Right * player.Hand.SideSign, nearest, BetweenRings, toBothSides: true);
        foreach (bool onMiddle in (ReadOnlySpan<bool>)[false, true])
        {
            foreach (var step in aroundIt)
            {
                var over = middle + step + (Vector3.Up * Clearance);
                if (onMiddle && !IsNearMiddle(ref over)) continue;

                foreach (var way in ways)
                {
                    laidAlong = way;
                    if (!IsFree(over, held, Turn, taken > 0f ? null : aim.Hit.Body, depth, out var ground) || IsBehindFront(over)) continue;
                    if ((taken > 0f || ground.Body == aim.Hit.Body) && IsWithinReach(ground.Point)) return aim with { Touches = true, Hit = ground };
                }
            }
        }
        LayStraight();
        return null;

        // On something narrow, as a little stove, only its middle has room, and that is between the places tried first.
        bool IsNearMiddle(ref Vector3 over)
        {
            if (!player.FindSurface(over + (Vector3.Up * HighestStep), Vector3.Down, out var top, depth + HighestStep) || IsThing(top)) return false;

            var toMiddle = MathUtils.SetY(player.Origin.ToLocalPoint(top.Collider.Bounds.center) - over, 0f);
            over = MathUtils.SetY(over + toMiddle, MathF.Max(over.y, top.Point.y + Clearance));
            return toMiddle.Length < width;
        }

        // As the inside of a closed cupboard.
        bool IsBehindFront(Vector3 over)
        {
            var (from, way) = (MathUtils.SetY(middle, over.y) + (Vector3.Up * Clearance), MathUtils.SetY(over - middle, 0f));
            return taken == 0f
                && player.FindSurface(from, way.Normalized, out var front, way.Length)
                && (ItemAt(front) is { } item ? IsTethered(item) : !IsLoose(front.Body));
        }

        // For what was pointed at the player takes a step, and what is no farther comes within reach with it.
        bool IsWithinReach(Vector3 place)
        {
            var shoulder = player.Shoulder(player.Hand);
            return player.Posture.CanReach(shoulder, place)
                || player.Posture.FindLacking(shoulder, place) < player.Posture.FindLacking(shoulder, middle) + Arrived;
        }
    }

    /// <summary>Turns its longer side along the table, which lies before the player.</summary>
    private Quaternion ToTable(Vector3 size)
    {
        var along = MathUtils.SetY(Turn * (size.x > size.z ? Vector3.Right : Vector3.Forward), 0f);
        return Quaternion.FromTo(along, along.x < 0f ? Vector3.Left : Vector3.Right);
    }

    /// <summary>The nearest room that is no farther than a step away: on a table or what is like one, best in the picture; else on the floor there.</summary>
    /// <param name="but">Not on this.</param>
    public Aim? FindInSight(in Aim aim, AttachItem but = null)
    {
        if (player.Hand.Held is not PickupableItem { PhysicsItem: { } held }) return null;

        var (middle, turn, table) = (player.MiddleOf(held), Turn, default(RayHit?));
        foreach (bool onFloor in (ReadOnlySpan<bool>)[false, true])
        {
            float depth = onFloor ? ToFloor(middle) : middle.y - LowestTable;
            // As the seeds of a sunflower, the places are as close to each other far out as in the middle.
            for (int i = 0; i < Seeds; i++)
            {
                var over = middle + (player.Heading * Quaternion.Euler(0f, i * GoldenAngle, 0f) * Vector3.Forward * (MathF.Sqrt(i) * FirstSeed));
                if (!IsFree(over, held, turn, null, depth, out var ground)
                    || !IsFurniture(ground) // nor a lid, which would throw it off
                    || (but is not null && ground.Collider.GetAbove<AttachItem>() == but)
                    || ground.Collider.GetAbove<MeansSlot>() is not null
                    || player.Posture.FindLacking(player.Shoulder(player.Hand), ground.Point) > MostKneeling
                    || (onFloor && !player.Posture.CanKneelTo(player.Shoulder(player.Hand), ground.Point))
                    || player.Hollows.Find(ground, held, out _)
                    || player.Slots.WouldCatch(ground, held)
                    || IsSwallowedAt(ground.Point, held))
                {
                    continue;
                }
                if (IsInSight(ground.Point + (Vector3.Up * (SizeOf(held, turn).y + Clearance)), BelowPicture)) return aim with { Touches = true, Hit = ground };

                if (!onFloor) table ??= ground;
            }
            if (table is { } top) return aim with { Touches = true, Hit = top };
        }
        return null;
    }

    public bool IsWellInSight(Vector3 place) => IsInSight(place + (Vector3.Up * Clearance), InPicture);

    private bool IsInSight(Vector3 place, float height) =>
        IsInPicture(place, height) && !player.FindSurface(player.Eyes, (place - player.Eyes).Normalized, out _, Vector3.Distance(place, player.Eyes));

    /// <summary>Once the player stands upright again; also behind something.</summary>
    /// <param name="sight">How the player looks; as now unless told.</param>
    public bool IsInPicture(Vector3 place, Quaternion? sight = null) => IsInPicture(place + player.Posture.LeanOfHead, height: 1f, sight);

    private bool IsInPicture(Vector3 place, float height, Quaternion? sight = null)
    {
        var seen = (sight ?? player.HeadRotation).Inverse * (place - player.Eyes);
        float edge = seen.z * player.SlopeOfView;
        return seen.z > 0f && MathF.Abs(seen.y) < edge * height && MathF.Abs(seen.x) < edge * player.Camera.Aspect;
    }

    /// <summary>Of the places where the held thing stands level, is seen whole, and can be taken again with one press from
    /// here, the nearest to where the pointer is, or else to where a hand is held before the eyes.</summary>
    /// <param name="inPicture">Without looking down.</param>
    /// <param name="onTable">Also a step before what is pointed at.</param>
    /// <param name="forLater">For who comes back: also where the least nod shows it, or, rather than at the feet, a step away, half hidden or in a crate.</param>
    public RayHit? FindAtHand(PhysicsItem held, Quaternion turn, bool inPicture, Vector3? pointedAt = null, bool onTable = false, bool forLater = false)
    {
        var (shoulder, eyes) = (player.Shoulder(player.Hand), player.HeadPosition);
        var ahead = player.HeadRotation * Vector3.Forward;
        var meant = pointedAt ?? (forLater ? shoulder + (ahead * Reach) : eyes + (ahead * UsualHold));
        var middle = pointedAt ?? eyes + (player.Heading * Vector3.Forward);
        if (onTable) middle = eyes + Vector3.ClampLength(MathUtils.SetY(middle - eyes, 0f), 1f);
        float farthest = pointedAt is null && !forLater ? MostKneeling : MostStooping;
        var size = SizeOf(held, turn);
        float height = inPicture ? InPicture : float.PositiveInfinity;
        var (found, nearest) = (default(RayHit?), float.PositiveInfinity);
        var scenery = forLater ? FindScenery() : [];
        for (int i = 0; i < (forLater ? FarSeeds : Seeds); i++)
        {
            var aside = Quaternion.Euler(0f, i * GoldenAngle, 0f) * Vector3.Forward * (MathF.Sqrt(i) * FirstSeed);
            var over = MathUtils.SetY(middle + (player.Heading * aside), shoulder.y);
            if (!player.FindSurface(over, Vector3.Down, out var below, EyeHeight)) continue;

            float far = forLater && !inPicture ? Vector3.Angle(below.Point - eyes, ahead) : Vector3.Distance(below.Point, meant);
            if (far >= nearest
                || (onTable && below.Point.y < LowestTable)
                || !IsInPicture(below.Point + (Vector3.Up * Clearance), height)
                || !IsFurniture(below)
                || below.Collider.GetAbove<MeansSlot>() is not null
                || !IsFree(over, held, turn, null, EyeHeight, out var ground)
                || IsSwallowedAt(ground.Point, held)
                || (forLater && IsLostAt(ground.Point)))
            {
                continue;
            }

            var place = ground.Point + (Vector3.Up * Clearance);
            bool isAtHand = IsWithinPress(place);
            if (!isAtHand
                || !IsInSight(place, height)
                || !IsSeen(ground.Point, size, height, sides: 4)
                || (below.Point.y < LowestTable && StandsBesideFoot(below))
                || player.Hollows.Find(ground, held, out _))
            {
                if (!forLater || inPicture || !(isAtHand || IsStepAway(place)) || !IsSeen(ground.Point, size, height, sides: isAtHand ? 2 : 4)) continue;

                far += SecondChoice;
            }
            if (far < nearest && IsHidden(ground.Point + (Vector3.Up * ((2f * size.y) + LowestRim)))) far += inPicture ? float.PositiveInfinity : LastChoice;
            if (far < nearest) (found, nearest) = (ground, far);
        }
        return found;

        // The head bends along the line of sight, and the hand follows from the shoulder.
        bool IsWithinPress(Vector3 place) =>
            (player.Posture.FindLacking(shoulder, place) < farthest - Clearance || (forLater && player.Walking.LeadsTo(place)))
            && Vector3.Distance(eyes, place) < FarthestSight - Clearance
            && !player.FindSurface(shoulder, (place - shoulder).Normalized, out _, Vector3.Distance(shoulder, place));

        // By half, also by what a hand reaches through, as a painted figure's arm. A hat whose edge is behind a roof is seen.
        bool IsHidden(Vector3 top) => Hollows.ToWalls.Count(way =>
        {
            var (from, to) = (player.Origin.ToWorldPoint(player.Eyes), player.Origin.ToWorldPoint(top + Vector3.Scale(way, size)));
            return Array.Exists(scenery, p => Pointing.DistanceOf(p, from, (to - from).Normalized) < Vector3.Distance(from, to) - Clearance);
        }) > 1;

        // And not beyond a rail.
        bool IsStepAway(Vector3 place) =>
            player.Walking.LeadsTo(place)
            && !player.FindSurface(eyes with { y = LapHeight }, MathUtils.SetY(place - eyes, 0f).Normalized, out _, MathUtils.SetY(place - eyes, 0f).Length);

        // What stands on the floor is often wider there than what one bumps into.
        bool StandsBesideFoot(in RayHit floor)
        {
            var around = new Vector3(size.x + FootOfTable, HighestStep / 2f, size.z + FootOfTable);
            int count = Physics.OverlapBox(player.Origin.ToWorldPoint(floor.Point + (Vector3.Up * (HighestStep + SmallItem))), around, player.Origin.Rotation, inTheWay, Touchable);
            for (int i = 0; i < count; i++)
                if (inTheWay[i] != floor.Collider && !player.IsHeld(inTheWay[i])) return true;
            return false;
        }
    }

    /// <summary>All that is drawn, except for the player and what could be taken away.</summary>
    private MeshRenderer[] FindScenery() => Array.FindAll(World.Current.Scenes.FindAll<MeshRenderer>(), p =>
        p.Shadows is not (ShadowMode.ShadowsOnly or ShadowMode.Unseen) && !p.Transform.IsBelow(player.Transform) && p.GetAbove<PickupableItem>() is null);

    /// <param name="sides">So many of its four, at least.</param>
    private bool IsSeen(Vector3 place, Vector3 size, float height, int sides)
    {
        var middle = place + (Vector3.Up * (size.y + LowestRim));
        return IsInSight(middle, height) && Hollows.ToWalls.Count(way => IsInSight(middle + Vector3.Scale(way, size) + (way * Clearance), height)) >= sides;
    }

    /// <summary>By water, as of a fish tank, or by a bin; also on its rim, over which the hand would bring the thing.</summary>
    public bool IsSwallowedAt(Vector3 place, PhysicsItem held)
    {
        float width = HalfWidth(held);
        int count = Physics.OverlapSphere(player.Origin.ToWorldPoint(place + (Vector3.Up * width)), width + Clearance, inTheWay, triggers: true);
        return IsUnderWater(place) || Array.Exists(inTheWay[..count], static c => c.TryGet(out Swallows _));
    }

    /// <summary>The box of a river's water reaches higher than its surface, and into a canoe.</summary>
    private bool IsUnderWater(Vector3 place) =>
        Physics.Raycast(player.Origin.ToWorldPoint(place with { y = EyeHeight }), Vector3.Down, out var water, EyeHeight - place.y, Water, triggers: true)
        && !(water.Collider.GetAbove<BuoyancyFluidArea>()?.SurfaceHeight < player.Origin.ToWorldPoint(place).y);

    /// <summary>What falls there is out of reach, as in lava.</summary>
    private bool IsLostAt(Vector3 place)
    {
        int count = Physics.OverlapSphere(player.Origin.ToWorldPoint(place), Clearance, inTheWay, triggers: true);
        return Array.Exists(inTheWay[..count], static c => c.Get<ItemRetrievalStateOverrideZone>() is { OverrideType: TrackedRetrievableItem.PositionStates.Dropped });
    }

    /// <summary>On level ground, with nothing around.</summary>
    /// <param name="base">Loose, too, but meant.</param>
    public bool IsFree(Vector3 over, PhysicsItem held, Quaternion turn, Body @base, float depth, out RayHit ground)
    {
        if (!player.FindSurface(over, Vector3.Down, out ground, depth)
            || (IsLoose(ground.Body) && ground.Body != @base)
            || ground.Normal.y < (IsLikeAnEgg(held) || held.WorldItem.GetPropertyItem<FluidContainerController>() is not null ? QuiteLevel : Level)
            || ground.Collider.GetAbove<MeansPlace>() is not null
            || ground.Collider.GetAbove<TappedInTurn>() is not null // that would be a tap
            || IsButton(ground.Body))
        {
            return false;
        }

        // On the rim of a plate it would tip that; a mug lets roll off what is round, and an apple anything.
        if (IsLoose(ground.Body)
            && ground.Body.TryGet(out PhysicsItem below)
            && (MathUtils.SetY(ground.Point - player.MiddleOf(below), 0f).Length > MostOverEdge * HalfWidth(below)
                || (HasRoundPart(below) && (IsRound(held) || IsRound(below)))))
        {
            return false;
        }

        var size = SizeOf(held, turn);
        float widest = held.LocalBounds.extents.Largest; // what stands askew reaches farther only with its corners
        (size.x, size.z) = (MathF.Min(size.x, widest), MathF.Min(size.z, widest));
        bool isLaidDown = !IsAimed(held) && FallsOver(held); // with its heavy end anywhere
        if (isLaidDown || FallsOver(held, static p => p.Bounds, size.y)) size.x = size.z = widest / MostOverEdge;
        if (IsLikeAnEgg(held)) size.x = size.z = RoomToRoll;
        if (!StandsOn(MathUtils.SetY(over, MathF.Min(over.y, ground.Point.y + SmallItem - Clearance)), ground, size, Arrived)) return false;

        // From above it can't get below a shelf, nor below the slanting desk on which the pointer was.
        if (player.FindSurface(ground.Point + (Vector3.Up * Clearance), Vector3.Up, out _, over.y - ground.Point.y)) return false;

        int count = Physics.OverlapBox(
            player.Origin.ToWorldPoint(ground.Point) + (Vector3.Up * (size.y + LowestRim)),
            held.LocalBounds.extents, player.Origin.Rotation * turn, inTheWay, Hittable); // also a fish tank's glass, or who lies on a sunbed
        for (int i = 0; i < count; i++)
            if (inTheWay[i] != ground.Collider
                && !player.IsHeld(inTheWay[i]))
            {
                return false;
            }

        var middle = ground.Point + (Vector3.Up * (size.y + LowestRim));
        return Kept?.Intersects(new Bounds(middle, size)) != true && !IsOverhung(middle, held, turn, ground.Body);
    }

    /// <summary>Below the rim of a bowl there may be room, but the hand comes from above.</summary>
    private bool IsOverhung(Vector3 middle, PhysicsItem held, Quaternion turn, Body ground)
    {
        int count = Physics.SweepBox(player.Origin.ToWorldPoint(middle), held.LocalBounds.extents * Slim, player.Origin.Rotation * turn, Vector3.Up, HighestRoof, under, Touchable);
        for (int i = 0; i < count; i++)
            if (IsLoose(under[i].Body) && under[i].Body != ground && !player.IsHeld(under[i].Collider)) return true;
        return false;
    }

    /// <summary>An end of it is below something firm, as of a book that sticks out from under a table: from above it would be caught there.</summary>
    public bool IsBelowEdge(Vector3 place, Quaternion turn, PhysicsItem held)
    {
        var middle = player.Origin.ToWorldPoint(place + (turn * held.LocalBounds.center));
        int count = Physics.SweepBox(middle, held.LocalBounds.extents * Slim, player.Origin.Rotation * turn, Vector3.Up, HighestRoof, under, Touchable);
        foreach (var above in under.AsSpan(0, count))
            if (above.Distance > Clearance && !player.IsHeld(above.Collider) && (!IsLoose(above.Body) || above.Body.TryGet(out LimitedIndirectGrabbableController _))) return true;
        return false;
    }

    /// <summary>A thing stands there safely, not over an edge, nor aslant on a rim.</summary>
    /// <param name="mostForFlat">Metres up or down: what is flat doesn't tip over.</param>
    public bool StandsOn(Vector3 over, in RayHit ground, Vector3 size, float mostForFlat)
    {
        if (SlidesOff(ground)) return false;

        foreach (var way in Hollows.ToWalls)
        {
            var aside = Vector3.Scale(way, size) * (IsStick(size) ? 1f : MostOverEdge);
            float most = IsFlat(size) ? mostForFlat : aside.Length * Steepest;
            if (!player.FindSurface(over + aside, Vector3.Down, out var edge, SmallItem)
                || SlidesOff(edge)
                || MathF.Abs(edge.Point.y - ground.Point.y) > most)
            {
                return false;
            }
        }
        return true;

        // As a snowman's head, a cushion, or the rim of a table; and a handle gives way.
        static bool SlidesOff(in RayHit top) => IsHandle(top) || (!IsLoose(top.Body) && top.Collider.IsRound);
    }

    /// <summary>Below what lies there.</summary>
    public RayHit? FindTable(Vector3 over)
    {
        RayHit? table = null;
        int count = Physics.RaycastAll(player.Origin.ToWorldPoint(over), Vector3.Down, under, HighestFront, Touchable);
        for (int i = 0; i < count; i++)
            if (!IsThing(under[i]) && !player.IsHeld(under[i].Collider) && !(under[i].Distance > table?.Distance)) table = under[i];
        if (table is not { } inWorld) return null;

        var top = player.InPlaySpace(inWorld);
        return top.Normal.y > MostlyUp && top.Point.y > LowestTable ? top : null;
    }
}
