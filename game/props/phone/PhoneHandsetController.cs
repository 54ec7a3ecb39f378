/*
 * Plays the phone's lines through the handset and tells when a call has run its course. PlayOption
 * replaces a running routine with PlayOption_Async, which says each clip, reports the world event,
 * and then either says goodbye at a leaf or repeats prompts through AskAgain. AskAgain has no end
 * of its own, so a menu lasts until PlayOption, PlayClip or StopPlaying stops the routine. The
 * handset also remembers its cradle, so that it can be hung up there when it is retrieved.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>The part of the phone that one holds to the ear. It speaks, and asks again when nobody answers.</summary>
public class PhoneHandsetController : Component, ICaptionTrigger
{
    private const float SecondsToAnswer = 10f;

    [Authored] private AudioSourceHelper audioHelper;
    [Authored] private SoundClip[] waitForResponseClips = [], hangupClips = [];
    [Authored] private AttachItem attachItem;

    /// <summary>How the handset hangs on its phone.</summary>
    [Authored] private AttachRelationData phoneSetRelationData;
    [Authored] private ItemRetrievalSettings itemRetrievalSettings;

    private readonly Wait endLoopWait = Wait.Seconds(SecondsToAnswer);
    private Routine playOptionRoutine;
    private AttachPoint phoneBaseAttachPoint;
    private PhoneOptionData currentPhoneOption;

    /// <summary>The guest has heard a menu to its end, or has hung up on the last line.</summary>
    public event Action<PhoneOptionData> OnFinishedSequence = delegate { };

    public CaptionEvents Captions { get; } = new();

    public AudioSourceHelper AudioHelper => audioHelper;
    public AttachItem AttachItem => attachItem;
    public SoundClip GetCurrentlyPlayingClip => audioHelper.Clip;

    protected override void OnEnabled()
    {
        // It may already hang on the phone, and then no attach event comes.
        UpdatePhoneBaseAttachPoint();
        attachItem.OnAttachedToParent += AttachedToParent;
        itemRetrievalSettings.OnWasRetrieved += WasRetrieved;
        Captions.Enable(this);
    }

    protected override void OnDisabled()
    {
        // Without an option, a later StopPlaying raises no OnFinishedSequence for the line that
        // was broken off.
        currentPhoneOption = null;
        attachItem.OnAttachedToParent -= AttachedToParent;
        itemRetrievalSettings.OnWasRetrieved -= WasRetrieved;
        Captions.Disable(this);
    }

    // ---- its cradle ----
    private void AttachedToParent(AttachItem item, Attachment attachment) => UpdatePhoneBaseAttachPoint();

    private void UpdatePhoneBaseAttachPoint()
    {
        // Parents that don't allow the phone's relation leave the last cradle remembered.
        if (attachItem.ParentPoint is { } parent && parent.HasAllowedRelation(phoneSetRelationData)) phoneBaseAttachPoint = parent;
    }

    private void WasRetrieved(WorldItem item)
    {
        if (phoneBaseAttachPoint != null && !phoneBaseAttachPoint.HasChildren) attachItem.ForceAttachTo(phoneBaseAttachPoint, playEffects: true, mute: false);
    }

    // ---- what it says ----
    public void PlayOption(PhoneOptionData option, bool loopMainClip)
    {
        if (!IsActive) return; // it is in the backpack, and that is shut

        EndRoutine();
        currentPhoneOption = option;
        playOptionRoutine = Start(PlayOption_Async(option, loopMainClip));
    }

    public void PlayClip(SoundClip clip)
    {
        // The clip that follows has no routine, so hanging up on it raises nothing.
        EndRoutine();
        Say(clip);
    }

    public void StopPlaying()
    {
        audioHelper.Stop();
        audioHelper.Loop = false;
        if (playOptionRoutine is { IsRunning: true })
        {
            playOptionRoutine.Stop();
            var option = currentPhoneOption;
            // Cleared before the listeners hear of it, so that an option one of them starts isn't
            // wiped out again.
            currentPhoneOption = null;
            // A leaf counts as finished even when cut short; a menu left midway does not.
            if (option is { IsLeaf: true }) OnFinishedSequence(option);
        }
        Captions.End(this, audioHelper);
    }

    public void FireOptionWorldEvent()
    {
        // Reads currentPhoneOption, which StopPlaying clears, so on hanging up this has to be
        // called first.
        if (currentPhoneOption is { WorldEvent: { } news }) attachItem.WorldItem.Report(news.WorldEventName);
    }

    /// <summary>
    /// Raises no OnFinishedSequence: moving on to another option isn't hanging up.
    /// </summary>
    private void EndRoutine()
    {
        if (playOptionRoutine is not { IsRunning: true }) return;

        playOptionRoutine.Stop();
        Captions.End(this, audioHelper);
    }

    private void Say(SoundClip clip)
    {
        audioHelper.Play(clip);
        Captions.Begin(this, audioHelper);
    }

    private IEnumerator SayAll(SoundClip clip)
    {
        for (clip.Load(); clip.State == SoundClipState.Loading;) yield return null;

        Say(clip);
        yield return Wait.Seconds(clip.Length);
    }

    private IEnumerator PlayOption_Async(PhoneOptionData option, bool loopMainClip)
    {
        for (int i = 0; i < option.Clips.Length; i++)
        {
            // With three clips and loopMainClip set, clips 0 and 1 run once and clip 2 loops; the
            // lines after the loop then wait until Loop is cleared or the routine is stopped.
            audioHelper.Loop = loopMainClip && i == option.Clips.Length - 1;
            yield return SayAll(option.Clips[i]);
            while (audioHelper.Loop) yield return endLoopWait; // until the guest dials or hangs up
        }
        FireOptionWorldEvent();
        if (!option.IsLeaf) yield return AskAgain();

        yield return SayAll(MathUtils.Random(hangupClips));
        OnFinishedSequence(option);
        Captions.End(this, audioHelper);
    }

    /// <summary>Goes on until a key is pressed.</summary>
    private IEnumerator AskAgain()
    {
        yield return endLoopWait;
        for (var prompts = new ElementSequence<SoundClip>(waitForResponseClips); ;)
        {
            yield return SayAll(prompts.GetNext());
            Captions.End(this, audioHelper);
            yield return endLoopWait;
        }
    }
}
