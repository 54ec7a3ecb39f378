using System.Collections;
using QuillfenVR;

/// <summary>Thrown fast enough, it flies out and back to the hand that threw it.</summary>
public class BoomerangController : Component
{
    /// <summary>How much of its direction it takes from the hand in a 90th of a second.</summary>
    private const float Steering = 0.0085f;

    /// <summary>The part of its flight after which it comes back.</summary>
    private const float HalfWay = 0.5f;

    [Authored] private PickupableItem pickupable;
    [Authored] private float minThrowSpeed = 0.5f;

    /// <summary>How far away it is over the time of its flight, both from 0 to 1.</summary>
    [Authored] private Curve flightCurve;
    [Authored] private float flightTime = 3f;
    [Authored] private RotateAtSpeed rotateAtSpeed;
    [Authored] private float rotationSpeed = 1080f;

    /// <summary>Frames by which <see cref="DelayedMovementVector"/> lags.</summary>
    [Authored] private int numDelayedFrames = 5;

    private readonly Queue<Vector3> lastVelocities = [];
    private float maxDistance;
    private Routine flight, tracking;

    /// <summary>Its velocity in the hand a few frames ago, when that hadn't begun to open yet.</summary>
    public Vector3 DelayedMovementVector { get; private set; }

    protected bool IsFlying => flight is { IsRunning: true };

    /// <summary>Leans the more, the faster it was thrown.</summary>
    protected virtual Quaternion Tilt => Quaternion.Euler(Body.Velocity.x, Body.Velocity.y, Body.Velocity.z);

    private Body Body => pickupable.Rigidbody;

    /// <summary>What still hangs on somebody has no body of its own.</summary>
    private Vector3 Velocity => Body.Alive is { } body ? body.Velocity : Vector3.Zero;

    /// <summary>Nobody has caught it, neither a host nor a machine.</summary>
    private bool IsFree => pickupable.Enabled && Body;

    protected override void OnStarted() => rotateAtSpeed.Enabled = false;

    protected override void OnEnabled()
    {
        pickupable.OnGrabbed += Grabbed;
        pickupable.OnReleasedWasNotSwappedBetweenHands += Released;
    }

    protected override void OnDisabled()
    {
        pickupable.OnGrabbed -= Grabbed;
        pickupable.OnReleasedWasNotSwappedBetweenHands -= Released;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        Stop(tracking);
        tracking = Start(TrackDelayedMovement());
    }

    private IEnumerator TrackDelayedMovement()
    {
        lastVelocities.Clear();
        do
        {
            DelayedMovementVector = lastVelocities.Count == numDelayedFrames ? lastVelocities.Dequeue() : Velocity;
            lastVelocities.Enqueue(Velocity);
            yield return null;
        }
        while (pickupable.IsCurrInHand);
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        if (Velocity.Length >= minThrowSpeed) Throw(hand.HandController, Velocity.Length);
    }

    protected void Throw(HandController hand, float speed)
    {
        maxDistance = speed;
        StopRoutines();
        flight = Start(FlightRoutine(hand));
    }

    private IEnumerator FlightRoutine(HandController hand)
    {
        rotateAtSpeed.SetSpeed(new Vector3(0f, hand.Handedness == Handedness.Right ? -rotationSpeed : rotationSpeed, 0f));
        yield return null;
        if (!IsFree) yield break;

        Body.UseGravity = false;
        rotateAtSpeed.Enabled = true;
        var way = Body.Velocity.Normalized; // and not where its body is: the hand that it leaves pushes that aside
        try
        {
            float t = 0f;
            for (; t <= 1f && IsFree && !pickupable.IsCurrInHand; t += Time.Delta / flightTime)
            {
                Body.AngularVelocity = Vector3.Zero;
                var (from, reach) = (hand.Transform.Position, flightCurve.Evaluate(t) * maxDistance);
                way = Vector3.Lerp(way, hand.Transform.Forward, 1f - MathF.Pow(1f - Steering, Time.Delta * 90f)).Normalized;
                Body.SetPose(from + (way * reach), Tilt);
                yield return null;
            }
            if (t > HalfWay && IsFree) pickupable.WorldItem.Report(WorldEvents.ENDED);
        }
        finally
        {
            if (rotateAtSpeed)
            {
                rotateAtSpeed.Transform.LocalRotation = Quaternion.Identity;
                rotateAtSpeed.Enabled = false;
            }
            if (Body) Body.Velocity = Vector3.Zero;
            if (pickupable && IsFree) pickupable.WorldItem.PutIntoWorld(); // the hand that caught it gives it its weight back
        }
    }
}

/// <summary>A boomerang that sits on a tool until that throws it.</summary>
public class BoomerangController_Tool : BoomerangController
{
    [Authored] private AttachItem attachItem;
    [Authored] private PickupableItem boomerang;

    /// <summary>A hand that holds still throws like this, straight ahead, in metres a second.</summary>
    [Authored] private float calmThrow = 5f;

    /// <summary>It was thrown, and nobody has taken it.</summary>
    public bool IsLoose => !attachItem.HasParent && !boomerang.IsCurrInHand;

    /// <summary>Its flight is over, too.</summary>
    public bool HasReturned => !IsFlying && IsLoose;

    protected override Quaternion Tilt => Quaternion.Identity;

    protected override void OnEnabled()
    {
        attachItem.OnAttached += Rest;
        attachItem.OnDetached += Wake;
    }

    protected override void OnDisabled()
    {
        attachItem.OnAttached -= Rest;
        attachItem.OnDetached -= Wake;
    }

    private void Rest(AttachItem item, Attachment attachment) => boomerang.Enabled = false;
    private void Wake(AttachItem item, Attachment attachment) => boomerang.Enabled = true;

    /// <summary>Away it goes, unless it is away already.</summary>
    public bool TryThrow(HandController hand)
    {
        if (!attachItem.HasParent) return false;

        var velocity = hand.InteractionHandController.GetHandVelocity();
        if (velocity.Length < calmThrow) velocity = hand.Transform.Forward * calmThrow;
        attachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        boomerang.Rigidbody.Velocity = velocity;
        Throw(hand, velocity.Length);
        return true;
    }

    public void ReturnTo(AttachPoint place) => attachItem.ForceAttachTo(place, playEffects: true, mute: false);
}
