/*
 * Holds the colour and fluid that CoffeeMakerController reads off the loaded cube when brewing
 * starts.
 */
using QuillfenVR;

/// <summary>Coffee, pressed into a cube.</summary>
public class CoffeeCubeController : Component
{
    [Authored] private WorldItem myWorldItem;
    [Authored] private MeshRenderer meshToSwap;
    [Authored] private Color coffeeColor = Color.White;
    /// <summary>
    /// May be null: the coffee maker then pours the fluid its dispenser already has.
    /// </summary>
    [Authored] private WorldItemData fluidToEmit;

    public Color CoffeeColor => coffeeColor;
    public WorldItemData FluidToEmit => fluidToEmit;

    public void Setup(Color color, Mesh mesh, WorldItemData fluid, WorldItemData cubeData)
    {
        if (cubeData != null) myWorldItem.ManualSetData(cubeData);
        meshToSwap.Mesh = mesh;
        (coffeeColor, fluidToEmit) = (color, fluid);
    }
}
