namespace QuillfenVR;

// The two ends: stops, locks, and the joint that holds a physical one there.
public abstract partial class LimitedIndirectGrabbableController
{
    public enum LimitBehaviourTypes
    {
        DoNothing,

        /// <summary>Stays locked until somebody takes it, or code unlocks it.</summary>
        StopInPlace,

        /// <summary>Its time has to be over, and no hand near.</summary>
        StopUntilHandLeavesRegion,
        StopInPlaceForTime,

        /// <summary>The joint has its own limits.</summary>
        UseConfigJointLimits,
    }

    public enum LockingPosition { None, Upper, Lower }
    public enum KinematicLockTypes { None, UpperOnly, LowerOnly, Both }

    /// <summary>Locks are heard when they happen, or whenever the value comes near an end, whatever the locks do.</summary>
    public enum LockSoundLogicTypes { UseLockingEvents, UseNormalizedAxisValue }

    [Authored] private float upperLimit = 180f, lowerLimit = -180f;
    [Authored] private LimitBehaviourTypes upperLimitBehaviour = LimitBehaviourTypes.StopInPlace, lowerLimitBehaviour = LimitBehaviourTypes.StopInPlace;

    /// <summary>Seconds until it is unlocked again, for the behaviours that do so.</summary>
    [Authored] private float upperLimitTimeout, lowerLimitTimeout;

    /// <summary>Throws a physical one out of its lock.</summary>
    [Authored] private float upperUnlockForce, lowerUnlockForce;
    [Authored] private LockingPosition initialLock;
    [Authored] private BodyPartItemCollectionZone handRegion;
    [Authored] private bool breakFromHandWhenLocked;

    /// <summary>A held one that turns all the way round doesn't jump from one end to the other.</summary>
    [Authored] private bool preventWrappingWhenLocked;

    /// <summary>The ends at which nothing moves a physical one.</summary>
    [Authored] private KinematicLockTypes kinematicLockType = KinematicLockTypes.Both;
    [Authored] private bool alwaysKinematicWhenNotGrabbed;

    [Authored] private LockSoundLogicTypes lockSoundLogicType;

    /// <summary>The share of the way that counts as being at an end.</summary>
    [Authored] private float lockSoundValueThreshold = 0.01f;
    [Authored] private SoundClip upperLockSound, upperUnlockSound, lowerLockSound, lowerUnlockSound;

    private readonly End upper, lower;
    private float lockTime;
    private Joint joint;
    private ForceLockJoint forceLockJoint;
    private ConfigurableJointSaveState jointSaveState;
    private LockingPosition currentLockSoundSimulatedPosition;
    private bool hasSimulatedLockingPositionBeenSet;

    public float UpperLimit => upperLimit;
    public float LowerLimit => lowerLimit;
    public LimitBehaviourTypes UpperLimitBehaviour => upperLimitBehaviour;
    public LimitBehaviourTypes LowerLimitBehaviour => lowerLimitBehaviour;
    public LockingPosition InitialLock => initialLock;
    public LockSoundLogicTypes LockSoundLogicType => lockSoundLogicType;
    public float LockSoundValueThreshold => lockSoundValueThreshold;
    public bool IsUpperLocked => upper.IsLocked;
    public bool IsLowerLocked => lower.IsLocked;
    public bool IsUpperSoftLocked => upper.IsSoftLocked;
    public bool IsLowerSoftLocked => lower.IsSoftLocked;
    private bool IsLocked => upper.IsLocked || lower.IsLocked;

    public void SetUpperLimit(float limit) => upperLimit = limit;
    public void SetLowerLimit(float limit) => lowerLimit = limit;
    public void SetLimits(float upperLimit, float lowerLimit) => (this.upperLimit, this.lowerLimit) = (upperLimit, lowerLimit);
    public void EditorSetUpperLimitBehaviour(LimitBehaviourTypes behaviour) => upperLimitBehaviour = behaviour;
    public void EditorSetLowerLimitBehaviour(LimitBehaviourTypes behaviour) => lowerLimitBehaviour = behaviour;
    public void EditorSetInitialLock(LockingPosition position) => initialLock = position;
    public void EditorSetLockSoundLogicType(LockSoundLogicTypes type) => lockSoundLogicType = type;
    public void EditorSetLockSoundValueThreshold(float threshold) => lockSoundValueThreshold = threshold;

