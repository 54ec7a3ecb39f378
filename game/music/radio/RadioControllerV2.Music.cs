using QuillfenVR;
using QuillfenVR.Audio;

// The music of the place makes room for a radio beside the player.
public partial class RadioControllerV2
{
    private const float MUSICVOLUMEDUCKED = 0.01f;

    /// <summary>The share of the distance at which it is still heard.</summary>
    private const float ShareThatDucks = 0.6f;

    private LensRequest<float> musicManagerVolumeHandle;
    private bool isMusicDucked;

    private void PrepareMusic() => MusicManager.Instance.volumeModifierLens.AddRequest(musicManagerVolumeHandle = new(this, 1f));

    private void ReleaseMusic()
    {
        MusicManager.Instance?.volumeModifierLens.RemoveRequest(musicManagerVolumeHandle);
    }

    protected override void OnFrame()
    {
        if (isMusicDucked || isDeviceOn) RefreshMusic(); // also for one that stands still: a click switches it on where it is
    }

    /// <summary>One on the player's back is near, too.</summary>
    private bool IsNear => backpackController is { IsStowed: true }
        || Vector3.Distance(Transform.Position, Rig.Head.Transform.Position) < Programme.MaxDistance * ShareThatDucks;

    /// <summary>Where the local station plays the music of the place, that goes on.</summary>
    private void RefreshMusic()
    {
        bool ducks = isDeviceOn && IsNear && !(IsOnLocalStation && elevatorTeleportZone != null && Here == elevatorTeleportZone);
        if (ducks == isMusicDucked) return;

        isMusicDucked = ducks;
        musicManagerVolumeHandle.value = ducks ? MUSICVOLUMEDUCKED : 1f;
        MusicManager.Instance.volumeModifierLens.Evaluate();
    }
}
