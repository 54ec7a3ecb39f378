using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

// Machines grind whatever they get. A tool without which a play can't go on lies where it first lay when the guest
// comes by again, unless there still is one somewhere.
public partial class PlaceMemory
{
    private const float SettlingTime = 0.5f; // seconds, until what a hand brings has arrived

    private (WorldItemData Kind, LooseItem Thing)[] ownTools;

    /// <summary>Where one comes with the place. On an earlier day it may have gone from there.</summary>
    private AttachPoint[] ownHolders;

    protected override void OnStarted()
    {
        base.OnStarted();
        NoteOwnTools();
        TakeOverSavedStrays();
    }

    /// <summary>Before anything is put back, all lies as it came.</summary>
    private void NoteOwnTools()
    {
        ownHolders ??= [.. (Home?.AllBelow<AttachPoint>(includeInactive: true) ?? []).Where(static p => p is { ChildPrefabs.Count: 1, InitialChildCount: > 0, MinChildCount: 0 }
            && KindIn(p) is { ComesBack: true } && p.GetAbove<PickupableItem>(includeInactive: true) == null)];
        ownTools ??= [.. FindOwnTools().Select(i => (i.Data, Describe(i.PickupableItem)))];
    }

    /// <summary>Looks at the place alone, not at all that its scene has: that would take long while a guest arrives.</summary>
    private IEnumerable<WorldItem> FindOwnTools()
    {
        SceneObject[] roots = Home is { } home ? [home.SceneObject] : SceneObject.Scene.Roots;
        var tables = FindTables(roots);
        return FindItems(roots).Where(i => i is { CanBeMade: true, PickupableItem: not null, Data.ComesBack: true } && ReferenceEquals(HomeOf(i, open: null), Home)
            && IsRemembered(i, tables) && IsSwitchedOn(i.Transform) && !IsCarried(i) && !ownHolders.Contains(i.GetPropertyItem<AttachItem>()?.ParentPoint));
    }

    private static WorldItemData KindIn(AttachPoint holder) => WorldItemData.GetWorldItemDataOfPrefab(holder.ChildPrefabs[0]);

    private void Teleported(TeleportZone to, TeleportZone from) => TimeManager.Invoke(BringToolsBack, SettlingTime);

    private void BringToolsBack()
    {
        if (!IsVisited || ownTools is null) return;

        if (MultiSceneController.Instance.IsChangingSceneOrLoadingGroup)
        {
            TimeManager.Invoke(BringToolsBack, SettlingTime);
            return;
        }
        foreach (var holder in ownHolders)
            if (holder && !holder.HasChildren && !holder.IsRefilling && NumberOf(KindIn(holder)) < HoldersOf(KindIn(holder)) && !WaitsElsewhere(holder.ChildPrefabs[0].Template))
                holder.ForceRefill(immediate: true, playAudio: false);
        foreach (var (kind, thing) in ownTools)
        {
            if (NumberOf(kind) > 0 || WaitsElsewhere(thing.Item.ID)) continue;

            var (position, rotation) = PoseOf(thing);
            var tool = thing.Item.InstantiateItemFromSerializedInfo(position, rotation, this.GetTransientSceneRoot());
            // It may be the pot that is gone, but not its lid.
            foreach (var part in tool.AllBelow<WorldItem>())
                if (part != tool && part.Data.ComesBack && NumberOf(part.Data) > 1) DestroyNow(part.SceneObject);
            tool.PickupableItem.PhysicsItem.GoBesideOthers();
        }
    }

    private static int NumberOf(WorldItemData kind) => WorldItemTrackingManager.Instance.GetCurrentNumberOfItems(kind, includeDisabled: true);
    private static int HoldersOf(WorldItemData kind) => known.Value.SelectMany(static p => p.ownHolders ?? []).Distinct().Count(h => h && KindIn(h) == kind);

    /// <summary>Whether there is such a thing anywhere: of what a guest wins, there needn't be a second one.</summary>
    public static bool IsThere(SceneObject template) => NumberOf(WorldItemData.GetWorldItemDataOfPrefab(template)) > 0 || WaitsElsewhere(template.Template);

    /// <summary>In a place that is known from the saved game only, as nobody has been there yet.</summary>
    public static bool WaitsElsewhere(string id) =>
        (SaveStateManager.Instance.SaveState?.SceneStates ?? []).SelectMany(static s => s.ItemsToCome).Any(i => Holds(i, id));

    private static bool Holds(object saved, string id) => saved switch
    {
        LooseItem loose => Holds(loose.Item, id),
        AttachItem._SerializedAttachment attached => Holds(attached.ChildItemState, id),
        WorldItemState item => item.ID == id || item.PropertyItemStates.Any(p => p.Properties.Concat(p.Fields).Any(e => Holds(e.Object, id))),
        Array list => list.Cast<object>().Any(o => Holds(o, id)),
        _ => false,
    };
}
