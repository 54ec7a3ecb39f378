using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>A button that hands and things push in: it clicks at the bottom, stays there a moment, and comes back up.</summary>
/// <remarks>It slides along a line through its parent's origin, and counts a push only after it has been back in its upper half.</remarks>
public class PushableButton : Component, IManualLateUpdate, IManualFixedUpdate
{
    public enum Axis { X, Y, Z }
    public enum RestingPositionType { UpperLimit, LowerLimit }

    /// <summary>Metres from an end that count as there.</summary>
    private const float TOLERANCE = 0.0015f;

    /// <summary>Newtons per kilogram and metre a second, against its movement: else its spring would throw up what stands on it, to be pushed by that again, for ever.</summary>
    private const float DAMPING = 40f;

    [Authored] private Axis axis = Axis.Z;

    /// <summary>Metres from the parent's origin.</summary>
    [Authored] private float upperLimit, lowerLimit = -0.05f;
    [Authored] private RestingPositionType restingPosition;

    // Seconds.
    [Authored] private float timeToStayPushed = 0.25f, timeBeforeAllowingNextPush;

    /// <summary>Newtons when it is all the way in, less on the way out.</summary>
    [Authored] private float returnToRestingPositionForce = 10f;
    [Authored] private AudioSourceHelper optionalCustomQuillfenAudioSource;
    [Authored] private SoundClip soundWhenPushed;
    [Authored] private WorldItem worldItem;
    [Authored] private PhysicsItem physicsItem;
    [Authored] private ForceLockJoint forceLockJoint;

    private static readonly Collider[] Around = new Collider[16];

    private readonly End upper, lower;
    private Joint joint;
    private ConfigurableJointSaveState jointSaveState;
    private Vector3 initialLocalPos, initialLocalAxis;
    private Quaternion initialLocalRot;
    private float offset, lockTime;
    private (Vector3, Quaternion) housing; // where it was when the joint was last freed
    private bool hasBeenToRestingPosition = true, isAtRestingPosition, isFixedUpdateRegistered;

    public PushableButton() => (upper, lower) = (new End(this, isUpper: true), new End(this, isUpper: false));

    public event Action<PushableButton> OnButtonPushed;
    public event Action<PushableButton> OnButtonLeftRestingPosition;
    public event Action<PushableButton> OnButtonReturnedToRestingPosition;

    public float UpperLimit { get => upperLimit; set => upperLimit = value; }
    public float LowerLimit { get => lowerLimit; set => lowerLimit = value; }
    public float Range => upperLimit - lowerLimit;
    public float NormalizedOffset => Range == 0f ? 0f : Maths.Clamp01((offset - lowerLimit) / Range);
    public Axis SliderAxis => axis;
    public WorldItem WorldItem => worldItem;
    public PhysicsItem PhysicsItem => physicsItem;
    public ForceLockJoint ForceLockJoint => forceLockJoint;
    public bool IsAtRestingPosition => isAtRestingPosition;

    /// <summary>A machine holds it where it rests: nobody can push it.</summary>
    public bool IsOutOfUse => Rest.IsHeld;

    public void _EditorSetWorldItem(WorldItem item) => worldItem = item;
    public void _EditorSetPhysicsItem(PhysicsItem item) => physicsItem = item;
    public void _EditorSetForceLockJoint(ForceLockJoint value) => forceLockJoint = value;

    /// <summary>One of the two ends of its way.</summary>
    private sealed class End(PushableButton owner, bool isUpper)
    {
        public bool IsLocked;

        /// <summary>Until somebody unlocks it.</summary>
        public bool IsHeld;

        /// <summary>It has been locked since the button came here.</summary>
        public bool WasLocked;
        public float Sign => isUpper ? 1f : -1f;
        public float Limit => isUpper ? owner.upperLimit : owner.lowerLimit;
        public bool IsRest => isUpper == (owner.restingPosition == RestingPositionType.UpperLimit);
        public float Beyond => (owner.offset - Limit) * Sign;
        public float TimeToStay => IsRest ? owner.timeBeforeAllowingNextPush : owner.timeToStayPushed;
    }

    private End Rest => upper.IsRest ? upper : lower;

    /// <summary>The way in, in the world.</summary>
    public Vector3 PushDirection => Transform.ToWorldDirection(LocalAxis) * -Rest.Sign;
    private Vector3 LocalAxis => axis switch { Axis.X => Vector3.Right, Axis.Y => Vector3.Up, _ => Vector3.Forward };

