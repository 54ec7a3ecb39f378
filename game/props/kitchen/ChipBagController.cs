/*
 * Dresses a bag through Setup and keeps its tab in the bag's colour. Setup stores the material,
 * and Wear reads the colour from it when a tab is attached or is already there on enabling. Until
 * Setup has stored one, Wear leaves tabs alone.
 */
using QuillfenVR;

/// <summary>A bag that is never empty. Its tab looks like the rest of it.</summary>
public class ChipBagController : Component
{
    [Authored] private PickupableItem pickupableItem;
    [Authored] private AttachPoint chipPoint, tabAttachPoint;
    [Authored] private MeshRenderer[] bagRenderers = [];

    private Material overrideMaterial;

    protected override void OnEnabled()
    {
        tabAttachPoint.OnChildAttached += TabAttached;
        // A tab attached before the subscription raises no event here, so it is coloured directly.
        if (tabAttachPoint.FirstAttachedItem is { } tab) Wear(tab);
    }

    protected override void OnDisabled() => tabAttachPoint.OnChildAttached -= TabAttached;

    public void Setup(SceneObject chipPrefab, Material bagMaterial, WorldItemData bagData)
    {
        overrideMaterial = bagMaterial;
        if (bagData != null) pickupableItem.Get<WorldItem>().ManualSetData(bagData);
        chipPoint.SupplyOnly(chipPrefab);
        foreach (var renderer in bagRenderers) renderer.SharedMaterial = bagMaterial;
    }

    private void TabAttached(AttachPoint point, Attachment attachment) => Wear(attachment.ChildItem);

    private void Wear(AttachItem tab)
    {
        if (overrideMaterial == null) return;

        tab.WorldItem.GetPropertyItem<ColorableItem>().ChangeColor(overrideMaterial.Color);
    }
}
