/*
 * Takes in what enters a zone, freezes it and throws it to a landing place. Blocks of ice go
 * straight into the queue; other stowable items first sink in a list, without buoyancy, until
 * Freeze turns them into blocks. OnFrame freezes first and then throws at most one waiting item,
 * each after the flight of the one before and a pause. Queued items are put aside from the world,
 * so the queue is laid out before a save and on disabling.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A hole in a frozen pond: what sinks in it freezes, and is thrown out again, one thing after the other.</summary>
public class IceHoleController : Component
{
    private const float LongestSinking = 1.5f, SmallestScale = 0.01f, SecondsToGrow = 0.2f;
    private const float BesideEachOther = 0.2f; // metres

    [Authored] private PickupableItemCollectionZone itemCollectionZone;

    /// <summary>Within the zone.</summary>
    [Authored] private Transform throwFromLocation;

    /// <summary>Metres a second.</summary>
    [Authored] private float overallShotSpeed = 3.5f;
    [Authored] private UniqueObjectData throwToLocationData;

    /// <summary>Seconds, after a thing has landed.</summary>
    [Authored] private float minTimeBetweenThrows = 1.5f;

    /// <summary>Knows how cold it is, and what never freezes. It does nothing by itself.</summary>
    [Authored] private FreezeItemsIfBelowTemperature itemFreezer;

    /// <summary>
    /// An item is in this list or in the queue, not in both: Freeze removes it here before Take
    /// enqueues it.
    /// </summary>
    private readonly List<SinkingItem> currentObjectsThrownIn = [];
    private readonly Queue<PickupableItem> itemsWaitingToBeThrown = [];
    /// <summary>
    /// Set from the throw until the item leaves the zone. Meanwhile its entering is ignored, or the
    /// hole would swallow its own throw.
    /// </summary>
    private PickupableItem itemCurrentlyBeingThrown;
    private float timeUntilNextThrow;
    private int thrown;

    /// <summary>
    /// BuoyancyBefore is what LetFloat gives back; FreezesAt is a point in time, not a duration.
    /// </summary>
    private readonly record struct SinkingItem(PickupableItem Item, BuoyancyBodyController Body, float BuoyancyBefore, float FreezesAt);

    protected override void OnEnabled()
    {
        timeUntilNextThrow = minTimeBetweenThrows;
        itemCollectionZone.OnPropertyItemEntered += ItemEntered;
        itemCollectionZone.OnPropertyItemExited += ItemExited;
        SaveStateManager.Instance.OnPreprocessSave += LayOutForSave;
    }

    protected override void OnDisabled()
    {
        itemCollectionZone.OnPropertyItemEntered -= ItemEntered;
        itemCollectionZone.OnPropertyItemExited -= ItemExited;
        SaveStateManager.Instance?.OnPreprocessSave -= LayOutForSave;
        // Whatever is still sinking gets its buoyancy back, since no frame will do it any more.
        foreach (var sinking in currentObjectsThrownIn) LetFloat(sinking);
        currentObjectsThrownIn.Clear();
        itemCurrentlyBeingThrown = null;
        LayOut();
    }

    private void LayOutForSave(ProposedSave save) => LayOut();

    /// <summary>What waits in the hole would be nowhere.</summary>
    private void LayOut()
    {
        while (itemsWaitingToBeThrown.TryDequeue(out var item))
        {
            // Something may have been destroyed while it waited.
            if (!item) continue;

            item.WorldItem.PutIntoWorld();
            item.Transform.Position = ChooseLandingSpot();
        }
    }

    /// <summary>What is thrown onto another block would bounce back into the hole.</summary>
    private Vector3 ChooseLandingSpot() => UniqueObjectManager.Instance.GetObjectByUniqueObjectData(throwToLocationData).Transform.Position
        + (Quaternion.Euler(0f, 137.5f * thrown++, 0f) * Vector3.Forward * BesideEachOther);

    // ---- in ----
    private void ItemEntered(PickupableItem item)
    {
        // Stands before the check for known items, so it is asked at each entry, even that of an
        // item being thrown.
        if (HoldsFish(item.WorldItem)) AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.FishIcing);
        if (item == itemCurrentlyBeingThrown || itemsWaitingToBeThrown.Contains(item) || currentObjectsThrownIn.Exists(s => s.Item == item)) return;

        if (item.WorldItem.GetPropertyItem<IceBlockWithItem>() is not null)
        {
            Take(item);
            return;
        }
        // Things that can't go into the inventory are left to float; ConvertToIceBlock.Freeze
        // makes no block for them either.
        if (!StowableItem.IsStowBehaviour(item.WorldItem, StowBehaviour.InventoryItem)) return;

        var body = item.WorldItem.GetPropertyItem<BuoyancyBodyController>() ?? item.Add<BuoyancyBodyController>();
        // The multiplier has to be noted before it is set to zero below.
        currentObjectsThrownIn.Add(new(item, body, body.BuoyanceMultiplier, Time.Now + LongestSinking));
        body.BuoyanceMultiplier = 0f;
        body.StopSuspendingAtSurface();
    }

    /// <summary>
    /// A frozen fish is inactive in its block, so it is looked up in the block's saved state.
    /// </summary>
    private static bool HoldsFish(WorldItem item) => item.GetPropertyItem<FishController>() is not null
        || item.GetPropertyItem<IceBlockWithItem>()?.ItemStateWithinBlock?.GetPropertyItemStateByType(typeof(FishController).AssemblyQualifiedName) is not null;

    private void ItemExited(PickupableItem item)
    {
        // From now on the item counts as new, and is taken again if it falls back in.
        if (item == itemCurrentlyBeingThrown) itemCurrentlyBeingThrown = null;
        int sinking = currentObjectsThrownIn.FindIndex(s => s.Item == item);
        if (sinking < 0) return;

        LetFloat(currentObjectsThrownIn[sinking]);
        currentObjectsThrownIn.RemoveAt(sinking);
    }

    private static void LetFloat(SinkingItem sinking)
    {
        // The body may be gone along with its item.
        if (sinking.Body) sinking.Body.BuoyanceMultiplier = sinking.BuoyancyBefore;
    }

    private void Take(PickupableItem item)
    {
        item.WorldItem.PutAside();
        itemsWaitingToBeThrown.Enqueue(item);
    }

    // ---- and out ----
    protected override void OnFrame()
    {
        // Comes before the look at the queue, so a block made in this frame starts its wait at
        // once.
        Freeze();
        if (itemCurrentlyBeingThrown && itemCurrentlyBeingThrown.Rigidbody is { } flying) flying.Drag = 0f; // the water would hold it
        if (itemsWaitingToBeThrown.Count == 0)
        {
            // Held at the full pause while nothing waits, so the first arrival isn't thrown
            // immediately.
            timeUntilNextThrow = minTimeBetweenThrows;
            return;
        }
        timeUntilNextThrow -= Time.Delta;
        // A flight of 0.8 seconds and the pause of 1.5 make 2.3 until the next throw. If the
        // dequeued item no longer exists, the timer stays at or below zero and the next one gets
        // its turn in the following frame.
        if (timeUntilNextThrow <= 0f && itemsWaitingToBeThrown.Dequeue().Alive is { } item) timeUntilNextThrow = Throw(item) + minTimeBetweenThrows;
    }

    /// <summary>All that is under water. What is too tall for that freezes where it stands.</summary>
    private void Freeze()
    {
        // Backwards, because entries are removed on the way.
        for (int i = currentObjectsThrownIn.Count - 1; i >= 0; i--)
        {
            var sinking = currentObjectsThrownIn[i];
            // Waits only while the item exists, sticks out of the water and has time left. Entered
            // at 10 seconds, it freezes at 11.5 at the latest.
            if (sinking.Item && sinking.Body.PercentageUnderwater < 1f && Time.Now < sinking.FreezesAt) continue;

            currentObjectsThrownIn.RemoveAt(i);
            if (!sinking.Item) continue;

            // Restored before freezing, or the item would keep a buoyancy of zero when it comes
            // out of the ice.
            LetFloat(sinking);
            var block = itemFreezer.Freeze(sinking.Item.WorldItem);
            // What the freezer refuses is thrown out as it is.
            Take(block == null ? sinking.Item : block.PickupableItem);
        }
    }

    /// <summary>The result is how long it flies.</summary>
    private float Throw(PickupableItem item)
    {
        // Must be set before the item returns to the world, because the throw starts inside the
        // zone.
        itemCurrentlyBeingThrown = item;
        item.WorldItem.PutIntoWorld();
        var body = item.Rigidbody;
        body.SetPose(throwFromLocation.Position, item.Transform.Rotation);
        (body.Drag, body.AngularVelocity) = (0f, Vector3.Zero);
        // Each call of ChooseLandingSpot moves on by 137.5 degrees: 0, 137.5, 275, then 412.5,
        // which is 52.5. Call it once a throw.
        body.Velocity = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(body, ChooseLandingSpot(), overallShotSpeed, out float flight);
        // An older tween still running would work against the scale set next.
        item.StopTweens();
        item.Transform.LocalScale = Vector3.One * SmallestScale;
        item.Transform.ScaleTo(1f, SecondsToGrow).Ease(Easing.QuadInOut);
        return flight;
    }
}
