/*
 * Checks how MusicManager moves between songs, fades, gives way to other sources and lowers its
 * volume, and how DirectionalAudio muffles a loudspeaker. The constructor writes two songs of 2
 * seconds, a manager with four pooled speakers and a horn with one mouth, and only then makes the
 * managers and loads these. Tests start music with Play, let the world run, and read the result
 * from the speakers below the manager or from the list of events.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Audio;

public sealed class MusicTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> happened = [];
    private readonly MusicManager manager;
    private readonly MusicSource source;
    private readonly MusicSongCollectionData songs;

    public MusicTests()
    {
        world.WriteContent("Sounds/AudioMixerSettings.asset", "AudioMixerSettings: {}");
        world.WriteContent("a.sounds", "one: { loop: 2 Noise: {} } two: { loop: 2 Noise: {} }");
        world.WriteContent("a.assets", """
            Songs: { MusicSongCollectionData: { collectionName: Songs musicSongs: [One Two] } }
            One: { MusicSongInfoData: { mono: one multiMono: [one two] } }
            Two: { MusicSongInfoData: { mono: two multiMono: [two one] } }
            """);
        world.WriteContent("Speaker.template", "AudioSourceHelper: {} DirectionalAudio: {}");
        world.WriteContent("Manager.template", "MusicManager: { pooledAudioSources: [./1 ./2 ./3 ./4] } inside: { 1: Speaker 2: Speaker 3: Speaker 4: Speaker }");
        world.WriteContent("Horn.template", "MusicSource: { musicSourceinfos: [{ musicTransform: ./Mouth }] } inside: { Mouth: { at: [0 0 3] } }");
        TimeManager.Init();
        world.Make<UniqueObjectManager>();
        world.Make<AudioManager>();
        world.Make<SoundListener>();
        manager = Assets.Load<SceneObject>("Manager").Copy().Get<MusicManager>();
        source = Assets.Load<SceneObject>("Horn").Copy().Get<MusicSource>();
        songs = Assets.Load<MusicSongCollectionData>("Songs");
        manager.OnSongChanged += (song, _) => happened.Add(song.Name);
        manager.OnMusicStopped += () => happened.Add("stopped");
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Looks only below the manager, so the radio and the tape made by a test are not counted.
    /// </summary>
    private AudioSourceHelper[] Playing => [.. manager.AllBelow<AudioSourceHelper>().Where(static s => s.IsPlaying)];

    [Fact]
    public void SongsFollowOneAnotherAndRememberWhereTheyWere()
    {
        manager.Play(songs, source, 0, 0, false, 0, 0);
        world.Run(2.2f);
        Assert.Equal("One Two", string.Join(' ', happened));
        // One lasts 2 seconds, so after 2.2 Two has begun. It plays on speaker 3, not 2, because
        // songs change between the pairs 1 2 and 3 4; the horn's single mouth needs just one of a
        // pair.
        Assert.Equal("3", Playing.Single().Name); // the other pair
        Assert.Equal(3, Playing.Single().Transform.Position.z);

        manager.StopOrFadeOut(0.5f);
        world.Run(0.6f);
        // The song is held back for half a second and the music is switched off meanwhile, so it
        // never starts: "stopped" is noted, but no name. It doesn't count as played either, for
        // the next NextSong still gives One, the song after Two.
        manager.Play(songs, source, 0, 0, false, 0.5f, MusicManager.NextSong);
        manager.IsMasterMusicEnabled = false;
        world.Run(1);
        manager.IsMasterMusicEnabled = true;
        manager.Play(songs, source, 0, 0, false, 0, MusicManager.NextSong);
        world.Run(0.1f);
        Assert.Equal("One Two stopped stopped One", string.Join(' ', happened));
    }

    [Theory] // whether the new song waits for the old one, how many are heard after half a second
    [InlineData(true, 2)]
    [InlineData(false, 1)]
    public void OneSongFadesIntoTheNext(bool crossfade, int heard)
    {
        manager.Play(songs, source, 0, 0, false, 0, 0);
        world.Run(0.5f);
        manager.Play(songs, source, 1, 1, crossfade, 0, 1);
        world.Run(0.5f);
        Assert.Equal(heard, Playing.Length);
        // The old song is halfway through its fade of 1 second in both cases. With crossfade the
        // new one already sounds beside it; without, it starts only when the old one has gone.
        Assert.Equal(0.5f, Playing[0].VolumeScale, 0.05f);
        world.Run(1);
        Assert.Equal("Two", manager.CurrentSongInfo.Name);
        Assert.Single(Playing);
    }

    [Fact]
    public void AThirdSongIsHeardWhileTheFirstStillFades()
    {
        // Songs start at 0, 0.2 and 0.4 seconds, and each one replaced takes a second to fade.
        // When the third comes, both pairs are still fading, so it has to take over a pair in use.
        // By 1.6 only the third may be left, at full volume.
        for (int song = 0; song < 3; song++)
        {
            manager.Play(songs, source, 1, 0, true, 0, song % 2);
            world.Run(0.2f);
        }
        world.Run(1);
        Assert.Equal(("one", 1), (Playing.Single().Clip.Name, Playing.Single().VolumeScale));

        // This song would start after 5 seconds. Going back to the default music has to cancel it,
        // and running for 6 seconds shows that it did.
        manager.Play(songs, source, 1, 0, false, 5, 0);
        manager.ReturnToDefaultMusic(0.5f, 0);
        world.Run(6);
        Assert.Empty(Playing); // there is none to return to
    }

    /// <summary>A radio that is carried there, and a tape that is taken out while it plays.</summary>
    [Fact]
    public void APlacesOwnMusicWaitsForTheLastOther()
    {
        world.WriteContent("Place.template", "MusicSource: { isDefaultMusicSource: yes playOnStart: yes defaultSongCollection: Songs musicSourceinfos: [{ musicTransform: . }] }");
        var (radio, tape) = (world.Make<AudioSourceHelper>("Radio"), world.Make<AudioSourceHelper>("Tape"));
        manager.AddExternalAudioSource(radio, stopMusic: true, 0);
        manager.AddExternalAudioSource(tape, stopMusic: true, 0);
        Assets.Load<SceneObject>("Place").Copy();
        // The radio still holds the music back, so asking to resume has no effect yet. Only when
        // the last such source is removed does the place's music start.
        manager.RemoveExternalAudioSource(tape, resumeDefaultMusic: true);
        world.Run(1.5f);
        Assert.Empty(Playing);
        manager.RemoveExternalAudioSource(radio, resumeDefaultMusic: true);
        world.Run(1.5f);
        Assert.Single(Playing);
    }

    [Fact]
    public void WhoeverAsksForQuietGetsIt()
    {
        manager.Play(songs, source, 0, 0, false, 0, 0);
        var (talk, show) = (new LensRequest<float>(this, 0.3f), new LensRequest<float>(this, 0.6f));
        manager.volumeModifierLens.AddRequest(talk);
        manager.volumeModifierLens.AddRequest(show);
        world.Run(0.4f);
        // The lowest request wins and they are not multiplied, which would give 0.18. The volume
        // glides there, hence the 0.4 seconds before each look.
        Assert.Equal(0.3f, Playing[0].volumeScaleLens, 0.01f);
        manager.volumeModifierLens.RemoveRequest(talk);
        world.Run(0.4f);
        Assert.Equal(0.6f, Playing[0].volumeScaleLens, 0.01f);
    }

    /// <summary>
    /// The last case stands about 57 degrees off the axis, where both values are halfway between
    /// front and back: 0.6 between 0.2 and 1, and 11750 between 1500 and 22000.
    /// </summary>
    [Theory] // where the listener stands, how loud and how clear a loudspeaker sounds that looks along z
    [InlineData(0, 5, 1, 22000)]
    [InlineData(0, -5, 0.2f, 1500)]
    [InlineData(5, 3.186f, 0.6f, 11750)]
    public void ALoudspeakerIsSofterFromBehind(float x, float z, float volume, float cutoff)
    {
        var speaker = world.Make<DirectionalAudio>();
        World.Current.Scenes.FindAll<SoundListener>()[0].Transform.Position = new(x, 0, z);
        speaker.Get<AudioSourceHelper>().Play(Assets.Load<SoundClip>("one"));
        world.Step(2);
        Assert.Equal(volume, speaker.Get<AudioSourceHelper>().volumeScaleLens, 0.01f);
        Assert.InRange(speaker.Get<LowPassFilter>().Cutoff, cutoff - 50, cutoff + 50);
    }
}
