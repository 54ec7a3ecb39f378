/*
 * Draws items that enter a collection zone into a point, shrinking them on the way, and hands them
 * over through events. Entry takes the item out of the hand, stops its physics and announces it,
 * then starts the Swallow routine, which ends in Finish. The list itemsBeingScaled links these
 * steps: an item stays in it from entry until it is finished or put back into the world.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Swallows what comes near: it shrinks towards a point and is gone. Who listens decides what becomes of it.</summary>
public class ItemVacuumCollectionZone : Component
{
    [Authored] private PickupableItemCollectionZone collectionZone;
    [Authored] private Transform vacuumToPoint;

    /// <summary>Seconds.</summary>
    [Authored] private float vacuumDuration = 0.3f;
    [Authored] private SoundClip collectSound;
    [Authored] private ParticleSystem collectParticle;
    [Authored] private WorldItemData[] ignoreItems = [];

    private readonly List<PickupableItem> itemsBeingScaled = [];

    public event Action<ItemVacuumCollectionZone, PickupableItem> OnItemEnteredVacuum = delegate { };

    /// <summary>The item is hidden below the zone, and stands still.</summary>
    public event Action<ItemVacuumCollectionZone, PickupableItem> OnItemVacuumed = delegate { };

    protected override void OnEnabled() => collectionZone.OnPropertyItemEntered += CollectionZone_OnPropertyItemEntered;

    protected override void OnDisabled() => collectionZone.OnPropertyItemEntered -= CollectionZone_OnPropertyItemEntered;

    private void CollectionZone_OnPropertyItemEntered(PickupableItem item)
    {
        // An item already on its way in is skipped, as is one without a world item or body, which
        // the steps below rely on.
        if (item.WorldItem == null || item.Rigidbody == null || ignoreItems.Contains(item.WorldItem.Data) || itemsBeingScaled.Contains(item)) return;

        item.LeaveHand();
        item.Enabled = false;
        (item.Rigidbody.IsKinematic, item.Rigidbody.DetectsCollisions) = (true, false);
        item.Transform.SetParent(collectionZone.Transform);
        itemsBeingScaled.Add(item);
        Log.Info($"Calling item added to vacuum: {item.Name}", this);
        OnItemEnteredVacuum(this, item);
        Start(Swallow(item));
    }

    private IEnumerator Swallow(PickupableItem item)
    {
        if (collectSound != null) AudioManager.Instance.Play(collectSound, vacuumToPoint.Position);
        var from = item.Transform.Position;
        try
        {
            for (float t = 0f; t < vacuumDuration; t += Time.Delta)
            {
                float done = t / vacuumDuration;
                item.Transform.Position = Vector3.Lerp(from, vacuumToPoint.Position, done);
                // Shrinks from 1 towards 0.01 and stays above zero: at 0.15 of 0.3 seconds, done
                // is 0.5 and the scale 0.505.
                item.Transform.LocalScale = Vector3.One * (1f - (0.99f * done));
                yield return null;

                if (item == null) yield break;
            }
            // Taken off the list before Finish, so that the finally block finds nothing to remove
            // and doesn't put a swallowed item back into the world.
            itemsBeingScaled.Remove(item);
            Finish(item);
        }
        finally
        {
            if (itemsBeingScaled.Remove(item)) item.WorldItem.PutIntoWorld(); // it was half swallowed
        }
        if (collectParticle != null) collectParticle.Play();
    }

    private void Finish(PickupableItem item)
    {
        // Hidden first, so that its return to full size isn't seen.
        item.SceneObject.SetActive(false);
        item.Transform.LocalScale = Vector3.One;
        item.Enabled = true;
        // IsKinematic is left true, so a listener that wants the item to fall has to clear it.
        if (item.Rigidbody != null) item.Rigidbody.DetectsCollisions = true;
        OnItemVacuumed(this, item);
    }
}
