namespace QuillfenVR.Audio;

/// <summary>Lets anything sound that tells how fast it moves, or where it is.</summary>
public class VelocityBasedLoopingSoundController : MovingSoundController
{
    private const float _SLEEPTIMER = 1f, FadeTime = 0.1f;

    /// <summary>The speed, in the caller's unit, at which it is at its loudest.</summary>
    [Authored] private float velocityForMaxValues = 10f;
    [Authored] private float velocitySmoothing = 0.2f;
    [Authored] private float maxNormalizeChange = 0.2f;

    private float lastValue, normalizedTarget, timeValueChanged;

    public void Initialize(float initValue) => lastValue = initValue;

    /// <summary>For things that know where they are: the speed is worked out.</summary>
    public void ValueChanged(float newValue)
    {
        float seconds = Time.Now - timeValueChanged;
        if (seconds == 0f) return;

        float way = MathF.Abs(newValue - lastValue);
        lastValue = newValue;
        VelocityChanged(way / seconds);
    }

    public void VelocityChanged(float velocity)
    {
        timeValueChanged = Time.Now;
        normalizedTarget = Follow(normalizedTarget, velocity / velocityForMaxValues, velocitySmoothing, maxNormalizeChange);
        if (IsSounding) Sound(normalizedTarget);
        else if (normalizedTarget > 0f && StartLoop()) normalizedTarget = 0f;
    }

    public void StopAudio()
    {
        normalizedTarget = 0f;
        timeValueChanged = Time.Now;
        StopLoop(FadeTime);
    }

    protected override void OnFrame()
    {
        if (IsSounding && Time.Now - timeValueChanged >= _SLEEPTIMER) StopAudio();
    }

    protected override void OnDisabled() => StopAudio();
}
