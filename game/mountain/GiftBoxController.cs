using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>A wrapped box with something inside, which nobody sees until it is opened.</summary>
public class GiftBoxController : PropertyItem
{
    private WorldItem heldGiftItem;

    [SaveAndLoad] private WorldItemState heldGiftItemState;

    /// <summary>For conditions on items. What only counts as such a kind doesn't.</summary>
    public static bool HasMatchingGiftItem(WorldItem item, WorldItemData kind) => GiftIn(item) is { } gift && gift.Data == kind;

    /// <summary>The gift is knitted, and could be attached so.</summary>
    public static bool HasKnitGiftItemWithAttachRelation(WorldItem item, AttachRelationData relation, AttachRelationRole role) => GiftIn(item) is { } gift
        && gift.GetPropertyItem<KnitItem>() is not null
        && gift.GetPropertyItem<AttachItem>() is { } hangs
        && hangs.AttachPoints.Exists(p => p.HasAllowedRelation(relation, role));

    public static bool HasIceBlockWithFoodGiftItem(WorldItem item) => GiftIn(item) is { } gift && IceBlockWithItem.HasEdibleItemInside(gift);

    private static WorldItem GiftIn(WorldItem item) => item.GetPropertyItem<GiftBoxController>()?.heldGiftItem;

    public void SetGiftItem(WorldItem item)
    {
        (heldGiftItem, heldGiftItemState) = (item, item.BuildWorldItemState(representsInstance: true));
        item.Transform.SetParent(Transform);
        item.SceneObject.SetActive(false);
        StateChanged();
    }

    /// <summary>The gift, back in the world; none from an empty box.</summary>
    public WorldItem RemoveGiftItem()
    {
        if (heldGiftItem is not { } gift || gift == null) return null;

        gift.Transform.SetParent(this.GetTransientSceneRoot());
        gift.SceneObject.SetActive(true);
        (heldGiftItem, heldGiftItemState) = (null, null);
        StateChanged();
        return gift;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // What the template put in has been taken out, or is in the saved state.
        if (heldGiftItem != null) Destroy(heldGiftItem.SceneObject);
        heldGiftItem = null;
        if (heldGiftItemState is null) return;

        heldGiftItem = heldGiftItemState.InstantiateItemFromSerializedInfo(Transform.Position, Transform.Rotation, Transform);
        if (heldGiftItem != null) heldGiftItem.SceneObject.SetActive(false);
    }
}

/// <summary>Makes a box that comes with a gift.</summary>
public class GiftBoxControllerIniter : ComponentTemplateIniter<GiftBoxController>
{
    [Authored] private WorldItem giftItemPrefab;

    protected override void Init(GiftBoxController box)
    {
        box.SceneObject.SetActive(true);
        box.SetGiftItem(SpawnUtils.SpawnFromTemplate(giftItemPrefab));
    }
}
