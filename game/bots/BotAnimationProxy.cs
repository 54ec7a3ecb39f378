using QuillfenVR;

/// <summary>Plays a clip for a bot, which adds the movement to its own pose. Bots have them from a pool.</summary>
public class BotAnimationProxy : Component
{
    [Authored] private ClipPlayer anim;
    [Authored] private Transform animatingTransform;

    private bool isPlaying;

    /// <summary>With the local position and rotation at the end.</summary>
    public event Action<BotAnimationProxy, Vector3, Quaternion> OnPlayCompleted;

    public ClipPlayer Animation => anim;
    public Transform AnimatingTransform => animatingTransform;
    public AnimationClip CurrentClip { get; private set; }

    public float PlaybackTime => isPlaying ? anim[CurrentClip.Name].Time : 0f;
    public float Length => isPlaying ? CurrentClip.Length : 0f;

    public void Play(AnimationClip clip)
    {
        CurrentClip = clip;
        anim.AddClip(clip);
        anim.Play(clip.Name);
        isPlaying = true;
        TimeManager.Invoke(Complete, clip.Length);
    }

    public void Complete()
    {
        isPlaying = false;
        RemoveClip();
        OnPlayCompleted?.Invoke(this, animatingTransform.LocalPosition, animatingTransform.LocalRotation);
    }

    public void Cancel()
    {
        isPlaying = false;
        if (CurrentClip == null) return;

        TimeManager.CancelInvoke(Complete);
        RemoveClip();
    }

    private void RemoveClip()
    {
        anim.RemoveClip(CurrentClip);
        CurrentClip = null;
    }
}
