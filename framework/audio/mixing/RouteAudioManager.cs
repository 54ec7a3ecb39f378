/*
 * Carries sound from many sources to one receiver per channel by way of a shared buffer.
 * GetOutputBuffer makes a channel when it is first asked for: it stores the buffer, spawns a
 * receiver from the template and hands the same array to both sides. Senders add their samples to
 * that array, and RouteAudio_In copies them out and empties it on each call of OnSamples. The
 * array must therefore never be swapped for another once it is given out.
 */
namespace QuillfenVR.Audio;

/// <summary>Which mixer groups are heard through receivers of their own, and how loudly.</summary>
public class RouteAudioSettingsData : Asset
{
    public struct GroupToVolumeMultiplier
    {
        public MixerGroup Group;
        public float Volume;
    }

    [Authored] private SoundSource _receiverBase;
    [Authored] private MixerGroup[] uniqueAudioMixerGroups = [];
    [Authored] private MixerGroup spatializedMixer;
    [Authored] private MixerGroup _nonSpatializedMixer;
    [Authored] private List<GroupToVolumeMultiplier> _routedGroupVolumeMultiplier = [];

    /// <summary>A template that carries a <see cref="RouteAudio_In"/>.</summary>
    public SoundSource ReceiverBase => _receiverBase;
    public MixerGroup[] UniqueAudioMixerGroups => uniqueAudioMixerGroups;
    public MixerGroup SpatializedMixer => spatializedMixer;
    public MixerGroup NonSpatializedMixer => _nonSpatializedMixer;

    public float GetVolumeMultiplierOfMixerGroup(MixerGroup group)
    {
        // The index tells a group that isn't listed, which gets 1, from one that is listed with
        // volume 0. If a group is listed twice, the first entry counts.
        int place = _routedGroupVolumeMultiplier.FindIndex(m => m.Group == group);
        return place < 0 ? 1f : _routedGroupVolumeMultiplier[place].Volume;
    }
}

/// <summary>Channels through which sources are heard elsewhere: senders add their sound to a channel's buffer, and its one receiver plays that.</summary>
public static class RouteAudioManager
{
    public const string DefaultName = "Default";
    private const string SettingsName = "Sounds/RouteAudioSettings";

    private sealed class Routes
    {
        public readonly Dictionary<string, float[]> ChannelBufferIndex = [];
        public readonly RouteAudioSettingsData Settings = Assets.Load<RouteAudioSettingsData>(SettingsName);
        public readonly Transform Parent = new SceneObject(nameof(RouteAudioManager)).Transform;

        public Routes() => World.Current.Scenes.Keep(Parent.SceneObject);
    }

    private static readonly PerWorld<Routes> Current = new(static () => new Routes());

    public static RouteAudioSettingsData Settings => Current.Value.Settings;
    public static IReadOnlyDictionary<string, float[]> ChannelBufferIndex => Current.Value.ChannelBufferIndex;

    /// <summary>The buffer of a group's channel: one block of interleaved stereo. Groups without a channel share one.</summary>
    public static float[] GetOutputBuffer(MixerGroup mixerGroup, out string channelName)
    {
        var routes = Current.Value;
        bool isRouted = mixerGroup != null && routes.Settings.UniqueAudioMixerGroups.Contains(mixerGroup);
        // Channels are found by name, so listed groups of the same name share one. A listed group
        // "Doors" gets the channel "Doors"; null or an unlisted group gets "Default".
        channelName = isRouted ? mixerGroup.Name : DefaultName;
        if (routes.ChannelBufferIndex.TryGetValue(channelName, out float[] buffer)) return buffer;

        // Two floats for each frame, left and right: a block of 512 frames would need 1024.
        routes.ChannelBufferIndex[channelName] = buffer = new float[SoundWorld.BlockLength * 2];
        var receiver = SpawnUtils.SpawnFromTemplate(routes.Settings.ReceiverBase, parent: routes.Parent);
        receiver.Name = $"AudioReceiver_{channelName}";
        // The shared receiver keeps the output of its template, since it serves no single group.
        if (isRouted) receiver.Output = mixerGroup;
        receiver.Get<RouteAudio_In>().Initialize(channelName, buffer);
        return buffer;
    }
}

/// <summary>Plays what the senders of its channel have sent.</summary>
public class RouteAudio_In : SoundFilter
{
    [Authored] private SoundSource _audioSource;

    private float[] _buffer;

    protected override bool HearsOthers => true;

    public void Initialize(string channelName, float[] buffer)
    {
        // Set before Play, because OnSamples leaves the samples alone while there is no buffer.
        _buffer = buffer;
        _audioSource.Clip = SoundClip.Streamed($"{channelName}_stream", SoundWorld.Rate, 2, SoundWorld.Rate);
        _audioSource.Play();
    }

    protected override void OnSamples(Span<float> samples, int channels)
    {
        if (_buffer is null) return;

        var sent = _buffer.AsSpan(0, Math.Min(samples.Length, _buffer.Length));
        sent.CopyTo(samples);
        // Senders add to what is there, so without this each block would pile up on the last. What
        // they add after this point waits for the next call.
        sent.Clear();
    }
}
