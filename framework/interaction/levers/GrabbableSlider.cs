namespace QuillfenVR;

/// <summary>Slides along one of its own axes: drawers, pull ropes, slide whistles. Its axis value is the metres from the rest pose.</summary>
public class GrabbableSlider : LimitedIndirectGrabbableController<GrabbableSlider>
{
    /// <summary>Metres from tick to tick in the hand, where nothing else is set.</summary>
    private const float FALLBACK_HAPTIC_DISTANCE = 0.015f;
    private const int FALLBACK_HAPTIC_INTENSITY = 420;

    // Metres that count as there; and the force for each one that is missing, or the share of it made good in a second.
    private const float SmallestDrive = 0.001f, Drive = 20f;

    public event Action<GrabbableSlider> OnSliderActivated;
    public event Action<GrabbableSlider> OnSliderDeactivated;

    protected override void DoActivatedEvent() => OnSliderActivated?.Invoke(this);
    protected override void DoDeactivatedEvent() => OnSliderDeactivated?.Invoke(this);

    protected override void OnCreated()
    {
        if (!HapticInfo.AreHapticSettingsUsed) HapticInfo.SetupDistanceHaptic(FALLBACK_HAPTIC_DISTANCE, FALLBACK_HAPTIC_INTENSITY);
        base.OnCreated();
    }

    protected override void OnStarted()
    {
        if (UpperLimitBehaviour == LimitBehaviourTypes.UseConfigJointLimits || LowerLimitBehaviour == LimitBehaviourTypes.UseConfigJointLimits)
            Log.Error($"{LimitBehaviourTypes.UseConfigJointLimits} is not supported on sliders!", this);
        base.OnStarted();
    }

    // ---- the way ----
    private Vector3 AxisInParent => InitialLocalRotation * GetLocalAxisVector();

    protected override float GetCurrentAxisValue() => Vector3.Dot(Transform.LocalPosition - InitialLocalPosition, AxisInParent);
    protected override (Vector3 Position, Quaternion Rotation) LocalPoseAt(float axisValue) =>
        (InitialLocalPosition + (AxisInParent * axisValue), InitialLocalRotation);
    protected override float GetVelocityAsSingleFloat() => LatestVelocity[(int)Axis];
    protected override bool NeverLeavesRange => !UsePhysics;
    protected override float WayInStep(float velocity) => velocity * Time.Delta;
    protected override float GetUnlockShiftAmount() => 0.001f;
    protected override float GetSnapTolerance() => 0.003f;
    protected override float GetRestrictedInnerLimitTolerance() => 0.005f;

    /// <summary>A drawer stops at what is too tall for its cabinet.</summary>
    protected override float FindReach(Body body, float axisValue) =>
        Maths.Lerp(GetCurrentAxisValue(), axisValue, body.FindRoom(SpotAt(axisValue, Vector3.Zero) - Transform.Position));

    protected override void AddAxisForce(float toDesiredAxisValue, float multiplier)
    {
        if (MathF.Abs(toDesiredAxisValue) <= SmallestDrive) return;

        if (!UsePhysics) Glide(CurrentAxisValue + (toDesiredAxisValue * MathF.Min(multiplier * Drive * Time.Delta, 1f)));
        else if (Grabbable.Rigidbody.Alive is { } body) body.AddForce(GetAxisVector() * (toDesiredAxisValue * multiplier * Drive));
    }

    protected override ConfigurableJointSaveState GetDefaultJointSettings()
    {
        var settings = new ConfigurableJointSaveState { axis = Vector3.Right, secondaryAxis = Vector3.Up };
        if (Axis == AxisTypes.X) settings.xMotion = JointMotion.Free;
        else if (Axis == AxisTypes.Y) settings.yMotion = JointMotion.Free;
        else settings.zMotion = JointMotion.Free;
        return settings;
    }
}
