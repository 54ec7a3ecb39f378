/*
 * Watches a zone for hands and raises OnChopped with the velocity of the one that enters; whether
 * that was hard enough for a chop is left to the listeners.
 */
using QuillfenVR;

/// <summary>Notices the edge of a hand.</summary>
public class ChoppableItem : PropertyItem, IIsChopped
{
    [Authored] private BodyPartItemCollectionZone handChopCollectionZone;

    /// <summary>With the hand's velocity.</summary>
    public event Action<ChoppableItem, Vector3> OnChopped = delegate { };

    protected override void OnEnabled()
    {
        base.OnEnabled();
        handChopCollectionZone.OnHandEntered += Zone_OnHandEntered;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        handChopCollectionZone.OnHandEntered -= Zone_OnHandEntered;
    }

    private void Zone_OnHandEntered(BodyPartItem hand)
    {
        // A hand without a PhysicsItem or a rigidbody is ignored, having no velocity to pass on.
        if (hand.WorldItem.GetPropertyItem<PhysicsItem>() is { HasRigidbody: true } body) OnChopped(this, body.Velocity);
    }
}
