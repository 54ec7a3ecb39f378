using System.Collections;

/// <summary>A programme that goes on from one sound to the next, until somebody switches over.</summary>
public abstract class ShowVirodidevContentController : VirodidevContentController
{
    [Authored] private VirodidevContentID contentId;

    public override VirodidevContentID ContentID => contentId;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Start(PlayShow());
    }

    protected abstract IEnumerator PlayShow();

    protected IEnumerator Play(SoundClip clip)
    {
        PlayAudio(clip, loop: false, 0);
        yield return Wait.Seconds(clip.Length);

        StopAudio(clip, 0);
    }
}
