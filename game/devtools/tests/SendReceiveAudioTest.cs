/*
 * Each push of the button flips one flag, and Play brings the tint, the effects and the sounds in
 * line with it; enabling the component begins from the stopped state.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A button that is green while its sounds play and are sent on, and red otherwise.</summary>
public class SendReceiveAudioTest : Component
{
    [Authored] private PushableButton startButton;
    [Authored] private MeshRenderer buttonRenderer;
    [Authored] private AudioSourceHelper[] audioSourceHelpers = [];
    [Authored] private RouteAudio_Out[] sendEffect = [];

    private bool isPlaying;

    protected override void OnEnabled()
    {
        startButton.OnButtonPushed += Toggle;
        Play(false);
    }

    protected override void OnDisabled() => startButton.OnButtonPushed -= Toggle;

    private void Toggle(PushableButton button) => Play(!isPlaying);

    private void Play(bool plays)
    {
        isPlaying = plays;
        buttonRenderer.Tint = plays ? Color.Green : Color.Red;
        // All effects are switched before any source, so they are already on when the first sound
        // starts.
        foreach (var effect in sendEffect) effect.Enabled = plays;
        foreach (var source in audioSourceHelpers)
            if (plays) source.Play();
            else source.Stop();
    }
}
