using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Shows the player's avatar, with what it wears, from the first place on in which there is one.</summary>
/// <remarks>For a game that begins without one. No scene has it so far: guests of the resort see themselves at once, in mirrors and from outside.</remarks>
public class PlayerAvatarAvailabilityController : Component
{
    // Until the avatar has been chosen, and after that.
    private static readonly string[] PRE_AVATAR_SCENES = [Scenes.LOADING, Scenes.TRAVEL_MUSEUM, Scenes.RESORT, Scenes.VERODIRAV];
    private static readonly string[] ANTI_AVATAR_SCENES = [Scenes.PSVRCALIBRATION, Scenes.BLANK, Scenes.LOADING, Scenes.TRAVEL_MUSEUM];

    [Authored] private PlayerPropertyItem playerPropertyItem;
    [Authored] private GoalData skinCustomizationGoal;

    private LensRequest<bool> avatarVisibilityRequest;

    private bool IsChosen => GoalManager.Instance.IsGoalCompleted(skinCustomizationGoal);
    private bool IsWanted => VEROdiravManager.IsAtWork || (IsChosen && !ANTI_AVATAR_SCENES.Contains(Place));
    private static string Place => World.Current.Scenes.Active.Name;

    protected override void OnStarted()
    {
        avatarVisibilityRequest = new(this, IsWanted);
        playerPropertyItem.AvatarVisibilityLens.AddRequest(avatarVisibilityRequest);
        SceneController.OnAnySceneActivationComplete += SceneController_OnAnySceneActivationComplete;
        GoalManager.Instance.OnGoalCompleted += GoalManager_OnGoalCompleted;
        if (VEROdiravManager.Instance.Alive is { } job) job.OnChangedDLCMode += Job_OnChangedDLCMode;
    }

    protected override void OnDestroyed()
    {
        SceneController.OnAnySceneActivationComplete -= SceneController_OnAnySceneActivationComplete;
        GoalManager.Instance?.OnGoalCompleted -= GoalManager_OnGoalCompleted;
        if (VEROdiravManager.Instance.Alive is { } job) job.OnChangedDLCMode -= Job_OnChangedDLCMode;
    }

    private void Job_OnChangedDLCMode(bool isAtWork) => Show(IsWanted);

    private void GoalManager_OnGoalCompleted(GoalData goal)
    {
        if (goal == skinCustomizationGoal) Show(true);
    }

    private void SceneController_OnAnySceneActivationComplete(SceneController scene)
    {
        if (IsChosen)
        {
            if (ANTI_AVATAR_SCENES.Contains(Place)) Show(false);
            return;
        }
        bool isEarly = ProgressionManager.IsNormalGame && PRE_AVATAR_SCENES.Contains(Place);
        Show(!isEarly);
        if (!isEarly) GoalManager.Instance.CompleteGoal(skinCustomizationGoal);
    }

    private void Show(bool isVisible)
    {
        avatarVisibilityRequest.value = isVisible;
        playerPropertyItem.AvatarVisibilityLens.Evaluate();
    }
}