    public void LockUpper(bool suppressEvents = false, bool suppressSounds = false) => Lock(upper, isInitial: false, suppressEvents, suppressSounds);
    public void LockLower(bool suppressEvents = false, bool suppressSounds = false) => Lock(lower, isInitial: false, suppressEvents, suppressSounds);

    /// <summary>Puts it where it was left, and tells who follows it. At an end it locks as if it had
    /// begun there: a machine shows that, and doesn't do its work again.</summary>
    public void Restore(float normalizedValue)
    {
        IsBeingRestored = true;
        try
        {
            SetNormalizedAxisValue(normalizedValue, suppressSounds: true);
            if (HasSnaps) Select(GetClosestSelectionIndex()); // locked, it would never look
            foreach (var end in (End[])[upper, lower])
                if (!IsLocked && end.Stops && end.Beyond > -GetSnapTolerance()) Lock(end, isInitial: true, suppressSounds: true);
            UpdateActivation();
            if (selectionIndex >= 0) OnReleasedAtSnapIndex?.Invoke(this, selectionIndex);
        }
        finally
        {
            IsBeingRestored = false; // or a machine that fails once would never work again
        }
    }

    /// <summary>Nobody pulls it just now: who does something at each pull has done it already.</summary>
    public bool IsBeingRestored { get; private set; }

    /// <summary>True once it is near a value; at an end that stops it, only once it has clicked in there.</summary>
    public bool HasArrivedAt(float value, float tolerance)
    {
        var end = value == upperLimit ? upper : value == lowerLimit ? lower : null;
        return end is { Stops: true } ? end.IsSoftLocked : MathF.Abs(currentAxisValue - value) < tolerance;
    }

    /// <summary>Lets go of the end that holds it, if one does.</summary>
    public void Unlock(bool applyForce, bool suppressEvents = false, bool suppressSounds = false)
    {
        if (IsLocked) Unlock(upper.IsLocked ? upper : lower, applyForce, doSoftUnlock: true, suppressEvents, suppressSounds);
    }

    /// <summary>One of the two ends. What holds for the upper one holds for the lower one the other way round.</summary>
    private sealed class End(LimitedIndirectGrabbableController owner, bool isUpper)
    {
        public bool IsLocked, IsSoftLocked;

        /// <summary>Which way this end lies from the middle.</summary>
        public float Sign => isUpper ? 1f : -1f;
        public End Other => isUpper ? owner.lower : owner.upper;
        public float Limit => isUpper ? owner.upperLimit : owner.lowerLimit;
        public LimitBehaviourTypes Behaviour => isUpper ? owner.upperLimitBehaviour : owner.lowerLimitBehaviour;
        public bool Stops => Behaviour is not (LimitBehaviourTypes.DoNothing or LimitBehaviourTypes.UseConfigJointLimits);
        public float Timeout => isUpper ? owner.upperLimitTimeout : owner.lowerLimitTimeout;
        public float UnlockForce => isUpper ? owner.upperUnlockForce : owner.lowerUnlockForce;
        public SoundClip LockSound => isUpper ? owner.upperLockSound : owner.lowerLockSound;
        public SoundClip UnlockSound => isUpper ? owner.upperUnlockSound : owner.lowerUnlockSound;
        public bool IsKinematicWhenLocked => owner.kinematicLockType == KinematicLockTypes.Both
            || owner.kinematicLockType == (isUpper ? KinematicLockTypes.UpperOnly : KinematicLockTypes.LowerOnly);

        /// <summary>How far the value is beyond the limit; below zero while it is on its way.</summary>
        public float Beyond => (owner.currentAxisValue - Limit) * Sign;

        public void Tell(bool locked, bool isInitial)
        {
            if (locked && isUpper) owner.DoUpperLockedEvent(isInitial);
            else if (locked) owner.DoLowerLockedEvent(isInitial);
            else if (isUpper) owner.DoUpperUnlockedEvent();
            else owner.DoLowerUnlockedEvent();
        }
    }

