/*
 * Plays the note the slide stands on, for as long as the trombone is held. Grabbing looks up the
 * metronome if need be and starts Listen, which frees the slide, waits for a reason to sound,
 * plays, and waits again; releasing stops it and locks the slide.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A trombone whose slide chooses the note: all the way in the highest. With the metronome on, a new note waits for its beat.</summary>
public class TromboneWSliderController : Component, IPlayedAtLips
{
    [Authored] private MusicInstrumentData instrument;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private PickupableItem pickupalbe;
    [Authored] private GrabbableSlider tromboneSlide;
    [Authored] private Transform mouthpiece;
    [Authored] private UniqueObjectData metronomeUniqueData;

    private MetronomeController metronomeController;
    private Routine listening;
    private int noteToPlay;

    Transform IPlayedAtLips.Mouthpiece => mouthpiece;
    void IPlayedAtLips.MoveSlide(float share) => tromboneSlide.SetNormalizedAxisValue(share);

    protected override void OnEnabled()
    {
        pickupalbe.OnGrabbed += Grabbed;
        pickupalbe.OnReleased += Released;
        // Locked until the trombone itself is held: Listen unlocks the slide and locks it again
        // when it ends.
        tromboneSlide.Grabbable.Enabled = false;
    }

    protected override void OnDisabled()
    {
        pickupalbe.OnGrabbed -= Grabbed;
        pickupalbe.OnReleased -= Released;
    }

    /// <summary>The metronome may have come after the trombone, which travels.</summary>
    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        // Looked up only while there is none; once found, it is kept for later grabs.
        if (!metronomeController) metronomeController = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<MetronomeController>(metronomeUniqueData);
        StartListening();
    }

    private void Released(GrabbableItem item, InteractionHandController hand) => StopListening();

    public void StartListening()
    {
        StopListening();
        listening = Start(Listen());
    }

    public void StopListening() => Stop(listening);

    /// <summary>The first note sounds at once, and each other one when the slide has reached it.</summary>
    private IEnumerator Listen()
    {
        tromboneSlide.Grabbable.Enabled = true;
        try
        {
            float lastBeatPlayed = CurrentBeat;
            for (bool isFirstNote = true; ; isFirstNote = false)
            {
                // After the first note, this waits while the slide's note is unchanged or, with
                // the metronome on, while the beat is still the one last played on. If that was
                // beat 2, a move from note 3 to 5 is held until the beat is no longer 2, and going
                // back to 3 before then sounds nothing. If the beat has already moved on, the
                // change sounds at once.
                do yield return Wait.EndOfFrame;
                while (!isFirstNote && (NoteOfSlide == noteToPlay || (FollowsMetronome && CurrentBeat == lastBeatPlayed)));

                lastBeatPlayed = CurrentBeat;
                noteToPlay = NoteOfSlide;
                audioSourceHelper.Play(instrument.Notes[noteToPlay]);
                Get<LiveMusic>().PlayNote();
            }
        }
        finally
        {
            if (tromboneSlide) tromboneSlide.Grabbable.Enabled = false;
        }
    }

    /// <summary>
    /// All the way in (0) gives 7, all the way out (1) gives 0, so eight clips are needed.
    /// </summary>
    private int NoteOfSlide => (int)MathF.Round(7f * (1f - Maths.Clamp01(tromboneSlide.NormalizedAxisValue)));
    private bool FollowsMetronome => metronomeController && metronomeController.MetronomeOn;
    private float CurrentBeat => metronomeController ? metronomeController.currentBeat : 0f;
}
