using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A tape that is labelled with a song.</summary>
public class CassetteTape : PropertyItem
{
    [Authored] private AttachPoint cassetteAttach;
    [Authored] private Text label;
    [Authored] private GrabbableItem grabbable;

    public AttachPoint CassetteAttach => cassetteAttach;
    public Text Label => label;
    public GrabbableItem Grabbable => grabbable;
    public MusicSongInfoData SongData { get; private set; }

    public void SetSongData(MusicSongInfoData song)
    {
        SongData = song;
        label.Value = song.SongName;
    }
}
