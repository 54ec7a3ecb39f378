using System.Collections;
using QuillfenVR;

/// <summary>Has the tools for the repair machine ready once the player knows what that is for.</summary>
public class JanitorDeskController : Component
{
    [Authored] private ToolChooser chooser;
    [Authored] private GoalData goalToTriggerRepairMachineDefault;

    // The counter forgets its choice when its place falls asleep.
    protected override void OnEnabled() => Start(ChooseDefault());

    private IEnumerator ChooseDefault()
    {
        yield return Wait.Seconds(1f);

        if (GoalManager.Instance.IsGoalCompleted(goalToTriggerRepairMachineDefault)) chooser.RequestModeChange(0);
    }
}
