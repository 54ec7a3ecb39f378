using System.Globalization;
using QuillfenVR.Audio;

/// <summary>What the sound tools tell of a source; they write it anew only when it has changed.</summary>
public readonly record struct SourceState(float Volume, float Pitch, float VolumeScale, float PitchScale, float Reach,
    bool IsLooping, bool IsPlaying, bool IsSpatialized, bool PlaysWhenEnabled, MixerGroup Output)
{
    public string OutputName => Output == null ? "NONE!!!" : Output.Name;

    public static SourceState Of(AudioSourceHelper source) => new(source.Volume, source.Pitch, source.VolumeScale, source.PitchScale, source.MaxDistance,
        source.Loop, source.IsPlaying, source.Spatialize, source.PlayOnEnable, source.EngineAudioSource.Output);

    public static string Number(float value) => value.ToString("0.##", CultureInfo.InvariantCulture);
    public static Color Light(bool isOn) => isOn ? Color.Green : Color.Red;
}
