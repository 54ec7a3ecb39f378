/// <summary>What the task board shows at a time.</summary>
public class PageData : Asset
{
    public enum PageLayoutTypes { AUTO_GRID = 1, MANY_TO_ONE = 2, MANY_TO_ONE_WITH_FINAL_STEP = 3, MANY_TO_FINAL_STEP = 4, CUSTOM = 5 }

    [Authored] private PageLayoutTypes pageLayoutType = PageLayoutTypes.AUTO_GRID;
    [Authored] private Sprite layoutDependantSpriteOne;

    /// <summary>Shown in place of a plain page.</summary>
    [Authored] private TaskPageCustomLayoutController customLayoutOverride;
    [Authored] private List<SubtaskData> subtaskDatas = [];

    /// <summary>Its last subtask is done.</summary>
    public event Action<PageData> OnPageComplete = delegate { };

    public PageLayoutTypes PageLayoutType => pageLayoutType;
    public Sprite LayoutDependantSpriteOne => layoutDependantSpriteOne;
    public TaskPageCustomLayoutController CustomLayoutOverride => customLayoutOverride;
    public List<SubtaskData> SubtaskDatas => subtaskDatas;
    public bool AllSubtasksComplete => subtaskDatas.TrueForAll(static s => s.IsComplete);

    /// <summary>Nothing is done yet.</summary>
    public void GeneratePage()
    {
        foreach (var subtask in subtaskDatas)
        {
            subtask.GenerateSubtask();
            subtask.OnSubtaskComplete -= SubtaskCompleted;
            subtask.OnSubtaskComplete += SubtaskCompleted;
        }
    }

    private void SubtaskCompleted(SubtaskData subtask)
    {
        if (!AllSubtasksComplete) return;

        foreach (var each in subtaskDatas) each.OnSubtaskComplete -= SubtaskCompleted;
        OnPageComplete(this);
    }

    /// <summary>Whatever is left of it counts as done.</summary>
    public void CompletePage()
    {
        if (AllSubtasksComplete) return;

        foreach (var subtask in subtaskDatas)
        {
            subtask.OnSubtaskComplete -= SubtaskCompleted;
            if (!subtask.IsComplete) subtask.CompleteSubtask();
        }
        OnPageComplete(this);
    }
}

/// <summary>A thing to do, shown with up to two pictures and a count.</summary>
public class SubtaskData : Asset
{
    public enum SubtaskIconLayoutTypes { DEFAULT, SINGLEICON, COMPLETELYHIDDEN }

    [Authored] private SubtaskIconLayoutTypes subtaskIconLayoutType;
    [Authored] private Sprite layoutDependentSpriteOne, layoutDependentSpriteTwo;

    /// <summary>How often it has to be done.</summary>
    [Authored] private int counterSize;
    [Authored] private List<SubtaskData> subtasksToAutoComplete = [];

    /// <summary>Those that are done with this one tell it first.</summary>
    public event Action<SubtaskData> OnSubtaskComplete = delegate { };

    public SubtaskIconLayoutTypes SubtaskIconLayoutType => subtaskIconLayoutType;
    public int CounterSize => counterSize;

    // As brains want it this time.
    public int CounterSizeOverride { get; set; }
    public Sprite SpriteOneOverride { get; set; }
    public Sprite SpriteTwoOverride { get; set; }

    public float PercentComplete { get; private set; }
    public bool IsComplete { get; private set; }

    public void GenerateSubtask()
    {
        (PercentComplete, IsComplete) = (0f, false);
        (CounterSizeOverride, SpriteOneOverride, SpriteTwoOverride) = (counterSize, layoutDependentSpriteOne, layoutDependentSpriteTwo);
    }

    public void CompleteSubtask()
    {
        (IsComplete, PercentComplete) = (true, 1f);
        foreach (var other in subtasksToAutoComplete)
            if (!other.IsComplete) other.CompleteSubtask();
        OnSubtaskComplete(this);
    }

    /// <summary>0 to 1. Less than all opens it again.</summary>
    public void SetPercentComplete(float completionPercent)
    {
        if (completionPercent < 1f) (IsComplete, PercentComplete) = (false, MathF.Max(completionPercent, 0f));
        else if (!IsComplete) CompleteSubtask();
    }
}
