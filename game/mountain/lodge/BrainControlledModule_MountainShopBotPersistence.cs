using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets the shop's brain keep the hat that its host has just been given, not one of a costume.</summary>
public class BrainControlledModule_MountainShopBotPersistence : BrainControlledModule
{
    [Authored] private UniqueObjectData botUOD;
    [Authored] private MountainShopBotPersistenceController persistenceController;

    public void SaveCurrentHat(BrainEffectInstance effect)
    {
        if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(botUOD) is { HatAttachPoint.FirstAttachedItem: { } hat } bot
            && bot.Outfit.HasGift(BotCostumeSlotType.Hat))
        {
            persistenceController.SaveHat(hat);
        }
        Complete(effect);
    }
}
