/// <summary>Draws small portraits of bots for captions, layer by layer, as their costumes want it.</summary>
public class BotCaptionIconBuilder : Component
{
    private const string TemplateName = "Wardrobe/BotCaptionIconBuilder";

    private static readonly PropertyName TopColor = "_ColorA", FootColor = "_ColorB";
    private static readonly PerWorld<BotCaptionIconBuilder> Current = new();

    // Pixels.
    [Authored] private int minOutputTextureWidth = 256, minOutputTextureHeight = 256;
    [Authored] private float pixelsPerUnit = 100f;

    /// <summary>Degrees of tilt for which the picture grows by its own width.</summary>
    [Authored] private int tiltSizeRatio = 5;
    [Authored] private float renderScale = 1f, renderRandomTilt;

    // From the lowest layer to the highest; some are the same for all.
    [Authored] private Sprite chassisSprite, screenSprite, faceSprite;
    [Authored] private CostumeSlot chassisSlot, screenSlot, faceSlot, bodySlot1, bodySlot2, bodySlot3, hatSlot, glassesSlot;

    /// <summary>For trying out how layers fit: shows a portrait of this.</summary>
    [Authored] private SpriteRenderer debugRenderer;
    [Authored] private BuildInput debugBuildInput;

    /// <summary>Where a layer is drawn, and by how many degrees it may tilt.</summary>
    public struct CostumeSlot
    {
        public SpriteRenderer Renderer;
        public float RandomTilt;
    }

    /// <summary>What differs from bot to bot. Any of it may be missing.</summary>
    public struct BuildInput
    {
        public Sprite Body1, Body2, Body3;
        public Color ScreenColor, ScreenColor2;
        public Sprite Glasses, Hat;
    }

    /// <summary>Made when it is first needed; it stays with the manager of all bots.</summary>
    public static BotCaptionIconBuilder Instance
    {
        get
        {
            if (!Current.Value)
            {
                var made = Assets.Load<BotCaptionIconBuilder>(TemplateName).Copy();
                if (BotManager.Instance) made.Transform.SetParent(BotManager.Instance.Transform, keepWorldPose: false);
            }
            return Current.Value;
        }
    }

    protected override void OnCreated()
    {
        if (Current.Value) Log.Warning("Two Instances of BotCaptionIconBuilder found.", this);
        Current.Value = this;
        foreach (var layer in AllBelow<SpriteRenderer>()) layer.Enabled = false;
    }

    public Sprite BuildBotCaptionIcon(in BuildInput input)
    {
        float tilt = SharedRandom.Range(-renderRandomTilt, renderRandomTilt);
        int width = minOutputTextureWidth, height = minOutputTextureHeight;
        if (input.Hat != null)
            height = Math.Max(height, (int)MathF.Ceiling((input.Hat.Area.height + hatSlot.Renderer.Transform.Position.y) * hatSlot.Renderer.Transform.LocalScale.y));
        if (input.Glasses != null) width = Math.Max(width, (int)MathF.Ceiling(input.Glasses.Area.width * glassesSlot.Renderer.Transform.LocalScale.y));
        width = (int)(((MathF.Abs(tilt) / tiltSizeRatio) + 1f) * width);

        var portrait = new RenderTarget(width, height, depthBits: 0);
        var steps = new CommandList("BotIconBuilder");
        float halfWidth = width / pixelsPerUnit * 0.5f, halfHeight = height / pixelsPerUnit * 0.5f;
        steps.SetTarget(portrait);
        steps.SetView(
            Matrix4x4.PositionRotationScale(Vector3.Zero, Quaternion.Euler(0f, 0f, tilt), Vector3.One * renderScale),
            Projections.Orthographic(-halfWidth, halfWidth, -halfHeight, halfHeight, -1f, 1f));
        steps.ClearTarget(depth: false, color: true);
        Add(steps, chassisSlot, chassisSprite);
        Add(steps, screenSlot, screenSprite, input.ScreenColor, input.ScreenColor2);
        Add(steps, faceSlot, faceSprite);
        Add(steps, bodySlot1, input.Body1);
        Add(steps, bodySlot2, input.Body2);
        Add(steps, bodySlot3, input.Body3);
        Add(steps, hatSlot, input.Hat);
        Add(steps, glassesSlot, input.Glasses);
        steps.Run();
        return new Sprite(portrait, pixelsPerUnit);
    }

    public void DebugBuild()
    {
        if (debugRenderer != null) debugRenderer.Sprite = BuildBotCaptionIcon(debugBuildInput);
    }

    private static void Add(CommandList steps, in CostumeSlot slot, Sprite sprite, Color top = default, Color foot = default)
    {
        if (sprite == null) return;

        slot.Renderer.Sprite = sprite;
        slot.Renderer.Transform.Rotation = Quaternion.Euler(0f, 0f, SharedRandom.Range(-slot.RandomTilt, slot.RandomTilt));
        if (top != default) slot.Renderer.SharedMaterial.SetColor(TopColor, top);
        if (foot != default) slot.Renderer.SharedMaterial.SetColor(FootColor, foot);
        steps.Draw(slot.Renderer);
    }
}
