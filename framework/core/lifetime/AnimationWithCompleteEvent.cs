namespace QuillfenVR;

/// <summary>Plays a clip and tells when it has ended.</summary>
public class AnimationWithCompleteEvent : Component
{
    [Authored] private ClipPlayer anim;

    // Not a routine for each: water sends up bubbles by the dozen.
    private readonly List<float> ends = [];

    public event Action<AnimationWithCompleteEvent> OnFinished;

    /// <summary>Each call is answered, also when the next one comes before the end.</summary>
    public void Play()
    {
        anim.Play();
        ends.Add(Time.Now + anim.Clip.Length);
    }

    protected override void OnCreated()
    {
        if (anim == null) anim = Get<ClipPlayer>();
    }

    protected override void OnFrame() => WaitAndFinish();
    protected override void OnDisabled() => ends.Clear();

    /// <summary>Whoever hears of it may switch this off.</summary>
    private void WaitAndFinish()
    {
        for (int i = 0; i < ends.Count; i++)
        {
            if (Time.Now < ends[i]) continue;

            ends.RemoveAt(i--);
            OnFinished?.Invoke(this);
        }
    }
}
