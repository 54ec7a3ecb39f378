/*
 * Runs the game's music as one long routine that Play starts: it fades the old song, waits, begins
 * the next on the other pair of speakers, waits for its end and goes round. currentPair,
 * currentMusicSetup and the current song describe the song begun last, and LeaveCurrentSong reads
 * the first two, so it has to run before BeginSong changes them. Play and StopOrFadeOut first
 * cancel the routines of an earlier call, so a later request replaces it. The overall volume runs
 * apart from this, through volumeModifierLens and one request shared by the pooled speakers.
 */
using System.Collections;

namespace QuillfenVR.Audio;

/// <summary>Plays the music of the game, one collection of songs at a time, at whatever <see cref="MusicSource"/> is wanted.</summary>
/// <remarks>It has two pairs of speakers, so that a song can begin while the one before fades.</remarks>
public class MusicManager : SingletonBehaviour<MusicManager>
{
    /// <summary>As a song number: the one after that heard last, or any of a collection that is new.</summary>
    public const int NextSong = -1;

    /// <summary>
    /// Applies to changes of the overall volume only; songs fade by the times given to Play and
    /// StopOrFadeOut.
    /// </summary>
    private const float VolumeFadeTime = 0.25f;

    /// <summary>Seconds until both sides of a pair surely play.</summary>
    private const float AlignAfter = 0.2f;

    /// <summary>Two pairs: 0 and 1, 2 and 3.</summary>
    [Authored] private AudioSourceHelper[] pooledAudioSources = [];

    /// <summary>
    /// The number is stored as a song begins, so one that is cut off counts as heard.
    /// </summary>
    private readonly Dictionary<MusicSongCollectionData, int> lastListenedSongInCollection = [];
    private readonly List<AudioSourceHelper> additionalMusicSources = [];
    /// <summary>
    /// An entry belongs to a speaker and not to the current song, so a speaker that fades out stays
    /// with its old place while the new song is already elsewhere.
    /// </summary>
    private readonly List<(AudioSourceHelper AudioSource, Transform Target)> followList = [];
    private MusicSource defaultMusicSource;
    /// <summary>
    /// Tells LeaveCurrentSong whether the second speaker of the pair is in use.
    /// </summary>
    private MusicSpeakerSetup currentMusicSetup = MusicSpeakerSetup.multiMono;
    /// <summary>
    /// BeginSong flips it before use, so from 1 the first song gets pair 0.
    /// </summary>
    private int currentPair = 1;
    /// <summary>
    /// The first two belong to songs and CancelRoutines ends both; fadeCoroutine moves the overall
    /// volume and runs on through a change of song.
    /// </summary>
    private Routine playbackCoroutine, fadeOutCoroutine, fadeCoroutine;
    private LensRequest<float> volumeLensRequest;

    /// <summary>The lowest wish of all is how loud music is.</summary>
    public readonly LensManager<float> volumeModifierLens = new(static wishes => LensUtils.Min(wishes));

    /// <summary>While anybody asks for it, the next song waits.</summary>
    public readonly LensManager<bool> isPostSongProcessRunning = new(static wishes => LensUtils.AnyTrue(wishes));

    /// <summary>
    /// Raised before the speakers start, when CurrentSongInfo and CurrentSongCollection already
    /// hold the new song.
    /// </summary>
    public event Action<MusicSongInfoData, MusicSongCollectionData> OnSongChanged = delegate { };
    /// <summary>
    /// Comes from the playback routine once the first speaker has fallen silent. Play and
    /// StopOrFadeOut cancel that routine, so a song they cut off doesn't raise it.
    /// </summary>
    public event Action<MusicSongInfoData, MusicSongCollectionData, MusicSource> OnSongCompleted = delegate { };
    /// <summary>
    /// Raised after the current song is cleared, so handlers find null there. A Play that gives up
    /// because music is off or no source exists raises it too.
    /// </summary>
    public event Action OnMusicStopped = delegate { };

    public static bool IsInstantiated => Instance != null;
    public MusicSongCollectionData CurrentSongCollection { get; private set; }
    public MusicSongInfoData CurrentSongInfo { get; private set; }

    /// <summary>Stays true after the last song of a collection that ends.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Off, no song begins. One that plays goes on.</summary>
    public bool IsMasterMusicEnabled { get; set; } = true;

    /// <summary>Somebody else's music is on, such as a radio's: the place's own waits for its end.</summary>
    public bool IsReplaced => additionalMusicSources.Count > 0;

