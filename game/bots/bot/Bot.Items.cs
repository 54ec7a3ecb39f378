/*
 * Gives a brain its verbs for items: things to look out for, waits and questions about what the
 * bot holds, and ways to take, make, give back, eat or pass on items. Many verbs are thin: they
 * fill in what their parameters leave open and meet in the private methods Want, WaitFor, Ask and
 * Clear, which call the inventory controller or ItemRequestSystem. An effect is completed at once
 * where the work is only handed over, and later, by a callback or the request system, where the
 * brain must wait. A null item kind or filter stands for no restriction by kind.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;
using RequestTypes = QuillfenVR.ItemRequestSystem.ItemRequestTypes;

// What a brain wants a bot to take, and what it does with it.
public partial class Bot
{
    /// <summary>
    /// How long GrabItem holds back its effect after the item is already in the inventory.
    /// </summary>
    private const float GrabSeconds = 1f;
    private const string StateByName = "Out of use, and says so in the log each time: take the verb that asks for a condition.";

    // ---- things to look out for: the bot takes them without anybody waiting ----

    public void ManuallyRegisterItemOfInterest(BrainEffectInstance effect, WorldItemData itemData, int priority = 0) => Want(effect, itemData, null, priority);
    /// <summary>
    /// Names no kind, so any item will do.
    /// </summary>
    public void ManuallyRegisterItemOfInterestAny(BrainEffectInstance effect, int priority = 0) => Want(effect, null, null, priority);

    /// <summary>
    /// The single condition is wrapped in a list, since Want takes lists only; a null list means no
    /// condition.
    /// </summary>
    public void ManuallyRegisterItemOfInterestWithCondition(BrainEffectInstance effect, WorldItemData itemData, PropertyItemCondition condition, int priority = 0) =>
        Want(effect, itemData, new(condition), priority);

    public void ManuallyRegisterItemOfInterestAnyWithCondition(BrainEffectInstance effect, PropertyItemCondition condition, int priority = 0) =>
        Want(effect, null, new(condition), priority);

    public void ManuallyRegisterItemOfInterestWithConditionList(
        BrainEffectInstance effect, WorldItemData itemData, PropertyItemConditionParameterList conditionList, int priority = 0) =>
        Want(effect, itemData, conditionList, priority);

    public void ManuallyRegisterItemOfInterestAnyWithConditionList(BrainEffectInstance effect, PropertyItemConditionParameterList conditionList, int priority = 0) =>
        Want(effect, null, conditionList, priority);

    /// <summary>
    /// The two names and the wanted answer go into a condition through State, together with the
    /// effect's cached extra data, or an empty set if there is no effect or no such data.
    /// </summary>
    [BrainEffectSettings(Comment = StateByName)]
    public void ManuallyRegisterItemOfInterestWithState(
        BrainEffectInstance effect, WorldItemData itemData, string propertyItemClassName, string propertyItemFunctionName, bool desiredState = true, int priority = 0) =>
        Want(effect, itemData, State(effect, propertyItemClassName, propertyItemFunctionName, desiredState), priority);

    [BrainEffectSettings(Comment = StateByName)]
    public void ManuallyRegisterItemOfInterestAnyWithState(
        BrainEffectInstance effect, string propertyItemClassName, string propertyItemFunctionName, bool desiredState = true, int priority = 0) =>
        Want(effect, null, State(effect, propertyItemClassName, propertyItemFunctionName, desiredState), priority);

    /// <summary>
    /// The brain goes on as soon as the request is registered, whether or not such an item ever
    /// comes. To hold the brain until the bot has the item, take one of the waits below.
    /// </summary>
    private void Want(BrainEffectInstance effect, WorldItemData kind, PropertyItemConditionParameterList conditions, int priority)
    {
        // Marked as manual, which is the mark that ClearManuallyAddedItemsOfInterest goes by, and
        // open to items that are there already.
        inventoryController.RegisterRequest(kind, conditions, includeExisting: true, wasManuallyRegistered: true, priority);
        Complete(effect);
    }

    /// <summary>A condition whose class and query are given by name.</summary>
    private static PropertyItemConditionParameterList State(BrainEffectInstance effect, string className, string functionName, bool desiredState) =>
        new(new PropertyItemCondition(className, functionName, desiredState, effect?.CachedExtraData ?? []));

    public void ClearManuallyAddedItemsOfInterest(BrainEffectInstance effect) => ClearManuallyAddedItemsOfInterestFiltered(effect, null);

    public void ClearManuallyAddedItemsOfInterestFiltered(BrainEffectInstance effect, WorldItemData filterItemData)
    {
        // Meant for the requests that Want makes; the waits make theirs through ItemRequestSystem.
        inventoryController.ClearManuallyRegisteredRequests(filterItemData);
        Complete(effect);
    }

    // ---- waits, and questions ----

    public void WaitForHasItem(BrainEffectInstance effect, WorldItemData itemData, int quantity = 1, bool includePreExisting = true, int priority = 0) =>
        WaitFor(effect, itemData, null, quantity, includePreExisting, priority);

    /// <summary>
    /// No outcome is chosen here: the effect goes along to ItemRequestSystem, and the outcome has
    /// to come from there.
    /// </summary>
    [BrainEffectOutcomes("itemWasDesired", "itemWasUndesired")]
    public void WaitForHasAnyItem(BrainEffectInstance effect, int quantity = 1, bool includePreExisting = true, int priority = 0) =>
        WaitFor(effect, null, null, quantity, includePreExisting, priority);

    public void WaitForHasItemWithCondition(
        BrainEffectInstance effect, WorldItemData itemData, PropertyItemCondition condition, int quantity = 1, bool includePreExisting = true, int priority = 0) =>
        WaitFor(effect, itemData, new(condition), quantity, includePreExisting, priority);

    [BrainEffectOutcomes("itemWasDesired", "itemWasUndesired")]
    public void WaitForHasAnyItemWithCondition(BrainEffectInstance effect, PropertyItemCondition condition, int quantity = 1, bool includePreExisting = true, int priority = 0) =>
        WaitFor(effect, null, new(condition), quantity, includePreExisting, priority);

    public void WaitForHasItemWithConditionList(
        BrainEffectInstance effect, WorldItemData itemData, PropertyItemConditionParameterList conditionList, int quantity = 1, bool includePreExisting = true, int priority = 0) =>
        WaitFor(effect, itemData, conditionList, quantity, includePreExisting, priority);

    [BrainEffectOutcomes("itemWasDesired", "itemWasUndesired")]
    public void WaitForHasAnyItemWithConditionList(
        BrainEffectInstance effect, PropertyItemConditionParameterList conditionList, int quantity = 1, bool includePreExisting = true, int priority = 0) =>
        WaitFor(effect, null, conditionList, quantity, includePreExisting, priority);

    [BrainEffectSettings(Comment = StateByName)]
    public void WaitForHasItemWithState(BrainEffectInstance effect, WorldItemData itemData, string propertyItemClassName, string propertyItemFunctionName,
        bool desiredState = true, int quantity = 1, bool includePreExisting = true, int priority = 0) =>
        WaitFor(effect, itemData, State(effect, propertyItemClassName, propertyItemFunctionName, desiredState), quantity, includePreExisting, priority);

    [BrainEffectOutcomes("itemWasDesired", "itemWasUndesired")]
    [BrainEffectSettings(Comment = StateByName)]
    public void WaitForHasAnyItemWithState(BrainEffectInstance effect, string propertyItemClassName, string propertyItemFunctionName,
        bool desiredState = true, int quantity = 1, bool includePreExisting = true, int priority = 0) =>
        WaitFor(effect, null, State(effect, propertyItemClassName, propertyItemFunctionName, desiredState), quantity, includePreExisting, priority);

    /// <summary>
    /// Doesn't complete the effect but hands it to ItemRequestSystem together with the request.
    /// includePreExisting goes in twice, as the type of request and as a flag, and the two must
    /// agree. With quantity 2 and false, the type is WaitUntilObtainedFreshInstance, so the bot is
    /// to get two new ones, whatever it holds already.
    /// </summary>
    private void WaitFor(BrainEffectInstance effect, WorldItemData kind, PropertyItemConditionParameterList conditions, int quantity, bool includePreExisting, int priority) =>
        ItemRequestSystem.InternalProcessBrainItemRequest(effect, this, inventoryController, kind, conditions, quantity,
            includePreExisting ? RequestTypes.WaitUntilObtainedOrAlreadyContains : RequestTypes.WaitUntilObtainedFreshInstance, includePreExisting, priority);

    /// <summary>
    /// Ask gives back a bool that is dropped here; the brain gets its answer as an outcome, through
    /// the effect.
    /// </summary>
    [BrainEffectOutcomes("true", "false")]
    public void IfHasItem(BrainEffectInstance effect, WorldItemData itemData, int quantity = 1, int priority = 0) => Ask(effect, itemData, null, quantity);

    [BrainEffectOutcomes("true", "false")]
    public void IfHasAnyItem(BrainEffectInstance effect, int quantity = 1, int priority = 0) => Ask(effect, null, null, quantity);

    [BrainEffectOutcomes("true", "false")]
    public void IfHasItemWithCondition(BrainEffectInstance effect, WorldItemData itemData, PropertyItemCondition condition, int quantity = 1, int priority = 0) =>
        Ask(effect, itemData, new(condition), quantity);

    [BrainEffectOutcomes("true", "false")]
    public void IfHasAnyItemWithCondition(BrainEffectInstance effect, PropertyItemCondition condition, int quantity = 1, int priority = 0) =>
        Ask(effect, null, new(condition), quantity);

    [BrainEffectOutcomes("true", "false")]
    public void IfHasItemWithConditionList(
        BrainEffectInstance effect, WorldItemData itemData, PropertyItemConditionParameterList conditionList, int quantity = 1, int priority = 0) =>
        Ask(effect, itemData, conditionList, quantity);

    [BrainEffectOutcomes("true", "false")]
    public void IfHasAnyItemWithConditionList(BrainEffectInstance effect, PropertyItemConditionParameterList conditionList, int quantity = 1, int priority = 0) =>
        Ask(effect, null, conditionList, quantity);

    [BrainEffectOutcomes("true", "false")]
    [BrainEffectSettings(Comment = StateByName)]
    public void IfHasItemWithState(BrainEffectInstance effect, WorldItemData itemData, string propertyItemClassName, string propertyItemFunctionName,
        bool desiredState = true, int quantity = 1, int priority = 0) =>
        Ask(effect, itemData, State(effect, propertyItemClassName, propertyItemFunctionName, desiredState), quantity);

    [BrainEffectOutcomes("true", "false")]
    [BrainEffectSettings(Comment = StateByName)]
    public void IfHasAnyItemWithState(
        BrainEffectInstance effect, string propertyItemClassName, string propertyItemFunctionName, bool desiredState = true, int quantity = 1, int priority = 0) =>
        Ask(effect, null, State(effect, propertyItemClassName, propertyItemFunctionName, desiredState), quantity);

    /// <summary>
    /// For code rather than brains: with no effect to carry an outcome, the answer is the return
    /// value.
    /// </summary>
    public bool CheckIfHasItem(WorldItemData item, int quantity = 1, PropertyItemCondition condition = null) => Ask(null, item, new(condition), quantity);

    /// <summary>
    /// Answers within the call, since this type of request only looks at what is held now. The
    /// request system gives back a number, of which only 1 counts as yes.
    /// </summary>
    private bool Ask(BrainEffectInstance effect, WorldItemData kind, PropertyItemConditionParameterList conditions, int quantity) =>
        ItemRequestSystem.InternalProcessBrainItemRequest(effect, this, inventoryController, kind, conditions, quantity, RequestTypes.CheckIfCurrentlyContains, true, 0) == 1;

    public void WaitForHasNumberInInventory(BrainEffectInstance effect, int targetCount)
    {
        // The count must match exactly: with a target of 2, a bot that holds three doesn't
        // complete here and goes on to wait.
        if (inventoryController.CurrentInventory.Count == targetCount) Complete(effect);
        else RegisterCallback(new BrainCallback_BotInventoryCount(effect, AutoUnregisterCallbackAndComplete, inventoryController, targetCount));
    }

    /// <summary>
    /// Makes no check of its own first, unlike WaitForHasNumberInInventory; the callback alone
    /// decides when the state is reached.
    /// </summary>
    public void WaitForInventoryState(BrainEffectInstance effect, BrainCallback_BotInventoryState.States state) =>
        RegisterCallback(new BrainCallback_BotInventoryState(effect, AutoUnregisterCallbackAndComplete, inventoryController, state));

    // ---- how far the bot reaches ----

    public void ChangeInventoryLocalPosition(BrainEffectInstance effect, Vector3 localPos)
    {
        inventoryController.SetTakeItemLocalPosition(localPos);
        Complete(effect);
    }

    public void ChangeItemOfInterestRadiusMultiplier(BrainEffectInstance effect, ItemOfInterestTypes type, float radiusMultiplier = 1f)
    {
        // Each test leaves out the one case that isn't meant: Sight changes only the sight,
        // Inventory only the inventory, and any other value both.
        if (type != ItemOfInterestTypes.Sight) inventoryController.SetRadiusMultiplier(radiusMultiplier);
        if (type != ItemOfInterestTypes.Inventory) sightController.SetRadiusMultiplier(radiusMultiplier);
        Complete(effect);
    }

    public void ChangeSpecificInventoryRadiusMultiplier(BrainEffectInstance effect, InterestRadiusTypes type, float radiusMultiplier = 1f)
    {
        // OnlyRegardingHeldItems skips the thrown radius, OnlyRegardingThrownItems skips the held
        // one, and any other value sets both.
        if (type != InterestRadiusTypes.OnlyRegardingThrownItems) inventoryController.SetTakeItemHeldRadiusMultiplier(radiusMultiplier);
        if (type != InterestRadiusTypes.OnlyRegardingHeldItems) inventoryController.SetTakeItemThrownRadiusMultiplier(radiusMultiplier);
        Complete(effect);
    }

    // ---- taking and making ----

    public void GrabItem(BrainEffectInstance effect, UniqueObjectData objectID)
    {
        // An inactive bot doesn't even look. That, an object that isn't found and one that is no
        // WorldItem all end in completing the effect at once.
        var found = SceneObject.ActiveInHierarchy ? UniqueObjectManager.Instance.GetObjectByUniqueObjectData(objectID) : null;
        if (found != null && found.TryGet(out WorldItem item))
        {
            // Taken right away; only the brain waits for GrabSeconds, so other code may find the
            // item in the inventory before the effect completes.
            inventoryController.AddItemToInventory(item);
            CompleteAfter(effect, GrabSeconds);
        }
        else Complete(effect);
    }

    public void SpawnPrefabIntoInventory(BrainEffectInstance effect, SceneObject prefab)
    {
        var place = inventoryController.InventoryLocation;
        // Made at the inventory's own place and under the transient scene root, then entered with
        // AddOwn, not with AddItemToInventory as a grabbed item is.
        inventoryController.AddOwn(SpawnUtils.SpawnFromTemplate<WorldItem>(prefab, place.Position, place.Rotation, this.GetTransientSceneRoot()));
        Complete(effect);
    }

    public void EjectPrefab(BrainEffectInstance effect, SceneObject prefab, EjectionMethodInfo ejectionMethod)
    {
        inventoryController.SpawnPrefabAndEject(prefab, ejectionMethod);
        Complete(effect);
    }

    /// <summary>Hands the player a memory. A bot that isn't there can't: the memory counts at once.</summary>
    public void EjectMemoryTrophy(BrainEffectInstance effect, GoalData associatedGoal, EjectionMethodInfo ejectionMethod)
    {
        // Made even for an inactive bot, because the other branch asks the trophy itself to
        // complete the memory. TidewickWatchManager must be there by now.
        var trophy = SpawnUtils.SpawnFromTemplate(TidewickWatchManager.Instance.MemoryTrophyPrefab, Transform.Position, Transform.Rotation, this.GetTransientSceneRoot());
        // The goal goes in before the branch, so that the trophy has it both when it is thrown and
        // when it is completed by force.
        trophy.SetGoalData(associatedGoal);
        if (SceneObject.ActiveInHierarchy)
        {
            inventoryController.EjectItem(trophy.Get<WorldItem>(), ejectionMethod);
            inventoryController.SpawnPrefabToEjectEffect();
        }
        else trophy.ForceCompletionIfNeeded();
        Complete(effect);
    }

    /// <summary>Wraps what the bot got last.</summary>
    public void ConvertRecentInventoryItemToGiftbox(BrainEffectInstance effect, GiftBoxController giftBoxPrefab, OneShotEffect oneShotFX = null)
    {
        inventoryController.WrapNewest(giftBoxPrefab, oneShotFX);
        Complete(effect);
    }

    /// <summary>
    /// The bool from UnwrapNewest picks one of the two declared outcomes, so the brain can branch
    /// on the result.
    /// </summary>
    [BrainEffectOutcomes("HasGift", "Empty")]
    public void OpenRecentInventoryItemGiftBox(BrainEffectInstance effect, OneShotEffect oneShotFX = null) =>
        Complete(effect, inventoryController.UnwrapNewest(oneShotFX) ? "HasGift" : "Empty");

    // ---- giving back ----

    public void EjectInventory(BrainEffectInstance effect, EjectionMethodInfo ejectionMethod) => EjectInventoryFiltered(effect, null, ejectionMethod);

    /// <summary>
    /// EjectInventory comes here with a null filter. The effect completes when the ejection has
    /// been ordered; nothing here waits for the items to come out.
    /// </summary>
    public void EjectInventoryFiltered(BrainEffectInstance effect, WorldItemData itemFilter, EjectionMethodInfo ejectionMethod)
    {
        inventoryController.EjectInventory(ejectionMethod, itemFilter);
        Complete(effect);
    }

    /// <summary>
    /// numberOfItems limits how many go, the newest first; by default it is just the last one.
    /// </summary>
    public void EjectInventoryRecentItems(BrainEffectInstance effect, EjectionMethodInfo ejectionMethod, int numberOfItems = 1) =>
        EjectInventoryRecentItemsFiltered(effect, null, ejectionMethod, numberOfItems);

    public void EjectInventoryRecentItemsFiltered(BrainEffectInstance effect, WorldItemData itemFilter, EjectionMethodInfo ejectionMethod, int numberOfItems = 1)
    {
        inventoryController.EjectInventoryRecentFirst(ejectionMethod, numberOfItems, itemFilter);
        Complete(effect);
    }

    public void CancelHeldOutItems(BrainEffectInstance effect, bool alsoCancelFlyouts = true, bool destroyItems = false)
    {
        inventoryController.CancelHeldOutItems(alsoCancelFlyouts, destroyItems);
        Complete(effect);
    }

    // ---- using up, and giving on ----

    public void ClearInventory(BrainEffectInstance effect) => Clear(effect);
    public void ClearInventoryFiltered(BrainEffectInstance effect, WorldItemData itemFilter) => Clear(effect, itemFilter);

    /// <summary>
    /// Clear takes a single condition, while State builds a list. That list is made from exactly
    /// one condition, so its first entry is the whole of it.
    /// </summary>
    [BrainEffectSettings(Comment = StateByName)]
    public void ClearInventoryFilteredByItemAndState(
        BrainEffectInstance effect, WorldItemData itemFilter, string propertyItemClassName, string propertyItemFunctionName, bool desiredState = true) =>
        Clear(effect, itemFilter, State(effect, propertyItemClassName, propertyItemFunctionName, desiredState).Conditions[0]);

    [BrainEffectSettings(Comment = StateByName)]
    public void ClearInventoryFilteredByState(BrainEffectInstance effect, string propertyItemClassName, string propertyItemFunctionName, bool desiredState = true) =>
        ClearInventoryFilteredByItemAndState(effect, null, propertyItemClassName, propertyItemFunctionName, desiredState);

    public void ClearInventoryFilteredByItemAndCondition(BrainEffectInstance effect, WorldItemData itemFilter, PropertyItemCondition condition) =>
        Clear(effect, itemFilter, condition);
    public void ClearInventoryFilteredByCondition(BrainEffectInstance effect, PropertyItemCondition condition) => Clear(effect, null, condition);
    /// <summary>
    /// When no limit is given, mostItems is the largest int, which in practice is no limit.
    /// </summary>
    public void ClearInventoryFilteredWithOneShot(BrainEffectInstance effect, WorldItemData itemFilter, OneShotEffect oneShotEffect, int mostItems = int.MaxValue) =>
        Clear(effect, itemFilter, null, oneShotEffect, null, mostItems);

    public void ClearInventoryFilteredWithOneShotAndAudioClip(
        BrainEffectInstance effect, WorldItemData itemFilter, OneShotEffect oneShotEffect, SoundClip audioClip, int mostItems = int.MaxValue) =>
        Clear(effect, itemFilter, null, oneShotEffect, audioClip, mostItems);

    /// <summary>
    /// What a verb doesn't name stays at its default: no kind, no condition, no effect, no sound,
    /// no limit. So ClearInventory asks for everything to go, and ClearInventoryFilteredWithOneShot
    /// with mostItems 3 for at most three of one kind, with an effect.
    /// </summary>
    private void Clear(
        BrainEffectInstance effect, WorldItemData kind = null, PropertyItemCondition condition = null,
        OneShotEffect vanish = null, SoundClip sound = null, int most = int.MaxValue)
    {
        inventoryController.ClearInventory(kind, condition, vanish, sound, most);
        Complete(effect);
    }

    public void TakeASingleBiteOfItem(BrainEffectInstance effect, WorldItemData itemFilter = null, SoundClip biteClip = null)
    {
        inventoryController.TakeABiteOfItem(itemFilter, biteClip);
        Complete(effect);
    }

    public void EatAllItemsInInventory(
        BrainEffectInstance effect,
        SoundClip biteClip = null,
        WorldItemData itemFilter = null,
        PropertyItemConditionParameterList conditionFilter = null)
    {
        // The eating below is a routine, which needs an active object, so here the items are used
        // up in one call and biteClip isn't passed on. The return keeps a callback from being
        // registered for an effect that is already completed.
        if (!SceneObject.ActiveInHierarchy)
        {
            inventoryController.EatUnseen(itemFilter, conditionFilter);
            Complete(effect);
            return;
        }
        // Waits first: with nothing to eat it is over at once.
        RegisterCallback(new BrainCallback_BotEatInventory(effect, AutoUnregisterCallbackAndComplete, inventoryController));
        // Nothing here waits for the routine to end. It is the callback registered above that
        // completes the effect, from what it learns of the inventory controller.
        Start(inventoryController.TryConsumeItemsInInventory(itemFilter, conditionFilter, biteClip));
    }

    /// <summary>All that can melt does, in the bot's hands.</summary>
    public void MeltAllItemsInInventory(BrainEffectInstance effect, WorldItemData itemFilter = null, bool instant = false)
    {
        inventoryController.MeltItems(itemFilter, instant);
        Complete(effect);
    }

    public void GiveInventoryToBot(BrainEffectInstance effect, UniqueObjectData targetBot) => GiveInventoryToBotWithFilter(effect, targetBot, null);

    public void GiveInventoryToBotWithFilter(BrainEffectInstance effect, UniqueObjectData targetBot, WorldItemData filter)
    {
        // Null when the object can't be found or has no Bot on it; then nothing is given and the
        // brain goes on.
        var target = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(targetBot);
        // Nothing is moved in this method: the callback gets both inventories and the filter, and
        // with them the giving and the completing. The other bot's private field is within reach
        // because it belongs to the same class.
        if (target != null)
            RegisterCallback(new BrainCallback_GiveInventory(effect, AutoUnregisterCallbackAndComplete, inventoryController, target.inventoryController, filter));
        else Complete(effect);
    }
}
