/*
 * Takes a tape through a chain of timed routines: ReceiveTapeAsync locks it in, PlayTapeAsync
 * shows it on the television for its duration, and EjectTapeAsync brings the channel back and
 * unlocks it. Attaching a tape starts the chain, or just the ejection if the tape is being
 * restored. Run keeps a single chain going, held in playing. The television is looked up in
 * OnStarted, and the routines need it.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>The video recorder: it draws a tape in, has the television show it, and gives it back.</summary>
public class VCRController : Component
{
    private const string IsFlapOpen = "IsFlapOpen";

    [Authored] private AttachPoint tapeAttachPoint;
    [Authored] private Animator animator;
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private SoundClip flapOpenSound, flapCloseSound, tapeReceiveSound, tapeEjectSound;
    [Authored] private UniqueObjectData tvData;

    private TVController tv;
    private Routine playing;
    /// <summary>
    /// True from the moment a tape is received until its ejection is over. It outlasts a disabling,
    /// which is how OnEnabled knows that a chain was broken off.
    /// </summary>
    private bool isTapeLocked;

    protected override void OnStarted() => tv = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TVController>(tvData);

    protected override void OnEnabled()
    {
        tapeAttachPoint.OnChildAttached += TapeAttached;
        tapeAttachPoint.OnHighlightedAsParent += OpenFlap;
        tapeAttachPoint.OnUnhighlightedAsParent += CloseFlap;
        if (isTapeLocked) EjectTape(); // the player left while it played
    }

    protected override void OnDisabled()
    {
        tapeAttachPoint.OnChildAttached -= TapeAttached;
        tapeAttachPoint.OnHighlightedAsParent -= OpenFlap;
        tapeAttachPoint.OnUnhighlightedAsParent -= CloseFlap;
    }

    private void OpenFlap(AttachPoint slot) => MoveFlap(isOpen: true, flapOpenSound);
    private void CloseFlap(AttachPoint slot) => MoveFlap(isOpen: false, flapCloseSound);

    private void MoveFlap(bool isOpen, SoundClip sound)
    {
        animator.SetBool(IsFlapOpen, isOpen);
        audioSource.Play(sound);
    }

    private void TapeAttached(AttachPoint slot, Attachment attachment) => Run(slot.AttachItem.IsBeingRestored ? HandOutAsync() : ReceiveTapeAsync());

    /// <summary>A tape that was in there the day before has played.</summary>
    private IEnumerator HandOutAsync()
    {
        yield return null; // the television may wake later
        yield return EjectTapeAsync();
    }

    public void PlayTape() => Run(PlayTapeAsync());
    public void EjectTape() => Run(EjectTapeAsync());

    private void Run(IEnumerator sequence)
    {
        // Two chains at once would work the flap and the lock against each other.
        Stop(playing);
        playing = Start(sequence);
    }

    private IEnumerator ReceiveTapeAsync()
    {
        // Locked before the first wait, so the tape cannot be pulled out while it is drawn in.
        SetTapeLocked(true);
        animator.SetTrigger("ReceiveTape");
        audioSource.Play(tapeReceiveSound);
        yield return Wait.Seconds(1f);

        animator.SetBool(IsFlapOpen, false);
        yield return Wait.Seconds(0.25f);
        yield return PlayTapeAsync();
    }

    private IEnumerator PlayTapeAsync()
    {
        // With an empty slot, or an item that is no tape, it goes straight to the ejection.
        if (tapeAttachPoint.FirstAttachedItem is { } item && item.TryGet(out VHSTapeController tape))
        {
            if (tv.IsPlayerCloseEnough()) tv.TurnOn(); // the tape is in there until it has played
            // Has to follow TurnOn, which may show the selected channel and so clear
            // IsShowingTape.
            tv.ShowTape(tape);
            yield return Wait.Seconds(tape.Duration);
        }
        yield return EjectTapeAsync();
    }

    private IEnumerator EjectTapeAsync()
    {
        tv.ShowSelectedChannel();
        animator.SetBool(IsFlapOpen, true);
        yield return Wait.Seconds(0.25f);

        animator.SetTrigger("EjectTape");
        audioSource.Play(tapeEjectSound);
        yield return Wait.Seconds(1f);

        // Comes last, 1.25 seconds after the start, so the tape can be taken once it is out.
        SetTapeLocked(false);
    }

    private void SetTapeLocked(bool locked)
    {
        isTapeLocked = locked;
        tapeAttachPoint.Enabled = !locked;
        // The slot and the tape are switched together: one takes no other item, the other cannot
        // be grabbed.
        if (tapeAttachPoint.FirstAttachedItem is { } item) item.WorldItem.GrabbableItem.Enabled = !locked;
    }
}
