using QuillfenVR;

/// <summary>The sea delivers: break the bottle or pull its cork, and read.</summary>
public class MessageInABottleController : Component
{
    [Authored] private string[] messagesInThisBottle = [];
    [Authored] private WrittenNote messageText;
    [Authored] private BreakableItem breakController;

    /// <summary>Where the cork sits.</summary>
    [Authored] private AttachPoint attachablePoint;

    /// <summary>The note to read, and its looks while it is rolled up inside.</summary>
    [Authored] private SceneObject messageInThisBottle, messageCurledMesh;

    protected override void OnEnabled()
    {
        breakController.OnBreak += BreakController_OnBreak;
        attachablePoint.OnChildDetached += AttachablePoint_OnChildDetached;
    }

    protected override void OnDisabled()
    {
        breakController.OnBreak -= BreakController_OnBreak;
        attachablePoint.OnChildDetached -= AttachablePoint_OnChildDetached;
    }

    public void AssignMessage() => messageText.Words = MathUtils.Random(messagesInThisBottle);

    /// <summary>Only a hand pulls a cork: a loaded game puts it back by taking the old one off. The other hand, if it held the bottle, has the note.</summary>
    private void AttachablePoint_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem is not { GrabbableItem.IsCurrInHand: true }) return;

        var hand = breakController.GrabbableItem.CurrInteractableHand;
        breakController.Break();
        if (hand != null) hand.GrabGrabbable(messageInThisBottle.Get<GrabbableItem>());
    }

    private void BreakController_OnBreak(BreakableItem bottle)
    {
        attachablePoint.ForceDetachChildren(playEffects: true);
        AssignMessage();
        messageCurledMesh.SetActive(false);
        messageInThisBottle.Get<WorldItem>().PutIntoWorld();
    }
}
