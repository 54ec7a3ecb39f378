/*
 * Puts an item into the hand, decides when it leaves, and works out how fast it flies off. TryGrab
 * and its kin lead to GrabGrabbable, and Hold or TryRelease lead to ReleaseCurrGrabbable; in both,
 * the item itself may refuse. In between, OnLateFrame gathers the velocity samples that a throw is
 * averaged from. The current item is set before the item is asked to be grabbed, and cleared only
 * after it has accepted its release, so listeners called on the way still find it in the hand.
 * Grabbing and releasing also update what the other hand passes through.
 */
using QuillfenVR.Teleportation;

namespace QuillfenVR;

// Grab, hold, release, throw.
public partial class InteractionHandController
{
    private const float UsualThrowForceMultiplier = 1.2f;

    [Authored] private float throwForceMultiplier = UsualThrowForceMultiplier;
    [Authored] private float _intentionalPSVR2ReleaseSpeedMultiplier = 1f;

    /// <summary>
    /// The oldest sample comes first. Both lists hold the hand's velocity; the first is filled only
    /// while an item is held.
    /// </summary>
    private readonly List<Vector3> itemVelocities = new(8), handVelocities = new(8);
    private int velocitySamples = DEFAULT_MAX_VELOCITY_SAMPLES, velocitySampleFrameDelay = DEFAULT_VELOCITY_SAMPLE_FRAME_DELAY;
    private GrabbableItem currGrabbedItem;
    /// <summary>
    /// The first keeps a hand that stays closed from failing over and over. The second remembers
    /// that the hand opened while the item couldn't be put down yet.
    /// </summary>
    private bool hasDoneFailedGrab, hasOpenedOnTheWay;
    private Vector3 prevPos, angularVelocity, grabbedItemPrevPos;
    private Quaternion prevRot;

    /// <summary>For tuning: anything but exactly 1 replaces every hand's own multiplier.</summary>
    public static float ThrowForceMultiplierOverride { get; set; } = 1f;

    public GrabbableItem CurrGrabbedItem => currGrabbedItem;
    public bool IsGrabbableCurrInHand => currGrabbedItem != null;
    public Vector3 GrabbedItemCurrVelocity { get; private set; }

    /// <summary>Of what the player rides in: no part of a throw.</summary>
    internal Vector3 CabinVelocity { get; set; }
    public float TimeOfLastGrabSuccess { get; private set; }
    public float TimeOfLastReleaseSuccess { get; private set; }

    /// <summary>
    /// To be called once for a hand: the factors multiply what is already there. The usual 1.2
    /// becomes 1.2 * 1.275 = 1.53 on a Rift or Quest.
    /// </summary>
    private void AdjustThrowToHardware()
    {
        var hardware = FenPlatformManager.CurrentHardware;
        if (hardware is HardwareType.Rift or HardwareType.Quest || FenPlatformManager.IsUsingQuestLink()) throwForceMultiplier *= 1.275f;
        if (hardware == HardwareType.WindowsMR) velocitySamples = 3;
        if (FenPlatformManager.IsUsingQuestLink()) velocitySampleFrameDelay = 1;
        if (FenPlatformManager.CurrentPlatform == PlatformType.PSVR2) throwForceMultiplier *= _intentionalPSVR2ReleaseSpeedMultiplier;
        // Replaces the multiplier, whatever was set or multiplied before.
        if (FenPlatformManager.CurrentPlatform == PlatformType.Apple) throwForceMultiplier = 2f;
    }

    // ---- grab ----

    /// <summary>The player closes the hand. An item in the hand to ignore is left there.</summary>
    public void TryGrab(InteractionHandController handToIgnore)
    {
        if (currGrabbedItem != null || hasDoneFailedGrab) return;

        if (currClosestGrabbableItem != null)
        {
            // An item left in the hand to ignore is no failed grab: nothing is reported, and the
            // next call may try again.
            if (handToIgnore == null || currClosestGrabbableItem.CurrInteractableHand != handToIgnore) GrabGrabbable(currClosestGrabbableItem);
            return;
        }
        hasDoneFailedGrab = true;
        OnGrabFailure?.Invoke(this);
    }

    public void GrabClosestModGrabbable()
    {
        if (currClosestGrabbableItem != null) GrabGrabbable(currClosestGrabbableItem);
    }

    public void ReGrabGrabbable(GrabbableItem item) => GrabGrabbable(item);

