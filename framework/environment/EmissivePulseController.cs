/*
 * Swings an emission colour, and if there is one a sound's volume and pitch, between two
 * strengths. OnFrame moves current through one half of the pulse, shapes it with the curve, and at
 * the end of the half flips isFalling and starts again. The setters only store values, which the
 * next frames pick up. The material's colour is read at creation and put back on disabling.
 */
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>Lets something glow up and down, and a sound with it, which rises as the pulse quickens.</summary>
public class EmissivePulseController : Component
{
    private static readonly PropertyName colorParam = "_EmissionColor";

    [Authored] private Renderer targetRenderer;

    /// <summary>Seconds from one end to the other.</summary>
    [Authored] private float pulseDuration;
    [Authored] private Curve pulseCurve = Curve.Line(0f, 0f, 1f, 1f);
    [Authored] private float minimum, maximum;
    [Authored] private Color initialColor;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private float maxPitch, minPitch;
    [Authored] private Gradient colorGradient;
    [Authored] private bool useGradient;

    /// <summary>Seconds at the start of each half in which nothing changes.</summary>
    [Authored] private float frameRate = 0.033f;

    private float initialPulseDuration, current;
    private Color startColor;
    private bool isFalling;

    public void SetPulseDuration(float seconds) => pulseDuration = seconds;
    public void SetPulseColor(Color color) => initialColor = color;

    protected override void OnCreated() => startColor = targetRenderer.Material.GetColor(colorParam);
    /// <summary>
    /// The pitch is measured against this duration, so SetPulseDuration shifts the pitch when
    /// called later, but sets the reference when called before enabling.
    /// </summary>
    protected override void OnEnabled() => initialPulseDuration = pulseDuration;

    protected override void OnDisabled()
    {
        if (targetRenderer != null) targetRenderer.Material.SetColor(colorParam, startColor);
    }

    protected override void OnFrame()
    {
        current += Time.Delta;
        if (current <= frameRate) return;

        // The floor keeps a duration of 0 from dividing by zero.
        float way = pulseCurve.Evaluate(current / MathF.Max(pulseDuration, 0.001f));
        // With minimum 0.2, maximum 1 and way 0.25, a rising half gives 0.4 and a falling one 0.8.
        float strength = isFalling ? Maths.Lerp(maximum, minimum, way) : Maths.Lerp(minimum, maximum, way);
        targetRenderer.Material.SetColor(colorParam, useGradient ? colorGradient.Evaluate(strength) : initialColor * strength);
        if (audioSourceHelper != null)
        {
            audioSourceHelper.VolumeScale = strength;
            // An unchanged duration gives a ratio of 1 and so minPitch; half the duration lands
            // midway towards maxPitch.
            audioSourceHelper.PitchScale = Maths.Lerp(maxPitch, minPitch, initialPulseDuration > 0f ? pulseDuration / initialPulseDuration : 1f);
        }
        if (current < pulseDuration) return;

        current = 0f;
        isFalling = !isFalling;
    }
}
