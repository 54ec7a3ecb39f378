/*
 * Writes a goal's memory progress into a label, in one of two forms; nothing here listens for
 * goals, so the text stays as it is until Refresh is called again.
 */
using System.Globalization;
using QuillfenVR;

public enum GoalProgressDisplayType { Fraction, Percentage }

/// <summary>A label that tells how many of a goal's memories the player has.</summary>
public class GoalPercentageDisplay
{
    [Authored] private Text label;
    [Authored] private GoalData goalData;
    [Authored] private GoalProgressDisplayType displayType;

    public void Refresh()
    {
        // Only the percentage is formatted here, so 40 becomes "40%"; the fraction comes from
        // GoalManager as finished text.
        if (displayType == GoalProgressDisplayType.Percentage)
            label.Value = string.Create(CultureInfo.InvariantCulture, $"{GoalManager.Instance.GetPercentageOfSubgoalsComplete(goalData, recursive: true, onlyMemories: true)}%");
        else if (displayType == GoalProgressDisplayType.Fraction)
            label.Value = GoalManager.Instance.GetFractionOfSubgoalsCompleted(goalData, onlyMemories: true);
    }
}