    /// <summary>For a hand that has closed around a button on a thing. Who has a pointer clicks it; a tracked hand has touched it before it closes, and takes the thing.</summary>
    /// <returns>Whether it was pressed.</returns>
    public bool PressOrTake(Action press, GrabbableItem thing)
    {
        if (Guide is null)
        {
            GrabGrabbable(thing);
            return false;
        }
        press();
        // The click had closed the hand, so whatever it holds is let go without a throw.
        TryRelease(applyReleaseForces: false, forced: true);
        return true;
    }

    public void TryToggleGrabState()
    {
        if (currGrabbedItem != null) TryRelease(applyReleaseForces: true, forced: true);
        else TryGrab(null);
    }

    /// <summary>Takes an item at once, out of the other hand if need be.</summary>
    public void GrabGrabbable(GrabbableItem item)
    {
        if (item.SceneObject.IsDoomed) return; // the hand would stay shut around nothing
        if (item.IsCurrInHand && ReferenceEquals(item, currGrabbedItem)) return; // to let go of it first would leave neither knowing of the other

        bool tracking = handController.IsUsingHandTracking(out var trackedHand);
        if (tracking) trackedHand.ClearGrabType();
        if (cfj == null) MakeNewCFJ();
        itemVelocities.Clear();
        hasOpenedOnTheWay = false;
        // Set before the item is asked, so that whatever its Grab calls finds it here. A refusal
        // undoes this and the listening.
        currGrabbedItem = item;
        ListenToHeldBody(item);

        bool swapped = item.IsCurrInHand;
        // The other hand lets go first, without a throw. Both it and the item are told that this
        // is only a change of hands.
        if (swapped) item.CurrInteractableHand.ReleaseCurrGrabbable(applyReleaseForces: false, swappedBetweenHands: true, forced: false);
        if (!item.Grab(this, swapped))
        {
            StopListeningToHeldBody(item);
            currGrabbedItem = null;
            return;
        }
        if (!ReferenceEquals(currGrabbedItem, item)) return; // a listener has put something else into the hand

        // The hand may have had its eye on another item than the one it was given, and that one
        // must not stay selected.
        if (currClosestGrabbableItem != null && currClosestGrabbableItem != item) currClosestGrabbableItem.InteractableItem.DeselectItem(this);
        currClosestGrabbableItem = null;
        distanceHandHasMovedSinceLastSuccessfulGrab = 0f;
        isJointBreakLerpComplete = false;
        TimeOfLastGrabSuccess = Time.Now;
        if (tracking) trackedHand.ResetGrabCheck();
        StartHapticBasicHandObjInteraction();
        // Otherwise the first velocity would be measured from where the previous item was last
        // seen.
        grabbedItemPrevPos = item.Transform.Position;
        // The last item's rotation says nothing of how this one turns.
        prevRot = item.Transform.Rotation;
        angularVelocity = Vector3.Zero;
        OnGrabSuccess?.Invoke(this, item);
        if (otherHandInteractionHandController != null) otherHandInteractionHandController.SetIgnoredColliderList(item);
        // A full hand looks for nothing to grab; ReleaseCurrGrabbable switches the zone on again.
        grabHandCollectionZone.SceneObject.SetActive(false);
        OnCurrClosestGrabbableItemChanged?.Invoke(null);
    }

    /// <summary>
    /// Items without a physics body are held too, and have nothing to listen to.
    /// StopListeningToHeldBody must take back the same two events.
    /// </summary>
    private void ListenToHeldBody(GrabbableItem item)
    {
        if (item.PhysicsItem == null) return;

        item.PhysicsItem.OnRigidbodyAdded += HeldItemRigidbodyAdded;
        item.PhysicsItem.OnCollidersStateChange += GrabbedPhysicsItem_OnCollidersStateChange;
    }

    private void StopListeningToHeldBody(GrabbableItem item)
    {
        if (item.PhysicsItem == null) return;

        item.PhysicsItem.OnRigidbodyAdded -= HeldItemRigidbodyAdded;
        item.PhysicsItem.OnCollidersStateChange -= GrabbedPhysicsItem_OnCollidersStateChange;
    }

    /// <summary>
    /// An item may get its rigidbody only while it is held, and has to be connected to the hand
    /// then.
    /// </summary>
    public void HeldItemRigidbodyAdded(PhysicsItem item) => AddConnectedBody(item.PrimaryRigidbody, item.GrabbableItem);

