using QuillfenVR.SceneManagement;

namespace QuillfenVR;

// The joint that draws a held item along, and the snapping of items into a fixed pose.
public partial class InteractionHandController
{
    private const float TravelUntilWorkingBreakForce = 0.1f;
    private const float SnapDoneWithin = 0.1f, SnapDoneWithinDegrees = 1f;

    /// <summary>How fast, per second, the hand draws a held item to its place, and with how many newtons a kilogram at most.</summary>
    private const float Firmness = 60f, Strength = 100f;

    /// <summary>Newtons that even the heaviest item is drawn with. A table stands firm against it.</summary>
    private const float MostStrength = 120f;

    /// <summary>Newtons with which even the lightest can push a glass.</summary>
    private const float LeastStrength = 2.5f;

    /// <summary>Metres from its middle with which a hand can turn even the smallest item.</summary>
    private const float HalfAPalm = 0.05f;

    /// <summary>What stays behind tugs at the hand with so many newtons a metre. The grip bears too much of it for a while.</summary>
    private const float TugPerMetre = 133f, SecondsUntilItSlips = 0.3f;

    private static readonly JointDrive NoDrive = new(0f, 0f, float.PositiveInfinity);
    private static readonly JointDrive SnapDrive = new(2500f, 100f, 100f);
    private static readonly JointDrive SnapTurnDrive = new(100f, 0f, 20f);

    [Authored] private Transform cfjTransform;
    [Authored] private bool newGrabbingSystem = true;
    [Authored] private float desiredBreakForce = 1500f, desiredBreakTorque = 1000f;
    [Authored] private float desiredBreakForceNewGrabbingSystem = 40f, desiredBreakTorqueNewGrabbingSystem = 2000f;
    [Authored] private float startingBreakForce = 50000f, startingBreakTorque = 50000f;
    [Authored] private float baseMaximumJointForce = 500f, maximumJointForceVelocityMultiplier = 10000f;

    private Joint cfj;
    private (Vector3 Place, Quaternion Turn) grip; // how the held item's middle lies in the hand
    private Vector3 middleOfHeld; // where that is in the item
    private (Vector3 Place, Quaternion Turn) wanted; // where the hand had it go in the last physics step
    private Vector3 wantedSpeed, wantedSpin;
    private float secondsTooFar;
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

        cfj.AngularXDrive = cfj.AngularYZDrive = snapsRotation ? SnapTurnDrive : NoDrive;
        cfj.TargetRotation = snapsRotation ? SnappingTargetRotation(item) : Quaternion.Identity;

