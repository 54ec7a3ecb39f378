using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A hand puppet: squeeze the hand that wears it, and it opens its mouth and babbles, the wider the higher.</summary>
/// <remarks>Hands keep hold with the grip, so it's the other button that speaks.</remarks>
public class PuppetTool : Component, IWorksByTrigger
{
    private const float PressedFrom = 0.03f, Closed = 0.002f, FirstPitch = 0.55f;

    // Set in the template.
    [Authored] private GrabbableItem grabbable;
    [Authored] private Transform mouth;
    [Authored] private AudioSourceHelper audioHelper;
    [Authored] private int voice;
    [Authored] private bool randomVoice;

    /// <summary>For each voice: a word, and what goes on while the mouth is open.</summary>
    [Authored] private SoundClip[] voiceBase = [], voiceLoop = [];

    /// <summary>Seconds within the word at which the loop takes over, and from which the word ends after it.</summary>
    [Authored] private float[] enterLoopTime = [], exitLoopTime = [];

    private readonly HapticInfoObject haptic = new(300f);
    private InteractionHandController hand;
    private Routine act;
    private float lastTrigger, hum;
    private bool isReady, isTalking;

    public bool IsHeld => hand != null;

    /// <summary>0 to 1.</summary>
    public float MouthOpen { get; private set; }

    protected override void OnCreated() => haptic.SetAsPermanent();

    protected override void OnEnabled()
    {
        grabbable.OnGrabbed += Grabbed;
        grabbable.OnReleased += Released;
    }

    protected override void OnDisabled()
    {
        grabbable.OnGrabbed -= Grabbed;
        grabbable.OnReleased -= Released;
        if (IsHeld) Released(grabbable, hand);
        (MouthOpen, isTalking) = (0f, false);
        mouth.LocalRotation = Quaternion.Identity;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController by)
    {
        (hand, isReady) = (by, false);
        hand.HapticsController.AddNewHaptic(haptic);
        StartOnce(ref act, Act());
    }

    private void Released(GrabbableItem item, InteractionHandController by)
    {
        by.HapticsController.RemoveHaptic(haptic);
        if (hand == by) hand = null; // or else the other hand has it now
    }

    /// <summary>Speaks with the hand, until it lies there with its mouth shut.</summary>
    private IEnumerator Act()
    {
        while (IsHeld || MouthOpen > Closed)
        {
            float trigger = IsHeld ? hand.HandController.TrackedController.GetButtonRaw(TrackedController.ControllerButton.InteractCustom) : 0f;
            // Who takes it with the button down has to let go first.
            isReady = IsHeld && (isReady || trigger < PressedFrom);
            float ease = Maths.SmoothStep(0f, 1f, Time.Delta * 20f);
            if (isReady && trigger > PressedFrom) Talk(trigger, ease);
            else FallSilent(ease);
            lastTrigger = trigger;
            mouth.LocalRotation = Quaternion.Euler(-MathF.Atan(MouthOpen * (1f - (MathF.Sin(Time.Now * 50f) * 0.05f))) * Maths.ToDegrees, 0f, 0f);
            yield return null;
        }
        mouth.LocalRotation = Quaternion.Identity;
    }

    private void Talk(float trigger, float ease)
    {
        hum += Time.Delta * 100f * ((MouthOpen * 0.75f) + 0.25f);
        haptic.PulseRateMultiplier = (MathF.Abs(trigger - lastTrigger) * 40f) + (MathF.Sin(hum) * 5f);
        MouthOpen = Maths.Lerp(MouthOpen, trigger, ease);
        if (!isTalking)
        {
            isTalking = true;
            if (randomVoice) voice = SharedRandom.Range(0, voiceBase.Length);
            audioHelper.Pitch = FirstPitch;
            Play(voiceBase[voice], loops: false, from: 0.05f);
        }
        else if (audioHelper.Clip == voiceBase[voice] && (audioHelper.Time > enterLoopTime[voice] || !audioHelper.IsPlaying))
        {
            Play(voiceLoop[voice], loops: true, from: 0f);
        }
        audioHelper.Pitch = Maths.Lerp(audioHelper.Pitch, (MouthOpen * 1.5f) + 0.4f, ease);
    }

    private void FallSilent(float ease)
    {
        haptic.PulseRateMultiplier = 0f;
        MouthOpen *= 1f - ease;
        if (!isTalking) return;

        isTalking = false;
        Play(voiceBase[voice], loops: false, from: exitLoopTime[voice]);
    }

    private void Play(SoundClip clip, bool loops, float from)
    {
        audioHelper.Loop = loops;
        audioHelper.Play(clip);
        audioHelper.Time = from;
    }
}
