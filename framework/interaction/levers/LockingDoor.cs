namespace QuillfenVR;

/// <summary>A door that can be locked. It has two hinges, one that swings open and one that only rattles, and the hand gets one of them.</summary>
/// <remarks>Starts with the moving one to take. What lies behind a locked door can't be taken either.</remarks>
public class LockingDoor : Component
{
    [Authored] private GrabbableHinge movingDoor, lockedDoor;

    [Authored] private bool isDoorLocked;

    /// <summary>Everything behind the door lies below this.</summary>
    [Authored] private UniqueObjectData grabbableContentsRootUniqueData;
    [Authored] private List<WorldItemData> datasOfGrabbablesToIgnore = [];

    private readonly List<GrabbableItem> grabbablesToToggleWithLock = [];
    private Transform grabbableContentsRoot;
    private bool lastDoorLockState;

    /// <summary>Whether it should be locked; the door follows within a frame.</summary>
    public bool IsDoorLocked { get => isDoorLocked; set => isDoorLocked = value; }

    protected override void OnStarted()
    {
        if (grabbableContentsRootUniqueData != null && UniqueObjectManager.Instance.GetObjectByUniqueObjectData(grabbableContentsRootUniqueData) is { } root)
            grabbableContentsRoot = root.Transform;
        SetDoorLocked(isDoorLocked);
    }

    protected override void OnFrame()
    {
        if (isDoorLocked != lastDoorLockState) SetDoorLocked(isDoorLocked);
    }

    public void SetDoorLocked(bool isLocked)
    {
        if (isLocked == lastDoorLockState) return;

        isDoorLocked = lastDoorLockState = isLocked;
        if (isLocked) HandOver(movingDoor.Grabbable, lockedDoor.Grabbable);
        else HandOver(lockedDoor.Grabbable, movingDoor.Grabbable);

        if (grabbableContentsRoot == null) return;

        grabbablesToToggleWithLock.Clear();
        grabbableContentsRoot.SceneObject.AllBelow(grabbablesToToggleWithLock, includeInactive: true);
        foreach (var thing in grabbablesToToggleWithLock)
        {
            if (thing.WorldItem != null && datasOfGrabbablesToIgnore.Contains(thing.WorldItem.Data)) continue;

            thing.LeaveHand(applyReleaseForces: true);
            thing.Enabled = !isLocked;
        }
    }

    /// <summary>Whoever holds the one door finds the other in the hand.</summary>
    private static void HandOver(GrabbableItem from, GrabbableItem to)
    {
        to.Enabled = true;
        if (from.CurrInteractableHand.Alive is { } hand)
        {
            hand.TryRelease(applyReleaseForces: true, forced: true);
            hand.ReGrabGrabbable(to);
        }
        from.Enabled = false;
    }
}
