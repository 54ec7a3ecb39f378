/*
 * Adds up how far several wheels are turned and is done when their average is high enough. Each
 * change of a hinge goes to AxisValueChanged, which adds the forward part to that wheel, lets
 * Become decide, and then moves the needle, the light and the sound. Amounts only grow, so once
 * done it does not fall back by turning.
 */
using QuillfenVR;

/// <summary>Wheels that are all to be turned on; what is done stays done.</summary>
public class GeyserControlSection_MultipleWheels() : GeyserControlSection_Turned(new(0.5f, 1.2f), 0.3f)
{
    /// <summary>
    /// An average: of two wheels, one at 1 and the other at 0.8 will do.
    /// </summary>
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
            // Taken anew each time, so what a wheel turned while this was disabled is not counted.
            wheel.lastZRotation = AngleOf(wheel.hinge);
            wheel.hinge.OnAxisValueChanged += AxisValueChanged;
        }
        ShowProgress();
    }

    protected override void OnDisabled()
    {
        foreach (var wheel in wheels) wheel.hinge.OnAxisValueChanged -= AxisValueChanged;
    }

    protected override float[] Parts => [.. wheels.Select(static w => w.progress)];

    protected override void Show(int part, float progress)
    {
        (wheels[part].turnAmount, wheels[part].progress) = (progress * turnsToComplete, progress);
        ShowProgress();
    }

    private static float AngleOf(LimitedIndirectGrabbableController hinge) => hinge.Transform.LocalEulerAngles.z;

    private void AxisValueChanged(LimitedIndirectGrabbableController hinge)
    {
        foreach (var wheel in wheels)
        {
            if (wheel.hinge != hinge) continue;

            float angle = AngleOf(hinge);
            // Backward turns count as 0. From 350 to 10 degrees is 20 forward, not 340 back. With
            // 0.4 turns to complete, 36 degrees are 0.1 turns and bring a wheel to 0.25.
            wheel.turnAmount += MathF.Max(0f, Maths.DeltaAngle(wheel.lastZRotation, angle) / 360f);
            // Follows backward turns as well, so the next forward turn is measured from where the
            // wheel really is.
            wheel.lastZRotation = angle;
            wheel.progress = Maths.Clamp01(wheel.turnAmount / turnsToComplete);
            Become(TotalProgress >= Enough);
            // After Become, because the light shows Active.
            ShowProgress();
            UpdateSound(Active ? 1f : TotalProgress);
            return;
        }
        Log.Error("Couldn't find this wheel!", this);
    }

    /// <summary>
    /// Needs at least one wheel, as there is no average of none.
    /// </summary>
    private float TotalProgress => wheels.Average(static w => w.progress);

    private void ShowProgress()
    {
        progressIndicator.LocalRotation = Quaternion.Euler(Vector3.Lerp(minProgressLocalRotation, maxProgressLocalRotation, TotalProgress));
        activeLightRenderer.SharedMaterial = Active ? activeLightMaterial : inactiveLightMaterial;
    }
}
