using QuillfenVR;

/// <summary>Feels the paddle that strikes a target or a rock.</summary>
public class RaftingPaddleCollectionZone : GenericPropertyItemCollectionZone<RaftingPaddleController>
{
    [Authored] private RaftingTargetController raftingTargetController;

    protected override void PropertyItemEnteredEvents(RaftingPaddleController paddle)
    {
        base.PropertyItemEnteredEvents(paddle);
        paddle.EnteredPaddleTrigger(raftingTargetController);
    }
}
