using System.Collections;
using AddressableHandler;
using QuillfenVR;

/// <summary>Tells a material where this object stands.</summary>
public class SetMaterialPosProp : Component
{
    [Authored] private Material material;
    [Authored] private string propName = "";

    /// <summary>Of a material that comes later.</summary>
    [Authored] private AddressableLoader_Material addressableMaterial;

    protected override void OnCreated()
    {
        if (material) Tell(material);
        if (!addressableMaterial) return;

        if (addressableMaterial.Handle is { Result: { } loaded }) Tell(loaded);
        addressableMaterial.AssetLoaded += Tell;
    }

    private void Tell(Material told)
    {
        PropertyName property = propName;
        var place = Transform.Position;
        if (told.Has(property)) told.SetVector(property, new(place.x, place.y, place.z, 0f));
    }
}

/// <summary>Chooses one tile of a picture that holds many, by row and column.</summary>
public class TiledColorSetter : PropertyItem
{
    [Authored] private Vector2 targetRowColumn;
    [Authored] private Renderer targetRenderer;
    [Authored] private Renderer[] targetRenderers = [];

    protected override void OnStarted() => SetTargetRowColumn(targetRowColumn);

    public void SetTargetRowColumn(Vector2 rowColumn)
    {
        targetRowColumn = rowColumn;
        var tile = new PropertyBlock();
        tile.SetFloat("_RowIndex", rowColumn.x);
        tile.SetFloat("_ColumnIndex", rowColumn.y);
        if (targetRenderer) targetRenderer.SetPropertyBlock(tile);
        foreach (var renderer in targetRenderers) renderer.SetPropertyBlock(tile);
    }
}

/// <summary>Is drawn once, so that its textures are there when they are needed.</summary>
public class PreloadTexture : Component
{
    protected override void OnStarted() => Start(Hide());

    private IEnumerator Hide()
    {
        yield return null;
        SceneObject.SetActive(false);
    }
}
