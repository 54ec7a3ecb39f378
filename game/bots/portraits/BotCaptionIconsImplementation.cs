using AddressableHandler;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Finds the picture that captions show of a host.</summary>
public class BotCaptionIconsImplementation : CaptionIconImplementation
{
    [Authored] private CaptionSourceToIconMapData captionSourceToIconMapData;

    /// <summary>For hosts without a picture of their own, whose costume tells how they look.</summary>
    [Authored] private BotCostumePieceToIconDataReference botCostumePieceToIconDataReference = new();

    /// <summary>Costumes that have a picture of their own.</summary>
    [Authored] private BotCostumeToIconData botCostumeToIconData;

    private BotCostumePieceToIconData costumePieces;

    public override Sprite GetCaptionSpriteFromSpeakerSource(WorldItemData worldItemData)
    {
        if (worldItemData == null) return null;
        if (captionSourceToIconMapData != null && captionSourceToIconMapData.TryGetIconFromWID(worldItemData, out var icon)) return icon;

        return BotManager.Instance && BotManager.Instance.TryGetActiveBotFromWID(worldItemData, out var bot) ? bot.BotCaptionIcon : null;
    }

    public Sprite GetCaptionSpriteFromRandomCostume(BotCostumeData costume)
    {
        if (botCostumeToIconData != null && botCostumeToIconData.TryGetIconFromCostume(costume, out var drawn)) return drawn;

        LoadDLCResources(); // the first dressed host elsewhere needs them, too
        return costumePieces == null ? null : costumePieces.GetIconFromRandomCostumeInformation(costume);
    }

    /// <summary>At work each guest comes in other clothes: their pictures are there before the first one speaks.</summary>
    public void LoadDLCResources()
    {
        if (costumePieces == null && botCostumePieceToIconDataReference.RuntimeKeyIsValid)
            costumePieces = Assets.Load<BotCostumePieceToIconData>(botCostumePieceToIconDataReference.Key);
    }

    public void UnloadDLCResources() => costumePieces = null;
}

/// <summary>Names the pictures of what hosts wear.</summary>
public class BotCostumePieceToIconDataReference : AssetReference<BotCostumePieceToIconData>;
