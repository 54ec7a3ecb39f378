using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A box with a door and a bar: where the bar is left, the box shuts, and opens again with other bread in it.</summary>
public class BreadBoxController : Component
{
    [Authored] private GrabbableSlider slider;

    /// <summary>One for each snap of the bar.</summary>
    [Authored] private SceneObject[] collectionGroups = [];
    [Authored] private ClipPlayer doorAnimation;
    [Authored] private AnimationClip openAnimClip, closeAnimClip;
    [Authored] private SoundClip lockAudioClip;
    [Authored] private AudioSourceHelper barLoopingSound;

    private int targetIndex, currentIndex = -1;
    private bool isAnimating;

    protected override void OnEnabled()
    {
        slider.OnReleasedAtSnapIndex += Slider_OnReleasedAtSnapIndex;
        if (isAnimating) Start(Change()); // somebody left while the door moved
    }

    protected override void OnDisabled() => slider.OnReleasedAtSnapIndex -= Slider_OnReleasedAtSnapIndex;

    protected override void OnStarted()
    {
        foreach (var group in collectionGroups) group.SetActive(false);
        SetTargetIndex(slider.InitialSnapIndex);
    }

    private void Slider_OnReleasedAtSnapIndex(LimitedIndirectGrabbableController bar, int index) => SetTargetIndex(index);

    /// <summary>While the door moves, the last wish counts.</summary>
    public void SetTargetIndex(int index)
    {
        targetIndex = index;
        if (!isAnimating && targetIndex != currentIndex) Start(Change());
    }

    private IEnumerator Change()
    {
        isAnimating = true;
        do
        {
            float third = closeAnimClip.Length / 3f;
            MoveDoor(closeAnimClip, third);
            yield return Wait.Seconds(2f * third);

            barLoopingSound.FadeOutAndStop(CommonCurves.InverseEase, third);
            yield return Wait.Seconds(third / 3f);

            if (lockAudioClip != null && AudioManager.Instance) AudioManager.Instance.Play(lockAudioClip, barLoopingSound.Transform.Position, 1f, 1f);
            yield return Wait.Seconds(2f * third / 3f);

            if (currentIndex >= 0) collectionGroups[currentIndex].SetActive(false);
            currentIndex = targetIndex;
            collectionGroups[currentIndex].SetActive(true);
            third = openAnimClip.Length / 3f;
            MoveDoor(openAnimClip, third);
            yield return Wait.Seconds(2f * third);

            barLoopingSound.FadeOutAndStop(CommonCurves.InverseEase, third);
            yield return Wait.Seconds(third);
        }
        while (targetIndex != currentIndex);
        isAnimating = false;
    }

    private void MoveDoor(AnimationClip clip, float seconds)
    {
        if (doorAnimation != null) doorAnimation.Play(clip.Name);
        barLoopingSound.Play();
        barLoopingSound.ApplyVolumeCurve(CommonCurves.Ease, seconds);
    }
}
