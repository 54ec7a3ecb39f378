using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>On an item that starts frozen.</summary>
public class ConvertToIceBlock : PropertyItem
{
    private const string IceBlockPath = "Items/IceBlockWithItem";

    [Authored] private float coldTemperature = -25f;

    /// <summary>Once thawed, it stays so.</summary>
    [SaveAndLoad] private bool hasConverted;

    protected override void OnStarted()
    {
        // It stays where somebody put it.
        if (!hasConverted
            && Convert(SceneObject.GetTransientSceneRoot()) is { } block
            && block.WorldItem.GetPropertyItem<PhysicsItem>() is { PrimaryRigidbody: { } body })
        {
            body.IsKinematic = true;
        }
    }

    /// <summary>The block, beside the item's neighbours; null for what can't be frozen, and the second time.</summary>
    public IceBlockWithItem ConvertToIce() => Convert(Transform.Parent);

    private IceBlockWithItem Convert(Transform parent)
    {
        if (hasConverted) return null;

        hasConverted = true;
        if (WorldItem.GetPropertyItem<IceBlockWithItem>() is { } itself) return itself;

        return WorldItem.GetPropertyItem<TemperatureItem>() is null ? null : Freeze(WorldItem, Assets.Load<IceBlockWithItem>(IceBlockPath), coldTemperature, parent);
    }

    /// <summary>Makes a block around an item, as cold as said. Null for tools.</summary>
    /// <param name="parent">Of the block. Without one it lies loose in the item's scene.</param>
    public static IceBlockWithItem Freeze(WorldItem item, IceBlockWithItem template, float celsius, Transform parent = null)
    {
        if (!StowableItem.IsStowBehaviour(item, StowBehaviour.InventoryItem)) return null;

        var block = SpawnUtils.SpawnFromTemplate(template, item.Transform.Position, item.Transform.Rotation, parent ?? item.GetTransientSceneRoot());
        block.WorldItem.GetPropertyItem<TemperatureItem>().ForceSetTemperature(celsius);
        block.Encase(item);
        return block;
    }
}
