/*
 * Hands the authored plant, width and choice of random growth to each dispenser copy through its
 * Init.
 */
using QuillfenVR;

/// <summary>Says what grows in a dispenser.</summary>
public class PlantDispenserPrefabIniter : ComponentTemplateIniter<PlantDispenserController>
{
    [Authored] private SceneObject plantPrefab;
    [Authored] private float scaleFactor = 1f;
    [Authored] private bool randomizeScaleOnRefill;

    protected override void Init(PlantDispenserController copy) => copy.Init(plantPrefab, scaleFactor, randomizeScaleOnRefill);
}
