/*
 * Holds what a saved game keeps of one scene and carries it both ways between the save and the
 * live scene. UpdateInSteps gathers live items and brains through SaveStateManager and
 * BrainManager, and ApplyStateToCurrentScene gives the saved states back to them by name. On
 * gathering, live states come first and older entries stay for whatever has no newer one, so items
 * that nobody has met yet are not dropped. SceneName must be set before either, as the lookups go
 * by it. The enumerator has to be run to its end, since the arrays are replaced only after its
 * last step.
 */
using System.Collections;
using System.Text;
using QuillfenVR.Brain;

namespace QuillfenVR.Saving;

/// <summary>What is saved of one scene.</summary>
[SaveAndLoadSupportedClass]
public class SceneState
{
    [SaveAndLoad] public string SceneName;
    /// <summary>
    /// Null until something was saved, so readers here put an empty list in its place.
    /// </summary>
    [SaveAndLoad] public WorldItemState[] PersistentItems;
    [SaveAndLoad] public BrainInstanceState[] BrainInstanceStates;

    /// <summary>What is still as it was saved: nobody has been where it is since the game was loaded.</summary>
    public IEnumerable<WorldItemState> ItemsToCome
    {
        get
        {
            var live = SaveStateManager.Instance.GetListOfPersistentItemsForScene(SceneName).Select(static i => i.UniqueName).ToHashSet();
            return (PersistentItems ?? []).Where(i => !live.Contains(i.ID));
        }
    }

    /// <summary>Takes the scene as it is now, with a step for each item that has changed. Those that say true are long ones.</summary>
    internal IEnumerator UpdateInSteps()
    {
        var live = SaveStateManager.Instance.GetListOfPersistentItemsForScene(SceneName);
        if (live.Where(static i => i.WorldItem.IsDirty).Select(static i => i.Get<IBuiltForEachSave>()).FirstOrDefault(static p => p is not null) is { } place)
        {
            yield return true;
            place.LookAround();
            yield return true;
        }
        // A copy, because the scene goes on between two steps and its list may change meanwhile.
        foreach (var item in live.ToArray())
        {
            item.BuildWorldItemState(representsInstance: false, out bool wasDirty);
            if (wasDirty) yield return null;
        }
        PersistentItems = SerializationHelper.BuildWorldItemStateList(PersistentItems, [.. live], representsInstances: false);
        UpdateBrains();
    }

    internal void UpdateBrains()
    {
        var brains = FindBrains().Where(static b => b.HasLocalVariablesThatNeedSaving).Select(static b => new BrainInstanceState(b));
        // The first of a name wins: with a live "Door" and a saved "Door" and "Lamp", the live
        // Door and the saved Lamp remain.
        BrainInstanceStates = [.. brains.Concat(BrainInstanceStates ?? []).DistinctBy(static b => b.InstanceObjectName)];
    }

    public WorldItemState GetStateOfPersistentItem(string uniqueName) => Array.Find(PersistentItems ?? [], i => i.ID == uniqueName);

    /// <summary>In older games it has the name of its object alone.</summary>
    internal BrainInstanceState GetStateOfBrainInstance(BrainInstanceStatusController brain)
    {
        string name = BrainInstanceState.NameOf(brain);
        return Array.Find(BrainInstanceStates ?? [], b => b.InstanceObjectName == name)
            ?? Array.Find(BrainInstanceStates ?? [], b => b.InstanceObjectName == brain.ObjectInstance.Name);
    }

    public void ApplyStateToCurrentScene()
    {
        // A copy again, so that an item may join or leave the list while states are applied.
        foreach (var item in SaveStateManager.Instance.GetListOfPersistentItemsForScene(SceneName).ToArray())
        {
            if (item == null) continue;

            // An item without a saved state still has to be told that loading is over.
            if (GetStateOfPersistentItem(item.UniqueName) is { } state) state.ApplyStateToExistingWorldItem(item.WorldItem);
            else item.WorldItem.CompleteDeserialization();
        }
        foreach (var brain in FindBrains()) GetStateOfBrainInstance(brain)?.ApplyStateToExistingBrainInstance(brain);
    }

    /// <summary>Those of this scene, and those that go everywhere.</summary>
    private BrainInstanceStatusController[] FindBrains() =>
        [.. BrainManager.Instance.RegisteredInstanceStatusControllers.Where(b =>
            b.ObjectInstance.SceneObject.Scene is { } scene
            && (scene.Name == SceneName || scene.BuildIndex < 0))];

    public override string ToString()
    {
        var text = new StringBuilder($"{{SceneState:SceneName: {SceneName}\nPersistentItems: ");
        foreach (var item in PersistentItems ?? []) text.Append('\n').Append(item);
        text.Append("\nBrainInstanceStates: ");
        foreach (var brain in BrainInstanceStates ?? []) text.Append('\n').Append(brain);
        return text.Append("\n}").ToString();
    }
}
