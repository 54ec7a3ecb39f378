using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A post that wants the right sign. Once it has it, it keeps it, and its lights go on.</summary>
public class WarningSignPostController : Component
{
    [Authored] private AttachPoint signAttachPoint;

    /// <summary>The second one hangs there at first; none for an empty post.</summary>
    [Authored] private SceneObject correctSignPrefab, initialSignPrefab;
    [Authored] private GoalData goalData;
    [Authored] private MeshRenderer[] lightMeshes = [];
    [Authored] private Material correctLightMaterial;
    [Authored] private SoundClip wrongClip, correctClip;

    private WorldItemData correctItemData;
    private bool isInitialized;

    /// <summary>What its maker says wins over what it was made with.</summary>
    public void Init(SceneObject signToSpawn, SceneObject rightSign, GoalData goal)
    {
        (goalData, correctSignPrefab) = (goal, rightSign);
        correctItemData = rightSign.Get<WorldItem>().Data;
        if (signToSpawn != null) signAttachPoint.SupplyOnly(signToSpawn);
        isInitialized = true;
    }

    protected override void OnEnabled() => Start(BeginToListen());
    protected override void OnDisabled() => signAttachPoint.OnAttached -= SignAttachPoint_OnAttached;

    protected override void OnStarted()
    {
        if (!isInitialized) Init(initialSignPrefab, correctSignPrefab, goalData);
    }

    /// <summary>What it hangs up itself is no answer.</summary>
    private IEnumerator BeginToListen()
    {
        yield return null;

        signAttachPoint.OnAttached += SignAttachPoint_OnAttached;
        KeepRightSign();
    }

    private void SignAttachPoint_OnAttached(AttachPoint point, Attachment attachment)
    {
        if (point.AttachItem.IsBeingRestored) KeepRightSign();
        else if (attachment.ChildItem.WorldItem.Data == correctItemData) CompleteSign();
        else if (wrongClip != null) AudioManager.Instance.Play(wrongClip, signAttachPoint.Transform.Position);
    }

    private void CompleteSign()
    {
        GoalManager.Instance.CompleteGoal(goalData);
        KeepRightSign();
        if (correctClip != null) AudioManager.Instance.Play(correctClip, signAttachPoint.Transform.Position);
    }

    private void KeepRightSign()
    {
        if (!GoalManager.Instance.IsGoalCompleted(goalData)) return;

        if (signAttachPoint.FirstAttachedItem?.WorldItem is { PickupableItem: { } item } sign && sign.Data == correctItemData) item.Enabled = false;
        foreach (var light in lightMeshes) light.SharedMaterial = correctLightMaterial;
    }
}
