using AddressableHandler;

/// <summary>Dresses things in one material for who is near, and in another for who is elsewhere. Both are loaded on demand.</summary>
public class ToggleSharedMaterialBasedOnCurrentZone : CurrentZoneToggle
{
    [Authored] private List<Renderer> targetRenderers = [];
    [Authored] private Material materialWhenInZone, materialWhenNotInZone;
    [Authored] private AssetReferenceMaterial inZoneMaterialReference, notInZoneMaterialReference;
    [Authored] private AddressableLoader_Material inZoneMaterialLoader, notInZoneMaterialLoader;

    protected override void OnCreated()
    {
        Prepare(ref inZoneMaterialLoader, inZoneMaterialReference).AssetLoaded += InZoneMaterialLoaded;
        Prepare(ref notInZoneMaterialLoader, notInZoneMaterialReference).AssetLoaded += NotInZoneMaterialLoaded;
    }

    private AddressableLoader_Material Prepare(ref AddressableLoader_Material loader, AssetReferenceMaterial reference)
    {
        if (loader) return loader;

        Log.Warning($"{Name} didn't have a addressable material loader on it by default - adding one. \n This can be optimized by adding the component to the prefab.", this);
        loader = Add<AddressableLoader_Material>();
        loader.Init(reference);
        return loader;
    }

    private void InZoneMaterialLoaded(Material material)
    {
        materialWhenInZone = material;
        Apply(IsInZone); // or who was here first would see the old one until they travel
    }

    private void NotInZoneMaterialLoaded(Material material)
    {
        materialWhenNotInZone = material;
        Apply(IsInZone);
    }

    protected override void Apply(bool isIn)
    {
        if (!materialWhenInZone || !materialWhenNotInZone) return;

        foreach (var renderer in targetRenderers) renderer.SharedMaterial = isIn ? materialWhenInZone : materialWhenNotInZone;
    }
}
