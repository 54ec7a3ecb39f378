using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>Makes a source softer on some platforms.</summary>
public class PlatformSpecificAudioSourceChanger : VRPlatformChecker
{
    [Authored] private AudioSourceHelper audioSourceHelper;

    /// <summary>A factor; below 0 changes nothing.</summary>
    [Authored] private float volume = -1f;

    protected override void OnCreated()
    {
        if (!IsInMask || volume < 0f) return;

        audioSourceHelper.volumeScaleLens.AddRequest(new LensRequest<float>(this, volume));
        audioSourceHelper.UpdateImplementationVolume();
    }
}
