/*
 * Gathers the kinds of the given edible items into one set, where kinds with equal full names
 * count once and the first stays.
 */
using QuillfenVR;

/// <summary>All that can be eaten.</summary>
public class EdibleItemCache : Asset
{
    public HashSet<WorldItemData> AllEdibleItems { get; } = new(new EdibleWorldItemComparer());

    public void StoreItems(IEnumerable<EdibleItem> items)
    {
        foreach (var item in items)
        {
            if (item.Get<WorldItem>().Data is { } kind) AllEdibleItems.Add(kind);
            else Log.Error($"EdibleItemCache: skipping {item.Name} because it has no WID!");
        }
    }
}
