/*
 * Carries each item that a home point has replaced or retrieved to a randomly chosen drop
 * position, and throws it out there. ItemArrived starts one SendOver routine per item, so several
 * can fly at once. A body is kinematic during the flight and is released when that ends, by
 * arrival or by a catch.
 */
using System.Collections;
using QuillfenVR;

/// <summary>What is lost comes back over the waterfall: it flies to the edge, and is washed out from there.</summary>
public class WaterfallItemReplacerHandler : Component
{
    private const float SpinsBy = 20f; // degrees a second

    [Authored] private ItemHomePoint[] replacers = [];

    /// <summary>One of them is chosen; it looks the way that things come out.</summary>
    [Authored] private Transform[] waterfallDropPositions = [];

    /// <summary>Metres a second.</summary>
    [Authored] private float ejectionForce = 10f;

    protected override void OnEnabled()
    {
        foreach (var home in replacers)
        {
            home.OnReplacementCreated += ItemArrived;
            home.OnItemRetrieved += ItemArrived;
        }
    }

    protected override void OnDisabled()
    {
        foreach (var home in replacers)
        {
            home.OnReplacementCreated -= ItemArrived;
            home.OnItemRetrieved -= ItemArrived;
        }
    }

    private void ItemArrived(ItemHomePoint home, WorldItem item)
    {
        if (item.GetPropertyItem<PhysicsItem>() is { } physicsItem) Start(SendOver(item, physicsItem, MathUtils.Random(waterfallDropPositions)));
        else Log.Error($"Item {item.Name} doesn't have a physicsItem, so it can't be sent over the waterfall", this);
    }

    private IEnumerator SendOver(WorldItem item, PhysicsItem physicsItem, Transform drop)
    {
        var body = physicsItem.PrimaryRigidbody;
        var start = item.Transform.Position;
        // Otherwise physics would pull at it while the routine sets its position.
        if (body != null) body.IsKinematic = true;
        item.Transform.Rotation = Quaternion.Euler(new Vector3(AnyAngle(), AnyAngle(), AnyAngle()));
        bool isThere = false;
        try
        {
            for (float t = 0f; t < 1f;)
            {
                yield return null;

                // Checked after each wait, since the item may be destroyed or grabbed between
                // frames.
                if (item == null || item.PickupableItem is { IsCurrInHand: true }) yield break; // caught in flight

                t = MathF.Min(t + Time.Delta, 1f);
                // The flight takes one second however far it is, and slows down towards the edge:
                // at t = 0.5 it has covered 1 - 0.25 = 0.75 of the way.
                item.Transform.Position = Vector3.Lerp(start, drop.Position, (2f * t) - (t * t));
                item.Transform.Rotation *= Quaternion.AngleAxis(SpinsBy * Time.Delta, Vector3.Forward);
            }
            isThere = true;
        }
        finally
        {
            if (item != null && body != null)
            {
                body.IsKinematic = false;
                // Only on arrival; an item caught in flight gets no push out of the hand.
                if (isThere) body.Velocity = drop.Forward * ejectionForce;
            }
        }
    }

    private static float AnyAngle() => SharedRandom.Range(-180f, 180f);
}
