using System.Globalization;
using QuillfenVR;

/// <summary>Writes how many steps of a goal are done, such as "2 / 5".</summary>
public class GoalCompletionFractionLabel : GoalListener
{
    [Authored] private Text label;
    [Authored] private GoalData goalData;

    protected override void Refresh(bool immediate)
    {
        if (goalData != null)
            label.Value = string.Create(CultureInfo.InvariantCulture, $"{GoalManager.Instance.GetNumCompletedSubgoals(goalData, recursive: false, onlyMemories: false)} / {goalData.Subgoals.Length}");
    }
}

public enum GoalProgressDisplayType { Fraction, Percentage }

/// <summary>A label that tells how many of a goal's memories the player has.</summary>
public class GoalPercentageDisplay
{
    [Authored] private Text label;
    [Authored] private GoalData goalData;
    [Authored] private GoalProgressDisplayType displayType;

    public void Refresh()
    {
        if (displayType == GoalProgressDisplayType.Percentage)
            label.Value = string.Create(CultureInfo.InvariantCulture, $"{GoalManager.Instance.GetPercentageOfSubgoalsComplete(goalData, recursive: true, onlyMemories: true)}%");
        else if (displayType == GoalProgressDisplayType.Fraction) label.Value = GoalManager.Instance.GetFractionOfSubgoalsCompleted(goalData, onlyMemories: true);
    }
}

/// <summary>Tells the progress of several goals at once.</summary>
public class ProductivityBoard : GoalListener
{
    [Authored] private SceneObject _visuals;
    [Authored] private GoalPercentageDisplay[] displays = [];

    public void ShowVisuals(bool show) => _visuals.SetActive(show);

    protected override void Refresh(bool immediate)
    {
        foreach (var display in displays) display.Refresh();
    }
}