    /// <summary>Another one whenever the housing is hung somewhere or taken off, as out of a backpack.</summary>
    private Body Carrier => Transform.Parent is { } parent ? parent.GetAbove<Body>() : null;

    private (Vector3, Quaternion) HousingPose => Transform.Parent is { } parent ? (parent.Position, parent.Rotation) : default;

    // ---- life ----
    protected override void OnCreated()
    {
        if (worldItem == null)
        {
            Log.Error($"WorldItem was not cached on {this}", this);
            worldItem = Get<WorldItem>();
        }
        if (physicsItem == null)
        {
            physicsItem = Get<PhysicsItem>();
            Log.Error(physicsItem == null ? $"PushableButton needs to have a PhysicsItem on it, it will not work: {Name}" : $"PhysicsItem was not cached on {this}", this);
        }
        if (!TryGet(out joint)) joint = DefaultJoint().GenerateJointOnSceneObject(SceneObject);
        if (forceLockJoint != null) return;

        Log.Error($"ForceLockJoint was not cached on {this}", this);
        if (!TryGet(out forceLockJoint)) forceLockJoint = Add<ForceLockJoint>();
        forceLockJoint.CopyLocksFromJoint(joint);
    }

    private ConfigurableJointSaveState DefaultJoint() => new()
    {
        axis = Vector3.Right,
        secondaryAxis = Vector3.Up,
        xMotion = axis == Axis.X ? JointMotion.Free : JointMotion.Locked,
        yMotion = axis == Axis.Y ? JointMotion.Free : JointMotion.Locked,
        zMotion = axis == Axis.Z ? JointMotion.Free : JointMotion.Locked,
    };

    protected override void OnStarted()
    {
        TakePlace();
        if (!upper.IsLocked && !lower.IsLocked) Lock(Rest);
        PassThroughHousing();
    }

    /// <summary>What it is built into would push it out, or hold it back.</summary>
    private void PassThroughHousing()
    {
        foreach (var own in physicsItem.AllColliders)
        {
            var room = own.Bounds;
            room.Encapsulate(new Bounds(room.center + (PushDirection * Range), room.Size));
            int count = Physics.OverlapBox(room.center, room.extents, Quaternion.Identity, Around);
            for (int i = 0; i < count; i++)
                if (Around[i].Body is null) PhysicsSafe.IgnoreCollision(own, Around[i]);
        }
    }

    /// <summary>Once; earlier if somebody locks it in the moment in which it wakes.</summary>
    private void TakePlace()
    {
        if (jointSaveState is not null) return;

        initialLocalRot = Transform.LocalRotation;
        initialLocalAxis = initialLocalRot * LocalAxis;
        // On its line, from which its housing may have pushed it by now: else the joint would pull for ever.
        initialLocalPos = initialLocalAxis * Vector3.Dot(Transform.LocalPosition, initialLocalAxis);
        joint.ConnectedBody = Carrier;
        jointSaveState = ConfigurableJointSaveState.CreateFromJoint(joint);
    }

