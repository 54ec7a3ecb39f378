using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>What stands on a body that is led, and how far that can take it along. A bottle in a drawer may be too tall for the cabinet.</summary>
internal sealed class Cargo(PhysicsWorld world)
{
    /// <summary>What lies flatter than this in a thing's way, as the floor below it, lets it slide past. As a sine.</summary>
    private const float LeastSlope = 0.1f;
    private const float ShortestWay = 1e-5f; // metres

    private readonly List<Body> load = [];

    /// <summary>The share of a way, 0 to 1, that a body can go until something that stands on it gets stuck between it and whatever else is firm.</summary>
    public float FindRoom(Body carrier, Vector3 way)
    {
        if (way.Length < ShortestWay) return 1f;

        FindLoad(carrier);
        float room = 1f;
        foreach (var thing in load)
        {
            float ahead = FindRoom(thing, way, carrier, isCarrierMeant: false);
            if (ahead < room) room = MathF.Min(room, ahead + FindRoom(thing, -way, carrier, isCarrierMeant: true));
        }
        return MathF.Max(room, 0f);
    }

    private void FindLoad(Body carrier)
    {
        load.Clear();
        world.Ask(PhysicsWorld.AllLayers, triggers: false);
        var box = JBoundingBox.SmallBox;
        foreach (var collider in carrier.Matter.Colliders)
            foreach (var part in collider.Parts) box = JBoundingBox.CreateMerged(box, part.WorldBoundingBox);
        foreach (var proxy in world.FindIn(box))
            if (world.IsAsked(proxy) && ((IColliderPart)proxy).Collider.Owner is { IsKinematic: false } thing && !load.Contains(thing) && IsAbove(thing, carrier)) load.Add(thing);
    }

    private static bool IsAbove(Body thing, Body carrier)
    {
        foreach (var collider in carrier.Matter.Colliders)
            if (!collider.IsTrigger && collider.Raycast(thing.WorldCenterOfMass, Vector3.Down, out _)) return true;
        return false;
    }

    /// <summary>The share of a way that a thing can go until it meets its carrier, or whatever else is firm. Below 0 where it is in there already.</summary>
    private float FindRoom(Body thing, Vector3 way, Body carrier, bool isCarrierMeant)
    {
        float room = 1f;
        foreach (var collider in thing.Matter.Colliders)
        {
            if (collider.IsTrigger) continue;

            foreach (var part in collider.Parts)
            {
                world.Ask(PhysicsWorld.AllLayers, triggers: false);
                foreach (var proxy in world.FindNear(part, part.RigidBody.Position.ToEngine(), part.RigidBody.Orientation.ToEngine(), way))
                {
                    var other = ((IColliderPart)proxy).Collider;
                    if (ReferenceEquals(other.Owner, carrier) == isCarrierMeant && other.Owner is not ({ IsKinematic: false } or { Pinches: true })
                        && world.IsAsked(proxy) && world.Filter.CanTouch(collider, other)) room = MathF.Min(room, FindRoom(part, way.ToSolver(), (RigidBodyShape)proxy));
                }
            }
        }
        return room;
    }

    private static float FindRoom(RigidBodyShape part, JVector way, RigidBodyShape other)
    {
        var (a, b) = (part.RigidBody, other.RigidBody);
        if (!NarrowPhase.Sweep(part, other, a.Orientation, b.Orientation, a.Position, b.Position, way, JVector.Zero, out _, out _, out var normal, out float share)) return 1f;

        if (normal == JVector.Zero)
        {
            NarrowPhase.Collision(part, other, a.Orientation, b.Orientation, a.Position, b.Position, out _, out _, out normal, out float depth);
            share = -depth / way.Length();
        }
        return normal * way > LeastSlope * way.Length() ? share : 1f;
    }
}
