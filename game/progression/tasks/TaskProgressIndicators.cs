/// <summary>A dot for a page: done, in view, or still to come.</summary>
public class TaskProgressIndicatorController : Component
{
    public enum ProgressState { Untracked, Incomplete, Active, Complete }

    [Authored] private SpriteRenderer spriteRenderer;
    [Authored] private Sprite incompleteSprite, activeSprite, completeSprite;
    [Authored] private Color completeColor = new(0.4941176f, 1f, 0.1176471f);

    public PageData PageData { get; private set; }
    public bool IsIndicatorForCurrentPage { get; private set; }

    /// <summary>
    /// Checked from top to bottom, so completion outweighs being current, and a dot without a page
    /// is Untracked whatever its flag says.
    /// </summary>
    public ProgressState State => PageData == null ? ProgressState.Untracked
        : PageData.AllSubtasksComplete ? ProgressState.Complete
        : IsIndicatorForCurrentPage ? ProgressState.Active
        : ProgressState.Incomplete;

    public void SetPageData(PageData page)
    {
        PageData = page;
        UpdateState();
    }

    public void SetIsIndicatorForCurrentPage(bool isCurrent)
    {
        IsIndicatorForCurrentPage = isCurrent;
        UpdateState();
    }

    /// <summary>
    /// Both setters end here. The manager reaches it through SetIsIndicatorForCurrentPage, which
    /// redraws a dot even if its flag stays the same.
    /// </summary>
    public void UpdateState()
    {
        var state = State;
        spriteRenderer.Sprite = state switch
        {
            ProgressState.Complete => completeSprite,
            ProgressState.Active => activeSprite,
            ProgressState.Incomplete => incompleteSprite,
            _ => null,
        };
        spriteRenderer.Color = state == ProgressState.Complete ? completeColor : Color.White;
    }
}

/// <summary>The row of dots under a task: one for each page.</summary>
public class TaskProgressIndicatorManager : Component
{
    [Authored] private TaskProgressIndicatorController taskProgressIndicatorPrefab;
    /// <summary>
    /// The step from one page's dot to the next. It is used negated, since new dots are added at
    /// the front.
    /// </summary>
    [Authored] private Vector3 indicatorOffset;

    /// <summary>
    /// In page order, with the last page at the end. Dots are added but not removed, so a shorter
    /// task leaves spare ones at the front.
    /// </summary>
    private readonly List<TaskProgressIndicatorController> indicators = [];

    /// <summary>The last dots are used, so that the row ends in the same place for every task.</summary>
    public void SetupIndicators(IReadOnlyList<PageData> pages)
    {
        while (indicators.Count < pages.Count)
        {
            var added = taskProgressIndicatorPrefab.Copy(Transform);
            // The first dot made stands at zero and later ones lead away from it: an offset of 0.1
            // along x gives 0, -0.1, -0.2. Inserting them at the front keeps the list in reading
            // order.
            added.Transform.LocalPosition = -indicatorOffset * indicators.Count;
            indicators.Insert(0, added);
        }
        for (int i = 0; i < indicators.Count; i++)
        {
            // Lines up the ends of both lists: with 5 dots and 3 pages, dots 0 and 1 get -2 and
            // -1, thus no page, and dot 2 gets page 0.
            int page = i + pages.Count - indicators.Count;
            // Must happen before SetPageData, as the dot holds the only record of the old page.
            if (indicators[i].PageData is { } before) before.OnPageComplete -= PageCompleted;
            indicators[i].SetPageData(page < 0 ? null : pages[page]);
        }
        // A loop of its own, after all old pages are let go: otherwise a later dot that still held
        // one of the new pages would undo its subscription.
        foreach (var page in pages)
        {
            // Removing first does nothing if there is no subscription, and prevents a second one
            // if a page is listed twice.
            page.OnPageComplete -= PageCompleted;
            page.OnPageComplete += PageCompleted;
        }
        MarkCurrent();
    }

    protected override void OnDestroyed()
    {
        // Otherwise the pages would keep this row referenced and go on calling it.
        foreach (var indicator in indicators)
            if (indicator.PageData is { } page) page.OnPageComplete -= PageCompleted;
    }

    private void PageCompleted(PageData page) => MarkCurrent();

    private void MarkCurrent()
    {
        // The first incomplete page counts, even if a later one is done already. If all are
        // complete this is null, and no dot is current.
        var current = indicators.Find(static i => i.PageData != null && !i.PageData.AllSubtasksComplete);
        foreach (var indicator in indicators) indicator.SetIsIndicatorForCurrentPage(indicator == current);
    }
}
