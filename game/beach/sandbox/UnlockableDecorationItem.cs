using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Whoever finds one and brings it to the drawer has as many as they like.</summary>
[PropertyItemSettings(SaveAndLoad = false)]
public class UnlockableDecorationItem : PropertyItem
{
    [Authored] private GoalData subgoal;

    public GoalData Subgoal => subgoal;
}

public class UnlockableDecorationItemCollectionZone : GenericPropertyItemCollectionZone<UnlockableDecorationItem>;
