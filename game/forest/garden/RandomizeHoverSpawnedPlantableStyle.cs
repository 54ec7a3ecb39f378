/*
 * Gives plants a random style as the hover spawner makes them, for as long as the component is
 * enabled.
 */
using QuillfenVR;

/// <summary>No two plants from a spawner need look alike.</summary>
public class RandomizeHoverSpawnedPlantableStyle : Component
{
    [Authored] private HoverSpawnController hoverSpawn;
    [Authored] private int numStyles = 6;

    protected override void OnEnabled() => hoverSpawn.OnSpawnedItem += HoverSpawn_OnSpawnedItem;

    protected override void OnDisabled()
    {
        if (hoverSpawn is not null) hoverSpawn.OnSpawnedItem -= HoverSpawn_OnSpawnedItem;
    }

    private void HoverSpawn_OnSpawnedItem(PhysicsItem item)
    {
        // Spawned items that are no plants are left alone; numStyles is the upper bound of the
        // draw.
        if (item.WorldItem.GetPropertyItem<PlantableItem>() is { } plant) plant.SetStyle(SharedRandom.Range(0, numStyles));
    }
}
