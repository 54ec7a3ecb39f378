using QuillfenVR;

/// <summary>In one hand, it opens its drawer for the other one.</summary>
public class MatchBox : Component
{
    [Authored] private PickupableItem pickup;

    /// <summary>Metres from the box to the other hand's grip: one that points at the box touches nothing.</summary>
    [Authored] private float reach = 0.2f;

    /// <summary>Closed at its origin; it opens along z.</summary>
    [Authored] private Transform innerBox;
    [Authored] private float boxOpenZPosition = 0.1f;
    [Authored] private float boxOpenCloseDuration = 0.25f;

    private bool IsOtherHandNear
    {
        get
        {
            foreach (var hand in Rig.Hands)
                if (hand.InteractionHandController is { } other
                    && other != pickup.CurrInteractableHand
                    && Vector3.Distance(other.GetGrabPointPos(), Transform.Position) < reach) return true;
            return false;
        }
    }

    protected override void OnDisabled() => innerBox.LocalPosition = Vector3.Zero;

    protected override void OnFrame()
    {
        float z = innerBox.LocalPosition.z, goal = pickup.IsCurrInHand && IsOtherHandNear ? boxOpenZPosition : 0f;
        if (z != goal) innerBox.LocalPosition = new(0f, 0f, Maths.MoveTowards(z, goal, boxOpenZPosition / boxOpenCloseDuration * Time.Delta));
    }
}
