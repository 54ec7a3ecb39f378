/*
 * Plays a voice clip with captions when a toy's string is pulled, and locks the string while the
 * toy is attached to something. FlexibleAwake has to run before OnEnabled, which already uses the
 * string. A pull starts the clip and its captions together, and the end of playback ends the
 * captions.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A toy bot that has something to say when its string is pulled. On a shelf the string stays in.</summary>
public class ToyBotController : PropertyItem, ICaptionTrigger
{
    [Authored] private AttachItem attachItem;
    [Authored] private SceneObjectTemplateSpawner pullStringSpawner;
    [Authored] private AudioSourceHelper voiceSource;
    [Authored] private SoundClip[] voiceClips = [];

    private PullStringController pullString;
    private ElementSequence<SoundClip> voiceClipSequence;

    public CaptionEvents Captions { get; } = new();

    protected override void FlexibleAwake()
    {
        // The spawner must have made the string by now, as it is only fetched here.
        pullString = pullStringSpawner.LastSpawnedObject.Get<PullStringController>();
        pullString.SetHostPhysicsItem(Get<PhysicsItem>());
        voiceClipSequence = new(voiceClips);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Attaching and detaching go unheard while this is disabled, so the lock is set from the
        // present state before the events take over.
        pullString.SetLocked(attachItem.HasParent);
        attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        pullString.OnActivated += PullString_OnActivated;
        voiceSource.OnPlayFinished += FinishedSpeaking;
        Captions.Enable(this);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        pullString.OnActivated -= PullString_OnActivated;
        voiceSource.OnPlayFinished -= FinishedSpeaking;
        Captions.Disable(this);
    }

    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment) => pullString.SetLocked(true);
    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment) => pullString.SetLocked(false);
    private void PullString_OnActivated(PullStringController pulled) => PlayRandomVoiceClip();

    public void PlayRandomVoiceClip()
    {
        // A pull during speech is ignored before the sequence is asked, so it uses up no clip.
        if (voiceSource.IsPlaying) return;

        voiceSource.Play(voiceClipSequence.GetNext());
        Captions.Begin(this, voiceSource);
    }

    /// <summary>
    /// Captions end whether or not the clip was played to its end, since didComplete is not looked
    /// at.
    /// </summary>
    private void FinishedSpeaking(AudioSourceHelper source, bool didComplete) => Captions.End(this, source);
}
