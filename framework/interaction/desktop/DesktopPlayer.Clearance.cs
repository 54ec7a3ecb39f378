using System.Collections;

namespace QuillfenVR;

// What stands there stays there: hands go over it, or stop before it.
public partial class DesktopPlayer
{
    private const float Clearance = 0.025f, ClimbSpeed = 1.2f, LoadedClimbSpeed = 0.4f, MostClimb = 0.35f;

    /// <summary>Longer than wide by so much: a stick, to knock about with.</summary>
    private const float StickLength = 3.5f;

    private const float Slim = 0.85f;

    /// <summary>Height of a plate or tray by its width.</summary>
    private const float Flat = 0.4f;

    private const float NotBelow = 0.5f; // of half its width: farther aside

    private const float LeastSlide = 0.02f; // m/s
    private const float LeastLift = 0.2f; // m/s, of what lies on the held thing with most of it beside: to climb over that would lift it ever higher
    private const float MostBehind = 0.25f, Caught = 0.12f, SlowestAside = 0.1f, RoundSpeed = 0.9f; // metres, and metres a second

    private const float Ahead = 0.3f; // of the way to it: less is beside

    private const float SecondsCaught = 0.3f;

    /// <summary>So much wider than what it lies on, a thing isn't carried along.</summary>
    private const float MostLoad = 2f;

    private const float AsLarge = 0.15f; // of its size
    private const float DrawnOut = 0.01f, HighestPile = 0.25f; // metres: on a block that is taken, others stand on others

    private float lastFree; // of what is held

    private readonly Collider[] inTheWay = new Collider[32];
    private readonly RayHit[] under = new RayHit[48];

    /// <summary>Over what lies between, not through it.</summary>
    private static Vector3 PastThings(DesktopHand hand, Vector3 position) => PastThings(hand.Position, position);
    private static Vector3 PastThings(Vector3 from, Vector3 to) => to.y > from.y ? UpThenAcross(from, to) : AcrossThenDown(from, to);

    private static Vector3 UpThenAcross(DesktopHand hand, Vector3 position) => UpThenAcross(hand.Position, position);
    private static Vector3 UpThenAcross(Vector3 from, Vector3 to) => MathUtils.SetY(Vector3.Lerp(from, to, 1.5f - ((to.y - from.y) / 0.02f)), to.y);

    private static Vector3 AcrossThenDown(DesktopHand hand, Vector3 position) => AcrossThenDown(hand.Position, position);
    private static Vector3 AcrossThenDown(Vector3 from, Vector3 to)
    {
        float still = Vector3.Distance(MathUtils.SetY(from, to.y), to);
        return to.y < from.y ? MathUtils.SetY(to, Maths.Lerp(from.y, to.y, 1.4f - (still / 0.05f))) : to;
    }

    /// <summary>A hand that is on its way elsewhere is lifted, or it would sweep along what lies there.</summary>
    private float LiftOnTheWay => MathF.Min(view.Speed.Length * LiftPerPointer, MostLift);

    /// <summary>How far a place has to be raised so that nothing between here and there is touched, nor what is right below.</summary>
    private float RiseOnTheWay(DesktopHand hand, Vector3 position, float surface)
    {
        int steps = Math.Clamp((int)MathF.Ceiling(Vector3.Distance(hand.Position, position) / LongestStep), 1, 5);
        float rise = 0f;
        for (int i = hand.Held == null ? 1 : 0; i <= steps; i++)
        {
            var place = Vector3.Lerp(hand.Position, position, i / (float)steps);
            if (hand.Held != null) place.y = position.y;
            float here = RiseUnder(hand, place, surface, isThere: i == steps);
            if (i == 0) here = MathF.Min(here, hand.Position.y - position.y); // it doesn't lift what lies on top of it
            rise = MathF.Max(rise, here);
        }
        return rise;
    }

