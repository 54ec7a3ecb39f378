/*
 * Keeps the list of songs heard so far, chooses the music for a journey between zones, and muffles
 * the sound under water. OnSongChanged fills the list, which is saved and restored through
 * savedMusicSongArray. When a teleport starts to fade, OnFadeBeganBeforeTeleport looks up the
 * destination in musicToZones to start, keep or stop the music, then fades the mixer's low pass if
 * the player goes into or out of water. ForceOnTeleport makes a simpler choice from the same
 * table. OnCreated must have run before stories are asked for.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Remembers the songs that the player has heard, and lets music and water change what is heard from place to place.</summary>
public class MiscAudioDataManager : SingletonPropertyItem<MiscAudioDataManager>
{
    private const string LowPass = "MasterLowpassFreq";

    /// <summary>Music that begins on the way from one zone to another, in another scene.</summary>
    public class MusicToZoneRelations
    {
        public MusicSongCollectionData songCollection;
        public UniqueObjectData musicSourceUnique;
        public TeleportZoneData toZone, fromZone;

        /// <summary>Whoever arrives there never stops the music.</summary>
        public TeleportZoneData destinationZoneToIgnore;
    }

    [Authored] private AudioSourceHelper nonSpatializedPreset;
    [Authored] private SoundClip[] genericSplatSound = [];

    /// <summary>Plays on for radios that are put away.</summary>
    [Authored] private RadioBackpackController radioController;

    /// <summary>Shown only in builds that mix.</summary>
    [Authored] private SceneObject debugGesture;
    [Authored] private SeaShellStory[] prioritySeashellStories = [];
    [Authored] private MusicToZoneRelations[] musicToZones = [];
    [Authored] private TeleportZoneData[] underwaterZoneDatas = [];

    // Hz that get through in the air and under water.
    [Authored] private int defaultLowPass = 22000;
    [Authored] private int underwaterLowPass = 2500;

    private List<MusicSongInfoData> musicSongsListenedTo = [];
    private ElementSequence<SeaShellStory> prioritySeashellStoriesSequence;
    private Routine lowPassFadeRoutine;
    /// <summary>
    /// What the low pass was last sent towards, so that a journey between two zones of the same
    /// kind starts no new fade.
    /// </summary>
    private bool isUnderWaterEffectOn;

    /// <summary>A song was heard for the first time.</summary>
    public event Action OnNewSongListenedTo = delegate { };

    public IReadOnlyList<MusicSongInfoData> MusicSongsListenedTo => musicSongsListenedTo;

    /// <summary>For sounds that have no place in the world.</summary>
    public AudioSourceHelper Get2DAudioPreset => nonSpatializedPreset;
    public RadioBackpackController RadioController => radioController;
    /// <summary>
    /// Chosen anew at each read, so keep the result if the same sound is needed twice.
    /// </summary>
    public SoundClip GenericSplatSound => MathUtils.Random(genericSplatSound);
    public SeaShellStory GetNextSeashellStory() => prioritySeashellStoriesSequence.GetNext();

    [SaveAndLoad]
    private MusicSongInfoData[] savedMusicSongArray
    {
        get => [.. musicSongsListenedTo];
        // Null becomes an empty list. The list object is replaced, so a MusicSongsListenedTo taken
        // earlier no longer follows, and OnNewSongListenedTo isn't raised.
        set => musicSongsListenedTo = [.. value ?? []];
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        prioritySeashellStoriesSequence = new ElementSequence<SeaShellStory>(prioritySeashellStories);
        if (debugGesture != null) debugGesture.SetActive(FenBuildInfo.UseAudioDebugTool);
        TeleportManager.Instance.OnTeleportFadeOutBegan += OnFadeBeganBeforeTeleport;
        MusicManager.Instance.OnSongChanged += OnSongChanged;
    }

    protected override void OnDestroyed()
    {
        TeleportManager.Instance?.OnTeleportFadeOutBegan -= OnFadeBeganBeforeTeleport;
        MusicManager.Instance?.OnSongChanged -= OnSongChanged;
        base.OnDestroyed();
    }

    /// <summary>For journeys without a teleport's fade.</summary>
    public void ForceOnTeleport(TeleportZoneData to, TeleportZoneData from)
    {
        if (FindMusic(to) is { } music && music.fromZone == from)
            MusicManager.Instance.Play(music.songCollection, music.musicSourceUnique, 0.1f, 0f, true, 0f, MusicManager.NextSong);
        else MusicManager.Instance.StopOrFadeOut(0.2f);
    }

    /// <summary>At the end of a journey that music has begun already.</summary>
    private static bool HasMusicOfItsOwn(TeleportZone zone) =>
        MusicManager.Instance.DefaultMusicSource.Alive is { } source && source.GetSceneController() == zone.GetSceneController();

    /// <summary>
    /// Gives the first entry for the zone, or null; callers still have to compare fromZone.
    /// </summary>
    private MusicToZoneRelations FindMusic(TeleportZoneData to) => Array.Find(musicToZones, m => m.toZone == to);

    private void OnFadeBeganBeforeTeleport(TeleportZone to, TeleportZone from, float blackScreenTime)
    {
        if (to == null || from == null) return;

        // Half the time of blink and black screen together: 0.4 and 0.6 seconds give 0.5.
        float fadeTime = (TeleportManager.Instance.BlinkDuration + blackScreenTime) * 0.5f;
        var destination = to.TeleportZoneData;
        var music = FindMusic(destination);
        if (music is not null && music.fromZone == from.TeleportZoneData)
        {
            // The right music may be playing already; then it goes on untouched, since being in
            // this branch also keeps the stop below from being reached.
            if (MusicManager.Instance.CurrentSongCollection != music.songCollection)
                MusicManager.Instance.Play(music.songCollection, music.musicSourceUnique, fadeTime, fadeTime, false, 0f, MusicManager.NextSong);
        }
        else if (to.GetSceneController() != from.GetSceneController()
            && !HasMusicOfItsOwn(to)
            && (music is not null || !Array.Exists(musicToZones, m => m.destinationZoneToIgnore == destination)))
        {
            // Reached when the scene changes, the destination's scene doesn't hold the default
            // music source, and the zone isn't one to ignore. The ignore entries count only for
            // zones without a relation of their own; a zone that has one but is entered from
            // elsewhere gets no such exception.
            MusicManager.Instance.StopOrFadeOut(fadeTime);
        }

        bool isUnderWater = underwaterZoneDatas.Contains(destination);
        if (isUnderWater == isUnderWaterEffectOn) return;

        isUnderWaterEffectOn = isUnderWater;
        Stop(lowPassFadeRoutine);
        lowPassFadeRoutine = Start(FadeLowPass(isUnderWater ? underwaterLowPass : defaultLowPass, fadeTime));
    }

    private static IEnumerator FadeLowPass(float target, float fadeTime)
    {
        var mixer = AudioManager.Instance.MixerSettings.SpatializerMixer;
        // Starts from the mixer's present value, so a fade that was cut short goes on from where
        // it stood. From 22000 to 2500 the halfway point is 12250.
        mixer.TryGet(LowPass, out float start);
        yield return Wait.Over(fadeTime, progress => mixer.Set(LowPass, Maths.Lerp(start, target, progress)));
    }

    private void OnSongChanged(MusicSongInfoData song, MusicSongCollectionData collection)
    {
        if (musicSongsListenedTo.Contains(song)) return;

        musicSongsListenedTo.Add(song);
        // Raised after the song is added, so handlers find it in MusicSongsListenedTo.
        OnNewSongListenedTo();
        StateChanged();
    }
}
