using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using static Belongings;
using LooseItem = PlaceMemory.LooseItem;

/// <summary>Puts what was saved back where it lay, in exchange for what has come with the place.</summary>
internal sealed class PuttingBack(PlaceMemory place, Resting resting)
{
    private const float AtHome = 0.3f, DoorStep = 2f;

    /// <param name="knownSpots">The parts of the place that were there when it was saved.</param>
    public void PutBack(LooseItem[] items, string[] knownSpots)
    {
        List<PickupableItem> authored;
        using (StandStill.Begin())
            authored = [.. FindLooseItems(place).Where(i => !IsBrought(i) && (PlacePart.Of(i) is not { } spot || knownSpots.Contains(spot.Name)))];
        var taken = TakeAuthored(items, authored);
        // At once: there is room for one of each unique thing.
        foreach (var item in authored) EngineObject.DestroyNow(item.SceneObject);
        Lay(items, taken);
    }

    /// <summary>By the guest, or it was thrown here from a neighbour.</summary>
    private bool IsBrought(PickupableItem item)
    {
        var other = HomeOf(item.WorldItem, place.GetSceneController()?.TransientRoot);
        return IsCarried(item.WorldItem)
            || (other != place.Home && (other == null ? WasTaken(item.WorldItem) : item.Transform.IsBelow(other.TransientRoot)));
    }

    /// <param name="taken">Those that are there already.</param>
    public void Lay(LooseItem[] items, Dictionary<LooseItem, PickupableItem> taken)
    {
        var places = FindPlaces(place.SceneObject.Scene);
        var spots = place.FindSpots().ToArray();
        var stocks = place.Transform.Parent.AllBelow<IStocksItself>();
        var heaps = new List<(Vector3 Lost, Vector3 Found)>();
        resting.Begin();
        var all = items.ToList();
        for (int i = 0; i < all.Count; i++)
        {
            var item = all[i];
            var known = taken.GetValueOrDefault(item) ?? FindStocked(item, stocks);
            if (known is null && FindComeAlong(item.Item) is { } there)
            {
                all.AddRange(TakeOff(item, there));
                continue;
            }

            if (known is null && IsLaidOutAnew(item)) continue;

            var (position, rotation) = place.PoseOf(item);
            bool isHere = Array.Exists(places, p => p.Covers(position)) // or below, in a neighbour's garden
                || (known is not null && Vector3.Distance(known.Transform.Position, position) < AtHome) // where it came with the place
                || (item.IsAsleep && place.Area.DistanceSquared(place.Transform.ToLocalPoint(position)) < DoorStep * DoorStep) // or just beside it
                || PlacesToCome.Cover(position, place.SceneObject.Scene);
            if (!isHere)
            {
                (position, rotation) = known?.Get<ObjectGravityScalar>() is not null
                    ? (known.Transform.Position, known.Transform.Rotation) // no tide brings back what drifted off: it begins anew
                    : (WashUp(position, heaps), item.IsAsleep ? rotation : place.WashedUp.Rotation);
            }
            var thing = known is null
                ? item.Item.InstantiateItemFromSerializedInfo(position, rotation, place.GetTransientSceneRoot())?.PickupableItem
                : Restore(known, item.Item, position, rotation);
            if (thing == null) continue;

            if (known is null && item.Name is not null) thing.Name = item.Name; // what came with the place has its own
            if (item.Set is { } set) thing.WorldItem.PutAside(set);
            else resting.Add(thing, isHere ? item : null, position, rotation);
            if (Array.Find(spots, s => s.Name == item.Spot) is { } spot) thing.Transform.SetParent(spot.Storage);
        }
        if (place.IsActive) place.Start(resting.LayToRest());
    }

    /// <summary>The cup that a rack has put where the guest filled one.</summary>
    private PickupableItem FindStocked(LooseItem item, IStocksItself[] stocks)
    {
        var spot = place.PoseOf(item).Position;
        foreach (var stock in stocks)
            foreach (var thing in ((Component)stock).AllBelow<PickupableItem>())
                if (thing.SceneObject.Template == item.Item.ID && Vector3.Distance(thing.Transform.Position, spot) < Resting.Unmoved) return thing;
        return null;
    }

    /// <summary>Older games kept what its place lays out by now, and knew no kind for it.</summary>
    private bool IsLaidOutAnew(LooseItem item) => IsNoKind(item.Item.ID)
        && Array.Exists(place.Transform.Parent.AllBelow<ILaidOutAnew>(), t => t.IsLaidOutAnew && ((Component)t).Name == item.Name);

