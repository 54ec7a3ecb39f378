using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>On an item that starts frozen.</summary>
public class ConvertToIceBlock : PropertyItem
{
    [Authored] private float coldTemperature = -25f;
    [Authored] private IceBlockWithItem iceBlockPrefab;

    /// <summary>Once thawed, it stays so.</summary>
    [SaveAndLoad] private bool hasConverted;

    protected override void OnStarted()
    {
        // It stays where somebody put it.
        if (!hasConverted
            && ConvertToIce() is { } block
            && block.WorldItem.GetPropertyItem<PhysicsItem>() is { PrimaryRigidbody: { } body })
        {
            body.IsKinematic = true;
        }
    }

    /// <summary>The block; null for what can't be frozen, and the second time.</summary>
    public IceBlockWithItem ConvertToIce()
    {
        if (hasConverted) return null;

        hasConverted = true;
        return WorldItem.GetPropertyItem<IceBlockWithItem>() ?? Freeze(WorldItem, iceBlockPrefab, coldTemperature);
    }

    /// <summary>Makes a block around an item, as cold as said. Null for tools.</summary>
    public static IceBlockWithItem Freeze(WorldItem item, IceBlockWithItem template, float celsius)
    {
        if (!StowableItem.IsStowBehaviour(item, StowBehaviour.InventoryItem)) return null;

        var block = SpawnUtils.SpawnFromTemplate(template, item.Transform.Position, item.Transform.Rotation, item.GetTransientSceneRoot());
        block.WorldItem.GetPropertyItem<TemperatureItem>().ForceSetTemperature(celsius);
        block.Encase(item);
        return block;
    }
}
