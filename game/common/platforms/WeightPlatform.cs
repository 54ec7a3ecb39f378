using System.Collections;
using QuillfenVR;

/// <summary>Goes down under what is put on it, the farther the heavier that is.</summary>
public class WeightPlatform : Component, ISetByHand
{
    [Authored] private Body thisRB;

    /// <summary>Kilograms that push it all the way down, and how far that is.</summary>
    [Authored] private float weightToMoveMaxDistance, distanceToMove;
    [Authored] private PickupableItemCollectionZone collectionZone;
    [Authored] private Curve moveCurve = Curve.Ease(0f, 0f, 1f, 1f);
    [Authored] private float moveTime = 0.5f;

    private Routine movementRoutine;
    private Vector3 offset;
    private float currentWeight;
    private bool hasStarted, isOnItsWay, platformTriggered;

    /// <summary>Raised once, when it is all the way down for the first time.</summary>
    public Action OnPlatformTriggered;

    /// <summary>How much of the full weight lies on it, up to 1.</summary>
    public float Load => MathF.Min(currentWeight / weightToMoveMaxDistance, 1f);

    float ISetByHand.NormalizedAxisValue => Load;

    protected override void OnEnabled()
    {
        collectionZone.OnPropertyItemEntered += ItemsChanged;
        collectionZone.OnPropertyItemExited += ItemsChanged;
        if (hasStarted) Start(WeighAgain());
    }

    protected override void OnDisabled()
    {
        collectionZone.OnPropertyItemEntered -= ItemsChanged;
        collectionZone.OnPropertyItemExited -= ItemsChanged;
        isOnItsWay = movementRoutine is { IsRunning: true };
    }

    protected override void OnStarted()
    {
        (offset, hasStarted) = (thisRB.Position, true);
        RecalculateWeight();
    }

    /// <summary>Things may have come or gone meanwhile, and the zone has yet to feel them.</summary>
    private IEnumerator WeighAgain()
    {
        yield return Wait.PhysicsStep;
        RecalculateWeight();
    }

    /// <summary>What lay on it is there again, and lies as low as it did.</summary>
    public void Restore(float normalizedValue)
    {
        Stop(movementRoutine);
        currentWeight = normalizedValue * weightToMoveMaxDistance;
        thisRB.Position = MathUtils.SetY(offset, HeightNow);
    }

    private float HeightNow => offset.y - (distanceToMove * Load);

    private void ItemsChanged(PickupableItem item) => RecalculateWeight();

    public void RecalculateWeight()
    {
        float weight = 0f;
        foreach (var item in collectionZone.CollectionList)
            if (item && item.Rigidbody) weight += item.Rigidbody.Mass;
        if ((weight == currentWeight && !isOnItsWay) || !IsActive) return;

        (currentWeight, isOnItsWay) = (weight, false);
        Stop(movementRoutine);
        movementRoutine = Start(AdjustForWeight(weight));
    }

    private IEnumerator AdjustForWeight(float weight)
    {
        var start = thisRB.Position;
        var target = MathUtils.SetY(start, HeightNow);
        yield return Wait.Over(moveTime, progress => thisRB.MoveTo(Vector3.LerpUnclamped(start, target, moveCurve.Evaluate(progress))));
        thisRB.MoveTo(target);
        if (weight < weightToMoveMaxDistance || platformTriggered) yield break;

        platformTriggered = true;
        OnPlatformTriggered?.Invoke();
    }
}