        cfj.AutoConnectedAnchor = false;
        // Drawn by its middle, an item isn't turned by the pull: pull and turn don't fight, however long and light it is.
        var body = holds ? item.Rigidbody : null;
        var middle = body != null ? item.Transform.Position + (item.Transform.Rotation * body.CenterOfMass) : cfjTransform.Position;
        cfj.Anchor = cfjTransform.ToLocalPoint(snapsPosition ? mountOrientation.Position : middle);
        cfj.ConnectedAnchor = snapsPosition ? snapInvPosOffset : holds ? item.Transform.ToLocalPoint(middle) : Vector3.Zero;
        cfj.XDrive = cfj.YDrive = cfj.ZDrive = snapsPosition ? SnapDrive : NoDrive;
        if (holds) TakeGrip(middle, item.Transform.Rotation);
        if (body != null) middleOfHeld = body.CenterOfMass;
    }

    private void TakeGrip(Vector3 middle, Quaternion rotation)
    {
        var toHand = cfjTransform.Rotation.Inverse;
        grip = (toHand * (middle - cfjTransform.Position), toHand * rotation);
        wanted = (middle, rotation);
        (wantedSpeed, wantedSpin, secondsTooFar) = (Vector3.Zero, Vector3.Zero, 0f);
    }

    /// <summary>A fish on a rod, or a slice on a plate, moves the middle of what is held, and not its place in the hand.</summary>
    private void KeepGrip(Body body)
    {
        var shift = body.CenterOfMass - middleOfHeld;
        if (shift == Vector3.Zero) return;

        middleOfHeld += shift;
        grip.Place += grip.Turn * shift;
        wanted.Place += wanted.Turn * shift;
    }

    /// <summary>Where a spot of the held item belongs, seen from the hand and in metres of the play
    /// space, even while something keeps it from getting there.</summary>
    public Vector3 FindInGrip(Vector3 spot)
    {
        var item = currGrabbedItem.Transform;
        return (HasGrip ? grip.Place + (grip.Turn * (Vector3.Scale(spot, item.WorldScale) - middleOfHeld)) : Transform.ToLocalPoint(item.ToWorldPoint(spot))) / Rig.UniformScale;
    }

    /// <summary>Where a spot of the held item is, or will be once the item is drawn into its pose.</summary>
    public Vector3 FindOnceDrawn(Vector3 spot)
    {
        if (HasGrip) return FindInGrip(spot);

        var item = currGrabbedItem.Transform;
        return Transform.ToLocalPoint(
            (isSnappingToPosition ? SnapPosition : item.Position)
                + ((isSnappingToRotation ? SnapRotation : item.Rotation) * Vector3.Scale(spot, item.WorldScale))) / Rig.UniformScale;
    }

    /// <summary>How the held item is turned there, or will be once it is drawn into its pose.</summary>
    public Quaternion TurnInGrip =>
        HasGrip ? grip.Turn : Transform.Rotation.Inverse * (isSnappingToRotation ? SnapRotation : currGrabbedItem.Transform.Rotation);

    private bool HasGrip => !isSnappingToPosition && !isSnappingToRotation && cfj != null && cfj.ConnectedBody is not null;

    private void SetBreakValues(float force, float torque) => (cfj.BreakForce, cfj.BreakTorque) = (force, torque);

    /// <summary>Joins an item to the hand in the pose in which it is now. False when the hand has no joint.</summary>
    public bool AddConnectedBody(Body body, GrabbableItem item)
    {
        if (cfj == null)
        {
            Log.Error($"ConfigurableJoint on hand was null when tried to AddConnectedBody for {(item == null ? "a null grabbableItem" : item.Name)}. "
                + "The issue is probably not caused by this item, but a previously grabbed item breaking the hand's cfj.");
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
        if (cfj == null)
        {
            Log.Error($"Hand joint became null while item is still held, trying to force release so it can be recreated: {handController.Handedness} / {currGrabbedItem}");
            TryRelease(applyReleaseForces: false, forced: true);
            MakeNewCFJ();
            return;
        }
        if (isJointBreakLerpComplete) return;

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

    /// <summary>
    /// Before each physics step: what the hand's own motion changes by, the held item gets at once. So the joint can be soft:
    /// it only carries, presses and catches up, and what is in the way stops the item.
    /// </summary>
    private void TakeAlong()
    {
        if (cfj == null || cfj.ConnectedBody is not { } body) return;

        KeepGrip(body);
        if (Slips(body)) return;

        float h = Time.Delta;
        var hand = followerAlignTransform;
        var (place, turn) = (hand.Position + (hand.Rotation * grip.Place), hand.Rotation * grip.Turn);
        float share = 1f / Time.StepsLeft; // of the way, as the follower's
        var (speed, spin) = ((place - wanted.Place) * (share / h), SpinBetween(wanted.Turn, turn) * (share / h));
        if (speed.LengthSquared > MAX_VELOCITY * MAX_VELOCITY)
        {
            // Nobody is that fast: the hand was put elsewhere, and the item with it.
            body.Position += place - body.WorldCenterOfMass;
            speed = Vector3.Zero;
        }
        else (place, turn) = (Vector3.Lerp(wanted.Place, place, share), Quaternion.Lerp(wanted.Turn, turn, share));
        if (!isSnappingToPosition)
        {
            cfj.XDrive = cfj.YDrive = cfj.ZDrive = HoldDrive(body.Mass, lever: 1f);
            if (body.UseGravity) body.AddForce(-World.Current.Physics.Gravity, ForceKind.Acceleration); // or it would sag
            float most = (baseMaximumJointForce + (maximumJointForceVelocityMultiplier * (speed.Length + wantedSpeed.Length))) * h / body.Mass;
            body.Velocity += Vector3.ClampLength(Needed(speed - wantedSpeed, ((place - body.WorldCenterOfMass) / h) - body.Velocity), most);
        }
        if (!isSnappingToRotation)
        {
            cfj.AngularXDrive = cfj.AngularYZDrive = HoldDrive(body.Mass, HalfAPalm + body.Spread);
            body.AngularVelocity += Needed(spin - wantedSpin, (SpinBetween(body.Rotation, turn) / h) - body.AngularVelocity);
        }
        (wanted, wantedSpeed, wantedSpin) = ((place, turn), speed, spin);
    }

    /// <summary>The player rides in something that has moved: the hand's body, and what it holds, are taken along at once.</summary>
    internal void Ride(Transform cabin, Vector3 from, Quaternion turn)
    {
        if (follower != null) follower.PhysicsItem.PrimaryRigidbody.SetPose(Moved(follower.Transform.Position), turn * follower.Transform.Rotation);
        if (cfj == null || cfj.ConnectedBody is not { } body) return;

        wanted = (Moved(wanted.Place), turn * wanted.Turn);
        if (!body.Transform.IsBelow(cabin)) body.SetPose(Moved(body.Position), turn * body.Rotation); // else it has come by itself, as a lever

        Vector3 Moved(Vector3 place) => cabin.Position + (turn * (place - from));
    }

    /// <summary>A spring that doesn't swing, whatever the mass.</summary>
    private JointDrive HoldDrive(float mass, float lever)
    {
        float inertia = mass * lever * lever;
        return new(Firmness * Firmness * inertia, 2f * Firmness * inertia, Math.Clamp(Strength * mass, LeastStrength, MostStrength) * lever);
    }

    /// <summary>The part of a change that brings nearer to what is lacking.</summary>
    private static Vector3 Needed(Vector3 change, Vector3 lacking) =>
        change.LengthSquared < 1e-9f ? Vector3.Zero : change * Math.Clamp(Vector3.Dot(change, lacking) / change.LengthSquared, 0f, 1f);

    /// <summary>What stays too far behind the hand for a while slips out of it.</summary>
    private bool Slips(Body body)
    {
        float tug = isSnappingToPosition ? 0f : Vector3.Distance(wanted.Place, body.WorldCenterOfMass) * TugPerMetre;
        secondsTooFar = tug > cfj.BreakForce ? secondsTooFar + Time.Delta : 0f;
        if (secondsTooFar < SecondsUntilItSlips) return false;

        cfj.Break(tug);
        return true;
    }

    /// <summary>The physics has removed the joint: the item flies off, and the hand gets a new one.</summary>
    public void JointBreakJointHasBrokenAndBeenDestroyed(float breakForce)
    {
        if (cfj is null) Log.Info($"Hand joint has broken, cfj reference was already null. ({handController.Handedness})");
        else if (breakForce < cfj.BreakForce && breakForce < cfj.BreakTorque)
            Log.Error("Hand joint has broken: Break force should never be less than break force of joint "
                + $"(was {breakForce} but joint allows {cfj.BreakForce} force and {cfj.BreakTorque} torque.");
        else
            Log.Info($"Hand joint has broken in the expected way. ({handController.Handedness},  {(currGrabbedItem == null ? "NULL" : currGrabbedItem.Name)}, "
                + $"breakForce={breakForce}, cfg.breakforce={cfj.BreakForce}Frame:{Time.FrameCount})");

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

    /// <summary>The way from where a held item is to where its grip draws it, in the world.</summary>
    public Vector3 DrawOfGrip => isSnappingToPosition ? SnapPosition - currGrabbedItem.Transform.Position : Vector3.Zero;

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
