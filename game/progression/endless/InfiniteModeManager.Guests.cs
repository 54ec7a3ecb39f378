/*
 * Draws random looks and names for guests, and controls how much detail bots are shown in.
 * PrepareGuests runs once at the start: it fills the sequences that GetRandomBotCostumeData later
 * draws from, fixes the detail of chosen bots and hides all guests. ForceDetail can be switched on
 * and off afterwards.
 */
using QuillfenVR;

// Everybody comes in other clothes, and with a name to them.
public partial class InfiniteModeManager
{
    // Set in the template: the wardrobe.
    [Authored] private BotCostumePieceToIconData costumePieceData;
    [Authored] private BotCostumeScreenColorPaletteData screenColorPalette;
    [Authored] private BotNamesAndDescriptionsData randomBotNames;

    /// <summary>Always drawn in full detail.</summary>
    [Authored] private UniqueObjectData[] botUniquesToDisableReplica = [];

    private ElementSequence<AttachItem> glasses, hats;
    private ElementSequence<SceneObject> bodies;
    /// <summary>
    /// Filled last of the four. OnEnabled takes a value here as the sign that PrepareGuests has
    /// been through, and only then sends guests away.
    /// </summary>
    private ElementSequence<BotCostumeScreenColors> screenColors;

    /// <summary>Guests stay away until they are wanted.</summary>
    private void PrepareGuests()
    {
        glasses = new(WithNone(costumePieceData.GlassPairList));
        hats = new(WithNone(costumePieceData.HatPairList));
        bodies = new([.. costumePieceData.BodyPairList.Select(static b => b.Prefab)]);
        screenColors = new([.. screenColorPalette.ScreenColors]);

        foreach (var unique in botUniquesToDisableReplica)
        {
            // A bot that isn't found is passed over, and the rest are still prepared.
            if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(unique) is not { } bot) continue;

            bot.SetUseReplicaOptimization(false);
            bot.ForceUpdateReplica();
            ShowDetail(bot, high: true);
        }
        SendGuestsAway();
    }

    private void SendGuestsAway()
    {
        // Inactive ones are searched as well, so it does no harm to call this again.
        foreach (var guest in AllBelow<Bot>(includeInactive: true)) guest.SceneObject.SetActive(false);
    }

    /// <summary>To wear none of them is a choice, too.</summary>
    private static AttachItem[] WithNone(List<IconCostumePiecePair> pieces) =>
        [.. pieces.Select(static p => p.Prefab == null ? null : p.Prefab.Get<AttachItem>()), null];

    private static void ShowDetail(Bot bot, bool high)
    {
        foreach (var detail in bot.AllBelow<LODController>(includeInactive: true)) detail.OverrideLOD(high);
    }

    /// <summary>All bots, for pictures.</summary>
    public void ForceDetail(bool isForced)
    {
        foreach (var bot in BotManager.Instance.BotsInScene)
        {
            bot.SetUseReplicaOptimization(!isForced);
            bot.ForceUpdateReplica();
            // The listed bots keep the high detail that PrepareGuests gave them, so that ending
            // the pictures doesn't take it away.
            if (!botUniquesToDisableReplica.Contains(bot.UniqueObject.UniqueObjectData)) ShowDetail(bot, isForced);
        }
    }

    /// <summary>
    /// Needs PrepareGuests to have run. Glasses, hat, body and colours each come from a sequence of
    /// their own, and glasses or hat may be null, for none. The name is stored in the costume and
    /// also returned, so that the caller can put it on the guest.
    /// </summary>
    public BotCostumeData GetRandomBotCostumeData(out string name, out string description)
    {
        (name, description) = (randomBotNames.GetRandomName(), randomBotNames.GetRandomDescription());
        var costume = new BotCostumeData { Name = name };
        costume.Init(glasses.GetNext(), hats.GetNext(), [new CostumePiece(bodies.GetNext())], screenColors.GetNext());
        return costume;
    }
}
