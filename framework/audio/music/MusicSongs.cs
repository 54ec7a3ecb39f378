using QuillfenVR.Saving;

namespace QuillfenVR.Audio;

/// <summary>A song, for one speaker or for a left and a right one.</summary>
[CreateAssetPathDataLookup]
public class MusicSongInfoData : Asset
{
    [Authored] private SoundClip mono;
    [Authored] private SoundClip[] multiMono = [];
    [Authored] private string songName = "";

    /// <summary>The pace of music whose notes aren't written down.</summary>
    [Authored] private float bpm;

    public SoundClip Mono => mono;
    public SoundClip[] MultiMono => multiMono;
    public string SongName => songName;

    /// <summary>Beats a minute.</summary>
    public float Bpm => bpm > 0f ? bpm : mono.Bpm;
}

/// <summary>Songs that follow one another, round and round.</summary>
public class MusicSongCollectionData : Asset
{
    [Authored] private MusicSongInfoData[] musicSongs = [];
    [Authored] private string collectionName = "";
    [Authored] private bool playSongOnce;

    public MusicSongInfoData[] MusicSongs => musicSongs;
    public string CollectionName => collectionName;

    /// <summary>Nothing follows a song.</summary>
    public bool PlaySongOnce => playSongOnce;
}
