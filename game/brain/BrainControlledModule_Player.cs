using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains wait for what the player holds.</summary>
[BrainModuleSettings(PreviewPrefix = "Player")]
public class BrainControlledModule_Player : BrainControlledModule
{
    public void WaitForHoldingItemWithCondition(BrainEffectInstance effect, WorldItemData heldItemData, PropertyItemCondition condition) =>
        WaitForHolding(effect, heldItemData, new(condition));

    public void WaitForHoldingAnyItemWithCondition(BrainEffectInstance effect, PropertyItemCondition condition) =>
        WaitForHolding(effect, null, new(condition));

    public void WaitForHoldingItemWithConditionList(BrainEffectInstance effect, WorldItemData heldItemData, PropertyItemConditionParameterList condition) =>
        WaitForHolding(effect, heldItemData, condition);

    public void WaitForHoldingAnyItemWithConditionList(BrainEffectInstance effect, PropertyItemConditionParameterList conditionList) =>
        WaitForHolding(effect, null, conditionList);

    private void WaitForHolding(BrainEffectInstance effect, WorldItemData kind, PropertyItemConditionParameterList condition)
    {
        foreach (var hand in QuillfenVRStorage.Instance.MasterHMDAndInputController.Hands)
        {
            var held = hand.InteractionHandController.CurrGrabbedItem;
            if (held == null || (kind != null && held.WorldItem.Data != kind) || !condition.Evaluate(held.WorldItem)) continue;

            Complete(effect);
            return;
        }
        RegisterCallback(new BrainCallback_HeldItem(effect, AutoUnregisterCallbackAndComplete, condition, kind));
    }
}
