using QuillfenVR;

/// <summary>One template for all kinds of flowers: whoever spawns it says which.</summary>
public class FlowerController : Component
{
    [Authored] private WorldItem worldItem;

    private PlantableMeshColoredItem plantableItem;

    public void Init(WorldItemData data, PlantableObjectColorData colorData)
    {
        plantableItem = Get<PlantableMeshColoredItem>();
        plantableItem.SetColorData(colorData);
        worldItem.ManualSetData(data);
    }
}
