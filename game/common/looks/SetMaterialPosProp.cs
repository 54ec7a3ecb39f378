/*
 * Writes the object's world position into a vector property of a material, once for the material
 * set here and again whenever the loader reports one. Later moves of the object aren't followed.
 */
using AddressableHandler;

/// <summary>Tells a material where this object stands.</summary>
public class SetMaterialPosProp : Component
{
    [Authored] private Material material;
    [Authored] private string propName = "";

    /// <summary>Loads a material that comes later.</summary>
    [Authored] private AddressableLoader_Material addressableMaterial;

    protected override void OnCreated()
    {
        if (material) Tell(material);
        if (!addressableMaterial) return;

        // A material that has loaded already is told at once, without waiting for the event.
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
