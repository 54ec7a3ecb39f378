/*
 * Starts all listed sources together when enabled, waits startDelay seconds in a coroutine, and
 * then has each fade out over fadeTime seconds, so the fades run side by side.
 */
using System.Collections;
using QuillfenVR.Audio;

/// <summary>Lets sounds begin together, and end together softly.</summary>
public class AudioFadingTest : Component
{
    [Authored] private AudioSourceHelper[] audioSourceHelpers = [];

    // Seconds.
    [Authored] private float startDelay = 2f, fadeTime = 3f;

    protected override void OnEnabled() => Start(PlayAndFade());

    private IEnumerator PlayAndFade()
    {
        foreach (var source in audioSourceHelpers) source.Play();
        yield return Wait.Seconds(startDelay);
        foreach (var source in audioSourceHelpers) source.FadeOutAndStop(fadeTime);
    }
}
