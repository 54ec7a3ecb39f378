using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>What turns or slides along one axis between two ends: doors, drawers, levers, dials.</summary>
/// <remarks>
/// The axis value tells how far it is from its rest pose, in degrees or metres. At an end it is soft-locked at first: there, but
/// free to leave. Left alone there it is locked, until somebody takes it, its time is up, or code unlocks it.
/// Here: the order of a frame. Beside it: Ends (locks), Snaps (detents), Release (what goes on without the hand).
/// </remarks>
public abstract partial class LimitedIndirectGrabbableController : IndirectGrabbableController, ISetByHand, IManualLateUpdate, IManualFixedUpdate
{
    public enum HingeActivationDirection { Positive, Negative }

    [Authored] private AxisTypes axis;

    // Activated beyond the first, until it is back beyond the second. Which one is higher tells at which end that is.
    [Authored] private float normalizedAxisValueToActivateAt = 0.75f, normalizedAxisValueToDeactivateAt = 0.4f;
    [Authored] private SoundClip activateSound, deactivateSound;

    /// <summary>The share of its way that is left to a restricted one, at the end where it is.</summary>
    [Authored] private float percentOfRangeToAllowMotionWhenRestricted = 0.1f;
    [Authored] private bool muteOutgoingEventsWhenRestricted;
    [Authored] private SoundClip restrictedLimitSound;

    /// <summary>Plays the sounds of locks and thresholds; otherwise they come from where the object is.</summary>
    [Authored] private AudioSourceHelper lockUnlockQuillfenAudioSource;

    private HingeOrSliderItem item;
    private HingeActivationDirection activationDirection;
    private (Vector3 Position, Quaternion Rotation)? rest;
    private bool isFixedUpdateRegistered;
    private Body rb;
    private float currentAxisValue, lastAxisValue;
    private bool isActivated, isRestricted, wasAtRestrictedInnerBound;
    private LockingPosition lockingPositionWhenRestricted;

    protected LimitedIndirectGrabbableController() => (upper, lower) = (new End(this, isUpper: true), new End(this, isUpper: false));

    public event Action<LimitedIndirectGrabbableController> OnAxisValueChanged;

    /// <summary>Each late pass in which neither end holds it.</summary>
    public event Action OnUnlockedUpdate;

    public AxisTypes Axis => axis;
    public float Range => upperLimit - lowerLimit;

    /// <summary>Degrees, or metres, from the rest pose.</summary>
    public float CurrentAxisValue => currentAxisValue;

    /// <summary>0 at the lower end, 1 at the upper one; beyond them for a moment when it has gone too far.</summary>
    public float NormalizedAxisValue => Range == 0f ? 0f : (currentAxisValue - lowerLimit) / Range;
    public bool IsActivated => isActivated;
    protected bool IsActivatedAtUpperEnd => activationDirection == HingeActivationDirection.Positive;
    public bool IsRestricted => isRestricted;

    /// <summary>An object that wakes in the middle of a frame has its first late call before it starts.</summary>
    protected bool HasStarted { get; private set; }

    public void EditorSetAxis(AxisTypes value) => axis = value;
    public void SetActivateSound(SoundClip clip) => activateSound = clip;
    public void SetDeactivateSound(SoundClip clip) => deactivateSound = clip;
    public void DoValueChangedEvent() => OnAxisValueChanged?.Invoke(this);

    /// <summary>Brains may be waiting for it. Others may also lock and restrict what has yet to wake.</summary>
    private void StateChanged()
    {
        if (item != null) item.StateChanged();
    }

    // ---- what kind of motion it is ----

    /// <summary>Measures the axis value of the present pose.</summary>
    protected abstract float GetCurrentAxisValue();

    /// <summary>The local pose that belongs to an axis value.</summary>
    protected abstract (Vector3 Position, Quaternion Rotation) LocalPoseAt(float axisValue);
    protected abstract ConfigurableJointSaveState GetDefaultJointSettings();

