/*
 * Keeps the lists of followed and of playing sources that the panels read, together with the two
 * global scales. The first panel to find an AudioManager takes in the active sources and
 * subscribes to its events; from then on sources enter when enabled and leave when destroyed. Each
 * followed source reports its own starts and finishes, which keep the playing list up to date.
 */
using QuillfenVR.Audio;

public partial class AudioDebugListManager
{
    /// <summary>What all panels share.</summary>
    private sealed class Registry
    {
        public readonly List<AudioSourceHelper> allAudioSourceHelpers = [];

        /// <summary>What is heard now, in the order in which it began.</summary>
        public readonly List<AudioSourceHelper> currentlyPlayingAudioSourceHelpers = [];
        public float globalDistanceScale = 1f, globalCurveScale = 1f;
        public Action OnCurveChanged;
        public bool isFollowing;
    }

    private static readonly PerWorld<Registry> Shared = new(static () => new());

    /// <summary>The distance or the curve setting for all sources was let go.</summary>
    public static event Action OnCurveChanged
    {
        add => Shared.Value.OnCurveChanged += value;
        remove => Shared.Value.OnCurveChanged -= value;
    }

    /// <summary>From the first panel on; until then nobody pays for it.</summary>
    private static void FollowAllSources()
    {
        // Without an AudioManager the flag stays false, so the next panel tries again. Once it is
        // set, later panels don't subscribe a second time.
        if (Shared.Value.isFollowing || !AudioManager.Instance) return;

        Shared.Value.isFollowing = true;
        foreach (var source in AudioManager.Instance.AllAudioSources)
            if (source.SceneObject.ActiveInHierarchy) AddToAudioSourceHelpersList(source);
        AudioManager.Instance.OnSourceEnabled += AddToAudioSourceHelpersList;
        AudioManager.Instance.OnSourceDestroyed += RemoveToAudioSourceHelpersList;
    }

    public static void AddToAudioSourceHelpersList(AudioSourceHelper source)
    {
        // A source may be reported more than once; this check keeps its handlers from being
        // attached twice.
        if (Shared.Value.allAudioSourceHelpers.Contains(source)) return;

        Shared.Value.allAudioSourceHelpers.Add(source);
        source.OnPlayStarted += OnPlayStarted;
        source.OnPlayFinished += OnPlayFinished;
        // A sound already under way won't announce its start again, so it is entered here.
        if (source.IsPlaying) AddAudioSourceToCurrentlyPlaying(source);
    }

    public static void RemoveToAudioSourceHelpersList(AudioSourceHelper source)
    {
        // Handlers are attached only to sources in this list, so one that isn't there has nothing
        // to detach.
        if (!Shared.Value.allAudioSourceHelpers.Remove(source)) return;

        Shared.Value.currentlyPlayingAudioSourceHelpers.Remove(source);
        source.OnPlayStarted -= OnPlayStarted;
        source.OnPlayFinished -= OnPlayFinished;
    }

    public static void AddAudioSourceToCurrentlyPlaying(AudioSourceHelper source)
    {
        var playing = Shared.Value.currentlyPlayingAudioSourceHelpers;
        if (!playing.Contains(source)) playing.Add(source);
    }

    private static void OnPlayStarted(AudioSourceHelper source, SoundClip clip) => AddAudioSourceToCurrentlyPlaying(source);
    private static void OnPlayFinished(AudioSourceHelper source, bool didComplete) => Shared.Value.currentlyPlayingAudioSourceHelpers.Remove(source);
}
