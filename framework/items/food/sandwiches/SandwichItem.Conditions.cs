/*
 * Answers yes-or-no questions about a sandwich's slices with static methods that reach the
 * sandwich through Of, so that an item without that property gives false.
 */
using QuillfenVR.Saving;

namespace QuillfenVR;

// What brains and goals ask of sandwiches. Anything else is none.
public partial class SandwichItem
{
    private static SandwichItem Of(WorldItem item) => item.GetPropertyItem<SandwichItem>();
    /// <summary>
    /// A null slice, as an empty sandwich or no sandwich gives, is of no kind.
    /// </summary>
    private static bool IsOf(SandwichSliceItem slice, WorldItemData kind) => slice != null && slice.WorldItem.Data.IsConsideredAs(kind);

    public static bool IsSandwichWithTop(WorldItem item, WorldItemData topData) => IsOf(Of(item)?.TopSlice, topData);
    public static bool IsSandwichWithBottom(WorldItem item, WorldItemData bottomData) => IsOf(Of(item)?.BottomSlice, bottomData);
    public static bool IsSandwichWithTopAndBottom(WorldItem item, WorldItemData topData, WorldItemData bottomData) =>
        IsSandwichWithTop(item, topData) && IsSandwichWithBottom(item, bottomData);
    public static bool IsSandwichWithTopOrBottom(WorldItem item, WorldItemData wid) => IsSandwichWithTop(item, wid) || IsSandwichWithBottom(item, wid);

    public static bool ContainsSliceWithCondition(WorldItem item, PropertyItemConditionParameterList sliceConditions) =>
        Of(item)?.slices.Exists(s => sliceConditions.Evaluate(s.WorldItem)) ?? false;

    /// <summary>
    /// Slice data is compared by equality here, while the top and bottom tests go through
    /// IsConsideredAs. With a number of 0, a sandwich passes whatever it holds.
    /// </summary>
    public static bool ContainsAtLeastWIDNumberOfSliceTypeWithWID(WorldItem item, WorldItemData sliceType, WorldItemData numberOfSlices) =>
        Of(item) is { } sandwich && numberOfSlices.IsNumber(out int number) && sandwich.slices.Count(s => s.WorldItem.Data == sliceType) >= number;

    /// <summary>
    /// Without a sandwich the count is null, and comparing null with a number by == or &gt;= gives
    /// false.
    /// </summary>
    public static bool IsSandwichWithNumSlices(WorldItem item, int numSlices) => Of(item)?.NumSlices == numSlices;
    public static bool IsSandwichWithAtLeastThisManySlices(WorldItem item, int numSlices) => Of(item)?.NumSlices >= numSlices;

    public static bool IsSandwichWithAtLeastWIDManySlices(WorldItem item, WorldItemData numberData)
    {
        if (Of(item) is not { } sandwich) return false;
        // The full name must parse as a whole number, such as "3"; other text is logged and gives
        // false.
        if (int.TryParse(numberData.ItemFullName, out int number)) return sandwich.NumSlices >= number;

        Log.Error($"Failed to parse number out of supplied WorldItemData's ItemFullName: {numberData.Name}and failed.");
        return false;
    }

    /// <summary>
    /// The splat test comes before the contents test, which reads ContentsItem without a null
    /// check.
    /// </summary>
    public static bool IsTopOfSandwichSplatWithThisWID(WorldItem item, WorldItemData data) =>
        Of(item)?.TopSlice is { } top
        && top.WorldItem.GetPropertyItem<SandwichSplatItem>() != null
        && top.WorldItem.GetPropertyItem<ContentsItem>().DoesContainAllItems(data);

    [SaveResultWhenSerialized] public static bool Has10Pieces(WorldItem item) => Of(item)?.NumSlices >= 10;
}
