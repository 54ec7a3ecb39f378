using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A message that waits on the wristband.</summary>
public class WristbandNotification(SoundClip voiceData)
{
    public enum NotificationTypes { Unknown, VoiceMessage }

    public NotificationTypes NotificationType { get; } = NotificationTypes.VoiceMessage;
    public SoundClip VoiceData => voiceData;
    public bool MatchesVoice(SoundClip clip) => NotificationType == NotificationTypes.VoiceMessage && voiceData == clip;

    /// <summary>What it was about is done.</summary>
    public bool IsSettled { get; set; }

    /// <summary>To its end. After that it is only repeated for who asks.</summary>
    public bool WasHeard { get; set; }
}

/// <summary>A band through which hosts call: it buzzes until the player looks at it, and then speaks.</summary>
public class WristbandController : PropertyItem, ICaptionTrigger
{
    private const float SmallGaze = 0.13f, BigGaze = 0.22f, SecondsBetweenBuzzes = 1.5f, Pause = 1f, SecondsUntilReturn = 1f;

    /// <summary>Who plays without a headset feels no buzz, and has to raise no arm: after so much ringing the call is taken by itself.</summary>
    private const float SecondsOfRinging = 2.2f;

    private static readonly PropertyName Thin = new("_Thin");

    // The mouth follows the loudness.
    private const int LoudnessSamples = 64;
    private const float LoudnessScale = 250f, Silence = 1f;

    // Set in the template.
    [Authored] private AttachItem attachItem;
    [Authored] private Renderer[] renderersToHideWhenHandHidden = [];
    [Authored] private Shader thinShader;

    /// <summary>Larger while a message waits: then a glance will do.</summary>
    [Authored] private SphereCollider gazeSphereCollider;
    [Authored] private SoundClip newNotificationSound;
    [Authored] private AudioSourceHelper voiceSoundSource;

    /// <summary>The face, while somebody speaks.</summary>
    [Authored] private SceneObject talkingRoot;

    /// <summary>Is seen while a message waits.</summary>
    [Authored] private SceneObject waitingRoot;
    [Authored] private BotMouthData mouthData;
    [Authored] private Renderer mouthRenderer;
    [Authored] private GazeTargetController gazeTarget;
    [Authored] private UniqueObjectData headGazeControllerUniqueObjectData;

    private readonly HapticInfoObject buzz = new(2400f, 1f);
    private readonly List<WristbandNotification> pending = [], viewed = [];
    private readonly float[] samples = new float[LoudnessSamples];
    private GazeHeadController head;
    private InteractionHandController hand;
    private AttachPoint previousPoint;
    private Routine speaking, returning;
    private Material thin;
    private float thinness, takenAt, lastSpokenTo;
    private bool wasRead;
    private WristbandNotification heard; // and not yet to its end

    public CaptionEvents Captions { get; } = new();

    public AttachItem AttachItem => attachItem;
    public bool IsSpeaking => talkingRoot.ActiveSelf;

    public SoundClip[] Viewed => [.. viewed.Select(static n => n.VoiceData)];
    public SoundClip[] Pending => [.. (heard is null ? pending : pending.Prepend(heard)).Where(static n => !n.WasHeard).Select(static n => n.VoiceData)];

    public static bool HasViewedVoiceMessage(WorldItem item, SoundClip clip) =>
        item.GetPropertyItem<WristbandController>() is { } band && band.viewed.Exists(n => n.MatchesVoice(clip));

    // ---- life ----

    protected override void FlexibleAwake()
    {
        buzz.SetAsPermanent();
        talkingRoot.SetActive(false);
        if (waitingRoot != null) waitingRoot.SetActive(false);
        SetGazeSphereSize(false);
        head = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<GazeHeadController>(headGazeControllerUniqueObjectData);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        gazeTarget.OnGazeStart += LookedAt;
        gazeTarget.OnGazeEnd += LookedAway;
        attachItem.OnAttachedToParent += PutOn;
        attachItem.OnDetachedFromParent += TakenOff;
        PickupableItem.OnGrabbed += Grabbed;
        PickupableItem.OnReleasedWasNotSwappedBetweenHands += LetGo;
        Captions.Enable(this);
        VibrateAlertIfNeeded();
    }

