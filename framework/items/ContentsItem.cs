/*
 * Keeps two lists for an item: kinds, which ContentArr saves, and live child items, which it
 * doesn't. Questions about kinds gather them into a set, through AddOwnKinds for this item alone
 * or AddAllKinds for the children as well, and look the wanted kinds up there. Questions about
 * quantity go through Count, which adds up entries and children instead. The static conditions
 * take any WorldItem, find its ContentsItem through Of, and decide for themselves what an item
 * without one answers.
 */
using QuillfenVR.Brain;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>What an item is made of, or holds: kinds that are saved with it, and live items that belong to it.</summary>
/// <remarks>Recursive questions go through the children's own contents too, each once.</remarks>
public class ContentsItem : PropertyItem
{
    /// <summary>
    /// May hold a kind twice: SetContents keeps duplicates, while AddContent and AddContents add
    /// only what is missing.
    /// </summary>
    [Authored] private List<WorldItemData> contents = [];

    /// <summary>
    /// Items may be gone by the time a question is asked, so each walk through this list skips
    /// null.
    /// </summary>
    private readonly List<WorldItem> children = [];

    /// <summary>
    /// Hands out the list itself: a change made through it doesn't call StateChanged, as the
    /// methods below do.
    /// </summary>
    public List<WorldItemData> Contents => contents;
    public int NumContents => contents.Count;

    /// <summary>
    /// Reading gives a copy; writing goes through SetContents, so a restored list replaces the old
    /// one whole, duplicates included.
    /// </summary>
    [SaveAndLoad]
    public WorldItemData[] ContentArr
    {
        get => [.. contents];
        set => SetContents(value);
    }

    /// <summary>A; A and B; A, B, and C.</summary>
    public string ListInWords()
    {
        // With no contents the result is an empty text, with one kind just its name.
        var names = contents.ConvertAll(static k => k.ItemFullName);
        return names.Count < 3 ? string.Join(" and ", names) : $"{string.Join(", ", names.SkipLast(1))}, and {names[^1]}";
    }

    // ---- what it holds ----

    /// <summary>Keeps duplicates.</summary>
    public void SetContents(IEnumerable<WorldItemData> kinds)
    {
        // Copied before the list is cleared: the kinds may come from this very list or from a
        // query over it, which would then yield nothing.
        var wanted = kinds.ToArray();
        contents.Clear();
        contents.AddRange(wanted);
        StateChanged();
    }

    public void SetContent(WorldItemData kind) => SetContents([kind]);

    /// <summary>Does nothing for a kind that is there.</summary>
    public void AddContent(WorldItemData kind)
    {
        if (contents.Contains(kind)) return;

        contents.Add(kind);
        StateChanged();
    }

    /// <summary>Adds those that aren't there yet.</summary>
    public void AddContents(IEnumerable<WorldItemData> kinds)
    {
        // Each kind is checked against the list as it grows, so one that comes twice in the
        // argument is added once. StateChanged follows even if nothing was new.
        foreach (var kind in kinds)
            if (!contents.Contains(kind)) contents.Add(kind);
        StateChanged();
    }

    public void RemoveContent(WorldItemData kind)
    {
        // Takes away the first match only; a duplicate stays.
        if (contents.Remove(kind)) StateChanged();
    }

    /// <summary>
    /// The children stay; ClearChildren is for them.
    /// </summary>
    public void ClearContents()
    {
        contents.Clear();
        StateChanged();
    }

    /// <summary>
    /// No StateChanged here, since ContentArr doesn't include the children.
    /// </summary>
    public void AddChild(WorldItem item)
    {
        if (!children.Contains(item)) children.Add(item);
    }

    public void RemoveChild(WorldItem item) => children.Remove(item);
    public void ClearChildren() => children.Clear();

    /// <summary>For authoring: a sauce bottle contains its sauce.</summary>
    public void FillContentsWithDispensedFluid() => contents = [Get<GravityDispensingItem>().FluidToDispense];

    // ---- questions ----

    /// <summary>Every kind that is in it, itself included, each once.</summary>
    public WorldItemData[] GetContentsRecursive() => [.. AllKinds()];

    public int GetNumContentsRecursive() => Count([]);

    /// <summary>
    /// Adds up the entries, duplicates too, and one for each child plus what that child holds; the
    /// item asked isn't counted itself. Two kinds and a child with three make 2 + 1 + 3 = 6.
    /// </summary>
    private int Count(HashSet<ContentsItem> counted)
    {
        // Stops loops and repeated contents. A child listed by two parents still adds its own 1
        // for each of them, but what it holds is added once.
        if (!counted.Add(this)) return 0;

        int count = contents.Count;
        foreach (var child in children)
            if (child != null) count += 1 + (child.GetPropertyItem<ContentsItem>()?.Count(counted) ?? 0);
        return count;
    }

