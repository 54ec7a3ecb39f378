/*
 * Refills the fridge from its spawners, and switches the contents off behind the shut door and on
 * again when it opens. HideContents gathers loose things into stashedItems, EnsureFridgeIsStocked
 * takes from that list what fits a spawner, and ShowContents wakes the remainder and empties it.
 * So restocking has to come before showing. isContentsHidden also decides whether an item leaving
 * the zone counts as taken.
 */
using QuillfenVR;

// Behind the shut door nothing is awake. What is still there when it opens goes back to its spot; for the rest there is more.
public partial class NanoBarController : IContinuousItemSupplier
{
    /// <summary>The spawners below it say what there is, and where.</summary>
    [Authored] private SceneObject spawnerParent;

    private readonly List<PickupableItem> stashedItems = [];
    private BaseTemplateSpawner[] spawners;
    private bool isContentsHidden = true;

    event Action<IContinuousItemSupplier> IContinuousItemSupplier.OnSuppliedItemsWillChange { add { } remove { } }
    event Action<IContinuousItemSupplier> IContinuousItemSupplier.OnSuppliedItemsFinishedChanging { add { } remove { } }

    private BaseTemplateSpawner[] Spawners => spawners ??= spawnerParent.AllBelow<BaseTemplateSpawner>();

    public ContinuouslySuppliedItemSetDefinition[] GetSuppliedItems()
    {
        // A set, since several spawners may hold the same kind: three of one drink make one
        // definition.
        var kinds = new HashSet<WorldItemData>();
        foreach (var template in Spawners.Select(static s => s.Template).Concat(trackedAttachPoints.SelectMany(static p => p.ChildPrefabs)))
        {
            if (WorldItemData.GetWorldItemDataOfPrefab(template) is { } kind) kinds.Add(kind);
            else Log.Error($"Can't figure out what the WorldItemData of the {template} prefab is, so can't count it as a supplied item", template);
        }
        return [.. kinds.Select(static kind => new ContinuouslySuppliedItemSetDefinition(kind, cleanupWithChildren: true, cleanupWithParent: false))];
    }

    private void EnsureFridgeIsStocked()
    {
        stashedItems.RemoveAll(static item => !item);
        // Kept apart from stashedItems until the loop ends. With two spawners of one template and
        // an empty stash, the second would otherwise find the first one's new item and move it,
        // leaving one item instead of two.
        var added = new List<PickupableItem>();
        foreach (var spawner in Spawners)
        {
            // Matched by name, and taken off the list once matched, so one item can't fill two
            // spots.
            var item = stashedItems.Find(i => i.Name == spawner.Template.Name);
            if (item)
            {
                stashedItems.Remove(item);
                item.Transform.SetPose(spawner.Transform.Position, spawner.Transform.Rotation);
                Rest(item);
            }
            else
            {
                item = spawner.SpawnObject().Get<PickupableItem>();
                if (isContentsHidden)
                {
                    item.SceneObject.SetActive(false);
                    added.Add(item);
                }
            }
            // A second entry would let the same item be remarked on twice, as leaving strikes out
            // just one.
            if (onlyPlayVoiceForOriginalSetOfItems && !itemsToTrack.Contains(item)) itemsToTrack.Add(item);
        }
        stashedItems.AddRange(added);
    }

    private static void Rest(PickupableItem item)
    {
        item.SceneObject.SetActive(true);
        item.Rigidbody.Sleep();
    }

    private void HideContents(bool force)
    {
        // The flag starts out true, so the first hiding needs force to do its work.
        if (isContentsHidden && !force) return;

        // Set before anything is switched off, so that an exit from the zone reported meanwhile is
        // ignored.
        isContentsHidden = true;
        foreach (var item in trackedVolume.CollectionList)
            if (!item.IsCurrInHand && !stashedItems.Contains(item)) stashedItems.Add(item);
        stashedItems.RemoveAll(static item => !item || AttachItem.IsItemAttachedToParent(item.WorldItem));
        foreach (var item in stashedItems)
        {
            if (Array.Exists(Spawners, s => s.Template.Name == item.Name)) item.SceneObject.SetActive(false); // there is more the next day
            else item.WorldItem.PutAside();
        }
        foreach (var point in trackedAttachPoints) point.SceneObject.SetActive(false);
    }

    private void ShowContents()
    {
        if (!isContentsHidden) return;

        isContentsHidden = false;
        foreach (var item in stashedItems)
            if (item) Rest(item);
        stashedItems.Clear();
        foreach (var point in trackedAttachPoints) point.SceneObject.SetActive(true);
    }
}
