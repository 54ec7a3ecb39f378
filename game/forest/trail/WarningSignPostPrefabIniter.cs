using QuillfenVR;

/// <summary>A post for a sign of its own.</summary>
public class WarningSignPostPrefabIniter : ComponentTemplateIniter<WarningSignPostController>
{
    [Authored] private SceneObject desiredSignPrefab, initialSignPrefab;
    [Authored] private GoalData goalToComplete;

    protected override void Init(WarningSignPostController copy) => copy.Init(initialSignPrefab, desiredSignPrefab, goalToComplete);
}
