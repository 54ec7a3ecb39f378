using QuillfenVR.Brain;

namespace QuillfenVR;

/// <summary>Base of what looks out for wanted items, as a bot's eyes or its bag. It works only while somebody wants something.</summary>
/// <remarks>A subclass reports each item that comes or goes, and says what is there now.</remarks>
public abstract class ItemRequestSystem : Component
{
    /// <summary>What a brain asks for.</summary>
    public enum ItemRequestTypes { WaitUntilObtainedOrAlreadyContains, WaitUntilObtainedFreshInstance, CheckIfCurrentlyContains }

    private readonly List<ItemRequest> activeItemRequests = [];
    private bool systemIsActive;

    /// <summary>Every item that comes or goes, wanted or not.</summary>
    public event Action<WorldItem> OnItemAdded, OnItemRemoved;
    public event Action<ItemRequestSystem, ItemRequest> OnRequestAdded, OnRequestRemoved;

    /// <summary>What is wanted now, in the order in which it was registered.</summary>
    public IReadOnlyList<ItemRequest> ActiveItemRequests => activeItemRequests;

    protected override void OnCreated() => InternalSetSystemActiveState(false, force: true, beingDestroyed: false);

    /// <summary>The items that are held or seen now.</summary>
    public virtual IReadOnlyList<WorldItem> GetCurrentContentsItems() => [];

    /// <summary>Starts or stops looking out.</summary>
    protected virtual void SetSystemActiveState(bool isActive) { }

    public ItemRequest RegisterRequest(WorldItemData kind, PropertyItemConditionParameterList condition, bool includeExisting, bool wasManuallyRegistered, int priority)
    {
        var request = new ItemRequest(kind, condition, includeExisting, wasManuallyRegistered, priority);
        // The brain of a host who wakes begins anew, and asks for the same again.
        if (wasManuallyRegistered
            && activeItemRequests.Find(r => r.WasManuallyRegistered && r.WorldItemData == kind && r.ToString() == request.ToString()) is { } known)
        {
            return known;
        }

        activeItemRequests.Add(request);
        InternalSetSystemActiveState(true, force: false, beingDestroyed: false);
        OnRequestAdded?.Invoke(this, request);
        return request;
    }

    public void UnregisterRequest(ItemRequest request, bool beingDestroyed)
    {
        if (!activeItemRequests.Remove(request)) return;

        if (activeItemRequests.Count == 0) InternalSetSystemActiveState(false, force: false, beingDestroyed);
        OnRequestRemoved?.Invoke(this, request);
    }

    /// <summary>Drops what code asked for, all of it or one kind. Brains keep their requests.</summary>
    public void ClearManuallyRegisteredRequests(WorldItemData kind = null)
    {
        foreach (var request in activeItemRequests.ToArray())
            if (request.WasManuallyRegistered && (kind == null || request.WorldItemData == kind)) UnregisterRequest(request, beingDestroyed: false);
    }

    /// <summary>Forced, it tells the subclass also what is no news.</summary>
    public void InternalSetSystemActiveState(bool isActive, bool force, bool beingDestroyed)
    {
        if (isActive == systemIsActive && !force) return;

        systemIsActive = isActive;
        if (!beingDestroyed) SetSystemActiveState(isActive);
    }

    public bool DoesAnyRequestWantSpecificItem(WorldItem item) => activeItemRequests.Exists(r => r.DoesItemMatch(item));

    protected void DoItemAddedEvent(WorldItem item)
    {
        OnItemAdded?.Invoke(item);
        foreach (var request in FindFirstInLine(item)) request.DoItemAddedEvent(item);
    }

    protected void DoItemRemovedEvent(WorldItem item)
    {
        OnItemRemoved?.Invoke(item);
        foreach (var request in FindFirstInLine(item)) request.DoItemRemovedEvent(item);
    }

    /// <summary>Requests of the highest priority that wants the item. Their listeners look for themselves whether it is for them.</summary>
    private ItemRequest[] FindFirstInLine(WorldItem item)
    {
        ItemRequest first = null;
        foreach (var request in activeItemRequests)
            if ((first is null || request.Priority > first.Priority) && request.DoesItemMatch(item)) first = request;
        return first is null ? [] : [.. activeItemRequests.Where(r => r.Priority == first.Priority)];
    }

    /// <summary>Answers a brain that asks for items, or lets it wait for them.</summary>
    /// <returns>1 or 0 for whether they are there, -1 for a wait.</returns>
    public static int InternalProcessBrainItemRequest(BrainEffectInstance effect, BrainControlledModule module, ItemRequestSystem system, WorldItemData kind,
        PropertyItemConditionParameterList condition, int quantity, ItemRequestTypes type, bool includeExisting, int priority)
    {
        if (type != ItemRequestTypes.CheckIfCurrentlyContains)
        {
            bool countsExisting = type == ItemRequestTypes.WaitUntilObtainedOrAlreadyContains;
            module.RegisterCallback(new BrainCallback_Inventory(effect, module.AutoUnregisterCallbackAndComplete, system, kind, condition, quantity, countsExisting, priority));
            return -1;
        }
        var request = new ItemRequest(kind, condition, includeExisting, wasManuallyRegistered: false, priority);
        bool isThere = system.GetCurrentContentsItems().Count(request.DoesItemMatch) >= quantity;
        module.Complete(effect, isThere ? "true" : "false");
        return isThere ? 1 : 0;
    }
}

/// <summary>Waits until so many wanted items have come. For a request of no particular kind the outcome tells whether others want the last one too.</summary>
public class BrainCallback_Inventory : BrainCallback
{
    private readonly ItemRequestSystem requestSystem;
    private readonly ItemRequest itemRequest;
    private readonly int quantity;
    private int gainedQuantity;

    public BrainCallback_Inventory(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, ItemRequestSystem system, WorldItemData kind,
        PropertyItemConditionParameterList condition, int quantity, bool includePreExisting, int priority) : base(effect, complete)
    {
        (requestSystem, this.quantity) = (system, quantity);
        itemRequest = system.RegisterRequest(kind, condition, includePreExisting, wasManuallyRegistered: false, priority);
        itemRequest.OnItemAdded += ItemAddedForRequest;
        itemRequest.OnItemRemoved += ItemRemovedForRequest;
    }

    public override void WasRegistered()
    {
        if (!itemRequest.IncludePreExistingItems) return;

        var there = requestSystem.GetCurrentContentsItems().Where(itemRequest.DoesItemMatch).ToArray();
        gainedQuantity = there.Length;
        CheckIfFinished(there.LastOrDefault());
    }

    public override void Cancel(bool beingDestroyed)
    {
        itemRequest.OnItemAdded -= ItemAddedForRequest;
        itemRequest.OnItemRemoved -= ItemRemovedForRequest;
        requestSystem.UnregisterRequest(itemRequest, beingDestroyed);
    }

    private void ItemAddedForRequest(WorldItem item)
    {
        if (itemRequest.DoesItemMatch(item)) gainedQuantity++;
        CheckIfFinished(item);
    }

    private void ItemRemovedForRequest(WorldItem item)
    {
        if (itemRequest.DoesItemMatch(item) && gainedQuantity > 0) gainedQuantity--;
    }

    private void CheckIfFinished(WorldItem latest)
    {
        if (gainedQuantity < quantity) return;

        Cancel(beingDestroyed: false); // this request no longer counts among those that want the item
        Complete(itemRequest.WorldItemData != null ? "" : latest != null && requestSystem.DoesAnyRequestWantSpecificItem(latest) ? "itemWasDesired" : "itemWasUndesired");
    }
}
