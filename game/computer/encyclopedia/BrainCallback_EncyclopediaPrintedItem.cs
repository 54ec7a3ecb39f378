using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Waits until the encyclopedia prints an item: of a kind, if one is given, and of which all conditions are true.</summary>
public class BrainCallback_EncyclopediaPrintedItem : BrainCallback
{
    private readonly ComputerProgram_Encyclopedia encyclopedia;
    private readonly WorldItemData wid;
    private readonly bool desiredState;
    private readonly PropertyItemConditionParameterList condition;

    public BrainCallback_EncyclopediaPrintedItem(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete,
        ComputerProgram_Encyclopedia encyclopedia, WorldItemData wid, bool desiredState, PropertyItemConditionParameterList condition) : base(effect, complete)
    {
        (this.encyclopedia, this.wid, this.desiredState, this.condition) = (encyclopedia, wid, desiredState, condition);
        encyclopedia.OnCreatedCollectionItem += ItemCreated;
    }

    public override void Cancel(bool beingDestroyed) => encyclopedia.OnCreatedCollectionItem -= ItemCreated;

    private void ItemCreated(ComputerProgram_Encyclopedia program, WorldItem item)
    {
        bool isWanted = wid == null || (item.Data == wid && desiredState);
        if (isWanted && (condition is null || condition.Evaluate(item))) Finish();
    }
}
