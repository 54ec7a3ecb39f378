using QuillfenVR;
using QuillfenVR.Saving;

public enum BotCostumeSlotType { None, Face, Body, Prop, Emote, Effect, Hat, Glasses, LeftMonocle, RightMonocle, Mouth }
public enum BotCostumeRemovalMethod { Destroy, FallOff }
public enum BotChassisTextureOverrideMode { ReplaceTexture, ChangeMaterial }

/// <summary>What a bot wears: the colours of its face, the skin of its body, accessories and art.</summary>
[CreateAssetPathDataLookup]
public class BotCostumeData : Asset
{
    // Face.
    [Authored] private Color topScreenColor = Color.White, bottomScreenColor = Color.White;
    [Authored] private Color screenHighlightColorTop = Color.White, screenHighlightColorBottom = Color.White;
    [Authored] private float glowVerticalScale = 1f, glowVerticalOffset;
    [Authored] private Texture screenMainTexture;
    [Authored] private Vector4 screenMainTextureParams = new(1f, 2.25f, 0f, 0f);
    [Authored] private Texture screenDetailTexture;
    [Authored] private Vector4 screenDetailTextureParams = new(1f, 1f, 0f, 0f);
    [Authored] private float screenBGScrollSpeed = 2f;

    // Body.
    [Authored] private BotChassisTextureOverrideMode chassisTextureOverrideMode;
    [Authored] private Texture mainTextureOverride;
    [Authored] private Material chassisMaterialOverride;
    [Authored] private Vector4 chassisMaterialOverrideUVs = new(1f, 1f, 0f, 0f);
    [Authored] private float masterScale = 1f;
    [Authored] private bool containsDynamicElements, hideDefaultBodyMesh, requiresPhysicsSync;

    // Accessories, and whether guests may put on their own.
    [Authored] private bool allowAttachingGlasses = true;
    [Authored] private AttachItem glassesPrefab, leftMonoclePrefab, rightMonoclePrefab;
    [Authored] private bool allowAttachingHat = true;
    [Authored] private AttachItem hatPrefab;
    [Authored] private bool allowAttachingMouth = true;
    [Authored] private AttachItem mouthPrefab;
    [Authored] private CostumePiece[] costumePieces = [];
    [Authored] private AnimationClip glassesLiftUp, glassesLiftDown;

    [Authored] private WorldItemData costumeWID;
    [Authored] private bool preloadDestroyOnTransition;

    public event Action<BotCostumeData> OnCostumeDataChanged = delegate { };

    /// <summary>Made while the game runs, for whoever wears this.</summary>
    public Sprite CaptionIcon { get; set; }

    public Color TopScreenColor => topScreenColor;
    public Color BottomScreenColor => bottomScreenColor;

    /// <summary>What the face pulses to when the bot wants to be talked to.</summary>
    public Color ScreenHighlightColorTop => screenHighlightColorTop;
    public Color ScreenHighlightColorBottom => screenHighlightColorBottom;
    public Texture ScreenMainTextureOverride => screenMainTexture;
    public Vector4 ScreenMainTextureParams => screenMainTextureParams;
    public Texture ScreenDetailTextureOverride => screenDetailTexture;
    public float ScreenBGScrollSpeed => screenBGScrollSpeed;
    public BotChassisTextureOverrideMode ChassisTextureOverrideMode => chassisTextureOverrideMode;
    public Texture MainTextureOverride => mainTextureOverride;
    public Material ChassisMaterialOverride => chassisMaterialOverride;

    /// <summary>Scale and offset of the material's picture.</summary>
    public Vector4 ChassisMaterialOverrideUVs => chassisMaterialOverrideUVs;
    public float MasterScale => masterScale;

    /// <summary>Its art changes while it is worn, so nobody else can wear it afterwards.</summary>
    public bool ContainsDynamicElements => containsDynamicElements;
    public bool HideDefaultBodyMesh => hideDefaultBodyMesh;

