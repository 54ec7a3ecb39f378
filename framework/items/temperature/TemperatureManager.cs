/*
 * Brings items into the temperature system and, once a frame, moves on those that aren't at the
 * temperature of their surroundings. A registered item passes through up to three waiting lists
 * before it gets its area and is initialised; ManualUpdate drives these steps and then updates the
 * list of changing items. General areas are searched by position, and the active scene's area
 * serves where none fits. When another scene becomes active, the items of the old scene area are
 * handed to the new one. An item should have one general area at a time, so the code here removes
 * it from the old before adding it to the new.
 */
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>Finds each item's surroundings, and moves on the temperature of those items that differ from theirs.</summary>
public class TemperatureManager : SingletonBehaviour<TemperatureManager>
{
    /// <summary>
    /// Also what an item heads for when it has no area and no modifier.
    /// </summary>
    public const float ROOM_TEMPERATURE_CELSIUS = 21f;

    private readonly HashSet<TemperatureItem> temperatureItems = [];
    private readonly List<TemperatureSceneArea> registeredTemperatureScenes = [];
    private readonly List<TemperatureGeneralArea> temperatureAreas = [];
    private readonly List<TemperatureModifierArea> activeTemperatureModifiers = [];
    private readonly List<TemperatureItem> nonEquilibriumTemperatureItems = [];

    // An item's way in. Scenes load first, and it needs a physics step to be known by the zones around it.
    private readonly List<TemperatureItem> itemsToRegisterWhenLoadFinished = [], itemsWaitingForFirstFixedUpdate = [], itemsToInitOnNextFrame = [];
    private bool hasFixedUpdateHappenedThisFrame;

    /// <summary>The one of the active scene; it counts for items that are in no other area.</summary>
    public TemperatureSceneArea ActiveTemperatureScene { get; private set; }

    /// <summary>
    /// Compares kinds, not degrees, and relies on the enum running from cold to hot. An item at 40
    /// degrees is SteamingHot: HotterThan Neutral holds, EqualTo BoilingHot doesn't.
    /// </summary>
    public static bool EvaluateTemperatureComparison(TemperatureComparisonType comparison, TemperatureItem item, SimplifiedTemperatureType target) => comparison switch
    {
        TemperatureComparisonType.ColderThan => item.GetSimplifiedTemperatureType() < target,
        TemperatureComparisonType.EqualOrColderThan => item.GetSimplifiedTemperatureType() <= target,
        TemperatureComparisonType.EqualTo => item.GetSimplifiedTemperatureType() == target,
        TemperatureComparisonType.EqualOrHotterThan => item.GetSimplifiedTemperatureType() >= target,
        TemperatureComparisonType.HotterThan => item.GetSimplifiedTemperatureType() > target,
        _ => false,
    };

    protected override void OnEnabled()
    {
        // The event only tells of later changes, so the scene that is already active has to be
        // looked up here.
        UpdateActiveTemperatureScene();
        World.Current.Scenes.OnActiveChanged += ActiveSceneChanged;
    }

    protected override void OnDisabled() => World.Current.Scenes.OnActiveChanged -= ActiveSceneChanged;
    protected override void OnPhysicsStep() => hasFixedUpdateHappenedThisFrame = true;

    /// <summary>Once a frame, with the game's other clocks.</summary>
    public void ManualUpdate()
    {
        if (itemsToRegisterWhenLoadFinished.Count > 0 && IsSafeToRegister)
        {
            // RegisterTemperatureItem would add to this very list while scenes are loading, which
            // would break the loop; the check above rules that out.
            foreach (var item in itemsToRegisterWhenLoadFinished) RegisterTemperatureItem(item);
            itemsToRegisterWhenLoadFinished.Clear();
        }
        while (itemsToInitOnNextFrame.Count > 0)
        {
            // Who hears of it may switch others off.
            var item = itemsToInitOnNextFrame[0];
            // Taken out before it is initialised, and always from the front: a listener that
            // disables another item removes that one from this list too, which would upset a
            // running index or a foreach.
            itemsToInitOnNextFrame.RemoveAt(0);
            FinishInitialization(item);
        }
        if (hasFixedUpdateHappenedThisFrame)
        {
            // Comes after the loop above, so these items are initialised in the next call at the
            // earliest.
            itemsToInitOnNextFrame.AddRange(itemsWaitingForFirstFixedUpdate);
            itemsWaitingForFirstFixedUpdate.Clear();
            hasFixedUpdateHappenedThisFrame = false;
        }
        // Who hears of a change can wake further items: they begin in the next frame.
        int count = nonEquilibriumTemperatureItems.Count;
        // Waking only appends, and unregistering leaves this list alone, so the indexes hold
        // during the loop. An item disabled meanwhile has IsEquilibrium set: it is skipped here
        // and swept out below.
        for (int i = 0; i < count; i++)
        {
            var item = nonEquilibriumTemperatureItems[i];
            if (!item.IsEquilibrium) item.UpdateAndCheckForEquilibrium(Time.Delta);
        }
        nonEquilibriumTemperatureItems.RemoveAll(static i => i.IsEquilibrium);
    }

    private void FinishInitialization(TemperatureItem item)
    {
        var area = FindCurrentTemperatureArea(item);
        if (area == null) return;

        // Adding comes first because the item's FinishInitialization works out its starting
        // temperature from the area it is in.
        if (area.AddTemperatureItem(item)) item.FinishInitialization();
        else Log.Error($"Failed to add {item}, to {area.Name}, ({area.SceneObject.Scene}) during init", area.SceneObject);
    }

    // ---- items ----

    private static bool IsSafeToRegister =>
        !MultiSceneController.Instance || MultiSceneController.Instance is { IsChangingSceneOrLoadingGroup: false, IsAnySceneActivating: false };

