namespace AddressableHandler;

/// <summary>Dresses renderers in a material that is loaded on demand.</summary>
public class AddressableLoader_Material : AddressableLoader<Material>
{
    [Authored] private AssetReferenceMaterial materialReference;

    /// <summary>The slot that gets the material, of a single renderer. Several get it in their first.</summary>
    [Authored] private int materialIndex;

    private Renderer[] renderers;

    public AssetReferenceMaterial MaterialReference => materialReference;
    public int MaterialIndex => materialIndex;

    /// <summary>For a loader that was added while the game runs.</summary>
    public void Init(AssetReferenceMaterial reference, params Renderer[] dressed)
    {
        if (dressed.Length > 0) renderers = dressed;
        materialReference = reference;
        if (LoadMethod.Value == LoadMethods.Initialization) StartLoad();
    }

    protected override void OnCreated()
    {
        renderers ??= Get<Renderer>() is { } own ? [own] : [];
        base.OnCreated();
    }

    public override void StartLoad()
    {
        if (materialReference is not null) LoadAsset(materialReference);
    }

    protected override void OnAssetLoaded(Material asset)
    {
        AddressableLoader_ShaderFixer.FixMaterialAsset(asset);
        foreach (var renderer in renderers ?? [])
            if (renderer) Wear(renderer, asset, renderers.Length == 1 ? materialIndex : 0);
    }

    /// <summary>Leaves the slot empty.</summary>
    public override void Unload()
    {
        if (Handle is null) return;

        base.Unload();
        foreach (var renderer in renderers ?? [])
            if (renderer && materialIndex < renderer.SharedMaterials.Length) Wear(renderer, null, materialIndex);
    }

    private static void Wear(Renderer renderer, Material material, int slot)
    {
        var worn = renderer.SharedMaterials;
        if (slot >= worn.Length) Array.Resize(ref worn, slot + 1);
        worn[slot] = material;
        renderer.SharedMaterials = worn;
    }
}
