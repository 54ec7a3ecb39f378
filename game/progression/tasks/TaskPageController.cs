/// <summary>A page of the task board: subtasks in a grid, columns first.</summary>
public class TaskPageController : Component
{
    // Set in the template, in metres on the page.
    [Authored] private Rect pageContentBounds;
    /// <summary>
    /// Only x and y are read, and both widen the distance at which a page waits beside the view.
    /// </summary>
    [Authored] private Vector4 pagePadding;
    [Authored] private Vector2 subtaskPadding;
    /// <summary>
    /// Must be at least 1, since Math.Clamp in LayoutSubtasks throws when its upper limit is below
    /// its lower one.
    /// </summary>
    [Authored] private int maxRows = 2;
    [Authored] private float maxSubtaskScale = 1f;
    [Authored] private SubtaskDisplayController subtaskDisplayControllerPrefab;
    [Authored] private SpriteRemapCollectionData spriteRemapper;

    /// <summary>
    /// Copies made so far, kept for reuse: the one at index i serves subtask i of whichever page is
    /// set up. The list below holds those in use for the present page.
    /// </summary>
    private readonly List<SubtaskDisplayController> allSubtaskDisplays = [];
    private readonly List<SubtaskDisplayController> currentSubtaskDisplays = [];
    private TaskBoardController board;

    public PageData PageData { get; protected set; }
    public IReadOnlyList<SubtaskDisplayController> CurrentSubtaskDisplays => currentSubtaskDisplays;

    /// <summary>
    /// The board is looked up at first use and then remembered. Without one, a subtask counts as
    /// not begun.
    /// </summary>
    private float DoneOf(SubtaskData subtask) =>
        (board ??= GetAbove<TaskBoardController>(includeInactive: true)).Alive is { } known ? known.GetCompletionPercentageForSubtask(subtask) : 0f;

    // ---- what is on it ----

    /// <param name="page">None leaves it empty.</param>
    public virtual void Setup(PageData page)
    {
        PageData = page;
        // Has to come before the Clear, because this list is the only record of which displays are
        // showing.
        foreach (var display in currentSubtaskDisplays) display.SceneObject.SetActive(false);
        currentSubtaskDisplays.Clear();
        if (page == null) return;

        for (int i = 0; i < page.SubtaskDatas.Count; i++)
        {
            // A copy is made only when this page has more subtasks than the ones before it. The
            // index grows by one each time, so a single Add is enough.
            if (i == allSubtaskDisplays.Count) allSubtaskDisplays.Add(subtaskDisplayControllerPrefab.Copy(Transform));
            Show(page.SubtaskDatas[i], allSubtaskDisplays[i]);
        }
        // Comes last because the grid depends on how many displays were shown. With another layout
        // type nothing is moved here.
        if (page.PageLayoutType == PageData.PageLayoutTypes.AUTO_GRID) LayoutSubtasks(currentSubtaskDisplays);
    }

    protected void Show(SubtaskData subtask, SubtaskDisplayController display)
    {
        display.SceneObject.SetActive(true);
        display.Setup(subtask, LookOf(subtask), DoneOf(subtask));
        currentSubtaskDisplays.Add(display);
    }

    /// <summary>
    /// DEFAULT passes two sprites and SINGLEICON one. Other values give a single icon without a
    /// sprite of its own, but still with the counter size.
    /// </summary>
    private SubtaskDisplayController.Look LookOf(SubtaskData subtask) => subtask.SubtaskIconLayoutType switch
    {
        SubtaskData.SubtaskIconLayoutTypes.DEFAULT =>
            new(
                SubtaskDisplayController.SubtaskType.Double, Remap(subtask.SpriteOneOverride),
                Remap(subtask.SpriteTwoOverride), subtask.CounterSizeOverride),
        SubtaskData.SubtaskIconLayoutTypes.SINGLEICON => new(SubtaskDisplayController.SubtaskType.Single, Remap(subtask.SpriteOneOverride), null, subtask.CounterSizeOverride),
        _ => new(SubtaskDisplayController.SubtaskType.Single, null, null, subtask.CounterSizeOverride),
    };