    protected override void OnEnabled()
    {
        UpdateManager.RegisterManualLateUpdate(this);
        RefreshFixedUpdate();
    }

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualLateUpdate(this);
        RefreshFixedUpdate();
    }

    private void RefreshFixedUpdate()
    {
        bool isFree = IsActive && !upper.IsLocked && !lower.IsLocked && returnToRestingPositionForce > 0f;
        if (isFree == isFixedUpdateRegistered) return;

        isFixedUpdateRegistered = isFree;
        if (isFree) UpdateManager.RegisterManualFixedUpdate(this);
        else UpdateManager.UnRegisterManualFixedUpdate(this);
    }

    // ---- locks ----

    /// <summary>As if it had got there by itself, but it stays until it is unlocked: that is how a machine puts its button out of use.
    /// At the lower end of a button that rests above, that is a push.</summary>
    public void LockLower() => Hold(lower);
    public void LockUpper() => Hold(upper);
    public void UnlockLower() => Unlock(lower);
    public void UnlockUpper() => Unlock(upper);
    public void Unlock() => Unlock(upper.IsLocked ? upper : lower);

    private void Hold(End end)
    {
        var other = end == upper ? lower : upper;
        other.IsLocked = other.IsHeld = false; // somebody may have pushed it a moment ago
        end.IsHeld = true;
        Lock(end);
    }

    private void Lock(End end)
    {
        TakePlace();
        bool wasLocked = end.IsLocked;
        ForceSetOffset(end.Limit);
        joint.ConnectedBody = Carrier; // holds it as it is now
        joint.XMotion = joint.YMotion = joint.ZMotion = JointMotion.Locked;
        RememberLocks();
        end.IsLocked = end.WasLocked = true;
        lockTime = 0f;
        if (end.IsRest && !isAtRestingPosition)
        {
            isAtRestingPosition = true;
            OnButtonReturnedToRestingPosition?.Invoke(this);
        }
        else if (!end.IsRest && hasBeenToRestingPosition)
        {
            hasBeenToRestingPosition = false;
            if (!wasLocked) PlayPushedSound();
            OnButtonPushed?.Invoke(this);
            if (worldItem != null) worldItem.Report(WorldEvents.BUTTON_PUSHED);
        }
        RefreshFixedUpdate();
    }

    private void Unlock(End end)
    {
        if (!end.IsLocked) return;

        end.IsLocked = end.IsHeld = false;
        lockTime = 0f;
        FreeJoint();
        RememberLocks();
        RefreshFixedUpdate();
    }

    /// <summary>Lets it slide along its line, where that is now.</summary>
    private void FreeJoint()
    {
        var (position, rotation) = (Transform.LocalPosition, Transform.LocalRotation);
        Transform.SetLocalPose(initialLocalPos, initialLocalRot);
        jointSaveState.connectedBody = Carrier;
        jointSaveState.RestoreToJoint(joint);
        Transform.SetLocalPose(position, rotation);
        housing = HousingPose;
    }

    private void RememberLocks()
    {
        forceLockJoint.CopyLocksFromJoint(joint);
        forceLockJoint.ResetMemory();
    }

    private void ForceSetOffset(float value)
    {
        Transform.SetLocalPose(initialLocalAxis * value, initialLocalRot);
        offset = value;
    }

    private void PlayPushedSound()
    {
        if (soundWhenPushed == null) return;

        if (optionalCustomQuillfenAudioSource != null) optionalCustomQuillfenAudioSource.Play(soundWhenPushed);
        else this.PlayHere(soundWhenPushed);
    }

    // ---- each frame ----
    public void ManualLateUpdate()
    {
        // One that wakes in the middle of a frame starts in the next.
        if (jointSaveState is null) return;

        bool isMoved = !housing.Equals(HousingPose);
        if (upper.IsLocked || lower.IsLocked)
        {
            var end = upper.IsLocked ? upper : lower;
            lockTime += Time.Delta;
            if (isMoved && joint.ConnectedBody != Carrier) Lock(end);
            if (lockTime >= end.TimeToStay && !end.IsHeld) Unlock(end);
            return;
        }
        // What has no body takes its buttons along, but not their joints.
        if (isMoved && (joint.ConnectedBody == null || joint.ConnectedBody != Carrier)) FreeJoint();
        offset = Vector3.Dot(Transform.LocalPosition, initialLocalAxis);
        if (MathF.Abs(offset - Rest.Limit) <= Range * 0.5f) hasBeenToRestingPosition = true;
        Review(upper);
        Review(lower);
    }

    private void Review(End end)
    {
        if (end.Beyond >= -TOLERANCE)
        {
            if (!end.WasLocked) Lock(end);
            else if (end.Beyond > 0f)
            {
                ForceSetOffset(end.Limit - (end.Sign * TOLERANCE * 0.5f));
                // Or it would set out again in each step, for ever. One that is carried about presses on, and so doesn't lag behind.
                if (joint.ConnectedBody == null) physicsItem.PrimaryRigidbody.Velocity = default;
            }
            return;
        }
        end.WasLocked = false;
        if (!end.IsRest || !isAtRestingPosition) return;

        isAtRestingPosition = false;
        OnButtonLeftRestingPosition?.Invoke(this);
    }

    /// <summary>Pushes it back to where it rests.</summary>
    public void ManualFixedUpdate()
    {
        if (Rest.WasLocked || Range == 0f) return;

        float strength = Rest == upper ? 1f - NormalizedOffset : NormalizedOffset;
        var (body, way) = (physicsItem.PrimaryRigidbody, PushDirection);
        var housingVelocity = joint.ConnectedBody is { } carrier ? carrier.VelocityAt(Transform.Position) : default;
        float speed = Vector3.Dot(body.Velocity - housingVelocity, way);
        body.AddForce(way * -((returnToRestingPositionForce * strength) + (speed * DAMPING * body.Mass)));
    }
}
