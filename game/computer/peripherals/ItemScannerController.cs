/*
 * Watches two zones for scanTimeout seconds while a light flickers, then plays a sound and reports
 * either the state of what it found or a failure. All of it is one routine started by ScanItem.
 * Its finally block darkens the scanner before the events are raised, and also when OnDisabled
 * breaks the scan off.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Computer;
using QuillfenVR.Saving;

/// <summary>Looks at what lies under it, or else at the player's own hand, and tells what it is like.</summary>
public class ItemScannerController : ComputerHardwareComponent
{
    private const float Flash = 0.05f;

    // Set in the template.
    [Authored] private float scanTimeout = 3f;
    [Authored] private PickupableItemCollectionZone itemZone;
    [Authored] private BodyPartItemCollectionZone bodyPartZone;

    /// <summary>Flickers while it looks.</summary>
    [Authored] private SceneObject flickerRoot;
    [Authored] private Light scanLight;
    [Authored] private SoundClip scanSuccessClip, scanFailClip;
    [Authored] private AudioSourceHelper scanAudio;

    private Routine scan;

    public event Action<ItemScannerController, WorldItemState> OnItemScanned;
    public event Action<ItemScannerController> OnItemScanFailed;

    public bool IsScanningItem => scan is { IsRunning: true };

    protected override void OnCreated() => Darken();

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // A scan that is broken off here raises neither event.
        StopRoutines();
    }

    public void ScanItem() => scan = Start(Scan());

    private IEnumerator Scan()
    {
        // Keeps the last thing seen, so an item taken away before the time is up still counts,
        // unless it has been destroyed.
        WorldItem found = null;
        try
        {
            yield return Wait.Over(scanTimeout, _ =>
            {
                // Items go before body parts, but the latest look wins: if the item is removed and
                // a hand stays, the hand is reported.
                if (itemZone.Count > 0) found = itemZone.CollectionList[0].WorldItem;
                else if (bodyPartZone.Count > 0) found = bodyPartZone.CollectionList[0].WorldItem;
                flickerRoot.SetActive(!flickerRoot.ActiveSelf);
            });
            var clip = found ? scanSuccessClip : scanFailClip;
            if (scanAudio != null && clip != null) scanAudio.Play(clip);
            if (found)
            {
                scanLight.Enabled = true;
                yield return Wait.Seconds(Flash);
            }
        }
        finally
        {
            Darken();
        }
        if (found) OnItemScanned?.Invoke(this, found.BuildWorldItemState(representsInstance: false).Copy());
        else OnItemScanFailed?.Invoke(this);
    }

    private void Darken()
    {
        // The checks matter when a scan is broken off because the scanner goes away, and its parts
        // may be gone already.
        if (flickerRoot) flickerRoot.SetActive(false);
        if (scanLight) scanLight.Enabled = false;
    }
}