    /// <summary>
    /// The item's own kind counts as well, and so does whatever a kind is considered as.
    /// </summary>
    public bool DoesContainItemRecursive(string itemName) => AllKinds().Any(kind => kind.IsConsideredAs(itemName));

    /// <summary>Without what the children hold.</summary>
    public bool DoesContainAllItems(params WorldItemData[] items)
    {
        var kinds = new HashSet<WorldItemData>();
        AddOwnKinds(kinds);
        return items.All(kinds.Contains);
    }

    /// <summary>
    /// AllKinds runs once here, not once per item: the method group is bound to its set before the
    /// first test.
    /// </summary>
    public bool DoesContainAllItemsRecursive(params WorldItemData[] items) => items.All(AllKinds().Contains);

    private HashSet<WorldItemData> AllKinds()
    {
        var kinds = new HashSet<WorldItemData>();
        AddAllKinds(kinds, []);
        return kinds;
    }

    private void AddAllKinds(HashSet<WorldItemData> kinds, HashSet<ContentsItem> visited)
    {
        // The set is shared by the whole walk, so items that hold each other don't recurse for
        // ever.
        if (!visited.Add(this)) return;

        AddOwnKinds(kinds);
        foreach (var child in children)
        {
            if (child == null) continue;

            // A child with contents adds its own kind through AddOwnKinds; one without has only
            // its kind to give.
            if (child.GetPropertyItem<ContentsItem>() is { } inner) inner.AddAllKinds(kinds, visited);
            else AddKind(kinds, child.Data);
        }
    }

    private void AddOwnKinds(HashSet<WorldItemData> kinds)
    {
        AddKind(kinds, WorldItem.Data);
        foreach (var kind in contents) AddKind(kinds, kind);
    }

    /// <summary>
    /// Adds the kind and what it is considered as. If K is considered as F, both enter the set, and
    /// a question about F finds K. The set can therefore be larger than the number of things
    /// inside.
    /// </summary>
    private static void AddKind(HashSet<WorldItemData> kinds, WorldItemData kind)
    {
        if (kind == null) return;

        kinds.Add(kind);
        kinds.UnionWith(kind.ConsideredAsDatas);
    }

    // ---- conditions: an item that is the kind counts, also without contents ----

    public static bool DoesContainSingleItem(WorldItem item, WorldItemData kind) => ContainsAll(item, kind);
    public static bool DoesContainBothItems(WorldItem item, WorldItemData kind1, WorldItemData kind2) => ContainsAll(item, kind1, kind2);
    public static bool DoesContainAllThreeItems(WorldItem item, WorldItemData kind1, WorldItemData kind2, WorldItemData kind3) =>
        ContainsAll(item, kind1, kind2, kind3);
    public static bool DoesContainAllItemsInCollection(WorldItem item, WorldItemDataCollection collection) => ContainsAll(item, [.. collection.Collection]);

    public static bool DoesContainSingleItemRecursive(WorldItem item, WorldItemData kind) => ContainsAllRecursive(item, kind);
    public static bool DoesContainBothItemsRecursive(WorldItem item, WorldItemData kind1, WorldItemData kind2) => ContainsAllRecursive(item, kind1, kind2);
    public static bool DoesContainAllThreeItemsRecursive(WorldItem item, WorldItemData kind1, WorldItemData kind2, WorldItemData kind3) =>
        ContainsAllRecursive(item, kind1, kind2, kind3);
    public static bool DoesContainAllItemsInListRecursive(WorldItem item, WorldItemDataParameterList list) => ContainsAllRecursive(item, list.Datas);
    public static bool DoesContainAllItemsInCollectionRecursive(WorldItem item, WorldItemDataCollection collection) =>
        ContainsAllRecursive(item, [.. collection.Collection]);

    /// <summary>
    /// Asks the item's own kind first, which also serves items without a ContentsItem and spares
    /// gathering the set.
    /// </summary>
    public static bool DoesContainAtLeastOneItemInCollectionRecursive(WorldItem item, WorldItemDataCollection collection) =>
        collection.Collection.Exists(item.Data.IsConsideredAs)
            || (Of(item) is { } contents && contents.AllKinds().Any(kind => collection.Contains(kind, topLevelSearch: true)));

