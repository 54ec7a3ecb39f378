/*
 * Switches sounds and scene objects as the player enters or leaves a group of zones. OnEnabled
 * subscribes and sets everything once for the current zone; after that OnTeleport calls
 * ChangeActivationMode only when membership differs from isCurrentlyActive. A null zone counts as
 * outside.
 */
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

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
        ChangeActivationMode(IsInGroup(TeleportManager.Instance.CurrentZone));
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= OnTeleport;

    private bool IsInGroup(TeleportZone zone) => zone != null && teleportZoneDatas.Contains(zone.TeleportZoneData);

    private void OnTeleport(TeleportZone to, TeleportZone from)
    {
        // The two differ here, so the negated flag is the same as the new membership: from true to
        // a foreign zone gives false.
        if (IsInGroup(to) != isCurrentlyActive) ChangeActivationMode(!isCurrentlyActive);
    }

    private void ChangeActivationMode(bool inZone)
    {
        isCurrentlyActive = inZone;
        foreach (var source in inZone ? stopAudioSources : playAudioSources) source.Stop();
        foreach (var source in inZone ? playAudioSources : stopAudioSources)
        {
            source.Play();
            if (randomizeStartTime) source.PlayFromAnywhere();
        }
        // The second list is set after the first, so a thing in both follows the second: off
        // inside the group, on outside.
        foreach (var thing in enableGameObjects) thing.SetActive(inZone);
        foreach (var thing in disableGameObjects) thing.SetActive(!inZone);
    }
}
