using QuillfenVR.Teleportation;

/// <summary>The station that speaks of the very place where one listens.</summary>
public class LocalLocalRadioData : Asset
{
    /// <summary>What it has to say in one zone.</summary>
    public class LocalRadio
    {
        public SoundClip stationClip;
        public string channelInfo = "";
        public TeleportZoneData zoneData;
    }

    [Authored] private string channelNumber = "";
    [Authored] private LocalRadio[] localRadios = [];

    /// <summary>For all other zones.</summary>
    [Authored] private LocalRadio fallbackRadio = new();

    /// <summary>Is heard once, before anything else.</summary>
    [Authored] private SoundClip introClip;

    /// <summary>Zones that hear what another one hears.</summary>
    [Authored] private TeleportZoneData[] fakeHikingZones = [];
    [Authored] private TeleportZoneData hikingHomeZone;

    public LocalRadio FallbackRadio => fallbackRadio;
    public string ChannelNumber => channelNumber;
    public SoundClip IntroClip => introClip;

    public LocalRadio GetLocalRadioData(TeleportZoneData zone)
    {
        if (zone == null) Log.Error("trying to get local area to a null zone.", this);
        if (fakeHikingZones.Contains(zone)) zone = hikingHomeZone;
        return Array.FindLast(localRadios, r => r.zoneData == zone) ?? fallbackRadio;
    }
}
