/*
 * Holds the dart to what it hit by means of an anchor spawned under that thing. Stick places the
 * anchor, attaches the tip to it and starts FinishStick, which turns it upright. The tip's attach
 * and detach events keep isStuck, the breakable item and the collision listener in step, and
 * detaching clears the anchor away. While a stuck dart is held, StretchTip draws out the cup until
 * RelaxCup ends it. The flight code reads isStuck, finishStickRoutine and lastDetachTime to decide
 * whether a contact may stick.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

// An anchor marks the spot to which the tip is attached. It goes along with whatever was hit, and is gone with it.
public partial class DartController
{
    /// <summary>Has a point for the tip.</summary>
    [Authored] private AttachItem anchorTemplate;
    [Authored] private AttachItem attachItem;
    [Authored] private AttachPoint tipAttach;
    [Authored] private float finishStickTime = 0.3f, minTimeBeforeReattach = 0.3f; // seconds

    /// <summary>Breaks only while it sticks somewhere.</summary>
    [Authored] private BreakableItem breakableItem;

    /// <summary>Grows along z while somebody pulls.</summary>
    [Authored] private Transform suctionCup;
    [Authored] private FloatRange suctionCupStretchRange = new(0.5f, 2.5f);
    [Authored] private SoundClip attacheSound, detachSound;

    private AttachItem stickAttachItem;
    private AttachPoint stickAttachPoint;
    private CollisionEvents parentCollisionEvents;
    private Routine finishStickRoutine, stretchTipRoutine;
    /// <summary>
    /// The least float lets the very first contact pass the wait after a detachment.
    /// </summary>
    private float suctionCupMaxHeight, lastDetachTime = float.MinValue;
    private bool isStuck;

    protected override void FlexibleAwake()
    {
        // Measured once, before anything stretches the cup: the distance from cup to tip times the
        // greatest stretch. With 0.02 m and 2.5 that makes 0.05 m.
        suctionCupMaxHeight = Vector3.Distance(suctionCup.Position, tipAttach.Transform.Position) * suctionCupStretchRange.max;
        breakableItem.Enabled = false;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        tipAttach.OnAttached += TipAttach_OnAttached;
        tipAttach.OnDetached += TipAttach_OnDetached;
        GrabbableItem.OnGrabbed += GrabbableItem_OnGrabbed;
        GrabbableItem.OnReleased += GrabbableItem_OnReleased;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        tipAttach.OnAttached -= TipAttach_OnAttached;
        tipAttach.OnDetached -= TipAttach_OnDetached;
        GrabbableItem.OnGrabbed -= GrabbableItem_OnGrabbed;
        GrabbableItem.OnReleased -= GrabbableItem_OnReleased;
        RelaxCup();
    }

    protected override void OnDestroyed()
    {
        // The anchor hangs under the thing that was hit, not under the dart, so it would stay
        // behind if it weren't removed here.
        ListenTo(null);
        RemoveAnchor();
        base.OnDestroyed();
    }

    private void Stick(Collider hit, Vector3 position, Vector3 normal)
    {
        GrabbableItem?.LeaveHand();

        var item = hit.GetAbove<WorldItem>();
        var parent = item != null ? item.Transform : this.GetTransientSceneRoot();
        // Has to come before the two fields are overwritten, or the former anchor could no longer
        // be found.
        RemoveAnchor();
        // The anchor looks back along the dart, so the dart keeps the slant with which it came in;
        // FinishStick takes that out later.
        stickAttachItem = SpawnUtils.SpawnFromTemplate(anchorTemplate, position, Quaternion.LookRotation(-Transform.Forward, Vector3.Up), parent);
        stickAttachPoint = stickAttachItem.GetBelow<AttachPoint>();
        stickAttachPoint._MarkAsProcedural();
        // What was hit has no body, so the anchor brings one, kinematic so that it stays put.
        if (hit.Body == null) stickAttachItem.Add<Body>().IsKinematic = true;
        // A thing with an attach item of its own takes over the point. The name carries the dart's
        // id, which tells apart the points of several darts on one thing.
        if (item != null && item.GetPropertyItem<AttachItem>() is { } owner)
        {
            stickAttachItem.UnregisterAttachPoint(stickAttachPoint);
            stickAttachPoint.Name = $"StickAttachPoint-{SceneObject.Id}";
            owner.RegisterAttachPoint(stickAttachPoint);
        }
        tipAttach.ForceAttachTo(stickAttachPoint, playEffects: false, mute: true);
        // The normal goes into the parent's space, as the anchor turns there and the parent may
        // move meanwhile.
        finishStickRoutine = Start(FinishStick(stickAttachItem.Transform, parent.ToLocalDirection(normal)));
    }

    /// <summary>It straightens up.</summary>
    private IEnumerator FinishStick(Transform anchor, Vector3 localNormal)
    {
        var start = anchor.LocalRotation;
        // The up direction is built from the anchor's own right axis, so the dart tilts onto the
        // normal without spinning about its length. With minStickDot at 0.8 the tilt is less than
        // about 37 degrees.
        var straight = Quaternion.LookRotation(localNormal, Vector3.Cross(localNormal, start * Vector3.Right));
        try
        {
            // Half the time gives half the turn. A time of zero skips the loop and its division,
            // and the anchor is set straight at once.
            for (float elapsed = 0f; elapsed < finishStickTime && anchor; elapsed += Time.Delta)
            {
                anchor.LocalRotation = Quaternion.Slerp(start, straight, elapsed / finishStickTime);
                yield return null;
            }
        }
        finally
        {
            if (anchor) anchor.LocalRotation = straight;
            // Takes isStuck as it is by now, so a dart that came off in the meantime doesn't
            // become breakable.
            if (breakableItem) breakableItem.Enabled = isStuck;
        }
    }

    private void TipAttach_OnAttached(AttachPoint point, Attachment attachment)
    {
        isStuck = true;
        var body = Transform.Parent.GetAbove<Body>();
        // Collisions are reported at the body, so the listener goes to the nearest one above, and
        // is added if that body has none.
        ListenTo(body == null ? null : body.Get<CollisionEvents>() is { } events ? events : body.Add<CollisionEvents>());
        PlaySound(attacheSound);
    }

    private void TipAttach_OnDetached(AttachPoint point, Attachment attachment)
    {
        PlaySound(detachSound);
        // Cleared before the routine is stopped, because the end of FinishStick copies isStuck to
        // the breakable item.
        isStuck = breakableItem.Enabled = false;
        lastDetachTime = Time.Now;
        ListenTo(null);
        Stop(finishStickRoutine);
        RelaxCup();
        RemoveAnchor();
    }

    private void PlaySound(SoundClip sound) => this.PlayHere(sound, SharedRandom.Range(0.7f, 1f), SharedRandom.Range(0.8f, 1.2f));

    private void RemoveAnchor()
    {
        // Only a point that was handed to another owner has to be signed off; one still with its
        // own anchor goes with it. The fields are emptied after this, so a second call does
        // nothing.
        if (stickAttachPoint && stickAttachPoint.AttachItem is { } owner && owner != stickAttachItem) owner.UnregisterAttachPoint(stickAttachPoint);
        if (stickAttachItem) Destroy(stickAttachItem.SceneObject);
        (stickAttachItem, stickAttachPoint) = (null, null);
    }

    // ---- blows, which the body it sticks to feels ----
    private void ListenTo(CollisionEvents events)
    {
        // Lets go of the former body first, so the dart listens to one at a time. Null just ends
        // the listening.
        if (parentCollisionEvents) parentCollisionEvents.OnEnterCollision -= Events_OnEnterCollision;
        parentCollisionEvents = events;
        if (parentCollisionEvents) parentCollisionEvents.OnEnterCollision += Events_OnEnterCollision;
    }

    private void Events_OnEnterCollision(CollisionEvents events, Contact contact)
    {
        // The body reports the blows on all its colliders; only those on the dart's own count
        // against it.
        if (physicsItem.AllColliders.Contains(contact.Own)) breakableItem.HandleCollision(contact);
    }

    // ---- the cup, while somebody pulls ----
    private void GrabbableItem_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (isStuck) stretchTipRoutine = Start(StretchTip());
    }

    private void GrabbableItem_OnReleased(GrabbableItem item, InteractionHandController hand) => RelaxCup();

    private IEnumerator StretchTip()
    {
        while (stickAttachPoint)
        {
            // The share of the greatest height picks the scale: half of it gives 1.5 with the
            // range 0.5 to 2.5, and anything beyond the full height stays at 2.5.
            float stretch = Maths.Clamp01(Vector3.Distance(suctionCup.Position, stickAttachPoint.Transform.Position) / suctionCupMaxHeight);
            suctionCup.LocalScale = new Vector3(1f, 1f, suctionCupStretchRange.Lerp(stretch));
            yield return null;
        }
    }

    private void RelaxCup()
    {
        Stop(stretchTipRoutine);
        suctionCup.LocalScale = Vector3.One;
    }
}
