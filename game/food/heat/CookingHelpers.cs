/*
 * Fits food templates with their kind and looks, holds the temperature of attached items, and
 * decides which items an assimilator lets in. CommonCookPropertiesPrefabIniter passes its authored
 * values to CommonCookPropertiesController.Setup, which applies those that aren't null.
 * PauseTemperatureChangesWhileAttached stands apart: it follows an attach point's events and sets
 * a rate multiplier of 0 on what hangs there, then 1 when it leaves. The filter keeps no state and
 * answers for one item at a time.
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
        // A null kind is no error; only a kind with no worldItem to take it is logged.
        if (worldItemData != null)
        {
            if (worldItem != null) worldItem.ManualSetData(worldItemData);
            else Log.Error($"{this} was told to override its WID but no WorldItem is specified on the base prefab", this);
        }
        if (material != null && renderersToChangeMaterial.Length == 0) Log.Error($"{this} was told to override its material but no renderers to override are specified on the base prefab", this);
        foreach (var renderer in renderersToChangeMaterial)
            if (material != null) renderer.SharedMaterial = material;
        if (cookableItem != null && cookedMaterial != null) cookableItem.SetCustomCookedMaterial(cookedMaterial);
        if (cookableItem != null && burnedMaterial != null) cookableItem.SetCustomBurnedMaterial(burnedMaterial);
        if (mesh == null) return;

        if (filterToChangeMesh != null) filterToChangeMesh.Mesh = mesh;
        else Log.Error($"{this} was told to override its mesh but no meshFilter to override is specified on the base prefab", this);
    }
}

/// <inheritdoc cref="CommonCookPropertiesController"/>
public class CommonCookPropertiesPrefabIniter : ComponentTemplateIniter<CommonCookPropertiesController>
{
    [Authored, WorldItemDataOverride] private WorldItemData worldItemData;
    [Authored] private Material material, cookedMaterial, burnedMaterial;
    [Authored] private Mesh mesh;

    protected override void Init(CommonCookPropertiesController copy) => copy.Setup(worldItemData, material, cookedMaterial, burnedMaterial, mesh);
}

/// <summary>What hangs on a point stays as warm as it is.</summary>
public class PauseTemperatureChangesWhileAttached : Component
{
    [Authored] private AttachPoint point;

    /// <summary>
    /// Holds what is paused now, each item once, so that Unpause undoes only what Pause did.
    /// </summary>
    private readonly List<PhysicsItem> itemsPaused = [];

    protected override void OnEnabled()
    {
        // Items attached before this was enabled raise no event here, so they are paused by hand.
        for (int i = 0; i < point.NumChildren; i++) Pause(point.GetAttachedItem(i).PhysicsItem);
        point.OnChildAttached += Point_OnChildAttached;
        point.OnChildDetached += Point_OnChildDetached;
    }

    protected override void OnDisabled()
    {
        point.OnChildAttached -= Point_OnChildAttached;
        point.OnChildDetached -= Point_OnChildDetached;
        // Runs backwards because Unpause takes the item out of this list. Without the loop, what
        // still hangs here would stay at rate 0.
        for (int i = itemsPaused.Count - 1; i >= 0; i--) Unpause(itemsPaused[i]);
    }

    private void Point_OnChildAttached(AttachPoint parent, Attachment attachment) => Pause(attachment.ChildItem.PhysicsItem);
    private void Point_OnChildDetached(AttachPoint parent, Attachment attachment) => Unpause(attachment.ChildItem.PhysicsItem);

    private void Pause(PhysicsItem item)
    {
        if (itemsPaused.Contains(item)) return;

        itemsPaused.Add(item);
        SetRate(item, 0f);
        item.OnPhysicsItemChildAdded += Item_OnChildAdded;
        item.OnPhysicsItemChildRemoved += Item_OnChildRemoved;
    }

    private void Unpause(PhysicsItem item)
    {
        // An item that isn't paused is left alone. A destroyed one leaves the list but is not
        // touched further.
        if (!itemsPaused.Remove(item) || item == null) return;

        item.OnPhysicsItemChildAdded -= Item_OnChildAdded;
        item.OnPhysicsItemChildRemoved -= Item_OnChildRemoved;
        SetRate(item, 1f);
    }

    /// <summary>
    /// What is put on a paused item later is paused too, with its own children.
    /// </summary>
    private static void Item_OnChildAdded(PhysicsItem parent, PhysicsItem child) => SetRate(child, 0f);
    private static void Item_OnChildRemoved(PhysicsItem parent, PhysicsItem child) => SetRate(child, 1f);

    private static void SetRate(PhysicsItem item, float rate)
    {
        // An item with no TemperatureItem is passed over, yet its children are still visited: on a
        // plain tray holding two sausages, both sausages get the rate.
        if (item.WorldItem.GetPropertyItem<TemperatureItem>() is { } warmth) warmth.SetRateOfChangeMultiplier(rate);
        foreach (var child in item.PhysicsItemChildren) SetRate(child, rate);
    }
}

/// <summary>Lets in food that there is some left of, and certain other things.</summary>
public class PattyableAttachItemAssimilatorFilter : AttachItemAssimilatorFilter
{
    [Authored] private int minNumberOfBitesRemaining = 1;
    [Authored] private List<WorldItemData> allowedNonEdibles = [];

    /// <summary>
    /// With a minimum of 1, food with no bites left is refused. The allowed kinds get in without
    /// regard to bites.
    /// </summary>
    public override bool ShouldAssimilate(WorldItem worldItem) =>
        allowedNonEdibles.Contains(worldItem.Data) || (worldItem.GetPropertyItem<EdibleItem>() is { } food && food.NumOfBitesRemaining >= minNumberOfBitesRemaining);
}
