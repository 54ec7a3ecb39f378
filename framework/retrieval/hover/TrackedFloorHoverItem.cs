namespace QuillfenVR;

/// <summary>A thing on the floor within the zone of at least one hand.</summary>
public class TrackedFloorHoverItem(PickupableItem item)
{
    private const float EffectBelowItem = 0.1f;

    private static readonly LensRequest<bool> ImportanceHandle = new(nameof(FloorItemHoverManager), true);

    private readonly float smallestItemDimension = item.PhysicsItem.LocalBounds.Size.Smallest;
    private float timeVelocityBecameGood = float.NegativeInfinity;
    private bool wasVelocityGood, isFirstVelocityCheck = true;
    private ParticleSystem hoverEffect;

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
        Item.WorldItem.importantLens.AddRequest(ImportanceHandle);
    }

    public void StopFloating()
    {
        if (!IsBeingFloated) return;

        IsBeingFloated = false;
        if (Item == null) return;

        Item.WorldItem.importantLens.RemoveRequest(ImportanceHandle);
        if (Item.WorldItem.GetPropertyItem<AttachItem>() is { } attachItem) attachItem.RefreshChildrenGrabbabilities();
    }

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
