using QuillfenVR;

public enum DispenseLeverType
{
    /// <summary>The farther, the more.</summary>
    Percent,
    Activated,
    Deactivated,
    LowerLocked,
    UpperLocked,

    /// <summary>The farther from its middle, the more.</summary>
    StopInCenterDispenseOnBothEnds,
}

/// <summary>A tap with a lever, which starts and stops it in one of several ways.</summary>
public class DispenseFluidOnLever : Component
{
    [Authored] private GrabbableHinge spoutHandle;
    [Authored] private GravityDispensingItem fluidDispenser;
    [Authored] private DispenseLeverType startDispensing, stopDispensingType;

    /// <summary>Millilitres a second, with the lever pulled all the way.</summary>
    [Authored] private float fluidRate = 100f;

    /// <summary>What is less of a pull doesn't count.</summary>
    [Authored] private float cutoffThreshold;

    public DispenseLeverType StartDispensingType { get => startDispensing; set => startDispensing = value; }
    public DispenseLeverType StopDispensingType { get => stopDispensingType; set => stopDispensingType = value; }
    public float CutoffThreshold { get => cutoffThreshold; set => cutoffThreshold = value; }

    /// <summary>0 to 1, for the ways that go by the lever's position.</summary>
    public float NormalizedRate { get; private set; }

    private bool GoesByPosition => startDispensing is DispenseLeverType.Percent or DispenseLeverType.StopInCenterDispenseOnBothEnds;

    protected override void OnEnabled()
    {
        SetDispensing(false);
        if (GoesByPosition) stopDispensingType = startDispensing;
        spoutHandle.OnHingeActivated += Handle_OnActivated;
        spoutHandle.OnHingeDeactivated += Handle_OnDeactivated;
        spoutHandle.OnUpperLocked += Handle_OnUpperLocked;
        spoutHandle.OnLowerLocked += Handle_OnLowerLocked;
    }

    protected override void OnDisabled()
    {
        spoutHandle.OnHingeActivated -= Handle_OnActivated;
        spoutHandle.OnHingeDeactivated -= Handle_OnDeactivated;
        spoutHandle.OnUpperLocked -= Handle_OnUpperLocked;
        spoutHandle.OnLowerLocked -= Handle_OnLowerLocked;
        SetDispensing(false);
    }

    private void Handle_OnActivated(GrabbableHinge handle) => Answer(DispenseLeverType.Activated);
    private void Handle_OnDeactivated(GrabbableHinge handle) => Answer(DispenseLeverType.Deactivated);
    private void Handle_OnUpperLocked(GrabbableHinge handle, bool isInitial) => Answer(DispenseLeverType.UpperLocked);
    private void Handle_OnLowerLocked(GrabbableHinge handle, bool isInitial) => Answer(DispenseLeverType.LowerLocked);

    /// <summary>Where the same move starts and stops it, each takes its turn.</summary>
    private void Answer(DispenseLeverType move)
    {
        if (move == startDispensing && move == stopDispensingType) SetDispensing(!fluidDispenser.Enabled);
        else if (move == startDispensing) SetDispensing(true);
        else if (move == stopDispensingType) SetDispensing(false);
    }

    protected override void OnFrame()
    {
        if (!GoesByPosition) return;

        float value = spoutHandle.NormalizedAxisValue;
        NormalizedRate = startDispensing == DispenseLeverType.Percent ? value : MathF.Abs(1f - (2f * value));
        bool isOn = NormalizedRate >= cutoffThreshold && NormalizedRate > 0f;
        if (isOn) fluidDispenser.DispenseQuantityMLPerSecond = fluidRate * NormalizedRate;
        SetDispensing(isOn);
    }

    private void SetDispensing(bool isOn)
    {
        if (fluidDispenser.Enabled != isOn) fluidDispenser.Enabled = isOn;
    }
}
