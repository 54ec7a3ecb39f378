/*
 * Drives a bot's face through one property block, which holds colours, offsets and scales and
 * takes effect when given to the renderer, and through the face material, which holds the
 * textures. Each frame updates the mouth, an animated picture, the blink and the gaze, in that
 * order. SetEmote and SetCustomGraphic both lead to SetEyes, which lays out an eye sprite or a
 * whole picture. The materials must be set up before any of these calls.
 */
using QuillfenVR;

/// <summary>A bot's face: eyes for each mood or a picture in their place, and a mouth that moves with the voice.</summary>
public partial class BotFaceController : Component
{
    public enum BotMouthStates { Idle, Talking }

    private static readonly PropertyName
        TopColor = "_TopColor", BottomColor = "_BottomColor", Scroll = "_Scroll", MouthAlpha = "_MouthAlpha", MouthOffset = "_MouthOffset",
        EyesDimensions = "_EyesDimensions", EyesOffset = "_EyesOffset", EyesScale = "_EyesScale";

    // A picture fills the face from side to side.
    private static readonly Vector4 GraphicScale = new(1.2f, 1f, 0f, 0f), GraphicOffset = new(-0.1f, 0f, 0f, 0f);

    /// <summary>
    /// Volume has to be above QuietestTalk to count as talk. ShortestFrame keeps a frame time of
    /// zero from looping for ever in AdvanceCustomGraphic.
    /// </summary>
    private const float QuietestTalk = 1f, ShortestFrame = 0.01f;

    // Set in the template.
    [Authored] private Renderer face;
    [Authored] private Bot bot;
    [Authored] private BotVoiceController voiceController;
    [Authored] private BotMouthData mouthData;
    [Authored] private Sprite eyesNormal, eyesAngry, eyesHappy, eyesSad, eyesShifty, eyesTechno, eyesBored;

    /// <summary>Where the upper left corner of the eyes sits on the face, which runs from 0 to 1.</summary>
    [Authored] private Vector2 eyesOffset = new(0.18f, 0.8f);

    /// <summary>How often the eyes' picture would fit into the face, side by side and one above the other.</summary>
    [Authored] private Vector2 eyesScale = new(0.8f, 0.8f);
    [Authored] private BotFaceEmote defaultEmoteState;

    private readonly PropertyBlock facePropertyBlock = new();
    private BotMouthStates mouthState;
    private BotFaceEmote eyesState;
    private MouthLineSettings currentMouthSettings;
    private bool wasTalking;

    private Texture[] customGraphicAnimation = [];
    private float customGraphicAnimationSpeed, customGraphicAnimationTimer;
    private int customGraphicAnimationCurrentFrame;
    private bool isAnimatingCustomGraphic;

    public BotFaceEmote EmoteState { get; private set; }

    protected override void OnCreated()
    {
        lookAtNearbyItems &= FenPlatformManager.GetPerformanceLevel() >= lookAtNearbyItemsRequiredPerformance;
        SetUpMaterials();
        // Forced, because eyesState starts at the enum's zero value, and SetEyes would otherwise
        // skip a default mood equal to it.
        SetEmote(defaultEmoteState, force: true);
    }

    protected override void OnDisabled() => Cleanup();

    protected override void OnFrame()
    {
        UpdateMouth();
        if (isAnimatingCustomGraphic) AdvanceCustomGraphic();
        UpdateBlink();
        UpdateLookDirection();
    }

    // ---- mood ----

    public void SetEmote(BotFaceEmote emote, bool force)
    {
        EmoteState = emote;
        isAnimatingCustomGraphic = false;
        ApplyMouthAndEyes(0f, force);
    }

    /// <summary>A picture in place of eyes and mouth; none leaves the face empty.</summary>
    public void SetCustomGraphic(Texture graphic, bool suppressGlassesAnim)
    {
        // Set before SetEmote, because SetEyes reads it to decide whether the glasses go up.
        suppressingGlassesAnim = suppressGlassesAnim;
        SetEmote(BotFaceEmote.CustomGraphic, force: true);
        if (WearsGlasses) SetGlassesLifted(graphic != null && !suppressGlassesAnim);
        SetTexture(FaceTexture, graphic);
        facePropertyBlock.SetVector(EyesScale, graphic != null ? GraphicScale : new Vector4(1f, 1f, 0f, 0f));
        facePropertyBlock.SetVector(EyesOffset, graphic != null ? GraphicOffset : default);
        face.SetPropertyBlock(facePropertyBlock);
    }

    /// <summary>Pictures that follow each other for ever.</summary>
    public void SetCustomGraphic(Texture[] frames, float frameTime)
    {
        if (frames.Length == 0)
        {
            Log.Error("Can't animate a custom graphic with 0 frames", this);
            return;
        }
        SetCustomGraphic(frames[0], suppressGlassesAnim: false);
        (customGraphicAnimation, customGraphicAnimationSpeed, customGraphicAnimationTimer) = (frames, MathF.Max(frameTime, ShortestFrame), 0f);
        // Comes last, because SetEmote, reached through the call above, turns the animation off.
        isAnimatingCustomGraphic = true;
    }

