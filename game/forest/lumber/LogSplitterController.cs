using QuillfenVR;

/// <summary>A log that a hand splits. What is in it helps to light the camp fire; once that has burned, it is something else.</summary>
public class LogSplitterController : Component
{
    /// <summary>What logs are made of. Those that pile up come as a pile.</summary>
    [Authored] private PhysicsItem[] logContentPrefabs = [];
    [Authored] private PhysicsItem batteryPrefab;
    [Authored] private AttachPoint logAttach;

    /// <summary>The piece's point for it tells how thick a piece is.</summary>
    [Authored] private AttachRelationData logAttachRelation;
    [Authored] private BaseCollectionZone baseCollectionZone;
    [Authored] private GoalData setupCampfireGoal;

    private ChoppableItem logToChop;
    private BreakableItem log;

    protected override void OnEnabled()
    {
        logAttach.OnChildAttached += Block_OnChildAttached;
        baseCollectionZone.OnItemExitTrigger += Zone_OnItemExited;
        if (logAttach.FirstAttachedItem is { } item) Watch(item);
    }

    protected override void OnDisabled()
    {
        logAttach.OnChildAttached -= Block_OnChildAttached;
        baseCollectionZone.OnItemExitTrigger -= Zone_OnItemExited;
        Forget();
    }

    private void Block_OnChildAttached(AttachPoint point, Attachment attachment) => Watch(attachment.ChildItem);

    private void Watch(AttachItem item)
    {
        Forget();
        if (!item.TryGet(out log)) return;

        log.OnBreak += Log_OnBreak;
        if (item.TryGet(out logToChop)) logToChop.OnChopped += Log_OnChopped;
    }

    private void Forget()
    {
        if (log is not null) log.OnBreak -= Log_OnBreak;
        if (logToChop is not null) logToChop.OnChopped -= Log_OnChopped;
        (log, logToChop) = (null, null);
    }

    private void Log_OnChopped(ChoppableItem item, Vector3 velocity) => log.Break();

    private void Log_OnBreak(BreakableItem broken)
    {
        Forget();
        if (logAttach.FirstAttachedItem is { } rest) rest.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: true);
        if (setupCampfireGoal != null && !GoalManager.Instance.IsGoalCompleted(setupCampfireGoal)) Add(batteryPrefab);
        else Pile(MathUtils.Random(logContentPrefabs));
    }

    private void Pile(PhysicsItem kind)
    {
        var piece = Add(kind);
        if (piece == null || logAttach.ParentModifier is not AttachPointStackModifier pile) return;

        float thickness = piece.GetAttachPoint(logAttachRelation).Thickness;
        if (thickness <= 0f) return; // nothing stands on it, and the pile would never be full

        while (piece != null && pile.MaxThickness > pile.TotalThickness + thickness) piece = Add(kind);
    }

    /// <summary>None where there is no room for it.</summary>
    private AttachItem Add(PhysicsItem kind)
    {
        var piece = SpawnUtils.SpawnFromTemplate(kind, logAttach.Transform.Position).Get<AttachItem>();
        return piece.ForceAttachTo(logAttach, playEffects: false, mute: true) is null ? null : piece;
    }

    private void Zone_OnItemExited(PhysicsItem item, BaseCollectionZone zone)
    {
        if (!zone.DoesContainAnyActivePhysicsItems) logAttach.RefillIfEmpty(immediate: false, playAudio: true);
    }
}
