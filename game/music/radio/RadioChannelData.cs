/// <summary>A station that is on the air all the time, whether somebody listens or not.</summary>
public class RadioChannelData : Asset
{
    [Authored] private SoundClip stationAudioClip;
    [Authored] private string channelNumber = "", channelInfo = "";

    /// <summary>In a backpack it is received only in this scene; one of the museum's reaches every scene.</summary>
    [Authored] private string availableAtScene = Scenes.TRAVEL_MUSEUM;

    public SoundClip StationAudioClip => stationAudioClip;
    public string ChannelNumber => channelNumber;
    public string ChannelInfo => channelInfo;

    public bool IsStationAvailableHere(string scene) => availableAtScene == Scenes.TRAVEL_MUSEUM || availableAtScene == scene;
}
