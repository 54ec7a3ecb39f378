/*
 * Plays the clip of each pressed drum pad on one shared audio source and keeps the sender on for
 * as long as the clip lasts. A new press replaces the clip before it.
 */
using System.Collections;
using QuillfenVR.Audio;

/// <summary>Plays what its pads hand it, through the desk's loudspeakers.</summary>
public class DJStasisBoardController : Component
{
    [Authored] private AudioSourceHelper soundBoardAudioSource;
    [Authored] private SendAudioEffect sendEffect;
    [Authored] private DJDrumPadController[] drumPads = [];

    private Routine sending;

    protected override void OnEnabled()
    {
        foreach (var pad in drumPads) pad.OnDrumPadButtonPressed += Play;
    }

    protected override void OnDisabled()
    {
        foreach (var pad in drumPads) pad.OnDrumPadButtonPressed -= Play;
    }

    private void Play(SoundClip clip)
    {
        // Has to come before the new start: the old routine switches the sender off as it ends,
        // which would otherwise cut off the new clip.
        Stop(sending);
        sending = Start(Send(clip));
    }

    private IEnumerator Send(SoundClip clip)
    {
        sendEffect.Enabled = true;
        try
        {
            soundBoardAudioSource.Play(clip);
            yield return Wait.Seconds(clip.Length);
        }
        finally
        {
            sendEffect.Enabled = false;
        }
    }
}
