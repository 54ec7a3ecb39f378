using System.Collections;
using QuillfenVR;

/// <summary>A place in the drawer, and the goal that opens it.</summary>
public class DecoSubgoalPair
{
    public GoalData decoGoal;
    public AttachPoint attachPoint;
    public bool startUnlocked;
    internal bool isUnlocked;
}

/// <summary>Holds decorations for castles, of each as many as one takes, once the guest has come by the first.</summary>
public class SandboxShellDrawerController : Component
{
    [Authored] private WorldItem worldItem;
    [Authored] private UnlockableDecorationItemCollectionZone collectionZone;

    /// <summary>Where a thing that was brought vanishes.</summary>
    [Authored] private OneShotEffect poofEffect;
    [Authored] private DecoSubgoalPair[] DecorationUnlockData = [];

    protected override void OnEnabled()
    {
        GoalManager.Instance?.OnGoalCompleted += CompletedLockedDeco;
        collectionZone.OnPropertyItemEntered += ItemEnteredZone;
        Start(UnlockFound());
    }

    protected override void OnDisabled()
    {
        GoalManager.Instance?.OnGoalCompleted -= CompletedLockedDeco;
        collectionZone.OnPropertyItemEntered -= ItemEnteredZone;
    }

    /// <summary>Some may have been found elsewhere, while the beach slept.</summary>
    private IEnumerator UnlockFound()
    {
        yield return null;

        foreach (var place in DecorationUnlockData)
        {
            if (place.decoGoal.IsComplete) UnlockDeco(place);
            else if (place.startUnlocked)
            {
                UnlockDeco(place);
                GoalManager.Instance.CompleteGoal(place.decoGoal);
            }
        }
    }

    private static void UnlockDeco(DecoSubgoalPair place)
    {
        if (place.isUnlocked) return;

        place.attachPoint.ForceRefill(immediate: !place.attachPoint.SceneObject.ActiveInHierarchy, playAudio: true);
        place.attachPoint.InitialChildCount = place.attachPoint.MinChildCount = 1;
        place.isUnlocked = true;
    }

    private void CompletedLockedDeco(GoalData goal)
    {
        if (Array.Find(DecorationUnlockData, p => p.decoGoal == goal) is { } place) UnlockDeco(place);
    }

    private void ItemEnteredZone(UnlockableDecorationItem item)
    {
        if (Array.Find(DecorationUnlockData, p => p.decoGoal == item.Subgoal && !p.isUnlocked) is not { } place) return;

        GoalManager.Instance.CompleteGoal(place.decoGoal);
        if (!place.isUnlocked) return; // nobody takes a thing and gives nothing

        OneShotEffectManager.Instance.PlayEffect(poofEffect, item.Transform.Position, item.Transform.Rotation);
        Destroy(item.SceneObject);
        worldItem.Report(WorldEvents.ATTACHED_ANY_TO);
    }
}
