/*
 * Plays a disc's sections in order and repeats the recorded knob turns, button pushes and spoken
 * names at their times. An attached disc leads to Play, which takes the disc's own record or wraps
 * its plain clips in one without events, and starts PlayRecord. That routine moves one song clock
 * over all sections and calls the six Tick methods each frame; each keeps its own index to the
 * next event. Taking the disc away or disabling the component stops the routine.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Plays the record on a disc as it was mixed, with all that was done to the song meanwhile.</summary>
public class DJRecordPlayer : Component
{
    [Authored] private AttachPoint attachPoint;

    /// <summary>The filters beside it are those that the record moves.</summary>
    [Authored] private AudioSourceHelper trackSource;
    [Authored] private DJWoosherController woosher;

    /// <summary>Names that follow one another quickly have a voice each.</summary>
    [Authored] private AudioSourceHelper itemNameSourceTemplate;
    /// <summary>
    /// Counts the template too: 5 makes four copies. It must be at least 1, since Range throws on a
    /// negative count.
    /// </summary>
    [Authored] private int itemNameSourcePoolSize = 5;

    // Hertz, from one end of the recorded knob to the other.
    [Authored] private float minFreq, maxFreq = 22000f;
    [Authored] private Curve filterCurve = CommonCurves.SteepAcceleration;

    /// <summary>Switched on while it plays.</summary>
    [Authored] private SceneObject[] activeWhilePlaying = [];

    private AudioSourceHelper[] itemNameSourcePool = [];
    private LowPassFilter lowPassFilter;
    private DistortionFilter distortionFilter;
    private DJChorus chorus;
    private Routine playRecordRoutine;
    private int itemNameSourceIter;

    // What comes next of each kind.
    private int itemNameEventIndex, woosherDialEventIndex, lowPassDialEventIndex, vibeDialEventIndex, distortionButtonEventIndex, chorusButtonEventIndex;

    protected override void OnCreated()
    {
        (lowPassFilter, distortionFilter, chorus) = (trackSource.Get<LowPassFilter>(), trackSource.Get<DistortionFilter>(), new([trackSource.Get<ChorusFilter>()]));
        itemNameSourcePool =
        [
            itemNameSourceTemplate,
            .. Enumerable.Range(1, itemNameSourcePoolSize - 1).Select(_ => itemNameSourceTemplate.Copy(itemNameSourceTemplate.Transform.Parent))
        ];
    }

    protected override void OnEnabled()
    {
        attachPoint.OnChildAttached += Play;
        attachPoint.OnChildDetached += Stop;
        // A disc that already lies there raises no new attach event, so it is started by hand.
        // RecordPlayerController relies on this, as it enables the player only after the needle
        // has come down.
        if (attachPoint.HasChildren) Play(attachPoint, attachPoint.FirstAttachment);
    }

    protected override void OnDisabled()
    {
        attachPoint.OnChildAttached -= Play;
        attachPoint.OnChildDetached -= Stop;
        Stop(playRecordRoutine);
    }

    private void Play(AttachPoint point, Attachment attachment)
    {
        // Nothing starts for an item that is no AudioCD, for a disc without data, or for one
        // without clips.
        if (point.FirstAttachedItem is not { } disc || !disc.TryGet(out AudioCD cd) || cd.CDData is not { Clips.Length: > 0 } data) return;

        // On a bought disc nobody has turned a knob.
        var record = data is DJStationCDData { RecordData: var own }
            ? own
            : new DJRecordData { trackSections = [.. data.Clips.Select(static c => new DJTrackData { musicClip = c })] };
        playRecordRoutine = Start(PlayRecord(record));
    }

    private void Stop(AttachPoint point, Attachment attachment) => Stop(playRecordRoutine);

    private IEnumerator PlayRecord(DJRecordData record)
    {
        // The indexes are fields and outlive a routine, so without this a second playing would
        // skip the events already done.
        itemNameEventIndex = woosherDialEventIndex = lowPassDialEventIndex = vibeDialEventIndex = distortionButtonEventIndex = chorusButtonEventIndex = 0;
        // Button events only toggle, so both effects must start from off, or every push would do
        // the opposite of what was recorded.
        distortionFilter.Enabled = false;
        chorus.Set(isOn: false);
        activeWhilePlaying.SetActive(true);
        try
        {
            float songTimer = 0f;
            foreach (var section in record.trackSections)
            {
                trackSource.Play(section.musicClip);
                // The clock is not reset between sections. If the first of two 8 second clips ends
                // at 8.01, the second runs until 16.01, and an event at 10 falls about 2 seconds
                // into it.
                for (float end = songTimer + section.musicClip.Length; songTimer < end; songTimer += Time.Delta)
                {
                    TickItemNameEvents(record, songTimer);
                    TickWoosherDialEvents(record, songTimer);
                    TickLowPassDialEvents(record, songTimer);
                    TickVibeDialEvents(record, songTimer);
                    TickDistortionButtonEvents(record, songTimer);
                    TickChorusButtonEvents(record, songTimer);
                    yield return null;
                }
            }
        }
        finally
        {
            // Puts back what the record may have left changed. The checks allow for objects that
            // are already gone when the routine ends.
            activeWhilePlaying.SetActive(false);
            if (trackSource)
            {
                trackSource.Stop();
                RefreshLowPassFrequency(1f);
            }
            if (woosher) woosher.Woosh(0f);
        }
    }

    // Each does all that was done before this moment of the song, and not yet here.
    public void TickItemNameEvents(DJRecordData record, float songTimer)
    {
        // A loop, not a single check, because one frame can pass several events: with names at
        // 1.00 and 1.01, a tick at 1.02 says both.
        for (var names = record.ItemNameEventGroup; names.IsDue(itemNameEventIndex, songTimer); itemNameEventIndex++)
            Say(names.audioNameDatas[itemNameEventIndex]);
    }

    public void TickWoosherDialEvents(DJRecordData record, float songTimer)
    {
        for (var dial = record.WoosherDialEventGroup; dial.IsDue(woosherDialEventIndex, songTimer); woosherDialEventIndex++)
        {
            // The value is applied before the release, so the sound is at its recorded strength
            // when the stop is asked for.
            woosher.Woosh(dial.dialValues[woosherDialEventIndex]);
            if (dial.releaseValues[woosherDialEventIndex]) woosher.StopWooshAfterWait();
        }
    }

    public void TickLowPassDialEvents(DJRecordData record, float songTimer)
    {
        for (var dial = record.LowPassDialEventGroup; dial.IsDue(lowPassDialEventIndex, songTimer); lowPassDialEventIndex++)
            RefreshLowPassFrequency(dial.dialValues[lowPassDialEventIndex]);
    }

    public void TickVibeDialEvents(DJRecordData record, float songTimer)
    {
        // Goes through the same DJChorus rules as the desk, so a recorded value near 0 ends a
        // doubled sound here too.
        for (var dial = record.VibeDialEventGroup; dial.IsDue(vibeDialEventIndex, songTimer); vibeDialEventIndex++)
            chorus.Vibe(dial.dialValues[vibeDialEventIndex]);
    }

    public void TickDistortionButtonEvents(DJRecordData record, float songTimer)
    {
        for (; record.DistortionButtonEventGroup.IsDue(distortionButtonEventIndex, songTimer); distortionButtonEventIndex++)
            distortionFilter.Enabled = !distortionFilter.Enabled;
    }

    public void TickChorusButtonEvents(DJRecordData record, float songTimer)
    {
        // While the knob's wavering is on, IsOn is false, so a push switches to doubling, just as
        // at the desk.
        for (; record.ChorusButtonEventGroup.IsDue(chorusButtonEventIndex, songTimer); chorusButtonEventIndex++) chorus.Set(!chorus.IsOn);
    }

    private void Say(AudioNameData name)
    {
        // Takes the voices in turn and starts again after the last. With five, the sixth name uses
        // the first voice again, even if that is still speaking.
        itemNameSourcePool[itemNameSourceIter].Play(name.GetClip().VoClip);
        itemNameSourceIter = (itemNameSourceIter + 1) % itemNameSourcePool.Length;
    }

    /// <summary>
    /// The clamp keeps a curve that runs beyond 0 to 1 within the two frequencies. With the
    /// defaults, a curve value of 0.5 gives 11000 Hz.
    /// </summary>
    private void RefreshLowPassFrequency(float value) => lowPassFilter.Cutoff = Maths.Lerp(minFreq, maxFreq, Maths.Clamp01(filterCurve.Evaluate(value)));
}
