using QuillfenVR;

/// <summary>Flicked, it spins and glides in its own plane. A fast one sticks in what its edge meets.</summary>
/// <remarks>Here: how it flies. Beside it: how it sticks.</remarks>
public partial class PlayingCard : Component, IGlides
{
    private const float LeastTurn = 0.00001f, Perpendicular = 90f;

    [Authored] private Body RB;
    [Authored] private PickupableItem pickupable;
    [Authored] private float SpinRate = 50f; // radians a second
    [Authored] private float SpinLerpRate = 100f;
    [Authored] private float MinThrowVelocity = 0.5f, MaxThrowVelocity = 150f; // m/s
    [Authored] private float AerodynamicsScaler = 0.8f;

    private bool isPointed;

    public bool Thrown { get; private set; }
    public float Weight => 1f - AerodynamicsScaler;

    protected override void OnEnabled()
    {
        pickupable.OnReleased += Released;
        pickupable.OnGrabbed += Grabbed;
    }

    protected override void OnDisabled()
    {
        pickupable.OnReleased -= Released;
        pickupable.OnGrabbed -= Grabbed;
    }

    private void Released(GrabbableItem card, InteractionHandController hand) => (Thrown, isPointed) = (true, hand.IsLedByPointer);

    private void Grabbed(GrabbableItem card, InteractionHandController hand)
    {
        Thrown = false;
        if (Stuck) Unstick();
    }

    protected override void OnPhysicsStep()
    {
        if (!Thrown || Stuck || pickupable.IsCurrInHand) return;

        RB = pickupable.Rigidbody; // a new one each time that it comes off something
        if (RB is not { IsKinematic: false }) return;

        if (RB.Velocity.Length < MinThrowVelocity)
        {
            Thrown = false;
            return;
        }
        Begin();
        var inPlane = RB.AngularVelocity.LengthSquared < float.Epsilon ? RB.Velocity : Vector3.ProjectOnPlane(RB.Velocity, RB.AngularVelocity.Normalized);
        if (StickIfItHits(inPlane)) return;

        Spin();
        Glide(inPlane);
    }

    /// <summary>A pointer has no wrist to flick with: the card leaves flat along its way.</summary>
    private void Begin()
    {
        if (isPointed) RB.AngularVelocity = Vector3.ProjectOnPlane(Vector3.Up, RB.Velocity.Normalized).Normalized;
        else if (RB.AngularVelocity.Length <= LeastTurn) RB.AngularVelocity = Transform.Up;
        isPointed = false;
    }

    private void Spin()
    {
        RB.MaxAngularSpeed = SpinRate;
        var axis = RB.AngularVelocity.Normalized;
        RB.AngularVelocity = Vector3.MoveTowards(RB.AngularVelocity, axis * SpinRate, SpinLerpRate * Time.StepLength);
        RB.Rotation = Quaternion.FromTo(Transform.Up, Vector3.Dot(Transform.Up, axis) < 0f ? -axis : axis) * RB.Rotation;
    }

    /// <summary>The faster, the less it leaves its plane.</summary>
    private void Glide(Vector3 inPlane)
    {
        var velocity = RB.Velocity;
        float speed = MathF.Abs(Vector3.Dot(velocity, RB.AngularVelocity.Normalized)) + velocity.Length;
        float share = Maths.Clamp01(AerodynamicsScaler * Maths.Clamp01(speed / MaxThrowVelocity));
        RB.Velocity = Vector3.Lerp(velocity, inPlane, 1f - MathF.Pow(1f - share, Time.StepLength / Time.UsualStep));
    }
}
