using System.Collections;

namespace QuillfenVR.Audio;

/// <summary>The game's sound source: volume that several owners can lower, presets, fades, and news of a sound's start and end.</summary>
public partial class AudioSourceHelper : Component
{
    public delegate void PlayStartedHandler(AudioSourceHelper source, SoundClip clip);

    /// <param name="didComplete">False when the sound was cut off.</param>
    public delegate void PlayFinishedHandler(AudioSourceHelper source, bool didComplete);

    private const float LargestRadius = 1000f;
    private const float LookAgainAfter = 1f; // seconds

    [Authored] private bool spatialize = true;
    [Authored] private float volume = 1f;
    [Authored] private float pitch = 1f;
    [Authored] private float volumeScale = 1f;
    [Authored] private float pitchScale = 1f;
    [Authored] private AudioSourceHelper preset;
    [Authored] private bool playOnEnable;
    [Authored] private float gain = 1f;
    [Authored] private bool useInverseSquareAttenuation;
    [Authored] private bool disableReflections;
    [Authored] private float volumetricRadius;
    [Authored] private bool useEnablingOptimization = true;

    /// <summary>All who have a say in how loud this source is; their factors are multiplied. Call
    /// <see cref="UpdateImplementationVolume"/> after a change.</summary>
    public readonly LensManager<float> volumeScaleLens = new(static factors => LensUtils.Multiply(factors));

    private IAudioImplementation implementation = new EngineAudioImplementation();
    private bool isAwake;
    private LensRequest<float> volumeScaleHandle;
    private Routine checkPlayingCoroutine;
    private TimeManager.DelegateTimeComplete disableWhenDone;
    private bool isOptimizingInvoked;
    private float maxDistanceMultiplier = 1f;

    public event PlayStartedHandler OnPlayStarted;
    public event PlayFinishedHandler OnPlayFinished;

    private IAudioImplementation Implementation
    {
        get
        {
            // Whoever makes a source may set it up before it wakes.
            if (!isAwake) implementation.AddToHost(SceneObject);
            return implementation;
        }
    }

    // ---- state ----
    public bool IsPlaying => Implementation.IsPlaying;
    public SoundSource EngineAudioSource => Implementation.EngineAudioSource;

    /// <summary>Real seconds since the sound started, without its pauses.</summary>
    public float RealTime => Implementation.RealTime;
    public bool Paused { get => Implementation.Paused; set => Implementation.Paused = value; }
    public float Time { get => Implementation.Time; set => Implementation.Time = value; }
    public SoundClip Clip { get => Implementation.Clip; set => Implementation.Clip = value; }
    public bool Loop { get => EngineAudioSource.Loop; set => EngineAudioSource.Loop = value; }
    public float MaxDistance => EngineAudioSource.MaxDistance;

    /// <summary>Metres up to which the sound is at its loudest.</summary>
    public float MinDistance => EngineAudioSource is { Rolloff: Rolloff.Custom } source && source.GetCurve(DistanceCurve.Rolloff) is { Count: > 0 } curve
        ? curve[0].time : EngineAudioSource.MinDistance;

    // ---- settings ----
    public bool PlayOnEnable { get => playOnEnable; set => playOnEnable = value; }

    // These four matter on presets, for platforms with a spatializer of their own.
    public float Gain { get => gain; set => gain = value; }
    public bool UseInverseSquareAttenuation { get => useInverseSquareAttenuation; set => useInverseSquareAttenuation = value; }
    public bool DisableReflections { get => disableReflections; set => disableReflections = value; }
    public float VolumetricRadius { get => volumetricRadius; set => volumetricRadius = Math.Clamp(value, 0f, LargestRadius); }

    public bool Spatialize
    {
        get => spatialize;
        set
        {
            spatialize = value;
            Implementation.Spatialize = value;
        }
    }

    public float Volume
    {
        get => volume;
        set
        {
            volume = value;
            UpdateImplementationVolume();
        }
    }

