using System.Collections;
using QuillfenVR.Brain;

namespace QuillfenVR.Saving;

/// <summary>Owns the saved game of this run: keeps it, writes it to its slot, and gives items back what was saved of them.</summary>
/// <remarks>It doesn't decide when to save, except when the program leaves the foreground or ends.</remarks>
public class SaveStateManager : SingletonBehaviour<SaveStateManager>
{
    private const int ItemsInAFrame = 4; // places remember hundreds of things each

    private readonly List<PersistentItem> globalPersistentItems = [];
    private readonly Dictionary<string, List<PersistentItem>> scenePersistentItems = [];
    private readonly Dictionary<PersistentItem, byte[]> authoredStates = [];
    private readonly ProposedSave upcomingSave = new();
    private int slotOfSaveState = -1;

    /// <summary>Raised before each save; a listener can forbid it.</summary>
    public event Action<ProposedSave> OnPreprocessSave;

    /// <summary>A save was tried, whether or not it reached the disk.</summary>
    public event Action OnGameSaved;
    public event Action<SaveState> OnWillLoadSaveState;
    public event Action OnGameLoaded;

    /// <summary>An item that has just woken is about to get back what was saved of it. What woke with it is still as it came.</summary>
    public event Action OnWillRestoreItem;

    /// <summary>None before the first save or load.</summary>
    public SaveState SaveState { get; private set; }
    public IReadOnlyList<PersistentItem> GlobalPersistentItems => globalPersistentItems;
    public IReadOnlyDictionary<string, List<PersistentItem>> ScenePersistentItems => scenePersistentItems;

    /// <summary>The slot on the disk; -1 for none, and then nothing is saved.</summary>
    public int SaveStateIndex { get; private set; } = -1;

    /// <summary>The next teleport shall save.</summary>
    public bool SaveNextTeleport { get; set; }

    public void SetSaveStateIndex(int index) => SaveStateIndex = index;
    public void RequestSaveNextTeleport() => SaveNextTeleport = true;

    /// <param name="allowAsync">The disk may have it all only after this call.</param>
    public void SaveFullSaveState(bool allowAsync = true)
    {
        for (var steps = SaveInSteps(allowAsync); steps.MoveNext();) { }
    }

    /// <summary>Saves over several frames, for a time in which nothing changes: the player sees nothing, and the clock stands still.</summary>
    public IEnumerator SaveInSteps(bool allowAsync = true)
    {
        Log.Info($"SaveStateManager - SaveFullSaveState allowAsync:{allowAsync}");
        if (!SaveLoadHelper.SUPPORT_SAVING || SaveStateIndex == -1 || ProgressionManager.IsDemo) yield break;

        upcomingSave.ShouldSave = true;
        OnPreprocessSave.Raise(l => l(upcomingSave));
        if (!upcomingSave.ShouldSave) yield break;

        SaveNextTeleport = false; // first: what fails asks for another save
        int slot = SaveStateIndex, steps = 0;
        SaveState ??= new SaveState();
        using (StandStill.Begin())
        {
            for (var taking = SaveState.UpdateInSteps(); Advance(taking, "Save state content updated failed!");)
                if (taking.Current is true || ++steps % ItemsInAFrame == 0) yield return null;
        }
        yield return null;

        Log.Info("SaveStateManager - SaveFullSaveState - SaveLoadHelper.WriteSaveState");
        for (var writing = Write(slot, allowAsync); Advance(writing, "Save write failed!");) yield return null;
        OnGameSaved.Raise();
    }

    private IEnumerator Write(int slot, bool allowAsync)
    {
        for (var steps = SaveLoadHelper.WriteInSteps(SaveState, slot, allowAsync); steps.MoveNext();) yield return null;
        slotOfSaveState = slot;
    }

    /// <summary>What fails ends there, and what comes after it is done all the same.</summary>
    private bool Advance(IEnumerator steps, string failure)
    {
        try
        {
            return steps.MoveNext();
        }
        catch (Exception fault)
        {
            Log.Error($"{failure} Exception: {fault}");
            RequestSaveNextTeleport();
            return false;
        }
    }

