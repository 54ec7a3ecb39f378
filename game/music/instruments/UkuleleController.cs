/*
 * Turns hand movements over the strings into strummed chords. Grabbing the instrument, or a hand
 * entering the zone, starts a single CheckStrums routine, which follows each hand's x across the
 * strings and calls PerformStrum on a crossing. That steps strumCount through the progression,
 * sets the lights, plays the chord's clip and starts Tremble. When nobody holds the instrument, no
 * hand is near and no strum has come for SecondsAlone, the routine ends and the progression goes
 * back to its start.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Knows the chords of a song. One hand strums, and its lights show how far the song has come.</summary>
public class UkuleleController : PropertyItem, IStrummedByOtherHand, IWorksByTrigger
{
    private const float SecondsAlone = 3f, StrokeWidth = 0.055f;

    [Authored] private UkuleleInstrumentData ukuleleOptimizedData;
    [Authored] private UkuleleChordProgressionData chordProgression;

    /// <summary>The middle of the strings: x runs across them, y away from the body, z along them.</summary>
    [Authored] private Transform strumArea;

    /// <summary>How high over the strings a hand counts (y), and how long they are (z).</summary>
    [Authored] private Vector3 responseArea = new(0.01f, 0.03f, 0.1f);
    [Authored] private float minTimeBetweenStrums = 0.25f;

    // One for each strum of a chord, and one for each chord.
    [Authored] private SceneObject[] chordLightObjects = [], progressionLightObjects = [];

    /// <summary>Around the strings.</summary>
    [Authored] private BodyPartItemCollectionZone handCollectionZone;

    /// <summary>They tremble after a strum.</summary>
    [Authored] private Transform strings;
    [Authored] private float strumTime = 2f, ampMax = 0.0022f; // seconds; metres
    [Authored] private int freqMin = 35, freqMax = 75;
    [Authored] private Curve sizeAffectPitchCurve = new();

    /// <summary>
    /// CheckStrums indexes this by the place in Rig.Hands, so it must be at least as long as that
    /// list.
    /// </summary>
    private readonly float[] lastX = new float[2]; // of each hand, across the strings
    private PitchOfSize pitch;
    private Routine strumCheck, trembling;
    private float lastStrumPlayedTime = float.NegativeInfinity;
    /// <summary>
    /// -1 means no strum yet: PerformStrum adds one first, so the first strum lands on 0.
    /// </summary>
    private int strumCount = -1;

    Transform IStrummedByOtherHand.Strings => strumArea;
    /// <summary>
    /// From x = 0.055 to -0.055 at half the counted height (0.015 by default), so the stroke passes
    /// zero inside the area CheckStrums tests, and counts as a down strum.
    /// </summary>
    Vector3 IStrummedByOtherHand.StrokeFrom => new(StrokeWidth, responseArea.y * 0.5f, 0f);
    Vector3 IStrummedByOtherHand.StrokeTo => new(-StrokeWidth, responseArea.y * 0.5f, 0f);

    protected override void OnStarted()
    {
        pitch = new PitchOfSize(Get<PhysicsItem>(), sizeAffectPitchCurve);
        chordProgression.PreLoadAudioClips(ukuleleOptimizedData);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        PickupableItem.OnGrabbed += Grabbed;
        handCollectionZone.OnHandEntered += HandEntered;
        ResetUkuleleProgression();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        PickupableItem.OnGrabbed -= Grabbed;
        handCollectionZone.OnHandEntered -= HandEntered;
    }

    public void ResetUkuleleProgression()
    {
        strumCount = -1;
        UpdateLights(0);
    }

    public void TurnOffAllUkuleleLights()
    {
        chordLightObjects.SetActive(false);
        progressionLightObjects.SetActive(false);
    }

    private void UpdateLights(int strum)
    {
        // With 4 strums a chord, strum 6 gives 6 % 4 = 2 and 6 / 4 = 1: three chord lights and two
        // progression lights. Before the first strum, -1 gives -1 and 0: no chord light, but the
        // first progression light.
        int perChord = chordProgression.StrumsPerChord;
        for (int i = 0; i < chordLightObjects.Length; i++) chordLightObjects[i].SetActive(strum % perChord >= i);
        for (int i = 0; i < progressionLightObjects.Length; i++) progressionLightObjects[i].SetActive(strum / perChord >= i);
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        UpdateLights(strumCount);
        ExpectStrums();
    }

    private void HandEntered(BodyPartItem hand) => ExpectStrums();

    private void ExpectStrums()
    {
        // Grabbing and entering the zone can both happen during one session; a second routine
        // would hear each crossing twice.
        if (strumCheck is { IsRunning: true }) return;

        UpdateLights(strumCount);
        WorldItem.Report(WorldEvents.ACTIVATED);
        strumCheck = Start(CheckStrums());
    }

    /// <summary>Hears hands cross the strings, until it has lain alone for a while.</summary>
    private IEnumerator CheckStrums()
    {
        var hands = Rig.Hands;
        // Starts the countdown as if a strum had just sounded, so the loop doesn't end at once. It
        // also mutes the first minTimeBetweenStrums, when lastX may still hold a place from an
        // earlier session.
        lastStrumPlayedTime = Time.Now;
        while (Time.Now < lastStrumPlayedTime + SecondsAlone || PickupableItem.IsCurrInHand || handCollectionZone.Count > 0)
        {
            yield return Wait.EndOfFrame;

            for (int i = 0; i < hands.Count; i++)
            {
                var (x, y, z) = strumArea.ToLocalPoint(hands[i].TrackedTransform.Position);
                // A change of sign is a crossing, and zero belongs to the positive side: from 0.01
                // to -0.02 is a down strum. lastX is updated wherever the hand is, so passing the
                // strings too high or beyond their ends isn't counted later.
                bool hasCrossed = lastX[i] < 0f != x < 0f;
                lastX[i] = x;
                // The length is halved because z is measured from the middle. A hand that holds
                // anything, the ukulele included, can't strum.
                if (hasCrossed
                    && y > 0f
                    && y < responseArea.y
                    && MathF.Abs(z) < responseArea.z * 0.5f
                    && hands[i].InteractionHandController.CurrGrabbedItem == null)
                {
                    PerformStrum(isUp: x >= 0f);
                }
            }
        }
        // The reset lights the first lights again, so turning them off has to come after it.
        ResetUkuleleProgression();
        TurnOffAllUkuleleLights();
    }

    private void PerformStrum(bool isUp)
    {
        if (Time.Now <= lastStrumPlayedTime + minTimeBetweenStrums) return;

        lastStrumPlayedTime = Time.Now;
        WorldItem.Report(WorldEvents.USED);
        strumCount = (strumCount + 1) % chordProgression.StrumCount;
        UpdateLights(strumCount);
        Get<LiveMusic>().PlayNote();
        var chord = chordProgression.ChordAt(strumCount);
        // With no clip for the chord the strum is silent and the strings stay still, but it has
        // already been reported and counted, so the progression keeps its place.
        if (ukuleleOptimizedData.GetStrummingAudioClip(chord.root, chord.character, isUp, isLoudStrumming: true) is not { } clip) return;

        AudioManager.Instance.Play(clip, strumArea, 1f, pitch.Now);
        // Tremble takes the strings' present place as their rest. The old one must end first and
        // put them back, or each quick strum would shift the rest a little.
        Stop(trembling);
        trembling = Start(Tremble());
    }

    private IEnumerator Tremble()
    {
        var rest = strings.LocalPosition;
        try
        {
            float phase = 0f;
            yield return Wait.Over(strumTime, way =>
            {
                float share = way;
                // Phase counts turns and is summed frame by frame, so the falling frequency makes
                // no jumps. Halfway from 75 to 35 it is 55, and a frame of 0.01 s adds 0.55 of a
                // turn.
                phase += Maths.Lerp(freqMax, freqMin, share) * Time.Delta;
                strings.LocalPosition = rest + (Vector3.Right * (ampMax * CommonCurves.Acceleration.Evaluate(1f - share) * MathF.Sin(phase * MathF.Tau)));
            });
        }
        finally
        {
            strings.LocalPosition = rest;
        }
    }
}
