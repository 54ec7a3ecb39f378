using QuillfenVR;

/// <summary>Draws other magnets near, or pushes them away. Two that are almost alike stick together until a hand parts them.</summary>
public class MagnetItem : PropertyItem
{
    private const float LeastPull = 0.5f, AsGoodAsAlike = 0.1f;

    /// <summary>Its sign is the pole; the more, the more it answers others.</summary>
    [Authored] private float polarity = 1f;

    /// <summary>How much it pulls others, or a lifter.</summary>
    [Authored] private float force = 5f;
    [Authored] private PhysicsItem physicsItem;

    /// <summary>Those on which it acts, as far as their zones overlap.</summary>
    [Authored] private MagnetItemCollectionZone magnetItemCollectionZone;
    [Authored] private Collider zoneCollider;
    [Authored] private float stickCooldownTime = 0.1f; // seconds

    // Changes of speed: for the next step, and from the one before.
    private Vector3 magnetForce, prevMagnetForce;
    private MagnetItem partner;
    private float lastStickTime = -10f;

    public float Polarity => polarity;
    public float Force => force;
    public Collider ZoneCollider => zoneCollider;

    /// <summary>Holds it to another one.</summary>
    public FixedJoint StickJoint { get; private set; }

    private bool IsStuck => StickJoint != null;

    protected override void FlexibleAwake()
    {
        StickJoint = Get<FixedJoint>();
        physicsItem.WorldItem.GrabbableItem.OnGrabbed += GrabbableItem_OnGrabbed;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Part();
        if (partner) partner.Part();
        if (GrabbableItem is not null) GrabbableItem.OnGrabbed -= GrabbableItem_OnGrabbed;
    }

    public void ResetStickCooldown() => lastStickTime = Time.Now;

    /// <summary>Counts for one step. The last one who pulls wins.</summary>
    public void AddMagnetForce(Vector3 pull) => magnetForce = pull * MathF.Abs(polarity);

    protected override void OnPhysicsStep()
    {
        if (IsStuck) return;

        foreach (var other in magnetItemCollectionZone.CollectionList)
            if (other != this && !other.IsStuck && Physics.FindPenetration(zoneCollider, other.zoneCollider, out var way, out float depth))
                other.AddMagnetForce(way * (depth * force * PullOn(other) * Time.UsualStep));

        if (!physicsItem.HasRigidbody) return;

        var body = physicsItem.PrimaryRigidbody;
        if (!physicsItem.IsBeingHeld && (magnetForce != Vector3.Zero || prevMagnetForce != Vector3.Zero))
        {
            var velocity = body.Velocity;
            body.Velocity = velocity - Vector3.ClampLength(prevMagnetForce, velocity.Length) + magnetForce;
        }
        (prevMagnetForce, magnetForce) = (magnetForce, Vector3.Zero);
    }

    /// <summary>Below zero it pushes.</summary>
    private float PullOn(MagnetItem other)
    {
        float likeness = 1f - MathF.Abs(MathF.Abs(polarity) - MathF.Abs(other.polarity));
        return polarity < 0f == other.polarity < 0f ? likeness : -likeness;
    }

    // ---- two that stick together ----

    protected override void OnContactBegan(Contact contact)
    {
        if (Time.Now < lastStickTime + stickCooldownTime || IsStuck || physicsItem.IsBeingHeld) return;
        if (contact.Other.Body is not { IsKinematic: false } body || !body.TryGet<MagnetItem>(out var other) || other.partner == this) return;
        if (PullOn(other) <= LeastPull || MathF.Abs(polarity - other.polarity) >= AsGoodAsAlike) return;

        StickJoint = Add<FixedJoint>();
        StickJoint.ConnectedBody = body;
        (partner, other.partner) = (other, this);
        ResetStickCooldown();
        other.ResetStickCooldown();
    }

    private void GrabbableItem_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (partner) partner.Part();
        Part();
    }

    private void Part()
    {
        partner = null;
        ResetStickCooldown();
        if (!IsStuck) return;

        Destroy(StickJoint);
        StickJoint = null;
    }
}

/// <summary>Lists the magnets inside.</summary>
public class MagnetItemCollectionZone : GenericPropertyItemCollectionZone<MagnetItem>;

/// <summary>Lifts something by the magnets in its zone.</summary>
public class MagnetLifter : Component
{
    [Authored] private Body targetRigidbody;
    [Authored] private float liftForce = 10f;

    /// <summary>How strong the pull is without any magnet.</summary>
    [Authored] private float defaultForce;
    [Authored] private MagnetItemCollectionZone magnetZone;

    protected override void OnFrame()
    {
        float sum = 0f;
        foreach (var magnet in magnetZone.CollectionList) sum += magnet.Force;
        float lift = sum != 0f ? sum * liftForce : defaultForce;
        if (lift != 0f) targetRigidbody.AddForce(targetRigidbody.Transform.Up * (lift * Time.UsualStep));
    }
}
