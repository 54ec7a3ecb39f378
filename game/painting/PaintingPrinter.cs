/*
 * Prints the easel's painting as a CameraPicture on an attach point that slides out like a drawer.
 * The button starts MakePicture, which throws out the last print, draws the slot back, copies the
 * canvas, fills and attaches the new picture, and moves the slot out. Meanwhile canMakePicture is
 * false: further pushes are ignored, and BringOut leaves the slot to the slide. When a picture
 * comes off, Retract draws the slot back.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

namespace Painting;

/// <summary>Turns what is on the easel into a picture to take along.</summary>
public class PaintingPrinter : Component
{
    private const float SettleTime = 0.1f;

    [Authored] private Vector3 pictureAttachPointRetractedPos = new(0f, 0f, -0.2f);
    [Authored] private float picturePrintDuration = 1f;
    [Authored] private PushableButton printButton, clearButton;
    [Authored] private AttachPoint pictureAttachPoint;

    /// <summary>Pushes the last print out of the way, as the printer sees it.</summary>
    [Authored] private Vector3 oldPictureLocalEjectForce = new(0f, 5f, 3f);

    /// <summary>Finds an easel that stands in another scene.</summary>
    [Authored] private UniqueObjectData paintingCanvasUniqueObjectData;
    [Authored] private PaintingCanvasController paintingCanvasController;
    [Authored] private CameraPicture picturePrefab;
    [Authored] private SoundClip printPictureSound;

    private bool canMakePicture = true;

    protected override void OnStarted()
    {
        // An assigned easel comes first, then one found by its unique data, and without such data
        // one above in the hierarchy.
        if (paintingCanvasController != null) return;

        paintingCanvasController = paintingCanvasUniqueObjectData != null
            ? UniqueObjectManager.Instance.GetComponentByUniqueObjectData<PaintingCanvasController>(paintingCanvasUniqueObjectData)
            : GetAbove<PaintingCanvasController>();
    }

    protected override void OnEnabled()
    {
        printButton.OnButtonPushed += Print;
        if (clearButton != null) clearButton.OnButtonPushed += Clear;
        pictureAttachPoint.OnChildAttached += BringOut;
        pictureAttachPoint.OnChildDetached += Retract;
    }

    protected override void OnDisabled()
    {
        printButton.OnButtonPushed -= Print;
        if (clearButton != null) clearButton.OnButtonPushed -= Clear;
        pictureAttachPoint.OnChildAttached -= BringOut;
        pictureAttachPoint.OnChildDetached -= Retract;
        // Otherwise just the end of MakePicture sets this, so a print cut short by disabling would
        // leave the button without effect.
        canMakePicture = true;
    }

    private void Clear(PushableButton button) => paintingCanvasController.ClearCanvas();

    /// <summary>A new print slides out by itself. One that a saved game brings back had been out.</summary>
    private void BringOut(AttachPoint point, Attachment attachment)
    {
        if (canMakePicture) point.Transform.LocalPosition = Vector3.Zero;
    }

    private void Retract(AttachPoint point, Attachment attachment)
    {
        // A picture can be taken while the slot still slides out; the tween would go on moving the
        // empty slot forward.
        point.Transform.StopTweens();
        point.Transform.LocalPosition = pictureAttachPointRetractedPos;
    }

    private void Print(PushableButton button)
    {
        if (!canMakePicture) return;

        canMakePicture = false;
        Start(MakePicture());
    }

    private IEnumerator MakePicture()
    {
        yield return null;
        this.PlayHere(printPictureSound);
        var slot = pictureAttachPoint.Transform;
        if (pictureAttachPoint.HasChildren)
        {
            var old = pictureAttachPoint.Attachments[0].ChildItem;
            old.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
            old.Rigidbody.Position += slot.Forward * pictureAttachPoint._AllowedRelations[0].RelationData.DetachDistance; // clear of the slot, or it would hang there again
            old.Rigidbody.Velocity += slot.ToWorldDirection(oldPictureLocalEjectForce);
            yield return Wait.Seconds(SettleTime);
        }
        slot.StopTweens();
        // The new picture is spawned at the slot's pose, so the slot has to be back before that.
        slot.LocalPosition = pictureAttachPointRetractedPos;
        yield return null;

        // Without this, BackgroundTexture would show the canvas as it was when a photo was last
        // attached or detached.
        paintingCanvasController.UpdateBackgroundTexture();
        var picture = SpawnUtils.SpawnFromTemplate(picturePrefab, slot.Position, slot.Rotation);
        picture.CreateStatic(paintingCanvasController.BackgroundTexture, [], null, isOutline: false);
        // CreateStatic was given no subjects; this adds those from the easel, and where their
        // photo was taken.
        paintingCanvasController.ApplyDataToPicture(picture);
        picture.WorldItem.GetPropertyItem<AttachItem>().ForceAttachTo(pictureAttachPoint, playEffects: true, mute: false);
        slot.MoveLocalTo(Vector3.Zero, picturePrintDuration);
        // By default 1 + 0.1 = 1.1 seconds, so the next print can't begin before the slide is
        // over.
        yield return Wait.Seconds(picturePrintDuration + SettleTime);
        AnalyticsManager.CustomEvent("Print_Painting", "Print_Painting");
        canMakePicture = true;
    }
}
