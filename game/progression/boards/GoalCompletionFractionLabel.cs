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
            label.Value = string.Create(
                CultureInfo.InvariantCulture,
                $"{GoalManager.Instance.GetNumCompletedSubgoals(goalData, recursive: false, onlyMemories: false)} / {goalData.Subgoals.Length}");
    }
}
