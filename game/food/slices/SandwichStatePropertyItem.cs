/*
 * Keeps a running count per kind of what is attached to a bun's points and answers whether it
 * meets an order. Attach and detach events change the counts while the component is enabled; the
 * bun's own kind is entered on waking. The static questions look for this component on an item and
 * answer false where there is none. An order is judged either by total number or by required and
 * excluded kinds.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>What somebody has ordered.</summary>
public class FoodRequestData : Asset
{
    /// <summary>
    /// When set, the total decides and the two lists are not looked at.
    /// </summary>
    [Authored] private bool onlyCountNumberOfItems;
    [Authored] private int numberOfItemsToCount;

    /// <summary>One that is named twice must be there twice.</summary>
    [Authored] private WorldItemData[] itemDatasRequiredToHave = [];
    [Authored] private WorldItemData[] itemDatasRequiredToNotHave = [];

    public bool OnlyCountNumberOfItems => onlyCountNumberOfItems;
    public int NumberOfItemsToCount => numberOfItemsToCount;
    public WorldItemData[] ItemDatasRequiredToHave => itemDatasRequiredToHave;
    public WorldItemData[] ItemDatasRequiredToNotHave => itemDatasRequiredToNotHave;
}

/// <summary>Counts what hangs on certain points of a bun, itself included, so that it can be compared with an order.</summary>
public class SandwichStatePropertyItem : PropertyItem
{
    [Authored] private AttachPoint[] points = [];

    /// <summary>
    /// A kind is a key only while its count is at least 1; the check for excluded kinds relies on
    /// that.
    /// </summary>
    private readonly Dictionary<WorldItemData, int> attachedSandwichComponents = [];

    public IReadOnlyDictionary<WorldItemData, int> AttachedSandwichComponents => attachedSandwichComponents;

    /// <summary>
    /// The bun counts as one of its own components, so it can be required by an order and adds to
    /// the total.
    /// </summary>
    protected override void FlexibleAwake() => attachedSandwichComponents[WorldItem.Data] = 1;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var point in points)
        {
            if (point == null) continue;

            point.OnChildAttached += Point_OnChildAttached;
            point.OnChildDetached += Point_OnChildDetached;
        }
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var point in points)
        {
            if (point is null) continue;

            point.OnChildAttached -= Point_OnChildAttached;
            point.OnChildDetached -= Point_OnChildDetached;
        }
    }

    private void Point_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        var kind = attachment.ChildItem.WorldItem.Data;
        attachedSandwichComponents[kind] = attachedSandwichComponents.GetValueOrDefault(kind) + 1;
        StateChanged();
    }

    private void Point_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        var kind = attachment.ChildItem.WorldItem.Data;
        if (!attachedSandwichComponents.TryGetValue(kind, out int count))
        {
            Log.Error("Attempted to remove  an item that was not in the dictionary. This likely means that sandwich components are not being recorded/reported correctly.", this);
            return;
        }
        // Going from 2 to 1 keeps the key, going down from 1 removes it; a leftover 0 would still
        // be found as present.
        if (count > 1) attachedSandwichComponents[kind] = count - 1;
        else attachedSandwichComponents.Remove(kind);
        StateChanged();
    }

    // ---- questions ----
    public static bool HasCorrectComponents(WorldItem item, FoodRequestData request) => request != null && (request.OnlyCountNumberOfItems
        ? HasCorrectNumberOfItems(item, request.NumberOfItemsToCount)
        : HasCorrectComponents(item, request.ItemDatasRequiredToHave, request.ItemDatasRequiredToNotHave));

    public static bool HasCorrectComponentsAndIsHeld(WorldItem item, FoodRequestData request) =>
        HasCorrectComponents(item, request) && item.GrabbableItem is { IsCurrInHand: true };

    /// <summary>
    /// The count is a minimum and includes the bun: 3 is met by the bun and two things on it.
    /// </summary>
    public static bool HasCorrectNumberOfItems(WorldItem item, int count) => Of(item) is { } state && state.attachedSandwichComponents.Values.Sum() >= count;

    public static bool HasCorrectComponents(WorldItem item, WorldItemData[] required, WorldItemData[] excluded) =>
        Of(item) is { } state && state.HasCorrectComponents(required, excluded);

    [SaveResultWhenSerialized] public static bool Has10Toppings(WorldItem item) => HasCorrectNumberOfItems(item, 10);
    [SaveResultWhenSerialized]
    public static bool ContainsPineapple(WorldItem item) =>
        Of(item) is { } state && state.attachedSandwichComponents.Keys.Any(static k => k.ItemName == "Pineapple_Slice");

    /// <summary>
    /// Gives null for no item or no such component, which the callers turn into false.
    /// </summary>
    private static SandwichStatePropertyItem Of(WorldItem item) => item == null ? null : item.GetPropertyItem<SandwichStatePropertyItem>();

    /// <summary>
    /// Nulls in the required list are logged and then passed over. The others are grouped: cheese,
    /// cheese, ham needs at least 2 cheese and 1 ham. Extra kinds do no harm unless excluded, and a
    /// null excluded list bars nothing.
    /// </summary>
    public bool HasCorrectComponents(WorldItemData[] required, WorldItemData[] excluded)
    {
        for (int i = 0; i < required.Length; i++)
            if (required[i] == null) Log.Error($"Required ingredient #{i} was null when checking contents of {Name}", this);
        return required.Where(static k => k != null).CountBy(static k => k).All(wanted => attachedSandwichComponents.GetValueOrDefault(wanted.Key) >= wanted.Value)
            && !(excluded ?? []).Any(k => k != null && attachedSandwichComponents.ContainsKey(k));
    }
}
