namespace QuillfenVR;

/// <summary>The shape that a hand takes: what is seen of it, and what touches the world.</summary>
public abstract class HandFormController : Component
{
    [Authored] private Transform visualsRoot, physicsRoot;
    [Authored] private PhysicsItem physicsItem;

    public HandController ConnectedHand { get; private set; }
    public Transform VisualsRoot => visualsRoot;
    public Transform PhysicsRoot => physicsRoot;
    public PhysicsItem PhysicsItem => physicsItem;

    /// <summary>Called by the hand that takes this form.</summary>
    public void _ConnectToHand(HandController hand)
    {
        _DisconnectFromHand();
        ConnectedHand = hand;
        OnConnectedToHand(hand);
    }

    public void _DisconnectFromHand()
    {
        if (ConnectedHand is not { } hand) return;

        ConnectedHand = null;
        OnDisconnectedFromHand(hand);
    }

    public void _OverridePhysicsItem(PhysicsItem item) => physicsItem = item;

    protected virtual void OnConnectedToHand(HandController hand) { }
    protected virtual void OnDisconnectedFromHand(HandController hand) { }
}
