using QuillfenVR;

/// <summary>How an item is put away when the player lets go of it behind the shoulder. Conditions compare the numbers.</summary>
public enum StowBehaviour { Unstowable = 0, InventoryItem = 1, AttachPoint = 3, Tool = 2, Camera = 4 }

/// <summary>Puts an item away otherwise than in the next free slot of the backpack; some have a place of their own to go back to.</summary>
public class StowableItem : PropertyItem
{
    public const StowBehaviour DEFAULT_STOW_BEHAVIOUR = StowBehaviour.InventoryItem;

    [Authored] private StowBehaviour stowBehaviour = DEFAULT_STOW_BEHAVIOUR;

    /// <summary>Where it goes back to: a point, or for the camera the backpack.</summary>
    [Authored] private UniqueObjectData stowAttachPointUOD;

    /// <summary>The backpack for the camera while the player has a job.</summary>
    [Authored] private UniqueObjectData DLCStowAttachPointUOD;

    public StowBehaviour Behaviour => stowBehaviour;

    public static StowBehaviour GetStowBehaviour(WorldItem item) =>
        item.StaysInPlace ? StowBehaviour.Unstowable : item.GetPropertyItem<StowableItem>() is { } stowable ? stowable.stowBehaviour : DEFAULT_STOW_BEHAVIOUR;
    public static bool IsStowBehaviour(WorldItem item, StowBehaviour behaviour) => GetStowBehaviour(item) == behaviour;

    /// <summary>Machines may do away with what is neither alive, nor the only one of its kind, nor a fixture, a tool or the guest's camera.</summary>
    public static bool IsExpendable(WorldItem item) =>
        IsStowBehaviour(item, StowBehaviour.InventoryItem) && !LivingThingController.IsLivingThing(item) && !UniqueObject.IsUniqueObject(item);

    public void SetStowBehaviour(StowBehaviour behaviour)
    {
        stowBehaviour = behaviour;
        StateChanged();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (PickupableItem != null) PickupableItem.OnReleased += PickupableItem_OnReleased;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (PickupableItem is not null) PickupableItem.OnReleased -= PickupableItem_OnReleased;
    }

    private void PickupableItem_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        // A mouse opens the backpack instead: its hand only comes by there, as when the eyes turn on a way to another place.
        if (hand.Alive is { IsLedByPointer: true } || !BackpackShoulderZone.IsInStowRange(Transform.Position, useLargeStowRange: false)) return;

        if (stowBehaviour == StowBehaviour.Camera
            && Find<BackpackController>(VEROdiravManager.IsAtWork ? DLCStowAttachPointUOD : stowAttachPointUOD) is { } backpack)
        {
            backpack.ReturnCameraToPreferredSlot();
        }
        if (stowBehaviour == StowBehaviour.AttachPoint && Find<AttachPoint>(stowAttachPointUOD) is { } home)
            WorldItem.GetPropertyItem<AttachItem>().ForceAttachTo(home, playEffects: true, mute: false);
    }

    private static T Find<T>(UniqueObjectData data) where T : class =>
        data == null ? null : UniqueObjectManager.Instance.GetComponentByUniqueObjectData<T>(data);
}
