/// <summary>A box whose lid opens and closes by itself.</summary>
public class TackleBoxController : Component
{
    [Authored] private ClipPlayer openAnimation;
    [Authored] private AnimationClip openClip, closeClip;

    public void OpenBox() => Play(openClip);
    public void CloseBox() => Play(closeClip);

    private void Play(AnimationClip clip)
    {
        if (openAnimation[clip.Name] is null) openAnimation.AddClip(clip);
        openAnimation.Play(clip.Name);
    }
}