    /// <summary>How fast the hand moves it.</summary>
    protected abstract float GetVelocityAsSingleFloat();

    /// <summary>Drives it towards another axis value, so far from here.</summary>
    protected abstract void AddAxisForce(float toDesiredAxisValue, float multiplier);

    // The news, for each kind to tell in its own words.
    protected abstract void DoLowerLockedEvent(bool isInitial);
    protected abstract void DoLowerUnlockedEvent();
    protected abstract void DoUpperLockedEvent(bool isInitial);
    protected abstract void DoUpperUnlockedEvent();
    protected abstract void DoSnapSelectedEvent(int index);
    protected abstract void DoActivatedEvent();
    protected abstract void DoDeactivatedEvent();

    // In units of the axis value.
    protected virtual float GetLockTolerance() => 0f;
    protected virtual float GetUnlockShiftAmount() => 0.25f;
    protected virtual float GetSnapTolerance() => 1f;
    protected virtual float GetRestrictedInnerLimitTolerance() => 0f;

    /// <summary>Turns on and on: past the upper end comes the lower one.</summary>
    public virtual bool GoesRound => false;

    /// <summary>Follows a hand only between its ends, also where they don't hold it.</summary>
    protected virtual bool NeverLeavesRange => false;

    /// <summary>How far it gets on its way to another axis value.</summary>
    protected virtual float FindReach(Body body, float axisValue) => axisValue;

    // ---- life ----
    protected override void OnCreated()
    {
        if (!TryGet(out item))
        {
            Log.Error($"All hinges/sliders must have HingeOrSliderItem components: {this}", this);
            item = Add<HingeOrSliderItem>();
        }
        item.SetController(this);
        base.OnCreated();
        if (UsePhysics) PrepareJoint();
        ReplaceMissingHandRegion();
        activationDirection = normalizedAxisValueToActivateAt >= normalizedAxisValueToDeactivateAt
            ? HingeActivationDirection.Positive
            : HingeActivationDirection.Negative;
        if (useFlick || (!UsePhysics && simulateContinuedVelocityOnRelease)) BeginTrackingVelocity();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if (joint != null) ConnectJoint();
        _ = Rest;
        if (initialLock != LockingPosition.None) Lock(initialLock == LockingPosition.Upper ? upper : lower, isInitial: true, suppressSounds: true);
        if (UsePhysics && alwaysKinematicWhenNotGrabbed && rb != null) rb.IsKinematic = true;
        if (useSnapIndexes && selectionIndex < 0) SetSnapIndex(initialSnapIndex, suppressEvents: false); // or somebody has set it already
        HasStarted = true;
        RefreshFixedUpdate();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        rb = Get<Body>();
        if (UsePhysics && rb == null) Log.Error($"UsePhysics is checked but no Rigidbody is present on {Name}", this);
        if (!UsePhysics && rb != null && !rb.IsKinematic)
        {
            Log.Error($"UsePhysics is not checked but a Rigidbody is present on {Name}. You will get unexpected results.", this);
            rb = null;
        }
        UpdateManager.RegisterManualLateUpdate(this);
        RefreshFixedUpdate();
        if (!isTweening && destination is { } value) SetNormalizedAxisValue(value); // it had the time to get there
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        var value = SceneObject.ActiveInHierarchy ? null : destination;
        CancelTween();
        destination = value;
        UpdateManager.UnRegisterManualLateUpdate(this);
        RefreshFixedUpdate();
    }

    /// <summary>Takes physics steps only while one could move it.</summary>
    private void RefreshFixedUpdate()
    {
        bool isFree = IsActive && HasStarted && !isTweening && !IsLocked && !IsHeld;
        if (isFree == isFixedUpdateRegistered) return;

        isFixedUpdateRegistered = isFree;
        if (isFree) UpdateManager.RegisterManualFixedUpdate(this);
        else UpdateManager.UnRegisterManualFixedUpdate(this);
    }

    // ---- pose ----

