/*
 * Plays sounds on pooled sources and keeps the list through which registered sources are paused
 * together. Each Play or PlayLooping overload ends in the private Play, which sets up a source
 * from temporaryPool and records it in temporaryPlayStates; OnFrame then moves it with its target
 * and gives it back once it is silent. OnFrame also drives the fades of AudioSourceFadeController.
 * OnCreated must run first, because it finds the mixer settings and the implementation loader and
 * fills the pool.
 */
using QuillfenVR.SceneManagement;

namespace QuillfenVR.Audio;

/// <summary>Plays sounds that need no source of their own, and looks after all sources: their fades, their pauses, the master volume.</summary>
public partial class AudioManager : SingletonBehaviour<AudioManager>
{
    public const int TemporaryPoolInitialCapacity = 20;

    /// <summary>A temporary source that goes with a transform, and back to the pool when it has played.</summary>
    private readonly struct TemporaryPlayState(AudioSourceHelper audioSource, Transform targetTransform)
    {
        public readonly AudioSourceHelper audioSource = audioSource;
        public readonly Transform targetTransform = targetTransform;
    }

    [Authored] private AudioMixerSettings mixerSettings;
    [Authored] private bool isConferenceMix;

    private readonly List<AudioSourceHelper> allAudioSources = [];
    /// <summary>
    /// Holds just the temporary sources that are watched. One from GetTemporaryAudioSource isn't
    /// taken back by itself until SetTemporaryAudioSourceTargetTransform has added it here.
    /// </summary>
    private readonly List<TemporaryPlayState> temporaryPlayStates = [];
    private AudioSourceHelperPool temporaryPool;
    private SoundListener currentAudioListener;
    private QuillfenAudioImplementationLoader implementationLoader;
    private MasterHMDAndInputController rig;

    /// <summary>For tools that list what can be heard: a source woke up, or is gone for good.</summary>
    public event Action<AudioSourceHelper> OnSourceEnabled;
    public event Action<AudioSourceHelper> OnSourceDestroyed;

    public static bool IsInstantiated => Instance != null;
    /// <summary>
    /// False without a manager or a loader, so it can be asked at any time. FadeInMasterVolume uses
    /// it to decide whether the reverb mixer's master volume is set too.
    /// </summary>
    public static bool IsReverbRouted => Instance && Instance.implementationLoader != null && Instance.implementationLoader.IsReverbRouted;
    /// <summary>
    /// The loader is read from the settings once, in OnCreated. Settings that come later bring
    /// their mixers and default preset, but not their loader.
    /// </summary>
    public AudioMixerSettings MixerSettings { get => mixerSettings; set => mixerSettings = value; }

    /// <summary>The ears of the player; none, with an error, when the scene has none.</summary>
    public SoundListener CurrentAudioListener => currentAudioListener = FindCurrentAudioListener();

    // ---- life ----
    protected override void OnCreated()
    {
        base.OnCreated();
        if (mixerSettings == null) mixerSettings = Assets.Load<AudioMixerSettings>(AudioMixerSettings.AssetName);
        if (mixerSettings == null) Log.Error("Couldn't find AudioMixerSettings in Resources.", this);
        else implementationLoader = mixerSettings.AudioImplementationLoader;
        if (implementationLoader != null)
        {
            Log.Info($"QuillfenAudioManager using {implementationLoader.GetType().Name}");
            // Comes before the pool is filled, because a source that wakes asks
            // CreateAudioImplementation, and so this loader, for its way to the platform.
            implementationLoader.Setup();
        }
        temporaryPool = new AudioSourceHelperPool(Transform);
        temporaryPool.Resize(TemporaryPoolInitialCapacity);
        SetConferenceMix(isConferenceMix);
    }

    protected override void OnStarted()
    {
        if (MultiSceneController.Instance)
        {
            var scenes = MultiSceneController.Instance;
            scenes.OnSceneGroupReady += SceneGroupReady;
            // A group that was ready before the subscription won't be announced again, so its mix
            // is set here.
            if (scenes.CurrentSceneGroup is { } group) SceneGroupReady(group);
        }
        rig = Rig;
        if (rig == null) return;

        rig.OnPaused += Rig_OnPaused;
        rig.OnUnpaused += Rig_OnUnpaused;
    }

    protected override void OnFrame()
    {
        // A paused sound is to go on later, so nothing is collected as finished and no fade moves
        // on until the rig runs again.
        if (rig != null && rig.IsPaused) return;

        UpdateTemporaryPlayStates();
        AudioSourceFadeController.UpdateFades();
    }

