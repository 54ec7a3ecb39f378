/*
 * The first item to enter the zone starts a timer, and when that runs out ItemRetrievalManager
 * enforces the zone's maximum once for the whole burst.
 */
using QuillfenVR;

/// <summary>Keeps the things that always grow back from piling up in one area.</summary>
public class LimitContinuouslySuppliedItemsInArea : Component
{
    [Authored] private bool limitOnLowPerfPlatforms = true, limitOnHighPerfPlatforms;
    [Authored] private BaseCollectionZone zone;

    /// <summary>All that comes in meanwhile is dealt with at once.</summary>
    [Authored] private float delayBeforeEnforcing = 0.25f;

    private bool isDelayedEnforcePending;

    protected override void OnEnabled()
    {
        if (FenPlatformManager.IsPerformanceLevelBelowStandard ? limitOnLowPerfPlatforms : limitOnHighPerfPlatforms) zone.OnItemEnterTrigger += ItemEntered;
        else Enabled = false;
    }

    protected override void OnDisabled()
    {
        zone.OnItemEnterTrigger -= ItemEntered;
        // The flag has to be cleared along with the call, or ItemEntered would return early for
        // good after the next enabling.
        if (isDelayedEnforcePending) TimeManager.CancelInvoke(Enforce);
        isDelayedEnforcePending = false;
    }

    private void ItemEntered(PhysicsItem item, BaseCollectionZone entered)
    {
        // The timer isn't restarted: with a delay of 0.25, items entering at 0 and 0.2 seconds are
        // both dealt with at 0.25.
        if (isDelayedEnforcePending) return;

        isDelayedEnforcePending = true;
        TimeManager.Invoke(Enforce, delayBeforeEnforcing);
    }

    private void Enforce()
    {
        isDelayedEnforcePending = false;
        ItemRetrievalManager.Instance?.EnforceMaximumItemsInZone(zone);
    }
}
