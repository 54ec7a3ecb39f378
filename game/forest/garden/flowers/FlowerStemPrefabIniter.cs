using QuillfenVR;

/// <summary>Says which flower grows on a stem.</summary>
public class FlowerStemPrefabIniter : ComponentTemplateIniter<FlowerStemController>
{
    [Authored] private AttachItem flowerPrefab;

    protected override void Init(FlowerStemController copy) => copy.Init(flowerPrefab);
}
