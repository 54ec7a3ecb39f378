using System.Collections;
using QuillfenVR;

/// <summary>Goes down under what is put on it, the farther the heavier that is.</summary>
public class WeightPlatform : Component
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
    private bool hasStarted, platformTriggered;

    /// <summary>Raised once, when it is all the way down for the first time.</summary>
    public Action OnPlatformTriggered;

    /// <summary>How much of the full weight lies on it, up to 1.</summary>
    public float Load => MathF.Min(currentWeight / weightToMoveMaxDistance, 1f);

    protected override void OnEnabled()
    {
        collectionZone.OnPropertyItemEntered += ItemsChanged;
        collectionZone.OnPropertyItemExited += ItemsChanged;
        if (hasStarted) RecalculateWeight(); // things may have come or gone meanwhile
    }

    protected override void OnDisabled()
    {
        collectionZone.OnPropertyItemEntered -= ItemsChanged;
        collectionZone.OnPropertyItemExited -= ItemsChanged;
        if (movementRoutine is { IsRunning: true }) currentWeight = float.NaN; // it has yet to get there
    }

    protected override void OnStarted()
    {
        (offset, hasStarted) = (thisRB.Position, true);
        RecalculateWeight();
    }

    private void ItemsChanged(PickupableItem item) => RecalculateWeight();

    public void RecalculateWeight()
    {
        float weight = 0f;
        foreach (var item in collectionZone.CollectionList)
            if (item && item.Rigidbody) weight += item.Rigidbody.Mass;
        if (weight == currentWeight || !IsActive) return;

        currentWeight = weight;
        Stop(movementRoutine);
        movementRoutine = Start(AdjustForWeight(weight));
    }

    private IEnumerator AdjustForWeight(float weight)
    {
        var start = thisRB.Position;
        var target = MathUtils.SetY(start, offset.y - (distanceToMove * Load));
        for (float progress = 0f; progress < 1f; progress += Time.Delta / moveTime)
        {
            thisRB.MoveTo(Vector3.LerpUnclamped(start, target, moveCurve.Evaluate(progress)));
            yield return null;
        }
        thisRB.MoveTo(target);
        if (weight < weightToMoveMaxDistance || platformTriggered) yield break;

        platformTriggered = true;
        OnPlatformTriggered?.Invoke();
    }
}