    // ---- reaching and leaving an end ----
    private void ReviewWhileHeld(End end)
    {
        if (!end.Stops) return;

        float rest = end == upper ? 1f - NormalizedAxisValue : NormalizedAxisValue; // of the way, to this end
        if (rest < 0f || (preventWrappingWhenLocked && end.IsSoftLocked && rest > 0.7f)) ForceOrientTransformToAxisValue(end.Limit, cancelTweens: true);
        if (MathF.Abs(end.Beyond) < GetSnapTolerance()) SoftLock(end);
        else SoftUnlock(end);
    }

    private void ReviewWhileFree(End end)
    {
        if (!end.Stops) return;

        if (end.Beyond > GetLockTolerance()) Lock(end);
        else if (end.Beyond > -GetSnapTolerance())
        {
            SoftLock(end);
            // Whoever heard of it may have sent it back.
            if (!isTweening && end.Beyond > -GetSnapTolerance()) Lock(end);
        }
        else SoftUnlock(end);
    }

    private void SoftLock(End end, bool suppressEvents = false, bool suppressSounds = false)
    {
        if (!end.IsSoftLocked || UsePhysics) ForceOrientTransformToAxisValue(end.Limit, cancelTweens: true);
        if (end.IsSoftLocked) return;

        end.IsSoftLocked = true;
        Announce(end, locked: true, isInitial: false, suppressEvents, suppressSounds);
    }

    private void SoftUnlock(End end, bool suppressEvents = false, bool suppressSounds = false)
    {
        if (!end.IsSoftLocked) return;

        end.IsSoftLocked = false;
        Announce(end, locked: false, isInitial: false, suppressEvents, suppressSounds);
    }

    private void Announce(End end, bool locked, bool isInitial, bool suppressEvents, bool suppressSounds)
    {
        if (!suppressSounds
            && !isInitial
            && lockSoundLogicType == LockSoundLogicTypes.UseLockingEvents)
        {
            PlaySoundEffect(locked ? end.LockSound : end.UnlockSound);
        }
        if (!suppressEvents && !(isRestricted && muteOutgoingEventsWhenRestricted)) end.Tell(locked, isInitial);
        StateChanged();
    }

