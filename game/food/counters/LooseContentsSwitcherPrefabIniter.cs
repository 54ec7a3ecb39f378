using AddressableHandler;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Gives a counter its sets, its colour, and the place from which it is used.</summary>
public class LooseContentsSwitcherPrefabIniter : ComponentTemplateIniter<LooseContentsSwitcher>
{
    [Authored] private SceneObject[] groupRootTemplates = [];
    [Authored] private Material material;
    [Authored] private AssetReferenceMaterial materialReference;
    [Authored] private TeleportZoneData homeZone;

    protected override void Init(LooseContentsSwitcher copy)
    {
        if (materialReference is { RuntimeKeyIsValid: true }) copy.Setup(groupRootTemplates, materialReference, homeZone);
        else copy.Setup(groupRootTemplates, material, homeZone);
    }
}
