/*
 * Keeps a saved copy of the hat given to the bot and puts it back on when it is missing.
 * WaitForBotToExist looks for the bot, listens to its costume and hat events and asks for the
 * first replacement; loading and costume changes ask for more. SaveHat and HatLeft set or clear
 * hasBeenGivenHat and giftedHat together, and WaitFrameAndReplace acts on them.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Remembers the hat that a guest gave to the shop's host, who wears it whatever else is put on and whenever the guest comes back.</summary>
public class MountainShopBotPersistenceController : PropertyItem
{
    private const float TimeBetweenLooks = 0.1f;

    [Authored] private UniqueObjectData mountainShopBotUOD;

    [SaveAndLoad] private bool hasBeenGivenHat;
    [SaveAndLoad] private WorldItemState giftedHat;
    private Bot bot;
    private Routine replaceRoutine;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Start(WaitForBotToExist());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (bot is not null)
        {
            bot.OnChangedCostume -= ShopBotChangedCostume;
            bot.HatAttachPoint.OnChildDetached -= HatLeft;
        }
        bot = null;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // If the bot has not been found yet, WaitForBotToExist asks for the hat once it is.
        if (bot != null) ReplaceHatWithSerializedItem();
    }

    private IEnumerator WaitForBotToExist()
    {
        while ((bot = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(mountainShopBotUOD)) == null)
            yield return Wait.Seconds(TimeBetweenLooks);

        bot.OnChangedCostume += ShopBotChangedCostume;
        bot.HatAttachPoint.OnChildDetached += HatLeft;
        ReplaceHatWithSerializedItem();
    }

    private void ShopBotChangedCostume(Bot changed) => ReplaceHatWithSerializedItem();

    public void SaveHat(AttachItem hat)
    {
        (hasBeenGivenHat, giftedHat) = (true, hat.WorldItem.BuildWorldItemState(representsInstance: false));
        StateChanged();
    }

    /// <summary>Whoever has it back gets no second one. One that vanishes, with a costume or its place, is still his.</summary>
    private void HatLeft(AttachPoint head, Attachment attachment)
    {
        if (bot.SceneObject.IsDoomed || attachment.ChildItem is { IsBeingDestroyed: true } or { SceneObject.IsDoomed: true }) return;

        (hasBeenGivenHat, giftedHat) = (false, null);
        StateChanged();
    }

    /// <summary>
    /// Requests made while one is pending fall together into a single run. The finally block clears
    /// the field so that later ones can start again.
    /// </summary>
    private void ReplaceHatWithSerializedItem() => replaceRoutine ??= Start(WaitFrameAndReplace());

    private IEnumerator WaitFrameAndReplace()
    {
        try
        {
            yield return null;

            // Tested only after the frame's wait, since the bot or the gift may have gone
            // meanwhile. A gift already on the head is left there.
            if (bot == null || !hasBeenGivenHat || bot.Outfit.HasGift(BotCostumeSlotType.Hat)) yield break;

            // The costume's hat makes room first. HatLeft passes over items that are being
            // destroyed, so this does not wipe the saved gift.
            bot.RemoveCostumePiecesFromSlot(null, BotCostumeSlotType.Hat, BotCostumeRemovalMethod.Destroy);
            if (giftedHat.InstantiateItemFromSerializedInfo() is not { } hat) yield break;

            hat.GetPropertyItem<AttachItem>().ForceAttachTo(bot.HatAttachPoint, playEffects: false, mute: true);
            bot.ForceUpdateReplica();
        }
        finally
        {
            replaceRoutine = null;
        }
    }
}