    /// <summary>The place's own music.</summary>
    public MusicSource DefaultMusicSource => defaultMusicSource;
    /// <summary>
    /// Compares collections only: the default's collection counts wherever it plays.
    /// </summary>
    public bool IsDefaultMusicPlaying => defaultMusicSource != null && CurrentSongCollection == defaultMusicSource.DefaultSongCollection;

    /// <summary>The mono speaker, or the left one.</summary>
    private AudioSourceHelper FirstSpeaker => pooledAudioSources[currentPair * 2];
    private AudioSourceHelper SecondSpeaker => pooledAudioSources[(currentPair * 2) + 1];

    protected override void OnCreated()
    {
        base.OnCreated();
        volumeLensRequest = new LensRequest<float>(this, 1f);
        foreach (var speaker in pooledAudioSources) speaker.volumeScaleLens.AddRequest(volumeLensRequest);
        // SetMusicVolume reads volumeLensRequest, so it is attached only once that exists.
        volumeModifierLens.OnEvaluate += SetMusicVolume;
        volumeModifierLens.Evaluate();
    }

    protected override void OnDestroyed()
    {
        volumeModifierLens.OnEvaluate -= SetMusicVolume;
        base.OnDestroyed();
    }

    protected override void OnFrame()
    {
        // Backwards, because RemoveAt shifts the entries behind i.
        for (int i = followList.Count - 1; i >= 0; i--)
        {
            var (speaker, target) = followList[i];
            // A paused speaker keeps its entry, as it may go on. A target that is gone leaves the
            // speaker where it stood.
            if (!speaker.IsPlaying && !speaker.Paused) followList.RemoveAt(i);
            else if (target != null) speaker.Transform.MatchPositionAndRotation(target);
        }
    }

    // ---- playing ----

    /// <param name="musicSource">None plays at the default source.</param>
    /// <param name="crossfade">Begins while the old music fades.</param>
    /// <param name="songNumber">See <see cref="NextSong"/>.</param>
    public void Play(MusicSongCollectionData collection, MusicSource musicSource, float fadeOutTime, float fadeInTime, bool crossfade, float startDelay, int songNumber)
    {
        // Ends a song still waiting for its delay, and a fade-out under way. In the latter case
        // IsPlaying is still true, so the new routine takes over the fade from the level reached.
        CancelRoutines();
        if (musicSource == null)
        {
            Log.Warning($"Music Manager didn't get MusicSource to play {collection.CollectionName} and "
                + (defaultMusicSource != null ? "is using the default music source instead." : "there is no available Default MusicSource currently."), this);
            // This may be null as well. The routine then still fades the old song and waits, and
            // gives up at its check of musicSource.
            musicSource = defaultMusicSource;
        }
        // Any negative number asks for the next song. In a collection of three, last heard 2 gives
        // (2 + 1) % 3 = 0. The collection needs at least one song.
        if (songNumber < 0)
            songNumber = lastListenedSongInCollection.TryGetValue(collection, out int last)
                ? (last + 1) % collection.MusicSongs.Length
                : SharedRandom.Range(0, collection.MusicSongs.Length);
        playbackCoroutine = Start(PlayASync(collection, musicSource, fadeOutTime, fadeInTime, crossfade, startDelay, songNumber));
    }

    /// <inheritdoc cref="Play(MusicSongCollectionData, MusicSource, float, float, bool, float, int)"/>
    public void Play(MusicSongCollectionData collection, UniqueObjectData musicSource, float fadeOutTime, float fadeInTime, bool crossfade, float startDelay, int songNumber) =>
        Play(collection, UniqueObjectManager.Instance.GetComponentByUniqueObjectData<MusicSource>(musicSource), fadeOutTime, fadeInTime, crossfade, startDelay, songNumber);

    public void StopOrFadeOut(float fadeTime)
    {
        // Cancels even when nothing plays, since a Play may be waiting for its start delay.
        CancelRoutines();
        if (!IsPlaying) return;

        // With 0 the music is over when this returns; otherwise IsPlaying and the current song
        // hold until the fade ends.
        if (fadeTime != 0f) fadeOutCoroutine = Start(FadeoutASync(fadeTime));
        else
        {
            LeaveCurrentSong(0f);
            ResetCurrentParameters();
        }
    }

