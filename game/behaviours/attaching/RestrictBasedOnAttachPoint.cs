/*
 * Sets the restriction of a grabbable controller by whether an attach point is occupied. Enabling
 * applies the present state, and after that each event hands its own full or empty value to
 * Refresh. The memory of a first lock outlasts disabling, since nothing here clears it.
 */
using QuillfenVR;

/// <summary>Locks a lever while something hangs on a point, or while nothing does.</summary>
public class RestrictBasedOnAttachPoint : Component
{
    public enum RestrictOnAttachTypes { RestrictWhenFull, RestrictWhenEmpty }

    [Authored] private AttachPoint point;
    [Authored] private LimitedIndirectGrabbableController toRestrict;
    [Authored] private RestrictOnAttachTypes type;

    /// <summary>Once freed after its first lock, it stays free.</summary>
    [Authored] private bool onlySetRestrictedStateOnce;

    private bool didRestrict;

    protected override void OnEnabled()
    {
        Refresh(isFull: point.IsAttached);
        point.OnChildAttached += Point_OnChildAttached;
        point.OnChildDetached += Point_OnChildDetached;
    }

    protected override void OnDisabled()
    {
        point.OnChildAttached -= Point_OnChildAttached;
        point.OnChildDetached -= Point_OnChildDetached;
    }

    private void Point_OnChildAttached(AttachPoint thisPoint, Attachment attachment) => Refresh(isFull: true);
    private void Point_OnChildDetached(AttachPoint thisPoint, Attachment attachment) => Refresh(isFull: false);

    private void Refresh(bool isFull)
    {
        // Under RestrictWhenEmpty the right side is false, so an empty point gives false == false
        // and locks; a full one gives true == false and frees.
        bool locks = isFull == (type == RestrictOnAttachTypes.RestrictWhenFull);
        // Only renewed locks are dropped, freeing still goes through: with RestrictWhenEmpty,
        // empty locks, attaching frees, and emptying again changes nothing.
        if (locks && didRestrict && onlySetRestrictedStateOnce) return;

        toRestrict.SetIsRestricted(locks);
        didRestrict |= locks;
    }
}
