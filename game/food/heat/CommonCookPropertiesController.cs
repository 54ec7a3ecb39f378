/*
 * Puts a food's kind, materials and mesh onto the parts of a template through one call, Setup.
 * Each value is optional, and null leaves that part alone. A kind, material or mesh with no part
 * to receive it is logged as an error, and the other steps still run.
 */
using QuillfenVR;

/// <summary>Lets one template be many kinds of food: its kind, its looks raw and done, its shape.</summary>
public class CommonCookPropertiesController : Component
{
    [Authored] private WorldItem worldItem;
    [Authored] private CookableItem cookableItem;
    [Authored] private Renderer[] renderersToChangeMaterial = [];
    [Authored] private MeshRenderer filterToChangeMesh;

    /// <summary>What isn't given stays.</summary>
    public void Setup(WorldItemData worldItemData, Material material, Material cookedMaterial, Material burnedMaterial, Mesh mesh)
    {
        if (worldItemData != null)
        {
            if (worldItem != null) worldItem.ManualSetData(worldItemData);
            else Log.Error($"{this} was told to override its WID but no WorldItem is specified on the base prefab", this);
        }
        if (material != null && renderersToChangeMaterial.Length == 0)
            Log.Error($"{this} was told to override its material but no renderers to override are specified on the base prefab", this);
        foreach (var renderer in renderersToChangeMaterial)
            if (material != null) renderer.SharedMaterial = material;
        // A cooked or burned material without a cookableItem is passed over with no log.
        if (cookableItem != null && cookedMaterial != null) cookableItem.SetCustomCookedMaterial(cookedMaterial);
        if (cookableItem != null && burnedMaterial != null) cookableItem.SetCustomBurnedMaterial(burnedMaterial);
        // The mesh comes last, so this return skips nothing else; a step added below it would not
        // run without a mesh.
        if (mesh == null) return;

        if (filterToChangeMesh != null) filterToChangeMesh.Mesh = mesh;
        else Log.Error($"{this} was told to override its mesh but no meshFilter to override is specified on the base prefab", this);
    }
}
