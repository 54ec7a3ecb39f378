using QuillfenVR;

/// <summary>Makes a bag of one kind of chips.</summary>
public class ChipBagPrefabIniter : ComponentTemplateIniter<ChipBagController>
{
    [Authored] private SceneObject chipPrefab;
    [Authored] private Material bagMaterial;
    [Authored] private WorldItemData bagWorldItemData;

    protected override void Init(ChipBagController bag) => bag.Setup(chipPrefab, bagMaterial, bagWorldItemData);
}
