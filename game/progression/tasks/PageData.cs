/// <summary>What the task board shows at a time.</summary>
public class PageData : NamedAsset
{
    public enum PageLayoutTypes { AUTO_GRID = 1, MANY_TO_ONE = 2, MANY_TO_ONE_WITH_FINAL_STEP = 3, MANY_TO_FINAL_STEP = 4, CUSTOM = 5 }

    [Authored] private PageLayoutTypes pageLayoutType = PageLayoutTypes.AUTO_GRID;
    [Authored] private Sprite layoutDependantSpriteOne;

    /// <summary>Shown in place of a plain page.</summary>
    [Authored] private TaskPageCustomLayoutController customLayoutOverride;

    // For authors; the board turns its pages at its own pace.
    [Authored] private float secsOfBlankBeforeAnimatingIn, secsToLingerOnCompletedSubtasks, secsOfBlankAfterAnimatingOut;
    [Authored] private List<SubtaskData> subtaskDatas = [];

    /// <summary>Its last subtask is done.</summary>
    public event Action<PageData> OnPageComplete = delegate { };

    public PageLayoutTypes PageLayoutType => pageLayoutType;
    public Sprite LayoutDependantSpriteOne => layoutDependantSpriteOne;
    public TaskPageCustomLayoutController CustomLayoutOverride => customLayoutOverride;
    public float SecsOfBlankBeforeAnimatingIn => secsOfBlankBeforeAnimatingIn;
    public float SecsToLingerOnCompletedSubtasks => secsToLingerOnCompletedSubtasks;
    public float SecsOfBlankAfterAnimatingOut => secsOfBlankAfterAnimatingOut;
    public List<SubtaskData> SubtaskDatas => subtaskDatas;

    // What a layout has room for.
    public bool PageLayoutUsesSprite => pageLayoutType is PageLayoutTypes.MANY_TO_ONE or PageLayoutTypes.MANY_TO_ONE_WITH_FINAL_STEP;
    public bool PageLayoutHasFinalStep => pageLayoutType is PageLayoutTypes.MANY_TO_ONE_WITH_FINAL_STEP or PageLayoutTypes.MANY_TO_FINAL_STEP;
    public bool PageLayoutDoesNotHaveFinalStep => !PageLayoutHasFinalStep;

    /// <summary>
    /// An empty list gives true, so a page without subtasks is complete from the start.
    /// </summary>
    public bool AllSubtasksComplete => subtaskDatas.TrueForAll(static s => s.IsComplete);

    /// <summary>Nothing is done yet.</summary>
    public void GeneratePage()
    {
        foreach (var subtask in subtaskDatas)
        {
            subtask.GenerateSubtask();
            // Taking the handler off first leaves just one on it when the page is generated again,
            // or when a subtask is listed twice.
            subtask.OnSubtaskComplete -= SubtaskCompleted;
            subtask.OnSubtaskComplete += SubtaskCompleted;
        }
    }

    private void SubtaskCompleted(SubtaskData subtask)
    {
        // A subtask sets IsComplete before it raises its event, so the last one already counts
        // here.
        if (!AllSubtasksComplete) return;

        // With the handlers gone, a subtask that is opened and completed again stays unheard until
        // GeneratePage. This also covers a last subtask that completes another: the inner event
        // finishes the page, and the outer one finds no handler.
        foreach (var each in subtaskDatas) each.OnSubtaskComplete -= SubtaskCompleted;
        OnPageComplete(this);
    }

    /// <summary>Whatever is left of it counts as done.</summary>
    public void CompletePage()
    {
        // A page that its subtasks have completed has raised OnPageComplete in SubtaskCompleted,
        // so it is not raised again here.
        if (AllSubtasksComplete) return;

        foreach (var subtask in subtaskDatas)
        {
            subtask.OnSubtaskComplete -= SubtaskCompleted;
            // An earlier subtask may have completed this one through its subtasksToAutoComplete.
            if (!subtask.IsComplete) subtask.CompleteSubtask();
        }
        OnPageComplete(this);
    }
}
