using System.Collections;
using QuillfenVR;

/// <summary>The desk at which guests mix a song. Here: play, stop, and how far the song has come. Its mixer has the layers.</summary>
public class DJStationController : Component
{
    [Authored] private PushableButton playButton, stopButton;
    [Authored] private DJSongData defaultSongData;

    /// <summary>Goes from the start to the end with the song.</summary>
    [Authored] private Transform trackMeterTick, trackMeterStart, trackMeterEnd;

    public event Action<DJStationController> OnPlay = delegate { };
    public event Action<DJStationController> OnStop = delegate { };
    public event Action<DJStationController, DJSongData, bool> OnSongChanged = delegate { };

    /// <summary>For whoever dances.</summary>
    public event Action<int> OnBeat = delegate { };

    public bool IsPlaying { get; private set; }

    protected override void OnEnabled()
    {
        playButton.OnButtonPushed += PlayPushed;
        stopButton.OnButtonPushed += StopPushed;
    }

    protected override void OnStarted() => OnSongChanged(this, defaultSongData, IsPlaying);

    protected override void OnDisabled()
    {
        playButton.OnButtonPushed -= PlayPushed;
        stopButton.OnButtonPushed -= StopPushed;
        Stop();
    }

    private void PlayPushed(PushableButton button) => Play();
    private void StopPushed(PushableButton button) => Stop();

    public void Play()
    {
        if (IsPlaying) return;

        IsPlaying = true;
        OnPlay(this);
        Start(MoveMeter());
    }

    public void Stop()
    {
        if (!IsPlaying) return;

        IsPlaying = false;
        OnStop(this);
        SetSongCompletion(0f);
    }

    private void SetSongCompletion(float completion) => trackMeterTick.Position = Vector3.Lerp(trackMeterStart.Position, trackMeterEnd.Position, completion);

    private IEnumerator MoveMeter()
    {
        int lastBeat = -1;
        for (float time = 0f; IsPlaying; time += Time.Delta)
        {
            SetSongCompletion(time / defaultSongData.Length % 1f);
            int beat = (int)(time * defaultSongData.BeatsPerMinute / 60f);
            if (beat != lastBeat) OnBeat(lastBeat = beat);
            yield return null;
        }
    }
}
