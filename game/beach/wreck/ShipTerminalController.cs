/*
 * Shows one error text with a sound, and hides it after two seconds.
 */
using System.Collections;
using QuillfenVR.Audio;

/// <summary>A small screen that says for a moment what is wrong.</summary>
public class ShipTerminalController : Component
{
    private const float SecondsShown = 2f;

    [Authored] private Text errorText;
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private SoundClip errorClip;

    private Routine showErrorCoroutine;

    public void ShowError(string text)
    {
        // If the first routine ran on, an error that came 1.5 seconds after it would be hidden
        // after only half a second.
        showErrorCoroutine?.Stop();
        showErrorCoroutine = Start(Show(text));
    }

    private IEnumerator Show(string text)
    {
        try
        {
            errorText.Value = text;
            errorText.SceneObject.SetActive(true);
            audioSource.Play(errorClip);
            yield return Wait.Seconds(SecondsShown);
        }
        finally
        {
            errorText.SceneObject.SetActive(false);
        }
    }
}