    /// <summary>Reads the slot and applies it to the world. Scenes loaded later take theirs as they come.
    /// Of a slot that can't be read, only what this run knows is left.</summary>
    public void LoadSaveState(SaveableTextureTagsFilter textureTagsFilter = default)
    {
        if (!SaveLoadHelper.SUPPORT_SAVING) return;

        if (ProgressionManager.IsDemo)
        {
            Log.Info("<b>Running in demo mode - loading of save file was cancelled</b>");
            return;
        }
        try
        {
            SaveState = SaveLoadHelper.ReadSaveState(SaveStateIndex, textureTagsFilter: textureTagsFilter);
        }
        catch (Exception fault)
        {
            Log.Error($"Save read failed! Exception: {fault}");
            if (SaveState is null || slotOfSaveState != SaveStateIndex) SaveState = new SaveState();
        }
        slotOfSaveState = SaveStateIndex;
        OnWillLoadSaveState.Raise(l => l(SaveState));
        SaveState.ApplyStateToWorld();
        OnGameLoaded.Raise();
    }

    public void PerformQuitSave(bool allowAsync = false)
    {
        try
        {
            if (World.Current.Scenes.Active.Name != Scenes.TRAVEL_MUSEUM)
            {
                Log.Info("Forcing a save because the game is quitting/backgrounding!");
                SaveFullSaveState(allowAsync);
            }
            SaveStateWriter.Finish();
            Settings.Flush();
        }
        catch (Exception fault)
        {
            Log.Info($"Application quit save failed! Exception: {fault}");
        }
    }

    /// <summary>An empty list for a scene that has none.</summary>
    public List<PersistentItem> GetListOfPersistentItemsForScene(string scene) => scenePersistentItems.GetValueOrDefault(scene) ?? [];

    public List<PersistentItem> GetOrCreatePersistentItemListForScene(string scene)
    {
        if (!scenePersistentItems.TryGetValue(scene, out var items)) scenePersistentItems[scene] = items = [];
        return items;
    }

    public void RegisterPersistentItem(PersistentItem item)
    {
        bool isGlobal = item.Type == PersistentItem.PersistentItemTypes.GlobalItem;
        string scene = item.SceneObject.Scene.Name;
        var items = isGlobal ? globalPersistentItems : GetOrCreatePersistentItemListForScene(scene);
        if (items.Contains(item)) return;

        OnWillRestoreItem.Raise();
        items.Add(item);
        if (isGlobal) authoredStates[item] = SaveStateWriter.WriteItem(item.BuildWorldItemState(representsInstance: false));
        var saved = isGlobal ? SaveState?.GetStateOfGlobalPersistentItem(item.UniqueName)
            : SaveState?.GetStateOfPersistentItem(item.UniqueName, scene);
        if (saved is not null) saved.ApplyStateToExistingWorldItem(item.WorldItem);
        else if (isGlobal) item.WorldItem.CompleteDeserialization();
    }

    /// <summary>Makes a global item what it was before any game was played with it.</summary>
    internal void RestoreAuthoredState(PersistentItem item) => SaveStateReader.ReadItem(authoredStates[item]).ApplyStateToExistingWorldItem(item.WorldItem);

    /// <summary>Gives a brain that comes with its scene back what was saved of it.</summary>
    public void RestoreBrainInstance(BrainInstanceStatusController brain)
    {
        var scene = SaveState?.GetSceneStateForScene(brain.ObjectInstance.SceneObject.Scene.Name, createIfMissing: false);
        scene?.GetStateOfBrainInstance(brain)?.ApplyStateToExistingBrainInstance(brain);
    }

    /// <summary>Brains end when the player leaves their scene. They begin again with what they remember now.</summary>
    public void KeepBrainsOfScene(string scene) => SaveState?.KeepBrainsOfScene(scene);

    /// <summary>What was saved of the item last stays in the save.</summary>
    public void UnregisterPersistentItem(PersistentItem item)
    {
        globalPersistentItems.Remove(item);
        authoredStates.Remove(item);
        foreach (var items in scenePersistentItems.Values) items.Remove(item); // it may have moved to another scene meanwhile
    }

    protected override void OnFrame() => SaveStateWriter.CommitIfReady();

    protected override void OnPauseChanged(bool isPaused)
    {
        if (!isPaused) return;

        PerformQuitSave();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false); // nobody sees it stutter now
    }

    protected override void OnQuitting() => PerformQuitSave();
}

/// <summary>A save that is about to happen.</summary>
public class ProposedSave
{
    public bool ShouldSave { get; set; }

    public void SetShouldSave(bool value) => ShouldSave = value;
}