    /// <summary>How much higher than a surface anything is that the hand would touch in a place: with its fingers, or with what it holds. Furniture's low steps count on the way there.</summary>
    private float RiseUnder(DesktopHand hand, Vector3 position, float surface, bool isThere)
    {
        if (hand.Held == null) return RiseAt(position + (hand.Rotation * Vector3.Forward * FingersBeforeSurface), surface);

        var item = hand.Held.PhysicsItem;
        var extents = item.LocalBounds.extents;
        var up = item.Transform.ToLocalDirection(Vector3.Up);
        // A little slimmer than it is, so that it fits between things; and just as high.
        float margin = (1f - Slim) * ((MathF.Abs(up.x) * extents.x) + (MathF.Abs(up.y) * extents.y) + (MathF.Abs(up.z) * extents.z));
        var middle = rig.Origin.ToWorldPoint(position + (hand.Rotation * MiddleInHand(hand)));
        int count = Physics.SweepBox(middle + (Vector3.Up * MostClimb), extents * Slim, item.Transform.Rotation, Vector3.Down, MostClimb + margin, under, Touchable);
        float rise = 0f;
        for (int i = 0; i < count; i++)
        {
            float height = MostClimb + margin - under[i].Distance;
            if (height <= rise || IsHeld(under[i].Collider) || Slots.IsIn(slots.Receiver, under[i].Collider.GetAbove<AttachItem>()) || IsOnWall(under[i].Body)) continue;
            if (under[i].Body is { IsKinematic: false } body && !body.TryGet(out LimitedIndirectGrabbableController _) ? !IsInHeld(body, hand.Held) : height < HighestStep && !isThere) rise = height;
        }
        return rise;
    }

    /// <summary>Over a button there nothing has to be lifted: that would lead right onto it.</summary>
    private static bool IsOnWall(Body body) => body is not null && body.TryGet(out PushableButton button) && button.PushDirection.y > -MostlyUp;

    /// <summary>For an empty hand only loose things count, and not the one that it wants, nor what lies in that: from above the eggs it wouldn't reach their bowl.</summary>
    private float RiseAt(Vector3 place, float surface) =>
        FindSurface(place + (Vector3.Up * SmallItem), Vector3.Down, out var found) && found.Body is { IsKinematic: false } body && body != reaching.Wanted && !(reaching.Wanted is { } wanted && wanted.TryGet(out PickupableItem item) && IsInHeld(body, item))
            ? Math.Clamp(found.Point.y - surface, 0f, SmallItem) : 0f;

    /// <summary>However fast the mouse is: what the hand carries stops before loose things, and climbs over them. Not while it is being used, or on its way to the mouth, nor a tool that is made to touch them.</summary>
    private void KeepClear(DesktopHand hand, Vector3 before, float seconds)
    {
        if ((hand == Hand && (controls.use.IsDown || (atFace.Key.IsDown && !hidesHand))) || hand.Held is not PickupableItem { PhysicsItem: { } item } || IsStick(item.LocalBounds.Size) || hand.Held.Get<IWorksAtTip>() is not null) return;

        var step = MathUtils.SetY(hand.Position - before, 0f);
        if (step.LengthSquared < 1e-8f) return;

        var origin = rig.Origin;
        var way = origin.ToWorldDirection(step.Normalized);
        var middle = item.Middle + origin.ToWorldPoint(hand.Position) - hand.Interaction.Transform.Position;
        int count = Physics.OverlapBox(middle + (way * Clearance), item.LocalBounds.extents, item.Transform.Rotation, inTheWay, Touchable);
        float top = float.NegativeInfinity;
        for (int i = 0; i < count; i++)
        {
            if (!IsLoose(inTheWay[i].Body) || inTheWay[i].Body == hand.Held.Rigidbody || IsHeld(inTheWay[i]) || IsInHeld(inTheWay[i].Body, hand.Held) || inTheWay[i].Body.Velocity.y > LeastLift || IsReceiving(inTheWay[i])) continue;
            var nearest = inTheWay[i].ClosestPoint(middle) - middle;
            if (puttingDown.IsOverRest && MathUtils.SetY(nearest, 0f).Length > NotBelow * HalfWidth(item)) continue; // it lay beside this one before
            if (Vector3.Dot(nearest, way) > 0f || IsBeforeEnd(inTheWay[i], item, middle - origin.ToWorldDirection(step), nearest, way)) top = MathF.Max(top, inTheWay[i].Bounds.Max.y);
        }
        if (float.IsNegativeInfinity(top)) return;

        float climb = top - middle.y + item.LocalBounds.extents.y > MostClimb ? 0f : IsLoaded(hand.Held) ? LoadedClimbSpeed : ClimbSpeed;
        hand.Climb(before, MathF.Max(climb, (hand.Position.y - before.y) / seconds), seconds);
    }

