using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

// What was ordered comes on a cart, and rings at the door until the guest looks there.
public partial class PhoneSetController
{
    private const float SecondsToHush = 0.1f, SecondsToSettle = 0.5f;

    /// <summary>Half of the room that the cart takes up, with what lies on it.</summary>
    private static readonly Vector3 CartSize = new(0.3f, 0.6f, 0.3f);

    [Authored] private DeliveryCartController cartControllerPrefab;
    [Authored] private UniqueObjectData cartLocationData;

    /// <summary>How meals lie on the cart.</summary>
    [Authored] private AttachRelationData[] deliveryAttachDatas = [];
    [Authored] private AudioSourceHelper deliveryAudioSource;
    [Authored] private SoundClip deliveryClip;

    /// <summary>The door: it, or what is below it, leads out of the room.</summary>
    [Authored] private UniqueObjectData doorUniqueData;
    [Authored] private TeleportZoneData elevatorZoneData;

    private DeliveryCartController cartController;

    protected override void OnStarted() => Start(DropWhatWasLeft());

    /// <summary>Yesterday's cart is gone, and what was left on it would rest on in the air.</summary>
    private IEnumerator DropWhatWasLeft()
    {
        yield return Wait.Seconds(SecondsToSettle);

        if (cartController) yield break;

        var place = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(cartLocationData);
        var left = new Collider[32];
        int count = Physics.OverlapBox(place.Transform.Position + (CartSize.y * Vector3.Up), CartSize, place.Transform.Rotation, left);
        foreach (var thing in left.AsSpan(0, count)) thing.Body?.Wake();
    }

    public void MakeDelivery(bool detachWhenDone, AttachItem[] deliveryItems) => Start(MakeDelivery_Async(detachWhenDone, deliveryItems));

    private IEnumerator MakeDelivery_Async(bool detachWhenDone, AttachItem[] deliveryItems)
    {
        bool isOnCart = false;
        try
        {
            yield return null; // what was cooked has to wake

            Load(deliveryItems);
            isOnCart = true;
            yield return null;
        }
        finally
        {
            if (!isOnCart) Throw(deliveryItems);
            else if (detachWhenDone)
                foreach (var item in deliveryItems)
                    if (item) item.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        }
        yield return PlayDeliverySound();
    }

    private void Load(AttachItem[] items)
    {
        if (!cartController)
        {
            var place = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(cartLocationData).Transform;
            cartController = SpawnUtils.SpawnFromTemplate(cartControllerPrefab, place.Position, place.Rotation, this.GetTransientSceneRoot());
        }
        cartController.Clear();
        for (int i = 0; i < items.Length; i++) cartController.Lay(items[i], i);
    }

    private IEnumerator PlayDeliverySound()
    {
        var door = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(doorUniqueData);
        var ways = door.AllBelow<TeleportEnvironmentConnection>();
        deliveryAudioSource.Transform.Position = door.Transform.Position;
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
