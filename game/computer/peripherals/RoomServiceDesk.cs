/*
 * Links a button, a scanner and a tube by their events, without a computer program. Push starts a
 * scan, Scanned decides whether the item may be made again and gives its state to the tube, and
 * Delivered ends the round. The sign follows each of these steps.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>At the push of a button, what lies under the scanner comes down the tube once more.</summary>
public class RoomServiceDesk : Component
{
    [Authored] private PushableButton button;
    [Authored] private ItemScannerController scanner;
    [Authored] private RoomServiceTubeController tube;
    [Authored] private SoundClip refusalClip;
    [Authored] private Text sign;

    // What it says while it waits, when nothing lies there, and for what exists once.
    [Authored] private string invitation = "", nothingThere = "", onlyOne = "", underWay = "";

    protected override void OnEnabled()
    {
        button.OnButtonPushed += Push;
        scanner.OnItemScanned += Scanned;
        scanner.OnItemScanFailed += Failed;
        tube.OnItemDelivered += Delivered;
        // Events are missed while this is disabled, so the sign starts afresh instead of still
        // announcing an old delivery.
        sign.Value = invitation;
    }

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= Push;
        scanner.OnItemScanned -= Scanned;
        scanner.OnItemScanFailed -= Failed;
        tube.OnItemDelivered -= Delivered;
    }

    private void Push(PushableButton pushed)
    {
        // Pushes are ignored until both scan and delivery are over, so one round can't run into
        // another.
        if (!scanner.IsScanningItem && !tube.IsDeliveringItem) scanner.ScanItem();
    }

    private void Scanned(ItemScannerController by, WorldItemState state)
    {
        // CanMake also refuses what can't be picked up, such as a scanned hand, which gets the
        // same sign as a unique item.
        if (!ItemPrinterController.CanMake(state.GetPrefab()))
        {
            sign.Value = onlyOne;
            if (refusalClip != null) AudioManager.Instance.Play(refusalClip, scanner.Transform);
            // No delivery follows, so the refusal stays on the sign until another scan has its
            // result.
            return;
        }
        sign.Value = underWay;
        tube.DeliverItem(state);
    }

    private void Failed(ItemScannerController by) => sign.Value = nothingThere;
    private void Delivered(RoomServiceTubeController by, WorldItem item) => sign.Value = invitation;
}
