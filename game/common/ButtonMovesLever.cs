using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A button that moves something from one end of its way to the other, and back at the next push: an awning, a gate.</summary>
public class ButtonMovesLever : Component
{
    [Authored] private PushableButton button;
    [Authored] private LimitedIndirectGrabbableController lever;

    /// <summary>For the whole way.</summary>
    [Authored] private float seconds = 2f;
    [Authored] private SoundClip soundOnItsWay;

    private bool isBoundForUpperEnd;

    protected override void OnEnabled() => button.OnButtonPushed += Button_OnButtonPushed;
    protected override void OnDisabled() => button.OnButtonPushed -= Button_OnButtonPushed;

    /// <summary>On its way it turns round; otherwise it goes to the end that is farther away.</summary>
    private void Button_OnButtonPushed(PushableButton button)
    {
        isBoundForUpperEnd = lever.IsTweening ? !isBoundForUpperEnd : lever.NormalizedAxisValue < 0.5f;
        float target = isBoundForUpperEnd ? 1f : 0f, way = MathF.Abs(target - lever.NormalizedAxisValue);
        lever.TweenToNormalizedAxisValue(target, seconds * way, easeCurve: CommonCurves.Ease);
        DesktopPlayer.Show(Transform.Position); // what moves may be right overhead, and go away from there
        if (soundOnItsWay != null) AudioManager.Instance?.Play(soundOnItsWay, lever.Transform);
    }
}
