/*
 * Changes the player's look, removes hat and glasses, and lets a brain wait until a hand holds a
 * fitting item. The changes act on the player's rig and complete their effect in the same call.
 * The four public waits differ only in kind and conditions and meet in WaitForHolding, which
 * checks both hands first and registers a callback if neither fits.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains wait for what the player holds, and take off what the player wears.</summary>
[BrainModuleSettings(PreviewPrefix = "Player")]
public class BrainControlledModule_Player : BrainControlledModule
{
    private const string PLAYER_PREFS_AVATAR_INDEX = "AvatarIndex";

    /// <summary>Looks to try on, one after the other.</summary>
    [Authored] private AvatarCustomization[] defaultAvatarDatas = [];

    public void ApplyAvatarCustomizationData(BrainEffectInstance requestingEffect, AvatarCustomization avatarCustomizationData)
    {
        // A missing look is logged and the effect still completes, so the brain isn't held up.
        if (avatarCustomizationData == null)
            Log.Error(BuildDebugMessageWithStack(requestingEffect, "There is no look to apply", formatHeader: false), SceneObject);
        else Rig.Head.Avatar.ApplyCustomizationData(avatarCustomizationData.Data, saveChange: true);
        Complete(requestingEffect);
    }

    /// <summary>The next look in turn, also in the next game.</summary>
    public void ApplyRandomAvatarCustomizationData(BrainEffectInstance requestingEffect)
    {
        int index = Settings.GetInt(PLAYER_PREFS_AVATAR_INDEX);
        // The stored index may lie outside the present list, for instance after looks were
        // removed; the turn then starts again at the first.
        if (!MathUtils.IsIndexInRange(defaultAvatarDatas, index)) index = 0;
        // An empty list yields null here, which the called method logs. That method also completes
        // the effect, so it must not be completed again below.
        ApplyAvatarCustomizationData(requestingEffect, defaultAvatarDatas.ElementAtOrDefault(index));
        // With three looks, index 0 stores 1 and index 1 stores 2; after index 2 comes 3, which is
        // out of range, so 0 is stored.
        Settings.Set(PLAYER_PREFS_AVATAR_INDEX, MathUtils.IsIndexInRange(defaultAvatarDatas, index + 1) ? index + 1 : 0);
        Settings.Flush();
    }

    /// <summary>Hat and glasses are gone at the end of the frame.</summary>
    public void DestroyCostume(BrainEffectInstance requestingEffect)
    {
        if (Rig.Head.TryGet<PlayerPropertyItem>(out var player))
        {
            player.DestroyHat(immediate: false);
            player.DestroyGlasses(immediate: false);
        }
        Complete(requestingEffect);
    }

    /// <summary>
    /// A single condition is wrapped in a list, so that one check serves both forms.
    /// </summary>
    public void WaitForHoldingItemWithCondition(BrainEffectInstance effect, WorldItemData heldItemData, PropertyItemCondition condition) =>
        WaitForHolding(effect, heldItemData, new(condition));

    public void WaitForHoldingAnyItemWithCondition(BrainEffectInstance effect, PropertyItemCondition condition) =>
        WaitForHolding(effect, null, new(condition));

    public void WaitForHoldingItemWithConditionList(BrainEffectInstance effect, WorldItemData heldItemData, PropertyItemConditionParameterList condition) =>
        WaitForHolding(effect, heldItemData, condition);

    public void WaitForHoldingAnyItemWithConditionList(BrainEffectInstance effect, PropertyItemConditionParameterList conditionList) =>
        WaitForHolding(effect, null, conditionList);

    /// <summary>Without a kind any item counts, also one that is held already.</summary>
    private void WaitForHolding(BrainEffectInstance effect, WorldItemData kind, PropertyItemConditionParameterList condition)
    {
        foreach (var hand in Rig.Hands)
        {
            var held = hand.InteractionHandController.CurrGrabbedItem;
            // One item has to meet both kind and condition; two hands can't share them. The null
            // test must stay first, as the others read the held item.
            if (held == null || (kind != null && held.WorldItem.Data != kind) || !condition.Evaluate(held.WorldItem)) continue;

            Complete(effect);
            return;
        }
        RegisterCallback(new BrainCallback_HeldItem(effect, AutoUnregisterCallbackAndComplete, condition, kind));
    }
}
