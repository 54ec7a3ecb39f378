/*
 * Carries out brain effects that concern the encyclopedia program on one computer. ShowDealPage
 * and the question about an entry complete their effect at once. The waiting methods all go
 * through Wait, which registers a callback that listens for printed items and completes the effect
 * when one fits.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Computer;

/// <summary>Lets brains ask the encyclopedia, and wait for what is printed from it.</summary>
public class BrainControlledModule_DLCEncyclopedia : BrainControlledModule
{
    [Authored] private ComputerOS computerOS;

    private ComputerProgram_Encyclopedia encyclopediaProgram;

    /// <summary>
    /// Inactive objects are searched too, so the program is found even while it isn't showing. The
    /// other methods that use it rely on this having run.
    /// </summary>
    protected override void OnStarted() => encyclopediaProgram = computerOS.GetBelow<ComputerProgram_Encyclopedia>(includeInactive: true);

    public void ShowDealPage(BrainEffectInstance requestingEffect)
    {
        encyclopediaProgram.ShowDealPage();
        Complete(requestingEffect);
    }

    [BrainEffectOutcomes("True", "False")]
    public void DoesEncyclopediaContainEntryWID(BrainEffectInstance requestingEffect, WorldItemData wid)
    {
        var encyclopedia = EncyclopediaManager.Instance;
        if (!encyclopedia) Log.Info("<color=yellow>EncylopediaManager.Instance is null!</color>");
        // Without a manager the answer is "False", so the brain still goes on. Both strings must
        // match the outcomes named in the attribute.
        Complete(requestingEffect, encyclopedia && encyclopedia.ContainsEntry(wid) ? "True" : "False");
    }

    /// <summary>
    /// With neither kind nor conditions, the next printed item will do.
    /// </summary>
    public void WaitForCreatedAnyItem(BrainEffectInstance requestingEffect) => Wait(requestingEffect, null, null);

    /// <summary>Without the desired state it waits for ever.</summary>
    public void WaitForCreatedItem(BrainEffectInstance requestingEffect, WorldItemData wid, bool desiredState) =>
        Wait(requestingEffect, wid, null, desiredState);

    /// <summary>
    /// The single condition is wrapped in a list, so that Wait has one form to handle.
    /// </summary>
    public void WaitForCreatedItemWithCondition(BrainEffectInstance requestingEffect, WorldItemData wid, PropertyItemCondition condition) =>
        Wait(requestingEffect, wid, new(condition));
    public void WaitForCreatedAnyItemWithCondition(BrainEffectInstance requestingEffect, PropertyItemCondition condition) =>
        Wait(requestingEffect, null, new(condition));
    public void WaitForCreatedItemWithConditionList(BrainEffectInstance requestingEffect, WorldItemData wid, PropertyItemConditionParameterList conditions) =>
        Wait(requestingEffect, wid, conditions);
    public void WaitForCreatedAnyItemWithConditionList(BrainEffectInstance requestingEffect, PropertyItemConditionParameterList conditions) =>
        Wait(requestingEffect, null, conditions);

    /// <summary>
    /// A null wid or null conditions leave that test out, and desiredState counts only together
    /// with a wid. If a wid is given and another kind is printed, the wait goes on.
    /// </summary>
    private void Wait(BrainEffectInstance effect, WorldItemData wid, PropertyItemConditionParameterList conditions, bool desiredState = true) =>
        RegisterCallback(new BrainCallback_EncyclopediaPrintedItem(effect, AutoUnregisterCallbackAndComplete, encyclopediaProgram, wid, desiredState, conditions));
}
