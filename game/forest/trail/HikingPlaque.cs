using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Tells something of its place to whoever pushes its button: another thing each time. It is quiet while a host speaks.</summary>
public class HikingPlaque : Component, ICaptionTrigger
{
    private const float VolumeBesideBots = 0.18f;

    [Authored] private PushableButton button;
    [Authored] private AudioSourceHelper source;

    /// <summary>Bobs while it speaks: by how much, and how fast.</summary>
    [Authored] private Transform speaker;
    [Authored] private float squashScale = 0.05f, squashSpeed = 2f;
    [Authored] private ParticleSystem speakingPFX;
    [Authored] private Transform displayPivot;

    /// <summary>Otherwise with the first push.</summary>
    [Authored] private bool spawnDisplayImmediately;

    private SoundClip[] voClips = [];
    private int nextClipInt;
    private SceneObject displayPrefab;
    private bool hasDisplay;
    private LensRequest<float> volumeDuckRequest;
    private Routine playRoutine;

    public event Action<Component> OnCaptionTriggerEnabled = delegate { };
    public event Action<Component> OnCaptionTriggerDisabled = delegate { };
    public event Action<Component, AudioSourceHelper> OnBeganPlayingCaptionedAudio = delegate { };
    public event Action<Component, AudioSourceHelper> OnStoppedPlayingCaptionedAudio = delegate { };

    private bool IsSpeaking => playRoutine is { IsDone: false };

    public void Setup(SoundClip initialResponse, SoundClip[] furtherResponses, SceneObject display)
    {
        if (initialResponse == null) Log.Error($"Plaque does not have an initial VO response: {Name}", this);
        voClips = [initialResponse, .. furtherResponses];
        displayPrefab = display;
        if (spawnDisplayImmediately) ShowDisplay();
    }

    private void ShowDisplay()
    {
        if (hasDisplay || displayPrefab == null) return;

        hasDisplay = true;
        var display = SpawnUtils.SpawnFromTemplate(displayPrefab, parent: displayPivot).Transform;
        (display.LocalPosition, display.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
    }

    protected override void OnEnabled()
    {
        button.OnButtonPushed += Button_OnButtonPushed;
        BotVoiceController.OnGlobalSomethingBeganSpeaking += Duck;
        BotVoiceController.OnGlobalAllBotsDoneSpeaking += Unduck;
        if (BotVoiceController.IsAnyoneSpeaking) Duck();
        OnCaptionTriggerEnabled(this);
    }

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= Button_OnButtonPushed;
        BotVoiceController.OnGlobalSomethingBeganSpeaking -= Duck;
        BotVoiceController.OnGlobalAllBotsDoneSpeaking -= Unduck;
        Unduck();
        OnCaptionTriggerDisabled(this);
    }

    private void Button_OnButtonPushed(PushableButton pushed)
    {
        if (!IsSpeaking && voClips.Length > 0) playRoutine = Start(Speak());
        ShowDisplay();
    }

    private IEnumerator Speak()
    {
        var clip = voClips[nextClipInt];
        nextClipInt = (nextClipInt + 1) % voClips.Length;
        if (clip == null) yield break;

        try
        {
            source.Play(clip);
            OnBeganPlayingCaptionedAudio(this, source);
            if (volumeDuckRequest is null) speakingPFX.Play();
            for (float end = Time.Now + clip.Length; Time.Now < end;)
            {
                float squash = squashScale * MathF.Sin(Time.Now * squashSpeed);
                speaker.LocalScale = new(1f - squash, 1f + squash, 1f);
                yield return null;
            }
        }
        finally
        {
            if (speaker) speaker.LocalScale = Vector3.One;
            if (speakingPFX) speakingPFX.Stop();
            OnStoppedPlayingCaptionedAudio(this, source);
        }
    }

    private void Duck()
    {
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
        if (IsSpeaking && IsActive) speakingPFX.Play();
    }
}
