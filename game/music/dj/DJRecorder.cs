/*
 * Logs what is played at the desk during a recording and turns it into one block of samples for
 * each round of the song. Begin empties the logs, OnFrame and the event handlers fill them with
 * song times, and End starts Burn, which steps Mix over many frames and then calls the burner. Mix
 * reads times, levels and hits long after the song has stopped, so they must stay as they are
 * until it is through. Knobs, buttons and names go into the record as events, while sliders and
 * drum pads are mixed into the sound itself.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Keeps a performance while the desk records: the mix, the knobs, the buttons and the spoken names. Then it is burned onto a disc.</summary>
public class DJRecorder : Component
{
    /// <summary>Whoever stops at once has changed their mind.</summary>
    private const float ShortestRecord = 2f;

    [Authored] private DJStationController station;
    [Authored] private DJSliderController[] sliders = [];
    [Authored] private DJRecordBurner burner;
    [Authored] private GrabbableHinge lowPassKnob, woosherKnob, vibeKnob;
    [Authored] private PushableButton chorusButton, distortionButton;
    [Authored] private DJMusicEffectsController effects;
    [Authored] private DJStasisPadController[] namePads = [];
    [Authored] private DJDrumPadController[] drumPads = [];

    /// <summary>Lit while it listens.</summary>
    [Authored] private SceneObject[] activeWhileRecording = [];

    private readonly DJRecordData record = new();
    /// <summary>
    /// Song seconds of each logged frame, never falling, which Add relies on as it walks through
    /// them.
    /// </summary>
    private readonly List<float> times = [];
    /// <summary>
    /// One flat list, a row of slider levels for each entry in times. With 3 sliders, slider 1 at
    /// entry 2 is at 2 * 3 + 1 = 7.
    /// </summary>
    private readonly List<float> levels = []; // at each time, those of all sliders
    private readonly List<(SoundClip Clip, float Time)> hits = [];

    protected override void OnEnabled()
    {
        station.OnPlay += Begin;
        station.OnStop += End;
        chorusButton.OnButtonPushed += ChorusPushed;
        distortionButton.OnButtonPushed += DistortionPushed;
        woosherKnob.Grabbable.OnReleased += WoosherReleased;
        vibeKnob.OnAxisValueChanged += VibeMoved;
        vibeKnob.Grabbable.OnGrabbed += VibeTaken;
        foreach (var pad in namePads) pad.OnNameSpoken += NameSpoken;
        foreach (var pad in drumPads) pad.OnDrumPadButtonPressed += PadHit;
    }

    protected override void OnDisabled()
    {
        station.OnPlay -= Begin;
        station.OnStop -= End;
        chorusButton.OnButtonPushed -= ChorusPushed;
        distortionButton.OnButtonPushed -= DistortionPushed;
        woosherKnob.Grabbable.OnReleased -= WoosherReleased;
        vibeKnob.OnAxisValueChanged -= VibeMoved;
        vibeKnob.Grabbable.OnGrabbed -= VibeTaken;
        foreach (var pad in namePads) pad.OnNameSpoken -= NameSpoken;
        foreach (var pad in drumPads) pad.OnDrumPadButtonPressed -= PadHit;
        activeWhileRecording.SetActive(false); // the desk may fall asleep after it
    }

    /// <summary>
    /// Comes after the count-in, during which IsRecording is already true. Whatever was logged in
    /// those seconds is wiped here, and effects that are on by now are logged at 0 instead.
    /// </summary>
    private void Begin(DJStationController desk)
    {
        activeWhileRecording.SetActive(desk.IsRecording);
        if (!desk.IsRecording) return; // the last record may still be burned

        record.Clear();
        times.Clear();
        levels.Clear();
        hits.Clear();
        // A disc starts without any of them.
        if (effects.Chorus.IsVibeMode) record.RecordVibeDialEvent(vibeKnob.NormalizedAxisValue, 0f);
        if (effects.Chorus.IsOn) record.RecordChorusButtonEvent(0f);
        if (effects.IsDistorted) record.RecordDistortionButtonEvent(0f);
    }

    protected override void OnFrame()
    {
        // SongTime stays 0 through the count-in, so no row is written before the song runs.
        if (!station.IsRecording || station.SongTime <= 0f) return;

        times.Add(station.SongTime);
        foreach (var slider in sliders) levels.Add(slider.Level);
        record.RecordLowPassDialEvent(lowPassKnob.NormalizedAxisValue, station.SongTime);
        // Only a held knob is logged in each frame; letting go is logged once by WoosherReleased,
        // with release set.
        if (woosherKnob.IsHeld) record.RecordWoosherDialEvent(woosherKnob.NormalizedAxisValue, station.SongTime, release: false);
    }

    private void WoosherReleased(GrabbableItem knob, InteractionHandController hand)
    {
        if (station.IsRecording) record.RecordWoosherDialEvent(woosherKnob.NormalizedAxisValue, station.SongTime, release: true);
    }

    /// <summary>
    /// Taking the knob logs its value even if the hand doesn't turn it.
    /// </summary>
    private void VibeTaken(GrabbableItem knob, InteractionHandController hand) => VibeMoved(vibeKnob);

    private void VibeMoved(LimitedIndirectGrabbableController knob)
    {
        if (station.IsRecording) record.RecordVibeDialEvent(knob.NormalizedAxisValue, station.SongTime);
    }

    private void ChorusPushed(PushableButton button)
    {
        if (station.IsRecording) record.RecordChorusButtonEvent(station.SongTime);
    }

    private void DistortionPushed(PushableButton button)
    {
        if (station.IsRecording) record.RecordDistortionButtonEvent(station.SongTime);
    }

    private void NameSpoken(AudioNameData name)
    {
        if (station.IsRecording) record.RecordItemNameEvent(name, station.SongTime);
    }

    private void PadHit(SoundClip clip)
    {
        if (station.IsRecording) hits.Add((clip, station.SongTime));
    }

    private void End(DJStationController desk)
    {
        activeWhileRecording.SetActive(false);
        // The station raises OnStop before it clears IsRecording, so the flag still tells here
        // what kind of run it was. A stop in the count-in has SongTime 0 and burns nothing. The
        // last frame may overshoot the song, so 60.01 seconds of a 60 second song count as 60.
        if (desk.IsRecording && desk.SongTime > ShortestRecord && IsActive) Start(Burn(Mix(desk.Song, MathF.Min(desk.SongTime, desk.Song.Length))));
    }

    /// <summary>A step in each frame, so that nobody notices; for who leaves at once, all that is left of it.</summary>
    private IEnumerator Burn(IEnumerator steps)
    {
        // If the routine is stopped early, the finally block does the remaining steps in one go;
        // after a normal end its loop finds nothing left. What Mix yields is dropped and only a
        // frame is waited for, so Mix can't use a timed wait.
        try
        {
            while (steps.MoveNext()) yield return null;
        }
        finally
        {
            while (steps.MoveNext()) { }
            burner.BurnDisc(new DJRecordData(record));
        }
    }

    /// <summary>Each round of the song becomes a section, layer by layer.</summary>
    private IEnumerator Mix(DJSongData song, float length)
    {
        // What nobody plays any more may have left the memory.
        foreach (var clip in song.Layers.Select(static l => l.audioClip).Concat(hits.ConvertAll(static h => h.Clip)))
            for (clip.Load(); clip.State == SoundClipState.Loading;) yield return null;

        // With rounds of 8 seconds and a length of 20, sections start at 0, 8 and 16, and the last
        // is 4 seconds long. LoopLength must be above 0, or start would not advance.
        for (float start = 0f; start < length; start += song.LoopLength)
        {
            var mix = new float[(int)(MathF.Min(song.LoopLength, length - start) * SoundWorld.Rate)];
            for (int i = 0; i < sliders.Length; i++)
            {
                // Slider i belongs to layer i, so the song needs at least as many layers as there
                // are sliders.
                Add(song.Layers[i].audioClip, i, mix, start);
                yield return null;
            }
            // Each section is offered all hits, and AddHit drops those that don't touch it. A one
            // second clip hit at 7.5 sounds in the section from 0 and, with time -0.5, in the one
            // from 8.
            foreach (var (clip, time) in hits) AddHit(clip, mix, time - start);
            record.trackSections.Add(new DJTrackData { musicClip = SoundClip.FromSamples($"{song.SongName} at {start:0}", mix), cassetteColor = song.Layers[0].color });
        }
    }

    /// <summary>Adds a layer as loud as its slider stood at each moment.</summary>
    private void Add(SoundClip layer, int slider, float[] mix, float start)
    {
        var samples = new float[layer.SampleCount * layer.Channels];
        layer.Read(samples, 0);
        // Source samples for each mixed one: a layer at 48000 in a mix at 24000 gives 2, so every
        // second sample is taken.
        float step = (float)layer.Rate / SoundWorld.Rate;
        // The index at only moves forward, to the last row not later than the current sample.
        // Samples before the first row use that row, so times must not be empty.
        for (int i = 0, at = 0; i < mix.Length; i++)
        {
            while (at + 1 < times.Count && times[at + 1] <= start + ((float)i / SoundWorld.Rate)) at++;
            // A layer shorter than the section starts over through the remainder. Samples of the
            // channels lie side by side, so frame 5 of a stereo layer is read at 10, its first
            // channel.
            mix[i] += samples[(int)(i * step) % layer.SampleCount * layer.Channels] * levels[(at * sliders.Length) + slider];
        }
    }

    /// <param name="time">Seconds from the section's start; below 0 it began in the one before.</param>
    private static void AddHit(SoundClip clip, float[] mix, float time)
    {
        float step = (float)clip.Rate / SoundWorld.Rate;
        // Both are places in the mix, and first may be negative. At a rate of 48000 a one second
        // clip with time -0.5 has first -24000 and last 24000, so the loop below starts at 0 but
        // reads the clip from its middle.
        int first = (int)(time * SoundWorld.Rate), last = Math.Min(mix.Length, first + (int)(clip.SampleCount / step));
        if (last <= 0 || first >= mix.Length) return;

        var samples = new float[clip.SampleCount * clip.Channels];
        clip.Read(samples, 0);
        for (int i = Math.Max(first, 0); i < last; i++) mix[i] += samples[(int)((i - first) * step) * clip.Channels];
    }
}
