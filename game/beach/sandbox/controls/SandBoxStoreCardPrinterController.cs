/*
 * Runs two card slots. PrintStoreCard, RetractStoreCard and ForceEjectCard govern the card that
 * waits in the save slot; when it leaves, OnCardDetached is raised and the next one is printed. A
 * card put into the load slot is announced through OnCardAttached, then drawn in and destroyed, so
 * listeners have to take what they need from it before the animation ends.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Hands out cards that keep a castle, and swallows those that bring one.</summary>
public class SandBoxStoreCardPrinterController : Component
{
    // Where cards go in.
    [Authored] private AttachPoint loadAttachPoint;
    [Authored] private ClipPlayer loadSlotAnimation;
    [Authored] private AnimationClip loadRetractAnimClip, loadReturnAnimClip;

    // Where the next one waits.
    [Authored] private AttachPoint saveAttachPoint;
    [Authored] private ClipPlayer saveSlotAnimation;
    [Authored] private AnimationClip saveRetractAnimClip, printAnimClip;

    /// <summary>Somebody has taken a new card.</summary>
    public event Action<SandCastleStoreCard> OnCardDetached = delegate { };

    /// <summary>Somebody has put a card in. It is gone soon.</summary>
    public event Action<SandCastleStoreCard> OnCardAttached = delegate { };

    private AttachItem WaitingCard => saveAttachPoint.FirstAttachedItem;

    protected override void OnEnabled()
    {
        saveAttachPoint.OnChildDetached += SaveCardDetached;
        loadAttachPoint.OnChildAttached += LoadCardAttached;
    }

    protected override void OnDisabled()
    {
        saveAttachPoint.OnChildDetached -= SaveCardDetached;
        loadAttachPoint.OnChildAttached -= LoadCardAttached;
    }

    public AttachPoint GetLoadAttachPoint() => loadAttachPoint;

    public void PrintStoreCard()
    {
        saveSlotAnimation.PlayForwards(printAnimClip);
        // A card that was only retracted still waits in the slot. It can be picked up again, and
        // no second one is made.
        if (WaitingCard is { } card)
        {
            card.PickupableItem.Enabled = true;
            return;
        }
        saveAttachPoint.Enabled = true;
        saveAttachPoint.ForceRefill(immediate: true, playAudio: true);
    }

    public void RetractStoreCard()
    {
        saveSlotAnimation.PlayForwards(saveRetractAnimClip);
        // A waiting card stays but cannot be taken. An empty slot is switched off until a card is
        // printed or ejected.
        if (WaitingCard is { } card) card.PickupableItem.Enabled = false;
        else saveAttachPoint.Enabled = false;
    }

    /// <summary>Throws out a card with a certain castle.</summary>
    public Routine ForceEjectCard(SandcastleSerializable castle) => Start(EjectCard(castle));

    private IEnumerator EjectCard(SandcastleSerializable castle)
    {
        if (WaitingCard is null)
        {
            saveAttachPoint.Enabled = true;
            saveAttachPoint.ForceRefill(immediate: true, playAudio: true);
            yield return null;
        }
        var card = WaitingCard.Get<SandCastleStoreCard>();
        // Jumps to the end of the printing, so the card leaves from its printed pose without a
        // wait.
        saveSlotAnimation.SetToNormalizedTimeAndSample(printAnimClip, 1f);
        yield return null;

        // The card may have been destroyed during the last frame; then there is nothing to throw
        // out.
        if (!card) yield break;

        // Leaves the slot as if a guest had taken it, so SaveCardDetached prints the next one here
        // too.
        saveAttachPoint.ForceDetach(playEffects: true);
        card.SaveCastle(castle); // last: whoever heard of the card has written their own
    }

    private void SaveCardDetached(AttachPoint slot, Attachment attachment)
    {
        // A card can also leave because it was destroyed. Then nobody is told, but the next one is
        // still printed.
        if (attachment.ChildItem.Alive is { } card) OnCardDetached(card.Get<SandCastleStoreCard>());
        PrintStoreCard();
    }

    private void LoadCardAttached(AttachPoint slot, Attachment attachment)
    {
        // Comes before the swallowing, while the card and its castle are still there to be read.
        OnCardAttached(attachment.ChildItem.Get<SandCastleStoreCard>());
        Start(Swallow(attachment.ChildItem));
    }

    private IEnumerator Swallow(AttachItem card)
    {
        try
        {
            card.PickupableItem.Enabled = false;
            loadSlotAnimation.PlayForwards(loadRetractAnimClip);
            yield return Wait.Seconds(loadRetractAnimClip.Length);
        }
        finally
        {
            // Stands in the finally block so that it also runs when the routine is disposed during
            // the wait. Slot and card may be gone by then, hence the tests; a slot that is not
            // active goes straight to its end pose.
            if (card) Destroy(card.SceneObject);
            if (loadSlotAnimation && loadSlotAnimation.IsActive) loadSlotAnimation.PlayForwards(loadReturnAnimClip);
            else if (loadSlotAnimation) loadSlotAnimation.SetToNormalizedTimeAndSample(loadReturnAnimClip, 1f);
        }
    }
}
