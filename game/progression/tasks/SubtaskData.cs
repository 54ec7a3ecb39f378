/// <summary>A thing to do, shown with up to two pictures and a count.</summary>
public class SubtaskData : Asset
{
    public enum SubtaskIconLayoutTypes { DEFAULT, SINGLEICON, COMPLETELYHIDDEN }

    [Authored] private SubtaskIconLayoutTypes subtaskIconLayoutType;
    [Authored] private Sprite layoutDependentSpriteOne, layoutDependentSpriteTwo;

    /// <summary>How often it has to be done.</summary>
    [Authored] private int counterSize;
    [Authored] private bool hideCounterOnJobBoard;
    [Authored] private List<SubtaskData> subtasksToAutoComplete = [];

    /// <summary>Those that are done with this one tell it first.</summary>
    public event Action<SubtaskData> OnSubtaskComplete = delegate { };

    public SubtaskIconLayoutTypes SubtaskIconLayoutType => subtaskIconLayoutType;
    public bool LayoutUsesAtLeastOneSprite => subtaskIconLayoutType is SubtaskIconLayoutTypes.DEFAULT or SubtaskIconLayoutTypes.SINGLEICON;
    public bool LayoutUsesAtLeastTwoSprites => subtaskIconLayoutType == SubtaskIconLayoutTypes.DEFAULT;
    public bool CounterSizeGreaterThanOne => counterSize > 1;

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