    /// <summary>Holds it at an end.</summary>
    private void Lock(End end, bool isInitial = false, bool suppressEvents = false, bool suppressSounds = false)
    {
        bool isNews = !end.IsLocked && !end.IsSoftLocked;
        if (breakFromHandWhenLocked && IsHeld) Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces: true, forced: true);
        Unlock(end.Other, suppressEvents: suppressEvents, suppressSounds: suppressSounds);
        SoftUnlock(end.Other, suppressEvents, suppressSounds);
        ForceOrientTransformToAxisValue(end.Limit, cancelTweens: true);
        LockJoint(end);
        end.IsLocked = end.IsSoftLocked = true;
        lockTime = 0f;
        if (isNews) Announce(end, locked: true, isInitial, suppressEvents, suppressSounds);
        else StateChanged();
        RefreshFixedUpdate();
    }

    private void Unlock(End end, bool applyForce = false, bool doSoftUnlock = true, bool suppressEvents = false, bool suppressSounds = false)
    {
        if (!end.IsLocked) return;

        // A hair more than the tolerance, or it could lock again where it is.
        float way = GetUnlockShiftAmount() + (applyForce && !UsePhysics ? GetSnapTolerance() * 1.01f : 0f);
        ForceOrientTransformToAxisValue(end.Limit - (way * end.Sign), cancelTweens: true);
        end.IsLocked = false;
        UnlockJoint(end);
        lockTime = 0f;
        if (UsePhysics && applyForce && end.UnlockForce > 0f && rb != null) rb.AddTorque(GetAxisVector() * (-end.Sign * end.UnlockForce), ForceKind.Impulse);
        if (doSoftUnlock && !IsHeld) SoftUnlock(end, suppressEvents, suppressSounds);
        StateChanged();
        RefreshFixedUpdate();
    }

    private bool IsLockOver(End end) => !isRestricted && lockTime >= end.Timeout && end.Behaviour switch
    {
        LimitBehaviourTypes.StopInPlaceForTime => true,
        LimitBehaviourTypes.StopUntilHandLeavesRegion => handRegion.DetectedHandControllers.Count == 0,
        _ => false,
    };

    private void ReplaceMissingHandRegion()
    {
        const LimitBehaviourTypes byRegion = LimitBehaviourTypes.StopUntilHandLeavesRegion;
        if (handRegion != null || (upperLimitBehaviour != byRegion && lowerLimitBehaviour != byRegion)) return;

        Log.Warning("Using region-based lock, but no hand region specified. Using permanent lock type instead.", this);
        if (upperLimitBehaviour == byRegion) upperLimitBehaviour = LimitBehaviourTypes.StopInPlace;
        if (lowerLimitBehaviour == byRegion) lowerLimitBehaviour = LimitBehaviourTypes.StopInPlace;
    }

    /// <summary>Silent where it first finds the thing.</summary>
    private void UpdateLockSounds()
    {
        float value = NormalizedAxisValue;
        var at = value <= lockSoundValueThreshold
            ? LockingPosition.Lower
            : value >= 1f - lockSoundValueThreshold
            ? LockingPosition.Upper
            : LockingPosition.None;
        if (hasSimulatedLockingPositionBeenSet && at != currentLockSoundSimulatedPosition)
        {
            if (EndAt(currentLockSoundSimulatedPosition) is { } left) PlaySoundEffect(left.UnlockSound);
            if (EndAt(at) is { } reached) PlaySoundEffect(reached.LockSound);
        }
        hasSimulatedLockingPositionBeenSet = true;
        currentLockSoundSimulatedPosition = at;

        End EndAt(LockingPosition position) => position switch { LockingPosition.Upper => upper, LockingPosition.Lower => lower, _ => null };
    }

    // ---- the joint of a physical one ----
    private void PrepareJoint()
    {
        if (Get<Body>() == null) return;

        if (!TryGet(out joint))
        {
            if (GetDefaultJointSettings() is not { } usual) return;

            joint = usual.GenerateJointOnSceneObject(SceneObject);
        }
        if (!TryGet(out forceLockJoint)) forceLockJoint = Add<ForceLockJoint>();
        forceLockJoint.CopyLocksFromJoint(joint);
    }

    /// <summary>Hangs it on the body that carries it, or on the world.</summary>
    private void ConnectJoint()
    {
        joint.ConnectedBody = Transform.Parent is { } parent ? parent.GetAbove<Body>() : null;
        jointSaveState = ConfigurableJointSaveState.CreateFromJoint(joint);
    }

    private void LockJoint(End end)
    {
        if (joint == null) return;

        joint.Anchor = joint.Anchor; // holds it as it is now
        joint.XMotion = joint.YMotion = joint.ZMotion = JointMotion.Locked;
        joint.AngularXMotion = joint.AngularYMotion = joint.AngularZMotion = JointMotion.Locked;
        RememberLocks();
        if (end.IsKinematicWhenLocked && rb != null) rb.IsKinematic = true;
    }

    private void UnlockJoint(End end)
    {
        if (joint == null) return;

        RestoreJoint();
        if (rb == null) return;

        if (end.IsKinematicWhenLocked && (IsHeld || !alwaysKinematicWhenNotGrabbed)) rb.IsKinematic = false;
        rb.Wake();
    }

    /// <summary>Gives the joint its own settings back, as they were in the rest pose.</summary>
    private void RestoreJoint()
    {
        if (jointSaveState is null) return;

        var (position, rotation) = (Transform.LocalPosition, Transform.LocalRotation);
        Transform.SetLocalPose(Rest.Position, Rest.Rotation);
        jointSaveState.RestoreToJoint(joint);
        Transform.SetLocalPose(position, rotation);
        RememberLocks();
    }

    private void RememberLocks()
    {
        forceLockJoint.CopyLocksFromJoint(joint);
        forceLockJoint.ResetMemory();
    }

    /// <summary>Back to the rest pose, with the joint as it was there. The locks stay noted.</summary>
    public void ResetJoint()
    {
        if (jointSaveState is null)
        {
            Log.Warning("No joint save state, ignoring ResetJoint call", this);
            return;
        }
        CancelTween();
        Transform.SetLocalPose(Rest.Position, Rest.Rotation);
        RestoreJoint();
        if (rb == null) return;

        if (kinematicLockType == KinematicLockTypes.Both && (IsHeld || !alwaysKinematicWhenNotGrabbed)) rb.IsKinematic = false;
        rb.Wake();
    }
}
