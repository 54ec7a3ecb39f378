/*
 * Ties sounds, scene objects and reverb to the zone in which the player stands. Three independent
 * components subscribe to TeleportManager's OnTeleport while enabled, and also read CurrentZone
 * themselves, since no event tells them of a zone entered before they listened. Each compares the
 * destination's TeleportZoneData with its authored lists, then switches one source, switches a
 * whole group, or loads a preset. They share no state but the manager, though a null destination
 * means different things to them: the group switch takes it for outside, the other two ignore it.
 */
using QuillfenVR.Audio;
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

    /// <summary>
    /// Zero until the source is first stopped here, so a first visit starts at the beginning even
    /// with continueFromPause set.
    /// </summary>
    private int pauseSample;

    protected override void OnStarted() => OnTeleport(TeleportManager.Instance.CurrentZone, null);
    protected override void OnEnabled() => TeleportManager.Instance.OnTeleport += OnTeleport;

    protected override void OnDisabled()
    {
        if (TeleportManager.Instance) TeleportManager.Instance.OnTeleport -= OnTeleport;
    }

    private void OnTeleport(TeleportZone to, TeleportZone from)
    {
        // An empty list leaves the source alone altogether, rather than counting every zone as a
        // wrong one.
        if (to != null && targetTeleportZoneDatas.Length > 0) SetTargetAudioSource(targetTeleportZoneDatas.Contains(to.TeleportZoneData));
    }

    private void SetTargetAudioSource(bool shouldPlay)
    {
        // Going from one listed zone to another asks for true while the source plays, so the sound
        // runs on without a restart. The state is read from the source itself: a clip that has run
        // out starts again at the next teleport to a listed zone.
        if (shouldPlay == targetAudioSourceHelper.IsPlaying) return;

        if (shouldPlay)
        {
            targetAudioSourceHelper.Play();
            if (registerAsMusicWhilePlaying) MusicManager.Instance.AddExternalAudioSource(targetAudioSourceHelper, stopMusic: false, 0.25f);
            // The random start wins if both options are set.
            if (randomizeStartPosition) targetAudioSourceHelper.PlayFromAnywhere();
            else if (continueFromPause) targetAudioSourceHelper.EngineAudioSource.TimeInSamples = pauseSample;
        }
        else
        {
            // Has to be read before Stop to be the place where the player left: gone at sample
            // 96000, back at sample 96000.
            pauseSample = targetAudioSourceHelper.EngineAudioSource.TimeInSamples;
            targetAudioSourceHelper.Stop();
            if (registerAsMusicWhilePlaying) MusicManager.Instance.RemoveExternalAudioSource(targetAudioSourceHelper, resumeDefaultMusic: false);
        }
    }
}

/// <summary>Gives a group of zones sounds and things of its own, and takes away those of all others.</summary>
public class AmbienceControllerUnderTheSea : Component
{
    [Authored] private TeleportZoneData[] teleportZoneDatas = [];

    // While the player is in the group, and while they are elsewhere.
    [Authored] private AudioSourceHelper[] playAudioSources = [], stopAudioSources = [];
    [Authored] private bool randomizeStartTime;
    [Authored] private SceneObject[] enableGameObjects = [], disableGameObjects = [];

    private bool isCurrentlyActive;

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += OnTeleport;
        // Applied without comparing, because isCurrentlyActive is only false by default at first
        // and says nothing yet about the sources and things.
        ChangeActivationMode(IsInGroup(TeleportManager.Instance.CurrentZone));
    }

    protected override void OnDisabled()
    {
        if (TeleportManager.Instance) TeleportManager.Instance.OnTeleport -= OnTeleport;
    }

    private bool IsInGroup(TeleportZone zone) => zone != null && teleportZoneDatas.Contains(zone.TeleportZoneData);

    private void OnTeleport(TeleportZone to, TeleportZone from)
    {
        // Acts only when the group is entered or left; a step between two of its zones would
        // otherwise restart the sounds.
        if (IsInGroup(to) != isCurrentlyActive) ChangeActivationMode(!isCurrentlyActive);
    }

    private void ChangeActivationMode(bool inZone)
    {
        isCurrentlyActive = inZone;
        // Stopping comes first, so a source in both lists ends up playing.
        foreach (var source in inZone ? stopAudioSources : playAudioSources) source.Stop();
        foreach (var source in inZone ? playAudioSources : stopAudioSources)
        {
            source.Play();
            if (randomizeStartTime) source.PlayFromAnywhere();
        }
        foreach (var thing in enableGameObjects) thing.SetActive(inZone);
        foreach (var thing in disableGameObjects) thing.SetActive(!inZone);
    }
}

/// <summary>Gives each zone the echo of its room.</summary>
public class ReverbTeleportController : Component
{
    public class ReverbTeleportSetting
    {
        public ReverbPreset reverbPreset;
        public TeleportZoneData[] teleportZones = [];
    }

    [Authored] private ReverbTeleportSetting[] reverbSettings = [];

    protected override void OnEnabled()
    {
        OnTeleport(TeleportManager.Instance.CurrentZone, null);
        TeleportManager.Instance.OnTeleport += OnTeleport;
    }

    protected override void OnDisabled()
    {
        if (TeleportManager.Instance) TeleportManager.Instance.OnTeleport -= OnTeleport;
    }

    private void OnTeleport(TeleportZone to, TeleportZone from)
    {
        // Without a destination there is nothing to look up, and the last preset stays.
        if (to == null) return;

        // A zone without a room of its own leaves the echo as it was.
        foreach (var setting in reverbSettings)
            if (setting.reverbPreset != null && setting.teleportZones.Contains(to.TeleportZoneData)) ReverbManager.LoadReverbPreset(setting.reverbPreset);
    }
}
