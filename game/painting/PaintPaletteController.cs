/*
 * Gives paint to the tips that touch a swatch or the hanging photo, and tells listeners such as
 * PaintRoller. The zone keeps activeBrushControllers; OnFrame tries each of their tips with Dip,
 * then with DipIntoPhoto, and raises OnBrushColorUpdated at most once, for lastUpdatedBrush.
 * Attaching or detaching a photo repaints the tips in brushesUsingTexture at once, without a dip.
 * That list outlives the photo: a tip stays in it, now white, until it takes paint from a plain
 * swatch, so the next photo reaches it again.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace Painting;

/// <summary>
/// For plain paint the texture is null and isOutline is false; with a photo the colour is white.
/// </summary>
public delegate void BrushColorUpdated(PaintPaletteController palette, Color color, Texture texture, bool isOutline);

/// <summary>The painter's palette: a tip dipped into a swatch takes its colour, or the photo that hangs on the palette.</summary>
public class PaintPaletteController : Component
{
    private const float SwatchVolume = 0.4f, ChangeVolume = 0.3f, PhotoPitch = 0.8909038f;

    public class SwatchInfo
    {
        public Collider swatchCollider;
        public Color swatchColor = Color.White;

        /// <summary>What it looks like. A material after the first says itself which paint it is; the first is only seen with a photo.</summary>
        public Renderer optionalRendererOverride;
        public int materialIndexForRendererOverride;
        public SoundClip swatchSound;

        public Color SwatchColor => HasMaterialOfItsOwn ? Look.Color : swatchColor;
        public Texture SwatchTexture => HasMaterialOfItsOwn ? Look.MainTexture : null;
        /// <summary>
        /// With index 1 and two materials, the second gives the colour; with just one material Look
        /// is null and swatchColor counts.
        /// </summary>
        internal bool HasMaterialOfItsOwn => materialIndexForRendererOverride > 0 && Look is not null;
        internal Material Look => optionalRendererOverride != null ? optionalRendererOverride.SharedMaterials.ElementAtOrDefault(materialIndexForRendererOverride) : null;
    }

    [Authored] private PaintBrushItemCollectionZone brushItemCollectionZone;
    [Authored] private List<SwatchInfo> swatchInfos = [];
    [Authored] private AttachPoint photoAttachPoint;

    /// <summary>Shows the photo while there is one.</summary>
    [Authored] private SwatchInfo photoSwatchInfo;
    [Authored] private SoundClip colorChangeSound;
    [Authored] private OneShotEffect colorChangeOneShotEffect;

    private readonly List<PaintingBrushController> activeBrushControllers = [];
    private readonly List<PaintBrush> brushesUsingTexture = [];
    private PaintBrush lastUpdatedBrush;
    private SwatchInfo currentSelectedSwatchInfo;
    private Texture originalPhotoSwatchTexture;

    public event BrushColorUpdated OnBrushColorUpdated = delegate { };
    public event BrushColorUpdated OnNewPhotoAttached = delegate { };
    public event BrushColorUpdated OnPhotoTextureDetached = delegate { };

    public AttachPoint PhotoAttachPoint => photoAttachPoint;
    private CameraPicture Photo => photoAttachPoint.HasChildren ? photoAttachPoint.Attachments[0].ChildItem.WorldItem.GetPropertyItem<CameraPicture>() : null;

    protected override void OnEnabled()
    {
        // No attach event is heard while this is disabled, so the swatch is set by what hangs
        // there now.
        ShowSwatchOfPhoto(photoAttachPoint.IsAttached);
        brushItemCollectionZone.OnPropertyItemEntered += activeBrushControllers.Add;
        brushItemCollectionZone.OnPropertyItemExited += Forget;
        activeBrushControllers.AddRange(brushItemCollectionZone.CollectionList);
        photoAttachPoint.OnChildAttached += PhotoAttached;
        photoAttachPoint.OnChildDetached += PhotoDetached;
    }

    protected override void OnDisabled()
    {
        // This finds the handler because two delegates for the same list and method are equal; the
        // list must stay the same object.
        brushItemCollectionZone.OnPropertyItemEntered -= activeBrushControllers.Add;
        brushItemCollectionZone.OnPropertyItemExited -= Forget;
        activeBrushControllers.Clear(); // they come in anew
        photoAttachPoint.OnChildAttached -= PhotoAttached;
        photoAttachPoint.OnChildDetached -= PhotoDetached;
    }

    /// <summary>
    /// A void wrapper, since List.Remove returns a bool and doesn't fit the event.
    /// </summary>
    private void Forget(PaintingBrushController tool) => activeBrushControllers.Remove(tool);

    protected override void OnFrame()
    {
        if (activeBrushControllers.Count == 0) return;

        bool hasChanged = false;
        var photo = Photo;
        // The single | runs both tests. With ||, a tip that has just taken a colour would skip the
        // photo, which has the last word here.
        foreach (var tool in activeBrushControllers)
            foreach (var tip in tool.PaintingBrushes) hasChanged |= Dip(tip) | (photo != null && DipIntoPhoto(tip, photo));
        if (!hasChanged) return;

        // A change sets lastUpdatedBrush in the same frame, and within OnFrame only DipIntoPhoto
        // gives a texture, after the null check. So photo isn't null in the second branch.
        if (lastUpdatedBrush.IsUsingSimpleColor) OnBrushColorUpdated(this, lastUpdatedBrush.CurrentSimpleColor, null, false);
        else OnBrushColorUpdated(this, Color.White, photo.Texture, photo.IsColoringBookOutline);
    }

    private bool Dip(PaintBrush tip)
    {
        var swatch = FindSwatchUnder(tip);
        bool restsThere = tip.LastSwatch == swatch;
        tip.LastSwatch = swatch;
        // The right colour alone isn't enough: if one tip holds red and another then takes blue,
        // the first one dipping into red again is a new choice, and listeners get red back.
        bool hasItsPaint = swatch is null || (swatch == currentSelectedSwatchInfo && tip.IsUsingSimpleColor && tip.CurrentSimpleColor == swatch.SwatchColor);
        if (restsThere || hasItsPaint) return false;

        tip.SetSimpleColorToUseForBrush(swatch.SwatchColor, colorBrushTipToMatch: true);
        brushesUsingTexture.Remove(tip);
        Choose(swatch, tip, pitch: 1f);
        return true;
    }

    private SwatchInfo FindSwatchUnder(PaintBrush tip)
    {
        foreach (var swatch in swatchInfos)
            if (Touches(tip, swatch.swatchCollider)) return swatch;
        return null;
    }

    private bool DipIntoPhoto(PaintBrush tip, CameraPicture photo)
    {
        bool isDipped = Touches(tip, photoSwatchInfo.swatchCollider);
        // Both must hold the photo. Once another tip has taken plain paint, a touch by a tip that
        // still carries the photo counts again, so listeners return to it.
        bool hasItsPaint = tip.CurrentTexture == photo.Texture && lastUpdatedBrush?.CurrentTexture == photo.Texture; // as the roller has
        if (hasItsPaint || (!isDipped && !Touches(tip, photo))) return false;

        tip.SetUsingTextureForBrush(photo.Texture, colorBrushTipToMatch: true);
        if (!brushesUsingTexture.Contains(tip)) brushesUsingTexture.Add(tip);
        // Only the swatch brings sound and effect and becomes the selected one; a touch on the
        // photo itself just changes the paint.
        if (isDipped) Choose(photoSwatchInfo, tip, PhotoPitch);
        lastUpdatedBrush = tip;
        return true;
    }

    /// <summary>
    /// A distance below 0, behind the surface, counts as contact; no contact is infinite. The call
    /// also overwrites the tip's CursorPositionOnCanvas, which a stiff tip works out afresh when a
    /// Drawing asks for its dab.
    /// </summary>
    private static bool Touches(PaintBrush tip, Collider swatch) => swatch != null && tip.CanvasContactDistance(swatch.Transform, swatch) < tip.BrushRangeCheck;

    private static bool Touches(PaintBrush tip, CameraPicture photo)
    {
        foreach (var part in photo.WorldItem.GetPropertyItem<PhysicsItem>().AllColliders)
            if (Touches(tip, part)) return true;
        return false;
    }

    private void Choose(SwatchInfo swatch, PaintBrush tip, float pitch)
    {
        (currentSelectedSwatchInfo, lastUpdatedBrush) = (swatch, tip);
        var place = swatch.swatchCollider.Transform;
        AudioManager.Instance.Play(swatch.swatchSound, place.Position, SwatchVolume, pitch);
        AudioManager.Instance.Play(colorChangeSound, place.Position, ChangeVolume);
        if (colorChangeOneShotEffect != null)
            OneShotEffectManager.Instance.PlayEffect(colorChangeOneShotEffect, place.Position, place.Rotation, swatch.SwatchColor);
    }

    private void ShowSwatchOfPhoto(bool isShown)
    {
        // A swatch that uses a later material stays in sight and just changes its texture; one
        // that uses the first is hidden without a photo.
        if (photoSwatchInfo is { optionalRendererOverride: { } own, HasMaterialOfItsOwn: false }) own.SceneObject.SetActive(isShown);
    }

    private void PhotoAttached(AttachPoint point, Attachment attachment)
    {
        if (Photo is not { } photo) return;

        ShowSwatchOfPhoto(true); // only once it was seen it has a look
        if (photoSwatchInfo.Look is { } look)
        {
            originalPhotoSwatchTexture = photoSwatchInfo.SwatchTexture;
            look.MainTexture = photo.Texture;
        }
        foreach (var tip in brushesUsingTexture) tip.SetUsingTextureForBrush(photo.Texture, colorBrushTipToMatch: true);
        // Before the first dip lastUpdatedBrush is null, and the list doesn't contain it. The
        // event below comes in either case, so the roller takes the photo even if no tip has.
        if (brushesUsingTexture.Contains(lastUpdatedBrush)) OnBrushColorUpdated(this, Color.White, photo.Texture, photo.IsColoringBookOutline);
        OnNewPhotoAttached(this, Color.White, photo.Texture, photo.IsColoringBookOutline);
    }

    private void PhotoDetached(AttachPoint point, Attachment attachment)
    {
        if (photoSwatchInfo.Look is { } look) look.MainTexture = originalPhotoSwatchTexture;
        ShowSwatchOfPhoto(false);
        foreach (var tip in brushesUsingTexture) tip.SetSimpleColorToUseForBrush(Color.White, colorBrushTipToMatch: true);
        if (brushesUsingTexture.Contains(lastUpdatedBrush)) OnBrushColorUpdated(this, Color.White, null, false);
        OnPhotoTextureDetached(this, Color.White, null, false);
    }
}
