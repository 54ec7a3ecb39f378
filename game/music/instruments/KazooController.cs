/*
 * Turns the angle at which the kazoo is held into one of a few notes while a mouth is near.
 * BlowUpdate starts one looping sample, shifts its pitch when the note changes, and otherwise only
 * tells LiveMusic that the sound goes on. A mouth out of reach, the end of the blow and disabling
 * all lead to FallSilent.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Hums one note, which goes up and down with its far end.</summary>
public class KazooController : BlownInstrument, IPlayedAtLips
{
    private const float FadeTime = 0.1f;

    /// <summary>Has its sound and its notes.</summary>
    [Authored] private PlayNoteInPitch kazooInfo;

    /// <summary>Looks at the lips.</summary>
    [Authored] private Transform mouthPiece;
    [Authored] private AudioSourceHelper audioSourceHelper;

    /// <summary>Between its own x and up: the steepest it is held, and the other way round.</summary>
    [Authored] private FloatRange angleRange = new(40f, 140f);
    [Authored] private float mouthTriggerRadius = 0.3f, timeForPitchShift = 0.3f;
    [Authored] private int noteAmount = 8;

    /// <summary>Whoever lies down plays as whoever stands.</summary>
    [Authored] private bool useHeadUp = true;
    [Authored] private ParticleSystem bubbleFX;

    private int currentNote = -1;
    private bool isAudioPlaying;

    protected override ParticleSystem Bubbles => bubbleFX;
    Transform IPlayedAtLips.Mouthpiece => mouthPiece;
    /// <summary>
    /// Half the range, so 50 degrees either way from the middle with 40 to 140.
    /// </summary>
    float IPlayedAtLips.MostTilt => (angleRange.max - angleRange.min) * 0.5f;

    protected override void BlowUpdate(BlowableItem item, Transform mouth)
    {
        if (Vector3.Distance(mouth.Position, mouthPiece.Position) >= mouthTriggerRadius)
        {
            FallSilent();
            return;
        }
        // Read before StartPlayback sets the flag. A fresh start has to set its pitch even if the
        // note is the same as last time.
        bool begins = !isAudioPlaying;
        if (begins) StartPlayback();
        int note = GetCurrentNote();
        if (note != currentNote || begins) PlayNote(note, immediate: begins);
        else Music.Sound();
    }

    private int GetCurrentNote()
    {
        var up = useHeadUp ? Rig.Head.Transform.Up : Vector3.Up;
        // With 8 notes and 40 to 140 degrees, 40 gives 7.99 and so note 7, 90 gives 3.995 and so
        // note 3, and 140 gives note 0. Without the 0.01 taken off, the steepest angle would give
        // note 8, one too many.
        return (int)((noteAmount - 0.01f) * (1f - angleRange.InverseLerp(Vector3.Angle(Transform.Right, up))));
    }

    private void PlayNote(int note, bool immediate)
    {
        currentNote = note;
        float pitch = kazooInfo.GetPitchForNote(note);
        bubbleFX.Size = (3f - (pitch * pitch)) / 30f;
        bubbleFX.Speed = pitch * pitch;
        if (immediate) audioSourceHelper.PitchScale = pitch;
        else audioSourceHelper.ApplyPitchFadeToValue(pitch, timeForPitchShift);
        Music.PlayNote();
    }

    private void StartPlayback()
    {
        isAudioPlaying = true;
        // The fade of the last blow may still run, and would take the new sound down with it.
        audioSourceHelper.StopAllCurves();
        audioSourceHelper.Loop = true;
        audioSourceHelper.VolumeScale = 1f;
        audioSourceHelper.Play(kazooInfo.NoteSample);
    }

    protected override void FallSilent()
    {
        // Called on each update while the mouth is too far away; only the first call may start the
        // fade.
        if (!isAudioPlaying) return;

        isAudioPlaying = false;
        if (audioSourceHelper) audioSourceHelper.FadeOutAndStop(FadeTime);
    }
}
