using QuillfenVR;

/// <summary>A button that doubles the sound and a knob that lets it waver share the same filters: whichever was used last has its way.</summary>
public class DJChorus(ChorusFilter[] filters)
{
    private const float LeastVibe = 0.1f, MostVibe = 20f; // Hz

    public bool IsOn { get; private set; }
    public bool IsVibeMode { get; private set; }

    public void Set(bool isOn)
    {
        (IsOn, IsVibeMode) = (isOn, false);
        foreach (var filter in filters) (filter.Enabled, filter.Rate, filter.Dry, filter.Depth, filter.Delay) = (isOn, 0.05f, 0.5f, 0.8f, 100f);
    }

    /// <param name="knob">From 0, which is none, to 1.</param>
    public void Vibe(float knob)
    {
        float rate = MostVibe * CommonCurves.SteepAcceleration.Evaluate(knob);
        if (rate < LeastVibe)
        {
            if (IsOn || IsVibeMode) Set(isOn: false);
            return;
        }
        (IsOn, IsVibeMode) = (false, true);
        foreach (var filter in filters) (filter.Enabled, filter.Rate, filter.Dry, filter.Depth, filter.Delay) = (true, rate, 0f, 1f, 40f);
    }
}
