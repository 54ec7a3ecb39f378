/// <summary>One section of a song on a record.</summary>
public class DJTrackData : Asset
{
    public SoundClip musicClip;
    public string[] chordData = [];
    public Color cassetteColor = Color.White;
    public Material material;
}
