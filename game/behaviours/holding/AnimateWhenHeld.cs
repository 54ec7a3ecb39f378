/*
 * Starts and stops a clip with the holding of an item: enabling sets it from the present state,
 * and from then on the two events drive it through Play. Both are the events that leave out a swap
 * between hands, so passing the item across isn't treated as letting go.
 */
using QuillfenVR;

/// <summary>Plays a clip while an item is held, in whichever hand.</summary>
public class AnimateWhenHeld : Component
{
    [Authored] private GrabbableItem grabbableItem;
    [Authored] private ClipPlayer playWhenHeld;

    protected override void OnEnabled()
    {
        // An item already in the hand raises no new event, so its state is asked for here.
        Play(grabbableItem.IsCurrInHand);
        grabbableItem.OnGrabbedWasNotSwappedBetweenHands += GrabbableItem_OnTaken;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands += GrabbableItem_OnLetGo;
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbedWasNotSwappedBetweenHands -= GrabbableItem_OnTaken;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands -= GrabbableItem_OnLetGo;
    }

    private void GrabbableItem_OnTaken(GrabbableItem item, InteractionHandController hand) => Play(isHeld: true);
    private void GrabbableItem_OnLetGo(GrabbableItem item, InteractionHandController hand) => Play(isHeld: false);

    private void Play(bool isHeld)
    {
        if (isHeld) playWhenHeld.Play();
        else playWhenHeld.Stop();
    }
}
