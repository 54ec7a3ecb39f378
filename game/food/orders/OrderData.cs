using QuillfenVR;

/// <summary>What a guest would like to eat. Whoever notices that it was made completes the goal.</summary>
public class OrderData : Asset
{
    [Authored] private GoalData completionGoal;
    [Authored] private Sprite orderSprite;

    /// <summary>What to give, where there is no picture.</summary>
    [Authored] private string fallbackOrderText = "";
    [Authored] private Color optionalColor = Color.White;
    [Authored] private string optionalColorText = "";

    public GoalData CompletionGoal => completionGoal;
    public Sprite OrderSprite => orderSprite;
    public string FallbackOrderText => fallbackOrderText;
    public Color OptionalColor => optionalColor;
    public string OptionalColorText => optionalColorText;
    public bool IsComplete => completionGoal != null && completionGoal.IsComplete;
}
