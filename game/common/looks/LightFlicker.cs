/// <summary>Lets a light flicker like a flame, in strength and in colour.</summary>
public class LightFlicker : Component
{
    /// <summary>
    /// Factors of the light's own strength, not hundredths: 1 leaves it as it was.
    /// </summary>
    [Authored] private float intensityPercentMin, intensityPercentMax = 1f;
    [Authored] private Color altColor = Color.White;
    [Authored] private float flickerSpeed = 1f;

    private Light target;
    private float originalIntensity, randomOffset;
    private Color originalColor;

    protected override void OnCreated()
    {
        target = Get<Light>();
        if (!target)
        {
            Log.Error("No light found on LightFlicker object!", SceneObject);
            // Turned off, so that OnFrame doesn't reach for a light that isn't there.
            Enabled = false;
            return;
        }
        (originalIntensity, originalColor) = (target.Intensity, target.Color);
        // Shifts the place in the noise, so that lights with equal settings don't flicker in step.
        randomOffset = SharedRandom.Range(-100f, 100f);
    }

    protected override void OnFrame()
    {
        float now = Time.Now * flickerSpeed;
        // With an original strength of 2, bounds of 0.5 and 1 and a noise of 0.5, the factor is
        // 0.75 and the strength 1.5.
        target.Intensity = originalIntensity * Maths.Lerp(intensityPercentMin, intensityPercentMax, Maths.Noise(now + randomOffset, (randomOffset / 3f) + 0.25f));
        target.Color = Color.Lerp(originalColor, altColor, Maths.Noise(now - randomOffset + 0.25f, (randomOffset / 1.5f) + 0.45f));
    }
}
