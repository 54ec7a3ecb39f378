/*
 * Works out which kinds of items the counter supplies, from the spawners of all its sets and from
 * what is attached to their templates. The answer is found at the first request and then kept.
 * Each kind enters at most one definition, so the order of the spawners decides which.
 */
using QuillfenVR;

// What the counter hands out without end, so that not too much of it lies about.
public abstract partial class LooseContentsSwitcher
{
    private ContinuouslySuppliedItemSetDefinition[] suppliedItems;

    /// <summary>
    /// The list covers all sets and is kept once found, so switching changes nothing that listeners
    /// would have to hear.
    /// </summary>
    event Action<IContinuousItemSupplier> IContinuousItemSupplier.OnSuppliedItemsWillChange { add { } remove { } }
    event Action<IContinuousItemSupplier> IContinuousItemSupplier.OnSuppliedItemsFinishedChanging { add { } remove { } }

    public ContinuouslySuppliedItemSetDefinition[] GetSuppliedItems() => suppliedItems ??= FindSuppliedItems();

    private ContinuouslySuppliedItemSetDefinition[] FindSuppliedItems()
    {
        var sets = new List<ContinuouslySuppliedItemSetDefinition>();
        var known = new HashSet<WorldItemData>();
        foreach (var spawner in spawnersPerGroup.SelectMany(static s => s))
        {
            if (WorldItemData.GetWorldItemDataOfPrefab(spawner.Template) is not { } kind)
            {
                Log.Error(
                    $"Can't figure out what the WorldItemData of the {(spawner.Template ? spawner.Template.Name : "empty")} spawner is, so it can't be counted as a supplied item",
                    spawner);
                continue;
            }
            ContinuouslySuppliedItemSetDefinition own = null;
            // Stays null if an earlier spawner had this kind already; children that are new then
            // get definitions of their own.
            if (known.Add(kind)) sets.Add(own = new(kind, cleanupWithChildren: false, cleanupWithParent: false));
            foreach (var point in BaseTemplateSpawner.GetBaseLevelTemplateOfSpawner(spawner).AllBelow<AttachPoint>(includeInactive: true))
            {
                foreach (var template in point.ChildPrefabs)
                {
                    if (WorldItemData.GetWorldItemDataOfPrefab(template) is not { } child || !known.Add(child)) continue;

                    if (own is null) sets.Add(new(child, cleanupWithChildren: true, cleanupWithParent: true));
                    else
                    {
                        // A plate with A and B attached gives one definition of three kinds. If a
                        // second spawner of that plate adds C, C stands alone.
                        own.AddWorldItemData(child);
                        own.ChangeParentSettings(cleanupWithChildren: true, cleanupWithParent: true);
                    }
                }
            }
        }
        return [.. sets];
    }
}