    // ---- hold ----
    private void Hold(bool tracking, HandTrackingController trackedHand)
    {
        FinishSnappingWhenThere();
        // A button going up is noticed in one frame only. If that happened on the way between two
        // groups, the item is let go on arrival, unless the button is held down again by then. A
        // tracked hand is simply asked anew each time.
        bool letGo = (tracking && trackedHand.ShouldRelease(currGrabbedItem)) || IsGrabInputButtonUp() || (hasOpenedOnTheWay && !tracking && !IsGrabInputButton());
        bool isOverGround = TeleportManager.Instance is not { IsBetweenGroups: true }; // else it is put down where the player arrives
        hasOpenedOnTheWay = letGo && !isOverGround;
        if (letGo && isOverGround) ReleaseCurrGrabbable(applyReleaseForces: true, swappedBetweenHands: false, forced: false);
        else RampBreakForce();
    }

    protected override void OnPhysicsStep()
    {
        if (currGrabbedItem == null) return;

        currGrabbedItem.InHandFixedUpdate(this);
        if (newGrabbingSystem) TakeAlong();
    }

    protected override void OnLateFrame()
    {
        CalculateVelocities();
        CalculateInHandItemVelocities();
        if (newGrabbingSystem && currGrabbedItem != null) currGrabbedItem.InHandLateUpdate(this);
    }

    private void CalculateVelocities()
    {
        // No time passes in a pause, and dividing by it would give infinite or undefined speeds.
        if (Time.Delta <= 0f) return;

        var velocity = ((Transform.Position - prevPos) / Time.Delta) - CabinVelocity;
        bool isSane = velocity.LengthSquared < MAX_VELOCITY * MAX_VELOCITY; // tracking can jump
        if (currGrabbedItem != null)
        {
            if (isSane) AddSample(itemVelocities, velocity);
            var rotation = currGrabbedItem.Transform.Rotation;
            // Radians per second, taken from how the item itself turned since the last frame.
            angularVelocity = SpinBetween(prevRot, rotation) / Time.Delta;
            prevRot = rotation;
        }
        if (isSane) AddSample(handVelocities, velocity);
        // Moves on even after a rejected sample, so a jump in tracking spoils one frame and not
        // the next.
        prevPos = Transform.Position;
    }

    /// <summary>The turn from one rotation to another, the short way round, as axis times radians.</summary>
    private static Vector3 SpinBetween(Quaternion from, Quaternion to)
    {
        var q = to * from.Inverse;
        // A quaternion and its negative are the same rotation, but a negative w describes the long
        // way: 270 degrees one way becomes 90 the other.
        if (q.w < 0f) q = new Quaternion(-q.x, -q.y, -q.z, -q.w);
        var axis = new Vector3(q.x, q.y, q.z);
        float sin = axis.Length;
        // The vector's length is the sine of half the angle. For a quarter turn, sine and w are
        // both 0.707, so the angle is 2 * 0.785 = 1.571. For a tiny turn, twice the vector is
        // close enough and avoids dividing by zero.
        return sin < 1e-6f ? axis * 2f : axis * (2f * MathF.Atan2(sin, q.w) / sin);
    }

    private void AddSample(List<Vector3> samples, Vector3 velocity)
    {
        // The limit includes the samples that Smooth leaves out at the end, so the mean still
        // rests on the full number.
        samples.Add(velocity);
        while (samples.Count > Time.FramesIn(velocitySamples) + velocitySampleFrameDelay) samples.RemoveAt(0);
    }

    /// <summary>
    /// Follows the item's own position, unsmoothed, and so differs from the samples for a throw,
    /// which follow the hand and leave the cabin's motion out.
    /// </summary>
    private void CalculateInHandItemVelocities()
    {
        if (currGrabbedItem == null || Time.Delta <= 0f)
        {
            GrabbedItemCurrVelocity = Vector3.Zero;
            return;
        }
        var position = currGrabbedItem.Transform.Position;
        GrabbedItemCurrVelocity = (position - grabbedItemPrevPos) / Time.Delta;
        grabbedItemPrevPos = position;
    }

    /// <summary>The mean of the samples, without the newest where the hardware reports it badly.</summary>
    private Vector3 Smooth(List<Vector3> samples)
    {
        // With six samples and a delay of 1, the first five are averaged. With too few samples
        // there is no speed at all.
        int count = samples.Count - velocitySampleFrameDelay;
        if (count < 1) return Vector3.Zero;

        var sum = Vector3.Zero;
        for (int i = 0; i < count; i++) sum += samples[i];
        return sum / count;
    }

