/*
 * Runs one routine for as long as a disc lies on the plate and its music lasts. Attaching a disc
 * starts it: the needle swings in, then the music plays and the plate turns until the sound stops.
 * Detaching the disc stops the routine, and its finally block puts silence, needle and the objects
 * for other music back. The knob only sets the volume and may turn at any time.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Plays the disc on its plate, a moment after the needle has gone down. A knob turns it down.</summary>
public class RecordPlayerController : Component
{
    private const float SecondsToNeedle = 1f, NeedleSpeed = 45f, TurnSpeed = 200f; // degrees a second

    [Authored] private AttachPoint vinylAttachPoint;
    [Authored] private GrabbableHinge volumeHingle;
    [Authored] private AudioSourceHelper musicAudioSource;

    /// <summary>Goes round with the disc.</summary>
    [Authored] private Transform plate;
    [Authored] private Transform needle;
    [Authored] private float needleAngle = 28f;

    /// <summary>On while it plays: other music makes room.</summary>
    [Authored] private SceneObject[] activeWhilePlaying = [];

    private Routine playing;

    protected override void OnEnabled()
    {
        vinylAttachPoint.OnChildAttached += DiscAttached;
        vinylAttachPoint.OnChildDetached += DiscDetached;
        volumeHingle.OnAxisValueChanged += VolumeChanged;
        VolumeChanged(volumeHingle);
        // A disc that is there already gets its start here, as it was attached before this
        // listened.
        if (vinylAttachPoint.HasChildren) DiscAttached(vinylAttachPoint, vinylAttachPoint.FirstAttachment);
    }

    protected override void OnDisabled()
    {
        vinylAttachPoint.OnChildAttached -= DiscAttached;
        vinylAttachPoint.OnChildDetached -= DiscDetached;
        volumeHingle.OnAxisValueChanged -= VolumeChanged;
    }

    /// <summary>
    /// Reversed: 0 on the knob is full volume, 1 is silence, and 0.25 leaves 0.75.
    /// </summary>
    private void VolumeChanged(LimitedIndirectGrabbableController knob) => musicAudioSource.VolumeScale = 1f - knob.NormalizedAxisValue;

    private void DiscAttached(AttachPoint point, Attachment attachment)
    {
        // Ends the routine before, so that two never move the same needle and plate.
        Stop(playing);
        playing = Start(Play());
    }

    private void DiscDetached(AttachPoint point, Attachment attachment) => Stop(playing);

    private IEnumerator Play()
    {
        try
        {
            // The whole second is waited out, though at 45 degrees a second the needle needs only
            // about 0.62 of it for 28 degrees. A higher needleAngle than 45 would not be reached
            // before the music begins.
            for (float since = 0f; since < SecondsToNeedle; since += Time.Delta)
            {
                MoveNeedle(needleAngle);
                yield return null;
            }
            activeWhilePlaying.SetActive(true);
            musicAudioSource.Play();
            while (musicAudioSource.IsPlaying)
            {
                plate.Rotate(Vector3.Up * (TurnSpeed * Time.Delta));
                yield return null;
            }
        }
        finally
        {
            // In finally, so that it also runs when the routine is disposed of before the music
            // ends. The source and the needle may be gone by then, hence the checks.
            activeWhilePlaying.SetActive(false);
            if (musicAudioSource) musicAudioSource.Stop();
            if (needle) needle.LocalRotation = Quaternion.Identity;
        }
    }

    private void MoveNeedle(float angle) =>
        needle.LocalRotation = Quaternion.Euler(0f, Maths.MoveTowardsAngle(needle.LocalEulerAngles.y, angle, NeedleSpeed * Time.Delta), 0f);
}
