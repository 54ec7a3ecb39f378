/*
 * Turns the start of a contact into one impact sound, chosen by the items and surfaces of both
 * sides and by the speed at which they met. OnContactBegan first drops contacts that come too
 * soon, are far away or were already sounded by the other side, then works out the speed and hands
 * everything to ImpactAudioControlManager. Two controllers that touch settle between them who
 * sounds, through RecordedCollisionAlready. What is known of the other side is cached for the last
 * collider, and LookAt must refresh it before the later steps read it.
 */
namespace QuillfenVR.Audio;

/// <summary>Makes an item sound when it hits something, as hard as it was hit.</summary>
public class AudioImpactController : Component
{
    private const float MIN_TIME_BETWEEN_IMPACT_SOUNDS = 0.1f, SilenceAfterEnabling = 0.2f; // seconds
    private const float MAX_DISTANCE_WHEN_CULLED = 5f;

    [Authored] private bool cullBasedOnDistance;

    private readonly List<AudioImpactController> alreadyRecordedImpacts = [];
    private int recordedImpactCurrentFrameCount = -1, frameOfLastDistanceCheck = -1;
    private bool wasFarAwayAtLastCheck, isEnabled;
    private float timeOfLastImpactSound;
    private WorldItem worldItem;
    private GrabbableItem grabbableItem;

    // What the last collider turned out to be: things that bounce meet the same one again and again.
    private Collider lastColliderHit;
    private AudioImpactController lastAudioImpactControllerHit;
    private WorldItem lastWorldItemHit;
    private SurfaceTypeController lastSurfaceTypeControllerHit;
    private GrabbableItem lastGrabbableItemHit;

    protected override void OnCreated()
    {
        grabbableItem = Get<GrabbableItem>();
        OverrideWorldItem(Get<WorldItem>());
    }

    protected override void OnEnabled()
    {
        isEnabled = true;
        // The stamp lies in the future, and the minimum gap is added to it: enabled at 10.0, the
        // item stores 10.2 and stays silent until just after 10.3.
        timeOfLastImpactSound = Time.Now + SilenceAfterEnabling;
    }

    protected override void OnDisabled() => isEnabled = false;

    /// <summary>Sounds as another item; with none not at all.</summary>
    public void OverrideWorldItem(WorldItem newWorldItem)
    {
        worldItem = newWorldItem;
        // OnContactBegan reads worldItem without a null check, so the component must not be
        // enabled while there is no item.
        Enabled = newWorldItem != null;
    }

    /// <summary>The other side has made the sound of this frame's contact with this one.</summary>
    public void RecordedCollisionAlready(AudioImpactController other)
    {
        ForgetImpactsBefore(Time.FrameCount);
        alreadyRecordedImpacts.Add(other);
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (!isEnabled || Time.Now - timeOfLastImpactSound <= MIN_TIME_BETWEEN_IMPACT_SOUNDS) return;

        var otherBody = contact.OtherBody;
        var other = otherBody == null ? contact.Other.SceneObject : otherBody.SceneObject;
        if (cullBasedOnDistance && IsFarAway(other)) return;

        if (contact.Other != lastColliderHit) LookAt(contact.Other, other);
        if (lastAudioImpactControllerHit != null)
        {
            // Both sides may get this contact in one frame. The first to come here enters itself
            // in the other's list; the second finds it there and stops. A side that returned
            // earlier enters nothing, so the other can still sound.
            ForgetImpactsBefore(Time.FrameCount);
            if (alreadyRecordedImpacts.Contains(lastAudioImpactControllerHit)) return;

            lastAudioImpactControllerHit.RecordedCollisionAlready(this);
        }

        // Without speed there is no sound and no new time stamp, so the next contact needn't wait.
        float velocity = ImpactVelocity(contact.RelativeVelocity, otherBody).Length;
        if (velocity <= 0f) return;

        var (data, surface) = OtherSide();
        var point = contact.Points.Length > 0 ? contact.Points[0].Position : Transform.Position;
        ImpactAudioControlManager.ImpactSound(worldItem.Data, worldItem.SurfaceTypeData, data, surface, point, velocity, Size);
        timeOfLastImpactSound = Time.Now;
    }

