namespace QuillfenVR;

/// <summary>A place that hands out items without end. Of each of its sets, only so many may lie about.</summary>
public interface IContinuousItemSupplier
{
    /// <summary>Raised before the sets change, and once they have.</summary>
    event Action<IContinuousItemSupplier> OnSuppliedItemsWillChange;
    event Action<IContinuousItemSupplier> OnSuppliedItemsFinishedChanging;

    ContinuouslySuppliedItemSetDefinition[] GetSuppliedItems();
}

/// <summary>Kinds that are counted together.</summary>
public class ContinuouslySuppliedItemSetDefinition
{
    [Authored] private WorldItemData[] worldItemDatasToCombine = [];

    // What hangs together with other things is spared, unless these say otherwise.
    [Authored] private bool allowCleanupWhenHasChildren, allowCleanupWhenHasParent;
    [Authored] private bool overrideDefaultMaxCount;
    [Authored] private int maxCountOverrideValue = 5;

    public ContinuouslySuppliedItemSetDefinition() { }

    public ContinuouslySuppliedItemSetDefinition(WorldItemData kind, bool cleanupWithChildren, bool cleanupWithParent)
    {
        worldItemDatasToCombine = [kind];
        ChangeParentSettings(cleanupWithChildren, cleanupWithParent);
    }

    public IReadOnlyList<WorldItemData> WorldItemDatasToCombine => worldItemDatasToCombine;
    public bool AllowCleanupWhenHasChildren => allowCleanupWhenHasChildren;
    public bool AllowCleanupWhenHasParent => allowCleanupWhenHasParent;
    public bool OverrideDefaultMaxCount => overrideDefaultMaxCount;
    public int MaxCount => maxCountOverrideValue;
    public IContinuousItemSupplier HostSupplier { get; private set; }

    /// <summary>How many of the set may lie about.</summary>
    public int GetMaxCount() => overrideDefaultMaxCount ? maxCountOverrideValue : ItemRetrievalManager.Instance.ContinuouslySuppliedLimitPerArea;

    public void SetHostSupplier(IContinuousItemSupplier supplier) => HostSupplier = supplier;

    public void ChangeParentSettings(bool cleanupWithChildren, bool cleanupWithParent) =>
        (allowCleanupWhenHasChildren, allowCleanupWhenHasParent) = (cleanupWithChildren, cleanupWithParent);

    public void AddWorldItemData(WorldItemData kind)
    {
        if (!worldItemDatasToCombine.Contains(kind)) worldItemDatasToCombine = [.. worldItemDatasToCombine, kind];
    }
}

/// <summary>A supplier whose sets are chosen by a designer and never change: put it beside a dispenser.</summary>
public class ContinuouslySuppliedItemSpot : Component, IContinuousItemSupplier
{
    [Authored] private ContinuouslySuppliedItemSetDefinition[] definitions = [];

    event Action<IContinuousItemSupplier> IContinuousItemSupplier.OnSuppliedItemsWillChange { add { } remove { } }
    event Action<IContinuousItemSupplier> IContinuousItemSupplier.OnSuppliedItemsFinishedChanging { add { } remove { } }

    public ContinuouslySuppliedItemSetDefinition[] GetSuppliedItems() => definitions;

    protected override void OnEnabled() => ItemRetrievalManager.Instance.RegisterContinuousItemSupplier(this);

    protected override void OnDisabled()
    {
        ItemRetrievalManager.Instance?.UnregisterContinuousItemSupplier(this);
    }
}