    public float Pitch
    {
        get => pitch;
        set
        {
            pitch = value;
            UpdateImplementationPitch();
        }
    }

    /// <summary>This source's own say in the <see cref="volumeScaleLens"/>.</summary>
    public float VolumeScale
    {
        get => volumeScale;
        set
        {
            volumeScale = value;
            if (volumeScaleHandle is not null) volumeScaleHandle.value = value;
            volumeScaleLens.Evaluate();
            UpdateImplementationVolume();
        }
    }

    public float PitchScale
    {
        get => pitchScale;
        set
        {
            pitchScale = value;
            UpdateImplementationPitch();
        }
    }

    /// <summary>Another source whose settings this one takes over, each time it is set.</summary>
    public AudioSourceHelper Preset
    {
        get => preset;
        set
        {
            preset = value;
            ApplyPreset();
        }
    }

    // ---- life ----
    protected override void OnCreated()
    {
        disableWhenDone = DisableWhenDone;
        if (AudioManager.Instance)
        {
            implementation = AudioManager.Instance.CreateAudioImplementation();
            AudioManager.Instance.RegisterAudioSource(this);
        }
        implementation.AddToHost(SceneObject);
        isAwake = true;
        Implementation.Spatialize = spatialize;
        volumeScaleHandle = new LensRequest<float>(this, volumeScale);
        volumeScaleLens.AddRequest(volumeScaleHandle);
        UpdateImplementationVolume();
        UpdateImplementationPitch();
        ApplyPreset();
    }

    protected override void OnEnabled()
    {
        AudioManager.Instance?.ReportEnabled(this);
        if (!useEnablingOptimization) Implementation.Enabled = true; // to play won't do it
        if (playOnEnable) Play();
        else if (!IsPlaying && useEnablingOptimization) DisableImplementation();
    }

    protected override void OnDisabled() => DisableImplementation();

    protected override void OnDestroyed()
    {
        AudioManager.Instance?.UnregisterAudioSource(this);
    }

    // ---- playing ----

    /// <summary>Plays the present clip from its start.</summary>
    public void Play() => Play(null);

    public void Play(SoundClip clip)
    {
        Implementation.Time = 0f;
        if (useEnablingOptimization)
        {
            Implementation.Enabled = true;
            CancelDisabling();
        }
        ForgetFadeOut();
        Implementation.Play(clip);
        Stop(checkPlayingCoroutine); // it watched the sound before
        OnPlayStarted?.Invoke(this, Implementation.Clip);
        if (OnPlayFinished is not null) checkPlayingCoroutine = Start(CheckPlaying());
        else if (useEnablingOptimization && Implementation.Clip != null && !Loop)
        {
            isOptimizingInvoked = true;
            // One that is still being made would hold up the frame to tell its length.
            bool isReady = Implementation.Clip.State == SoundClipState.Loaded;
            TimeManager.Invoke(disableWhenDone, isReady ? Implementation.Clip.Length : LookAgainAfter);
        }
    }

    /// <summary>Leaps to any point of the clip that plays, so that sounds started together don't go in step.</summary>
    public void PlayFromAnywhere()
    {
        if (Clip != null) EngineAudioSource.TimeInSamples = SharedRandom.Range(0, Clip.SampleCount);
    }

    /// <summary>Cuts the sound off; nothing happens when none plays.</summary>
    public void Stop()
    {
        if (!IsPlaying && EngineAudioSource is not { IsPaused: true }) return;

        ReportCutOff();
        Implementation.Stop();
        CancelDisabling();
        if (useEnablingOptimization) Implementation.Enabled = false;
    }

    /// <summary>Sends the volume again, after a request in the <see cref="volumeScaleLens"/> has changed.</summary>
    public void UpdateImplementationVolume() => Implementation.Volume = volume * volumeScaleLens;

