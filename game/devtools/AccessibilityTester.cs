using QuillfenVR.Audio;

/// <summary>For developers: with both shift keys held, the left control key lets all hosts speak
/// through a flanger, to hear whether they can still be understood.</summary>
public class AccessibilityTester : Component
{
    private const string Dry = "BotVOFlangeDry", Wet = "BotVOFlangeWet";

    private bool accessibilityMode;

    protected override void OnFrame()
    {
        if (!Input.Keys[Key.LeftControl].WentDown || !Input.Keys[Key.LeftShift].IsDown || !Input.Keys[Key.RightShift].IsDown) return;

        accessibilityMode = !accessibilityMode;
        var mixer = AudioManager.Instance.MixerSettings.SpatializerMixer;
        mixer.Set(Dry, accessibilityMode ? 0f : 100f);
        mixer.Set(Wet, accessibilityMode ? 50f : 0f);
    }
}
