/// <summary>The row of dots under a task: one for each page.</summary>
public class TaskProgressIndicatorManager : Component
{
    [Authored] private TaskProgressIndicatorController taskProgressIndicatorPrefab;

    /// <summary>The way from a page to the one before it; the second to last page is in the middle.</summary>
    [Authored] private Vector3 indicatorOffset;

    private readonly List<TaskProgressIndicatorController> indicators = [];

    /// <summary>The last dots are used, so that the row ends in the same place for every task.</summary>
    public void SetupIndicators(IReadOnlyList<PageData> pages)
    {
        while (indicators.Count < pages.Count)
        {
            var added = taskProgressIndicatorPrefab.Copy(Transform);
            added.Transform.LocalPosition = indicatorOffset * (indicators.Count - 1);
            indicators.Insert(0, added);
        }
        for (int i = 0; i < indicators.Count; i++)
        {
            int page = i + pages.Count - indicators.Count;
            if (indicators[i].PageData is { } before) before.OnPageComplete -= PageCompleted;
            indicators[i].SetPageData(page < 0 ? null : pages[page]);
        }
        foreach (var page in pages)
        {
            page.OnPageComplete -= PageCompleted;
            page.OnPageComplete += PageCompleted;
        }
        MarkCurrent();
    }

    protected override void OnDestroyed()
    {
        foreach (var indicator in indicators)
            if (indicator.PageData is { } page) page.OnPageComplete -= PageCompleted;
    }

    private void PageCompleted(PageData page) => MarkCurrent();

    private void MarkCurrent()
    {
        var current = indicators.Find(static i => i.PageData != null && !i.PageData.AllSubtasksComplete);
        foreach (var indicator in indicators) indicator.SetIsIndicatorForCurrentPage(indicator == current);
    }
}