    /// <summary>Only silence, while other music takes its place.</summary>
    public void ReturnToDefaultMusic(float fadeOutTime, float fadeInTime)
    {
        // The old song fades out fully before the default begins, as crossfade is false. The song
        // after the one last heard is chosen, even if this collection is playing now.
        if (!IsReplaced && defaultMusicSource != null && defaultMusicSource.MusicSourceInfos is not null && defaultMusicSource.DefaultSongCollection != null)
            Play(defaultMusicSource.DefaultSongCollection, defaultMusicSource, fadeOutTime, fadeInTime, false, 0f, NextSong);
        else StopOrFadeOut(fadeOutTime);
    }

    /// <summary>Seconds into the song.</summary>
    public float GetCurrentTimeFromPlayingSource() => FirstSpeaker.Time;

    public void SetDefaultMusicSource(MusicSource source) => defaultMusicSource = source;

    public void UnregisterDefaultMusicSource(MusicSource source)
    {
        // A source that leaves after another took over mustn't clear the newer one.
        if (defaultMusicSource == source) defaultMusicSource = null;
    }

    /// <summary>Music that somebody else plays.</summary>
    /// <param name="stopMusic">It takes the place of this one's until it is removed.</param>
    public void AddExternalAudioSource(AudioSourceHelper source, bool stopMusic, float fadeOutTime)
    {
        // Music that only plays alongside isn't listed, so IsReplaced stays as it was.
        if (!stopMusic) return;

        additionalMusicSources.Add(source);
        StopOrFadeOut(fadeOutTime);
    }

    public void RemoveExternalAudioSource(AudioSourceHelper source, bool resumeDefaultMusic)
    {
        additionalMusicSources.Remove(source);
        // While another source is still listed, ReturnToDefaultMusic only fades out, so the
        // default can't come back before the list is empty.
        if (resumeDefaultMusic) ReturnToDefaultMusic(1f, 1f);
    }

    private void CancelRoutines()
    {
        Stop(playbackCoroutine);
        Stop(fadeOutCoroutine);
    }

    private IEnumerator PlayASync(MusicSongCollectionData collection, MusicSource musicSource, float fadeOutTime, float fadeInTime, bool crossfade, float startDelay, int song)
    {
        while (true)
        {
            if (IsPlaying)
            {
                LeaveCurrentSong(fadeOutTime);
                // Applies between the songs of a collection too: IsPlaying is still true there, so
                // a fadeOutTime of 0.5 leaves half a second of silence.
                if (fadeOutTime > 0f && !crossfade) yield return Wait.Seconds(fadeOutTime);
            }
            // Counts from the end of the fade, or from its beginning in a crossfade: fadeOutTime
            // 0.5 and startDelay 2 begin the song after 2.5 or 2 seconds.
            yield return Wait.Seconds(startDelay);

            // Checked after the waits, as the switch or the source may have changed meanwhile.
            if (!IsMasterMusicEnabled || musicSource == null)
            {
                ResetCurrentParameters();
                yield break;
            }
            BeginSong(collection, song, musicSource, fadeInTime);
            while (FirstSpeaker.IsPlaying || FirstSpeaker.Paused) yield return null;

            OnSongCompleted(CurrentSongInfo, CurrentSongCollection, musicSource);
            // Waits one frame at least, then for as long as a handler of OnSongCompleted or anyone
            // else holds isPostSongProcessRunning.
            do yield return null;
            while (isPostSongProcessRunning);
            // PlaySongOnce leaves without ResetCurrentParameters, so the current song stays set
            // and OnMusicStopped isn't raised.
            if (!IsPlaying || !IsMasterMusicEnabled || collection.PlaySongOnce) yield break;

            (song, crossfade, startDelay) = ((song + 1) % collection.MusicSongs.Length, false, 0f);
        }
    }

