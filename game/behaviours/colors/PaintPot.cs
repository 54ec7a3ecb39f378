using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Paints whatever is held over it, or put down on it.</summary>
public class PaintPot : Component
{
    [Authored] private AttachPoint attachPoint;
    [Authored] private ColorPickerItem paint;
    [Authored] private SoundClip dipSound;

    protected override void OnEnabled()
    {
        attachPoint.OnChildCandidateAdded += Paint;
        attachPoint.OnChildAttached += Paint;
    }

    protected override void OnDisabled()
    {
        attachPoint.OnChildCandidateAdded -= Paint;
        attachPoint.OnChildAttached -= Paint;
    }

    private void Paint(AttachPoint point, Attachment attachment)
    {
        if (attachment.ParentItem.IsBeingRestored) return; // the pot has yet to be filled
        if (attachment.ChildItem.Get<ColorableItem>() is not { } thing || thing.CurrentColor == paint.CurrentColor) return;

        thing.ChangeColor(paint.CurrentColor);
        if (dipSound != null) this.PlayHere(dipSound);
    }
}
