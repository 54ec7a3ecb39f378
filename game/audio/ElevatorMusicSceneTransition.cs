/*
 * Moves a music speaker along with the player during a lift ride. A song starting in musicSource
 * begins TrackOrigin, which holds the speaker at a fixed offset from the rig until the scene
 * transition ends. Teleporting out of the lift zone parks the speaker beside that zone and
 * disables the component; teleporting to the museum zone puts it back at its first position and
 * enables it again. Teleports are heard from creation to destruction, the other two events only
 * while enabled.
 */
using System.Collections;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Keeps a music speaker beside the player while the lift changes scenes, and leaves it in the lift when they step out.</summary>
public class ElevatorMusicSceneTransition : Component
{
    [Authored] private MusicSource musicSource;
    [Authored] private TeleportZoneData elevatorZoneData, museumZoneData;

    private Transform originTransform;
    private Vector3 desiredOffsetFromPlayer, originalPosition;
    private bool isSceneChangeComplete;
    private Routine originTrackingRoutine;

    protected override void OnStarted()
    {
        originTransform = Rig.Origin;
        originalPosition = Transform.Position;
        // A world-space offset that isn't turned with the player: a speaker 2 along x from the rig
        // stays 2 along x whichever way the player faces.
        desiredOffsetFromPlayer = originalPosition - originTransform.Position;
    }

    // It hears of journeys also when it has done its work: the next ride begins with one.
    protected override void OnCreated() => TeleportManager.Instance.OnTeleport += OnTeleport;

    protected override void OnDestroyed() => TeleportManager.Instance?.OnTeleport -= OnTeleport;

    protected override void OnEnabled()
    {
        MultiSceneController.Instance.OnSceneGroupTransitionEnded += OnSceneGroupTransitionEnded;
        musicSource.OnSongPlayedInMusicSource += OnSongPlayedInMusicSource;
    }

    protected override void OnDisabled()
    {
        MultiSceneController.Instance?.OnSceneGroupTransitionEnded -= OnSceneGroupTransitionEnded;
        if (musicSource != null) musicSource.OnSongPlayedInMusicSource -= OnSongPlayedInMusicSource;
        Stop(originTrackingRoutine);
    }

    private void OnSceneGroupTransitionEnded(SceneGroupDefinition from, SceneGroupDefinition to) => isSceneChangeComplete = true;

    private void OnSongPlayedInMusicSource(MusicSongInfoData song, MusicSongCollectionData collection, MusicSource source)
    {
        // Cleared before tracking starts, or a flag left by the last ride would end the loop at
        // once.
        isSceneChangeComplete = false;
        Stop(originTrackingRoutine);
        originTrackingRoutine = Start(TrackOrigin());
    }

    private IEnumerator TrackOrigin()
    {
        while (!isSceneChangeComplete)
        {
            Transform.Position = originTransform.Position + desiredOffsetFromPlayer;
            yield return Wait.EndOfFrame;
        }
    }

    private void OnTeleport(TeleportZone to, TeleportZone from)
    {
        // Leaving the lift is checked first, so a teleport from the lift to the museum also parks
        // the speaker and disables the component.
        if (from != null && from.TeleportZoneData == elevatorZoneData)
        {
            isSceneChangeComplete = true;
            Stop(originTrackingRoutine);
            Transform.Position = from.Transform.Position + desiredOffsetFromPlayer;
            Enabled = false;
        }
        else if (to != null && to.TeleportZoneData == museumZoneData)
        {
            Transform.Position = originalPosition;
            Enabled = true;
        }
    }
}
