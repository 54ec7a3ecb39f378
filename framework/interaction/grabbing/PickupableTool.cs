namespace QuillfenVR;

public delegate void PickupableToolEventHandler(PickupableTool tool, InteractionHandController hand);

/// <summary>A tool stays in the hand when the hand opens: from then on, closing it uses the tool. It goes only where it is put away.</summary>
public class PickupableTool : PickupableItem
{
    [Authored] private AttachItem attachItem;
    private bool grabbedThisFrame;

    public event PickupableToolEventHandler OnStartedUsing;
    public event PickupableToolEventHandler OnStoppedUsing;

    public bool IsBeingUsed { get; private set; }

    public override bool Grab(InteractionHandController hand, bool swappedBetweenHands)
    {
        bool isGrabbed = base.Grab(hand, swappedBetweenHands);
        grabbedThisFrame = true; // the press that grabs is no use yet
        return isGrabbed;
    }

    public override bool Release(InteractionHandController hand, Vector3 velocity, Vector3 angularVelocity, bool swappedBetweenHands, bool forced)
    {
        if (!swappedBetweenHands && !forced && !IsOverItsPlace) return false;

        if (IsActive) StopUsing();
        return base.Release(hand, velocity, angularVelocity, swappedBetweenHands, forced);
    }

    private bool IsOverItsPlace => attachItem != null && (attachItem.IsAttached || attachItem.BestParentCandidate is { IsHighlighted: true });

    public override void InHandUpdate(InteractionHandController hand)
    {
        base.InHandUpdate(hand);
        if (IsBeingUsed)
        {
            if (hand.IsGrabInputButtonUp()) StopUsing();
        }
        else if (!grabbedThisFrame && hand.IsGrabInputButtonDown()) StartUsing();
        grabbedThisFrame = false;
    }

    public void StartUsing()
    {
        if (IsBeingUsed || !IsCurrInHand) return;

        IsBeingUsed = true;
        OnStartedUsing?.Invoke(this, CurrInteractableHand);
    }

    public void StopUsing()
    {
        if (!IsBeingUsed || !IsCurrInHand) return;

        IsBeingUsed = false;
        OnStoppedUsing?.Invoke(this, CurrInteractableHand);
    }
}