    /// <summary>Metres across, so that large things sound deeper.</summary>
    private float Size
    {
        get
        {
            if (grabbableItem == null || grabbableItem.PhysicsItem == null) return 0.1f;

            var size = grabbableItem.PhysicsItem.LocalBoundsNoChildren.Size;
            // Only the x scale counts, which fits items scaled evenly: a longest side of 0.2 at
            // scale 1.5 gives 0.3.
            return size.Largest * Transform.WorldScale.x;
        }
    }

    private void ForgetImpactsBefore(int frame)
    {
        // The list is emptied on its first use in a new frame, so call this before reading or
        // adding to it.
        if (recordedImpactCurrentFrameCount == frame) return;

        recordedImpactCurrentFrameCount = frame;
        alreadyRecordedImpacts.Clear();
    }

    private bool IsFarAway(SceneObject other)
    {
        // Measured once a frame at most; further contacts in that frame get the same answer.
        if (frameOfLastDistanceCheck < Time.FrameCount)
        {
            frameOfLastDistanceCheck = Time.FrameCount;
            var head = Rig.CameraTransform;
            wasFarAwayAtLastCheck = Vector3.Distance(head.Position, other.Transform.Position) >= MAX_DISTANCE_WHEN_CULLED;
        }
        return wasFarAwayAtLastCheck;
    }

    private void LookAt(Collider collider, SceneObject other)
    {
        lastColliderHit = collider;
        lastAudioImpactControllerHit = other.Get<AudioImpactController>();
        bool isUnknown = lastAudioImpactControllerHit == null;
        // The other controller's item is not cached here: OtherSide reads it from the controller
        // each time, so an override there takes effect at once. A surface is sought only when
        // neither a controller nor an item is found, on the collider before the object.
        lastWorldItemHit = isUnknown ? other.Get<WorldItem>() : null;
        lastGrabbableItemHit = other.Get<GrabbableItem>();
        lastSurfaceTypeControllerHit = null;
        if (isUnknown && lastWorldItemHit == null && !collider.TryGet(out lastSurfaceTypeControllerHit)) other.TryGet(out lastSurfaceTypeControllerHit);
    }

    private (WorldItemData, SurfaceTypeData) OtherSide()
    {
        var item = lastAudioImpactControllerHit != null ? lastAudioImpactControllerHit.worldItem : lastWorldItemHit;
        if (item != null) return (item.Data, item.SurfaceTypeData);

        return (null, lastSurfaceTypeControllerHit != null ? lastSurfaceTypeControllerHit.Data : null);
    }

    /// <summary>How hard the two met, without what the player's hands add to it.</summary>
    private Vector3 ImpactVelocity(Vector3 relativeVelocity, Body otherBody)
    {
        var velocity = relativeVelocity;
        // The own hand is subtracted and the other's added, as the relative velocity is taken as
        // own minus other: along one axis, 5 with an own hand at 2 and another at 1 leaves 5 - 2 +
        // 1 = 4. A kinematic body's stored velocity is added only when the other item isn't held.
        if (grabbableItem != null && grabbableItem.IsCurrInHand) velocity -= grabbableItem.CurrInteractableHand.GrabbedItemCurrVelocity;
        if (lastGrabbableItemHit != null && lastGrabbableItemHit.IsCurrInHand) velocity += lastGrabbableItemHit.CurrInteractableHand.GrabbedItemCurrVelocity;
        else if (otherBody != null && otherBody.IsKinematic && otherBody.TryGet(out KinematicRigidbodyVelocityStore store)) velocity += store.CurrVelocity;
        return velocity;
    }
}
