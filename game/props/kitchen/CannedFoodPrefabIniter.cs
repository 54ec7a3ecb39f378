/*
 * Hands one food's authored data to the can's Setup, which checks none of it for null and passes
 * fluidData on as what gets poured.
 */
using QuillfenVR;

/// <summary>Makes a can of one kind of food.</summary>
public class CannedFoodPrefabIniter : ComponentTemplateIniter<CannedFoodController>
{
    [Authored] private WorldItemData canWorldItemData;
    [Authored] private Mesh canMesh, contentsMesh;
    [Authored] private Mesh[] particleMeshes = [];
    [Authored] private WorldItemData fluidData;

    protected override void Init(CannedFoodController can) => can.Setup(canWorldItemData, canMesh, contentsMesh, particleMeshes, fluidData);
}
