/*
 * Plays one source while the player is in a listed zone and remembers where it was stopped.
 * OnStarted judges the current zone, later teleports come by event, and both end in
 * SetTargetAudioSource, which acts only on a change. The position is stored in pauseSample from
 * two sides: when the player leaves, and when a scene group transition begins.
 */
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Is heard only while the player stands in certain zones.</summary>
public class PlaySoundInTeleportZone : Component
{
    [Authored] private AudioSourceHelper targetAudioSourceHelper;
    [Authored] private TeleportZoneData[] targetTeleportZoneDatas = [];
    [Authored] private bool randomizeStartPosition;

    /// <summary>Goes on where it was when the player left.</summary>
    [Authored] private bool continueFromPause;
    [Authored] private bool registerAsMusicWhilePlaying;

    private int pauseSample;

    protected override void OnStarted() => OnTeleport(TeleportManager.Instance.CurrentZone, null);

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += OnTeleport;
        MultiSceneController.Instance.OnSceneGroupTransitionBegan += OnSceneGroupTransitionBegan;
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= OnTeleport;
        MultiSceneController.Instance?.OnSceneGroupTransitionBegan -= OnSceneGroupTransitionBegan;
    }

    /// <summary>Asleep, it won't hear of the journey's end, and its source has forgotten where it was.</summary>
    private void OnSceneGroupTransitionBegan(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        // A silent source is passed over, or its position would replace the one saved when the
        // player left.
        if (targetAudioSourceHelper.IsPlaying) pauseSample = targetAudioSourceHelper.EngineAudioSource.TimeInSamples;
    }

    private void OnTeleport(TeleportZone to, TeleportZone from)
    {
        if (to != null && targetTeleportZoneDatas.Length > 0) SetTargetAudioSource(targetTeleportZoneDatas.Contains(to.TeleportZoneData));
    }

    private void SetTargetAudioSource(bool shouldPlay)
    {
        // Between two listed zones the source just plays on, and neither its position nor its
        // registration as music is touched.
        if (shouldPlay == targetAudioSourceHelper.IsPlaying) return;

        if (shouldPlay)
        {
            targetAudioSourceHelper.Play();
            if (registerAsMusicWhilePlaying) MusicManager.Instance.AddExternalAudioSource(targetAudioSourceHelper, stopMusic: false, 0.25f);
            // A random start wins over the saved place, which is then not used.
            if (randomizeStartPosition) targetAudioSourceHelper.PlayFromAnywhere();
            else if (continueFromPause) targetAudioSourceHelper.EngineAudioSource.TimeInSamples = pauseSample;
        }
        else
        {
            // Taken before Stop, while the source still stands where the player left it.
            pauseSample = targetAudioSourceHelper.EngineAudioSource.TimeInSamples;
            targetAudioSourceHelper.Stop();
            if (registerAsMusicWhilePlaying) MusicManager.Instance.RemoveExternalAudioSource(targetAudioSourceHelper, resumeDefaultMusic: false);
        }
    }
}
