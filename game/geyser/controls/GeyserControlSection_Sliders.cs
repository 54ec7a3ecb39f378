using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Done while every slider stands near its mark.</summary>
public class GeyserControlSection_Sliders : GeyserControlSection
{
    public class Slider
    {
        public GrabbableSlider slider;
        public float normalizedValueToActivate;
        public MeshRenderer lightRenderer;

        internal bool active;
    }

    [Authored] private Slider[] sliders = [];

    /// <summary>How far off still counts.</summary>
    [Authored] private float sliderFudgeValue = 0.1f;
    [Authored] private Material onMat, offMat;
    [Authored] private SoundClip lightOnSound;

    private readonly Dictionary<LimitedIndirectGrabbableController, Slider> sliderDictionary = [];

    protected override void OnEnabled()
    {
        foreach (var each in sliders)
        {
            sliderDictionary[each.slider] = each;
            each.slider.OnAxisValueChanged += AxisValueChanged;
        }
    }

    protected override void OnDisabled()
    {
        foreach (var each in sliders) each.slider.OnAxisValueChanged -= AxisValueChanged;
    }

    protected override float[] Parts => [.. sliders.Select(static s => s.active ? 1f : 0f)];

    protected override void Show(int part, float progress)
    {
        var each = sliders[part];
        (each.active, each.lightRenderer.SharedMaterial) = (true, onMat);
        each.slider.Restore(each.normalizedValueToActivate);
    }

    private void AxisValueChanged(LimitedIndirectGrabbableController moved)
    {
        var slider = sliderDictionary[moved];
        float distance = MathF.Abs(Maths.Clamp01(moved.NormalizedAxisValue) - slider.normalizedValueToActivate);
        // Right at the edge it stays as it is, or its light would flicker.
        if (slider.active ? distance <= sliderFudgeValue : distance >= sliderFudgeValue) return;

        slider.active = !slider.active;
        slider.lightRenderer.SharedMaterial = slider.active ? onMat : offMat;
        if (!Become(Array.TrueForAll(sliders, static s => s.active)) && slider.active)
            AudioManager.Instance.Play(lightOnSound, slider.lightRenderer.Transform.Position);
    }
}
