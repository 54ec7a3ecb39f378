using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A microphone. Thrown away, it is replaced by a new one on its stand.</summary>
/// <remarks>It passes on what a recording device hears, if there is one: see <see cref="Hear"/>.</remarks>
public class TheaterMicrophoneController : Component
{
    private const float LostFrom = 1f, SecondsBetweenChecks = 0.5f;

    // Set in the template.
    [Authored] private AttachItem thisAttachItem;
    [Authored] private PickupableItem pickupable;
    [Authored] private MeshRenderer onIndicatorRenderer;
    [Authored] private Material onMat, offMat;

    // Metres a second of a tap that is just heard, and of the loudest.
    [Authored] private float minTapImpulse = 0.5f, maxTapImpulse = 3f;

    private TheaterMicStandController stand;
    private Transform home;

    public event Action<TheaterMicrophoneController> OnStartedListening = delegate { };
    public event Action<TheaterMicrophoneController> OnStoppedListening = delegate { };

    /// <summary>Samples, how many of them count, and how near the mouth is: 0 to 1.</summary>
    public event Action<TheaterMicrophoneController, float[], int, float> OnListenUpdate = delegate { };

    /// <summary>With how loud it is, 0 to 1.</summary>
    public event Action<TheaterMicrophoneController, float> OnTapped = delegate { };

    public bool IsListening { get; private set; }

    protected override void OnEnabled()
    {
        SetLiveIndicator(false);
        if (home != null) Start(ComeHomeIfLost());
    }

    protected override void OnDisabled() => StopListening();

    public void SetLiveIndicator(bool on) => onIndicatorRenderer.SharedMaterial = on ? onMat : offMat;

    public void StartListening()
    {
        if (IsListening) return;

        IsListening = true;
        OnStartedListening(this);
    }

    public void StopListening()
    {
        if (!IsListening) return;

        IsListening = false;
        OnStoppedListening(this);
    }

    public void Hear(float[] samples, int count, float proximity)
    {
        if (IsListening) OnListenUpdate(this, samples, count, proximity);
    }

    protected override void OnContactBegan(Contact contact)
    {
        float speed = contact.RelativeVelocity.Length;
        if (IsListening && speed >= minTapImpulse) OnTapped(this, Maths.Clamp01(speed / maxTapImpulse));
    }

    internal void SetOriginTransform(TheaterMicStandController owner, Transform origin)
    {
        (stand, home) = (owner, origin);
        StopRoutines();
        if (IsActive) Start(ComeHomeIfLost());
    }

    private IEnumerator ComeHomeIfLost()
    {
        while (thisAttachItem.HasParent
            || pickupable.IsCurrInHand
            || Vector3.Distance(Transform.Position, home.Position) <= LostFrom)
        {
            yield return Wait.Seconds(SecondsBetweenChecks);
        }
        stand.RefillMic();
    }
}

/// <summary>Holds the microphone at the height of whoever speaks.</summary>
public class TheaterMicStandController : Component
{
    [Authored] private TheaterTrackPayload payload;
    [Authored] private AttachPoint microphoneAttachPoint;
    [Authored] private OneShotEffect micDestroyEffect;

    /// <summary>The part that goes up and down, and how far below the eyes it stays.</summary>
    [Authored] private GrabbableSlider slider;
    [Authored] private float metresBelowEyes = 0.28f;

    public TheaterMicrophoneController Microphone { get; private set; }

    protected override void OnEnabled()
    {
        payload.OnLocked += Lock;
        payload.OnUnlocked += Unlock;
    }

    protected override void OnDisabled()
    {
        payload.OnLocked -= Lock;
        payload.OnUnlocked -= Unlock;
    }

    /// <summary>Everything about it goes through the theater, so that acts and loudspeakers know the new one.</summary>
    public void RefillMic()
    {
        if (Microphone != null)
        {
            if (micDestroyEffect != null) OneShotEffectManager.Instance.PlayEffect(micDestroyEffect, Microphone.Transform.Position);
            Destroy(Microphone.SceneObject);
        }
        microphoneAttachPoint.ForceRefill(immediate: false, playAudio: true);
        TakeMicrophone();
    }