    private void AdvanceCustomGraphic()
    {
        // The timer is negative while the current picture has time left. With 0.1 s a picture, a
        // timer at -0.05 and a frame of 0.2 s, it goes through 0.15 and 0.05 to -0.05, so two
        // pictures pass and no time is lost.
        for (customGraphicAnimationTimer += Time.Delta; customGraphicAnimationTimer > 0f; customGraphicAnimationTimer -= customGraphicAnimationSpeed)
        {
            customGraphicAnimationCurrentFrame = customGraphicAnimationCurrentFrame + 1 < customGraphicAnimation.Length
                ? customGraphicAnimationCurrentFrame + 1
                : 0;
            SetTexture(FaceTexture, customGraphicAnimation[customGraphicAnimationCurrentFrame]);
        }
    }

    /// <summary>
    /// Mouth settings already in use are skipped, so a new volume needs force. SetEyes comes second
    /// so that its mouth alpha and offset win over whatever the settings wrote.
    /// </summary>
    private void ApplyMouthAndEyes(float volume, bool force)
    {
        if (mouthData != null && mouthData.GetMouthLineSettingsForEmote(EmoteState) is { } settings && (force || settings != currentMouthSettings))
        {
            currentMouthSettings = settings;
            settings.ApplyToPropertyBlock(facePropertyBlock, volume);
        }
        SetEyes(EmoteState, force);
        face.SetPropertyBlock(facePropertyBlock);
    }

    private void SetEyes(BotFaceEmote emote, bool force)
    {
        if (emote == eyesState && !force) return;

        eyesState = emote;
        if (emote == BotFaceEmote.CustomGraphic)
        {
            facePropertyBlock.SetVector(EyesDimensions, new Vector4(0f, 0f, 1f, 1f));
            facePropertyBlock.SetVector(EyesScale, GraphicScale);
            facePropertyBlock.SetVector(EyesOffset, GraphicOffset);
            facePropertyBlock.SetVector(MouthOffset, default);
            facePropertyBlock.SetFloat(MouthAlpha, 0f);
            if (WearsGlasses && !suppressingGlassesAnim) SetGlassesLifted(true);
            return;
        }
        var eyes = EyesOf(emote);
        // A mood without a sprite keeps the former picture and layout, though eyesState has
        // changed.
        if (eyes == null) return;

        SetTexture(FaceTexture, eyes.Texture);
        SetGlassesLifted(false);
        var area = eyes.Uv;
        facePropertyBlock.SetVector(EyesDimensions, new Vector4(area.x, area.y, area.x + area.width, area.y + area.height));
        textureOfEyes = new Vector2(area.width, area.height);
        var scale = Vector2.Scale(eyesScale, textureOfEyes);
        // Makes the face point eyesOffset fall on the sprite's upper left corner. For a sprite at
        // (0.5, 0.5) of size 0.25 and the default settings, scale is 0.2, so x is 0.5 - 0.18 * 0.2
        // = 0.464 and y is 0.75 - 0.8 * 0.2 = 0.59.
        baseOffsetForCurrentEyes = new Vector4(area.x - (eyesOffset.x * scale.x), area.y + area.height - (eyesOffset.y * scale.y), 0f, 0f);
        // The gaze offset stays in, so the eyes don't jump to the middle when the mood changes.
        facePropertyBlock.SetVector(EyesOffset, baseOffsetForCurrentEyes + eyeLookOffset);
        facePropertyBlock.SetVector(EyesScale, new Vector4(scale.x, scale.y, 0f, 0f));
        facePropertyBlock.SetFloat(MouthAlpha, 1f);
    }

    private Sprite EyesOf(BotFaceEmote emote) => emote switch
    {
        BotFaceEmote.Happy => eyesHappy,
        BotFaceEmote.Sad => eyesSad,
        BotFaceEmote.Angry => eyesAngry,
        BotFaceEmote.Shifty => eyesShifty,
        BotFaceEmote.Techno => eyesTechno,
        BotFaceEmote.Bored => eyesBored,
        _ => eyesNormal,
    };

    // ---- mouth ----

    public void BeginTalking() => mouthState = BotMouthStates.Talking;
    public void StopTalking() => mouthState = BotMouthStates.Idle;

    private void UpdateMouth()
    {
        float volume = mouthState == BotMouthStates.Talking ? voiceController.CalculateTalkingVolume() : 0f;
        bool isTalking = volume > QuietestTalk;
        // wasTalking gives one more pass at volume 0, which puts the mouth to rest. Volumes of 3,
        // 0.5 and 0.5 apply 3, then 0, then nothing.
        if (isTalking || wasTalking) ApplyMouthAndEyes(isTalking ? volume : 0f, force: true);
        wasTalking = isTalking;
        // The end of the voice returns the state to Idle without StopTalking. The same happens
        // after BeginTalking if no voice is in progress by the next update.
        if (mouthState == BotMouthStates.Idle || voiceController.IsVoicePlayingInProgress) return;

        mouthState = BotMouthStates.Idle;
        wasTalking = false;
        ApplyMouthAndEyes(0f, force: true);
    }

    /// <summary>Puts mouth and glasses to rest, as for a still picture of the bot.</summary>
    public void Cleanup()
    {
        mouthState = BotMouthStates.Idle;
        wasTalking = false;
        if (face == null) return;

        ApplyMouthAndEyes(0f, force: true);
        // After the eyes, since SetEyes may have started a glasses clip, which this cuts short in
        // the lowered pose.
        PutGlassesDown();
    }
}