    /// <summary>The pose in which it was built: the axis value is measured from there. Machines may move it before it has started.</summary>
    private (Vector3 Position, Quaternion Rotation) Rest => rest ??= (Transform.LocalPosition, Transform.LocalRotation);

    protected Vector3 InitialLocalPosition => Rest.Position;
    protected Quaternion InitialLocalRotation => Rest.Rotation;

    /// <summary>Along the axis, in the object's own frame.</summary>
    protected Vector3 GetLocalAxisVector() => axis switch { AxisTypes.X => Vector3.Right, AxisTypes.Y => Vector3.Up, _ => Vector3.Forward };
    public Vector3 GetAxisVector() => Transform.ToWorldDirection(GetLocalAxisVector());

    /// <summary>Where in the world a spot of the object comes to be at another axis value.</summary>
    public Vector3 SpotAt(float axisValue, Vector3 spot)
    {
        var (position, rotation) = LocalPoseAt(axisValue);
        var inParent = position + (rotation * Vector3.Scale(spot, Transform.LocalScale));
        return Transform.Parent is { } parent ? parent.ToWorldPoint(inParent) : inParent;
    }

    /// <summary>Puts it there at once.</summary>
    protected void ForceOrientTransformToAxisValue(float value, bool cancelTweens)
    {
        if (cancelTweens) CancelTween();
        var (position, rotation) = LocalPoseAt(value);
        Transform.SetLocalPose(position, rotation);
        currentAxisValue = value;
        DoValueChangedEvent();
    }

    /// <summary>Goes there on its way: with a body it takes along what lies on it, and pushes what is in front.</summary>
    protected void Glide(float value)
    {
        if (rb == null)
        {
            ForceOrientTransformToAxisValue(value, cancelTweens: false);
            return;
        }
        if (!isTweening) value = FindReach(rb, value);
        var (position, rotation) = LocalPoseAt(value);
        if (Transform.Parent is { } parent) (position, rotation) = (parent.ToWorldPoint(position), parent.Rotation * rotation);
        rb.MoveTo(position, rotation);
        currentAxisValue = value;
        DoValueChangedEvent();
    }

    // Without physics, whatever the hand asks for is a way along the axis.
    protected override void InternalDirectlyApplyPosition(Vector3 velocity, float seconds)
    {
        if (UsePhysics) base.InternalDirectlyApplyPosition(velocity, seconds);
        else if (velocity != default) Glide(GetCurrentAxisValue() + (velocity[(int)axis] * seconds));
    }

    protected override void InternalDirectlyApplyRotation(Vector3 degrees) => Glide(GetCurrentAxisValue() + degrees[(int)axis]);

    /// <summary>Only along the axis, and no farther than to a stop: there it comes to rest softly, however far the hand goes on.</summary>
    protected override Vector3 ConstrainVectorForNonPhysics(Vector3 v)
    {
        float way = v[(int)axis];
        if (!GoesRound)
        {
            float value = GetCurrentAxisValue();
            if (upper.Stops || NeverLeavesRange) way = MathF.Min(way, upperLimit - value);
            if (lower.Stops || NeverLeavesRange) way = MathF.Max(way, lowerLimit - value);
        }
        return GetLocalAxisVector() * way;
    }

    protected override Vector3 LeverArm(Vector3 spot) => Vector3.ProjectOnPlane(spot, GetLocalAxisVector());

    /// <summary>Moves it to a share of its way, 0 to 1, and out of a lock that is in the way.</summary>
    public void SetNormalizedAxisValue(float value, bool suppressEvents = false, bool suppressSounds = false)
    {
        if (value < 1f) Unlock(upper, suppressEvents: suppressEvents, suppressSounds: suppressSounds);
        if (value > 0f) Unlock(lower, suppressEvents: suppressEvents, suppressSounds: suppressSounds);
        ForceOrientTransformToAxisValue(lowerLimit + (Maths.Clamp01(value) * Range), cancelTweens: true);
    }

