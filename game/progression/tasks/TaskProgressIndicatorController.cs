/// <summary>A dot for a page: done, in view, or still to come.</summary>
public class TaskProgressIndicatorController : Component
{
    public enum ProgressState { Untracked, Incomplete, Active, Complete }

    [Authored] private SpriteRenderer spriteRenderer;
    [Authored] private Sprite incompleteSprite, activeSprite, completeSprite;
    [Authored] private Color completeColor = new(0.4941176f, 1f, 0.1176471f);

    public PageData PageData { get; private set; }
    /// <summary>
    /// Set from outside and kept when the page changes. It shows only while the page is incomplete.
    /// </summary>
    public bool IsIndicatorForCurrentPage { get; private set; }

    /// <summary>
    /// The order matters: a complete page looks complete even while it is the current one, and
    /// without a page the flag has no effect. Worked out anew at each read.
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
    /// The picture doesn't follow the page by itself: when subtasks are completed, somebody has to
    /// call this or one of the setters.
    /// </summary>
    public void UpdateState()
    {
        var state = State;
        // Without a page the sprite is null, so a spare dot shows nothing.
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
