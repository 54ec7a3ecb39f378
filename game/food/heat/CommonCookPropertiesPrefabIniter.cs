/*
 * Carries one food's authored kind, materials and mesh, and hands them to the Setup of the copy;
 * unset ones go as null, which Setup leaves alone.
 */
using QuillfenVR;

/// <inheritdoc cref="CommonCookPropertiesController"/>
public class CommonCookPropertiesPrefabIniter : ComponentTemplateIniter<CommonCookPropertiesController>
{
    [Authored, WorldItemDataOverride] private WorldItemData worldItemData;
    [Authored] private Material material, cookedMaterial, burnedMaterial;
    [Authored] private Mesh mesh;

    protected override void Init(CommonCookPropertiesController copy) => copy.Setup(worldItemData, material, cookedMaterial, burnedMaterial, mesh);
}
