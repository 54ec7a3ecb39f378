/*
 * Keeps the list of spots where items can come back to, picks one for an item and puts the item
 * there. Spots register themselves into a full list and two lookups, by scene name and by the kind
 * a home point monitors, and all three must stay in step. Both TryRetrieveItem, which starts from
 * the item's place, and BringTo, which starts from a playspace, search through SpotsNear and
 * HasRoom and end in RetrieveItemToSpotInternal. That last step needs the spot's closest
 * playspace, which RefreshAllRetrievalSpots renews when scenes change.
 */
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

// Where items come back to.
public partial class ItemRetrievalManager
{
    private const float AStepAway = 2f; // metres, with the height

    /// <summary>Off, items go to another scene's spots only if their own has none.</summary>
    [Authored] private bool allowRetrievingToSpotsInDifferentScene;

    private readonly List<ItemRetrievalSpotDefinition> allRetrievalSpots = [];
    private readonly Dictionary<string, List<ItemRetrievalSpotDefinition>> retrievalSpotsBySceneName = [];

    /// <summary>Under the kind that each had when it registered; the most important first.</summary>
    private readonly Dictionary<WorldItemData, List<ItemHomePoint>> itemHomePointLookup = [];

    public void RegisterRetrievalSpot(ItemRetrievalSpotDefinition spot)
    {
        if (allRetrievalSpots.Contains(spot)) return;

        allRetrievalSpots.Add(spot);
        ListIn(retrievalSpotsBySceneName, spot.SceneObject.Scene.Name).Add(spot);
        if (spot is not ItemHomePoint { WorldItemDataToMonitor: { } kind } home) return;

        var homes = ListIn(itemHomePointLookup, kind);
        homes.Add(home);
        // Descending, so priorities 1, 5, 3 become 5, 3, 1. Equal ones may land in any order, and
        // a priority changed later counts only when another home of this kind registers.
        homes.Sort(static (a, b) => b.Priority.CompareTo(a.Priority));
    }

    public void UnregisterRetrievalSpot(ItemRetrievalSpotDefinition spot)
    {
        if (!allRetrievalSpots.Remove(spot)) return;

        RemoveFrom(retrievalSpotsBySceneName, spot);
        if (spot is ItemHomePoint home) RemoveFrom(itemHomePointLookup, home);
    }

    private static List<TValue> ListIn<TKey, TValue>(Dictionary<TKey, List<TValue>> lists, TKey key)
    {
        if (!lists.TryGetValue(key, out var list)) lists[key] = list = [];
        return list;
    }

    /// <summary>Wherever it is: its scene or kind may have changed since.</summary>
    private static void RemoveFrom<TKey, TValue>(Dictionary<TKey, List<TValue>> lists, TValue value)
    {
        foreach (var (key, list) in lists)
        {
            if (!list.Remove(value)) continue;

            // An empty list must not stay: DoesItemHaveAnyHomePoint goes by the key alone, and
            // SpotsNear would search the empty list instead of falling back to all spots. Removing
            // during the loop is fine because the return follows at once.
            if (list.Count == 0) lists.Remove(key);
            return;
        }
    }

    /// <summary>
    /// Null, not an empty list, for a kind without homes. Otherwise it is the list in use, so
    /// callers must not change it.
    /// </summary>
    public List<ItemHomePoint> GetListOfHomePointsForItem(WorldItemData kind) => itemHomePointLookup.GetValueOrDefault(kind);
    public bool DoesItemHaveAnyHomePoint(WorldItemData kind) => kind != null && itemHomePointLookup.ContainsKey(kind);

    private List<WorldItemData> FindKindsWithHomesOffTheFloor() =>
        [.. allRetrievalSpots.OfType<ItemHomePoint>().Where(static home => !home.HomeIsOnFloor).Select(static home => home.WorldItemDataToMonitor).Distinct()];

    public void RefreshAllRetrievalSpots()
    {
        foreach (var spot in allRetrievalSpots) spot.RefreshClosestPlayspace();
    }

    public ItemRetrievalSpotDefinition GetClosestAvailableRetrievalSpot(Transform closestTo, WorldItemData worldItemData, ItemRetrievalSpotDefinition ignoreSpot) =>
        GetClosestAvailableRetrievalSpot(closestTo, worldItemData, ignoreSpot, out _);