    /// <summary>Behind the middle of what is held, yet ahead of an end of it, as a glass before a radio that is carried askew.</summary>
    private static bool IsBeforeEnd(Collider thing, PhysicsItem item, Vector3 middle, Vector3 nearest, Vector3 way)
    {
        var turn = item.Transform.Rotation;
        var end = middle + (turn * new Bounds(Vector3.Zero, item.LocalBounds.extents).ClosestPoint(turn.Inverse * nearest));
        var gap = thing.ClosestPoint(end) - end;
        return Vector3.Dot(gap, way) > Ahead * gap.Length;
    }

    /// <summary>What gets caught behind or under something fixed, on its way aside or up, comes round it: nearer to the player, or over it where that is what stands between them.</summary>
    private void LeadRound(DesktopHand hand, Vector3 before, float seconds)
    {
        if (hand.Held is not PickupableItem { PhysicsItem: { } item }) return;

        var behind = HowFarBehind(hand, item);
        var step = Heading.Inverse * (hand.Position - before);
        if (Vector3.Dot(hand.Position - before, behind) < 0f) return; // it comes back to the thing by itself, as to a jug that it pressed onto the table
        if (behind.Length < Caught || MathF.Max(MathF.Abs(step.x), step.y) < SlowestAside * seconds) return;

        var round = (Heading.Inverse * behind).z >= -Caught ? (isLeftBehind ? MathUtils.SetY(Eyes - hand.Position, 0f).Normalized : Heading * Vector3.Back)
            : FindRoof(item) is not { } roof ? Vector3.Up
            : behind.y > 0f ? Vector3.Down : rig.Origin.ToLocalDirection(MathUtils.SetY(item.Transform.Position - roof.Bounds.center, 0f).Normalized); // it has to come straight out first
        hand.Place(before + (round * (RoundSpeed * seconds)), hand.Rotation);
    }

    /// <summary>A mouse doesn't feel that something is stuck: the hand waits for it, or it would slip out.</summary>
    private void WaitFor(DesktopHand hand)
    {
        if (hand.Held is not PickupableItem { PhysicsItem: { } item }) return;

        var behind = HowFarBehind(hand, item);
        if (behind.Length > MostBehind) hand.Place(hand.Position - behind + Vector3.ClampLength(behind, MostBehind), hand.Rotation);
        if (behind.Length < Caught) lastFree = Time.RealNow;
        else if (Time.RealNow > lastFree + SecondsCaught && hand.Held.Rigidbody is { } body && IsFreeAt(item, rig.Origin.ToWorldDirection(behind))) body.Position += rig.Origin.ToWorldDirection(behind); // nobody sees on what it is caught
    }

    /// <summary>Not inside anything fixed, which would fling it out, nor behind a lid or a board.</summary>
    private bool IsFreeAt(PhysicsItem item, Vector3 offset)
    {
        var seen = rig.Origin.ToLocalPoint(item.Middle + offset) - Eyes;
        if (FindSurface(Eyes, seen.Normalized, out var before, seen.Length) && !IsLoose(before.Body)) return false;

        int count = Physics.OverlapBox(item.Middle + offset, item.LocalBounds.extents * Slim, item.Transform.Rotation, inTheWay, Touchable);
        for (int i = 0; i < count; i++)
            if (!IsLoose(inTheWay[i].Body) && !IsHeld(inTheWay[i])) return false;
        return true;
    }

