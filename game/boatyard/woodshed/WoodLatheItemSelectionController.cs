/*
 * Maps the detent on which a slider rests to the item at the same place in an array, and can lock
 * the slider by disabling its grip.
 */
using QuillfenVR;

/// <summary>Slides from one thing that the lathe can make to the next.</summary>
public class WoodLatheItemSelectionController : Component
{
    [Authored] private GrabbableSlider slider;

    /// <summary>One for each detent.</summary>
    [Authored] private WoodenItemData[] woodenItemDatas = [];

    private bool isLocked;

    /// <summary>
    /// An index beyond either end gives the nearest item. The array needs at least one entry, since
    /// Clamp throws for an upper limit of -1.
    /// </summary>
    public WoodenItemData GetCurrentItem => woodenItemDatas[Math.Clamp(slider.CurrentSnapIndex, 0, woodenItemDatas.Length - 1)];

    protected override void OnStarted()
    {
        if (slider.SnapValues.Length != woodenItemDatas.Length)
            Log.Error(
                "WoodLatheItemSelectionController: The number of snap values does not match the number of item datas and may cause unexpected behavior. (Talk to Hobb for help)",
                this);
    }

    public void SetSliderLockState(bool locked)
    {
        if (locked == isLocked) return;

        isLocked = locked;
        var grip = slider.Get<GrabbableItem>();
        // Let go first, while the grip still works.
        if (locked) grip.LeaveHand(applyReleaseForces: true);
        grip.Enabled = !locked;
    }
}