    /// <summary>The body has to follow exactly, also from afar.</summary>
    public bool RequiresPhysicsSync => requiresPhysicsSync;
    public bool AllowAttachingGlasses => allowAttachingGlasses;
    public AttachItem GlassesPrefab => glassesPrefab;
    public AttachItem LeftMonoclePrefab => leftMonoclePrefab;
    public AttachItem RightMonoclePrefab => rightMonoclePrefab;
    public bool AllowAttachingHat => allowAttachingHat;
    public AttachItem HatPrefab => hatPrefab;
    public bool AllowAttachingMouth => allowAttachingMouth;
    public AttachItem MouthPrefab => mouthPrefab;
    public CostumePiece[] CostumePieces => costumePieces;
    public AnimationClip GlassesLiftUp => glassesLiftUp;
    public AnimationClip GlassesLiftDown => glassesLiftDown;

    /// <summary>The kind of item that the bot is while it wears this; none for its own.</summary>
    public WorldItemData CostumeWID => costumeWID;
    public bool PreloadDestroyOnTransition => preloadDestroyOnTransition;

    /// <summary>Fills a costume that is put together while the game runs.</summary>
    public void Init(AttachItem glasses, AttachItem hat, CostumePiece[] newCostumePieces, BotCostumeScreenColors faceColors)
    {
        (glassesPrefab, hatPrefab, costumePieces) = (glasses, hat, newCostumePieces);
        (topScreenColor, bottomScreenColor) = (faceColors.TopScreenColor, faceColors.BottomScreenColor);
        (screenHighlightColorTop, screenHighlightColorBottom) = (faceColors.ScreenHighlightColorTop, faceColors.ScreenHighlightColorBottom);
    }

    public Vector4 GetGlowGradientST() => new(1f, glowVerticalScale, 0f, glowVerticalOffset);

    /// <summary>Lets those who wear it dress anew.</summary>
    public void OnValueChanged() => OnCostumeDataChanged(this);
}

/// <summary>A piece of art that belongs to a costume.</summary>
public class CostumePiece
{
    /// <summary>Newtons for a kilogram: hats weigh little, and would fly out to sea.</summary>
    private const float FallOffForce = 125f;

    [Authored] private SceneObject artPrefab;

    public CostumePiece() { }
    public CostumePiece(SceneObject artPrefab) => this.artPrefab = artPrefab;

    public SceneObject ArtPrefab => artPrefab;

    /// <summary>Takes pieces off whoever wears them: they vanish, or fall into the world.</summary>
    internal static void TakeOff(List<Transform> worn, BotCostumeRemovalMethod method, bool playEffects, Transform world)
    {
        bool falls = method == BotCostumeRemovalMethod.FallOff;
        foreach (var piece in worn.ToArray())
        {
            if (piece == null) continue;

            if (piece.TryGet(out AttachItem item) && item.HasParent)
            {
                var way = item.ParentPoint.Transform.Forward;
                item.ForceDetachFromParent(falls || playEffects, mute: !falls && !playEffects, willBeDestroyed: !falls);
                if (falls && item.Rigidbody != null) item.Rigidbody.AddForce(way * (FallOffForce * Time.UsualStep), ForceKind.VelocityChange);
            }
            if (falls) piece.SetParent(world);
            else EngineObject.Destroy(piece.SceneObject);
        }
    }
}

public class BotCostumeScreenColors
{
    [Authored] private Color topScreenColor = Color.White, bottomScreenColor = Color.White;
    [Authored] private Color screenHighlightColorTop = Color.White, screenHighlightColorBottom = Color.White;

    public Color TopScreenColor => topScreenColor;
    public Color BottomScreenColor => bottomScreenColor;
    public Color ScreenHighlightColorTop => screenHighlightColorTop;
    public Color ScreenHighlightColorBottom => screenHighlightColorBottom;
}
