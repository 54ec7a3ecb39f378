using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>How one item wants to be treated when it is dropped or lost, and word of what happens to it. Items without it take the usual way.</summary>
[PropertyItemSettings(SaveAndLoad = false)]
public class ItemRetrievalSettings : PropertyItem
{
    [Authored] private bool retrieveWhenDropped = true;

    // When the player goes to another group of scenes: instead of the rules that hold for all.
    [Authored] private bool overrideDestroyOnFloorBehaviour, destroyIfLeftOnFloorWhenChangingSceneGroup;
    [Authored] private bool overrideDestroyWhenLostBehaviour, destroyIfLostWhenChangingSceneGroup = true;

    public event Action<WorldItem, ItemRetrievalPlayspace> OnEnteredPlayspace;
    public event Action<WorldItem, ItemRetrievalPlayspace> OnExitedPlayspace;
    public event Action<WorldItem> OnWillBeRetrieved;
    public event Action<WorldItem> OnWasRetrieved;

    public void SetRetrievedWhenDroppedSetting(bool retrieve) => retrieveWhenDropped = retrieve;
    public void WillBeRetrieved() => OnWillBeRetrieved?.Invoke(WorldItem);
    public void WasRetrieved() => OnWasRetrieved?.Invoke(WorldItem);

    private static ItemRetrievalSettings Of(WorldItem item) => item.GetPropertyItem<ItemRetrievalSettings>();

    public static bool ShouldRetrieveWhenDropped(WorldItem item) => Of(item) is not { retrieveWhenDropped: false };

    public static bool ShouldDestroyIfLeftOnFloorWhenChangingSceneGroup(WorldItem item, bool defaultSetting) =>
        Of(item) is { overrideDestroyOnFloorBehaviour: true } own ? own.destroyIfLeftOnFloorWhenChangingSceneGroup : defaultSetting;

    public static bool ShouldDestroyIfLostWhenChangingSceneGroup(WorldItem item, bool defaultSetting) =>
        Of(item) is { overrideDestroyWhenLostBehaviour: true } own ? own.destroyIfLostWhenChangingSceneGroup : defaultSetting;

    public static void ReceiveEnteredPlayspaceEvent(WorldItem item, ItemRetrievalPlayspace playspace)
    {
        if (Of(item) is { } own) own.OnEnteredPlayspace?.Invoke(item, playspace);
    }

    public static void ReceiveExitedPlayspaceEvent(WorldItem item, ItemRetrievalPlayspace playspace)
    {
        if (Of(item) is { } own) own.OnExitedPlayspace?.Invoke(item, playspace);
    }
}

/// <summary>On an item that somebody still counts on, as one frozen into ice: it is never tidied away.</summary>
public class ItemRetrievalDontDestroy : Component;

/// <summary>Marks a copy that was made to replace an item out of reach.</summary>
[PropertyItemSettings(SaveAndLoad = false)]
public class RetrievalCopiedItem : PropertyItem
{
    public WorldItem MyOriginal { get; private set; }

    public void SetMyOriginal(WorldItem original) => MyOriginal = original;

    public static bool IsCopy(WorldItem item) => item.GetPropertyItem<RetrievalCopiedItem>() is not null;

    public static void SetIsCopy(WorldItem item, bool isCopy)
    {
        var mark = item.Get<RetrievalCopiedItem>();
        if (isCopy && mark == null) item.Add<RetrievalCopiedItem>();
        else if (!isCopy && mark != null) Destroy(mark);
    }
}
