/*
 * Pushing the button starts a routine that plays the clips a subclass chooses, one after the
 * other, while the speaker bobs and captions follow. Beside it, the voice events of the bots lower
 * and restore the volume. Both sides share the volume request: while it is held the plaque is
 * ducked, and its particles stay off.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Something with a horn that speaks when its button is pushed. It is quiet while a host speaks.</summary>
public abstract class TalkingPlaque : Component, ICaptionTrigger
{
    private const float VolumeBesideBots = 0.18f;

    [Authored] private PushableButton button;
    [Authored] private AudioSourceHelper source;

    /// <summary>Bobs while it speaks: by how much, and how fast.</summary>
    [Authored] private Transform speaker;
    [Authored] private float squashScale = 0.05f, squashSpeed = 2f;
    [Authored] private ParticleSystem speakingPFX;

    private LensRequest<float> volumeDuckRequest;
    private Routine playRoutine;

    public CaptionEvents Captions { get; } = new();

    private bool IsSpeaking => playRoutine is { IsDone: false };

    protected override void OnEnabled()
    {
        button.OnButtonPushed += Button_OnButtonPushed;
        BotVoiceController.OnGlobalSomethingBeganSpeaking += Duck;
        BotVoiceController.OnGlobalAllBotsDoneSpeaking += Unduck;
        // Bots who began before the subscription raise no event for it, so their state is asked
        // once here.
        if (BotVoiceController.IsAnyoneSpeaking) Duck();
        Captions.Enable(this);
    }

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= Button_OnButtonPushed;
        BotVoiceController.OnGlobalSomethingBeganSpeaking -= Duck;
        BotVoiceController.OnGlobalAllBotsDoneSpeaking -= Unduck;
        Unduck();
        Captions.Disable(this);
    }

    /// <summary>What it says to a push, one clip after the other.</summary>
    protected abstract IEnumerable<SoundClip> ChooseWords();

    protected virtual void Button_OnButtonPushed(PushableButton pushed)
    {
        if (!IsSpeaking) playRoutine = Start(Speak());
    }

    private IEnumerator Speak()
    {
        try
        {
            // Begun while ducked, it speaks without particles; Unduck starts them if it is still
            // speaking then.
            if (volumeDuckRequest is null) speakingPFX.Play();
            foreach (var clip in ChooseWords())
            {
                source.Play(clip);
                Captions.Begin(this, source);
                for (float end = Time.Now + clip.Length; Time.Now < end;)
                {
                    // With a scale of 0.05 the sine moves the height between 0.95 and 1.05, and
                    // the width the opposite way.
                    float squash = squashScale * MathF.Sin(Time.Now * squashSpeed);
                    speaker.LocalScale = new(1f - squash, 1f + squash, 1f);
                    yield return null;
                }
            }
        }
        finally
        {
            if (speaker) speaker.LocalScale = Vector3.One;
            if (speakingPFX) speakingPFX.Stop();
            Captions.End(this, source);
        }
    }

    private void Duck()
    {
        // A second request would overwrite the reference to the first, which could then no longer
        // be removed.
        if (volumeDuckRequest is not null) return;

        source.volumeScaleLens.AddRequest(volumeDuckRequest = new(this, VolumeBesideBots));
        source.UpdateImplementationVolume();
        speakingPFX.Stop();
    }

    private void Unduck()
    {
        if (volumeDuckRequest is null) return;

        source.volumeScaleLens.RemoveRequest(volumeDuckRequest);
        volumeDuckRequest = null;
        source.UpdateImplementationVolume();
        // OnDisabled comes through here too, so particles start only on an active plaque with
        // words left.
        if (IsSpeaking && IsActive) speakingPFX.Play();
    }
}
