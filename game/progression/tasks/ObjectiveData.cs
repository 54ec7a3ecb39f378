/*
 * Generates and exchanges the pages of one goal, which is complete while all of its pages are, so
 * at once when it has none.
 */
using QuillfenVR;

/// <summary>A goal within a task, page by page.</summary>
public class ObjectiveData : Asset
{
    [Authored] private List<PageData> pages = [];

    public List<PageData> Pages => pages;
    public bool AllPagesComplete => pages.TrueForAll(static p => p.AllSubtasksComplete);

    public void GenerateObjective()
    {
        foreach (var page in pages) page.GeneratePage();
    }

    public void ReplacePage(int index, PageData newPage)
    {
        if (MathUtils.IsIndexInRange(pages, index)) pages[index] = newPage;
    }
}
