using QuillfenVR;
using QuillfenVR.Audio;

// What clips can call at a moment of theirs.

/// <summary>Moves a point, and lets it grow or shrink with what hangs there.</summary>
public class AnimEvent_DLCTubeTweens : Component
{
    [Authored] private AttachPoint attachPoint;
    [Authored] private Vector3 targetLocalPos;
    [Authored] private Vector3 targetScale = Vector3.One;
    [Authored] private float duration = 0.33f;

    public void TweenScale()
    {
        attachPoint.Transform.StopTweens();
        attachPoint.Transform.ScaleTo(targetScale, duration).Ease(Easing.SineOut);
    }

    public void SetLocalPosition() => attachPoint.Transform.LocalPosition = targetLocalPos;
}

public class AnimEvent_PlayAnimation : Component
{
    // In pairs.
    [Authored] private ClipPlayer[] anims = [];
    [Authored] private AnimationClip[] clips = [];

    public void PlayAnimation(int index)
    {
        anims[index].Clip = clips[index];
        anims[index].Play();
    }
}

public class AnimEvent_PlaySound : Component
{
    [Authored] private SoundClip clip;
    [Authored] private Transform location;

    public void PlaySound() => AudioManager.Instance.Play(clip, location);
}
