namespace QuillfenVR;

/// <summary>Remembers how a thing lies in a hand, to put it back like that when the hand has been somewhere else at once.</summary>
public readonly struct HeldPose
{
    private readonly InteractionHandController hand;
    private readonly Vector3 position;
    private readonly Quaternion rotation;

    public HeldPose(InteractionHandController hand)
    {
        this.hand = hand;
        if (!hand.IsGrabbableCurrInHand) return;

        var held = hand.CurrGrabbedItem.Transform;
        position = hand.Transform.ToLocalPoint(held.Position);
        rotation = hand.Transform.Rotation.Inverse * held.Rotation;
    }

    // In the world, as the hand is now.
    public Vector3 Position => hand.Transform.ToWorldPoint(position);
    public Quaternion Rotation => hand.Transform.Rotation * rotation;

    /// <summary>A door stays where it is, whoever holds it.</summary>
    public void Restore()
    {
        if (hand.CurrGrabbedItem is PickupableItem) hand.ReorientCurrItemInHand(Position, Rotation);
    }
}
