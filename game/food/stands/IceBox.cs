/*
 * Hides the freezer's contents while the lid is locked shut. LidShut records them in hiddenItems
 * and puts them aside; LidOpened activates just those again and empties the list.
 */
using QuillfenVR;

/// <summary>Freezes what was put into it. While its lid is shut, nothing in there is bothered with.</summary>
public class IceBox : Component
{
    [Authored] private GrabbableSlider slider;
    [Authored] private FreezeItemsIfBelowTemperature itemFreezer;

    private readonly List<PickupableItem> hiddenItems = [];

    protected override void OnEnabled()
    {
        slider.OnUpperLocked += LidShut;
        slider.OnUpperUnlocked += LidOpened;
        itemFreezer.FreezeAllContainedItems();
    }

    protected override void OnDisabled()
    {
        slider.OnUpperLocked -= LidShut;
        slider.OnUpperUnlocked -= LidOpened;
    }

    private void LidShut(GrabbableSlider lid, bool isInitial)
    {
        hiddenItems.Clear();
        // A copy of the list, so that LidOpened knows what to bring back whatever the zone holds
        // by then.
        hiddenItems.AddRange(itemFreezer.ItemZone.CollectionList);
        foreach (var item in hiddenItems) item.WorldItem.PutAside();
    }

    private void LidOpened(GrabbableSlider lid)
    {
        // An item may have been destroyed while the lid was shut.
        foreach (var item in hiddenItems)
            if (item) item.SceneObject.SetActive(true);
        hiddenItems.Clear();
    }
}
