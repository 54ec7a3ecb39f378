using QuillfenVR;

/// <summary>A bolt that keeps a door shut while it is pushed home, at its upper end.</summary>
public class BoltLocksDoor : Component
{
    [Authored] private GrabbableSlider bolt;
    [Authored] private GrabbableHinge hinge;
    [Authored] private LockingDoor door;

    /// <summary>Before an open door the bolt meets nothing.</summary>
    protected override void OnFrame() => door.IsDoorLocked = bolt.NormalizedAxisValue > 0.5f && hinge.IsLowerLocked;
}