    private Vector3 HowFarBehind(DesktopHand hand, PhysicsItem item) =>
        hand.Position + (hand.Rotation * MiddleInHand(hand)) - rig.Origin.ToLocalPoint(item.Middle);

    /// <summary>What keeps it from going up, as a can in the tray of its machine, or a claw below the rim of a scale's pan.</summary>
    private Collider FindRoof(PhysicsItem item)
    {
        var extents = item.LocalBounds.extents;
        int count = Physics.SweepBox(item.Middle, extents * Slim, item.Transform.Rotation, Vector3.Up, extents.Length + Clearance, under, Touchable);
        Collider roof = null;
        float nearest = float.PositiveInfinity;
        for (int i = 0; i < count; i++)
            if (under[i].Distance < nearest && !IsLoose(under[i].Body) && !IsHeld(under[i].Collider)) (roof, nearest) = (under[i].Collider, under[i].Distance);
        return roof;
    }

    private bool IsReceiving(Collider thing) => slots.Receiver is var receiver && receiver != null && thing.GetAbove<AttachItem>() is { } item && (item == receiver.AttachItem || Slots.IsIn(receiver, item));

    private static bool IsStick(Vector3 size)
    {
        float longest = MathF.Max(size.x, MathF.Max(size.y, size.z)), shortest = MathF.Min(size.x, MathF.Min(size.y, size.z));
        return longest > StickLength * (size.x + size.y + size.z - longest - shortest);
    }

    private static bool IsFlat(Vector3 size) => size.y < Flat * MathF.Min(size.x, size.z);

    private static float HalfWidth(PhysicsItem item) => MathF.Max(item.LocalBounds.extents.x, item.LocalBounds.extents.z);

    private static Vector3 SizeOf(PhysicsItem held, Quaternion turn)
    {
        var size = held.LocalBounds.extents;
        return (Vector3.Abs(turn * Vector3.Right) * size.x) + (Vector3.Abs(turn * Vector3.Up) * size.y) + (Vector3.Abs(turn * Vector3.Forward) * size.z);
    }

    /// <summary>Something lies on it, or in it.</summary>
    private bool IsLoaded(GrabbableItem held) => FindLoad(held) > 0;

    /// <summary>Puts what lies there first among what is in the way, and counts it.</summary>
    private int FindLoad(GrabbableItem held)
    {
        if (held is not PickupableItem { PhysicsItem: { } item }) return 0;

        int count = Physics.OverlapBox(item.Middle + (Vector3.Up * Clearance), item.LocalBounds.extents, item.Transform.Rotation, inTheWay, Touchable), found = 0;
        for (int i = 0; i < count; i++)
            if (IsLoose(inTheWay[i].Body) && !IsHeld(inTheWay[i]) && IsInHeld(inTheWay[i].Body, held) && !IsTooLargeFor(item, inTheWay[i].Body)) inTheWay[found++] = inTheWay[i];
        return found;
    }

    /// <summary>Nobody carries a starfish on a shell.</summary>
    private static bool IsTooLargeFor(PhysicsItem carrier, Body load) => load.TryGet(out PhysicsItem item) && Footprint(item) > MostLoad * Footprint(carrier);

    /// <summary>Not what is as large as the carrier, as one disc on another, nor what lies on top of a fruit or a hat.</summary>
    private bool ComesAlong(Body load, PhysicsItem carrier)
    {
        if (IsTooLargeFor(carrier, load) || (load.TryGet(out PhysicsItem item) && Vector3.Distance(item.LocalBounds.Size, carrier.LocalBounds.Size) < AsLarge * carrier.LocalBounds.Size.Length)) return false;

        var size = carrier.LocalBounds.Size;
        if (size.y < Flat * MathF.Min(size.x, size.z)) return true;

        // Down to the floor of a jar.
        int count = Physics.RaycastAll(load.WorldCenterOfMass, Vector3.Down, under, Hollows.Deepest, Touchable);
        float floor = float.NegativeInfinity;
        for (int i = 0; i < count; i++)
            if (under[i].Body == carrier.PrimaryRigidbody) floor = MathF.Max(floor, under[i].Point.y);
        return floor > float.NegativeInfinity && floor < carrier.Middle.y;
    }

