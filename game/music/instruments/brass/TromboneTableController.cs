/*
 * Plays notes from a slide and can loop them over a song. Holding the stick runs Listen, which
 * sounds each note the slide reaches and stores it while isRecording is set. The button starts or
 * stops RecordAndPlayback, which moves beatProgress through a cycle of two equal halves: the first
 * records, the second replays recordedNotes. The two routines meet only in these shared fields.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A trombone as a table. With its song on it records for some beats what one plays, and then plays it back.</summary>
public class TromboneTableController : Component
{
    private const float NotesPerBeat = 4f;

    /// <summary>A note, and the beat of the loop on which it begins.</summary>
    public readonly record struct NoteData(int Note, float Time);

    [Authored] private GrabbableSlider tromboneSlide;
    [Authored] private MusicInstrumentData instrument;
    [Authored] private AudioSourceHelper audioSourceHelper;

    /// <summary>Says what the table does.</summary>
    [Authored] private Text modeText;
    [Authored] private PushableButton playButton;

    /// <summary>The song, a part for each speaker.</summary>
    [Authored] private SoundClip[] musicPB = [];
    [Authored] private SpeakerSystemController speakerSystem;

    /// <summary>It records for so long, and then plays for as long.</summary>
    [Authored] private int beatsPerLoopCycle = 16;
    [Authored] private int bpm = 240;

    private readonly List<NoteData> recordedNotes = [];
    private Routine loop, listening;
    private bool isRecording, disableInstrument;
    private int noteToPlay;
    private float beatProgress;

    /// <summary>
    /// This is the list itself, not a copy: it empties whenever a new recording begins, and keeps
    /// its notes after the loop is stopped.
    /// </summary>
    public IReadOnlyList<NoteData> RecordedNotes => recordedNotes;

    protected override void OnEnabled()
    {
        tromboneSlide.Grabbable.OnGrabbed += StickGrabbed;
        tromboneSlide.Grabbable.OnReleased += StickReleased;
        playButton.OnButtonPushed += PlayPushed;
    }

    protected override void OnDisabled()
    {
        tromboneSlide.Grabbable.OnGrabbed -= StickGrabbed;
        tromboneSlide.Grabbable.OnReleased -= StickReleased;
        playButton.OnButtonPushed -= PlayPushed;
    }

    /// <summary>Where music that began then is now: its bar, and the beat in that.</summary>
    public static (int Measure, int Beat) GetCurrentMeasure(float startTime, int bpm, int timeSignature)
    {
        // Both results count from 0. At 120 beats a minute, 10.6 seconds make 21.2 beats, floored
        // to 21; in bars of 4 that is bar 5, beat 1. The signature must not be 0.
        int beats = (int)MathF.Floor((Time.Now - startTime) * bpm / 60f);
        return (beats / timeSignature, beats % timeSignature);
    }

    private void StickGrabbed(GrabbableItem stick, InteractionHandController hand) => StartListening();
    private void StickReleased(GrabbableItem stick, InteractionHandController hand) => StopListening();

    public void StartListening()
    {
        // While the recording plays back, taking the stick starts nothing.
        if (disableInstrument) return;

        StopListening();
        listening = Start(Listen());
    }

    public void StopListening() => Stop(listening);

    private void PlayPushed(PushableButton button)
    {
        // Stopping relies on the routine's finally block to silence the speakers and clear both
        // flags.
        if (loop is { IsRunning: true }) Stop(loop);
        else loop = Start(RecordAndPlayback());
    }

    private void Show(string mode, Color color) => (modeText.Value, modeText.Color) = (mode, color);

    private void ResetRecordingMode()
    {
        beatProgress = 0f;
        recordedNotes.Clear();
        (isRecording, disableInstrument) = (true, false);
        Show("Recording", Color.Red);
    }

    private void FlipRecordingToPlaybackMode()
    {
        (isRecording, disableInstrument) = (false, true);
        Show("Playing", Color.White);
    }

    private IEnumerator RecordAndPlayback()
    {
        int beatsPerSecond = bpm / 60;
        // Index of the next recorded note to replay. It must go back to 0 whenever the list is
        // cleared.
        int next = 0;
        speakerSystem.StartSongPlayback(musicPB, loop: true);
        ResetRecordingMode();
        try
        {
            while (true)
            {
                yield return Wait.EndOfFrame;

                beatProgress += Time.Delta * beatsPerSecond;
                // With 16 beats, 0 to 16 records, 16 to 32 plays, and 32 starts afresh. The end of
                // the cycle is tested first, since 32 would also pass the test for the half.
                if (beatProgress >= 2 * beatsPerLoopCycle)
                {
                    ResetRecordingMode();
                    next = 0;
                }
                else if (isRecording && beatProgress >= beatsPerLoopCycle) FlipRecordingToPlaybackMode();
                // Notes were added as beatProgress grew, so they are in order and only the next
                // one needs a look. At most one sounds each frame; notes stored on the same beat
                // follow in successive frames.
                if (!isRecording
                    && next < recordedNotes.Count
                    && recordedNotes[next].Time <= beatProgress - beatsPerLoopCycle)
                {
                    PlayNote(recordedNotes[next++].Note);
                }
            }
        }
        finally
        {
            (isRecording, disableInstrument) = (false, false);
            // The checks let this block finish even when the speakers or the text no longer exist.
            if (speakerSystem) speakerSystem.StopSongPlayback();
            if (modeText) Show("Free Mode", Color.White);
        }
    }

    /// <summary>The note on which the stick is taken sounds, and each that the slide reaches.</summary>
    private IEnumerator Listen()
    {
        for (bool isFirstNote = true; ; isFirstNote = false)
        {
            // Slide at 0 gives note 7, at 1 note 0, and at 0.25 it gives 5.25, so 5. The
            // instrument therefore needs at least eight clips.
            int note = (int)MathF.Round(7f * (1f - Maths.Clamp01(tromboneSlide.NormalizedAxisValue)));
            if (isFirstNote || note != noteToPlay)
            {
                PlayNote(noteToPlay = note);
                // Floored to a quarter of a beat: a note at 5.3 is stored as 5.25 and, in a loop
                // of 16, replayed once beatProgress reaches 21.25.
                if (isRecording) recordedNotes.Add(new(note, MathF.Floor(beatProgress * NotesPerBeat) / NotesPerBeat));
            }
            yield return Wait.EndOfFrame;
        }
    }

    private void PlayNote(int note)
    {
        audioSourceHelper.Play(instrument.Notes[note]);
        Get<LiveMusic>().PlayNote();
    }
}
