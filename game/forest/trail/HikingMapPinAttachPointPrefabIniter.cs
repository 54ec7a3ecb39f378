using QuillfenVR;

/// <summary>A place on a map, with its own pin.</summary>
public class HikingMapPinAttachPointPrefabIniter : ComponentTemplateIniter<HikingMapPinAttachPoint>
{
    [Authored] private WorldItemData correctPinData;
    [Authored] private SceneObject optionalSpawnPin, pinLabel;

    protected override void Init(HikingMapPinAttachPoint copy) => copy.Init(correctPinData, optionalSpawnPin, pinLabel);
}
