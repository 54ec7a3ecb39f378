using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

// Machines grind whatever they get. A tool without which a play can't go on lies where it first lay when the guest
// comes by again, unless there still is one somewhere.
public partial class PlaceMemory
{
    private const float SettlingTime = 0.5f; // seconds, until what a hand brings has arrived

    /// <summary>Some hung in a place made for them.</summary>
    private (WorldItemData Kind, LooseItem Thing, AttachPoint Place)[] ownTools;

    protected override void OnStarted()
    {
        base.OnStarted();
        NoteOwnTools();
        TakeOverSavedStrays();
    }

    /// <summary>Before anything is put back, all lies as it came.</summary>
    private void NoteOwnTools() => ownTools ??=
        [.. FindItems().Where(i => i is { CanBeMade: true, PickupableItem: not null } && i.Data.ComesBack && !IsCarried(i)).Select(i => (i.Data, Describe(i.PickupableItem), FindPlaceFor(i)))];

    private static AttachPoint FindPlaceFor(WorldItem tool) => tool.GetPropertyItem<AttachItem>() is { HasParent: true, ParentPoint: { ChildPrefabs.Count: 1 } place } ? place : null;

    private void Teleported(TeleportZone to, TeleportZone from) => TimeManager.Invoke(BringToolsBack, SettlingTime);

    private void BringToolsBack()
    {
        if (!IsVisited || ownTools is null) return;

        if (MultiSceneController.Instance.IsChangingSceneOrLoadingGroup)
        {
            TimeManager.Invoke(BringToolsBack, SettlingTime);
            return;
        }
        foreach (var (kind, thing, place) in ownTools)
        {
            if (NumberOf(kind) > 0 || WaitsElsewhere(thing.Item.ID)) continue;

            if (place)
            {
                if (!place.HasChildren && !place.IsRefilling) place.ForceRefill(immediate: true, playAudio: false);
                continue;
            }
            var (position, rotation) = PoseOf(thing);
            var tool = thing.Item.InstantiateItemFromSerializedInfo(position, rotation, this.GetTransientSceneRoot());
            // It may be the pot that is gone, but not its lid.
            foreach (var part in tool.AllBelow<WorldItem>())
                if (part != tool && part.Data.ComesBack && NumberOf(part.Data) > 1) DestroyNow(part.SceneObject);
            tool.PickupableItem.PhysicsItem.GoBesideOthers();
        }
    }

    private static int NumberOf(WorldItemData kind) => WorldItemTrackingManager.Instance.GetCurrentNumberOfItems(kind, includeDisabled: true);

    /// <summary>In a place that is known from the saved game only, as it isn't built yet.</summary>
    public static bool WaitsElsewhere(string id)
    {
        string[] built = [.. known.Value.Select(static p => p.Get<UniqueObject>().UniqueObjectData.UniqueName)];
        return (SaveStateManager.Instance.SaveState?.SceneStates ?? [])
            .SelectMany(static s => s.PersistentItems ?? [])
            .Any(i => !built.Contains(i.ID) && Holds(i, id));
    }

    private static bool Holds(object saved, string id) => saved switch
    {
        LooseItem loose => Holds(loose.Item, id),
        AttachItem._SerializedAttachment attached => Holds(attached.ChildItemState, id),
        WorldItemState item => item.ID == id || item.PropertyItemStates.Any(p => p.Properties.Concat(p.Fields).Any(e => Holds(e.Object, id))),
        Array list => list.Cast<object>().Any(o => Holds(o, id)),
        _ => false,
    };
}
