/*
 * Plays the opening clip when a hand enters handZone and the closing clip when the last one has
 * left. Both go through Play, which notes in isOpen which of them came last, so that OnEnabled
 * knows whether to close the box.
 */
using QuillfenVR;

/// <summary>A box that opens for a hand, and closes behind it.</summary>
public class TackleBoxController : Component
{
    [Authored] private ClipPlayer openAnimation;
    [Authored] private AnimationClip openClip, closeClip;
    [Authored] private BodyPartItemCollectionZone handZone;

    private bool isOpen;

    public void OpenBox() => Play(openClip);
    public void CloseBox() => Play(closeClip);

    protected override void OnEnabled()
    {
        handZone.OnHandEntered += HandZone_OnHandEntered;
        handZone.OnHandExited += HandZone_OnHandExited;
        if (isOpen) CloseBox(); // for who left with a hand in it
    }

    protected override void OnDisabled()
    {
        handZone.OnHandEntered -= HandZone_OnHandEntered;
        handZone.OnHandExited -= HandZone_OnHandExited;
    }

    private void HandZone_OnHandEntered(BodyPartItem hand) => OpenBox();

    private void HandZone_OnHandExited(BodyPartItem hand)
    {
        // With two hands inside, the first to leave changes nothing.
        if (handZone.Count == 0) CloseBox();
    }

    private void Play(AnimationClip clip)
    {
        isOpen = clip == openClip;
        // A clip is added at its first use and looked up by name, so the two clips need different
        // names.
        if (openAnimation[clip.Name] is null) openAnimation.AddClip(clip);
        openAnimation.Play(clip.Name);
    }
}