    private void BeginSong(MusicSongCollectionData collection, int number, MusicSource musicSource, float fadeInTime)
    {
        IsPlaying = true;
        // The other pair takes the new song, which leaves the old one free to finish its fade: 1 -
        // 1 = 0 picks speakers 0 and 1, then 1 - 0 = 1 picks 2 and 3.
        currentPair = 1 - currentPair;
        currentMusicSetup = musicSource.MusicSpeakerSetup;
        (CurrentSongCollection, CurrentSongInfo) = (collection, collection.MusicSongs[number]);
        OnSongChanged(CurrentSongInfo, CurrentSongCollection);
        musicSource.OnPlayedFromMusicSource(CurrentSongInfo, CurrentSongCollection);
        lastListenedSongInCollection[collection] = number;

        // A pair needs two entries in both MusicSourceInfos and MultiMono; mono needs the first
        // info and the Mono clip.
        bool isPair = currentMusicSetup == MusicSpeakerSetup.multiMono;
        var infos = musicSource.MusicSourceInfos;
        PlayAt(FirstSpeaker, infos[0], isPair ? CurrentSongInfo.MultiMono[0] : CurrentSongInfo.Mono);
        if (!isPair) return;

        PlayAt(SecondSpeaker, infos[1], CurrentSongInfo.MultiMono[1]);
        Start(AlignMultiMonoPair(AlignAfter));

        void PlayAt(AudioSourceHelper speaker, MusicSourceInfo info, SoundClip clip)
        {
            speaker.Preset = info.audioPreset != null ? info.audioPreset : AudioManager.Instance.MixerSettings.DefaultPreset;
            speaker.Transform.MatchPositionAndRotation(info.musicTransform);
            speaker.StopAllCurves(); // it may still be fading
            // Silent from the start when it fades in, or a moment at full volume could be heard
            // before the curve.
            speaker.VolumeScale = fadeInTime > 0f ? 0f : 1f;
            speaker.Play(clip);
            if (fadeInTime > 0f) speaker.ApplyVolumeCurve(CommonCurves.Ease, fadeInTime);
            followList.RemoveAll(f => f.AudioSource == speaker); // it may still go with the song before
            if (musicSource.FollowSpeakerPosition) followList.Add((speaker, info.musicTransform));

            // To play has switched it on.
            var direction = speaker.Get<DirectionalAudio>();
            // ApplyPreset switches the component on itself. Without a preset it must go off, which
            // also takes its lowered volume back to 1.
            if (info.directionalAudioPreset != null) direction.ApplyPreset(info.directionalAudioPreset);
            else direction.Enabled = false;
        }
    }

    private void LeaveCurrentSong(float fadeOutTime)
    {
        // Starts at the level reached, so a song caught in its fade-in at 0.5 falls from 0.5 and
        // doesn't jump to 1. The second speaker shares the first one's curve, which keeps both
        // sides equal.
        var fade = Curve.Line(0f, FirstSpeaker.VolumeScale, 1f, 0f);
        Leave(FirstSpeaker);
        if (currentMusicSetup == MusicSpeakerSetup.multiMono) Leave(SecondSpeaker);

        void Leave(AudioSourceHelper speaker)
        {
            if (fadeOutTime > 0f) speaker.FadeOutAndStop(fade, fadeOutTime);
            else speaker.Stop();
        }
    }

    private void ResetCurrentParameters()
    {
        IsPlaying = false;
        (CurrentSongCollection, CurrentSongInfo) = (null, null);
        OnMusicStopped();
    }

    private IEnumerator FadeoutASync(float fadeOutTime)
    {
        if (!IsPlaying) yield break;

        LeaveCurrentSong(fadeOutTime);
        yield return Wait.Seconds(fadeOutTime);

        ResetCurrentParameters();
    }

    private IEnumerator AlignMultiMonoPair(float delay)
    {
        yield return Wait.Seconds(delay);

        // Two calls of Play needn't start on the same sample, so the second side is moved to where
        // the first is.
        SecondSpeaker.EngineAudioSource.TimeInSamples = FirstSpeaker.EngineAudioSource.TimeInSamples;
    }

    // ---- volume ----
    private void SetMusicVolume(float volume)
    {
        // A fade under way ends where it is, and the next starts from there: 1 to 0.5, broken off
        // at 0.75 by a wish for 1, rises from 0.75.
        Stop(fadeCoroutine);
        if (volume != volumeLensRequest.value) fadeCoroutine = Start(SetMusicVolumeASync(volume, VolumeFadeTime));
    }

    private IEnumerator SetMusicVolumeASync(float volume, float fadeTime)
    {
        // Read once before the wait, because Send overwrites it at each step.
        float start = volumeLensRequest.value;
        yield return Wait.Over(fadeTime, progress => Send(Maths.Lerp(start, volume, progress)));
        Send(volume); // to the last digit: it is compared

        void Send(float value)
        {
            volumeLensRequest.value = value;
            foreach (var speaker in pooledAudioSources)
            {
                // The new request value has to go through the lens before the speaker's volume is
                // updated from it.
                speaker.volumeScaleLens.Evaluate();
                speaker.UpdateImplementationVolume();
            }
        }
    }
}