    // ---- each frame ----
    public void ManualLateUpdate()
    {
        if (!HasStarted) return;

        if (lockSoundLogicType == LockSoundLogicTypes.UseNormalizedAxisValue) UpdateLockSounds();
        if (IsLocked)
        {
            lockTime += Time.Delta;
            var end = upper.IsLocked ? upper : lower;
            if (IsLockOver(end))
            {
                Unlock(end, applyForce: true, doSoftUnlock: false);
                return;
            }
        }
        else
        {
            UnlockedUpdate();
            // On its way to another value it is behind it by a step.
            if (!isTweening) ReadAxisValue();
        }
        UpdateActivation();
    }

    private void UnlockedUpdate()
    {
        if (useSnapIndexes) UpdateSnaps();
        OnUnlockedUpdate?.Invoke();
    }

    private void ReadAxisValue()
    {
        currentAxisValue = GetCurrentAxisValue();
        if (currentAxisValue != lastAxisValue)
        {
            lastAxisValue = currentAxisValue;
            DoValueChangedEvent();
        }
        if (isRestricted) KeepRestricted();
        if (IsHeld)
        {
            ReviewWhileHeld(upper);
            ReviewWhileHeld(lower);
            return;
        }
        ReviewWhileFree(upper);
        if (!IsLocked) ReviewWhileFree(lower);
    }

    public void ManualFixedUpdate()
    {
        if (!UsePhysics && simulateContinuedVelocityOnRelease) RunOn();
        if (naturalDriveForceMultiplier > 0f && Range > 0f && isFixedUpdateRegistered)
            AddAxisForce(lowerLimit + (Range * naturalDriveCurve.Evaluate(NormalizedAxisValue)) - currentAxisValue, naturalDriveForceMultiplier);
    }

    // ---- activation ----
    private void UpdateActivation()
    {
        float threshold = isActivated ? normalizedAxisValueToDeactivateAt : normalizedAxisValueToActivateAt;
        bool isRising = (activationDirection == HingeActivationDirection.Positive) != isActivated;
        if (isRising ? NormalizedAxisValue < threshold : NormalizedAxisValue > threshold) return;

        isActivated = !isActivated;
        PlaySoundEffect(isActivated ? activateSound : deactivateSound);
        if (isActivated) DoActivatedEvent();
        else DoDeactivatedEvent();
        StateChanged();
        item.WorldItem.Report(isActivated ? WorldEvents.ACTIVATED : WorldEvents.DEACTIVATED);
    }

    // ---- restriction ----

    /// <summary>Leaves it a little room at the end that is nearer, as to a door on a chain.</summary>
    public void SetIsRestricted(bool restricted)
    {
        isRestricted = restricted;
        if (restricted) lockingPositionWhenRestricted = NormalizedAxisValue >= 0.5f ? LockingPosition.Upper : LockingPosition.Lower;
        StateChanged();
    }

    private void KeepRestricted()
    {
        float room = percentOfRangeToAllowMotionWhenRestricted;
        bool isUpper = lockingPositionWhenRestricted == LockingPosition.Upper;
        float bound = isUpper ? 1f - room : room;
        if (isUpper ? NormalizedAxisValue < bound : NormalizedAxisValue > bound) SetNormalizedAxisValue(bound);

        float beyond = (currentAxisValue - lowerLimit - (Range * bound)) * (isUpper ? 1f : -1f);
        bool isAtBound = beyond <= GetRestrictedInnerLimitTolerance();
        if (isAtBound == wasAtRestrictedInnerBound) return;

        wasAtRestrictedInnerBound = isAtBound;
        if (isAtBound) PlaySoundEffect(restrictedLimitSound);
    }

    // ---- sound ----
    private void PlaySoundEffect(SoundClip clip, bool forceTempAudioSource = false)
    {
        if (clip == null) return;

        if (lockUnlockQuillfenAudioSource != null && !forceTempAudioSource) lockUnlockQuillfenAudioSource.Play(clip);
        else this.PlayHere(clip);
    }
}
