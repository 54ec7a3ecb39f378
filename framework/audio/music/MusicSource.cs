/*
 * Describes a place for music and lets a default one announce itself. When enabled, a default
 * source registers with MusicManager and may ask it to play; when disabled, it withdraws. The
 * manager reads the speaker setup and infos as a song begins and calls OnPlayedFromMusicSource,
 * which passes the news on to listeners of this source.
 */
namespace QuillfenVR.Audio;

public enum MusicSpeakerSetup { mono = 0, multiMono = 2 }

/// <summary>Where a speaker stands and how it sounds.</summary>
public class MusicSourceInfo
{
    public Transform musicTransform;
    public AudioSourceHelper audioPreset;

    /// <summary>None for one that sounds alike on all sides.</summary>
    public DirectionalAudio directionalAudioPreset;
}

/// <summary>A place where music comes from: one speaker, or a left and a right one. The <see cref="MusicManager"/> plays there.</summary>
[Needs(typeof(UniqueObject))]
public class MusicSource : Component
{
    private const float AutomaticFadeOut = 0.5f;

    [Authored] private bool isDefaultMusicSource;
    /// <summary>
    /// Has an effect only together with isDefaultMusicSource, and then at each enabling, not just
    /// the first.
    /// </summary>
    [Authored] private bool playOnStart;
    [Authored] private float playDelay;
    [Authored] private MusicSongCollectionData defaultSongCollection;
    [Authored] private MusicSpeakerSetup musicSpeakerSetup;
    /// <summary>
    /// Entry 0 is the mono or left speaker and entry 1 the right; multiMono needs both.
    /// </summary>
    [Authored] private MusicSourceInfo[] musicSourceinfos;
    [Authored] private bool followSpeakerPosition = true;
    [Authored] private float psvrVolumeScale = 1f;

    public event Action<MusicSongInfoData, MusicSongCollectionData, MusicSource> OnSongPlayedInMusicSource = delegate { };

    public MusicSongCollectionData DefaultSongCollection => defaultSongCollection;
    public MusicSpeakerSetup MusicSpeakerSetup => musicSpeakerSetup;
    public MusicSourceInfo[] MusicSourceInfos => musicSourceinfos;
    public bool FollowSpeakerPosition => followSpeakerPosition;
    public float PSVRVolumeScale => psvrVolumeScale;

    public void OnPlayedFromMusicSource(MusicSongInfoData song, MusicSongCollectionData collection) => OnSongPlayedInMusicSource(song, collection, this);

    protected override void OnEnabled()
    {
        if (!isDefaultMusicSource) return;

        var music = MusicManager.Instance;
        // Registered before IsReplaced is looked at: if other music is on, the manager can still
        // return to this source once that ends.
        music.SetDefaultMusicSource(this);
        if (playOnStart && !music.IsReplaced) music.Play(defaultSongCollection, this, AutomaticFadeOut, 0f, crossfade: true, playDelay, MusicManager.NextSong);
    }

    protected override void OnDisabled()
    {
        // Does nothing if another source has become the default. A song already playing here isn't
        // stopped.
        MusicManager.Instance?.UnregisterDefaultMusicSource(this);
    }
}