    /// <summary>One above the other, so that they fall onto a heap; but what lay in a bowl comes down with it.</summary>
    private Vector3 WashUp(Vector3 position, List<(Vector3 Lost, Vector3 Found)> heaps)
    {
        int heap = heaps.FindIndex(h => Vector3.Distance(h.Lost, position) < PlaceMemory.InOneHand);
        if (heap < 0)
        {
            heap = heaps.Count;
            heaps.Add((position, place.WashedUp.Position + (0.2f * heap * Vector3.Up)));
        }
        return position - heaps[heap].Lost + heaps[heap].Found;
    }

    /// <summary>Games and machines know the things that came with the place: pins, weights, what belongs to a
    /// play. So these are used again, but for what is put together of others.</summary>
    /// <param name="authored">Keeps those that nobody saved.</param>
    private static Dictionary<LooseItem, PickupableItem> TakeAuthored(LooseItem[] items, List<PickupableItem> authored)
    {
        var taken = new Dictionary<LooseItem, PickupableItem>();
        foreach (bool byName in (bool[])[true, false])
            foreach (var item in items)
            {
                if (taken.ContainsKey(item) || authored.Find(i => IsSame(i, item) && (!byName || i.Name == item.Name)) is not { } match) continue;

                taken[item] = match;
                authored.Remove(match);
            }
        return taken;

        static bool IsSame(PickupableItem authored, LooseItem saved) =>
            (authored.WorldItem.TemplateName == saved.Item.ID || WasOfCommonTemplate(authored, saved))
            && authored.WorldItem.GetPropertyItem<AttachItem>()?.AttachPoints.Exists(static p => p.HasChildren) != true
            && (authored.Get<UniqueObject>()?.UniqueObjectData?.UniqueName ?? "") == (saved.Item.UniqueName ?? "");
    }

    /// <summary>In older games, and only its place told it to come back.</summary>
    private static bool WasOfCommonTemplate(PickupableItem authored, LooseItem saved) => authored.Name == saved.Name && authored.TryGet<ComesBack>(out _)
        && saved.Item.GetPropertyItemStateByType(typeof(ComesBack).AssemblyQualifiedName) is not null;

    private PickupableItem Restore(PickupableItem thing, WorldItemState state, Vector3 position, Quaternion rotation)
    {
        // What still lies where it came stays below whatever rules over it, a locked door for one.
        if (Vector3.Distance(thing.Transform.Position, position) > Resting.Unmoved)
        {
            thing.Transform.SetParent(place.GetTransientSceneRoot());
            thing.Enabled = true;
            if (thing.TryGet(out ChangeKinematicWhenGrabbed post)) post.BeAsLeftByHand();
        }
        if (thing.Rigidbody is { } body) body.SetPose(position, rotation);
        else thing.Transform.SetPose(position, rotation);
        if (!place.IsOfOlderGame && thing.TryGet<Origin>(out _)) Origin.Set(thing.WorldItem, null); // it may be another one that lay here
        state.ApplyStateToExistingWorldItem(thing.WorldItem);
        return thing;
    }

    /// <summary>Of unique things, the one counts that the player has.</summary>
    private static SceneObject FindComeAlong(WorldItemState item) =>
        item.IsUnique ? UniqueObjectManager.Instance.Find(item.UniqueName)?.SceneObject : null;

    /// <summary>What the player had put onto one that stayed behind, as a photo on the camera.
    /// What such a thing always wears, the other one has, too.</summary>
    private static IEnumerable<LooseItem> TakeOff(LooseItem left, SceneObject there) =>
        (SavedOn(left.Item) ?? [])
            .Where(a => there.TryGet(out AttachItem wearer) && wearer.AttachPoints.Exists(p => p.Name == a.ParentPointName && p.ChildPrefabs.Count == 0))
            .Select(a => new LooseItem { Item = a.ChildItemState, Position = left.Position, Rotation = left.Rotation, IsBeyond = left.IsBeyond });

    private static AttachItem._SerializedAttachment[] SavedOn(WorldItemState item) =>
        item?.GetPropertyStateValueByKey(typeof(AttachItem).AssemblyQualifiedName, nameof(AttachItem.SerializedChildAttachments)) as AttachItem._SerializedAttachment[];
}
