/*
 * Picks and spawns the slice for an item. BuildSliceFromSource first unwraps packs and sandwiches,
 * returns waffles and pancakes as whole copies, and otherwise looks up a prefab by kind in
 * dataToPrefabMap, falling back on defaultSlicePrefab. A slice made from the default prefab then
 * takes its state from the source. ReorderAlphabetically only sorts the table for authoring.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>What a kind of food becomes when it is sliced.</summary>
public class WorldItemDataToPrefabMap
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private SceneObject slicePrefab;

    public WorldItemData WorldItemData => worldItemData;
    public SceneObject SlicePrefab => slicePrefab;
}

/// <summary>Slices everything: by a table, and whatever isn't in it becomes a patty of itself.</summary>
public class SlicePrefabLookupData : Asset
{
    [Authored] private SceneObject defaultSlicePrefab;
    [Authored] private WorldItemDataToPrefabMap[] dataToPrefabMap = [];

    public SceneObject GetSlicePrefabFromWorldItem(WorldItem item) => GetSlicePrefabFromWorldItemData(item == null ? null : item.Data);

    /// <summary>
    /// The first matching entry wins, so a later duplicate is not reached. The default covers a
    /// null kind and one without an entry.
    /// </summary>
    public SceneObject GetSlicePrefabFromWorldItemData(WorldItemData kind) =>
        kind != null && Array.Find(dataToPrefabMap, e => e.WorldItemData == kind) is { } entry ? entry.SlicePrefab : defaultSlicePrefab;

    /// <summary>A slice of an item, at the world's origin. The item stays.</summary>
    public SceneObject BuildSliceFromSource(WorldItem source)
    {
        // The order matters: a packed sandwich becomes the sandwich here and its bottom slice on
        // the next line, and the checks below see only that slice.
        if (source.GetPropertyItem<DehydratedFoodItem>() is { PackedItem: { } packed }) source = packed;
        if (source.GetPropertyItem<SandwichItem>() is { BottomSlice: { } lowest }) source = lowest.WorldItem;
        if (source.GetPropertyItem<WaffleItem>() is { } waffle) return Whole(waffle.Clone().WorldItem);
        if (source.GetPropertyItem<PancakeItem>() != null) return Whole(source.CloneFromState());

        // A filled pie slice is looked up by its first content, yet source remains the pie slice
        // for the spawn below.
        var template = source.GetPropertyItem<PieSliceItem>() != null && source.GetPropertyItem<ContentsItem>() is { NumContents: > 0 } filling
            ? GetSlicePrefabFromWorldItemData(filling.Contents[0]) : GetSlicePrefabFromWorldItem(source);
        var slice = SpawnUtils.SpawnFromTemplateWithCreator(template, source);
        ItemRetrievalManager.Instance?.NoteRenewal(template);
        if (template == defaultSlicePrefab && slice.Get<MysteryPattyController>() is { } patty) patty.SetPattiedItemState(source);
        return slice;
    }

    private static SceneObject Whole(WorldItem copy)
    {
        // A bitten original thus yields an unbitten copy.
        if (copy.GetPropertyItem<EdibleItem>() is { } edible) edible.UnEat();
        return copy.SceneObject;
    }

    /// <summary>For authoring.</summary>
    public void ReorderAlphabetically()
    {
        // Sorting reads the name of each entry's kind, so a single null kind leaves the whole
        // table in its old order.
        var nameless = Array.FindAll(dataToPrefabMap, static e => e.WorldItemData == null);
        foreach (var entry in nameless)
            Log.Error($"Null entry in slicemaker lookup data. Associated prefab is {(entry.SlicePrefab != null ? entry.SlicePrefab.Name : "")}");
        if (nameless.Length > 0) Log.Error("Cannot sort slicemaker lookup alphabetically because there were null worlditemdata entries. Please fix.");
        else
            Array.Sort(dataToPrefabMap, static (a, b) => string.Compare(a.WorldItemData.Name, b.WorldItemData.Name, CultureInfo.CurrentCulture, CompareOptions.None));
    }
}
