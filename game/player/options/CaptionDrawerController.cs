using QuillfenVR;

/// <summary>A drawer that lifts what it holds as one pulls it open, and lays it down again.</summary>
public class CaptionDrawerController : Component
{
    [Authored] private GrabbableSlider slider;
    [Authored] private ClipPlayer myAnimation;
    [Authored] private AnimationClip playWhenActivated;
    [Authored] private float closeSpeed = 2f;

    /// <summary>Nobody sees them in a closed drawer.</summary>
    [Authored] private SceneObject[] deactivateWhenLowerLocked = [];

    public ClipPlayer Animation => myAnimation;

    protected override void OnEnabled()
    {
        slider.OnSliderActivated += Slider_OnSliderActivated;
        slider.OnSliderDeactivated += Slider_OnSliderDeactivated;
        slider.OnLowerLocked += Slider_OnLowerLocked;
        slider.OnLowerUnlocked += Slider_OnLowerUnlocked;
        if (slider.IsLowerLocked) Show(false); // it has shut as its place fell asleep
    }

    protected override void OnDisabled()
    {
        slider.OnSliderActivated -= Slider_OnSliderActivated;
        slider.OnSliderDeactivated -= Slider_OnSliderDeactivated;
        slider.OnLowerLocked -= Slider_OnLowerLocked;
        slider.OnLowerUnlocked -= Slider_OnLowerUnlocked;
    }

    // Half way it turns round. The time of a pose that is held counts on.
    private float Progress(float otherwise) =>
        myAnimation.IsPlayingClip(playWhenActivated.Name) ? Maths.Clamp01(myAnimation[playWhenActivated.Name].NormalizedTime) : otherwise;

    private void Slider_OnSliderActivated(GrabbableSlider drawer) => myAnimation.PlayForwards(playWhenActivated, Progress(0f));
    private void Slider_OnSliderDeactivated(GrabbableSlider drawer) => myAnimation.PlayBackwards(playWhenActivated, Progress(1f), closeSpeed);
    private void Slider_OnLowerLocked(GrabbableSlider drawer, bool isInitial) => Show(false);
    private void Slider_OnLowerUnlocked(GrabbableSlider drawer) => Show(true);

    private void Show(bool isShown)
    {
        foreach (var thing in deactivateWhenLowerLocked) thing.SetActive(isShown);
    }
}
