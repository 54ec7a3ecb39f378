using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Some rooms have music of their own, which stays behind when the player leaves. A party plays on everywhere.</summary>
public class ResortMusicController : Component
{
    private const float FadeOut = 0.5f, FadeIn = 1f;

    [Authored] private TeleportZoneData[] bathroomTeleportZones = [];
    [Authored] private MusicSource bathroomMusicSource;
    [Authored] private MusicSongCollectionData bathroomMusic;

    private bool IsBathroomMusicPlaying => MusicManager.Instance.CurrentSongCollection == bathroomMusic;

    protected override void OnEnabled() => TeleportManager.Instance.OnTeleport += Teleported;

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= Teleported;

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if (PartyManager.Instance is { IsPartyActive: true }) return;

        // Whoever else has silenced the place's music, such as a radio, gives it back: it may play on from spot to spot.
        bool isBathroom = to != null && bathroomTeleportZones.Contains(to.TeleportZoneData);
        if (isBathroom == IsBathroomMusicPlaying) return;

        if (isBathroom)
            MusicManager.Instance.Play(bathroomMusic, bathroomMusicSource, FadeOut, FadeIn, crossfade: false, startDelay: 0f, MusicManager.NextSong);
        else MusicManager.Instance.ReturnToDefaultMusic(FadeIn, FadeIn);
    }
}
