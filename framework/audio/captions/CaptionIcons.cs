namespace QuillfenVR.Audio;

public interface ICaptionIconImplementation
{
    /// <summary>The picture of somebody who speaks; none for one who has none.</summary>
    Sprite GetCaptionSpriteFromSpeakerSource(WorldItemData worldItemData);
}

/// <summary>Gives captions the pictures of their speakers. The game knows those.</summary>
public abstract class CaptionIconImplementation : Asset, ICaptionIconImplementation
{
    public abstract Sprite GetCaptionSpriteFromSpeakerSource(WorldItemData worldItemData);
}

/// <summary>Pictures of speakers who always look the same.</summary>
[Content(Home = "Captions")]
public class CaptionSourceToIconMapData : Asset
{
    [Authored] private List<SpeakerIconPair> speakerIconPairs = [];

    public List<SpeakerIconPair> SpeakerIconPairs => speakerIconPairs;

    public bool TryGetIconFromWID(WorldItemData wid, out Sprite icon)
    {
        int place = speakerIconPairs.FindIndex(p => p.WorldItemData == wid);
        icon = place < 0 ? null : speakerIconPairs[place].Icon;
        return place >= 0;
    }
}

public struct SpeakerIconPair
{
    public WorldItemData WorldItemData;
    public Sprite Icon;
}
