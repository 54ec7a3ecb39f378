using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Waits until the encyclopedia prints an item: of a kind, if one is given, and of which all conditions are true.</summary>
public class BrainCallback_EncyclopediaPrintedItem : BrainCallback
{
    public BrainCallback_EncyclopediaPrintedItem(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete,
        ComputerProgram_Encyclopedia encyclopedia, WorldItemData wid, bool desiredState, PropertyItemConditionParameterList condition) : base(effect, complete) =>
        Listen<Action<ComputerProgram_Encyclopedia, WorldItem>>(
            (_, item) => FinishIf((wid == null || (item.Data == wid && desiredState)) && (condition is null || condition.Evaluate(item))),
            h => encyclopedia.OnCreatedCollectionItem += h, h => encyclopedia.OnCreatedCollectionItem -= h);
}