    private static float Footprint(PhysicsItem item)
    {
        var size = item.LocalBounds.Size;
        return size.x * size.y * size.z / MathF.Min(size.x, MathF.Min(size.y, size.z));
    }

    /// <summary>What was taken from below or between other things is drawn out so carefully that these settle where they are. Whatever lies in it, or on something flat, comes along.</summary>
    private IEnumerator DrawOut(PickupableItem held)
    {
        if (held.TryGet(out AutoOrientPickupable _)) yield break; // which does so by itself

        var item = held.PhysicsItem;
        var start = item.Transform.Position;
        List<Collider> others = [];
        var size = item.LocalBounds.extents + new Vector3(Clearance, Clearance, Clearance) + (Vector3.Abs(item.Transform.ToLocalDirection(Vector3.Up)) * (HighestPile * 0.5f));
        int count = Physics.OverlapBox(item.Middle + (Vector3.Up * (HighestPile * 0.5f)), size, item.Transform.Rotation, inTheWay, Touchable);
        for (int i = 0; i < count; i++)
            if (IsLoose(inTheWay[i].Body) && !IsHeld(inTheWay[i]) && !ComesAlong(inTheWay[i].Body, item)) others.Add(inTheWay[i]);
        // Who only clicks on it moves nothing; but a mallet leaps up at once.
        while (held && held.IsCurrInHand && held.Get<IWorksAtTip>() is null && Vector3.Distance(start, item.Transform.Position) < DrawnOut) yield return null;
        try
        {
            foreach (var other in others) Pass(other, true);
            float reach = item.LocalBounds.extents.Length;
            while (held && held.IsCurrInHand && others.Exists(other => other && other.Bounds.DistanceSquared(held.Transform.Position) < reach * reach)) yield return null;
        }
        finally
        {
            foreach (var other in others) Pass(other, false);
        }

        void Pass(Collider other, bool passes)
        {
            foreach (var own in item.AllColliders)
                if (own && other) Physics.IgnorePair(own, other, passes);
        }
    }

    /// <summary>However the mouse is moved, nobody lets a sandwich slide off its plate: what lies on something flat goes along with it.</summary>
    private void SteadyLoad(GrabbableItem held)
    {
        if (held is not PickupableItem { PhysicsItem: { } item, Rigidbody: { } carrier } || item.Transform.Up.y < MostlyUp || held.TryGet(out BuoyancyAreaMover _)) return; // water takes along what floats on it

        var size = item.LocalBounds.extents;
        if (size.y > Flat * MathF.Min(size.x, size.z)) return;

        for (int i = FindLoad(held) - 1; i >= 0; i--)
        {
            var body = inTheWay[i].Body;
            var velocity = MathUtils.SetY(carrier.VelocityAt(body.WorldCenterOfMass), body.Velocity.y);
            if (Vector3.Distance(velocity, body.Velocity) > LeastSlide) body.Velocity = velocity;
        }
    }

    /// <summary>As fruit in a bowl, or a sandwich on its plate.</summary>
    private static bool IsInHeld(Body body, GrabbableItem held)
    {
        var (inside, up) = (held.Transform.ToLocalPoint(body.WorldCenterOfMass) - held.PhysicsItem.LocalBounds.center, held.Transform.ToLocalDirection(Vector3.Up));
        var size = held.PhysicsItem.LocalBounds.extents;
        float above = Vector3.Dot(inside, up);
        var aside = inside - (up * above);
        return above > -Vector3.Dot(Vector3.Abs(up), size) && MathF.Abs(aside.x) < size.x && MathF.Abs(aside.y) < size.y && MathF.Abs(aside.z) < size.z;
    }
}
