/*
 * Looks up a speaker's caption icon in an authored map, and gives null when the item, the map or
 * an entry for it is missing.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Finds the picture that captions show of a host.</summary>
public class BotCaptionIconsImplementation : CaptionIconImplementation
{
    [Authored] private CaptionSourceToIconMapData captionSourceToIconMapData;

    public override Sprite GetCaptionSpriteFromSpeakerSource(WorldItemData worldItemData) =>
        worldItemData != null && captionSourceToIconMapData != null && captionSourceToIconMapData.TryGetIconFromWID(worldItemData, out var icon) ? icon : null;
}
