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

    protected override void OnAssetLoaded(Material asset) => Wear(asset, renderers is { Length: 1 } ? materialIndex : 0);

    public override void Unload()
    {
        if (Handle is null) return;

        base.Unload();
        Wear(null, renderers is { Length: 1 } ? materialIndex : 0);
    }

    private void Wear(Material material, int slot)
    {
        foreach (var renderer in renderers ?? [])
        {
            if (!renderer) continue;

            var worn = renderer.SharedMaterials;
            if (slot >= worn.Length) Array.Resize(ref worn, slot + 1);
            worn[slot] = material;
            renderer.SharedMaterials = worn;
        }
    }
}
