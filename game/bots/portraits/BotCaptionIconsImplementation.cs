using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Finds the picture that captions show of a host.</summary>
public class BotCaptionIconsImplementation : CaptionIconImplementation
{
    [Authored] private CaptionSourceToIconMapData captionSourceToIconMapData;

    /// <summary>For hosts without a picture of their own, whose costume tells how they look.</summary>
    [Authored] private BotCostumePieceToIconData botCostumePieceToIconData;

    public override Sprite GetCaptionSpriteFromSpeakerSource(WorldItemData worldItemData)
    {
        if (worldItemData == null) return null;
        if (captionSourceToIconMapData != null && captionSourceToIconMapData.TryGetIconFromWID(worldItemData, out var icon)) return icon;

        return BotManager.Instance && BotManager.Instance.TryGetActiveBotFromWID(worldItemData, out var bot) ? bot.BotCaptionIcon : null;
    }

    public Sprite GetCaptionSpriteFromRandomCostume(BotCostumeData costume) =>
        botCostumePieceToIconData == null ? null : botCostumePieceToIconData.GetIconFromRandomCostumeInformation(costume);
}
