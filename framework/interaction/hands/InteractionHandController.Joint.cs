using QuillfenVR.SceneManagement;

namespace QuillfenVR;

// The joint that draws a held item along, and the snapping of items into a fixed pose.
public partial class InteractionHandController
{
    private const float TravelUntilWorkingBreakForce = 0.1f;
    private const float SnapDoneWithin = 0.1f, SnapDoneWithinDegrees = 1f;
    private const float FastHand = 1f;

    private static readonly JointLimit HoldLimit = new(0.14f, bounciness: 10f, contactDistance: 0.1f);
    private static readonly JointDrive NoDrive = new(0f, 0f, float.PositiveInfinity);
    private static readonly JointDrive HoldDrive = new(1000000f, 0f, 500f);
    private static readonly JointDrive SnapDrive = new(2500f, 100f, 100f);
    private static readonly JointDrive SnapTurnDrive = new(100f, 0f, 20f);

    [Authored] private Transform cfjTransform;
    [Authored] private bool newGrabbingSystem = true;
    [Authored] private float desiredBreakForce = 1500f, desiredBreakTorque = 1000f;
    [Authored] private float desiredBreakForceNewGrabbingSystem = 40f, desiredBreakTorqueNewGrabbingSystem = 2000f;
    [Authored] private float startingBreakForce = 50000f, startingBreakTorque = 50000f;
    [Authored] private float baseMaximumJointForce = 500f, maximumJointForceVelocityMultiplier = 10000f;

    private Joint cfj;
    private JointEvents jointEvents;
    private float distanceHandHasMovedSinceLastSuccessfulGrab;
    private Vector3 previousHandPositionForGrabbing;
    private bool isJointBreakLerpComplete, lockJoint;
    private bool isSnappingToPosition, isSnappingToRotation;
    private Vector3 snapPosOffset, snapInvPosOffset;
    private Quaternion snapRotOffset = Quaternion.Identity;

    public Transform CfjTransform => cfjTransform;
    private float WorkingBreakForce => newGrabbingSystem ? desiredBreakForceNewGrabbingSystem : desiredBreakForce;
    private float WorkingBreakTorque => newGrabbingSystem ? desiredBreakTorqueNewGrabbingSystem : desiredBreakTorque;

    public void MakeNewCFJ()
    {
        cfj = cfjTransform.Add<Joint>();
        if (cfj == null) Log.Error($"Failed to create new joint on hand! {Name}", SceneObject);
        else if (newGrabbingSystem) SetConfigurableJointSettingsNew(false, null);
    }

    public void SetConfigurableJointSettings(bool setStartingBreakValues, GrabbableItem item)
    {
        if (newGrabbingSystem) SetConfigurableJointSettingsNew(setStartingBreakValues, item);
    }

    /// <summary>Sets the joint up for an empty hand (no item), for holding, or for drawing an item into its pose.</summary>
    public void SetConfigurableJointSettingsNew(bool setStartingBreakValues, GrabbableItem item)
    {
        if (cfj == null) return;

        bool holds = item != null;
        bool snapsPosition = holds && isSnappingToPosition, snapsRotation = holds && isSnappingToRotation;
        if (!holds || lockJoint) SetBreakValues(float.PositiveInfinity, float.PositiveInfinity);
        else if (setStartingBreakValues) SetBreakValues(startingBreakForce, startingBreakTorque);

        cfj.AngularXMotion = cfj.AngularYMotion = cfj.AngularZMotion = holds && !snapsRotation ? JointMotion.Locked : JointMotion.Free;
        cfj.AngularXDrive = cfj.AngularYZDrive = snapsRotation ? SnapTurnDrive : holds ? new JointDrive(0f, 0f, 0f) : NoDrive;
        cfj.TargetRotation = snapsRotation ? SnappingTargetRotation(item) : Quaternion.Identity;

        cfj.AutoConnectedAnchor = false;
        var grabPoint = grabHandCollectionZone.Transform.Position;
        cfj.Anchor = snapsPosition ? cfjTransform.ToLocalPoint(mountOrientation.Position) : holds ? cfjTransform.ToLocalPoint(grabPoint) : Vector3.Zero;
        cfj.ConnectedAnchor = snapsPosition ? snapInvPosOffset : holds ? item.Transform.ToLocalPoint(grabPoint) : Vector3.Zero;
        cfj.XMotion = cfj.YMotion = cfj.ZMotion = holds && !snapsPosition ? JointMotion.Limited : JointMotion.Free;
        cfj.LinearLimit = holds ? HoldLimit : default;
        cfj.XDrive = cfj.YDrive = cfj.ZDrive = snapsPosition ? SnapDrive : holds ? HoldDrive : NoDrive;

        cfj.Projection = holds ? JointProjection.Position | JointProjection.Rotation : JointProjection.None;
        cfj.ProjectionDistance = holds ? 10f : 0.1f;
        cfj.ProjectionAngle = 180f;
    }