    protected override void OnDisabled()
    {
        gazeTarget.OnGazeStart -= LookedAt;
        gazeTarget.OnGazeEnd -= LookedAway;
        attachItem.OnAttachedToParent -= PutOn;
        attachItem.OnDetachedFromParent -= TakenOff;
        PickupableItem.OnGrabbed -= Grabbed;
        PickupableItem.OnReleasedWasNotSwappedBetweenHands -= LetGo;
        StopSpeaking();
        CancelVibration();
        Captions.Disable(this);
        base.OnDisabled();
    }

    // ---- messages ----

    public void RecieveVoiceMessage(SoundClip clip)
    {
        this.PlayHere(newNotificationSound);
        takenAt = Time.Now + SecondsOfRinging;
        if (!pending.Exists(n => n.MatchesVoice(clip))) pending.Add(new(clip));
        VibrateAlertIfNeeded();
        DisplayNextPendingNotificationIfNeeded();
    }

    /// <summary>What an earlier band was told.</summary>
    public void Remember(SoundClip[] calls, SoundClip[] waiting)
    {
        viewed.AddRange(calls.Select(static c => new WristbandNotification(c) { WasHeard = true }));
        foreach (var call in waiting) RecieveVoiceMessage(call);
    }

    public void CancelVoiceMessage(SoundClip clip)
    {
        CancelVibration();
        pending.RemoveAll(n => n.MatchesVoice(clip));
        if (heard?.MatchesVoice(clip) ?? false) heard = null; // it is spoken to its end, but not again
        foreach (var notification in viewed) notification.IsSettled |= notification.MatchesVoice(clip);
        VibrateAlertIfNeeded();
        DisplayNextPendingNotificationIfNeeded();
    }

    /// <summary>For what has to be heard at once. The call rings again after so many seconds, unless it was about the same.</summary>
    public void GiveWay(float seconds)
    {
        if (IsSpeaking) StopSpeaking();
        takenAt = Time.Now + seconds + SecondsOfRinging;
        VibrateAlertIfNeeded();
    }

    /// <summary>Who touches the band, or looks at the wrist, wants to know what the last call was about, unless it is done.</summary>
    private void RepeatLast()
    {
        if (speaking is not null || pending.Count > 0 || viewed.FindLast(static n => !n.IsSettled) is not { } last) return;

        pending.Add(last);
        VibrateAlertIfNeeded();
        DisplayNextPendingNotificationIfNeeded();
    }

    private bool IsLookedAt => IsOnDesktop ? Time.Now >= takenAt : head != null && gazeTarget.IsCurrentlyGazedUpon(head);

    private void LookedAt(GazeTargetController target) => DisplayNextPendingNotificationIfNeeded();
    private void LookedAway(GazeTargetController target) => VibrateAlertIfNeeded();

    /// <summary>One after the other, for as long as the player looks. A message that has begun is heard to its end.</summary>
    private void DisplayNextPendingNotificationIfNeeded()
    {
        if (speaking is null && IsActive && IsLookedAt && pending.Count > 0) speaking = Start(SpeakNext());
    }

    private IEnumerator SpeakNext()
    {
        yield return null; // the routine has to be known before it can be over
        while (IsLookedAt && pending.Count > 0)
        {
            var next = pending[0];
            pending.RemoveAt(0);
            heard = next;
            if (!viewed.Exists(n => n.MatchesVoice(next.VoiceData))) viewed.Add(next);
            CancelVibration();
            StateChanged();

            BotVoiceController.CancelAllCurrentVO();
            talkingRoot.SetActive(true);
            voiceSoundSource.Play(next.VoiceData);
            Captions.Begin(this, voiceSoundSource);
            yield return Wait.Seconds(next.VoiceData.Length);

            next.WasHeard = true;
            heard = null;
            EndLine();
            yield return Wait.Seconds(Pause);
        }
        speaking = null;
        VibrateAlertIfNeeded();
    }

    private void EndLine()
    {
        if (!talkingRoot.ActiveSelf) return;

        talkingRoot.SetActive(false);
        Captions.End(this, voiceSoundSource);
    }

    /// <summary>Who is called away in the middle hears it again.</summary>
    private void StopSpeaking()
    {
        if (heard is not null) pending.Insert(0, heard);
        heard = null;
        Stop(speaking);
        speaking = null;
        if (voiceSoundSource.IsPlaying) voiceSoundSource.Stop();
        EndLine();
    }