    /// <summary>With contents each match uses its kind up; a kind that is listed twice counts once.
    /// Without, the item itself must match more often than the least number.</summary>
    public static bool DoesContainCountOfItemsInListRecursive(WorldItem item, WorldItemDataParameterList list, int minimumNumberOfMatches)
    {
        if (Of(item) is not { } contents) return list.Datas.Count(item.Data.IsConsideredAs) > minimumNumberOfMatches;

        // A fresh set, so Remove may use it up: it returns true only the first time. With A and B
        // inside, the list A, A, B gives 2 matches, not 3.
        var left = contents.AllKinds();
        return list.Datas.Count(left.Remove) >= minimumNumberOfMatches;
    }

    /// <summary>
    /// An item without a ContentsItem fails even for a number of 0. Duplicates count, as in Count.
    /// </summary>
    public static bool DoesContainAtLeastThisManyItemsRecursive(WorldItem item, int numberOfItems) =>
        Of(item) is { } contents && contents.GetNumContentsRecursive() >= numberOfItems;

    public static bool DoesContainExactlyTheseItemsRecursive(WorldItem item, WorldItemDataCollection collection) =>
        IsAll(item, collection.Collection) && Of(item) is { } contents && contents.DoesContainAllItemsRecursive([.. collection.Collection])
        && contents.GetNumContentsRecursive() == collection.Collection.Count;

    private static ContentsItem Of(WorldItem item) => item.GetPropertyItem<ContentsItem>();
    /// <summary>
    /// This one item must pass for each of the kinds; an empty list is met by any item.
    /// </summary>
    private static bool IsAll(WorldItem item, IEnumerable<WorldItemData> kinds) => kinds.All(item.Data.IsConsideredAs);

    /// <summary>
    /// Either way is enough. An item of kind A that contains B, asked for A and B, fails IsAll
    /// unless A is considered as B, but its own kinds include both, so the answer is true.
    /// </summary>
    private static bool ContainsAll(WorldItem item, params WorldItemData[] kinds) =>
        IsAll(item, kinds)
        || (Of(item) is { } contents && contents.DoesContainAllItems(kinds));

    private static bool ContainsAllRecursive(WorldItem item, params WorldItemData[] kinds) =>
        IsAll(item, kinds)
        || (Of(item) is { } contents && contents.DoesContainAllItemsRecursive(kinds));

    // ---- conditions that are saved, for what must be known of items that aren't loaded ----

    [SaveResultWhenSerialized] public static bool ContainsBeachball(WorldItem item) => ContainsNamed(item, "Beachball");
    [SaveResultWhenSerialized] public static bool ContainsWaffle(WorldItem item) => ContainsNamed(item, "Waffle");
    [SaveResultWhenSerialized] public static bool ContainsCoconut(WorldItem item) => ContainsNamed(item, "Coconut");
    [SaveResultWhenSerialized] public static bool ContainsLime(WorldItem item) => ContainsNamed(item, "Lime");
    /// <summary>
    /// Any one of the three names will do, and the search ends at the first one found.
    /// </summary>
    [SaveResultWhenSerialized]
    public static bool ContainsKey(WorldItem item) =>
        ContainsNamed(item, "Key") || ContainsNamed(item, "ChestKey_01") || ContainsNamed(item, "ChestKey_02");
    [SaveResultWhenSerialized] public static bool ContainsBerry(WorldItem item) => ContainsNamed(item, "Berry");
    [SaveResultWhenSerialized] public static bool ContainsPumpkin(WorldItem item) => ContainsNamed(item, "Pumpkin");
    [SaveResultWhenSerialized] public static bool ContainsMiniUmbrella(WorldItem item) => ContainsNamed(item, "MiniUmbrella");
    [SaveResultWhenSerialized] public static bool ContainsUmbrellaSandCastleDeco(WorldItem item) => ContainsNamed(item, "SandCastleDeco_Umbrella");
    [SaveResultWhenSerialized] public static bool ContainsMapleSyrupFluid(WorldItem item) => ContainsNamed(item, "MapleSyrupFluid");
    [SaveResultWhenSerialized] public static bool ContainsGrahamCracker(WorldItem item) => ContainsNamed(item, "GrahamCracker");
    [SaveResultWhenSerialized] public static bool ContainsPancake(WorldItem item) => ContainsNamed(item, "Pancake");

    /// <summary>
    /// Without a ContentsItem the answer is false, whatever the item is; with one, its own kind
    /// counts too.
    /// </summary>
    private static bool ContainsNamed(WorldItem item, string itemName) => Of(item) is { } contents && contents.DoesContainItemRecursive(itemName);
}
