/*
 * Plays one clip through a given source when an item with the chosen data enters the zone, and
 * listens to the zone only while enabled.
 */
namespace QuillfenVR.Audio;

/// <summary>Is heard when a thing of one kind comes into a zone.</summary>
public class CollectionZoneAudio : Component
{
    [Authored] private BaseCollectionZone collectionZone;
    [Authored] private WorldItemData itemDataToTrigger;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private SoundClip audioToPlay;

    protected override void OnEnabled() => collectionZone.OnItemEnterTrigger += ItemEntered;
    protected override void OnDisabled() => collectionZone.OnItemEnterTrigger -= ItemEntered;

    private void ItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        // An item that enters while the source still plays is dropped, not queued.
        if (audioSourceHelper.IsPlaying || !item.TryGet(out WorldItem thing) || thing.Data != itemDataToTrigger) return;

        audioSourceHelper.Clip = audioToPlay;
        audioSourceHelper.Play();
    }
}
