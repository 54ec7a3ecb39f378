using QuillfenVR;

/// <summary>A mallet: it slides over the ice, and neither tips nor lifts off.</summary>
public class IceHockeyHandleController : Component, ILeadsPointer, ILaidOutAnew
{
    private const float LeastFall = 0.1f;

    /// <summary>Metres that the hand may be ahead. Farther, it would lose the mallet where that can't follow.</summary>
    private const float FarthestLead = 0.12f;

    [Authored] private PickupableItem pickupable;

    /// <summary>All of them together.</summary>
    [Authored] private FrozenAxes[] constraints = [];

    /// <summary>What somebody holds sends the puck off; what stands about only gives way to it.</summary>
    [Authored] public bool isHeld;

    private Vector3 positionBefore, grip;

    public PickupableItem Pickupable => pickupable;
    public Body Rigidbody => pickupable.Rigidbody;

    /// <summary>How it really moves: a body that is led somewhere has no speed of its own.</summary>
    public Vector3 Velocity { get; private set; }

    protected override void OnEnabled()
    {
        (positionBefore, Velocity) = (Rigidbody.Position, Vector3.Zero);
        pickupable.OnGrabbed += Pickupable_OnGrabbed;
        pickupable.OnReleased += Pickupable_OnReleased;
    }

    protected override void OnDisabled()
    {
        pickupable.OnGrabbed -= Pickupable_OnGrabbed;
        pickupable.OnReleased -= Pickupable_OnReleased;
    }

    protected override void OnStarted() => Rigidbody.FrozenAxes = constraints.Aggregate(FrozenAxes.None, static (all, next) => all | next);

    protected override void OnPhysicsStep()
    {
        var position = Rigidbody.Position;
        Velocity = (position - positionBefore) / Time.StepLength;
        positionBefore = position;
    }

    public void PutAt(Vector3 position)
    {
        Rigidbody.SetPose(position, Rigidbody.Rotation);
        (positionBefore, Velocity) = (position, Vector3.Zero);
    }

    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand) =>
        (isHeld, grip) = (true, hand.GetGrabPointPos() - Transform.Position);
    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand) => isHeld = false;

    /// <summary>It goes to where a line of sight meets the ice, and under one that leads over it, as after a hard strike, as far that way as it can.</summary>
    public bool TryFindWay(Ray sight, out Vector3 way)
    {
        way = Vector3.Zero;
        if (pickupable.CurrInteractableHand is not { } hand) return false;

        var position = Transform.Position;
        float fall = MathF.Max(-sight.direction.y, LeastFall);
        var ahead = MathUtils.SetY(sight.origin + (sight.direction * ((sight.origin.y - position.y) / fall)) - position, 0f);
        way = position + Vector3.ClampLength(ahead, FarthestLead) + grip - hand.GetGrabPointPos();
        return true;
    }

    public Vector3? FindWatched(Ray sight) => null;
}