    protected override void OnFrame()
    {
        bool isRead = Rig.TryGet(out DesktopPlayer player) && player.ReadsWatch;
        if (isRead && !wasRead) RepeatLast();
        wasRead = isRead;
        if (BotVoiceController.IsAnyoneSpeaking) lastSpokenTo = Time.Now;
        if (IsOnDesktop && Time.Now > lastSpokenTo + Pause) DisplayNextPendingNotificationIfNeeded(); // not between two lines
        if (!talkingRoot.ActiveSelf || voiceSoundSource.Clip is not { } clip) return;

        float sum = 0f;
        int at = voiceSoundSource.EngineAudioSource.TimeInSamples;
        if (at <= clip.SampleCount - samples.Length)
        {
            clip.Read(samples, at);
            foreach (float sample in samples) sum += sample * sample;
        }
        float volume = MathF.Sqrt(sum / samples.Length) * LoudnessScale;
        mouthData.GetMouthLineSettingsForEmote(BotFaceEmote.Idle).ApplyToRenderer(mouthRenderer, volume > Silence ? volume : 0f);
    }

    // ---- buzzing ----

    private void VibrateAlertIfNeeded()
    {
        TimeManager.CancelInvoke(VibrateAlertIfNeeded);
        if (waitingRoot != null) waitingRoot.SetActive(pending.Count > 0);
        if (pending.Count == 0 || speaking is not null || !IsActive || hand == null || IsLookedAt) return;

        hand.HapticsController.Play(buzz);
        SetGazeSphereSize(true);
        TimeManager.Invoke(VibrateAlertIfNeeded, SecondsBetweenBuzzes);
    }

    private static bool IsOnDesktop => Rig.Alive is { } rig && rig.TryGet(out DesktopPlayer player) && player.IsPlaying;

    private void CancelVibration()
    {
        TimeManager.CancelInvoke(VibrateAlertIfNeeded);
        SetGazeSphereSize(false);
    }

    public void SetGazeSphereSize(bool isBig) => gazeSphereCollider.Radius = isBig ? BigGaze : SmallGaze;

    // ---- on the wrist ----

    public void SetRendererState(bool visible)
    {
        foreach (var renderer in renderersToHideWhenHandHidden) renderer.Enabled = visible;
    }

    /// <summary>From 0, all of it there, to 1, nothing.</summary>
    public void ThinOut(float share)
    {
        if (thinness == share) return;

        thinness = share;
        thin ??= new(thinShader);
        thin.SetFloat(Thin, share);
        foreach (var renderer in renderersToHideWhenHandHidden)
            if (renderer is SpriteRenderer picture) picture.Color = picture.Color with { a = 1f - share };
            else renderer.SharedMaterials = share > 0f ? [thin] : [];
    }

    private void PutOn(AttachItem item, Attachment attachment)
    {
        CancelAutoReattach();
        previousPoint = attachment.ParentPoint;
        foreach (var each in Rig.Hands)
            if (each.TryGet(out WristbandUser user) && user.OwnsAttachablePoint(previousPoint)) hand = each.InteractionHandController;
        VibrateAlertIfNeeded();
    }

    private void TakenOff(AttachItem item, Attachment attachment)
    {
        if (hand != null) hand.HapticsController.RemoveHaptic(buzz);
        hand = null;
        CancelVibration();
    }

    private void Grabbed(GrabbableItem item, InteractionHandController by)
    {
        CancelAutoReattach();
        RepeatLast();
    }

    /// <summary>A band that was dropped finds its wrist again.</summary>
    private void LetGo(GrabbableItem item, InteractionHandController by)
    {
        CancelAutoReattach();
        if (attachItem.HasParent || previousPoint == null) return;

        if (IsActive) returning = Start(ReturnToWrist());
        else PutBackOn(); // it was switched off in the hand
    }

    public void CancelAutoReattach()
    {
        var cancelled = returning;
        returning = null;
        Stop(cancelled);
    }

    private IEnumerator ReturnToWrist()
    {
        try
        {
            yield return Wait.Seconds(SecondsUntilReturn);
        }
        finally
        {
            // Also where the wearer leaves: nobody goes without it.
            if (returning is not null && previousPoint != null) PutBackOn();
            returning = null;
        }
    }

    private void PutBackOn() => attachItem.ForceAttachTo(previousPoint, playEffects: true, mute: false);
}