    /// <param name="closestTo">The item's place; preferably a spot of the same scene is chosen.</param>
    /// <param name="distance">As the spot sees it.</param>
    public ItemRetrievalSpotDefinition GetClosestAvailableRetrievalSpot(
        Transform closestTo, WorldItemData worldItemData, ItemRetrievalSpotDefinition ignoreSpot, out float distance)
    {
        (ItemRetrievalSpotDefinition closest, distance) = (null, float.PositiveInfinity);
        foreach (var spot in SpotsNear(closestTo))
        {
            // The extra influence makes a spot count as nearer: one 5 m away with an influence of
            // 3 counts as 2 and beats one at 2.5 without any. The result can be negative.
            float there = Vector3.Distance(spot.Transform.Position, closestTo.Position) - spot.ExtraInfluenceDistance;
            // On a tie the spot registered later wins. If none passes, the result is null and the
            // distance stays infinite.
            if (there > distance || spot == ignoreSpot || !HasRoom(spot, worldItemData)) continue;

            (closest, distance) = (spot, there);
        }
        return closest;
    }

    /// <summary>
    /// Full spots still count as the scene's own: when all of them are taken, the search finds
    /// nothing rather than going to another scene.
    /// </summary>
    private List<ItemRetrievalSpotDefinition> SpotsNear(Transform place) =>
        !allowRetrievingToSpotsInDifferentScene && retrievalSpotsBySceneName.TryGetValue(place.SceneObject.Scene.Name, out var own) ? own : allRetrievalSpots;

    private static bool HasRoom(ItemRetrievalSpotDefinition spot, WorldItemData kind) => spot.CouldRemoveCurrentOccupant(kind) || spot.IsAvailable(kind);

    // ---- retrieval ----
    public bool TryRetrieveTrackedItem(TrackedRetrievableItem tracked, bool ignoreItemInPlayspaceCheck) =>
        TryRetrieveItem(tracked.Item, null, ignoreItemInPlayspaceCheck);

    /// <summary>Brings an item to the nearest free spot. False when there is none, or when the item is within reach there already.</summary>
    /// <param name="ignoreItemInPlayspaceCheck">Moves it even then.</param>
    public bool TryRetrieveItem(PickupableItem item, ItemRetrievalSpotDefinition spotToIgnore = null, bool ignoreItemInPlayspaceCheck = false)
    {
        var spot = GetClosestAvailableRetrievalSpot(item.Transform, item.WorldItem.Data, spotToIgnore);
        if (spot != null) return RetrieveItemToSpotInternal(item, spot, ignoreItemInPlayspaceCheck);

        Log.Error($"Tried to retrieve {item} but no ItemRetrievalSpots are available.", item);
        return false;
    }

    /// <summary>Puts it where who is there looks for it: a step away at most, however much farther another spot is preferred.</summary>
    public void BringTo(ItemRetrievalPlayspace playspace, PickupableItem item)
    {
        var place = playspace.Transform;
        if (SpotsNear(place).Where(s => HasRoom(s, item.WorldItem.Data)).MinBy(Strangeness) is { } spot) RetrieveItemToSpotInternal(item, spot, ignoreItemInPlayspaceCheck: true);

        (bool, float) Strangeness(ItemRetrievalSpotDefinition spot)
        {
            float distance = Vector3.Distance(spot.Transform.Position, place.Position);
            // False sorts before true, so a spot 1.5 m away gives (false, 1.5) and beats one at 6
            // m with an influence of 5, which gives (true, 1). Only if no free spot is within a
            // step does a farther one win.
            return (distance > AStepAway, distance - spot.ExtraInfluenceDistance);
        }
    }

    private bool RetrieveItemToSpotInternal(PickupableItem item, ItemRetrievalSpotDefinition spot, bool ignoreItemInPlayspaceCheck)
    {
        var playspace = spot.ClosestPlayspace;
        if (playspace == null) return false;

        if (!ignoreItemInPlayspaceCheck && playspace.ItemsInPlayspace.Contains(item))
        {
            StopTrackingItem(FindTracked(item));
            return false;
        }
        var root = spot.GetTransientSceneRoot();
        if (root != null && item.GetTransientSceneRoot() != root && ItemRetrievalPlayspace.IsKeptBelow(root, item)) item.Transform.SetParent(root);
        // Has to come before the spot takes the item, while its position is still the one it
        // vanishes from.
        if (fxPoofOut != null) OneShotEffectManager.Instance.PlayEffect(fxPoofOut, item.Transform.Position);

        var settings = item.WorldItem.GetPropertyItem<ItemRetrievalSettings>();
        if (settings is not null) settings.WillBeRetrieved();
        bool isTaken = spot.RetrieveExistingItem(item, fxPoofIn);
        // When the playspace doesn't take it as a new arrival, listeners are told here instead.
        if (!playspace.InternalItemEnter(item)) OnItemEnteredPlayspace?.Invoke(item.WorldItem, playspace);
        if (settings is not null) settings.WasRetrieved();
        // Looked up only now, since entering the playspace may have ended the tracking of a
        // settled item.
        if (FindTracked(item) is { } tracked) tracked.SetRetrieved();
        return isTaken;
    }
}
