namespace QuillfenVR;

/// <summary>Can't be taken: the hand that tries stays empty.</summary>
public class EmptyGrabbableItem : GrabbableItem
{
    public override bool Grab(InteractionHandController hand, bool swappedBetweenHands) => false;
}
