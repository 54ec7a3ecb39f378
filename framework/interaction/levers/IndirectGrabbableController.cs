namespace QuillfenVR;

/// <summary>A thing that a hand takes hold of without carrying it: it stays in its place, and turns or moves after the hand.</summary>
public class IndirectGrabbableController : Component
{
    public enum AxisTypes { X, Y, Z }

    /// <summary>Which part of the hand's motion counts. Converted, a hand that moves turns the thing around its origin, as one opens a door.</summary>
    public enum GrabbableInputTypes { PositionOnly, RotationOnly, PositionAndRotation, ConvertPositionToRotation }

    /// <summary>Metres a second for each metre that the hand is ahead.</summary>
    private const float SNAP_SPEED_SCALE = 20f;
    private const float MAX_SNAP_SPEED = 15f;

    /// <summary>Metres that the hand may be ahead before it loses its hold.</summary>
    private const float MAX_OFFSET = 0.15f;

    /// <summary>Radians a second for each degree that the hand is ahead.</summary>
    private const float ANGULAR_SNAP_SPEED_SCALE = 0.5f;
    private const float MAX_ANGULAR_SNAP_SPEED = 30f;
    private const int VELOCITY_SAMPLE_COUNT = 3;

    // Without physics: the share of the way that a turn makes good in a second, and the most degrees in one go.
    private const float TurnShare = 50f, LongestTurn = 30f;
    private const float SmallestTurn = 0.05f;

    /// <summary>Moves by the velocities of its body, so that others can stop it or push it, instead of going where it is put.</summary>
    [Authored] private bool usePhysics;
    [Authored] private float followHandStrengthMultiplier = 1f;
    [Authored] private float breakDistanceToleranceMultiplier = 1f;
    [Authored] private GrabbableInputTypes handInputType;

    /// <summary>The hand counts as holding this spot, wherever it closed.</summary>
    [Authored] private bool useCustomGrabSpot;
    [Authored] private Vector3 customGrabSpot;
    [Authored] private HapticTransformInfo hapticInfo = new();

    private readonly List<Vector3> velocitySamples = [], angularVelocitySamples = [];
    private bool isTrackingVelocity;
    private GrabbableItem grabbableItem;
    private Transform handTransform;

    // At the moment of the grab: the spot in this object's frame and in the hand's, and how the object lay in the hand.
    private Vector3 handPosRelToSelfAtGrab, handSpacePositionOfGrab;
    private Quaternion rotRelToHandAtGrab;

    /// <summary>Metres a second in the object's own frame, the mean of the last moves by hand.</summary>
    public Vector3 LatestVelocity { get; private set; }

    /// <summary>About the object's own axes: radians a second with physics, degrees in a <see cref="Time.UsualStep"/> without.</summary>
    public Vector3 LatestAngularVelocity { get; private set; }
    public bool UsePhysics => usePhysics;
    public GrabbableInputTypes HandInputType => handInputType;
    public bool UseCustomGrabSpot => useCustomGrabSpot;
    public Vector3 CustomGrabSpot => customGrabSpot;
    protected HapticTransformInfo HapticInfo => hapticInfo;
    public bool IsHeld => grabbableItem != null && grabbableItem.IsCurrInHand;

    /// <summary>The spot that the hand counts as holding, in this object's frame.</summary>
    public Vector3 HeldSpot => handPosRelToSelfAtGrab;

    /// <summary>Where it closed, in this object's frame.</summary>
    public Vector3 Grip { get; private set; }

    public GrabbableItem Grabbable
    {
        get
        {
            if (grabbableItem == null) grabbableItem = Get<GrabbableItem>();
            if (grabbableItem == null) Log.Error($"IndirectGrabbableController couldn't find its required GrabbableItem: {Name}", this);
            return grabbableItem;
        }
    }

    public void EditorSetHandInputType(GrabbableInputTypes type) => handInputType = type;

    // ---- life ----
    protected override void OnCreated() => hapticInfo.ManualAwake(Grabbable, Transform);

    protected override void OnStarted()
    {
        if (Grabbable != null && Grabbable.Rigidbody.Alive is { } body) body.MaxAngularSpeed = MAX_ANGULAR_SNAP_SPEED;
    }

    protected override void OnEnabled()
    {
        if (Grabbable == null) return;

        grabbableItem.OnGrabbed += Grabbed;
        grabbableItem.OnReleased += Released;
        if (ShouldApplyChangesToRigidbody()) grabbableItem.OnGrabbedFixedUpdate += FollowHand;
        else grabbableItem.OnGrabbedUpdate += FollowHand;
    }

    protected override void OnDisabled()
    {
        if (grabbableItem is null) return;

        grabbableItem.OnGrabbed -= Grabbed;
        grabbableItem.OnReleased -= Released;
        grabbableItem.OnGrabbedFixedUpdate -= FollowHand;
        grabbableItem.OnGrabbedUpdate -= FollowHand;
    }

    public bool ShouldApplyChangesToRigidbody() => usePhysics || (Grabbable.PhysicsItem != null && Grabbable.PhysicsItem.HasRigidbody);

