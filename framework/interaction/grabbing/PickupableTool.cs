/*
 * Keeps a tool in the hand after the grab button opens, and turns later presses into use. Grab
 * looks for a home among the attach points, and StaysInHand reads it when Release is asked to let
 * go. While the tool is held, InHandUpdate takes the button's down and up to StartUsing and
 * StopUsing, which tell the listeners.
 */
namespace QuillfenVR;

public delegate void PickupableToolEventHandler(PickupableTool tool, InteractionHandController hand);

/// <summary>A tool stays in the hand when the hand opens: from then on, closing it uses the tool. It
/// goes only where it is put away, or where there is no such place.</summary>
public class PickupableTool : PickupableItem
{
    [Authored] private AttachItem attachItem;
    private AttachPoint home;
    private bool grabbedThisFrame;

    public event PickupableToolEventHandler OnStartedUsing;
    public event PickupableToolEventHandler OnStoppedUsing;

    public bool IsBeingUsed { get; private set; }
    public override bool StaysInHand => !IsOverItsPlace && home != null && home.IsActive;

    public override bool Grab(InteractionHandController hand, bool swappedBetweenHands)
    {
        bool isGrabbed = base.Grab(hand, swappedBetweenHands);
        // A home that is still active is kept; the scenes are searched again only when it is
        // missing or switched off.
        if (home == null || !home.IsActive) home = attachItem == null ? null : Array.Find(World.Current.Scenes.FindAll<AttachPoint>(), Fits);
        grabbedThisFrame = true; // the press that grabs is no use yet
        return isGrabbed;
    }

    public override bool Release(InteractionHandController hand, Vector3 velocity, Vector3 angularVelocity, bool swappedBetweenHands, bool forced)
    {
        // A swap between hands or a forced release gets through even with a home; otherwise this
        // leaves before the base lets go.
        if (!swappedBetweenHands && !forced && StaysInHand) return false;

        // Comes before the base's release: StopUsing does nothing unless the tool is in a hand,
        // and passes that hand to the listeners.
        if (IsActive) StopUsing();
        return base.Release(hand, velocity, angularVelocity, swappedBetweenHands, forced);
    }

    private bool Fits(AttachPoint place) => attachItem.AttachPoints.Exists(own => own.GetValidRelationToParent(place) != null);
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
