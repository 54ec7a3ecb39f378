using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>What all sounds of the game share: the mixer, the preset of sounds that name none, and how the platform plays them.</summary>
public class AudioMixerSettings : Asset
{
    public const string AssetName = "Sounds/AudioMixerSettings";
    private const string SNAPSHOT_NAME_SUFFIX = "Snapshot";

    [Authored] private Mixer spatializerMixer;
    [Authored] private AudioSourceHelper defaultPreset;
    [Authored] private AudioSourceHelper nonSpatializedPSVRPreset;
    [Authored] private Mixer reverbRoutedMixer;
    [Authored] private MixerSnapshot defaultSnapshot;
    [Authored] private MixerGroup defaultMixerGroup;
    [Authored] private ReverbPreset _defaultReverbPreset;
    [Authored] private QuillfenAudioImplementationLoader _audioImplementationLoader;

    public Mixer SpatializerMixer => spatializerMixer;
    public AudioSourceHelper DefaultPreset => defaultPreset;
    public AudioSourceHelper PSVR2DPreset => nonSpatializedPSVRPreset;
    public Mixer ReverbRoutedMixer => reverbRoutedMixer;
    public MixerGroup DefaultMixerGroup => defaultMixerGroup;
    public ReverbPreset DefaultReverbPreset => _defaultReverbPreset;
    public QuillfenAudioImplementationLoader AudioImplementationLoader => _audioImplementationLoader;

    public void SetSnapshotBySceneName(string sceneName) => SetNewSnapshotByName(sceneName + SNAPSHOT_NAME_SUFFIX);

    /// <summary>Switches the main mixer at once; to the default snapshot when it has none of this name.</summary>
    public void SetNewSnapshotByName(string snapshotName)
    {
        if (spatializerMixer == null) return;

        var snapshot = spatializerMixer.FindSnapshot(snapshotName);
        if (snapshot == null)
        {
            Log.Error($"Missing snapshot for scene:{snapshotName}");
            snapshot = defaultSnapshot;
        }
        if (snapshot != null) snapshot.Apply();
    }
}
