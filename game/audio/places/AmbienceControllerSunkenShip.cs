using QuillfenVR.Audio;

/// <summary>The groans of the wreck, never from their beginning.</summary>
public class AmbienceControllerSunkenShip : Component
{
    [Authored] private AudioSourceHelper[] ambienceAudioSources = [];

    protected override void OnEnabled()
    {
        foreach (var source in ambienceAudioSources)
        {
            source.Play();
            source.PlayFromAnywhere();
        }
    }
}
