using QuillfenVR;

/// <summary>Stored in data assets by number.</summary>
public enum BotFaceEmote { Idle, CustomGraphic, Happy, Sad, Angry, Shifty, Techno, Bored }

/// <summary>Something that a bot says, does or both, with what its face and eyes do meanwhile.</summary>
public class BotActionData : Asset
{
    /// <summary>What the face shows afterwards.</summary>
    public enum EmoteWrapModes { ReturnToIdle, ClampLastEmoteKeyframe }

    // What a mouth needs: how often the loudness is looked at, and how wide the loudest moment opens it.
    private const float MouthRate = 30f, WidestMouth = 100f;

    [Authored] private SoundClip voClip;
    [Authored] private AnimationClip physicalAnimation;
    [Authored] private EmoteWrapModes emoteWrapMode;
    [Authored] private List<BotAnimationEmoteKeyframe> emoteKeyframes = [];
    [Authored] private List<BotAnimationLookAtKeyframe> lookAtKeyframes = [];
    [Authored] private Curve mouthAnimationCurve;

    // Both must be set for the bot to answer a wave while it says this.
    [Authored] private bool overrideAllowWaving, allowWavingDuringSpeech;

    /// <summary>The memory of a picture with the guest, which this asks for.</summary>
    [Authored] private GoalData selfieGoal;

    /// <summary>The written line, for authors. The player reads captions, which are found by the clip.</summary>
    [Authored] private string text = "";

    public SoundClip VoClip => voClip;
    public AnimationClip PhysicalAnimation => physicalAnimation;
    public EmoteWrapModes EmoteWrapMode => emoteWrapMode;
    public List<BotAnimationEmoteKeyframe> EmoteKeyframes => emoteKeyframes;
    public List<BotAnimationLookAtKeyframe> LookAtKeyframes => lookAtKeyframes;
    public bool OverrideAllowWaving => overrideAllowWaving;
    public bool AllowWavingDuringSpeech => allowWavingDuringSpeech;
    public GoalData SelfieGoal => selfieGoal;
    public string Text => text;

    /// <summary>How wide the mouth is open at each second of the voice. Where nobody has drawn it, it follows the loudness.</summary>
    public Curve MouthAnimationCurve => mouthAnimationCurve ??= voClip is { State: SoundClipState.Loaded } ? FollowLoudness(voClip) : null;

    public void EditorSetEmoteWrapMode(EmoteWrapModes mode) => emoteWrapMode = mode;
    public void EditorSetVoClip(SoundClip clip) => voClip = clip;
    public void EditorSetAnimationClip(AnimationClip clip) => physicalAnimation = clip;
    public void EditorSetBotMouthAnimation(Curve curve) => mouthAnimationCurve = curve;
    public void EditorSetOverrideAllowWaving(bool value) => overrideAllowWaving = value;
    public void EditorSetAllowWavingDuringSpeech(bool value) => allowWavingDuringSpeech = value;
    public void EditorSetText(string value) => text = value;

    /// <summary>Seconds until both the voice and the body are done.</summary>
    public float GetTotalLength() => MathF.Max(voClip == null ? 0f : voClip.Length, physicalAnimation == null ? 0f : physicalAnimation.Length);

    private static Curve FollowLoudness(SoundClip clip)
    {
        int step = (int)(clip.Rate / MouthRate);
        var samples = new float[step * clip.Channels];
        var keys = new CurveKey[clip.SampleCount / step];
        float loudest = 1e-4f;
        for (int i = 0; i < keys.Length; i++)
        {
            clip.Read(samples, i * step);
            float sum = 0f;
            foreach (float sample in samples) sum += sample * sample;
            keys[i] = new CurveKey(i / MouthRate, MathF.Sqrt(sum / samples.Length));
            loudest = MathF.Max(loudest, keys[i].value);
        }
        foreach (ref var key in keys.AsSpan()) key.value *= WidestMouth / loudest;
        return new Curve(keys);
    }
}
