/*
 * Runs a net that can be lengthened, holds a catch and goes through things when swung fast. The
 * second grip, open while the net is held, slides the head and stretches the pole. What lands on
 * catchAttachPoint has its colliders switched off and their earlier state noted in
 * caughtColliderEnabledMap. OnFrame watches the speed of the hand and calls SetSolid, which
 * switches the net's own colliders and, through the same map, those of the catch. OnLateFrame
 * passes the velocity of the net to its renderer.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Catches what its bag is brought over. Pulled by its second grip, it gets longer.</summary>
public class BugNetController : Component, IWorksAtTip
{
    private const int StaysSolidLayer = 18;

    private static readonly PropertyName MoveVec = "_MoveVec";

    // Set in the template.
    [Authored] private PickupableItem pickupable;
    [Authored] private PickupableItem extendPickupable;
    [Authored] private Transform extendPole, netHead;
    [Authored] private Mesh extendPoleMF;
    [Authored] private Renderer netRenderer;
    [Authored] private PointVelocityTracker netVelocityTracker;
    [Authored] private float extendMaxDist = 0.1f;
    [Authored] private AttachPoint catchAttachPoint;

    /// <summary>Swung faster than this, it goes through things instead of knocking them over.</summary>
    [Authored] private float minDisableCollidersVelocity = 8f;
    [Authored] private Collider[] speedDisabledColliders = [];

    /// <summary>
    /// The value is whether the collider was enabled when caught, so that one that was off before
    /// is not switched on by giving it back.
    /// </summary>
    private readonly Dictionary<Collider, bool> caughtColliderEnabledMap = [];
    private readonly PropertyBlock sway = new();
    private Vector3 extendInitLocalPos, netHeadInitLocalPos, lastControlPointLocalPos;
    private float extendPoleInitLength;
    private bool collidersSpeedDisabled;
    /// <summary>
    /// One slot is enough, as only whether anything was hit matters, and it is reused from test to
    /// test.
    /// </summary>
    private readonly Collider[] inTheWay = new Collider[1];

    /// <summary>The middle of the bag.</summary>
    public Ray Tip => new(catchAttachPoint.Transform.Position, Transform.Up);
    public bool Catches => true;
    public bool Sneaks => true;
    public AttachItem Caught => catchAttachPoint.FirstAttachedItem;

    protected override void OnCreated()
    {
        // The rest position from which the pull is measured. The last position starts there too,
        // so that a release before any pull puts the grip back in its place.
        extendInitLocalPos = lastControlPointLocalPos = extendPickupable.Transform.LocalPosition;
        // The length of the unscaled mesh, so that a distance divided by it gives a scale for the
        // pole.
        extendPoleInitLength = extendPoleMF.Bounds.Size.y;
        netHeadInitLocalPos = netHead.LocalPosition;
    }

    protected override void OnEnabled()
    {
        pickupable.OnGrabbed += Pickupable_OnGrabbed;
        pickupable.OnReleased += Pickupable_OnReleased;
        extendPickupable.OnGrabbedUpdate += ExtendPickupable_OnGrabbedUpdate;
        extendPickupable.OnReleased += ExtendPickupable_OnReleased;
        catchAttachPoint.OnAttached += CatchAttachPoint_OnAttached;
        catchAttachPoint.OnDetached += CatchAttachPoint_OnDetached;
        TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
        SetExtendable(false);
    }

    protected override void OnDisabled()
    {
        pickupable.OnGrabbed -= Pickupable_OnGrabbed;
        pickupable.OnReleased -= Pickupable_OnReleased;
        extendPickupable.OnGrabbedUpdate -= ExtendPickupable_OnGrabbedUpdate;
        extendPickupable.OnReleased -= ExtendPickupable_OnReleased;
        catchAttachPoint.OnAttached -= CatchAttachPoint_OnAttached;
        catchAttachPoint.OnDetached -= CatchAttachPoint_OnDetached;
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
        // A net disabled in mid-swing would otherwise keep its colliders off.
        SetSolid(true);
    }

    // ---- grips ----
    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => SetExtendable(true);

    /// <summary>Who still has the other grip keeps the net.</summary>
    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        // The other hand lets go of the second grip and takes the main one in the same frame. The
        // second grip is not closed in this case, so a free hand can pull it again.
        if (extendPickupable.CurrInteractableHand is { } other)
        {
            other.ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame();
            other.ReGrabGrabbable(pickupable);
        }
        else SetExtendable(false);
    }

    /// <summary>Until somebody has the net, its second grip takes all of it.</summary>
    private void SetExtendable(bool isExtendable)
    {
        extendPickupable.Enabled = isExtendable;
        extendPickupable.SetRedirectGrabbable(isExtendable ? null : pickupable);
    }

    private void ExtendPickupable_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        // Only the pull along y counts. With a maximum of 0.1, a hand 0.25 beyond the rest
        // position gives 0.1, and one behind it gives 0.
        float extension = Math.Clamp(extendPickupable.Transform.LocalPosition.y - extendInitLocalPos.y, 0f, extendMaxDist);
        lastControlPointLocalPos = new Vector3(0f, extendInitLocalPos.y + extension, 0f);
        // Written back on each update, so that a hand moving sideways or turning doesn't take the
        // grip off the pole.
        extendPickupable.Transform.SetLocalPose(lastControlPointLocalPos, Quaternion.Identity);
        netHead.LocalPosition = netHeadInitLocalPos + (extension * Vector3.Up);
        // At this scale the pole would reach the head. Blending from 1 keeps it at its own length
        // when pushed in: halfway out, with a full scale of 1.4, it gets 1.2. extendMaxDist is a
        // divisor and must not be 0.
        float full = Vector3.Distance(netHead.Position, extendPole.Position) / extendPoleInitLength;
        extendPole.LocalScale = new Vector3(1f, Maths.Lerp(1f, full, extension / extendMaxDist), 1f);
    }

    private void ExtendPickupable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        extendPickupable.Transform.SetLocalPose(lastControlPointLocalPos, Quaternion.Identity);
        // A body that stayed under physics would fall away from the pole.
        if (extendPickupable.Rigidbody.Alive is { } body) body.IsKinematic = true;
    }

    // ---- catch ----
    private void CatchAttachPoint_OnAttached(AttachPoint point, Attachment attachment)
    {
        foreach (var collider in attachment.ChildItem.PhysicsItem.AllColliders)
        {
            // Colliders on this layer don't enter the map either, so SetSolid leaves them alone as
            // well.
            if (collider.SceneObject.Layer == StaysSolidLayer) continue;

            caughtColliderEnabledMap[collider] = collider.Enabled;
            collider.Enabled = false;
        }
    }

    private void CatchAttachPoint_OnDetached(AttachPoint point, Attachment attachment)
    {
        // Has to come before the map is cleared, as nothing else knows which colliders were on.
        GiveCaughtCollidersBack();
        caughtColliderEnabledMap.Clear();
        var freed = attachment.ChildItem.PhysicsItem;
        if (freed.PrimaryRigidbody.Alive is { } body) body.IsKinematic = false;
        // What is about to be destroyed needs no component to keep it clear of the bag.
        if (attachment.ChildItem.IsBeingDestroyed) return;

        // Or the bag would hold it back.
        (freed.Get<IgnoreCollisionUntilMoved>() ?? freed.SceneObject.Add<IgnoreCollisionUntilMoved>()).SetCollidersToIgnore(pickupable.PhysicsItem.AllColliders, overrideColliders: true);
    }

    private void GiveCaughtCollidersBack()
    {
        // A caught thing may have been destroyed in the bag, hence the test. The map is not
        // cleared here because SetSolid calls this while the catch is still inside.
        foreach (var (collider, wasEnabled) in caughtColliderEnabledMap)
            if (collider != null) collider.Enabled = wasEnabled;
    }

    // ---- swing ----
    protected override void OnFrame()
    {
        var hand = pickupable.Rigidbody != null ? pickupable.CurrInteractableHand : null;
        // A net in no hand is solid. In a hand it stops being so above the limit, 8 by default,
        // and below it waits until its boxes are clear: slowed to 3 inside a bush, it stays open
        // until it is out.
        if (hand == null) SetSolid(true);
        else if (hand.GetHandVelocity().Length > minDisableCollidersVelocity) SetSolid(false);
        else if (collidersSpeedDisabled && !IsInSomething) SetSolid(true);
    }

    /// <summary>Solid again in there, it would throw things about.</summary>
    private bool IsInSomething
    {
        get
        {
            // The boxes are tested by their measures, which works while the colliders themselves
            // are off. OverlapBox takes half sizes, hence the division. Colliders of other shapes
            // are not tested.
            foreach (var collider in speedDisabledColliders)
                if (collider is BoxCollider box
                    && Physics.OverlapBox(box.Transform.ToWorldPoint(box.Center), box.Size / 2f, box.Transform.Rotation, inTheWay) > 0)
                {
                    return true;
                }

            return false;
        }
    }

    private void SetSolid(bool isSolid)
    {
        foreach (var collider in speedDisabledColliders) collider.Enabled = isSolid;
        // Turning solid gives the catch its earlier collider states even while it is still in the
        // bag; turning open switches them off again along with those of the net.
        if (isSolid) GiveCaughtCollidersBack();
        else
            foreach (var collider in caughtColliderEnabledMap.Keys)
                if (collider != null) collider.Enabled = false;
        // Lets OnFrame skip the overlap test unless there is something to switch back on.
        collidersSpeedDisabled = !isSolid;
    }

    /// <summary>The bag trails behind.</summary>
    protected override void OnLateFrame()
    {
        var way = netVelocityTracker.Velocity;
        sway.SetVector(MoveVec, new Vector4(way.x, way.y, way.z, 0f));
        netRenderer.SetPropertyBlock(sway);
    }

    /// <summary>
    /// A teleport moves the net in one jump, which the tracker would otherwise take for a very fast
    /// swing and the bag would be flung out.
    /// </summary>
    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from) => netVelocityTracker.ResetTrackingInfo();
}
