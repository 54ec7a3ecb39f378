/*
 * Keeps one hidden source photo and lets an attach point hand out cards that show it.
 * SetSourcePicture swaps the source and refills the point; a card that attaches reaches Print,
 * which puts the source on it.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Prints the same photo on as many cards as are taken.</summary>
public class PostcardRackSlotController : Component
{
    /// <summary>Grows cards.</summary>
    [Authored] private AttachPoint attachPoint;

    public CameraPicture SourcePicture { get; private set; }

    protected override void OnEnabled() => attachPoint.OnChildAttached += Print;
    protected override void OnDisabled() => attachPoint.OnChildAttached -= Print;

    protected override void OnCreated() => attachPoint.SceneObject.Name += $"_{Name}";

    /// <summary>It belongs to the slot from now on. With none the slot is empty.</summary>
    public void SetSourcePicture(CameraPicture photo)
    {
        // The same photo must stop here, since the steps below would destroy it and then keep it
        // as the new source.
        if (photo == SourcePicture) return;

        attachPoint.SceneObject.SetActive(false);
        attachPoint.DestroyChildren(playEffects: true);
        attachPoint.MinChildCount = 0;
        if (SourcePicture) Destroy(SourcePicture.SceneObject);
        SourcePicture = photo;
        if (photo == null) return;

        photo.SceneObject.SetActive(false);
        photo.UnregisterAsLoose();
        photo.Transform.SetParent(Transform);
        photo.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        attachPoint.SceneObject.SetActive(true);
        attachPoint.MinChildCount = 1;
        // Comes after SourcePicture is set, because Print reads it when the new card attaches.
        attachPoint.ForceRefill(immediate: true, playAudio: true);
    }

    public void SetSourceState(WorldItemState state) => SetSourcePicture(state?.InstantiateItemFromSerializedInfo()?.GetPropertyItem<CameraPicture>());

    private void Print(AttachPoint point, Attachment attachment)
    {
        // A card that already has a picture keeps it, so putting one back doesn't print over it.
        if (SourcePicture && attachment.ChildItem.WorldItem.GetPropertyItem<PostcardController>() is { HasPicture: false } card)
            card.SetupFromPicture(SourcePicture);
    }
}
