using QuillfenVR;

/// <summary>Makes a certain flower of the template for all.</summary>
public class FlowerPrefabIniter : ComponentTemplateIniter<FlowerController>
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private PlantableObjectColorData plantableObjectColorData;

    protected override void Init(FlowerController copy) => copy.Init(worldItemData, plantableObjectColorData);
}
