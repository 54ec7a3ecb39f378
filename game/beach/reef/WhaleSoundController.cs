/*
 * Waits a random time, then looks at the player's zone: under water it plays the next sound,
 * elsewhere it just waits again. The end of a sound starts the next wait, so a timer and a sound
 * take turns. Disabling ends whichever of them is under way.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Lets a whale call now and then while the player is under water.</summary>
public class WhaleSoundController : Component
{
    [Authored] private AudioSourceHelper whaleAudioSource;
    [Authored] private SoundClip[] whaleSounds = [];

    /// <summary>Seconds before the next call.</summary>
    [Authored] private FloatRange playTime = new(10f, 20f);
    [Authored] private TeleportZoneData[] underwaterTeleportZones = [];

    private ElementSequence<SoundClip> whaleSequence;
    private bool isSubscribed;

    /// <summary>
    /// OnEnabled only sets a timer, so the sequence is not needed before that runs out.
    /// </summary>
    protected override void OnStarted() => whaleSequence = new(whaleSounds);
    protected override void OnEnabled() => WaitForNext();

    protected override void OnDisabled()
    {
        TimeManager.CancelInvoke(PlayWhaleSound);
        // Comes before Stop, so that an end reported by it cannot start a new wait while this is
        // disabled.
        Unsubscribe();
        if (whaleAudioSource.IsPlaying) whaleAudioSource.Stop();
    }

    private void WaitForNext() => TimeManager.Invoke(PlayWhaleSound, playTime.Random());

    private void PlayWhaleSound()
    {
        // Checked only when the time is up; a call that has begun goes on if the player leaves the
        // water.
        if (!underwaterTeleportZones.Contains(TeleportManager.Instance.CurrentZoneData))
        {
            WaitForNext();
            Unsubscribe();
            return;
        }
        whaleAudioSource.OnPlayFinished += OnWhaleSoundStopped;
        isSubscribed = true;
        // Once all have been heard it stays with the last.
        whaleAudioSource.Play(whaleSequence.Next());
    }

    /// <summary>
    /// didComplete is not looked at: a sound that was cut short leads to the next wait as well.
    /// </summary>
    private void OnWhaleSoundStopped(AudioSourceHelper source, bool didComplete)
    {
        WaitForNext();
        Unsubscribe();
    }

    private void Unsubscribe()
    {
        if (isSubscribed) whaleAudioSource.OnPlayFinished -= OnWhaleSoundStopped;
        isSubscribed = false;
    }
}
