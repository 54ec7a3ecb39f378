/*
 * Answers yes-or-no questions about a backpack given only its world item; an item that is no
 * backpack counts as not taken out and empty, so the answer is false.
 */
using QuillfenVR;

// What conditions and brains ask about it.
public partial class BackpackController
{
    public static bool IsTakenOut(WorldItem backpackWorldItem) => Of(backpackWorldItem) is { IsDeployed: true };
    public static bool IsOutAndNotHeld(WorldItem backpackWorldItem) => Of(backpackWorldItem) is { IsDeployedAndNotHeld: true };

    /// <summary>
    /// A count of 0 or less is raised to 1, so this never holds for a backpack without the item.
    /// Items match by the same data object, not by equal contents.
    /// </summary>
    public static bool DoesContainItem(WorldItem backpackWorldItem, WorldItemData desiredItem, int desiredCount) =>
        ItemsIn(backpackWorldItem).Count(i => ReferenceEquals(i.Data, desiredItem)) >= Math.Max(desiredCount, 1);

    public static bool DoesContainUniqueObject(WorldItem backpackWorldItem, UniqueObjectData uniqueObject) =>
        ItemsIn(backpackWorldItem).Any(i => i.Get<UniqueObject>() is { } unique && ReferenceEquals(unique.UniqueObjectData, uniqueObject));

    private static BackpackController Of(WorldItem item) => item.GetPropertyItem<BackpackController>();

    private static IEnumerable<WorldItem> ItemsIn(WorldItem backpackWorldItem) =>
        Of(backpackWorldItem) is { } backpack ? backpack.inventory.Where(static s => s.HasChildren).Select(static s => s.FirstAttachedItem.WorldItem) : [];
}
