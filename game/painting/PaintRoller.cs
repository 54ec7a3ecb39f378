/*
 * Paints upright bands on the Drawing while the slider is held. Each slider update runs Roll,
 * which stretches the present Band to the one before and lets Cover paint what lies outside minX
 * to maxX, the part already covered. A grab, a release or new paint sets firstDraw, which starts
 * that part afresh. The palette's three events all end in TakePaint.
 */
using QuillfenVR;

namespace Painting;

/// <summary>Slides across the easel and covers the band that it passes with the palette's last
/// choice. What it has covered since it was taken is left alone.</summary>
public class PaintRoller : Component
{
    private const int OwnPictureSize = 512;

    [Authored] private Transform brushCenterAnchor;
    [Authored] private Vector2 brushDimensions;
    [Authored] private MeshRenderer brushTipRenderer;
    [Authored] private PaintPaletteController paintPaletteController;
    [Authored] private Drawing drawingController;
    [Authored] private GrabbableSlider slider;

    private float minX, maxX, lastLeft, lastRight;
    private bool firstDraw = true, released = true, isCurrentTextureOutline;

    public event Action OnCoveredCanvas = delegate { };

    public bool IsUsingSimpleColor => CurrentTexture == null;
    public Color CurrentSimpleColor { get; private set; } = Color.White;

    /// <summary>Its own copy of the photo.</summary>
    public RenderTarget CurrentTexture { get; private set; }

    protected override void OnCreated()
    {
        if (brushTipRenderer.SharedMaterial == null) brushTipRenderer.SharedMaterial = Material.Plain;
    }

    /// <summary>
    /// Without this the first Roll would take 0 to 0 as the band before, and could paint from the
    /// left edge.
    /// </summary>
    protected override void OnStarted() => (lastLeft, lastRight) = Band();

    protected override void OnEnabled()
    {
        slider.OnUnlockedUpdate += Roll;
        slider.Grabbable.OnGrabbed += Grabbed;
        slider.Grabbable.OnReleased += Released;
        slider.OnSliderActivated += Covered;
        paintPaletteController.OnBrushColorUpdated += TakePaint;
        paintPaletteController.OnNewPhotoAttached += TakePaint;
        paintPaletteController.OnPhotoTextureDetached += TakePaint;
    }

    protected override void OnDisabled()
    {
        slider.OnUnlockedUpdate -= Roll;
        slider.Grabbable.OnGrabbed -= Grabbed;
        slider.Grabbable.OnReleased -= Released;
        slider.OnSliderActivated -= Covered;
        paintPaletteController.OnBrushColorUpdated -= TakePaint;
        paintPaletteController.OnNewPhotoAttached -= TakePaint;
        paintPaletteController.OnPhotoTextureDetached -= TakePaint;
    }

    protected override void OnDestroyed() => Destroy(CurrentTexture);

    /// <summary>
    /// Passes on the slider's own signal; the painted width isn't measured.
    /// </summary>
    private void Covered(GrabbableSlider at) => OnCoveredCanvas();
    private void Grabbed(GrabbableItem item, InteractionHandController hand) => (released, firstDraw) = (false, true);
    private void Released(GrabbableItem item, InteractionHandController hand) => (released, firstDraw) = (true, true);

    /// <summary>The part of the canvas that it touches, in metres from the left.</summary>
    private (float Left, float Right) Band()
    {
        float middle = drawingController.CanvasAnchor.ToLocalPoint(brushCenterAnchor.Position).x, width = drawingController.CanvasDimensions.x;
        // On a canvas 1 m wide, a 0.2 m brush at 0.95 gives 0.85 to 1; at 1.3 both ends are 1, an
        // empty band.
        return (Math.Clamp(middle - (brushDimensions.x / 2f), 0f, width), Math.Clamp(middle + (brushDimensions.x / 2f), 0f, width));
    }

    private void Roll()
    {
        var (left, right) = Band();
        // Going from 0.1-0.2 to 0.5-0.6 in one update gives 0.2 to 0.6; going back gives 0.1 to
        // 0.5. The last band is noted after release too, so a new grab doesn't reach back to an
        // old place.
        if (!released) Cover(MathF.Min(left, lastRight), MathF.Max(right, lastLeft)); // with what a quick hand has skipped
        (lastLeft, lastRight) = (left, right);
    }

    private void Cover(float left, float right)
    {
        // With 0.2 to 0.4 covered, a band of 0.3 to 0.5 paints just 0.4 to 0.5. Each tuple reads
        // the old edge before replacing it.
        if (firstDraw) (minX, maxX, firstDraw) = (left, right, false);
        else if (right > maxX) (left, maxX) = (maxX, right);
        else if (left < minX) (right, minX) = (minX, left);
        else return;

        float width = drawingController.CanvasDimensions.x;
        drawingController.FillRectViaRoller(new Rect(left / width, 0f, (right - left) / width, 1f), this, isCurrentTextureOutline);
    }

    private void TakePaint(PaintPaletteController palette, Color color, Texture texture, bool isOutline)
    {
        // The copy belongs to the roller, so the old one is destroyed before it is replaced, and
        // the last one in OnDestroyed. One attached photo can come through two events in a row.
        Destroy(CurrentTexture);
        CurrentTexture = null;
        if (texture != null)
        {
            CurrentTexture = new RenderTarget(OwnPictureSize, OwnPictureSize, depthBits: 0);
            var steps = new CommandList("Take a photo on the roller");
            steps.Copy(texture, CurrentTexture);
            steps.Run();
        }
        (CurrentSimpleColor, isCurrentTextureOutline, firstDraw) = (texture == null ? color : default, isOutline, true);
        (brushTipRenderer.Material.Color, brushTipRenderer.Material.MainTexture) = (texture == null ? color : Color.White, CurrentTexture);
    }
}
