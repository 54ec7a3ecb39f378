using System.Collections;

namespace QuillfenVR;

/// <summary>Plays a clip and tells when it has ended.</summary>
public class AnimationWithCompleteEvent : Component
{
    [Authored] private ClipPlayer anim;

    public event Action<AnimationWithCompleteEvent> OnFinished;

    /// <summary>Each call is answered, also when the next one comes before the end.</summary>
    public void Play()
    {
        anim.Play();
        Start(WaitAndFinish());
    }

    protected override void OnCreated()
    {
        if (anim == null) anim = Get<ClipPlayer>();
    }

    private IEnumerator WaitAndFinish()
    {
        yield return Wait.Seconds(anim.Clip.Length);
        OnFinished?.Invoke(this);
    }
}
