/*
 * Brings photos that a host carries to places on display, and answers a brain's questions about
 * them. PictureFrame shows a texture copy of its own, which is saved and loaded through
 * PictureTexture; it is filled when its goal is completed, or when
 * BrainControlledModule_PictureFrame passes on an effect. The other two modules work with the
 * photo item itself, hanging on an AttachPoint. Their effect methods finish by calling Complete,
 * with an outcome where the brain has to choose.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>A frame on a wall: shows a copy of a photo, which a host brings when a goal is reached.</summary>
public class PictureFrame : PropertyItem
{
    [Authored] private GoalData goal;

    /// <summary>The kind of thing that is looked for among what the host carries.</summary>
    [Authored] private WorldItemData pictureData;
    [Authored] private UniqueObjectData botUniqueObjectData;
    [Authored] private Picture pictureRenderer;
    [Authored] private SceneObject[] showWhenPictureApplied = [], hideWhenPictureApplied = [];
    [Authored] private OneShotEffect appear1FX;

    /// <summary>
    /// Owned by the frame: the setter frees the former texture and OnDestroyed the last one, which
    /// is why SetContents stores a copy and not the photo's own.
    /// </summary>
    private SaveableTexture pictureTexture;

    [SaveAndLoad]
    public SaveableTexture PictureTexture
    {
        get => pictureTexture;
        set
        {
            pictureTexture?.ForceCleanupTexture();
            pictureTexture = value;
            if (value != null) Show();
        }
    }

    /// <summary>
    /// Goes by the field, so a picture that was set before this runs counts as filled.
    /// </summary>
    protected override void FlexibleAwake() => ShowState(pictureTexture != null);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Disabling doesn't unsubscribe, so without this a second waking would add the handler
        // twice. Removing one that isn't there does nothing.
        StopListening();
        if (goal != null && !GoalManager.Instance.IsGoalCompleted(goal)) GoalManager.Instance.OnGoalCompleted += FillWhenReached; // also while it sleeps
    }

    private void StopListening() => GoalManager.Instance?.OnGoalCompleted -= FillWhenReached;

    protected override void OnDestroyed()
    {
        // The handler outlasts sleep, so it has to go here, or the manager would still call a
        // destroyed frame.
        StopListening();
        pictureTexture?.ForceCleanupTexture();
        base.OnDestroyed();
    }

    private void FillWhenReached(GoalData reached)
    {
        if (reached != goal) return;

        // The goal fills the frame once; later changes come through SetContents or the brain.
        StopListening();
        SetContentsFromBotInventory();
    }

    public void SetContentsFromBotInventory()
    {
        if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(botUniqueObjectData) is not { InventoryController: { } inventory }) return;

        // The host keeps the photo, as only its texture is copied. If several entries match, each
        // replaces the one before and the last stays. A sleeping frame is filled without the
        // effect.
        foreach (var entry in inventory.CurrentInventory)
            if (entry.WorldItem.Data == pictureData) SetContents(entry.WorldItem.GetPropertyItem<CameraPicture>(), playEffect: IsActive);
    }

    public void SetContents(CameraPicture photo, bool playEffect)
    {
        // An item without a CameraPicture, or a photo without a texture, leaves the present
        // contents untouched.
        if (photo == null || photo.Texture is not { } picture) return;

        // Assigned through the property, not the field, so that the old texture is freed and Show
        // runs.
        PictureTexture = SaveableTexture.CopyOf(picture, Name);
        if (playEffect && appear1FX != null) OneShotEffectManager.Instance.PlayEffect(appear1FX, Transform.Position, Transform.Rotation);
        StateChanged();
    }

    private void Show()
    {
        // Only the setter calls Show, after storing a value that isn't null; the Texture inside
        // can still be missing.
        if (pictureTexture.Texture is { } texture) pictureRenderer.Texture = texture;
        else Log.Error($"Tried to apply a null saved texture to PictureFrame renderer, something has gone wrong: {this}", SceneObject);
        ShowState(hasPicture: true);
    }

    private void ShowState(bool hasPicture)
    {
        foreach (var thing in showWhenPictureApplied) thing.SetActive(hasPicture);
        // Runs second, so a thing that stands in both lists ends up hidden when there is a
        // picture.
        foreach (var thing in hideWhenPictureApplied) thing.SetActive(!hasPicture);
    }
}

/// <summary>Lets a brain fill the frame on the same object.</summary>
public class BrainControlledModule_PictureFrame : BrainControlledModule
{
    private PictureFrame Frame => Get<PictureFrame>();

    public void SetContentsFromBotInventory(BrainEffectInstance requestingEffect)
    {
        if (Frame is { } frame) frame.SetContentsFromBotInventory();
        else Log.Warning($"No frame found on object \"{Name}\". Cannot set contents of non-existent frame");
        // Completed without a frame, too, so that the brain isn't left waiting for this effect.
        Complete(requestingEffect);
    }
}

/// <summary>Hangs the photo that a host carries onto a point, and judges what hangs there.</summary>
public class BrainControlledModule_PhotoAttachFrame : BrainControlledModule
{
    [Authored] private UniqueObjectData botUniqueObjectData;
    [Authored] private WorldItemData cameraPictureWID;
    [Authored] private AttachPoint pictureAttach;

    /// <summary>
    /// Judges just the first attachment. HasChildren is tested before Attachments[0] is read, so an
    /// empty point answers "false".
    /// </summary>
    [BrainEffectOutcomes("true", "false")]
    public void HasPictureWithCondition(BrainEffectInstance requestingEffect, PropertyItemCondition condition) =>
        Complete(requestingEffect, pictureAttach.HasChildren && condition.Evaluate(pictureAttach.Attachments[0].ChildItem.WorldItem) ? "true" : "false");

    public void SetContentsFromBotInventory(BrainEffectInstance requestingEffect)
    {
        if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(botUniqueObjectData) is { InventoryController: { } inventory })
        {
            // Works on a snapshot, because moving a photo can change the inventory, and a list
            // that changes during foreach throws.
            foreach (var entry in inventory.CurrentInventory.ToArray())
            {
                if (entry.WorldItem.Data != cameraPictureWID || entry.WorldItem.GetPropertyItem<AttachItem>() is not { } photo) continue;

                // The same item is attached again right after, hence willBeDestroyed: false.
                photo.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
                photo.ForceAttachTo(pictureAttach, playEffects: true, mute: false);
            }
        }
        Complete(requestingEffect);
    }
}

/// <summary>Tells whether the photo on a frame is one of the player, taken in the water.</summary>
public class BrainControlledModule_BeachPhotoFrame : BrainControlledModule
{
    [Authored] private AttachPoint attachPoint;
    [Authored] private TeleportZoneData[] waterTeleportZones = [];
    [Authored] private WorldItemData head;

    /// <summary>
    /// Set by Look at each attaching while the module is enabled. Until the first one it is null,
    /// and the check answers "Generic Photo".
    /// </summary>
    private WorldItem photo;

    protected override void OnEnabled()
    {
        attachPoint.OnAttached += Look;
        base.OnEnabled();
    }

    protected override void OnDisabled()
    {
        attachPoint.OnAttached -= Look;
        base.OnDisabled();
    }

    private void Look(AttachPoint point, Attachment attachment) => photo = attachment.ChildItem.WorldItem;

    /// <summary>
    /// One matching zone is enough for the water. A photo with the head in it, taken outside all
    /// the zones, gives (true, false) and so "Selfie Not In Water". The results must match the
    /// names in the attribute.
    /// </summary>
    [BrainEffectOutcomes("Correct Photo", "In Water Not Selfie", "Selfie Not In Water", "Generic Photo")]
    public void CheckCorrectPhoto(BrainEffectInstance requestingEffect)
    {
        bool isSelfie = photo != null && CameraPicture.DoesContainSubject(photo, head);
        bool isInWater = photo != null && Array.Exists(waterTeleportZones, zone => CameraPicture.WasTakenFromZone(photo, zone));
        Complete(requestingEffect, (isSelfie, isInWater) switch
        {
            (true, true) => "Correct Photo",
            (false, true) => "In Water Not Selfie",
            (true, false) => "Selfie Not In Water",
            _ => "Generic Photo",
        });
    }
}
