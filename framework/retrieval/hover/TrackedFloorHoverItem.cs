namespace QuillfenVR;

/// <summary>A thing on the floor within the zone of at least one hand.</summary>
public class TrackedFloorHoverItem(PickupableItem item)
{
    private const float EffectBelowItem = 0.1f;
    private const float SecondsDown = 1f; // until all lies still again

    private static readonly LensRequest<bool> ImportanceHandle = new(nameof(FloorItemHoverManager), true);

    private readonly float smallestItemDimension = item.PhysicsItem.LocalBounds.Size.Smallest;
    private float timeVelocityBecameGood = float.NegativeInfinity;
    private bool wasVelocityGood, isFirstVelocityCheck = true;
    private ParticleSystem hoverEffect;
    private PhysicsItem[] load = [];

    public PickupableItem Item { get; } = item;
    public List<FloorItemHoverHandZone> InsideZones { get; } = new(2);

    /// <summary>Where it lay before it rose.</summary>
    public Vector3 OriginalPosition { get; private set; }
    public bool IsBeingFloated { get; private set; }
    public bool IsVisible { get; private set; }

    public void BeginFloating()
    {
        IsBeingFloated = true;
        OriginalPosition = Item.Transform.Position;
        load = [.. Item.PhysicsItem.FindLoad()];
        Item.WorldItem.importantLens.AddRequest(ImportanceHandle);
    }

    public void StopFloating()
    {
        if (!IsBeingFloated) return;

        IsBeingFloated = false;
        if (Item == null) return;

        Item.WorldItem.importantLens.RemoveRequest(ImportanceHandle);
        if (Item.WorldItem.GetPropertyItem<AttachItem>() is { } attachItem) attachItem.RefreshChildrenGrabbabilities();
        if (Item.IsCurrInHand) return;

        // Nobody has dropped it, so nothing breaks.
        Item.WorldItem.GetPropertyItem<BreakableItem>()?.Protect(SecondsDown);
        foreach (var thing in load)
            if (IsStillOnIt(thing)) thing.Get<BreakableItem>()?.Protect(SecondsDown);
    }

    /// <summary>What lies in it rises just as fast, or the eggs in a bowl would be struck by it.</summary>
    public void LiftLoad(Vector3 rise)
    {
        foreach (var thing in load)
        {
            if (!IsStillOnIt(thing) || thing.PrimaryRigidbody is not { IsKinematic: false } body) continue;

            body.MoveTo(body.Position + rise);
            body.Velocity = Vector3.Zero;
        }
    }

    public bool Lifts(PhysicsItem thing) => Array.IndexOf(load, thing) >= 0 && IsStillOnIt(thing);

    private bool IsStillOnIt(PhysicsItem thing) => thing && thing.WorldItem?.PickupableItem is not { IsCurrInHand: true } && Item.PhysicsItem.HasOnIt(thing);

    public void BeginEffect(ObjectPool<ParticleSystem> pool)
    {
        if (hoverEffect != null || pool is null) return;

        hoverEffect = pool.Fetch();
        hoverEffect.Clear();
    }

    public void StopEffect(ObjectPool<ParticleSystem> pool)
    {
        if (hoverEffect == null) return;

        pool.Release(hoverEffect);
        hoverEffect = null;
    }

    /// <summary>Each frame: has it come to rest?</summary>
    /// <param name="velocityThreshold">Metres a second, up or down.</param>
    public void ManualUpdate(float velocityThreshold)
    {
        if (hoverEffect != null) hoverEffect.Transform.Position = Item.Transform.Position + (Vector3.Down * EffectBelowItem);

        bool isVelocityGood = IsBeingFloated || Item.Rigidbody is not { IsKinematic: false } body || !body || MathF.Abs(body.Velocity.y) <= velocityThreshold;
        if (isVelocityGood && !wasVelocityGood && !isFirstVelocityCheck) timeVelocityBecameGood = Time.RealNow;
        (wasVelocityGood, isFirstVelocityCheck) = (isVelocityGood, false);
    }

    /// <summary>One that lay still from the first has done so for ever.</summary>
    public bool HasVelocityBeenGoodForTime(float seconds) => wasVelocityGood && Time.RealNow - timeVelocityBecameGood >= seconds;

    /// <summary>At the edge of the view it keeps the state that it had.</summary>
    internal void Look(Transform head, Vector3 position, FloorItemHoverSettings settings)
    {
        float angle = Vector3.Angle(head.Forward, position - head.Position);
        IsVisible = IsVisible ? angle < settings.lookAngleToIgnoreAt : angle <= settings.lookAngleToRefocusAt;
    }

    /// <summary>Right below the lowest free hand; on the floor when there is none.</summary>
    public float GetDesiredFloatHeight(float floorHeight, float maxFloatHeight, float gapBelowHand)
    {
        float height = floorHeight + maxFloatHeight;
        bool isAnyHandFree = false;
        foreach (var zone in InsideZones)
        {
            if (zone.ConnectedHand.InteractionHandController.IsGrabbableCurrInHand) continue;

            isAnyHandFree = true;
            height = MathF.Min(height, zone.ConnectedHand.Transform.Position.y - (smallestItemDimension * 0.5f) - gapBelowHand);
        }
        return isAnyHandFree ? MathF.Max(height, floorHeight) : floorHeight;
    }
}