    private void SetBreakValues(float force, float torque) => (cfj.BreakForce, cfj.BreakTorque) = (force, torque);

    /// <summary>Joins an item to the hand in the pose in which it is now. False when the hand has no joint.</summary>
    public bool AddConnectedBody(Body body, GrabbableItem item)
    {
        if (cfj == null)
        {
            Log.Error($"ConfigurableJoint on hand was null when tried to AddConnectedBody for {(item == null ? "a null grabbableItem" : item.Name)}. The issue is probably not caused by this item, but a previously grabbed item breaking the hand's cfj.");
            return false;
        }
        if (newGrabbingSystem) SetConfigurableJointSettingsNew(true, item);
        cfj.ConnectedBody = body;
        return true;
    }

    public void RemoveConnectedBody()
    {
        if (cfj == null) return;

        cfj.ConnectedBody = null;
        SetConfigurableJointSettings(false, null);
    }

    /// <summary>A locked joint never breaks, as during a teleport.</summary>
    public void SetJointLocked(bool locked)
    {
        lockJoint = locked;
        if (cfj == null) return;

        if (locked) SetBreakValues(float.PositiveInfinity, float.PositiveInfinity);
        else SetBreakValues(WorkingBreakForce, WorkingBreakTorque);
    }

    public void ResetBreakForce()
    {
        isJointBreakLerpComplete = false;
        distanceHandHasMovedSinceLastSuccessfulGrab = 0f;
        previousHandPositionForGrabbing = Transform.Position;
        if (cfj != null && !lockJoint) SetBreakValues(startingBreakForce, startingBreakTorque);
    }

    public void ManuallyReleaseJoint()
    {
        if (cfj == null) MakeNewCFJ();
        SetConfigurableJointSettings(false, null);
        TryRelease(applyReleaseForces: true, forced: true);
    }

    /// <summary>A fresh grab is all but unbreakable, so that an item can be pulled out of wherever it stuck; then it wears off.</summary>
    private void RampBreakForce()
    {
        if (isJointBreakLerpComplete) return;

        if (cfj == null)
        {
            Log.Error($"Hand joint became null while item is still held, trying to force release so it can be recreated: {handController.Handedness} / {currGrabbedItem}");
            TryRelease(applyReleaseForces: false, forced: true);
            MakeNewCFJ();
            return;
        }
        // What settles down in a new place must not tear things out of the hand.
        if (MultiSceneController.Instance && MultiSceneController.Instance.HasChangedSceneGroupRecently()) distanceHandHasMovedSinceLastSuccessfulGrab = 0f;
        else distanceHandHasMovedSinceLastSuccessfulGrab += Vector3.Distance(Transform.Position, previousHandPositionForGrabbing);
        float t = distanceHandHasMovedSinceLastSuccessfulGrab / TravelUntilWorkingBreakForce;
        if (lockJoint) SetBreakValues(float.PositiveInfinity, float.PositiveInfinity);
        else SetBreakValues(
            Maths.Lerp(startingBreakForce, WorkingBreakForce * currGrabbedItem.BreakForceMultiplier, t),
            Maths.Lerp(startingBreakTorque, WorkingBreakTorque * currGrabbedItem.BreakTorqueMultiplier, t));
        isJointBreakLerpComplete = t >= 1f;
    }

    private void StrengthenDriveInFastMotion()
    {
        if (itemVelocities.Count == 0 || itemVelocities[^1].LengthSquared <= FastHand * FastHand) return;

        if (cfj == null)
        {
            Log.Warning("Cfj should never be null here, but it might happen is some very weird cases");
            return;
        }
        var drive = cfj.XDrive;
        drive.maxForce = baseMaximumJointForce + maximumJointForceVelocityMultiplier;
        if (drive.maxForce == cfj.XDrive.maxForce) return;

        cfj.XDrive = cfj.YDrive = cfj.ZDrive = drive;
    }

