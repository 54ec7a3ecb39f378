/*
 * Turns contacts of a held glove into blows. A contact may first knock an attached item loose,
 * which then becomes the target; if it is hard enough, Punch drives the target's body away. Free
 * items are watched in activePunchItems through a collision listener added to each, and their
 * first collision with something other than the glove ends the flight, with smoke and perhaps
 * destruction if it was hard. OnFrame drops those that are gone or have come to rest, and
 * disabling drops the remainder.
 */
using QuillfenVR;

/// <summary>Sends things flying. What then hits something hard goes up in smoke, unless somebody would miss it.</summary>
public class BoxingGlove : MittBase, IWorksAtTip, IWorksByTrigger
{
    private static readonly Vector3 Knuckles = new(0f, 0.085f, 0.123f);

    // Metres a second: of a blow that counts, of a crash that ends a flight, and of anything that flies.
    [Authored] private float minPunchVelocity = 1f, punchedItemExplodeMinHitVelocity = 5f, maxPunchVelocity = 60f;
    [Authored] private PointVelocityTracker velocityTracker;
    [Authored] private float punchForceMultiplier = 4f;
    [Authored] private OneShotEffect explodeEffect;

    // Seconds.
    [Authored] private float explodeEffectCooldown = 0.3f, detachOnHitCooldown = 0.3f;

    /// <summary>
    /// Each flying item with the listener that Watch added to it. Forget must take away both
    /// together.
    /// </summary>
    private readonly Dictionary<PickupableItem, CollisionEventsProperty> activePunchItems = [];
    private readonly List<PickupableItem> settled = [];
    /// <summary>
    /// So far back that the first blow passes both cooldowns.
    /// </summary>
    private float lastExplodeEffectTime = float.NegativeInfinity, lastDetachOnHitTime = float.NegativeInfinity;

    /// <summary>The knuckles.</summary>
    public Ray Tip => new(Transform.ToWorldPoint(Knuckles), Transform.Forward);
    public bool Punches => true;

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // Works on a copy of the keys, because Forget removes from the dictionary.
        foreach (var item in activePunchItems.Keys.ToArray()) Forget(item);
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (!PickupableItem.IsCurrInHand) return;

        var body = contact.OtherBody;
        var hit = body != null ? body.Get<PhysicsItem>() : null;
        // From here on the blow is meant for the attached item and no longer for what carried it.
        // This happens before the tests of speed and cooldown, so a touch too gentle for a punch
        // can still detach something.
        if (KnockOff(contact, hit) is { } loose) (hit, body) = (loose, loose.PrimaryRigidbody);
        if (body == null
            || hit == null
            || contact.RelativeVelocity.Length <= minPunchVelocity
            || Time.Now - lastExplodeEffectTime < explodeEffectCooldown)
        {
            return;
        }

        Punch(hit, body, contact.Points.Length > 0 ? contact.Points[0].Position : body.Position);
    }

    /// <summary>What hangs on something comes off; from hosts every time.</summary>
    private PhysicsItem KnockOff(Contact contact, PhysicsItem hit)
    {
        bool isBot = hit != null && hit.TryGet(out Bot _), isLoose = contact.OtherBody is { IsKinematic: false };
        // A loose body is punched as it is, and what hangs on a fixed or kinematic one must wait
        // out the cooldown. A bot skips both tests.
        if (!isBot && (isLoose || Time.Now - lastDetachOnHitTime < detachOnHitCooldown)) return null;
        if (contact.Other.GetAbove<AttachItem>() is not { } item) return null;
        if (item.HasParent && item.ParentAttachment.RelationData is { ParentMustBeHeldToDetach: false, ProgrammaticDetachOnly: false })
        {
            item.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
            lastDetachOnHitTime = Time.Now;
        }
        // Returned even if the attachment forbids detaching, so the blow still goes to the item's
        // own body.
        return item.PhysicsItem;
    }

    private void Punch(PhysicsItem hit, Body body, Vector3 place)
    {
        // Things that are held or kinematic are neither watched nor give smoke, but the push below
        // is applied to them too.
        if (hit.GrabbableItem is not { IsCurrInHand: true } && hit.HasRigidbody && !hit.PrimaryRigidbody.IsKinematic)
        {
            if (hit.PickupableItem.Alive is { } item) Watch(item);
            OneShotEffectManager.Instance.PlayEffect(explodeEffect, place);
            // Set only here, so smoke from a crash or a blow on a held thing doesn't start the
            // cooldown between punches.
            lastExplodeEffectTime = Time.Now;
        }
        // Counts the glove's own velocity, not that of the contact: 10 metres a second times the
        // default 4 asks for a change of 40, whatever the mass.
        body.AddForceAt(velocityTracker.Velocity * punchForceMultiplier, place, ForceKind.VelocityChange);
        body.Velocity = Vector3.ClampLength(body.Velocity, maxPunchVelocity);
        body.AngularVelocity = Vector3.ClampLength(body.AngularVelocity, maxPunchVelocity);
    }

    // ---- what flies ----
    private void Watch(PickupableItem item)
    {
        // A second blow in flight keeps the first listener; adding the same key twice would throw.
        if (activePunchItems.ContainsKey(item)) return;

        var contacts = item.Add<CollisionEventsProperty>();
        contacts.OnEnterCollision += Flying_OnEnterCollision;
        activePunchItems.Add(item, contacts);
    }

    private void Flying_OnEnterCollision(CollisionEventsProperty events, Contact contact)
    {
        if (contact.OtherBody != null && contact.OtherBody == PickupableItem.Rigidbody) return; // still this blow

        var item = events.Get<PickupableItem>();
        // Forgotten before the speed is tested: a soft landing ends the flight as well, and a
        // later hard bounce does nothing.
        Forget(item);
        if (contact.RelativeVelocity.Length <= punchedItemExplodeMinHitVelocity) return;

        OneShotEffectManager.Instance.PlayEffect(explodeEffect, contact.Points.Length > 0 ? contact.Points[0].Position : item.Transform.Position);
        if (StowableItem.IsExpendable(item.WorldItem)) Destroy(item.SceneObject);
    }

    private void Forget(PickupableItem item)
    {
        // The entry goes first, even if the listener has already been destroyed and there is
        // nothing left to unhook.
        if (!activePunchItems.Remove(item, out var contacts) || contacts == null) return;

        contacts.OnEnterCollision -= Flying_OnEnterCollision;
        Destroy(contacts);
    }

    protected override void OnFrame()
    {
        if (activePunchItems.Count == 0) return;

        settled.Clear();
        // A destroyed item equals null here, yet its reference still works as the key by which
        // Forget removes it.
        foreach (var item in activePunchItems.Keys)
            if (item == null || item.Rigidbody == null || item.Rigidbody.IsAsleep) settled.Add(item);
        foreach (var item in settled) Forget(item);
    }
}
