/*
 * Plays one spoken line at a time for a brain effect and moves the mouth to its loudness. Say
 * starts the Speak routine; speakingEffect is set as long as a line is under way, and StopSpeaking
 * clears it at the end, on a cancel or when disabled. OnLateFrame follows the sound on its own
 * until the mouth has closed. Waiting for a wave is independent of speech and goes through
 * BrainCallback_Wave.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Lets a host talk with the player: says a line with a moving mouth, and notices when the player waves.</summary>
public class BrainControlledModule_Chat : BrainControlledModule, ICaptionTrigger
{
    private const float LongestLag = 0.05f, WidestAtLoudness = 0.12f;

    // Set in the template.
    [Authored] private AudioSourceHelper mouth;
    [Authored] private SkinnedMeshRenderer face;
    [Authored] private string mouthShape = "open";
    [Authored] private HandGestureListener gestureListener;

    private readonly float[] latestSamples = new float[256];
    private Routine speech;
    private BrainEffectInstance speakingEffect;
    private float mouthOpen;

    public event Action<Component> OnCaptionTriggerEnabled = delegate { };
    public event Action<Component> OnCaptionTriggerDisabled = delegate { };
    public event Action<Component, AudioSourceHelper> OnBeganPlayingCaptionedAudio = delegate { };
    public event Action<Component, AudioSourceHelper> OnStoppedPlayingCaptionedAudio = delegate { };

    /// <summary>Thinks of what there is to say, so that nobody has to wait for it.</summary>
    protected override void OnStarted()
    {
        if (ParentInstance.Data == null) return;

        foreach (var effect in ParentInstance.Data.Nodes.SelectMany(static n => n.Effects))
            if (effect.FunctionToCall == nameof(Say) && effect.GetArgumentProviderSetByID(0)?.GetValueFromProvider<SoundClip>(effect, "line", null) is { } line) line.Load();
    }

    /// <summary>A new line cuts the present one off.</summary>
    [BrainEffectOutcomes("Finished", "Interrupted")]
    public void Say(BrainEffectInstance effect, SoundClip line)
    {
        // Must come before the new effect is stored, so that the old one gets the outcome.
        EndSpeech("Interrupted");
        speakingEffect = effect;
        speech = Start(Speak(line));
    }

    public void WaitForWave(BrainEffectInstance effect) => RegisterCallback(new BrainCallback_Wave(effect, AutoUnregisterCallbackAndComplete, gestureListener));

    public override void CancelCallbackForEffect(BrainEffectInstance effect)
    {
        base.CancelCallbackForEffect(effect);
        // A cancelled effect is silenced without an outcome, hence not through EndSpeech.
        if (effect == speakingEffect) StopSpeaking();
    }

    protected override void OnEnabled() => OnCaptionTriggerEnabled(this);

    protected override void OnDisabled()
    {
        StopSpeaking();
        OnCaptionTriggerDisabled(this);
    }

    private IEnumerator Speak(SoundClip line)
    {
        while (line.State == SoundClipState.Loading) yield return null;

        mouth.Play(line);
        OnBeganPlayingCaptionedAudio(this, mouth);
        while (mouth.IsPlaying || mouth.Paused) yield return null;

        // Reached when the mouth neither plays nor is paused, so a pause doesn't end the line.
        EndSpeech("Finished");
    }

    private void EndSpeech(string outcome)
    {
        // Kept here because StopSpeaking clears the field. Complete comes last, so a new Say set
        // off by it finds no line under way.
        var effect = speakingEffect;
        StopSpeaking();
        Complete(effect, outcome);
    }

    private void StopSpeaking()
    {
        if (speakingEffect is null) return;

        speakingEffect = null;
        // Speak gets here too, through EndSpeech, and stops its own routine; the present call
        // still runs on to Complete.
        Stop(speech);
        if (!mouth.IsPlaying) return; // what was said to the end may be read to the end

        mouth.Stop();
        OnStoppedPlayingCaptionedAudio(this, mouth);
    }

    protected override void OnLateFrame()
    {
        if (speakingEffect is null && mouthOpen == 0f) return;

        float loudest = 0f;
        if (mouth.IsPlaying)
        {
            mouth.EngineAudioSource.ReadOutput(latestSamples);
            foreach (float sample in latestSamples) loudest = MathF.Max(loudest, MathF.Abs(sample));
        }
        // Loudness 0.06 gives a half-open mouth, 0.12 and above a fully open one.
        float wanted = Maths.Clamp01(loudest / WidestAtLoudness);
        // The fraction is 0.2 for a frame of 0.01 seconds and 1 from 0.05 on. Within 0.01 the
        // value jumps to its goal, so it reaches exactly 0 and the test at the top can end the
        // work.
        mouthOpen = MathF.Abs(wanted - mouthOpen) < 0.01f ? wanted : Maths.Lerp(mouthOpen, wanted, MathF.Min(1f, Time.Delta / LongestLag));
        face.SetBlendShapeWeight(mouthShape, mouthOpen * 100f);
    }
}

/// <summary>Waits until the player waves.</summary>
public class BrainCallback_Wave : BrainCallback
{
    private readonly HandGestureListener listener;

    public BrainCallback_Wave(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, HandGestureListener listener) : base(effect, complete)
    {
        this.listener = listener;
        listener.OnWaveIdentified += WaveIdentified;
        listener.Enabled = true;
    }

    public override void Cancel(bool beingDestroyed)
    {
        listener.OnWaveIdentified -= WaveIdentified;
        // During destruction the listener's Enabled is left untouched.
        if (!beingDestroyed) listener.Enabled = false;
    }

    private void WaveIdentified(HandGestureListener heard, HandGestureController hand) => Finish();
}
