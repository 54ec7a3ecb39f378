using QuillfenVR;

public enum ToolType { Grabber, Camera, WorldMap, SpectatorCamera }

/// <summary>Where the backpack carries a tool, once the player has earned it. There is always one to be had:
/// who takes hold of the empty place gets it back from wherever it is.</summary>
public class BackpackToolSlot : Component
{
    [Authored] private ToolType toolType;

    /// <summary>Makes the tool, which is a unique object: so it is known again in a saved game.</summary>
    [Authored] private AttachPoint attachPoint;
    [Authored] private BackpackController backpack;

    /// <summary>Who takes a tool wants to use it, and sees more without the backpack.</summary>
    [Authored] private bool stowBackpackOnRemove = true;
    [Authored] private GrabbableItem optionalGrabToRetrieve;
    [Authored] private SceneObject[] objectsActiveWhenUnlocked = [];
    [Authored] private GoalData unlockGoal;

    public ToolType ToolType => toolType;
    public GoalData UnlockGoal => unlockGoal;
    public bool IsItemStowed => attachPoint.HasChildren;

    /// <summary>The tool that belongs here, also while it is out.</summary>
    public WorldItem Item => UniqueObjectManager.Instance.Find(Template.Get<UniqueObject>().UniqueObjectData.UniqueName)?.Get<WorldItem>();

    private SceneObject Template => attachPoint.ChildPrefabs[0];
    private bool IsUnlocked => unlockGoal == null || unlockGoal.IsComplete;

    protected override void OnEnabled()
    {
        attachPoint.OnChildAttached += AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached += AttachPoint_OnChildDetached;
        if (optionalGrabToRetrieve != null) optionalGrabToRetrieve.OnGrabbed += Retrieve;
        ShowHandle();
    }

    protected override void OnDisabled()
    {
        attachPoint.OnChildAttached -= AttachPoint_OnChildAttached;
        attachPoint.OnChildDetached -= AttachPoint_OnChildDetached;
        if (optionalGrabToRetrieve is not null) optionalGrabToRetrieve.OnGrabbed -= Retrieve;
    }

    public void SetUnlocked(bool isUnlocked)
    {
        if (isUnlocked)
        {
            attachPoint.SceneObject.SetActive(true);
            if (Item.Alive is { } tool) Expect(tool);
            else if (!PlacesToCome.Have(Template.Template)) RefillIfNeeded();
        }
        else
        {
            attachPoint.DestroyChildren(playEffects: true);
            attachPoint.SceneObject.SetActive(false);
        }
        foreach (var part in objectsActiveWhenUnlocked) part.SetActive(isUnlocked);
        ShowHandle();
    }

    public void RefillIfNeeded() => attachPoint.RefillIfEmpty(immediate: true, playAudio: true);

    /// <summary>Tools that a hand wears know their way home.</summary>
    public void TakeBack()
    {
        if (Item.TryGet(out HandTool tool)) tool.Stow();
        if (Item.Alive is not { } item) return;

        attachPoint.RefillAssimilator.Admit(item);
        if (item.GetPropertyItem<AttachItem>() is { HasParent: false } loose) loose.ForceAttachTo(attachPoint, playEffects: false, mute: true);
    }

    /// <summary>It may come from a saved game, or hang on the backpack that the player has at other times.</summary>
    private void Expect(WorldItem tool)
    {
        attachPoint.RefillAssimilator.Admit(tool);
        if (tool.GetAbove<BackpackToolSlot>(includeInactive: true) is not { } other || other == this) return;

        tool.GetPropertyItem<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        TakeBack();
    }

    private void ShowHandle()
    {
        if (optionalGrabToRetrieve != null) optionalGrabToRetrieve.SceneObject.SetActive(IsUnlocked && !attachPoint.HasChildren);
    }

    private void AttachPoint_OnChildAttached(AttachPoint point, Attachment attachment) => ShowHandle();

    private void AttachPoint_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_TOOL_USED, AnalyticsEvents.DATA_TOOL_NAME, attachment.ChildItem.Name);
        ShowHandle();
        if (stowBackpackOnRemove && attachment.ChildItem.WorldItem.GrabbableItem.IsCurrInHand)
            TimeManager.Invoke(backpack.Stow, BackpackController.MakeWaySeconds);
    }

    private void Retrieve(GrabbableItem handle, InteractionHandController hand)
    {
        hand.TryRelease(applyReleaseForces: false, forced: true);
        if (Item) Destroy(Item.SceneObject);
        RefillIfNeeded();
        if (Item) hand.ReGrabGrabbable(Item.GrabbableItem);
    }
}
