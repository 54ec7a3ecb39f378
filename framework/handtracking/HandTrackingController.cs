namespace QuillfenVR;

/// <summary>A bare hand in place of a controller. Without cameras that see hands, it is never in use.</summary>
public class HandTrackingController : Component
{
    /// <summary>The hand is seen and drives the rig's hand.</summary>
    public virtual bool IsUsingHand => false;

    /// <summary>The player has laid the controller down, or taken it up again.</summary>
    public event Action ControllerTypeChanged = delegate { };

    protected void ReportControllerType() => ControllerTypeChanged();

    public virtual bool ShouldGrab(GrabbableItem item) => false;
    public virtual bool ShouldRelease(GrabbableItem item) => false;
    public virtual void ResetGrabCheck() { }
    public virtual void ClearGrabType() { }
    public virtual Vector3 CalculateReleaseVelocity(float throwForceMultiplier, bool clearSamples) => Vector3.Zero;
}

/// <summary>An item's own values for the filter of a bare hand that holds it.</summary>
public class HandTrackingFilterCustomValues : Component;

/// <summary>A collider on a bone of a bare hand.</summary>
public class HandTrackingBoneCollider : Component
{
    [Authored] private HandController handController;
    public HandController HandController => handController;
}
