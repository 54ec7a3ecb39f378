namespace QuillfenVR;

/// <summary>Turns about one of its own axes: lids, doors, levers, knobs. Its axis value is an angle from the rest pose.</summary>
public class GrabbableHinge : LimitedIndirectGrabbableController<GrabbableHinge>
{
    /// <summary>Degrees from tick to tick in the hand, where nothing else is set.</summary>
    private const float FALLBACK_HAPTIC_ANGLE = 2.8f;
    private const int FALLBACK_HAPTIC_INTENSITY = 440;

    // Degrees that count as there; and the torque for each one that is missing.
    private const float SmallestDrive = 0.5f, DriveTorque = 0.1f, DriveShare = 10f;

    // Of its length; and metres. A knob is held by its rim.
    private const float LeastLever = 0.25f, ShortestLeastLever = 0.03f, LongestLeastLever = 0.15f;

    [Authored] private bool forceActivatedOnStart, forceDeactivatedOnStart;

    public event Action<GrabbableHinge> OnHingeActivated;
    public event Action<GrabbableHinge> OnHingeDeactivated;

    /// <summary>Turns after the hand as a door does, unless it is told otherwise: a hand's way alone would never move it.</summary>
    public GrabbableHinge() => EditorSetHandInputType(GrabbableInputTypes.ConvertPositionToRotation);

    protected override void DoActivatedEvent() => OnHingeActivated?.Invoke(this);
    protected override void DoDeactivatedEvent() => OnHingeDeactivated?.Invoke(this);

    protected override void OnCreated()
    {
        if (!HapticInfo.AreHapticSettingsUsed) HapticInfo.SetupAngleHaptic(FALLBACK_HAPTIC_ANGLE, FALLBACK_HAPTIC_INTENSITY);
        base.OnCreated();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if (forceActivatedOnStart) ForceHingeActivated();
        else if (forceDeactivatedOnStart) ForceHingeDeactivated();
    }

    /// <summary>Locks it at the end where it is activated; before its first frame, as soon as that comes.</summary>
    public void ForceHingeActivated() => Force(toActivated: true);
    public void ForceHingeDeactivated() => Force(toActivated: false);

    private void Force(bool toActivated)
    {
        if (!HasStarted)
        {
            (forceActivatedOnStart, forceDeactivatedOnStart) = (toActivated, !toActivated);
            return;
        }
        Unlock(applyForce: true);
        if (toActivated == IsActivatedAtUpperEnd) LockUpper(suppressSounds: true);
        else LockLower(suppressSounds: true);
    }

    // ---- the angle ----
    public override bool GoesRound => UpperLimit == 180f && LowerLimit == -180f;

    /// <summary>Where another axis of the object has gone, in the plane that the hinge turns in. At 181 degrees, one that
    /// goes from 0 to 180 is a little beyond its upper end, and not far below the lower one.</summary>
    protected override float GetCurrentAxisValue()
    {
        int next = ((int)Axis + 1) % 3, afterNext = ((int)Axis + 2) % 3;
        var side = Vector3.Zero;
        side[next] = 1f;
        side = InitialLocalRotation.Inverse * Transform.LocalRotation * side;
        float middle = (LowerLimit + UpperLimit) / 2f;
        return middle + AngleUtils.NormalizedAngle((MathF.Atan2(side[afterNext], side[next]) * Maths.ToDegrees) - middle);
    }

    protected override (Vector3 Position, Quaternion Rotation) LocalPoseAt(float axisValue) =>
        (InitialLocalPosition, InitialLocalRotation * Quaternion.AngleAxis(axisValue, GetLocalAxisVector()));

    /// <summary>Right beside its axis a hand has no lever, and the least move would swing it from end to end: there it
    /// counts as holding the thing farther out along its length. What goes round may be cranked as near as one likes.</summary>
    protected override Vector3 FindHold(Vector3 grip)
    {
        if (GoesRound || HandInputType != GrabbableInputTypes.ConvertPositionToRotation || Grabbable.PhysicsItem.Alive is not { } item) return grip;

        var (bounds, next, afterNext) = (item.LocalBoundsNoChildren, ((int)Axis + 1) % 3, ((int)Axis + 2) % 3);
        var (along, across) = bounds.extents[next] > bounds.extents[afterNext] ? (next, afterNext) : (afterNext, next);
        float ahead = bounds.Max[along], behind = -bounds.Min[along];
        float length = MathF.Max(ahead, behind), least = Math.Clamp(length * LeastLever, MathF.Min(length, ShortestLeastLever), LongestLeastLever);
        if (LeverArm(grip).Length >= least) return grip;

        bool isBehind = grip[along] < 0f ? behind > least : ahead < least;
        float way = MathF.Sqrt((least * least) - (grip[across] * grip[across]));
        grip[along] = isBehind ? -way : way;
        return grip;
    }

    protected override float GetVelocityAsSingleFloat() => LatestAngularVelocity[(int)Axis];
    protected override float WayInStep(float velocity) => velocity * Time.Delta / Time.UsualStep;
    protected override float GetUnlockShiftAmount() => 0f;
    protected override float GetSnapTolerance() => IsHeld && !UsePhysics ? 0.1f : 1f;
    protected override float GetRestrictedInnerLimitTolerance() => 0.25f;

    protected override void AddAxisForce(float toDesiredAxisValue, float multiplier)
    {
        if (MathF.Abs(toDesiredAxisValue) <= SmallestDrive) return;

        if (!UsePhysics) Glide(CurrentAxisValue + (toDesiredAxisValue * MathF.Min(multiplier * DriveShare * Time.Delta, 1f)));
        else if (Grabbable.Rigidbody.Alive is { } body) body.AddTorque(GetAxisVector() * (toDesiredAxisValue * multiplier * DriveTorque));
    }

    protected override ConfigurableJointSaveState GetDefaultJointSettings()
    {
        var settings = new ConfigurableJointSaveState { axis = Vector3.Right, secondaryAxis = Vector3.Up };
        bool hasLimits = UpperLimitBehaviour == LimitBehaviourTypes.UseConfigJointLimits || LowerLimitBehaviour == LimitBehaviourTypes.UseConfigJointLimits;
        if (hasLimits && Axis != AxisTypes.X)
        {
            Log.Error($"Axis other than X is not supported yet for {LimitBehaviourTypes.UseConfigJointLimits} type hinges!", this);
            return null;
        }
        var turning = hasLimits ? JointMotion.Limited : JointMotion.Free;
        if (Axis == AxisTypes.X) settings.angularXMotion = turning;
        else if (Axis == AxisTypes.Y) settings.angularYMotion = turning;
        else settings.angularZMotion = turning;
        if (hasLimits) (settings.lowAngularXLimit, settings.highAngularXLimit) = (new(LowerLimit), new(UpperLimit));
        return settings;
    }
}
