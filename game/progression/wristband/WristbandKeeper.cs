using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Who was given a wristband wears it on later visits, too.</summary>
public class WristbandKeeper : Component
{
    [Authored] private GoalData goalWhenGiven;
    [Authored] private WristbandController wristbandPrefab;

    protected override void OnEnabled() => MultiSceneController.Instance.OnSceneGroupTransitionSettlingTimeBegan += Arrived;

    protected override void OnDisabled() => MultiSceneController.Instance?.OnSceneGroupTransitionSettlingTimeBegan -= Arrived;

    private void Arrived(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        var hands = Rig.Hands;
        var worn = hands.Select(static h => h.Get<WristbandUser>().Band).FirstOrDefault(static b => b != null);
        bool isOwned = GoalManager.Instance.IsGoalCompleted(goalWhenGiven);
        if (isOwned == (worn != null)) return;

        if (!isOwned) Destroy(worn.SceneObject);
        else
            hands[0].Get<WristbandUser>().AttachExistingWristband(SpawnUtils.SpawnFromTemplate(wristbandPrefab, hands[0].Transform.Position, Quaternion.Identity));
    }
}