    protected override void OnDestroyed()
    {
        MultiSceneController.Instance?.OnSceneGroupReady -= SceneGroupReady;
        // Tests the bare reference, past any overloaded operator, so the handlers come off the
        // same rig that OnStarted kept.
        if (rig is not null)
        {
            rig.OnPaused -= Rig_OnPaused;
            rig.OnUnpaused -= Rig_OnUnpaused;
        }
        base.OnDestroyed();
    }

    /// <summary>Each place has a mix of its own.</summary>
    private void SceneGroupReady(SceneGroupDefinition group)
    {
        // A group named Harbour gets HarbourSnapshot, or the default snapshot and a logged error
        // when the mixer has none of that name.
        if (mixerSettings != null) mixerSettings.SetSnapshotBySceneName(group.Name);
    }

    private void Rig_OnPaused(MasterHMDAndInputController rig) => Pause();
    private void Rig_OnUnpaused(MasterHMDAndInputController rig) => Unpause();

    // ---- all sources ----
    public IReadOnlyList<AudioSourceHelper> AllAudioSources => allAudioSources;

    public IAudioImplementation CreateAudioImplementation() =>
        implementationLoader == null ? new EngineAudioImplementation() : implementationLoader.CreateAudioImplementation();

    public void RegisterAudioSource(AudioSourceHelper source)
    {
        if (!allAudioSources.Contains(source)) allAudioSources.Add(source);
    }

    public void UnregisterAudioSource(AudioSourceHelper source)
    {
        allAudioSources.Remove(source);
        OnSourceDestroyed?.Invoke(source);
    }

    public void ReportEnabled(AudioSourceHelper source) => OnSourceEnabled?.Invoke(source);

    public void Pause()
    {
        // Nothing may register or unregister a source during this loop, since a List throws when
        // it changes under foreach.
        foreach (var source in allAudioSources) source.Paused = true;
    }

    public void Unpause()
    {
        foreach (var source in allAudioSources) source.Paused = false;
    }

    // ---- temporary sources ----

    /// <summary>A free source, for the caller to set up, play and give back; none when all are in use.</summary>
    public AudioSourceHelper GetTemporaryAudioSource() => temporaryPool.GetAudioSourceFromPool();

    public void ReleaseTemporaryAudioSource(AudioSourceHelper source)
    {
        // The state goes first: left in the list, it would have UpdateTemporaryPlayStates return
        // the source a second time, or move it while it serves another sound.
        temporaryPlayStates.RemoveAll(s => ReferenceEquals(s.audioSource, source));
        temporaryPool.ReturnAudioSourceToPool(source);
    }

    /// <summary>Lets a temporary source follow a transform (or, with none, stay), and takes it back once it doesn't play.</summary>
    public void SetTemporaryAudioSourceTargetTransform(AudioSourceHelper audioSourceHelper, Transform targetTransform)
    {
        // A watched source gets a new target, one that is only in use starts to be watched, and
        // any other is refused. Have it playing before the next OnFrame, which returns a watched
        // source that is silent.
        int index = temporaryPlayStates.FindIndex(s => ReferenceEquals(s.audioSource, audioSourceHelper));
        if (index >= 0) temporaryPlayStates[index] = new(audioSourceHelper, targetTransform);
        else if (temporaryPool.InUse(audioSourceHelper)) temporaryPlayStates.Add(new(audioSourceHelper, targetTransform));
        else
            throw new ArgumentException("The provided AudioSourceHelper was not created by the AudioManager. Only temporary AudioSources can have target Transforms.");
    }

