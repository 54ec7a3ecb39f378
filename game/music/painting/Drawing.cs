/*
 * Turns the movement of brush tips near a canvas into paint. The collection zone reports tools
 * that come and go, and the canvas asks for manual updates only while its list holds one. Each
 * update measures how far every tip is from the canvas, joins its place to that of the update
 * before, draws the dabs and commits them. Two dictionaries, swapped after each update, carry
 * those places over. Rollers skip all this and fill an area directly.
 */
using QuillfenVR;
using QuillfenVR.Saving;

namespace Painting;

/// <summary>A canvas. Every tip that touches it leaves paint, in strokes without gaps.</summary>
public class Drawing : PropertyItem, IManualUpdate
{
    /// <summary>Dabs in each step between two places.</summary>
    private const int DabsPerStep = 4;

    [Authored] private PaintBrushItemCollectionZone brushItemCollectionZone;
    [Authored] private Picture maskRenderer;

    /// <summary>In metres, from the anchor in its lower left corner.</summary>
    [Authored] private Vector2 canvasDimensions;
    [Authored] private Transform canvasAnchor;
    [Authored] private Collider canvasCollider;
    [Authored] private GPUPaint gpuPaint;

    private readonly List<PaintingBrushController> activeBrushControllers = [];

    // Where each tip painted in the last frame, and in this one.
    private Dictionary<PaintBrush, (Vector2 Place, float Size)> previousDatas = [], tempDatas = [];

    /// <summary>With whether it was painted with a plain colour.</summary>
    public event Action<bool> OnStrokeMade = delegate { };

    public RenderTarget CanvasRenderTexture => gpuPaint.CanvasRenderTexture;
    public Transform CanvasAnchor => canvasAnchor;
    public Vector2 CanvasDimensions => canvasDimensions;

    [SaveAndLoad]
    public SaveableTexture CanvasContents { get => gpuPaint.SaveableTexture; set => gpuPaint.SaveableTexture = value; }

