using QuillfenVR;

// Where the eyes look, what the screen behind them shows, and the glasses before them.
public partial class BotFaceController
{
    private static readonly PropertyName ScreenTexture = "_MainTex", FaceTexture = "_FaceTex", DetailTexture = "_FaceDetailTex", Blink = "_Blink";

    /// <summary>The eyes go this much of the way that is left, each frame.</summary>
    private const float LookEase = 0.1f;
    private const float BlinkSeconds = 0.14f, ShortestPause = 1.6f, LongestPause = 5f;

    // Set in the template.
    [Authored] private bool lookAtNearbyItems = true;
    [Authored] private PerformanceLevel lookAtNearbyItemsRequiredPerformance;
    [Authored] private PickupableItemCollectionZone noticeItemZone;

    /// <summary>With nothing near, the eyes go to what the bot turns to, which they reach before its body does; otherwise to the middle.</summary>
    [Authored] private bool followsLookTarget;

    /// <summary>How far the eyes can go, as a part of their picture.</summary>
    [Authored] private float lookReach = 1f / 80f;
    [Authored] private AttachPoint glassesAttachPoint;
    [Authored] private ClipPlayer liftGlassesAnimation;
    [Authored] private AnimationClip liftGlassesClip, lowerGlassesClip;

    private Vector4 baseOffsetForCurrentEyes, eyeLookOffset;
    private Vector2 textureOfEyes;
    private float nextBlink;
    private bool glassesLifted, suppressingGlassesAnim;

    private Material botFaceOriginalMaterial, botFaceCustomMaterial;
    private bool isOnClearShell;
    private Texture defaultScreenTex, defaultFaceTex, defaultFaceDetailTex;

    private bool WearsGlasses => glassesAttachPoint != null && glassesAttachPoint.HasChildren;

    // ---- eyes ----

    private void UpdateLookDirection()
    {
        if (!lookAtNearbyItems || eyesState == BotFaceEmote.CustomGraphic) return;

        var wanted = default(Vector4);
        if (FindLookTarget() is { } place)
        {
            var way = face.Transform.ToLocalDirection((place - face.Transform.Position).Normalized);
            wanted = new Vector4(way.x * lookReach * textureOfEyes.x, way.y * -lookReach * textureOfEyes.y, 0f, 0f);
        }
        eyeLookOffset += (wanted - eyeLookOffset) * LookEase;
        facePropertyBlock.SetVector(EyesOffset, baseOffsetForCurrentEyes + eyeLookOffset);
        facePropertyBlock.SetVector(MouthOffset, eyeLookOffset);
        face.SetPropertyBlock(facePropertyBlock);
    }

    /// <summary>What was brought near last.</summary>
    private Vector3? FindLookTarget()
    {
        if (noticeItemZone is { Count: > 0 } && mouthState == BotMouthStates.Idle) return noticeItemZone.CollectionList[^1].Transform.Position;

        return bot == null || !followsLookTarget ? null : bot.EyeTarget;
    }

    private void UpdateBlink()
    {
        float time = Time.Now - nextBlink;
        if (time < 0f || eyesState is not (BotFaceEmote.Idle or BotFaceEmote.Sad or BotFaceEmote.Angry)) return; // the others are half closed already

        // Down and up again.
        facePropertyBlock.SetFloat(Blink, Maths.Clamp01(1.4f * MathF.Sin(MathF.PI * MathF.Min(time / BlinkSeconds, 1f))));
        if (time >= BlinkSeconds) nextBlink = Time.Now + SharedRandom.Range(ShortestPause, LongestPause);
    }

    // ---- screen ----

    public void SetColors(Color top, Color bottom)
    {
        facePropertyBlock.SetColor(TopColor, top);
        facePropertyBlock.SetColor(BottomColor, bottom);
        face.SetPropertyBlock(facePropertyBlock);
    }

    public void SetScrollSpeed(float speed)
    {
        facePropertyBlock.SetFloat(Scroll, speed);
        face.SetPropertyBlock(facePropertyBlock);
    }

    /// <summary>None brings back what all screens show.</summary>
    public void SetScreenTexture(Texture texture) => SetTexture(ScreenTexture, texture != null ? texture : defaultScreenTex);
    public void SetDetailTexture(Texture texture) => SetTexture(DetailTexture, texture);

    private void SetUpMaterials()
    {
        botFaceOriginalMaterial = face.SharedMaterial;
        botFaceCustomMaterial = new Material(botFaceOriginalMaterial) { RenderQueue = botFaceOriginalMaterial.RenderQueue + 1 };
        defaultScreenTex = botFaceOriginalMaterial.GetTexture(ScreenTexture);
        defaultFaceTex = botFaceOriginalMaterial.GetTexture(FaceTexture);
        defaultFaceDetailTex = botFaceOriginalMaterial.GetTexture(DetailTexture);
    }

    /// <summary>Who sees through the shell sees sky and water there, too, so that the face comes after them.</summary>
    public void SetShell(Material shell)
    {
        isOnClearShell = shell.RenderQueue >= RenderQueue.Transparent;
        botFaceCustomMaterial.RenderQueue = (isOnClearShell ? shell : botFaceOriginalMaterial).RenderQueue + 1;
        PickMaterial();
    }

    private void SetTexture(PropertyName slot, Texture texture)
    {
        botFaceCustomMaterial.SetTexture(slot, texture);
        PickMaterial();
    }

    /// <summary>Bots share a material as long as their faces show what all show.</summary>
    private void PickMaterial()
    {
        bool isPlain = !isOnClearShell
            && botFaceCustomMaterial.GetTexture(ScreenTexture) == defaultScreenTex
            && botFaceCustomMaterial.GetTexture(FaceTexture) == defaultFaceTex
            && botFaceCustomMaterial.GetTexture(DetailTexture) == defaultFaceDetailTex;
        face.SharedMaterial = isPlain ? botFaceOriginalMaterial : botFaceCustomMaterial;
    }

    // ---- glasses ----

    /// <summary>Up, so that a picture can be seen, or down.</summary>
    public void SetGlassesLifted(bool lifted, bool instant = false)
    {
        if (lifted == glassesLifted) return;

        glassesLifted = lifted;
        if (liftGlassesAnimation == null) return;

        var costume = bot == null ? null : bot.CostumeData;
        var own = costume == null ? null : lifted ? costume.GlassesLiftUp : costume.GlassesLiftDown;
        liftGlassesAnimation.Clip = own != null ? own : lifted ? liftGlassesClip : lowerGlassesClip;
        liftGlassesAnimation.Play();
    }

    private void PutGlassesDown()
    {
        if (liftGlassesAnimation is not { IsPlaying: true }) return;

        liftGlassesAnimation.Stop();
        var lowered = liftGlassesAnimation.AddClip(lowerGlassesClip);
        (lowered.Enabled, lowered.Weight, lowered.NormalizedTime) = (true, 1f, 1f);
        liftGlassesAnimation.Sample();
        lowered.Enabled = false;
        glassesLifted = false;
    }
}
