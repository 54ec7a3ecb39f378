using QuillfenVR;

/// <summary>A painted board with a hole for a face, which comes to the height of whoever stands behind it.</summary>
public class FaceInAHoleController : Component
{
    private const float HEAD_HEIGHT_ADJUST_TIME = 1f;

    [Authored] private WorldItem worldItem;

    /// <summary>The hole.</summary>
    [Authored] private BodyPartItemCollectionZone headZone;

    /// <summary>Brains move the board with it; it waits in the first pose.</summary>
    [Authored] private BrainControlledModule_Animation animationModule;

    /// <summary>What moves with the hole, and between which heights.</summary>
    [Authored] private Transform heightAdjustTransform;
    [Authored] private FloatRange heightAdjustRange;

    private Transform head;
    private Vector3 currentAdjustVelocity;
    private float distFromAdjustToHeadZone;

    protected override void OnCreated()
    {
        distFromAdjustToHeadZone = headZone.Transform.Position.y - heightAdjustTransform.Position.y;
        animationModule?.Animation.SetToNormalizedTimeAndSample(0f);
    }

    protected override void OnEnabled() => headZone.OnHeadEntered += HeadEntered;
    protected override void OnDisabled() => headZone.OnHeadEntered -= HeadEntered;

    private void HeadEntered(BodyPartItem part) => worldItem.Report(WorldEvents.ACTIVATED);

    protected override void OnFrame()
    {
        if (head == null) head = Rig.Head.Transform;

        float height = heightAdjustTransform.Parent.ToLocalPoint(head.Position).y - distFromAdjustToHeadZone;
        heightAdjustTransform.LocalPosition = Vector3.SmoothDamp(
            heightAdjustTransform.LocalPosition, new(0f, heightAdjustRange.Clamp(height), 0f),
            ref currentAdjustVelocity, HEAD_HEIGHT_ADJUST_TIME, float.PositiveInfinity, Time.Delta);
    }
}