    /// <summary>
    /// Changes only what the renderer shows; dabs still go to gpuPaint.
    /// </summary>
    public void SetCanvasRenderTexture(RenderTarget canvas) => maskRenderer.Texture = canvas;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        brushItemCollectionZone.OnPropertyItemEntered += ToolEntered;
        brushItemCollectionZone.OnPropertyItemExited += ToolLeft;
        // Tools that are in the zone already are entered by hand, since OnDisabled has emptied the
        // list.
        foreach (var tool in brushItemCollectionZone.CollectionList) ToolEntered(tool);
    }

    /// <summary>
    /// Sends every tool through ToolLeft, which stops its effects and, with the last one, the
    /// manual updates. Each call also shortens the list, so the loop ends.
    /// </summary>
    protected override void OnDisabled()
    {
        brushItemCollectionZone.OnPropertyItemEntered -= ToolEntered;
        brushItemCollectionZone.OnPropertyItemExited -= ToolLeft;
        while (activeBrushControllers.Count > 0) ToolLeft(activeBrushControllers[^1]);
        base.OnDisabled();
    }

    private void ToolEntered(PaintingBrushController tool)
    {
        activeBrushControllers.Add(tool);
        if (activeBrushControllers.Count == 1) UpdateManager.RegisterManualUpdate(this);
    }

    private void ToolLeft(PaintingBrushController tool)
    {
        tool.StopBrushEffects();
        // Remove is false for a tool that isn't listed, so such an exit can't unregister a second
        // time.
        if (activeBrushControllers.Remove(tool) && activeBrushControllers.Count == 0) UpdateManager.UnRegisterManualUpdate(this);
    }

    public void ManualUpdate()
    {
        // After the swap this still holds the places of the update before last. A tip out of range
        // in one update leaves no entry, so in the next it starts a new stroke instead of a line
        // across the gap.
        tempDatas.Clear();
        foreach (var tool in activeBrushControllers) Paint(tool);
        (previousDatas, tempDatas) = (tempDatas, previousDatas);
    }

    private void Paint(PaintingBrushController tool)
    {
        // Neutral starts for Max and Min. Pressure stays infinite if no tip is in range, which the
        // end of the method checks.
        float speed = float.NegativeInfinity, pressure = float.PositiveInfinity;
        foreach (var tip in tool.PaintingBrushes)
        {
            float distance = tip.CanvasContactDistance(canvasAnchor, canvasCollider);
            if (distance >= tip.BrushRangeCheck) continue;

            var (place, size) = (tip.CursorPositionOnCanvas, tip.GetBrushScalingFactor(distance));
            bool isStroke = previousDatas.TryGetValue(tip, out var before);
            Use(tip.IsUsingSimpleColor ? tip.CurrentSimpleColor : Color.White, tip.CurrentTexture);
            // Tools share the steps by whole division: 10 steps among 3 tools give 3 each, and 2
            // among 3 give none, so only the dab at the tip is drawn.
            if (isStroke) JoinDabs(before, (place, size), tip.MaxInterpolationSteps / activeBrushControllers.Count);
            DrawDab(place, size);
            Commit(tip.IsUsingSimpleColor);

            tempDatas[tip] = (place, size);
            // In canvas units per second; a first dab has no way behind it and counts as 1. The
            // effects get the square: 2 units per second become 4.
            float way = isStroke ? Vector2.Distance(place, before.Place) / Time.Delta : 1f;
            (speed, pressure) = (MathF.Max(speed, way * way), MathF.Min(pressure, distance / tip.BrushRangeCheck));
        }
        // Smaller means closer: a distance of 0.01 at a range of 0.04 gives 0.25.
        if (float.IsFinite(pressure)) tool.DoBrushEffects(speed, pressure);
        else tool.StopBrushEffects();
    }

    /// <summary>
    /// All tips share gpuPaint, so each sets these before its own dabs.
    /// </summary>
    private void Use(Color color, Texture texture) => (gpuPaint.Color, gpuPaint.FillTexture) = (color, texture);

    /// <summary>
    /// Runs once for each tip in range in each update, so a long stroke raises OnStrokeMade again
    /// and again.
    /// </summary>
    private void Commit(bool isSimpleColor)
    {
        gpuPaint.CommitToCanvas();
        StateChanged();
        OnStrokeMade(isSimpleColor);
    }

    private void JoinDabs((Vector2 Place, float Size) from, (Vector2 Place, float Size) to, int steps)
    {
        if (steps <= 0) return;

        var way = to.Place - from.Place;
        float gap = MathF.Max(MathF.Abs(way.x / canvasDimensions.x) * CanvasRenderTexture.Width, MathF.Abs(way.y / canvasDimensions.y) * CanvasRenderTexture.Height);
        // A gap of 11 pixels with 20 steps gives 10 * 4 = 40, one of 100 pixels with 5 steps is
        // capped at 6 * 4 = 24, and one below 2 pixels gives 0. The loop leaves out both ends,
        // which have dabs of their own.
        int count = DabsPerStep * (int)Math.Clamp(gap - 1f, 0f, steps + 1);
        for (int i = 1; i < count; i++)
        {
            float t = i / (float)count;
            DrawDab(from.Place + (way * t), Maths.Lerp(from.Size, to.Size, t));
        }
    }

    private void DrawDab(Vector2 place, float size)
    {
        // Size is a share of the texture's width, for both radii: 0.25 of 1024 gives 256.
        gpuPaint.BrushRadiusX = gpuPaint.BrushRadiusY = (int)(size * CanvasRenderTexture.Width);
        gpuPaint.Paint(place.x / canvasDimensions.x, place.y / canvasDimensions.y);
    }

    /// <summary>Lays paint on a band of the canvas, from the rectangle's lower edge to the top; 0 to 1.</summary>
    public void FillRectViaRoller(Rect areaToFill, PaintRoller roller, bool isOutline)
    {
        Use(roller.IsUsingSimpleColor ? roller.CurrentSimpleColor : Color.White, roller.CurrentTexture);
        gpuPaint.Fill(new Rect(areaToFill.x, areaToFill.y, areaToFill.width, 1f), opacity: 1f);
        Commit(roller.IsUsingSimpleColor);
    }
}
