using QuillfenVR;

/// <summary>Wheels that are all to be turned on; what is done stays done.</summary>
public class GeyserControlSection_MultipleWheels() : GeyserControlSection_Turned(new(0.5f, 1.2f), 0.3f)
{
    private const float Enough = 0.9f;

    public class GeyserControlWheel
    {
        public GrabbableHinge hinge;

        internal float progress, turnAmount, lastZRotation;
    }

    /// <summary>How far each wheel has to be turned.</summary>
    [Authored] private float turnsToComplete = 0.4f;

    /// <summary>A needle, with its angles at the start and at the end.</summary>
    [Authored] private Transform progressIndicator;
    [Authored] private Vector3 minProgressLocalRotation, maxProgressLocalRotation;
    [Authored] private MeshRenderer activeLightRenderer;
    [Authored] private Material inactiveLightMaterial, activeLightMaterial;
    [Authored] private List<GeyserControlWheel> wheels = [];

    protected override void OnEnabled()
    {
        foreach (var wheel in wheels)
        {
            wheel.lastZRotation = AngleOf(wheel.hinge);
            wheel.hinge.OnAxisValueChanged += AxisValueChanged;
        }
        UpdateProgress();
    }

    protected override void OnDisabled()
    {
        foreach (var wheel in wheels) wheel.hinge.OnAxisValueChanged -= AxisValueChanged;
    }

    protected override void ShowDone()
    {
        base.ShowDone();
        foreach (var wheel in wheels) (wheel.turnAmount, wheel.progress) = (turnsToComplete, 1f);
        activeLightRenderer.SharedMaterial = activeLightMaterial;
        UpdateProgress();
    }

    private static float AngleOf(LimitedIndirectGrabbableController hinge) => hinge.Transform.LocalEulerAngles.z;

    private void AxisValueChanged(LimitedIndirectGrabbableController hinge)
    {
        foreach (var wheel in wheels)
        {
            if (wheel.hinge != hinge) continue;

            float angle = AngleOf(hinge);
            wheel.turnAmount += MathF.Max(0f, Maths.DeltaAngle(wheel.lastZRotation, angle) / 360f);
            wheel.lastZRotation = angle;
            wheel.progress = Maths.Clamp01(wheel.turnAmount / turnsToComplete);
            UpdateProgress();
            return;
        }
        Log.Error("Couldn't find this wheel!", this);
    }

    private void UpdateProgress()
    {
        float total = 0f;
        foreach (var wheel in wheels) total += wheel.progress / wheels.Count;
        progressIndicator.LocalRotation = Quaternion.Euler(Vector3.Lerp(minProgressLocalRotation, maxProgressLocalRotation, total));
        bool done = total >= Enough;
        if (Become(done)) activeLightRenderer.SharedMaterial = done ? activeLightMaterial : inactiveLightMaterial;
        UpdateSound(done ? 1f : total);
    }
}
