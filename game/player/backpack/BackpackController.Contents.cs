using QuillfenVR;

// What the player keeps in it.
public partial class BackpackController
{
    [Authored] private AttachPoint[] inventory = [];
    [Authored] private AttachItemAssimilator inventoryItemAssimilator;
    [Authored] private BackpackFilmStripController photoFilm;

    public AttachPoint[] Inventory => inventory;
    public AttachItemAssimilator InventoryItemAssimilator => inventoryItemAssimilator;

    private AttachPoint FreeSlot => Array.Find(inventory, static s => !s.HasChildren);

    /// <summary>The next guest has not read any of the cards.</summary>
    public void ResetBusinessCardHolder() => GetBelow<BusinessCreditCardHolder>(includeInactive: true).ResetToStart();

    /// <summary>The photos on the film go as well.</summary>
    public void ClearInventory()
    {
        foreach (var slot in inventory.Concat(photoFilm.AttachPoints)) slot.DestroyChildren(playEffects: true);
    }

    /// <summary>True for what has a place of its own to go to, too.</summary>
    public bool CanStowItem(WorldItem item) => StowableItem.GetStowBehaviour(item) switch
    {
        StowBehaviour.InventoryItem => FreeSlot != null
            && IsLoose(item) && item.GetPropertyItem<AttachItem>() is not { BestParentCandidate: not null }
            && inventoryItemAssimilator.ShouldAssimilate(item),
        StowBehaviour.Tool => SlotOf(item) != null,
        StowBehaviour.AttachPoint or StowBehaviour.Camera => true,
        _ => false,
    };

    /// <summary>Puts an item into the first free slot, and a tool where it belongs. The camera goes by <see cref="ReturnCameraToPreferredSlot"/>.</summary>
    public bool TryStowItem(WorldItem item)
    {
        if (StowableItem.IsStowBehaviour(item, StowBehaviour.Tool) && SlotOf(item) is { } own)
        {
            if (SceneObject.ActiveInHierarchy) PlayQuietly(acceptItemSound, own.Transform);
            own.TakeBack();
            return true;
        }
        if (StowableItem.GetStowBehaviour(item) != StowBehaviour.InventoryItem || !IsLoose(item) || FreeSlot is not { } slot) return false;
        if (inventoryItemAssimilator.Assimilate(item) is not { } point || point.AttachItem.ForceAttachTo(slot, playEffects: false, mute: true) is null)
            return false;

        if (item.GetPropertyItem<CameraPicture>() is { } photo && PhotoStorageManager.Instance.Alive is { } album) album.SavePhoto(photo);
        if (SceneObject.ActiveInHierarchy) PlayQuietly(acceptItemSound, slot.Transform);
        return true;
    }

    private static bool IsLoose(WorldItem item) => item.PickupableItem != null && item.GetPropertyItem<AttachItem>() is not { HasParent: true };
}
