/*
 * Dresses a figure from its costume data: face, body and size, accessories on their attach points,
 * and pieces under the costume root. ApplyCostumeData does all of it, called by Setup, after
 * loading, or at the start if nothing is worn yet. What it spawns is kept in a list, so that the
 * next costume can remove it first. Items that could be picked up are then frozen, at once on
 * accessories and a frame later on pieces.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A still figure of a host in one of its costumes. What it wears can't be taken off.</summary>
public class BotStatueController : PropertyItem
{
    private const float GlowOpacity = 0.1f;

    private static readonly PropertyName TopColor = "_TopColor", BottomColor = "_BottomColor",
        Scroll = "_Scroll", Glow = "_Color", Emission = "_EmissionColor", Haze = "_TintColor";

    [Authored, SaveAndLoad] private BotCostumeData costumeData;

    // Set in the template; any of them may be missing.
    [Authored] private Transform costumeRoot;
    [Authored] private AttachPoint glassesAttach, leftMonocleAttach, rightMonocleAttach, hatAttach;
    [Authored] private Renderer bodyRenderer, screenGlowRenderer;
    [Authored] private Renderer[] faceScreenRenderers = [];

    private readonly List<Transform> worn = [];

    public BotCostumeData CostumeData => costumeData;

    protected override void OnStarted()
    {
        // If Setup or loading came before the start, the list is already filled and the costume
        // isn't built a second time. A costume with neither accessories nor pieces leaves it empty
        // and is applied again, which only repaints and resizes.
        if (costumeData != null && worn.Count == 0) ApplyCostumeData();
    }

    public void Setup(BotCostumeData costume)
    {
        costumeData = costume;
        ApplyCostumeData();
        StateChanged();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (costumeData != null) ApplyCostumeData();
    }

    /// <summary>Some pieces take a frame until all of them is there, and a figure may be hidden meanwhile.</summary>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var piece in worn) Start(DelayAndTurnOffPickupables(piece));
    }

    /// <summary>
    /// Needs costumeData to be set; OnStarted and DeserializationCompleted look before they call.
    /// </summary>
    public void ApplyCostumeData()
    {
        CostumePiece.TakeOff(worn, BotCostumeRemovalMethod.Destroy, playEffects: false, world: null);
        worn.Clear();
        PaintFace();
        if (bodyRenderer != null)
        {
            if (costumeData.MainTextureOverride != null) bodyRenderer.Material.MainTexture = costumeData.MainTextureOverride;
            bodyRenderer.Enabled = !costumeData.HideDefaultBodyMesh;
        }
        Transform.LocalScale = Vector3.One * costumeData.MasterScale;
        Wear(costumeData.GlassesPrefab, glassesAttach);
        Wear(costumeData.LeftMonoclePrefab, leftMonocleAttach);
        Wear(costumeData.RightMonoclePrefab, rightMonocleAttach);
        Wear(costumeData.HatPrefab, hatAttach);
        foreach (var piece in costumeData.CostumePieces) Wear(piece);
    }

    private void PaintFace()
    {
        foreach (var screen in faceScreenRenderers)
        {
            // A screen with a face controller gets its colours, speed and texture through that.
            // Others get them straight on their material.
            if (screen.TryGet(out BotFaceController face))
            {
                face.SetColors(costumeData.TopScreenColor, costumeData.BottomScreenColor);
                face.SetScrollSpeed(costumeData.ScreenBGScrollSpeed);
                if (costumeData.ScreenMainTextureOverride != null) face.SetScreenTexture(costumeData.ScreenMainTextureOverride);
                continue;
            }
            var material = screen.Material;
            material.SetColor(TopColor, costumeData.TopScreenColor);
            material.SetColor(BottomColor, costumeData.BottomScreenColor);
            material.SetFloat(Scroll, costumeData.ScreenBGScrollSpeed);
            if (costumeData.ScreenMainTextureOverride == null) continue;

            material.MainTexture = costumeData.ScreenMainTextureOverride;
            material.SetVector(PropertyName.MainTextureArea, costumeData.ScreenMainTextureParams);
        }
        if (screenGlowRenderer == null) return;

        var glow = costumeData.TopScreenColor;
        screenGlowRenderer.Material.SetColor(Glow, glow);
        screenGlowRenderer.Material.SetColor(Emission, glow);
        // The haze has the same colour at a tenth of its opacity: an alpha of 0.8 becomes 0.08.
        screenGlowRenderer.Material.SetColor(Haze, new Color(glow.r, glow.g, glow.b, glow.a * GlowOpacity));
    }

    private void Wear(AttachItem template, AttachPoint point)
    {
        if (point == null) return;

        // Without a template the point saves what hangs on it. With one it doesn't, since the
        // accessory is spawned anew whenever the costume is applied.
        point.SerializeChildAttachments = template == null; // what belongs to the costume comes with it
        if (template == null) return;

        // An earlier costume may have left the point off, so it is turned on to take the
        // accessory, and off again below.
        point.Enabled = true;
        var accessory = SpawnUtils.SpawnFromTemplate(template);
        worn.Add(accessory.Transform);
        accessory.ForceAttachTo(point, playEffects: false, mute: false);
        Freeze(accessory.Transform);
        point.Enabled = false;
    }

    private void Wear(CostumePiece art)
    {
        if (art.ArtPrefab == null)
        {
            Log.Error($"Costume '{costumeData.Name}' not set up properly: a CostumePiece is missing its art prefab.", costumeData);
            return;
        }
        var piece = SpawnUtils.SpawnFromTemplate(art.ArtPrefab).Transform;
        piece.SetParent(costumeRoot, keepWorldPose: false);
        piece.SetToDefaultPosRotScale();
        // Listed before the figure is woken, so that OnEnabled finds this piece too.
        worn.Add(piece);
        if (!SceneObject.ActiveInHierarchy) SceneObject.SetActive(true);
        // If a parent keeps the figure hidden, no routine starts here. OnEnabled starts one for
        // everything in the list once the figure is shown.
        if (IsActive) Start(DelayAndTurnOffPickupables(piece));
    }

    public IEnumerator DelayAndTurnOffPickupables(Transform piece)
    {
        yield return null;
        // The piece may be gone after that frame, for example when another costume was put on.
        if (piece != null) Freeze(piece);
    }

    private static void Freeze(Transform piece)
    {
        // Inactive items are included, so that one turned on later is already frozen. The attach
        // point an item hangs on is turned off with it.
        foreach (var item in piece.AllBelow<PickupableItem>(includeInactive: true))
        {
            if (item.PhysicsItem != null) item.PhysicsItem.RemoveRigidbody();
            item.Enabled = false;
            if (item.TryGet(out AttachItem attached) && attached.HasParent) attached.ParentPoint.Enabled = false;
        }
    }
}
