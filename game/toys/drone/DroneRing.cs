/*
 * Turns complete when an item with droneData enters droneZone, and tells its listeners once until
 * the next enabling resets it, which DroneStageManager uses to start the course over.
 */
using QuillfenVR;

/// <summary>A ring in the air that the drone has to fly through.</summary>
public class DroneRing : Component
{
    [Authored] private MeshRenderer meshRenderer;
    [Authored] private Material incompleteMaterial, completeMaterial;
    [Authored] private BaseCollectionZone droneZone;
    [Authored] private WorldItemData droneData;

    public event Action<DroneRing> OnCompleted;

    public bool IsCompleted { get; private set; }

    protected override void OnEnabled()
    {
        IsCompleted = false;
        meshRenderer.SharedMaterial = incompleteMaterial;
        droneZone.OnItemEnterTrigger += DroneZone_OnItemEnterTrigger;
    }

    protected override void OnDisabled() => droneZone.OnItemEnterTrigger -= DroneZone_OnItemEnterTrigger;

    private void DroneZone_OnItemEnterTrigger(PhysicsItem item, BaseCollectionZone zone)
    {
        if (item.WorldItem.Data != droneData) return;

        meshRenderer.SharedMaterial = completeMaterial;
        // With no listener the ring changes its look but isn't counted as completed, so a later
        // pass can still report it.
        if (IsCompleted || OnCompleted is null) return;

        IsCompleted = true;
        OnCompleted(this);
    }
}
