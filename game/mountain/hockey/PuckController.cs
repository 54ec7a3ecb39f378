using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A puck. Flat on the ice it glides in its own way: ever a little slower, off walls and
/// mallets. In a hand, or in the air, it is a thing like others.</summary>
public class PuckController : Component, ILaidOutAnew
{
    private const float LeastLength = 0.00001f;

    [Authored] private bool startLocked;
    [Authored] private PickupableItem pickupable;
    [Authored] private UniqueObjectData IceHockeyTable;
    [Authored] private float puckThickness; // metres

    /// <summary>The least cosine between its axis and the table's with which it still lands flat.</summary>
    [Authored] private float maximumDotProductThreshold;
    [Authored] private FrozenAxes[] constraintsOnLocked = [];
    [Authored] private FrozenAxes constraintsOnUnlocked;

    /// <summary>The share of its speed that it loses in a <see cref="Time.UsualStep"/>.</summary>
    [Authored] private float decayAmount = 0.01f;
    [Authored] private float maxSpeed = 5f; // m/s

    /// <summary>How far from a mallet's middle it has to go before that mallet can hit it again.</summary>
    [Authored] private float minSeparationDistanceFromHandle;
    [Authored] private SoundClip puckImpactSound;
    [Authored] private float volumeMultiplier;

    private IceHockeyTableController tableController;
    private BoxCollider surfaceCollider;
    private Vector3 currentMovementVector;
    private IceHockeyHandleController prevHitHandle;
    private bool locked, hasHit;

    /// <summary>Each match has a new one. What the guest has taken elsewhere stays there.</summary>
    public bool IsLaidOutAnew => GetAbove<IceHockeyTableController>(includeInactive: true) is not null;

    public bool Locked => locked;
    public PickupableItem Pickupable => pickupable;

    /// <summary>Metres per second.</summary>
    public Vector3 CurrentMovementVector => currentMovementVector;

    private Body Body => pickupable.Rigidbody;

    protected override void OnEnabled() => pickupable.OnGrabbed += Pickupable_OnGrabbed;
    protected override void OnDisabled() => pickupable.OnGrabbed -= Pickupable_OnGrabbed;

    protected override void OnStarted()
    {
        tableController = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<IceHockeyTableController>(IceHockeyTable);
        if (tableController == null) return; // the guest has packed it, and comes to another place

        surfaceCollider = tableController.IceCollider as BoxCollider;
        if (IsLaidOutAnew) tableController.SetCurrentPuck(this);
        if (startLocked) Lock();
        else Unlock();
    }

    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => Unlock();

    private void Lock()
    {
        float upright = Vector3.Dot(Transform.Up, surfaceCollider.Transform.Up);
        if (MathF.Abs(upright) < maximumDotProductThreshold)
        {
            Log.Info("Hit at too much of an angle, not locking it!", this);
            Log.Info($"Hit at {MathF.Abs(upright)}", this);
            return;
        }
        var up = upright > 0f ? Vector3.Up : Vector3.Down;
        var velocity = Body.Velocity;
        Body.SetPose(MathUtils.SetY(Body.Position, surfaceCollider.Bounds.Max.y + (puckThickness * 0.5f)), Quaternion.FromTo(Transform.Up, up) * Body.Rotation);
        currentMovementVector = MathUtils.SetY(velocity, 0f);
        Body.FrozenAxes = constraintsOnLocked.Aggregate(FrozenAxes.None, static (all, next) => all | next);
        locked = true;
        tableController.SetCurrentPuck(this);
    }

    private void Unlock()
    {
        currentMovementVector = Vector3.Zero;
        if (Body.Alive is { } body) body.FrozenAxes = constraintsOnUnlocked; // packed, it has none
        locked = false;
    }

    protected override void OnPhysicsStep()
    {
        if (!locked) return;

        float left = MathF.Pow(1f - decayAmount, Time.Delta / Time.UsualStep);
        currentMovementVector = Vector3.ClampLength(MathUtils.SetY(currentMovementVector * left, 0f), maxSpeed);
        Body.Velocity = currentMovementVector;
        Body.AngularVelocity *= left;
        if (hasHit && (!prevHitHandle || DistanceTo(prevHitHandle) > minSeparationDistanceFromHandle)) hasHit = false;
    }

    private float DistanceTo(IceHockeyHandleController handle) => MathUtils.SetY(handle.Rigidbody.Position - Body.Position, 0f).Length;

    protected override void OnContactBegan(Contact contact)
    {
        if (tableController == null) return;

        if (contact.OtherBody is { } body)
        {
            if (tableController.PlayerHandle is { } own && body == own.Rigidbody) HitBy(own);
            else if (tableController.BotHandle is { } other && body == other.Rigidbody) HitBy(other);
        }
        else if (contact.Other == surfaceCollider) Lock();
        else BounceOff(contact);
    }

    private void BounceOff(Contact contact)
    {
        var normal = Vector3.Zero;
        foreach (var point in contact.Points) normal += point.Normal;
        Reflect(normal);
        this.PlayHere(puckImpactSound, Maths.Clamp01(currentMovementVector.Length * volumeMultiplier), SharedRandom.Range(0.9f, 1.1f));
    }

    /// <summary>What leaves already isn't sent back: where two boards meet, it touches both at once.</summary>
    private void Reflect(Vector3 normal)
    {
        if (normal.Length <= LeastLength) return;

        normal = normal.Normalized;
        if (Vector3.Dot(currentMovementVector, normal) < 0f) currentMovementVector = Vector3.Reflect(currentMovementVector, normal);
    }

    private void HitBy(IceHockeyHandleController handle)
    {
        if (hasHit) return;

        if (!handle.isHeld)
        {
            currentMovementVector = (currentMovementVector + handle.Velocity) * (Body.Mass / handle.Rigidbody.Mass);
            return;
        }
        Reflect(MathUtils.SetY(Body.Position - handle.Rigidbody.Position, 0f));
        currentMovementVector = MathUtils.SetY(currentMovementVector + handle.Velocity, 0f);
        if (DistanceTo(handle) < minSeparationDistanceFromHandle) (prevHitHandle, hasHit) = (handle, true);
    }
}
