/*
 * Runs the desk's clock and tells others about it through events. The buttons lead to Play and
 * Stop, and the routine PlaySong counts in if recording, raises OnPlay, then moves SongTime, the
 * meter and the beat on in each frame. A recording ends by itself at the song's length, while
 * plain playing goes round until it is stopped.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>The desk at which guests mix a song. Here: play, stop, record, and how far the song has come. Its mixer has the layers.</summary>
public class DJStationController : Component
{
    private const int CountIn = 3;

    [Authored] private PushableButton playButton, stopButton, recordButton;
    [Authored] private DJSongData defaultSongData;

    /// <summary>Goes from the start to the end with the song.</summary>
    [Authored] private Transform trackMeterTick, trackMeterStart, trackMeterEnd;

    /// <summary>Its song ends the desk's.</summary>
    [Authored] private DEMO_PartyMusicPlayer party;

    /// <summary>Once a second before a recording.</summary>
    [Authored] private SoundClip countInSound;

    /// <summary>
    /// Raised when the song itself starts, so for a recording only after the count-in.
    /// </summary>
    public event Action<DJStationController> OnPlay = delegate { };
    /// <summary>
    /// Also raised when the desk is stopped during the count-in, with no OnPlay before it.
    /// </summary>
    public event Action<DJStationController> OnStop = delegate { };
    public event Action<DJStationController, DJSongData, bool> OnSongChanged = delegate { };

    /// <summary>For whoever dances.</summary>
    public event Action<int> OnBeat = delegate { };

    private Routine playRoutine;

    /// <summary>
    /// True from the push of the button, so through the count-in as well.
    /// </summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Counts in, and ends with the song.</summary>
    public bool IsRecording { get; private set; }

    /// <summary>Seconds since the song began.</summary>
    public float SongTime { get; private set; }
    public DJSongData Song => defaultSongData;

    protected override void OnEnabled()
    {
        playButton.OnButtonPushed += PlayPushed;
        stopButton.OnButtonPushed += StopPushed;
        recordButton.OnButtonPushed += RecordPushed;
        if (party) party.OnSongBegan += PartyBegan;
    }

    protected override void OnStarted() => OnSongChanged(this, defaultSongData, IsPlaying);

    protected override void OnDisabled()
    {
        playButton.OnButtonPushed -= PlayPushed;
        stopButton.OnButtonPushed -= StopPushed;
        recordButton.OnButtonPushed -= RecordPushed;
        if (party is not null) party.OnSongBegan -= PartyBegan;
        Stop();
    }

    private void PlayPushed(PushableButton button) => Play(record: false);
    private void StopPushed(PushableButton button) => Stop();
    private void PartyBegan(DEMO_PartyMusicPlayer player) => Stop();

    private void RecordPushed(PushableButton button)
    {
        if (IsRecording) return;

        // Play does nothing while the desk is playing, so a running song has to be stopped before
        // the recording can start from 0.
        Stop();
        Play(record: true);
    }

    public void Play(bool record)
    {
        if (IsPlaying) return;

        (IsPlaying, IsRecording, SongTime) = (true, record, 0f);
        // The routine reads IsRecording to decide on the count-in, so the state is set before it
        // starts.
        playRoutine = Start(PlaySong());
    }

    public void Stop()
    {
        if (!IsPlaying) return;

        Stop(playRoutine);
        IsPlaying = false;
        // Listeners see IsPlaying already false, but IsRecording and SongTime still as they were;
        // DJRecorder needs both to decide whether to burn. SongTime is set back only by the next
        // Play.
        OnStop(this);
        IsRecording = false;
        SetSongCompletion(0f);
    }

    private void SetSongCompletion(float completion) => trackMeterTick.Position = Vector3.Lerp(trackMeterStart.Position, trackMeterEnd.Position, completion);

    private IEnumerator PlaySong()
    {
        for (int i = 0; IsRecording && i < CountIn; i++)
        {
            AudioManager.Instance.Play(countInSound, Transform);
            yield return Wait.Seconds(1f);
        }
        OnPlay(this);
        int lastBeat = -1;
        for (; ; SongTime += Time.Delta)
        {
            if (IsRecording && SongTime >= defaultSongData.Length)
            {
                Stop();
                yield break;
            }
            // The remainder brings the tick back to the start in each new pass: 75 seconds into a
            // 60 second song gives 0.25.
            SetSongCompletion(SongTime / defaultSongData.Length % 1f);
            // At 110 beats per minute, beat 1 begins after about 0.55 seconds. As lastBeat starts
            // at -1, beat 0 is raised at once. If a long frame spans several beats, only the
            // latest is raised.
            int beat = (int)(SongTime * defaultSongData.BeatsPerMinute / 60f);
            if (beat != lastBeat) OnBeat(lastBeat = beat);
            yield return null;
        }
    }
}
