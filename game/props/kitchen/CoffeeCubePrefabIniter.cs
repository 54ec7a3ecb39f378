/*
 * Feeds one coffee's authored values to the cube's Setup, where a null cubeWorldItemData leaves
 * the item data as it was.
 */
using QuillfenVR;

/// <summary>Makes a cube of one kind of coffee.</summary>
public class CoffeeCubePrefabIniter : ComponentTemplateIniter<CoffeeCubeController>
{
    [Authored] private Mesh cubeMesh;
    [Authored] private Color coffeeColor = Color.White;
    [Authored] private WorldItemData cubeWorldItemData, fluidToEmit;

    protected override void Init(CoffeeCubeController cube) => cube.Setup(coffeeColor, cubeMesh, fluidToEmit, cubeWorldItemData);
}
