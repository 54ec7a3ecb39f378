/*
 * Mixes looping sources by one value from 0 to 1. SetNormalizedValue gives each layer its volume
 * and pitch from where the value lies in that layer's range, and starts or stops its loop.
 * FadeOutAndStopAllSounds lets the layers die away, and isFadingOut tells the next
 * SetNormalizedValue to cancel those fades on the layers it raises.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Loops that join in one after another as a value rises, as an engine that gathers speed.</summary>
public class MultiLayerSoundController : Component
{
    public class SoundLayerParam
    {
        public AudioSourceHelper loopAudioSource;

        /// <summary>The values at which it joins in, and is at its full.</summary>
        public MinMaxRangedFloat layerStartEnd = new(0f, 1f);
        public MinMaxRangedFloat pitchShiftRange = new(0.9f, 1.1f);
        public float maxVolume = 1f;
    }

    [Authored] private float normalizedValue;
    [Authored] private SoundLayerParam[] soundLayers = [];

    private bool isFadingOut;

    /// <summary>
    /// Stores the value without clamping it or touching the layers; SetNormalizedValue does both.
    /// </summary>
    public float EDITOR_NormalizedValue { get => normalizedValue; set => normalizedValue = value; }

    public void SetNormalizedValue(float value)
    {
        if (soundLayers.Length == 0) return;

        normalizedValue = Maths.Clamp01(value);
        foreach (var layer in soundLayers)
        {
            var source = layer.loopAudioSource;
            if (normalizedValue <= layer.layerStartEnd.minValue)
            {
                source.Stop();
                continue;
            }
            // A fade-out still running would compete with the volume set below.
            if (isFadingOut) source.StopAllCurves();
            // With a range of 0.25 to 0.75, a value of 0.5 gives a part of 0.5: half of maxVolume,
            // and pitch 1 for a shift of 0.9 to 1.1.
            float part = Maths.InverseLerp(layer.layerStartEnd.minValue, layer.layerStartEnd.maxValue, normalizedValue);
            source.VolumeScale = part * layer.maxVolume;
            source.PitchScale = Maths.Lerp(layer.pitchShiftRange.minValue, layer.pitchShiftRange.maxValue, part);
            if (!source.IsPlaying) source.Play();
        }
        isFadingOut = false;
    }

    public void FadeOutAndStopAllSounds(float fadeOutTime = 0.25f)
    {
        normalizedValue = 0f;
        foreach (var layer in soundLayers) layer.loopAudioSource.FadeOutAndStop(CommonCurves.InverseEase, fadeOutTime);
        isFadingOut = true;
        TimeManager.Invoke(SetIsFadeOutToFalse, fadeOutTime);
    }

    public void SetIsFadeOutToFalse() => isFadingOut = false;
}
