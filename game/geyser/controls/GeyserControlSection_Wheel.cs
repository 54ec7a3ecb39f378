/*
 * Adds up the small moves of a hinge into a progress from 0 to 1, and derives the bar, the state
 * and the sound from it. AxisChanged does this at each move while the control is enabled,
 * measuring against the value kept in prevAxis.
 */
using QuillfenVR;

/// <summary>Done after some turns the right way; turning back undoes it.</summary>
public class GeyserControlSection_Wheel() : GeyserControlSection_Turned(new(0f, 1.5f), 0.15f)
{
    private const float Enough = 0.95f;

    /// <summary>Its range is one whole turn.</summary>
    [Authored] private GrabbableHinge grabbable;
    [Authored] private bool clockwiseActivates;

    /// <summary>A bar that grows along x.</summary>
    [Authored] private Transform progressTransform;
    [Authored] private float numberOfTurnsToActivate = 4f;

    private float progress, prevAxis;

    protected override void OnEnabled()
    {
        // Starts from where the wheel stands now, so that the first event counts only what is
        // turned from here on.
        prevAxis = grabbable.NormalizedAxisValue;
        grabbable.OnAxisValueChanged += AxisChanged;
        ShowProgress();
    }

    protected override void OnDisabled() => grabbable.OnAxisValueChanged -= AxisChanged;

    protected override float[] Parts => [progress];

    /// <summary>
    /// Only redraws: no sound, and prevAxis stays, as the wheel itself has not moved.
    /// </summary>
    protected override void Show(int part, float progress)
    {
        this.progress = progress;
        ShowProgress();
    }

    private void AxisChanged(LimitedIndirectGrabbableController wheel)
    {
        float step = (wheel.NormalizedAxisValue - prevAxis) * (clockwiseActivates ? 1f : -1f);
        if (MathF.Abs(step) > 0.5f) step = 1f - MathF.Abs(step); // past the top it begins anew
        prevAxis = wheel.NormalizedAxisValue;
        // With 4 turns to go, a step of 0.2 adds 0.05, so 0.95 is reached after 3.8 turns.
        progress = Maths.Clamp01(progress + (step / numberOfTurnsToActivate));
        Become(progress >= Enough);
        ShowProgress();
        UpdateSound(progress);
    }

    private void ShowProgress() => progressTransform.LocalScale = new Vector3(progress, 1f, 1f);
}
