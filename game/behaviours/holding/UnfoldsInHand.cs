/*
 * Swaps an item between a folded and an unfolded object. A grab starts a routine that decides anew
 * each frame while a hand holds the item, and folds it when the loop ends. Apply makes the swap
 * for both the routine and Fold.
 */
using System.Collections;
using QuillfenVR;

/// <summary>An umbrella opens once it is out of its stand. Where it is put down, or left behind, it is folded.</summary>
public class UnfoldsInHand : Component, IFoldsUp
{
    [Authored] private SceneObject unfolded, folded;

    private PickupableItem item;
    private AttachItem hung;
    private Routine use;

    protected override void OnCreated()
    {
        (item, hung) = (Get<PickupableItem>(), Get<AttachItem>());
        unfolded.SetActive(false);
    }

    protected override void OnEnabled()
    {
        item.OnGrabbed += Grabbed;
        // Covers an item that is already held when this is enabled.
        if (item.CurrInteractableHand is { } hand) Grabbed(item, hand);
    }

    protected override void OnDisabled() => item.OnGrabbed -= Grabbed;

    public void Fold() => Apply(false);

    private void Grabbed(GrabbableItem grabbed, InteractionHandController hand) => StartOnce(ref use, Unfold());

    private IEnumerator Unfold()
    {
        try
        {
            while (item.CurrInteractableHand is { } hand)
            {
                // Held alone isn't enough: it folds while still attached to a parent, or while the
                // hand's guide is putting it down.
                Apply(!hung.HasParent && hand.Guide is not { PutsDown: true });
                yield return null;
            }
        }
        finally
        {
            Apply(false);
        }
    }

    private void Apply(bool isUnfolded)
    {
        // The routine calls this every frame, so the colliders are recalculated only on a real
        // change.
        if (isUnfolded == unfolded.ActiveSelf) return;

        unfolded.SetActive(isUnfolded);
        folded.SetActive(!isUnfolded);
        item.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }
}