    /// <summary>The physics has removed the joint: the item flies off, and the hand gets a new one.</summary>
    public void JointBreakJointHasBrokenAndBeenDestroyed(float breakForce)
    {
        if (cfj is null) Log.Info($"Hand joint has broken, cfj reference was already null. ({handController.Handedness})");
        else if (breakForce < cfj.BreakForce && breakForce < cfj.BreakTorque)
            Log.Error($"Hand joint has broken: Break force should never be less than break force of joint (was {breakForce} but joint allows {cfj.BreakForce} force and {cfj.BreakTorque} torque.");
        else
            Log.Info($"Hand joint has broken in the expected way. ({handController.Handedness},  {(currGrabbedItem == null ? "NULL" : currGrabbedItem.Name)}, breakForce={breakForce}, cfg.breakforce={cfj.BreakForce}Frame:{Time.FrameCount})");

        cfj = null;
        TryRelease(applyReleaseForces: true, forced: true);
        MakeNewCFJ();
    }

    // ---- snapping: asked for while an item is being grabbed, before it is joined ----
    public void SnapItemPosition(Vector3 snapPosOffset, Vector3 snapInvPosOffset)
    {
        if (!CanSnap("position", isSnappingToPosition)) return;

        (isSnappingToPosition, this.snapPosOffset, this.snapInvPosOffset) = (true, snapPosOffset, snapInvPosOffset);
    }

    public void SnapItemRotation(Quaternion snapRotOffset)
    {
        if (!CanSnap("rotation", isSnappingToRotation)) return;

        (isSnappingToRotation, this.snapRotOffset) = (true, snapRotOffset);
    }

    private bool CanSnap(string what, bool isSnapping)
    {
        if (currGrabbedItem is not PickupableItem) Log.Error($"Can not snap non-pickupable to {what}");
        else if (isSnapping) Log.Error($"Can not snap to {what} when already snapping to {what}");
        else return true;
        return false;
    }

    private Vector3 SnapPosition => mountOrientation.ToWorldPoint(snapPosOffset);
    private Quaternion SnapRotation => mountOrientation.Rotation * snapRotOffset;

    /// <summary>The turn that the joint's drive has to make, seen from the pose in which the joint was made.</summary>
    private Quaternion SnappingTargetRotation(GrabbableItem item)
    {
        var toJoint = cfjTransform.Rotation.Inverse;
        var wanted = toJoint * item.Transform.Rotation * snapRotOffset.Inverse * (toJoint * mountOrientation.Rotation).Inverse;
        return wanted;
    }

    private void FinishSnappingWhenThere()
    {
        if (!isSnappingToPosition && !isSnappingToRotation) return;

        var item = currGrabbedItem.Transform;
        if (isSnappingToPosition && Vector3.Distance(item.Position, SnapPosition) >= SnapDoneWithin) return;
        if (isSnappingToRotation && Quaternion.Angle(SnapRotation, item.Rotation) >= SnapDoneWithinDegrees) return;

        FinishSnapping();
    }

    public void ForceSnappingToComplete()
    {
        if (isSnappingToPosition || isSnappingToRotation) FinishSnapping();
    }

    private void FinishSnapping()
    {
        if (currGrabbedItem == null) return;

        var position = isSnappingToPosition ? SnapPosition : currGrabbedItem.Transform.Position;
        var rotation = isSnappingToRotation ? SnapRotation : currGrabbedItem.Transform.Rotation;
        isSnappingToPosition = isSnappingToRotation = false;
        ReorientCurrItemInHand(position, rotation);
    }

    /// <summary>Puts the held item into another pose, and holds it there.</summary>
    public void ReorientCurrItemInHand(Vector3 position, Quaternion rotation)
    {
        if (currGrabbedItem == null || cfj == null) return;

        BringFollower(); // the joint hangs on it
        cfj.ConnectedBody = null;
        currGrabbedItem.Transform.SetPose(position, rotation);
        var body = currGrabbedItem.Rigidbody;
        if (body != null) body.SetPose(position, rotation);
        SetConfigurableJointSettings(false, currGrabbedItem);
        if (body != null) cfj.ConnectedBody = body;
    }
}