    private void TakeMicrophone()
    {
        if (microphoneAttachPoint.FirstAttachedItem is not { } attached) return;

        Microphone = attached.Get<TheaterMicrophoneController>();
        Microphone.SetOriginTransform(this, microphoneAttachPoint.Transform);
        payload.Track.Theater.SetMicrophone(Microphone);
        if (!payload.IsLocked) Microphone.StartListening();
    }

    private void Lock(TheaterTrackPayload moving)
    {
        slider.Grabbable.Enabled = false;
        if (Microphone != null) Microphone.StopListening();
    }

    private void Unlock(TheaterTrackPayload still)
    {
        slider.Grabbable.Enabled = true;
        MatchHeadHeight();
        if (Microphone == null) RefillMic(); // somebody may have taken it home
        if (Microphone != null) Microphone.StartListening();
    }

    private void MatchHeadHeight()
    {
        float height = Rig.Head.Transform.Position.y - metresBelowEyes;
        slider.SetNormalizedAxisValue(Maths.Clamp01(slider.NormalizedAxisValue + ((height - microphoneAttachPoint.Transform.Position.y) / slider.Range)), suppressSounds: true);
    }
}

/// <summary>The loudspeakers of the house, which let everybody hear who taps on the microphone.</summary>
public class TheaterMicrophoneOutputController : Component
{
    [Authored] private AudioSourceHelper[] outputSources = [];
    [Authored] private SoundClip[] microphoneTapClips = [];

    private TheaterMicrophoneController microphone;

    public void ConnectMicrophone(TheaterMicrophoneController connected)
    {
        DisconnectMicrophone();
        microphone = connected;
        microphone.OnStoppedListening += FallSilent;
        microphone.OnTapped += Tapped;
    }

    public void DisconnectMicrophone()
    {
        if (microphone is null) return;

        microphone.OnStoppedListening -= FallSilent;
        microphone.OnTapped -= Tapped;
        microphone = null;
    }

    private void FallSilent(TheaterMicrophoneController silent)
    {
        foreach (var source in outputSources) source.Stop();
    }

    private void Tapped(TheaterMicrophoneController tapped, float intensity)
    {
        var clip = MathUtils.Random(microphoneTapClips);
        float pitch = SharedRandom.Range(0.9f, 1.1f);
        foreach (var source in outputSources) AudioManager.Instance.Play(clip, source, source.Transform.Position, intensity, pitch);
    }
}

/// <summary>Buttons that make the noises of a good joke.</summary>
public class TheaterSoundboardController : Component
{
    [Authored] private PushableButton[] buttons = [];

    /// <summary>One for each button.</summary>
    [Authored] private SoundClip[] audioClips = [];
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private TheaterTrackPayload payload;

    public event Action OnSoundEffectButtonPressed = delegate { };

    protected override void OnEnabled()
    {
        foreach (var button in buttons) button.OnButtonPushed += ButtonPushed;
        payload.OnLocked += Lock;
        payload.OnUnlocked += Unlock;
    }

    protected override void OnDisabled()
    {
        foreach (var button in buttons) button.OnButtonPushed -= ButtonPushed;
        payload.OnLocked -= Lock;
        payload.OnUnlocked -= Unlock;
    }

    private void ButtonPushed(PushableButton button)
    {
        if (payload.IsLocked) return;

        audioSource.Stop();
        audioSource.Play(audioClips[Array.IndexOf(buttons, button)]);
        OnSoundEffectButtonPressed();
    }

    /// <summary>All the way out, which is a button's lower end.</summary>
    private void Lock(TheaterTrackPayload moving)
    {
        foreach (var button in buttons) button.LockLower();
    }

    private void Unlock(TheaterTrackPayload still)
    {
        foreach (var button in buttons) button.UnlockLower();
    }
}
