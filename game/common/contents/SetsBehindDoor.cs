using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Several sets of things, and room for one. Where the guest leaves its selector, the
/// door shuts, and opens again with another set behind it.</summary>
public abstract class SetsBehindDoor : Component, IPutsAside
{
    /// <summary>The door, if there is one.</summary>
    [Authored] private ClipPlayer doorAnimation;
    [Authored] private AnimationClip openAnimClip, closeAnimClip;
    [Authored] private SoundClip lockAudioClip;
    [Authored] private AudioSourceHelper barLoopingSound;

    private int targetIndex, currentIndex = -1;
    private Routine swap;

    protected abstract LimitedIndirectGrabbableController Selector { get; }

    /// <summary>One for each notch of the selector.</summary>
    protected abstract SceneObject[] Sets { get; }

    protected override void OnEnabled()
    {
        Selector.OnReleasedAtSnapIndex += Selector_OnReleasedAtSnapIndex;
        if (swap is not null) Show(targetIndex); // its place may have gone to sleep in the middle of it
    }

    protected override void OnDisabled() => Selector.OnReleasedAtSnapIndex -= Selector_OnReleasedAtSnapIndex;

    // A place starts as the guest arrives, who shouldn't have to wait for the first set.
    protected override void OnStarted() => Show(Math.Max(0, Selector.InitialSnapIndex));

    private void Selector_OnReleasedAtSnapIndex(LimitedIndirectGrabbableController selector, int index)
    {
        if (selector.IsBeingRestored) Show(index);
        else SetTargetIndex(index);
    }

    /// <summary>As if it had been there for long.</summary>
    private void Show(int index)
    {
        targetIndex = index;
        PutOut();
        if (doorAnimation == null) return;

        doorAnimation.Stop();
        doorAnimation.SetToNormalizedTimeAndSample(openAnimClip, 1f);
    }

    private void PutOut()
    {
        currentIndex = targetIndex;
        for (int i = 0; i < Sets.Length; i++) Sets[i].SetActive(i == currentIndex);
    }

    /// <summary>While the door moves, the last wish counts.</summary>
    public void SetTargetIndex(int index)
    {
        targetIndex = index;
        if (targetIndex != currentIndex) StartOnce(ref swap, Swap());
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

            if (lockAudioClip != null) AudioManager.Instance?.Play(lockAudioClip, barLoopingSound.Transform.Position);
            yield return Wait.Seconds(2f * third / 3f);

            PutOut();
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
