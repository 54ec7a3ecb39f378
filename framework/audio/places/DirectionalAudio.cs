/*
 * Lowers the volume and low-pass cutoff of a source by the angle between its front and the
 * listener, and limits the cutoff further when a wall lies between. It runs while the source
 * plays: the play events switch it on and off, and switching off takes back its effect. OnFrame
 * turns the angle into a scalar and sets volume and cutoff from it. The volume goes through a
 * request of its own in the helper's volumeScaleLens, beside those of others such as MusicManager.
 */
using QuillfenVR.Teleportation;

namespace QuillfenVR.Audio;

/// <summary>Makes a source sound like a loudspeaker: clear in front of it, softer and duller behind.</summary>
[Needs(typeof(AudioSourceHelper))]
public class DirectionalAudio : Component
{
    /// <summary>Degrees off its front within which it is heard at its best.</summary>
    [Authored] private float directionConeAngle = 25f;

    /// <summary>Degrees from which on it is at its worst.</summary>
    [Authored] private float directionFalloffAngle = 90f;
    [Authored] private float directionMinVolumeScale = 0.2f;

    // Hz that get through, at worst and at best.
    [Authored] private float directionMinLowPassFreq = 1500f;
    /// <summary>
    /// Above what people hear, so at its best the filter takes away nothing audible.
    /// </summary>
    [Authored] private float directionMaxLowPassFreq = 22000f;
    /// <summary>
    /// The side of the wall the source is on, compared with the player's in OnFrame.
    /// </summary>
    [Authored] private bool isIndoors;

    /// <summary>Hz that get through a wall.</summary>
    [Authored] private float occlusionMinFreq = 1500f;

    /// <summary>Knows whether the player is indoors; none lets walls be.</summary>
    [Authored] private UniqueObjectData indoorOutdoorUniqueData;

    private LowPassFilter lowPassFilter;
    private AudioSourceHelper audioSourceHelper;
    private LensRequest<float> volumeScaleHandle;
    private TeleportationAudioOcclusionStatus indoorOutdoorStatus;

    public float DirectionConeAngle { get => directionConeAngle; set => directionConeAngle = value; }
    public float DirectionFalloffAngle { get => directionFalloffAngle; set => directionFalloffAngle = value; }
    public float DirectionMinVolumeScale { get => directionMinVolumeScale; set => directionMinVolumeScale = value; }
    public float DirectionMinLowPassFreq { get => directionMinLowPassFreq; set => directionMinLowPassFreq = value; }
    public float DirectionMaxLowPassFreq { get => directionMaxLowPassFreq; set => directionMaxLowPassFreq = value; }
    public bool IsIndoors { get => isIndoors; set => isIndoors = value; }
    public float OcclusionMinFreq { get => occlusionMinFreq; set => occlusionMinFreq = value; }

    public UniqueObjectData IndoorOutdoorUniqueData
    {
        get => indoorOutdoorUniqueData;
        set
        {
            indoorOutdoorUniqueData = value;
            // Looked up once and kept, so OnFrame needn't search. Writing the field alone would
            // leave the old status in use.
            indoorOutdoorStatus = value == null ? null : UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TeleportationAudioOcclusionStatus>(value);
        }
    }

    protected override void OnCreated()
    {
        audioSourceHelper = Get<AudioSourceHelper>();
        volumeScaleHandle = new LensRequest<float>(this, 1f);
        audioSourceHelper.volumeScaleLens.AddRequest(volumeScaleHandle);
        // Attached here and not in OnEnabled, since OnPlayStarted has to reach the component while
        // it is off.
        audioSourceHelper.OnPlayStarted += AudioSourceHelper_OnPlayStarted;
        audioSourceHelper.OnPlayFinished += AudioSourceHelper_OnPlayFinished;
        lowPassFilter = Get<LowPassFilter>() ?? Add<LowPassFilter>();
        // Assigns the same data again, but the setter finds the status that belongs to it.
        IndoorOutdoorUniqueData = indoorOutdoorUniqueData;
        // Comes last, because OnEnabled and OnDisabled use the filter and the volume request made
        // above.
        Enabled = audioSourceHelper.IsPlaying;
    }

    protected override void OnEnabled() => lowPassFilter.Enabled = true;

    protected override void OnDisabled()
    {
        lowPassFilter.Enabled = false;
        SetVolumeScale(1f); // the next song may sound alike on all sides
    }

    protected override void OnDestroyed()
    {
        audioSourceHelper.OnPlayStarted -= AudioSourceHelper_OnPlayStarted;
        audioSourceHelper.OnPlayFinished -= AudioSourceHelper_OnPlayFinished;
    }

    protected override void OnFrame()
    {
        var listener = AudioManager.Instance.CurrentAudioListener;
        if (listener == null) return;

        // With the default values, a listener 57.5 degrees off the front gets scalar 0.5, volume
        // 0.2 + 0.8 * 0.5 = 0.6 and cutoff 11750 Hz; behind a wall the cutoff falls to 1500.
        float scalar = CalculateDirectionalScalar(listener.Transform);
        SetVolumeScale(Maths.Lerp(directionMinVolumeScale, 1f, scalar));
        // Player and source on the same side, both in or both out, means no wall.
        bool isBehindWall = indoorOutdoorStatus != null && indoorOutdoorStatus.IsIndoor != isIndoors;
        // The lower limit wins, so a wall never makes the sound clearer; infinity leaves the
        // directional cutoff as it is.
        lowPassFilter.Cutoff = MathF.Min(Maths.Lerp(directionMinLowPassFreq, directionMaxLowPassFreq, scalar), isBehindWall ? occlusionMinFreq : float.PositiveInfinity);
    }

    /// <summary>1 for one who stands in front of it, 0 for one behind.</summary>
    public float CalculateDirectionalScalar(Transform target) =>
        Maths.InverseLerp(directionFalloffAngle, directionConeAngle, Vector3.Angle((target.Position - Transform.Position).Normalized, Transform.Forward));

    public void ApplyPreset(DirectionalAudio preset)
    {
        (directionConeAngle, directionFalloffAngle) = (preset.directionConeAngle, preset.directionFalloffAngle);
        directionMinVolumeScale = preset.directionMinVolumeScale;
        (directionMinLowPassFreq, directionMaxLowPassFreq) = (preset.directionMinLowPassFreq, preset.directionMaxLowPassFreq);
        (isIndoors, occlusionMinFreq) = (preset.isIndoors, preset.occlusionMinFreq);
        // Set by the property, so that the status is looked up along with the data.
        IndoorOutdoorUniqueData = preset.indoorOutdoorUniqueData;
        Enabled = true;
    }

    private void SetVolumeScale(float volumeScale)
    {
        // OnFrame comes here each frame with a listener; an unchanged value skips the evaluation.
        if (volumeScale == volumeScaleHandle.value) return;

        volumeScaleHandle.value = volumeScale;
        audioSourceHelper.volumeScaleLens.Evaluate();
        audioSourceHelper.UpdateImplementationVolume();
    }

    /// <summary>
    /// Goes on whenever the helper plays, with or without a preset, so MusicManager switches it off
    /// again after Play where none is wanted.
    /// </summary>
    private void AudioSourceHelper_OnPlayStarted(AudioSourceHelper source, SoundClip clip) => Enabled = true;
    private void AudioSourceHelper_OnPlayFinished(AudioSourceHelper source, bool didComplete) => Enabled = false;
}
