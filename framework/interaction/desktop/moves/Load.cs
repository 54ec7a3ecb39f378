using System.Collections;

using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>What lies on what the hand holds, or in it.</summary>
internal sealed class Load(DesktopPlayer player)
{
    private const float LeastSlide = 0.02f, Falling = 1f; // m/s

    /// <summary>So much wider than what it lies on, a thing isn't carried along.</summary>
    private const float MostLoad = 2f;

    private const float AsLarge = 0.15f; // of its size
    private const float DrawnOut = 0.01f; // metres
    public const float HighestPile = 0.25f; // metres: on a block that is taken, others stand on others

    private readonly Collider[] inTheWay = new Collider[32];
    private readonly RayHit[] under = new RayHit[48];

    /// <summary>Something lies on it, or in it.</summary>
    public bool IsOn(GrabbableItem held) => Find(held) > 0;

    /// <summary>Puts what lies there first among what is in the way, and counts it.</summary>
    private int Find(GrabbableItem held)
    {
        if (held is not PickupableItem { PhysicsItem: { } item } || held.TryGet(out KeepsOff _)) return 0; // a bench that an open umbrella reaches over isn't its load

        var more = Vector3.Up * (Clearance / 2f); // from its very bottom to what stands on top
        var size = item.LocalBounds.extents + Vector3.Abs(item.Transform.ToLocalDirection(more));
        int count = Physics.OverlapBox(item.Middle + more, size, item.Transform.Rotation, inTheWay, Touchable), found = 0;
        for (int i = 0; i < count; i++)
            if (IsLoose(inTheWay[i].Body)
                && inTheWay[i].Body != held.Rigidbody
                && !player.IsHeld(inTheWay[i])
                && item.Carries(inTheWay[i].Body)
                && !IsTooLargeFor(item, inTheWay[i].Body))
            {
                inTheWay[found++] = inTheWay[i];
            }
        return found;
    }

    /// <summary>Nobody carries a starfish on a shell.</summary>
    private static bool IsTooLargeFor(PhysicsItem carrier, Body load) =>
        load.TryGet(out PhysicsItem item)
        && Footprint(item) > MostLoad * Footprint(carrier);

    /// <summary>What lies on a thing that is taken comes along; but not what is as large, as one
    /// disc on another, nor what lies on top of a fruit or a hat.</summary>
    private bool ComesAlong(Body load, PhysicsItem carrier)
    {
        var size = carrier.LocalBounds.Size;
        bool isAsLarge = load.TryGet(out PhysicsItem item) && Vector3.Distance(item.LocalBounds.Size, size) < AsLarge * size.Length;
        if (isAsLarge || IsTooLargeFor(carrier, load)) return false;

        if (IsFlat(size)) return true;

        // Down to the floor of a jar.
        int count = Physics.RaycastAll(load.WorldCenterOfMass, Vector3.Down, under, Hollows.Deepest, Touchable);
        float floor = float.NegativeInfinity;
        for (int i = 0; i < count; i++)
            if (under[i].Body == carrier.PrimaryRigidbody) floor = MathF.Max(floor, under[i].Point.y);
        return floor > float.NegativeInfinity && floor < carrier.Middle.y;
    }

    /// <summary>What was taken from below or between other things is drawn out so carefully that these settle
    /// where they are. Whatever lies in it, or on something flat, comes along.</summary>
    public IEnumerator DrawOut(PickupableItem held)
    {
        if (IsAimed(held)) yield break; // which does so by itself

        var item = held.PhysicsItem;
        var start = item.Transform.Position;
        List<Collider> others = [];
        var size = item.LocalBounds.extents + new Vector3(Clearance, Clearance, Clearance) + (Vector3.Abs(item.Transform.ToLocalDirection(Vector3.Up)) * (HighestPile * 0.5f));
        int count = Physics.OverlapBox(item.Middle + (Vector3.Up * (HighestPile * 0.5f)), size, item.Transform.Rotation, inTheWay, Touchable);
        for (int i = 0; i < count; i++)
            if (IsLoose(inTheWay[i].Body) && !player.IsHeld(inTheWay[i]) && !ComesAlong(inTheWay[i].Body, item)) others.Add(inTheWay[i]);
        // Who only clicks on it moves nothing; but a mallet leaps up at once.
        while (held
            && held.IsCurrInHand
            && held.Get<IWorksAtTip>() is null
            && Vector3.Distance(start, item.Transform.Position) < DrawnOut)
        {
            yield return null;
        }
        try
        {
            foreach (var other in others) Pass(other, true);
            float reach = item.LocalBounds.extents.Length;
            while (held && held.IsCurrInHand && IsAnyWithin(reach)) yield return null;
        }
        finally
        {
            foreach (var other in others) Pass(other, false);
        }

        bool IsAnyWithin(float reach)
        {
            foreach (var other in others)
                if (other && other.Bounds.DistanceSquared(held.Transform.Position) < reach * reach) return true;
            return false;
        }

        void Pass(Collider other, bool passes)
        {
            foreach (var own in item.AllColliders)
                if (own && other) Physics.IgnorePair(own, other, passes);
        }
    }

    /// <summary>However the mouse is moved, nobody lets a sandwich slide off its plate, or knocks the eggs in a bowl about.</summary>
    public void Steady(GrabbableItem held)
    {
        if (held is not PickupableItem { PhysicsItem: { } item, Rigidbody: { } carrier }
            || item.Transform.Up.y < MostlyUp
            || held.TryGet(out BuoyancyAreaMover _))
        {
            return; // water takes along what floats on it
        }

        for (int i = Find(held) - 1; i >= 0; i--)
        {
            var body = inTheWay[i].Body;
            // What falls into it cracks all the same.
            if (MathF.Abs(body.Velocity.y - carrier.Velocity.y) < Falling && body.TryGet(out BreakableItem egg)) egg.Protect();

            var velocity = MathUtils.SetY(carrier.VelocityAt(body.WorldCenterOfMass), body.Velocity.y);
            if (Vector3.Distance(velocity, body.Velocity) > LeastSlide) body.Velocity = velocity;
        }
    }
}
