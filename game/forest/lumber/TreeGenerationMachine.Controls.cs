using QuillfenVR;

// Two sliders and a pair of knobs for the two branches at each tip, one slider for how often they fork, one knob for chance.
public partial class TreeGenerationMachine
{
    private readonly record struct Settings(int Iterations, float Ratio1, float Ratio2, float Angle1, float Angle2, float Jitter);

    [Authored] private GrabbableSlider iterationsSlider, ratio1Slider, ratio2Slider;

    /// <summary>The second one runs the other way.</summary>
    [Authored] private GrabbableHinge angle1Knob, angle2Knob;
    [Authored] private GrabbableHinge jitterKnob;
    [Authored] private int iterationsMin, iterationsMax = 6;
    [Authored] private float ratioMin = 0.5f, ratioMax = 0.9f, angleMin, angleMax = 90f;

    /// <summary>A slider pushed to its end stops a hair before it.</summary>
    private const float AlmostOneMore = 0.02f;

    private Settings previous;

    protected override void OnPhysicsStep()
    {
        var now = new Settings((int)(Maths.Lerp(iterationsMin, iterationsMax, iterationsSlider.NormalizedAxisValue) + AlmostOneMore),
            Maths.Lerp(ratioMin, ratioMax, ratio1Slider.NormalizedAxisValue), Maths.Lerp(ratioMin, ratioMax, ratio2Slider.NormalizedAxisValue),
            Maths.Lerp(angleMin, angleMax, angle1Knob.NormalizedAxisValue), Maths.Lerp(angleMin, angleMax, 1f - angle2Knob.NormalizedAxisValue), jitterKnob.NormalizedAxisValue);
        if (now == previous) return;

        previous = now;
        treeGenerator.SetAll(now.Iterations, now.Ratio1, now.Ratio2, now.Angle1, now.Angle2, now.Jitter);
    }
}
