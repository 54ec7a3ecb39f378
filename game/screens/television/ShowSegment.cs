/// <summary>A piece of a show: a picture, held while its sound plays.</summary>
public class ShowSegment
{
    [Authored] private SoundClip audioClip;
    [Authored] private Sprite sprite;

    public SoundClip AudioClip => audioClip;
    public Sprite Sprite => sprite;
}
