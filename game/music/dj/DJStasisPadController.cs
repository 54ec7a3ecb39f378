/*
 * A drum pad whose clip depends on the item lying on it. The zone's events keep currentItemData
 * and the button's tint in step through SetCurrent, and a push looks up the spoken name for that
 * item, hands its clip to Press and raises OnNameSpoken.
 */
using QuillfenVR;

/// <summary>Says what lies on it, and wears its colour.</summary>
public class DJStasisPadController : DJDrumPadController
{
    [Authored] private PickupableItemCollectionZone itemCollectionZone;
    [Authored] private Transform movableButtonContainer;
    [Authored] private MeshRenderer buttonMeshRenderer;
    [Authored] private AudioNameDataMatrix audioNameMatrix;

    private Color defaultButtonColor;
    private WorldItemData currentItemData;

    public event Action<AudioNameData> OnNameSpoken = delegate { };

    /// <summary>
    /// Read once, before SetCurrent can tint the button, as it is what an empty pad goes back to.
    /// </summary>
    protected override void OnCreated() => defaultButtonColor = buttonMeshRenderer.Tint;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        itemCollectionZone.OnPropertyItemEntered += ItemEntered;
        itemCollectionZone.OnPropertyItemExited += ItemExited;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        itemCollectionZone.OnPropertyItemEntered -= ItemEntered;
        itemCollectionZone.OnPropertyItemExited -= ItemExited;
        SetCurrent(null); // what still lies there comes in anew
    }

    public void MoveButtonToTransform(Transform newLocation) => movableButtonContainer.MatchPositionAndRotation(newLocation);

    private void ItemEntered(PickupableItem item) => SetCurrent(item.WorldItem.Data);

    private void ItemExited(PickupableItem item)
    {
        // Only the current item's leaving changes anything. If A and then B were laid down, B is
        // current: taking A away does nothing, taking B away makes A current again.
        if (item.WorldItem.Data == currentItemData) SetCurrent(itemCollectionZone.CollectionList is [.., var last] ? last.WorldItem.Data : null);
    }

    private void SetCurrent(WorldItemData item)
    {
        currentItemData = item;
        buttonMeshRenderer.Tint = item != null ? item.OverallColor : defaultButtonColor;
    }

    protected override void ButtonPushed(PushableButton pushed)
    {
        // With no item, no name for it or no voice clip, the push stays silent and raises no
        // event.
        if (currentItemData == null
            || audioNameMatrix.GetAudioNameFromWorldItemData(currentItemData) is not { } name
            || name.GetClip() is not { VoClip: { } clip })
        {
            return;
        }

        Press(clip);
        OnNameSpoken(name);
    }
}
