using QuillfenVR.Audio;

/// <summary>Sends the sound of the source beside it to the channel of its mixer group, and silences the source itself unless told to let it through.</summary>
public class RouteAudio_Out : OnAudioFilterReadBase
{
    [Authored] private bool _passThrough;
    [Authored] private bool _initOnAwake;

    /// <summary>Off, it neither sends nor silences.</summary>
    public bool DSPEnabled = true;

    private float[] _buffer;

    public bool PassThrough { get => _passThrough; set => _passThrough = value; }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (_initOnAwake) Initialize();
    }

    /// <summary>Finds the channel of the group that the source plays into now. True when that group has none of its own.</summary>
    public bool Initialize()
    {
        if (_audioSourceHelper == null) _audioSourceHelper = Get<AudioSourceHelper>();
        _buffer = RouteAudioManager.GetOutputBuffer(_audioSourceHelper.EngineAudioSource.Output, out string channelName);
        return channelName == RouteAudioManager.DefaultName;
    }

    protected override void OnSamples(Span<float> samples, int channels)
    {
        if (_buffer is null || !DSPEnabled) return;

        for (int i = 0; i < Math.Min(samples.Length, _buffer.Length); i++) _buffer[i] += samples[i];
        if (!_passThrough) samples.Clear();
    }
}
