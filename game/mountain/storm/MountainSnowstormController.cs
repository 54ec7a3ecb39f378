using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Environment;

/// <summary>A snowstorm out of a giant fan: it comes up and dies down, with its fog, its flakes and its wind.</summary>
public class MountainSnowstormController : Component
{
    [Authored] private Vector3 windDirection = Vector3.Forward;

    // Seconds.
    [Authored] private float stormStartDuration = 4f, stormStopDuration = 4f;

    /// <summary>Degrees a second in full storm.</summary>
    [Authored] private float maxFanBladesSpeed = 600f;

    // Metres, in full storm.
    [Authored] private float stormyFogStartDist, stormyFogEndDist = 15f;
    [Authored] private RotateAtSpeedWithAcceleration fanBladesRotator;
    [Authored] private AudioSourceHelper fanHornAudio;

    /// <summary>Looks where the fan blows. The storm is its own wind.</summary>
    [Authored] private WindArea windArea;

    /// <summary>Metres a second in full storm.</summary>
    [Authored] private float windSpeed = 12f;
    [Authored] private EnvironmentFog fog;

    /// <summary>The water below, if there is some: the storm raises it.</summary>
    [Authored] private ProjectedOcean sea;
    [Authored] private ParticleSystem snowPfx;

    /// <summary>How strong a storm gets: 0 to 1.</summary>
    [Authored] public float maxIntensity = 1f;

    private float prevMaxIntensity, currentIntensity = 1f, calmFogStartDist, calmFogEndDist;
    private Routine changeWeatherRoutine;
    private bool isSnowing;

    /// <summary>It has begun (true) to blow, or to die down.</summary>
    public event Action<bool> OnStormChanged = delegate { };

    public Vector3 WindDirection => windDirection;

    public void SetMaxIntensity(float intensity) => maxIntensity = intensity;

    public void SetWindDirection(Vector3 newDirection)
    {
        windDirection = newDirection;
        ApplyIntensity();
    }

    public void StartSnowstorm()
    {
        isSnowing = true;
        snowPfx.Play();
        fanHornAudio.Play();
        ChangeWeather(stormStartDuration, static done => done);
        OnStormChanged(true);
    }

    public void StopSnowstorm()
    {
        isSnowing = false;
        snowPfx.Stop();
        ChangeWeather(stormStopDuration, static done => 1f - done);
        OnStormChanged(false);
    }

    protected override void OnCreated()
    {
        (calmFogStartDist, calmFogEndDist) = (fog.FogStart, fog.FogEnd);
        prevMaxIntensity = maxIntensity;
        snowPfx.Stop();
    }

    protected override void OnEnabled()
    {
        if (isSnowing) snowPfx.Play(); // no flake falls while its place sleeps
    }

    /// <summary>A storm keeps its relative strength when it may get stronger, or no longer as strong.</summary>
    protected override void OnFrame()
    {
        if (maxIntensity == prevMaxIntensity) return;

        currentIntensity = prevMaxIntensity == 0f ? 0f : maxIntensity * Maths.Clamp01(currentIntensity / prevMaxIntensity);
        prevMaxIntensity = maxIntensity;
        ApplyIntensity();
    }

    private void ChangeWeather(float seconds, Func<float, float> strength)
    {
        Stop(changeWeatherRoutine);
        changeWeatherRoutine = Start(ChangeWeatherAsync(seconds, strength));
    }

    private IEnumerator ChangeWeatherAsync(float seconds, Func<float, float> strength)
    {
        try
        {
            yield return Wait.Over(seconds, Blow);
        }
        finally
        {
            Blow(1f);
        }

        void Blow(float done)
        {
            currentIntensity = maxIntensity * strength(done);
            ApplyIntensity();
        }
    }

    private void ApplyIntensity()
    {
        var way = windDirection.Normalized;
        float speed = maxFanBladesSpeed * currentIntensity, share = Maths.Clamp01(currentIntensity);
        fanBladesRotator.SetSpeed(new Vector3(0f, 0f, Vector3.Dot(windArea.Transform.Forward, way) < 0f ? -speed : speed));
        fog.FogStart = Maths.Lerp(calmFogStartDist, stormyFogStartDist, share);
        fog.FogEnd = Maths.Lerp(calmFogEndDist, stormyFogEndDist, share);
        fog.MaskFade = 1f - maxIntensity;
        windArea.SetInternalWind(way * (windSpeed * share));
        if (sea != null) sea.Storm = share;
    }
}
