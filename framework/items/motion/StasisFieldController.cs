/*
 * Turns floating on for items that enter a collection zone and off for those that leave. It
 * listens to the zone only while enabled, hands its two drag values to the StasisFieldItem that it
 * finds or adds on the item, and leaves the floating itself to that component. The zone's count
 * decides when the hover sound fades in or out.
 */
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>A zone in which things float.</summary>
public class StasisFieldController : Component
{
    private const float SecondsToFade = 0.25f;

    /// <summary>What slows down the things that float in it.</summary>
    [Authored] private float drag = 10f, angularDrag = 0.5f;
    [Authored] private PickupableItemCollectionZone itemCollectionZone;
    [Authored] private AudioSourceHelper hoverQuillfenAudioSource;
    [Authored] private bool canAddNewItems = true;

    public void SetCanAddNewItems(bool canAdd) => canAddNewItems = canAdd;

    protected override void OnEnabled()
    {
        itemCollectionZone.OnPropertyItemEntered += ItemEntered;
        itemCollectionZone.OnPropertyItemExited += ItemExited;
    }

    protected override void OnStarted()
    {
        if (hoverQuillfenAudioSource != null) hoverQuillfenAudioSource.Stop();
    }

    protected override void OnDisabled()
    {
        itemCollectionZone.OnPropertyItemEntered -= ItemEntered;
        itemCollectionZone.OnPropertyItemExited -= ItemExited;
    }

    private void ItemEntered(PickupableItem item)
    {
        // An item turned away here is not tried again when the flag changes; it has to enter anew.
        if (!canAddNewItems) return;

        (item.WorldItem.GetPropertyItem<StasisFieldItem>() ?? item.SceneObject.Add<StasisFieldItem>()).ActivateStasis(drag, angularDrag);
        if (itemCollectionZone.Count != 1 || hoverQuillfenAudioSource == null) return;

        hoverQuillfenAudioSource.Play();
        hoverQuillfenAudioSource.ApplyVolumeCurve(CommonCurves.Linear, SecondsToFade);
    }

    private void ItemExited(PickupableItem item)
    {
        // Not permanent: the component stays on the item, and the next entry finds it instead of
        // adding another.
        if (item.WorldItem.GetPropertyItem<StasisFieldItem>() is { } floating) floating.DeactivateStasis(permanent: false);
        if (itemCollectionZone.Count == 0 && hoverQuillfenAudioSource != null)
            hoverQuillfenAudioSource.ApplyVolumeCurve(CommonCurves.InverseLinear, SecondsToFade);
    }
}
