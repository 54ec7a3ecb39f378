using QuillfenVR;

/// <summary>Sends what falls into it back to where it came from.</summary>
public class BouncebackArea : Component
{
    private const float SharedAside = 0.1f; // of the way to the side, so that a game stays in its lane

    [Authored] private BaseCollectionZone area;
    [Authored] private Transform bounceTarget;
    [Authored] private float globalForceMultiplier = 1f;
    [Authored] private float requiredDownwardsVelocity = 0.5f; // m/s

    /// <summary>The game in which somebody has to be there in time; none for an area that bounces by itself.</summary>
    [Authored] private NetballGame_HeadBop netballGameToCheckAgainst;

    public event Action<PickupableItem> OnItemBounced = delegate { };

    protected override void OnEnabled() => area.OnItemEnterTrigger += ItemAdded;
    protected override void OnDisabled() => area.OnItemEnterTrigger -= ItemAdded;

    private void ItemAdded(PhysicsItem item, BaseCollectionZone zone)
    {
        if (item.WorldItem.PickupableItem is not { IsCurrInHand: false, Rigidbody: { } body } thing || body.Velocity.y > -requiredDownwardsVelocity) return;
        if (netballGameToCheckAgainst != null && !netballGameToCheckAgainst.IsOpponentInRangeOfItem(thing)) return;

        var way = (bounceTarget.Position - body.Position) * globalForceMultiplier;
        body.Velocity = MathUtils.SetX(way, way.x * SharedAside);
        OnItemBounced(thing);
    }

    /// <summary>The arc of a bounce, for who sets one up.</summary>
    public Vector3 EvaluatePositionAfterTime(float t) =>
        area.Transform.Position + ((bounceTarget.Position - area.Transform.Position) * (t * globalForceMultiplier)) + (Physics.Gravity * (0.5f * t * t));
}
