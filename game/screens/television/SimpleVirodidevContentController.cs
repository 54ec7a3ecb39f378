/// <summary>A programme that is a single sound, with whatever moves in its scene.</summary>
public class SimpleVirodidevContentController : VirodidevContentController
{
    [Authored] private VirodidevContentID contentId;
    [Authored] private SoundClip audioToPlay;
    [Authored] private bool loopAudio;

    public override VirodidevContentID ContentID => contentId;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        PlayAudio(audioToPlay, loopAudio, 0);
    }
}