    public void RegisterTemperatureItem(TemperatureItem item)
    {
        if (!IsSafeToRegister) itemsToRegisterWhenLoadFinished.Add(item);
        else if (temperatureItems.Add(item)) itemsWaitingForFirstFixedUpdate.Add(item);
        else Log.Warning($"Attempted to register temperature item that was already registered:{item}");
    }

    public void UnregisterTemperatureItem(TemperatureItem item)
    {
        // The item may be in any stage of its way in, so each list has to forget it, or it would
        // be initialised while disabled.
        itemsToRegisterWhenLoadFinished.Remove(item);
        itemsToInitOnNextFrame.Remove(item);
        itemsWaitingForFirstFixedUpdate.Remove(item);
        // An item still held back by loading was never in this set and has no area to leave.
        if (!temperatureItems.Remove(item)) return;

        var area = item.GetCurrentTemperatureArea();
        if (area != null) area.RemoveTemperatureItem(item, findReplacement: false);
    }

    public void SetTemperatureItemAsNonEquilibrium(TemperatureItem item)
    {
        // An item that came to rest and was woken again before the sweep in ManualUpdate is still
        // listed; a second entry would move it on twice a frame.
        if (!nonEquilibriumTemperatureItems.Contains(item)) nonEquilibriumTemperatureItems.Add(item);
    }

    /// <summary>The first area that holds the item's position; else that of the scene.</summary>
    public TemperatureGeneralArea FindCurrentTemperatureArea(TemperatureItem item)
    {
        // Only the item's position counts, not its size. Where areas overlap, the one registered
        // first wins. Scene areas aren't in this list, so their bounds play no part.
        var position = item.Transform.Position;
        foreach (var area in temperatureAreas)
            if (area.IsActive && area.AreaBounds.Contains(position)) return area;
        if (ActiveTemperatureScene == null) Log.Error("FindCurrentTemperatureArea called but no temperature area of any type is registered", item.SceneObject);
        return ActiveTemperatureScene;
    }

    public void TemperatureItemTeleported(TemperatureItem item)
    {
        var (from, to) = (item.GetCurrentTemperatureArea(), FindCurrentTemperatureArea(item));
        // Most of the work is saved when the item lands in the same area. An item without an area
        // goes on, so that a teleport can give it one.
        if (from != null && from == to) return;

        if (from != null) from.RemoveTemperatureItem(item, findReplacement: false);
        if (to != null) to.AddTemperatureItem(item);
        else Log.Error($"TemperatureItem {item.Name} teleported but no temperature area could be found after the teleport", item.SceneObject);
        item.WakeUpSetToNonEquilibrium();
    }

    // ---- areas ----

    public void RegisterTemperatureArea(TemperatureGeneralArea area)
    {
        // Scene areas are kept apart, since they are chosen by the active scene and not by
        // position.
        if (area is TemperatureSceneArea scene)
        {
            if (registeredTemperatureScenes.Contains(scene)) return;

            registeredTemperatureScenes.Add(scene);
            // The scene may have become active before its area was registered, in which case the
            // change is made up for here.
            UpdateActiveTemperatureScene();
        }
        else if (temperatureAreas.Contains(area)) Log.Warning($"Attempted to register temperature area that was already registered:{area}");
        else temperatureAreas.Add(area);
    }

    public void UnregisterTemperatureArea(TemperatureGeneralArea area)
    {
        if (area is TemperatureSceneArea scene)
        {
            if (registeredTemperatureScenes.Remove(scene)) UpdateActiveTemperatureScene();
        }
        else if (!temperatureAreas.Remove(area)) Log.Warning($"Attempted to unregister temperature area that was not registered{area}");
    }

    /// <summary>For areas that heat or cool something now.</summary>
    public void RegisterTemperatureModifierArea(TemperatureModifierArea area)
    {
        if (activeTemperatureModifiers.Contains(area)) Log.Warning($"Attempted to register temperature modifier area that was already registered:{area}");
        else activeTemperatureModifiers.Add(area);
    }

    public void UnregisterTemperatureModifierArea(TemperatureModifierArea area)
    {
        if (!activeTemperatureModifiers.Remove(area)) Log.Warning($"Attempted to unregister temperature modifier area that was not registered{area}");
    }

    private void ActiveSceneChanged(Scene from, Scene to) => UpdateActiveTemperatureScene();

    /// <summary>The items of the last scene come along.</summary>
    private void UpdateActiveTemperatureScene()
    {
        var scene = World.Current.Scenes.Active;
        if (ActiveTemperatureScene != null && ActiveTemperatureScene.SceneObject.Scene == scene) return;

        var next = registeredTemperatureScenes.Find(s => s.SceneObject.Scene == scene);
        // A scene whose area isn't registered leaves the old one in force, so items aren't left
        // without an area in between.
        if (next == null || next == ActiveTemperatureScene) return;

        // The copy must be made before RemoveAllItems empties the set. No replacement is sought
        // there, as the items are added to the next area below.
        TemperatureItem[] moving = ActiveTemperatureScene == null ? [] : ActiveTemperatureScene.GetContainedTemperatureItems();
        if (ActiveTemperatureScene != null) ActiveTemperatureScene.RemoveAllItems(findReplacement: false);
        Log.Info($"Temperature Scene changed to {scene.Name}, ({(ActiveTemperatureScene == null ? "No" : moving.Length)} items will transition)", next.SceneObject);
        ActiveTemperatureScene = next;
        foreach (var item in moving)
        {
            next.AddTemperatureItem(item);
            item.WakeUpSetToNonEquilibrium();
        }
    }
}
