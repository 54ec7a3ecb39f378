using System.Collections;
using System.Text;
using QuillfenVR.Brain;
using QuillfenVR.Teleportation;

namespace QuillfenVR.Saving;

/// <summary>A whole saved game: what all scenes share, and each scene that was saved so far.</summary>
/// <remarks>Between two saves it shares its items' states with the live items; one that was read from a file owns all it holds.</remarks>
public class SaveState
{
    public DateTime Timestamp;
    public string CurrentScene;

    /// <summary>The unique name of the zone in which the player stood.</summary>
    public string CurrentTeleportZone;
    public BrainVariableListState GlobalBrainVariableList;
    public WorldItemState[] GlobalPersistentItems;
    public SceneState[] SceneStates;

    /// <summary>Takes the world as it is now. What isn't loaded stays as it was.</summary>
    public void UpdateContents()
    {
        for (var steps = UpdateInSteps(); steps.MoveNext();) { }
    }

    /// <summary>Takes the world in many small steps, between which nothing may change.</summary>
    internal IEnumerator UpdateInSteps()
    {
        Timestamp = DateTime.UtcNow.ToLocalTime();
        CurrentScene = World.Current.Scenes.Active.Name;
        if (TeleportManager.Instance?.CurrentZoneData is { } zone) CurrentTeleportZone = zone.UniqueName;
        GlobalBrainVariableList = new BrainVariableListState("Global", BrainManager.Instance.GlobalVariableListStatus);
        GlobalPersistentItems = SerializationHelper.BuildWorldItemStateList(
            GlobalPersistentItems, [.. SaveStateManager.Instance.GlobalPersistentItems], representsInstances: false);
        GetSceneStateForScene(CurrentScene, createIfMissing: true);
        // A scene that the player has left since the last save counts, too.
        foreach (var (scene, items) in SaveStateManager.Instance.ScenePersistentItems)
            if (items.Count > 0) GetSceneStateForScene(scene, createIfMissing: true);
        foreach (var scene in SceneStates)
            for (var steps = scene.UpdateInSteps(); steps.MoveNext();) yield return steps.Current;
    }

    public SceneState GetSceneStateForScene(string name, bool createIfMissing)
    {
        if (Array.Find(SceneStates ?? [], s => s.SceneName == name) is { } known) return known;
        if (!createIfMissing) return null;

        var created = new SceneState { SceneName = name };
        SceneStates = [.. SceneStates ?? [], created];
        return created;
    }

    /// <summary>The rest of the scene is taken with the next save.</summary>
    internal void KeepBrainsOfScene(string name)
    {
        var scene = GetSceneStateForScene(name, createIfMissing: false);
        if (scene is null) SceneStates = [.. SceneStates ?? [], scene = new() { SceneName = name }];
        scene.UpdateBrains();
    }

    /// <summary>From its scene, or from where it was when the game was saved: places may have moved into another scene since.</summary>
    public WorldItemState GetStateOfPersistentItem(string uniqueName, string scene) =>
        GetSceneStateForScene(scene, createIfMissing: false)?.GetStateOfPersistentItem(uniqueName)
        ?? SceneStates?.Select(s => s.GetStateOfPersistentItem(uniqueName)).FirstOrDefault(static s => s is not null);

    public WorldItemState GetStateOfGlobalPersistentItem(string uniqueName) => Array.Find(GlobalPersistentItems ?? [], i => i.ID == uniqueName);

    public void ApplyStateToWorld()
    {
        (GlobalBrainVariableList ?? new()).ApplyToVariableListStatusController(BrainManager.Instance.GlobalVariableListStatus);
        // The goals come first: others ask how far the player has come.
        var goals = GetStateOfGlobalPersistentItem("Quorral_GoalManager");
        PersistentItem[] live = [.. SaveStateManager.Instance.GlobalPersistentItems];
        foreach (var (item, state) in live.Select(i => (i, GetStateOfGlobalPersistentItem(i.UniqueName))).OrderByDescending(e => e.Item2 == goals))
        {
            if (item == null) continue;

            // Nothing of the game that was played before may be left.
            if (state is null) SaveStateManager.Instance.RestoreAuthoredState(item);
            else state.ApplyStateToExistingWorldItem(item.WorldItem);
        }
        ApplySceneStateToCurrentScene();
    }

    public void ApplySceneStateToCurrentScene() => GetSceneStateForScene(World.Current.Scenes.Active.Name, createIfMissing: false)?.ApplyStateToCurrentScene();

    /// <summary>Whether the save holds a unique object as something that is yet to be made, wherever it was left.</summary>
    public bool DoesVirtualInstanceOfUniqueObjectExistWithinSave(UniqueObjectData data)
    {
        return IsIn(GlobalPersistentItems) || Array.Exists(SceneStates ?? [], s => IsIn(s.PersistentItems));

        bool IsIn(WorldItemState[] items) =>
            Array.Exists(items ?? [], i => i is { IsUnique: true, RepresentsItemInstance: true } && i.UniqueName == data.UniqueName);
    }

    public override string ToString()
    {
        var text = new StringBuilder($"SaveState: {{\nTimeStamp: {Timestamp}\nCurrentScene: {CurrentScene}\nCurrentTeleportZone: {CurrentTeleportZone}");
        text.Append($"\nGlobalBrainVariableList: {GlobalBrainVariableList?.ToString() ?? "null"}\nGlobalPersistentItems: ");
        foreach (var item in GlobalPersistentItems ?? []) text.Append('\n').Append(item);
        text.Append("SceneStates: ");
        foreach (var scene in SceneStates ?? []) text.Append('\n').Append(scene);
        return text.ToString();
    }
}