    // A sound at a place, or one that goes with a transform; a looping one plays until its holder stops it.
    public void Play(SoundClip clip, Vector3 position, float volume = 1f, float pitch = 1f) => Play(clip, null, position, null, volume, pitch, false);
    /// <summary>
    /// Don't keep tempSource past the end of the sound: it returns to the pool by itself and may
    /// then play something else. It is null when nothing was played.
    /// </summary>
    public void Play(SoundClip clip, Vector3 position, out AudioSourceHelper tempSource, float volume = 1f, float pitch = 1f) =>
        tempSource = Play(clip, null, position, null, volume, pitch, false);
    public void Play(SoundClip clip, AudioSourceHelper preset, Vector3 position, float volume = 1f, float pitch = 1f) =>
        Play(clip, preset, position, null, volume, pitch, false);
    public void Play(SoundClip clip, Transform targetTransform, float volume = 1f, float pitch = 1f) =>
        Play(clip, null, default, targetTransform, volume, pitch, false);
    public void Play(SoundClip clip, AudioSourceHelper preset, Transform targetTransform, float volume = 1f, float pitch = 1f) =>
        Play(clip, preset, default, targetTransform, volume, pitch, false);
    /// <summary>
    /// Once the holder calls Stop, the next update finds the source silent and takes it back. The
    /// result is null when no source was started.
    /// </summary>
    public AudioSourceHelper PlayLooping(SoundClip clip, Vector3 position, float volume = 1f, float pitch = 1f) =>
        Play(clip, null, position, null, volume, pitch, true);
    public AudioSourceHelper PlayLooping(SoundClip clip, AudioSourceHelper preset, Vector3 position, float volume = 1f, float pitch = 1f) =>
        Play(clip, preset, position, null, volume, pitch, true);
    public AudioSourceHelper PlayLooping(SoundClip clip, Transform targetTransform, float volume = 1f, float pitch = 1f) =>
        Play(clip, null, default, targetTransform, volume, pitch, true);
    public AudioSourceHelper PlayLooping(SoundClip clip, AudioSourceHelper preset, Transform targetTransform, float volume = 1f, float pitch = 1f) =>
        Play(clip, preset, default, targetTransform, volume, pitch, true);

    /// <summary>
    /// Gives null for a missing clip, for a one-shot sound when ScenePlace.IsOpeningAround holds
    /// for its target, and when the pool has no free source. Only the missing clip is logged here.
    /// </summary>
    private AudioSourceHelper Play(SoundClip clip, AudioSourceHelper preset, Vector3 position, Transform targetTransform, float volume, float pitch, bool loop)
    {
        if (clip == null)
        {
            Log.Error("AudioManager was asked to play a null AudioClip.", this);
            return null;
        }
        if (!loop && targetTransform != null && ScenePlace.IsOpeningAround(targetTransform)) return null;

        var source = temporaryPool.GetAudioSourceFromPool();
        if (source == null) return null;

        temporaryPlayStates.Add(new(source, targetTransform));
        source.Transform.Position = targetTransform == null ? position : targetTransform.Position;
        // FadeOutAndStop leaves the volume scale at 0, which would mute the next sound of a reused
        // source.
        source.VolumeScale = 1f;
        source.PitchScale = 1f;

        // A preset's own volume and pitch are factors; the default's are not.
        var settings = preset != null ? preset : mixerSettings == null ? null : mixerSettings.DefaultPreset;
        // Setting Preset copies its volume and pitch into the source, so it has to happen before
        // those two are set. A preset volume of 0.8 and an argument of 0.5 give 0.4; without a
        // preset the result is 0.5.
        if (source.Preset != settings) source.Preset = settings;
        source.Volume = preset == null ? volume : preset.Volume * volume;
        source.Pitch = preset == null ? pitch : preset.Pitch * pitch;
        // Set before Play, which reads Loop when it decides whether to schedule the source's
        // switching-off.
        source.Loop = loop;
        source.Play(clip);
        return source;
    }

    private void UpdateTemporaryPlayStates()
    {
        for (int i = 0; i < temporaryPlayStates.Count; i++)
        {
            var state = temporaryPlayStates[i];
            if (!state.audioSource.IsPlaying)
            {
                // Stepping back makes up for the removal. When state 1 of 0 to 2 goes, the old
                // state 2 moves to 1, and i drops to 0 and rises to 1 again, so none is skipped.
                temporaryPlayStates.RemoveAt(i--);
                temporaryPool.ReturnAudioSourceToPool(state.audioSource);
            }
            else if (state.targetTransform != null) state.audioSource.Transform.Position = state.targetTransform.Position;
        }
    }

    private SoundListener FindCurrentAudioListener()
    {
        // The last listener is kept while it is active. Otherwise each call searches all scenes,
        // and logs the error again as long as none is found.
        if (currentAudioListener != null && currentAudioListener.IsActive) return currentAudioListener;

        var listeners = World.Current.Scenes.FindAll<SoundListener>().Where(static l => l.IsActive).ToArray();
        if (listeners.Length == 0) Log.Error("QuillfenAudioManager found 0 AudioListeners in scene.", this);
        if (listeners.Length > 1) Log.Warning("QuillfenAudioManager found more than 1 AudioListeners in scene.", this);
        return listeners.Length == 0 ? null : listeners[0];
    }
}
