/*
 * Brings ordered items to the door on a cart and rings there. MakeDelivery starts a routine that
 * marks the food as Meal, has Load lay it on the cart, detaches it again if asked, and then plays
 * the sound until it is noticed or runs out. SendCart spawns a cart only when none is there, so a
 * later order reuses the waiting one once Clear has made room.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

// What was ordered comes on a cart, and rings at the door until the guest looks there.
public partial class PhoneSetController
{
    private const float SecondsToHush = 0.1f;

    [Authored] private DeliveryCartController cartControllerPrefab;
    [Authored] private UniqueObjectData cartLocationData;

    /// <summary>How meals lie on the cart.</summary>
    [Authored] private AttachRelationData[] deliveryAttachDatas = [];
    [Authored] private AudioSourceHelper deliveryAudioSource;
    [Authored] private SoundClip deliveryClip;

    /// <summary>The door: it, or what is below it, leads out of the room.</summary>
    [Authored] private UniqueObjectData doorUniqueData;
    [Authored] private TeleportZoneData elevatorZoneData;

    /// <summary>
    /// Tests false as well once the cart has destroyed itself, and the next order then spawns a new
    /// one.
    /// </summary>
    private DeliveryCartController cartController;

    /// <summary>It waits before the door.</summary>
    internal bool HasCart => cartController;

    public void MakeDelivery(bool detachWhenDone, AttachItem[] deliveryItems) => Start(MakeDelivery_Async(detachWhenDone, deliveryItems));

    private IEnumerator MakeDelivery_Async(bool detachWhenDone, AttachItem[] deliveryItems)
    {
        bool isOnCart = false;
        try
        {
            yield return null; // what was cooked has to wake

            // Marked before loading, since the cart later destroys only what consists of Meals
            // throughout.
            foreach (var part in deliveryItems.SelectMany(static i => i.AllBelow<PickupableItem>())) part.Add<Meal>();
            Load(deliveryItems);
            isOnCart = true;
            yield return null;
        }
        finally
        {
            // isOnCart is set only after Load has returned, so an exception before that ends here,
            // with the items handed to Throw.
            if (!isOnCart) Throw(deliveryItems);
            else if (detachWhenDone)
                foreach (var item in deliveryItems)
                    if (item) item.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        }
        yield return PlayDeliverySound();
    }

    private void Load(AttachItem[] items)
    {
        SendCart();
        cartController.Clear();
        int number = 0;
        // Lay may skip ahead: a wide item at number 1 is moved to 5, and 6 comes back.
        foreach (var item in items) number = cartController.Lay(item, number);
    }

    internal void SendCart()
    {
        if (cartController) return;

        var place = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(cartLocationData).Transform;
        cartController = SpawnUtils.SpawnFromTemplate(cartControllerPrefab, place.Position, place.Rotation, this.GetTransientSceneRoot());
    }

    private IEnumerator PlayDeliverySound()
    {
        var door = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(doorUniqueData);
        var ways = door.AllBelow<TeleportEnvironmentConnection>();
        deliveryAudioSource.Transform.Position = door.Transform.Position;
        // A fade left over from the last ring would go on pulling the volume down.
        deliveryAudioSource.StopAllCurves();
        deliveryAudioSource.VolumeScale = 1f;
        deliveryAudioSource.Play(deliveryClip);
        while (deliveryAudioSource.IsPlaying
            && !Array.Exists(ways, static w => w.IsBeingHighlighted)
            && TeleportManager.Instance.CurrentZoneData != elevatorZoneData)
        {
            yield return null;
        }

        deliveryAudioSource.FadeOutAndStop(SecondsToHush);
    }
}
