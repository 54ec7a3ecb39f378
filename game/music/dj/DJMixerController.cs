using QuillfenVR.Audio;

/// <summary>Gives each layer of the desk's song to a slider, and plays the mix on the loudspeakers.</summary>
public class DJMixerController : Component
{
    [Authored] private SceneObject slidersRoot;

    /// <summary>They play what the layers send.</summary>
    [Authored] private AudioSourceHelper[] mainReceivingAudio = [];

    private DJStationController station;
    private DJSliderController[] sliders;

    protected override void OnCreated()
    {
        station = GetAbove<DJStationController>();
        sliders = slidersRoot.AllBelow<DJSliderController>();
    }

    protected override void OnEnabled()
    {
        station.OnPlay += PlayPushed;
        station.OnStop += StopPushed;
        station.OnSongChanged += SongChanged;
    }

    protected override void OnDisabled()
    {
        station.OnPlay -= PlayPushed;
        station.OnStop -= StopPushed;
        station.OnSongChanged -= SongChanged;
    }

    /// <summary>In mid-song the guest's mix stays as it is.</summary>
    private void SongChanged(DJStationController desk, DJSongData song, bool isPlaying)
    {
        for (int i = 0; i < sliders.Length; i++) sliders[i].Setup(song.Layers[i], isPlaying ? -1f : song.Layers[i].normalizedAxisStartValue);
    }

    private void PlayPushed(DJStationController desk)
    {
        foreach (var slider in sliders) slider.Play();
        foreach (var speaker in mainReceivingAudio) speaker.Play();
    }

    private void StopPushed(DJStationController desk)
    {
        foreach (var slider in sliders) slider.Stop();
        foreach (var speaker in mainReceivingAudio) speaker.Stop();
    }
}