    // ---- held ----
    protected virtual void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        ClearVelocityInformation();
        handTransform = hand.GetGrabPointTransform();
        Grip = Transform.ToLocalPoint(handTransform.Position);
        handPosRelToSelfAtGrab = useCustomGrabSpot ? customGrabSpot : FindHold(Grip);
        handSpacePositionOfGrab = handPosRelToSelfAtGrab == Grip ? default : handTransform.ToLocalPoint(Transform.ToWorldPoint(handPosRelToSelfAtGrab));
        rotRelToHandAtGrab = handTransform.Rotation.Inverse * Transform.Rotation;
    }

    /// <summary>The item is no longer held when this is called.</summary>
    protected virtual void Released(GrabbableItem item, InteractionHandController hand) { }

    /// <summary>Where the hand has the spot that it holds, in this object's frame.</summary>
    private Vector3 SpotInHand => Transform.ToLocalPoint(handTransform.ToWorldPoint(handSpacePositionOfGrab));

    private void FollowHand(GrabbableItem item, InteractionHandController hand)
    {
        float seconds = Time.Delta; // that of the step, or of the frame
        if (handTransform == null || seconds <= 0f) return;

        var spot = SpotInHand;
        var way = spot - handPosRelToSelfAtGrab;
        if (way.Length > MAX_OFFSET * breakDistanceToleranceMultiplier)
        {
            hand.TryRelease(applyReleaseForces: false, forced: true);
            return;
        }
        bool canMove = !usePhysics || grabbableItem.Rigidbody is { IsKinematic: false };
        if (handInputType is GrabbableInputTypes.PositionOnly or GrabbableInputTypes.PositionAndRotation)
        {
            // However long the frame, never past the hand.
            float speed = MathF.Min(SNAP_SPEED_SCALE * followHandStrengthMultiplier, 1f / seconds);
            var velocity = canMove ? Vector3.ClampLength(ConstrainVectorForNonPhysics(way) * speed, MAX_SNAP_SPEED * followHandStrengthMultiplier) : default;
            if (canMove) InternalDirectlyApplyPosition(velocity, seconds);
            AddVelocitySample(velocity);
        }
        if (handInputType != GrabbableInputTypes.PositionOnly)
        {
            var target = handInputType == GrabbableInputTypes.ConvertPositionToRotation
                ? Quaternion.FromTo(LeverArm(handPosRelToSelfAtGrab), LeverArm(spot))
                : Transform.Rotation.Inverse * handTransform.Rotation * rotRelToHandAtGrab;
            AddAngularVelocitySample(canMove ? Turn(ConstrainVectorForNonPhysics(Degrees(target)), seconds) : default);
        }
        hapticInfo.ManualUpdate();
    }

    /// <summary>Turns by a part of so many degrees about each own axis. Returns how fast.</summary>
    private Vector3 Turn(Vector3 degrees, float seconds)
    {
        if (degrees.Length <= SmallestTurn) degrees = default;
        if (usePhysics)
        {
            float speed = MathF.Min(ANGULAR_SNAP_SPEED_SCALE * followHandStrengthMultiplier, Maths.ToRadians / seconds);
            var spin = Vector3.ClampLength(degrees * speed, MAX_ANGULAR_SNAP_SPEED * followHandStrengthMultiplier);
            var body = grabbableItem.Rigidbody;
            body.AngularVelocity = Transform.ToWorldDirection(spin);
            // Its middle has to swing along, or the joint would eat up most of the turn.
            if (handInputType != GrabbableInputTypes.PositionAndRotation)
                body.Velocity = Vector3.Cross(body.AngularVelocity, body.WorldCenterOfMass - Transform.Position);
            return spin;
        }
        var step = Vector3.ClampLength(degrees * MathF.Min(TurnShare * followHandStrengthMultiplier * seconds, 1f), LongestTurn);
        if (step != default) InternalDirectlyApplyRotation(step);
        return step * (Time.UsualStep / seconds);
    }

    private static Vector3 Degrees(Quaternion turn)
    {
        turn.ToAngleAxis(out float degrees, out var axis);
        return axis * AngleUtils.NormalizedAngle(degrees);
    }

    /// <param name="velocity">In the object's own frame.</param>
    protected virtual void InternalDirectlyApplyPosition(Vector3 velocity, float seconds)
    {
        var body = Grabbable.Rigidbody;
        if (usePhysics) body.Velocity = Transform.ToWorldDirection(velocity);
        else if (body == null) Transform.Translate(velocity * seconds);
        else body.MoveTo(body.Position + Transform.ToWorldDirection(velocity * seconds));
    }

    /// <summary>Only without physics.</summary>
    protected virtual void InternalDirectlyApplyRotation(Vector3 degrees)
    {
        var turned = Transform.Rotation * Quaternion.AngleAxis(degrees.Length, degrees);
        if (Grabbable.Rigidbody.Alive is { } body) body.TurnTo(turned);
        else Transform.Rotation = turned;
    }

    /// <summary>What is possible of a move (metres) or a turn (degrees) in the object's own frame.</summary>
    protected virtual Vector3 ConstrainVectorForNonPhysics(Vector3 v) => v;

    /// <summary>The spot that a hand counts as holding which closed there.</summary>
    protected virtual Vector3 FindHold(Vector3 grip) => grip;

    /// <summary>From where the object turns to a spot on it.</summary>
    protected virtual Vector3 LeverArm(Vector3 spot) => spot;

    // ---- how fast the hand moves it ----
    public void BeginTrackingVelocity() => isTrackingVelocity = true;

    public void ClearVelocityInformation()
    {
        velocitySamples.Clear();
        angularVelocitySamples.Clear();
        LatestVelocity = LatestAngularVelocity = default;
    }

    public void AddVelocitySample(Vector3 sample)
    {
        if (isTrackingVelocity) LatestVelocity = Add(velocitySamples, sample);
    }

    public void AddAngularVelocitySample(Vector3 sample)
    {
        if (isTrackingVelocity) LatestAngularVelocity = Add(angularVelocitySamples, sample);
    }

    private static Vector3 Add(List<Vector3> samples, Vector3 sample)
    {
        samples.Add(sample);
        if (samples.Count > VELOCITY_SAMPLE_COUNT) samples.RemoveAt(0);
        var sum = Vector3.Zero;
        foreach (var one in samples) sum += one;
        return sum / samples.Count;
    }
}
