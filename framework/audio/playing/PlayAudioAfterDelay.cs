using System.Collections;

namespace QuillfenVR.Audio;

/// <summary>Is heard once, some time after it comes into the world.</summary>
public class PlayAudioAfterDelay : Component
{
    [Authored] private AudioSourceHelper source;
    [Authored] private float delay = 1f;

    protected override void OnEnabled() => Start(PlayLater());

    private IEnumerator PlayLater()
    {
        yield return Wait.Seconds(delay);

        source.Play();
        Destroy(this);
    }
}
