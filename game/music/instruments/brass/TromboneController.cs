/*
 * Plays a note whenever the mouthpiece is at the lips and the height of the far end, measured from
 * the camera, moves into another step. Grabbing starts the Listen routine and releasing stops it;
 * noteToPlay carries the last step from frame to frame, so that a held note sounds once.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A trombone for the lips: the higher its far end is held, the higher the note.</summary>
public class TromboneController : Component, IPlayedAtLips
{
    private const int NoteSteps = 9;
    private const float AtLips = 0.3f;

    [Authored] private MusicInstrumentData instrument;
    [Authored] private AudioSourceHelper audioSourceHelper;

    /// <summary>The far end.</summary>
    [Authored] private Transform locationToNote;
    [Authored] private Transform mouthpieceLocation;

    /// <summary>Metres below the eyes for the lowest note, and above them for silence.</summary>
    [Authored] private float maxHeightDiff = 1f;
    [Authored] private PickupableItem pickupalbe;

    private Routine playback;
    /// <summary>
    /// -1 stands for no note, so whichever step comes first at the lips differs from it and sounds.
    /// </summary>
    private int noteToPlay = -1;

    Transform IPlayedAtLips.Mouthpiece => mouthpieceLocation;
    float IPlayedAtLips.MostTilt => 40f;

    protected override void OnEnabled()
    {
        pickupalbe.OnGrabbed += Grabbed;
        pickupalbe.OnReleased += Released;
    }

    protected override void OnDisabled()
    {
        pickupalbe.OnGrabbed -= Grabbed;
        pickupalbe.OnReleased -= Released;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand) => StartListening();
    private void Released(GrabbableItem item, InteractionHandController hand) => StopListening();

    public void StartListening()
    {
        // Ends a routine that may still run, so that two never listen together.
        StopListening();
        playback = Start(Listen());
    }

    public void StopListening() => Stop(playback);

    private IEnumerator Listen()
    {
        while (true)
        {
            yield return Wait.EndOfFrame;

            if (Vector3.Distance(Rig.Head.Mouth.Position, mouthpieceLocation.Position) >= AtLips)
            {
                // Forgets the note, so that bringing the mouthpiece back sounds it again at the
                // same height.
                noteToPlay = -1;
                continue;
            }
            float height = locationToNote.Position.y - Rig.CameraTransform.Position.y;
            // By default two metres are cut into nine steps of about 0.22 m. Level with the camera
            // gives 0.5 * 9 = 4.5, so note 4.
            int note = (int)(NoteSteps * Maths.InverseLerp(-maxHeightDiff, maxHeightDiff, height));
            if (note == noteToPlay) continue;

            noteToPlay = note;
            // Steps past the last clip are silent. The step was stored before this test, so coming
            // down from silence counts as a change and sounds.
            if (note >= instrument.Notes.Length) continue;

            audioSourceHelper.Play(instrument.Notes[note]);
            Get<LiveMusic>().PlayNote();
        }
    }
}
