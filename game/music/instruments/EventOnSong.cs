using System.Collections;
using QuillfenVR.Audio;

/// <summary>Hears one song on one xylophone.</summary>
public class EventOnSong : Component
{
    [Authored] private Xylophone xylophone;

    /// <summary>The labels of its bars, one after the other.</summary>
    [Authored] private string song = "";

    protected override void OnEnabled() => xylophone.RegisterSong(song, this);

    protected override void OnDisabled()
    {
        if (xylophone) xylophone.DeregisterSong(song, this);
    }

    public virtual void SongPlayed() { }
}

/// <summary>Makes it rain for a while.</summary>
public class RainController : EventOnSong
{
    [Authored] private ParticleSystem rootParticleSystem;

    [Authored] private AudioSourceHelper sound;

    /// <summary>Seconds.</summary>
    [Authored] private float timeToRain = 15f;

    private float timeToStopRaining;

    public override void SongPlayed()
    {
        ToggleRain(true);
        timeToStopRaining = Time.Now + timeToRain;
        Start(TurnOffRain());
    }

    public void ToggleRain(bool on)
    {
        if (!on)
        {
            rootParticleSystem.Stop();
            sound.FadeOutAndStop(1.5f);
            return;
        }
        rootParticleSystem.Play();
        sound.StopVolumeCurve(); // the last rain may still be fading
        sound.VolumeScale = 1f;
        if (!sound.IsPlaying) sound.Play();
    }

    private IEnumerator TurnOffRain()
    {
        try
        {
            while (Time.Now < timeToStopRaining) yield return null;
        }
        finally
        {
            ToggleRain(false);
        }
    }
}
