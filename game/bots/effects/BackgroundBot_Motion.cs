/*
 * Compares the object's position from frame to frame and fades a sound in once it moves fast
 * enough, and out once it no longer does. The audio source is only touched when that state
 * changes.
 */
using QuillfenVR.Audio;

/// <summary>Hums while something carries it along.</summary>
public class BackgroundBot_Motion : Component
{
    [Authored] private AudioSourceHelper movementAudioSource;
    [Authored] private float volume = 0.3f;
    [Authored] private float minMovementPitch = 0.8f, maxMovementPitch = 1f;
    [Authored] private float secondsToFadeLoop = 0.5f;

    /// <summary>Metres in a <see cref="Time.UsualStep"/>.</summary>
    [Authored] private float moveThresholdForSound = 0.005f;

    private Vector3 lastPosition;
    private bool isPlayingSound;

    protected override void OnEnabled() => lastPosition = Transform.Position;

    protected override void OnFrame()
    {
        // Scaling by the frame's length makes the threshold a speed: in a frame twice the usual
        // step, 0.005 metres become 0.01.
        bool isMoving = Vector3.Distance(lastPosition, Transform.Position) > moveThresholdForSound * (Time.Delta / Time.UsualStep);
        lastPosition = Transform.Position;
        if (isMoving == isPlayingSound) return;

        isPlayingSound = isMoving;
        if (!isMoving)
        {
            movementAudioSource.FadeOutAndStop(QuillfenVR.CommonCurves.InverseEase, secondsToFadeLoop);
            return;
        }
        // A source that still plays, as during a fade-out, keeps its pitch and goes on; a fresh
        // start picks a pitch and begins silent.
        if (!movementAudioSource.IsPlaying)
        {
            movementAudioSource.PitchScale = SharedRandom.Range(minMovementPitch, maxMovementPitch);
            movementAudioSource.VolumeScale = 0f;
            movementAudioSource.Play();
        }
        movementAudioSource.ApplyVolumeFadeToValue(volume, secondsToFadeLoop);
    }
}
