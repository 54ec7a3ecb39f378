using QuillfenVR;

/// <summary>Moves the zones in which a hand can take an item, for as long as the item hangs somewhere.</summary>
public class OffsetInteractableOnAttach : Component
{
    [Authored] private AttachItem attachItem;
    [Authored] private Vector3 localOffset;

    /// <summary>Ways of hanging that count; none means any.</summary>
    [Authored] private AttachRelationData[] attachRelations = [];

    private readonly List<(Transform Trigger, Vector3 Place)> triggers = [];

    protected override void OnStarted()
    {
        foreach (var collider in AllBelow<Collider>())
            if (collider.IsTrigger && collider.SceneObject.Layer == Layers.INTERACTABLE_INT)
                triggers.Add((collider.Transform, collider.Transform.LocalPosition));
        attachItem.OnAttached += Review;
        attachItem.OnDetached += Review;
        Place();
    }

    protected override void OnDestroyed()
    {
        if (attachItem is null) return;

        attachItem.OnAttached -= Review;
        attachItem.OnDetached -= Review;
    }

    private void Review(AttachItem item, Attachment attachment) => Place();

    private void Place()
    {
        bool counts = attachItem.HasParent
            && (attachRelations is not { Length: > 0 } || Array.IndexOf(attachRelations, attachItem.ParentAttachment.RelationData) >= 0);
        foreach (var (trigger, place) in triggers) trigger.LocalPosition = counts ? place + localOffset : place;
    }
}