    /// <summary>
    /// Despite the name, this is the mean velocity of the hand since it took the item.
    /// </summary>
    public Vector3 CalcSmoothedObjectVelocity() => Smooth(itemVelocities);
    public Vector3 GetSmoothedObjectVelocity() => CalcSmoothedObjectVelocity();
    public Vector3 GetHandVelocity() => Smooth(handVelocities);

    /// <summary>How fast the item would fly if the hand let go now. With a bare hand, asking uses its samples up.</summary>
    public Vector3 CalcCurrentObjectReleaseForce()
    {
        // An override also displaces what AdjustThrowToHardware has worked out.
        float multiplier = ThrowForceMultiplierOverride != 1f ? ThrowForceMultiplierOverride : throwForceMultiplier;
        return handController.IsUsingHandTracking(out var trackedHand)
            ? trackedHand.CalculateReleaseVelocity(multiplier, clearSamples: true)
            : CalcSmoothedObjectVelocity() * multiplier;
    }

    public Vector3 GetCurrentObjectReleaseVelocity() => CalcCurrentObjectReleaseForce();
    /// <summary>
    /// A spin that isn't a number is dropped, so that it never reaches the item's body.
    /// </summary>
    public Vector3 CalcCurrentObjectReleaseAngularForce() => angularVelocity.IsAnyPartNaN() ? Vector3.Zero : angularVelocity;

    // ---- release ----
    public void TryRelease(bool applyReleaseForces, bool forced)
    {
        if (currGrabbedItem != null) ReleaseCurrGrabbable(applyReleaseForces, swappedBetweenHands: false, forced);
    }

    public void ReleaseEmptyHand() => OnReleasedFailure?.Invoke(this);

    /// <summary>Lets go so that another item can take this one's place in the hand within the frame.</summary>
    public void ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame()
    {
        if (newGrabbingSystem) SetConfigurableJointSettingsNew(false, null);
        ReleaseCurrGrabbable(applyReleaseForces: false, swappedBetweenHands: false, forced: true);
    }

    /// <summary>
    /// Asks the item to go, and empties the hand only if it accepts. After a refusal it stays in
    /// the hand, still listened to, and nobody hears of a release.
    /// </summary>
    public void ReleaseCurrGrabbable(bool applyReleaseForces, bool swappedBetweenHands, bool forced)
    {
        bool accepted = false;
        var item = currGrabbedItem;
        // Read beforehand, because the release may destroy the item, and the warning below still
        // needs its name.
        string itemName = item == null ? "" : item.Name;
        if (item == null) Log.Warning("CurrRelease was called while nothing held");
        else
        {
            // A throw set by the guide takes precedence over the hand's motion. Both velocities
            // are worked out before the release, while the item and its samples are still there.
            var velocity = applyReleaseForces ? Guide?.Throw ?? CalcCurrentObjectReleaseForce() : Vector3.Zero;
            var spin = applyReleaseForces ? CalcCurrentObjectReleaseAngularForce() : Vector3.Zero;
            accepted = item.Release(this, velocity, spin, swappedBetweenHands, forced);
        }
        if (otherHandInteractionHandController != null) otherHandInteractionHandController.ClearIgnoredColliderList();
        if (!accepted) return;

        isSnappingToPosition = isSnappingToRotation = false;
        TimeOfLastReleaseSuccess = Time.Now;
        // With nothing in the hand the method has returned by now, so null here means that the
        // item was destroyed during its release.
        if (item == null)
            Log.Warning($"'{itemName}' was released by {this}, but telling it to release resulted in the item being destroyed "
                + "(this is ok, but a script listening to OnReleasedGrabbable might be expecting to hear about this item and now won't be able to)");
        else StopListeningToHeldBody(item);

        currGrabbedItem = null;
        // The next item must not fly off with the motion that threw this one.
        itemVelocities.Clear();
        StartHapticBasicHandObjInteraction();
        if (grabHandCollectionZone != null) grabHandCollectionZone.SceneObject.SetActive(true);
        // Comes last, when the hand is already empty, so a listener may put something else into
        // it. The item passed on may have been destroyed.
        OnReleasedGrabbable?.Invoke(this, item);
    }
}
