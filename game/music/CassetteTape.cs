/*
 * Keeps the song of a tape and shows its name on the label. The song is saved with the item but
 * the label's text is not, so it is written again after loading.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>A tape that is labelled with a song.</summary>
public class CassetteTape : PropertyItem
{
    [Authored] private AttachPoint cassetteAttach;
    [Authored] private Text label;
    [Authored] private GrabbableItem grabbable;

    public AttachPoint CassetteAttach => cassetteAttach;
    public Text Label => label;
    public GrabbableItem Grabbable => grabbable;
    [SaveAndLoad] public MusicSongInfoData SongData { get; private set; }

    public void SetSongData(MusicSongInfoData song)
    {
        SongData = song;
        label.Value = song.SongName;
        StateChanged();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // A tape saved before it got a song keeps its label as it is.
        if (SongData != null) label.Value = SongData.SongName;
    }
}
