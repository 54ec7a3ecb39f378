/*
 * Holds the reverb values of a room and writes them into the mixers. Write puts each field under a
 * fixed parameter name that the mixers have to know. LoadReverbPreset takes the given preset or
 * else the default, writes it to the spatializer mixer and, while reverb is routed, to a second
 * mixer too, then remembers it so that loading it again does no work. ReloadCurrrentPreset clears
 * that memory and takes the same path.
 */
namespace QuillfenVR.Audio;

/// <summary>How a room sounds. Levels are hundredths of a decibel, times seconds, frequencies Hz.</summary>
public class ReverbPreset : Asset
{
    [Authored] private float dryLevel;
    [Authored] private float room = -10000f;
    [Authored] private float roomHF;
    [Authored] private float decayTime = 1f;
    [Authored] private float decayHFRatio = 0.5f;
    [Authored] private float reflections = -10000f;
    [Authored] private float reflectDelay;
    [Authored] private float reverb;
    [Authored] private float reverbDelay = 0.04f;
    [Authored] private float diffusion = 100f;
    [Authored] private float density = 100f;
    [Authored] private float hfReference = 5000f;
    [Authored] private float roomLF;
    [Authored] private float lfReference = 250f;

    public void Write(Mixer mixer)
    {
        mixer.Set(ReverbManager.DryLevel, dryLevel);
        mixer.Set("RRoom", room);
        mixer.Set("RRoomHF", roomHF);
        mixer.Set("RDecayTime", decayTime);
        mixer.Set("RDecayHFRatio", decayHFRatio);
        mixer.Set("RReflections", reflections);
        mixer.Set("RReflectDelay", reflectDelay);
        mixer.Set("RReverb", reverb);
        mixer.Set("RReverbDelay", reverbDelay);
        mixer.Set("RDiffusion", diffusion);
        mixer.Set("RDensity", density);
        mixer.Set("RHFReference", hfReference);
        mixer.Set("RRoomLF", roomLF);
        mixer.Set("RLFReference", lfReference);
    }
}

/// <summary>Puts everything that is heard into one room or another.</summary>
public static class ReverbManager
{
    internal const string DryLevel = "RDryLevel";
    /// <summary>
    /// That is -100 dB, as levels are hundredths of a decibel.
    /// </summary>
    private const float Silent = -10000f;

    private static readonly PerWorld<ReverbPreset> CurrentReverbPreset = new();

    /// <param name="preset">None for the usual room.</param>
    public static void LoadReverbPreset(ReverbPreset preset)
    {
        if (preset == CurrentReverbPreset.Value) return;

        var settings = AudioManager.Instance.MixerSettings;
        // The default is put in before the preset is remembered, so CurrentReverbPreset then holds
        // the default itself rather than null.
        if (preset == null) preset = settings.DefaultReverbPreset;
        if (preset == null) return;

        preset.Write(settings.SpatializerMixer);
        if (AudioManager.IsReverbRouted && settings.ReverbRoutedMixer != null)
        {
            // The sounds themselves come through the other mixer.
            preset.Write(settings.ReverbRoutedMixer);
            // Has to follow Write, which sets this same parameter from the preset and would bring
            // the dry sound back.
            settings.ReverbRoutedMixer.Set(DryLevel, Silent);
        }
        CurrentReverbPreset.Value = preset;
    }

    /// <summary>For one whose values have changed.</summary>
    public static void ReloadCurrrentPreset()
    {
        var current = CurrentReverbPreset.Value;
        // Otherwise LoadReverbPreset would take the preset for already loaded and return before
        // writing.
        CurrentReverbPreset.Value = null;
        LoadReverbPreset(current);
    }
}
