/*
 * Shows or hides the scenery of one spot as HikeController reports it entered or left. The events
 * tell of other spots too, so each handler compares the data with its own before it goes through
 * SetInZone to Apply. OnCreated must have found the controller before OnEnabled, which subscribes
 * without a check.
 */
using QuillfenVR;

/// <summary>The scenery of one spot. What guests leave there is there again when they are back.</summary>
public class HikeSpot : PlacePart
{
    [Authored] private UniqueObjectData hikeControllerUniqueObjectData;
    [Authored] private HikeSpotData hikeSpotData;
    [Authored] private SceneObject[] setActiveOnEnterGOs = [], setActiveOnExitGOs = [];

    private HikeController hikeController;

    protected override void OnCreated() =>
        hikeController = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<HikeController>(hikeControllerUniqueObjectData);

    protected override void OnEnabled()
    {
        hikeController.OnEnteredHikeSpot += Controller_OnEnteredHikeSpot;
        hikeController.OnExitedHikeSpot += Controller_OnExitedHikeSpot;
        // Straight to Apply, as SetInZone does nothing while IsEntered is already false and would
        // leave the scenery as it was authored.
        Apply(false);
    }

    protected override void OnDisabled()
    {
        // The controller may be destroyed before its spots, and then there is nothing to
        // unsubscribe from.
        if (!hikeController) return;

        hikeController.OnEnteredHikeSpot -= Controller_OnEnteredHikeSpot;
        hikeController.OnExitedHikeSpot -= Controller_OnExitedHikeSpot;
    }

    public void SetInZone(bool inZone)
    {
        if (inZone != IsEntered) Apply(inZone);
    }

    private void Controller_OnEnteredHikeSpot(HikeSpotData spot)
    {
        if (spot == hikeSpotData) SetInZone(true);
    }

    private void Controller_OnExitedHikeSpot(HikeSpotData spot)
    {
        if (spot == hikeSpotData) SetInZone(false);
    }

    private void Apply(bool inZone)
    {
        // Must come before Storage is switched off and IsEntered changes: the items are hung under
        // Storage and vanish with it, and a spot that was not entered gathers nothing.
        if (!inZone && IsEntered) KeepWhatLiesHere();
        Storage.SceneObject.SetActive(inZone);
        foreach (var thing in setActiveOnEnterGOs) thing.SetActive(inZone);
        foreach (var thing in setActiveOnExitGOs) thing.SetActive(!inZone);
        IsEntered = inZone;
    }

    /// <summary>What hangs on something goes along with that.</summary>
    private void KeepWhatLiesHere()
    {
        // Walks a copy, because a new parent for an item may change the zone's list during the
        // loop. What is in a hand stays there.
        foreach (var item in hikeController.PickupableZone.CollectionList.ToArray())
            if (!item.IsCurrInHand && item.WorldItem.GetPropertyItem<AttachItem>() is not { HasParent: true }) item.PhysicsItem.Transform.SetParent(Storage);
    }
}