    public void SetMaxDistanceMultiplier(float newMaxDistanceMultiplier)
    {
        if (newMaxDistanceMultiplier == maxDistanceMultiplier) return;

        EngineAudioSource.MaxDistance *= newMaxDistanceMultiplier / maxDistanceMultiplier;
        maxDistanceMultiplier = newMaxDistanceMultiplier;
    }

    /// <summary>Whether the engine's source is switched off while nothing plays.</summary>
    public void SetUseEnablingOptimization(bool use)
    {
        useEnablingOptimization = use;
        if (!use) Implementation.Enabled = true;
    }

    internal void UpdateImplementationPitch() => Implementation.Pitch = pitchScale * pitch;
    internal void ForgetFinishHandlers() => OnPlayFinished = null;

    internal void ApplyPreset()
    {
        if (preset == null) return;

        spatialize = preset.spatialize;
        volume = preset.volume;
        pitch = preset.pitch;
        playOnEnable = preset.playOnEnable;
        gain = preset.gain;
        useInverseSquareAttenuation = preset.useInverseSquareAttenuation;
        disableReflections = preset.disableReflections;
        VolumetricRadius = preset.volumetricRadius;
        Implementation.ApplyPreset(preset);
        UpdateImplementationVolume();
        UpdateImplementationPitch();
    }

    /// <summary>Waits for the sound to run out.</summary>
    private IEnumerator CheckPlaying()
    {
        while (IsPlaying || Paused) yield return null;

        checkPlayingCoroutine = null;
        OnPlayFinished?.Invoke(this, true);
        if (useEnablingOptimization && !IsPlaying) DisableImplementation(); // who hears of it may play the next
    }

    private void ReportCutOff()
    {
        Stop(checkPlayingCoroutine);
        checkPlayingCoroutine = null;
        OnPlayFinished?.Invoke(this, false);
    }

    private void DisableWhenDone()
    {
        if (IsPlaying || Paused)
        {
            TimeManager.Invoke(disableWhenDone, LookAgainAfter);
            return;
        }
        isOptimizingInvoked = false;
        DisableImplementation();
    }

    private void DisableImplementation()
    {
        // The engine's source may have been put to rest first.
        if (IsPlaying || checkPlayingCoroutine is { IsRunning: true }) ReportCutOff();
        StopAllCurves();
        Implementation.Enabled = false;
        CancelDisabling();
    }

    private void CancelDisabling()
    {
        if (!isOptimizingInvoked) return;

        isOptimizingInvoked = false;
        TimeManager.CancelInvoke(disableWhenDone);
    }

    // ---- what the ways to the platform share ----

    /// <summary>What every new engine source starts with.</summary>
    public static void ApplyDefaultSettings(SoundSource source)
    {
        if (source.Output == null && Assets.Load<AudioMixerSettings>(AudioMixerSettings.AssetName) is { } settings) source.Output = settings.DefaultMixerGroup;
        source.PlayOnEnable = false;
        source.MaxDistance = 50f;
        source.Spatialize = true;
        source.SpatialBlend = 1f;
    }

    public static void CopyCurve(SoundSource from, SoundSource to, DistanceCurve which) => to.SetCurve(which, CopyCurve(from.GetCurve(which), to, which));

    /// <summary>A curve over 0 to 1 as one over the metres that a source reaches, flat where it has no keys. None without keys.</summary>
    public static Curve CopyCurve(Curve curve, SoundSource to, DistanceCurve which)
    {
        if (curve is null || curve.Count == 0) return null;

        float reach = to.MaxDistance;
        var copy = new Curve();
        if (curve[0].time > 0f) copy.Add(new CurveKey(0f, curve[0].value));
        for (int i = 0; i < curve.Count; i++)
        {
            var key = curve[i];
            copy.Add(new CurveKey(key.time * reach, key.value, i == 0 ? 0f : key.inSlope / reach, i == curve.Count - 1 ? 0f : key.outSlope / reach));
        }
        if (curve[^1].time < 1f) copy.Add(new CurveKey(reach, curve[^1].value));
        return copy;
    }
}
