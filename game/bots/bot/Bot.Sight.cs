/*
 * Tells the bot's sight controller which items to look out for, on behalf of brain effects.
 * Requests come in two sorts. The waiting verbs all go through WaitToNotice, which hands the
 * effect itself to ItemRequestSystem and doesn't complete it here. The manual verbs go through
 * WantToSee, which registers the request with the controller and completes the effect at once, so
 * the brain moves on while the bot keeps looking; the Clear verbs withdraw those requests. In both
 * sorts a null item kind stands for any item.
 */
using QuillfenVR;
using QuillfenVR.Brain;

// What a brain wants a bot to see.
public partial class Bot
{
    [Authored] private BotSightController sightController;

    public BotSightController SightController => sightController;

    // ---- waits until the player holds something up ----

    public void WaitForNoticedItem(BrainEffectInstance effect, WorldItemData itemData) => WaitToNotice(effect, itemData, null);
    public void WaitForNoticedItemWithCondition(BrainEffectInstance effect, WorldItemData itemData, PropertyItemCondition condition) =>
        WaitToNotice(effect, itemData, condition);

    /// <summary>
    /// State builds a condition list out of the two names, while WaitToNotice takes a single
    /// condition, so the first entry is picked out and wrapped again there. The list must therefore
    /// hold at least one condition.
    /// </summary>
    [BrainEffectSettings(Comment = StateByName)]
    public void WaitForNoticedItemWithState(
        BrainEffectInstance effect, WorldItemData itemData, string propertyItemClassName,
        string propertyItemFunctionName, bool desiredState = true) =>
        WaitToNotice(effect, itemData, State(effect, propertyItemClassName, propertyItemFunctionName, desiredState).Conditions[0]);

    /// <summary>
    /// Declares two outcomes for the brain, which the waiting verbs with a given kind do not have.
    /// </summary>
    [BrainEffectOutcomes("itemWasDesired", "itemWasUndesired")]
    public void WaitForNoticedAnyItem(BrainEffectInstance effect) => WaitToNotice(effect, null, null);

    [BrainEffectOutcomes("itemWasDesired", "itemWasUndesired")]
    public void WaitForNoticedAnyItemWithCondition(BrainEffectInstance effect, PropertyItemCondition condition) => WaitToNotice(effect, null, condition);

    [BrainEffectOutcomes("itemWasDesired", "itemWasUndesired")]
    [BrainEffectSettings(Comment = StateByName)]
    public void WaitForNoticedAnyItemWithState(BrainEffectInstance effect, string propertyItemClassName, string propertyItemFunctionName, bool desiredState = true) =>
        WaitToNotice(effect, null, State(effect, propertyItemClassName, propertyItemFunctionName, desiredState).Conditions[0]);

    /// <summary>
    /// Asks for one fresh instance and leaves out existing ones, so an item noticed earlier doesn't
    /// end the wait. A null condition is still wrapped in a list here, whereas WantToSee gets null
    /// for the whole list.
    /// </summary>
    private void WaitToNotice(BrainEffectInstance effect, WorldItemData kind, PropertyItemCondition condition) => ItemRequestSystem.InternalProcessBrainItemRequest(
        effect, this, sightController, kind, new(condition), quantity: 1, ItemRequestSystem.ItemRequestTypes.WaitUntilObtainedFreshInstance, includeExisting: false, priority: 0);

    // ---- things to look out for without a wait ----

    public void ManuallyRegisterSightItemOfInterest(BrainEffectInstance effect, WorldItemData itemData) => WantToSee(effect, itemData, null);
    public void ManuallyRegisterSightItemOfInterestAny(BrainEffectInstance effect) => WantToSee(effect, null, null);
    public void ManuallyRegisterSightItemOfInterestWithCondition(BrainEffectInstance effect, WorldItemData itemData, PropertyItemCondition condition) =>
        WantToSee(effect, itemData, new(condition));
    public void ManuallyRegisterSightItemOfInterestAnyWithCondition(BrainEffectInstance effect, PropertyItemCondition condition) =>
        WantToSee(effect, null, new(condition));

    [BrainEffectSettings(Comment = StateByName)]
    public void ManuallyRegisterSightItemOfInterestWithState(
        BrainEffectInstance effect, WorldItemData itemData, string propertyItemClassName, string propertyItemFunctionName, bool desiredState = true) =>
        WantToSee(effect, itemData, State(effect, propertyItemClassName, propertyItemFunctionName, desiredState));

    [BrainEffectSettings(Comment = StateByName)]
    public void ManuallyRegisterSightItemOfInterestAnyWithState(
        BrainEffectInstance effect, string propertyItemClassName, string propertyItemFunctionName, bool desiredState = true) =>
        WantToSee(effect, null, State(effect, propertyItemClassName, propertyItemFunctionName, desiredState));

    /// <summary>
    /// Unlike a wait, this includes existing items. The manual mark is what sets these requests
    /// apart when ClearManuallyRegisteredRequests runs, so waits keep theirs.
    /// </summary>
    private void WantToSee(BrainEffectInstance effect, WorldItemData kind, PropertyItemConditionParameterList conditions)
    {
        sightController.RegisterRequest(kind, conditions, includeExisting: true, wasManuallyRegistered: true, priority: 0);
        Complete(effect);
    }

    /// <summary>
    /// Passes null as the filter, which leaves no kind out.
    /// </summary>
    public void ClearManuallyAddedSightItemsOfInterest(BrainEffectInstance effect) => ClearManuallyAddedSightItemsOfInterestFiltered(effect, null);

    public void ClearManuallyAddedSightItemsOfInterestFiltered(BrainEffectInstance effect, WorldItemData filterItemData)
    {
        sightController.ClearManuallyRegisteredRequests(filterItemData);
        Complete(effect);
    }
}