    private Sprite Remap(Sprite sprite) => spriteRemapper == null ? sprite : spriteRemapper.GetRemappedSprite(sprite);

    /// <summary>Shows, and ends, what was done while the page was still on its way.</summary>
    public void CatchUp()
    {
        // Goes through a copy, because a List that changes during its own foreach throws, and an
        // update may end a subtask.
        foreach (var display in currentSubtaskDisplays.ToArray()) display.UpdateCompletionPercentage(DoneOf(display.CurrentSubtaskData), instant: false);
    }

    /// <summary>
    /// Gives null if the subtask isn't on this page.
    /// </summary>
    public SubtaskDisplayController GetSubtaskDisplayFromSubtaskGoalData(SubtaskData subtask) =>
        currentSubtaskDisplays.Find(d => d.CurrentSubtaskData == subtask);

    private void LayoutSubtasks(IReadOnlyList<SubtaskDisplayController> displays)
    {
        if (displays.Count == 0) return;

        // The division rounds up: 5 subtasks with maxRows 2 give 2 rows and (4 / 2) + 1 = 3
        // columns. A single subtask gets one row, and so the full height.
        int rows = Math.Clamp(displays.Count, 1, maxRows), columns = ((displays.Count - 1) / rows) + 1;
        // The gaps are taken off before dividing: a width of 1 with 3 columns and a padding of
        // 0.05 leaves (1 - 0.1) / 3 = 0.3 for each cell.
        var cell = new Vector2((pageContentBounds.width - (subtaskPadding.x * (columns - 1))) / columns, (pageContentBounds.height - (subtaskPadding.y * (rows - 1))) / rows);
        for (int i = 0; i < displays.Count; i++)
        {
            // Fills a column from top to bottom before the next one begins: with 2 rows, index 3
            // lands in column 1, row 1.
            int column = i / rows, row = i % rows;
            var content = displays[i].SubtaskContentBounds;
            // The tighter direction decides, and one factor serves both axes, so the content fits
            // its cell without being distorted.
            float scale = MathF.Min(maxSubtaskScale, MathF.Min(cell.x / content.width, cell.y / content.height));
            displays[i].Transform.LocalScale = new Vector3(scale, scale, 1f);
            // Places the middle of the cell. Rows are counted from the top while y grows upwards,
            // so of 2 rows, row 0 lies 1.5 cells above the lower edge and row 1 half a cell, plus
            // gaps.
            displays[i].Transform.LocalPosition = new Vector3(
                pageContentBounds.x + (cell.x * (column + 0.5f)) + (subtaskPadding.x * column),
                pageContentBounds.y + (cell.y * (rows - row - 0.5f)) + (subtaskPadding.y * (rows - row - 1)), 0f);
        }
    }

    // ---- where it is: in view, to the right of it, or gone to the left ----

    private Vector3 Beside => new(pageContentBounds.x + (pageContentBounds.width * 1.5f) + pagePadding.x + pagePadding.y, 0f, 0f);

    public void BecomeNextPage()
    {
        // A move still under way would otherwise go on changing the position that is set below.
        Transform.StopTweens();
        SceneObject.SetActive(false);
        Transform.LocalPosition = Beside;
    }

    /// <param name="transitionTime">0 shows it at once.</param>
    public void BecomeCurrentPage(float transitionTime)
    {
        // Puts the page at its starting place on the right, wherever it was, and stops earlier
        // moves.
        BecomeNextPage();
        SceneObject.SetActive(true);
        if (transitionTime <= 0f) Transform.LocalPosition = Vector3.Zero;
        else Transform.MoveLocalTo(Vector3.Zero, transitionTime);
    }

    public void BecomeCompletedPage(float transitionTime)
    {
        Transform.StopTweens();
        // The page stays active until it has slid out, so that it can be seen leaving. One that is
        // inactive already is put in its place at once.
        if (transitionTime > 0f && IsActive) Transform.MoveLocalTo(-Beside, transitionTime).OnComplete(_ => SceneObject.SetActive(false));
        else
        {
            Transform.LocalPosition = -Beside;
            SceneObject.SetActive(false);
        }
    }
}
