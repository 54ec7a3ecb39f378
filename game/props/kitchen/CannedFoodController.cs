using QuillfenVR;

/// <summary>A can of food, which pours out when it is tipped.</summary>
public class CannedFoodController : Component
{
    [Authored] private WorldItem canWorldItem;
    [Authored] private MeshRenderer canRenderer, contentsRenderer;

    /// <summary>The pieces that fall out.</summary>
    [Authored] private ParticleRenderer pouringParticleSystem;
    [Authored] private GravityDispensingItem gravityDispensingItem;

    public void Setup(WorldItemData canData, Mesh canMesh, Mesh contentsMesh, Mesh[] particleMeshes, WorldItemData fluid)
    {
        canWorldItem.ManualSetData(canData);
        canRenderer.Mesh = canMesh;
        contentsRenderer.Mesh = contentsMesh;
        pouringParticleSystem.Meshes = particleMeshes;
        gravityDispensingItem.SetFluidToDispense(fluid);
    }
}
