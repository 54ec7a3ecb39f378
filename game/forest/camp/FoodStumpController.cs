using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A tree stump that changes its tools behind a closed door. Its lever says which it shows.</summary>
public class FoodStumpController : Component
{
    [Authored] private GrabbableHinge chooseHinge;

    /// <summary>One for each notch of the lever.</summary>
    [Authored] private SceneObject[] toolsets = [];

    /// <summary>The door, if there is one.</summary>
    [Authored] private ClipPlayer doorAnimation;
    [Authored] private AnimationClip openAnimClip, closeAnimClip;
    [Authored] private SoundClip lockAudioClip;
    [Authored] private AudioSourceHelper barLoopingSound;

    private int targetIndex, currentIndex = -1;
    private Routine swap;

    private bool isAnimating => swap is { IsRunning: true };

    protected override void OnEnabled()
    {
        chooseHinge.OnReleasedAtSnapIndex += ChooseHinge_OnReleasedAtSnapIndex;
        if (currentIndex >= 0) AnimateToTargetCollection(); // its place may have gone to sleep in the middle of it
    }

    protected override void OnDisabled() => chooseHinge.OnReleasedAtSnapIndex -= ChooseHinge_OnReleasedAtSnapIndex;

    protected override void OnStarted()
    {
        foreach (var tools in toolsets) tools.SetActive(false);
        SetTargetIndex(Math.Max(0, chooseHinge.CurrentSnapIndex));
    }

    private void ChooseHinge_OnReleasedAtSnapIndex(LimitedIndirectGrabbableController hinge, int index) => SetTargetIndex(index);

    public void SetTargetIndex(int index)
    {
        targetIndex = index;
        if (!isAnimating) AnimateToTargetCollection();
    }

    public void AnimateToTargetCollection()
    {
        if (targetIndex != currentIndex) swap = Start(Swap());
    }

    public void SetCurrentIndex(int index)
    {
        if (index == currentIndex) return;

        if (currentIndex >= 0) toolsets[currentIndex].SetActive(false);
        currentIndex = index;
        toolsets[index].SetActive(true);
    }

    private IEnumerator Swap()
    {
        while (targetIndex != currentIndex)
        {
            float third = closeAnimClip.Length / 3f;
            Move(closeAnimClip, third);
            yield return Wait.Seconds(2f * third);

            barLoopingSound.FadeOutAndStop(CommonCurves.InverseEase, third);
            yield return Wait.Seconds(third / 3f);

            AudioManager.Instance.Play(lockAudioClip, barLoopingSound.Transform.Position, 1f, 1f);
            yield return Wait.Seconds(2f * third / 3f);

            SetCurrentIndex(targetIndex);
            third = openAnimClip.Length / 3f;
            Move(openAnimClip, third);
            yield return Wait.Seconds(2f * third);

            barLoopingSound.FadeOutAndStop(CommonCurves.InverseEase, third);
            yield return Wait.Seconds(third);
        }
    }

    private void Move(AnimationClip clip, float seconds)
    {
        if (doorAnimation != null) doorAnimation.Play(clip.Name);
        barLoopingSound.Play();
        barLoopingSound.ApplyVolumeCurve(CommonCurves.Ease, seconds);
    }
}
