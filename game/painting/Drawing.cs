/*
 * Turns the contact of paint tools with a canvas into dabs on gpuPaint, and tints the canvas by
 * three lamps. The zone's events fill activeBrushControllers; while it holds a tool, ManualUpdate
 * runs and hands each ready tool to Paint. Paint asks each tip for its dab, sets the paint, joins
 * the dab to the tip's last one, draws it and commits. Two dictionaries carry the dabs from frame
 * to frame: a tip without an entry from the last frame starts a new stroke.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Dab = Painting.SquishyPaintbrushController.EllipseInfo;

namespace Painting;

/// <summary>A canvas. Every tip that touches it leaves paint, in strokes without gaps.</summary>
public class Drawing : PropertyItem, IManualUpdate
{
    /// <summary>Dabs in each step between two places.</summary>
    private const int DabsPerStep = 4;

    /// <summary>What is left of a colour that no lamp gives.</summary>
    private const float InTheDark = 0.3f;

    [Authored] private PaintBrushItemCollectionZone brushItemCollectionZone;
    [Authored] private Picture maskRenderer;

    /// <summary>The canvas in metres, from the anchor in its lower left corner.</summary>
    [Authored] private Vector2 canvasDimensions;
    [Authored] private Transform canvasAnchor;
    [Authored] private Collider canvasCollider;
    [Authored] private GPUPaint gpuPaint;

    private readonly List<PaintingBrushController> activeBrushControllers = [];
    private Color daylight;

    // What each tip painted in the last frame, and in this one.
    private Dictionary<PaintBrush, Dab> previousDatas = [], tempDatas = [];

    /// <summary>With whether it was painted with a plain colour.</summary>
    public event Action<bool> OnStrokeMade = delegate { };

    public RenderTarget CanvasRenderTexture => gpuPaint.CanvasRenderTexture;
    public Transform CanvasAnchor => canvasAnchor;
    public Vector2 CanvasDimensions => canvasDimensions;

    /// <summary>Lamps over the canvas, red, green and blue: above 0 they shine. Red paint is hardly seen in red light, and blue paint is black.</summary>
    public Vector4 FilterOverrides { get; private set; } = new(-1f, -1f, -1f, 1f);

    [SaveAndLoad]
    public SaveableTexture CanvasContents { get => gpuPaint.SaveableTexture; set => gpuPaint.SaveableTexture = value; }

    public void SetCanvasRenderTexture(RenderTarget canvas) => maskRenderer.Texture = canvas;

    protected override void OnCreated()
    {
        base.OnCreated();
        // SwitchLamp works out each tint from this first one. Taken from the current tint, a dark
        // channel would sink further with each switch: 0.3, then 0.09.
        daylight = maskRenderer.Tint;
    }

    public bool IsLampOn(int channel) => FilterOverrides[channel] > 0f;

    /// <summary>True if it shines now.</summary>
    public bool SwitchLamp(int channel)
    {
        var lamps = FilterOverrides;
        // The sign is the state, so a 0 could not be switched. With white daylight and just red
        // on, the lamps are (1, -1, -1) and the tint is (1, 0.3, 0.3).
        lamps[channel] = -lamps[channel];
        FilterOverrides = lamps;
        bool isDay = lamps.x < 0f && lamps.y < 0f && lamps.z < 0f;
        maskRenderer.Tint = isDay ? daylight : new(daylight.r * Light(lamps.x), daylight.g * Light(lamps.y), daylight.b * Light(lamps.z));
        return IsLampOn(channel);

        static float Light(float lamp) => lamp > 0f ? 1f : InTheDark;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        brushItemCollectionZone.OnPropertyItemEntered += ToolEntered;
        brushItemCollectionZone.OnPropertyItemExited += ToolLeft;
        // Takes in the tools that are already there. ToolEntered doesn't look for duplicates: a
        // tool added twice would paint twice a frame and outlast one ToolLeft.
        foreach (var tool in brushItemCollectionZone.CollectionList) ToolEntered(tool);
    }

    protected override void OnDisabled()
    {
        // The loop below takes tools from the end because ToolLeft shrinks the list, which a
        // foreach would not survive.
        brushItemCollectionZone.OnPropertyItemEntered -= ToolEntered;
        brushItemCollectionZone.OnPropertyItemExited -= ToolLeft;
        while (activeBrushControllers.Count > 0) ToolLeft(activeBrushControllers[^1]);
        base.OnDisabled();
    }

    private void ToolEntered(PaintingBrushController tool)
    {
        activeBrushControllers.Add(tool);
        LeadBristles(tool, this);
        if (activeBrushControllers.Count == 1) UpdateManager.RegisterManualUpdate(this);
    }

    private void ToolLeft(PaintingBrushController tool)
    {
        tool.StopBrushEffects();
        LeadBristles(tool, null);
        // Remove tells whether the tool was there, so a second exit can't unregister again.
        if (activeBrushControllers.Remove(tool) && activeBrushControllers.Count == 0) UpdateManager.UnRegisterManualUpdate(this);
    }

    private static void LeadBristles(PaintingBrushController tool, Drawing canvas)
    {
        foreach (var tip in tool.PaintingBrushes)
            if (tip.SquishyPaintbrushController != null) tip.SquishyPaintbrushController.DrawingSurface = canvas;
    }

    public void ManualUpdate()
    {
        // After the swap this holds the dabs of the frame before last. Left in, they would let a
        // lifted tip go on with an old stroke.
        tempDatas.Clear();
        foreach (var tool in activeBrushControllers)
        {
            if (tool.IsReady()) Paint(tool);
            else tool.StopBrushEffects();
        }
        (previousDatas, tempDatas) = (tempDatas, previousDatas);
    }

    private void Paint(PaintingBrushController tool)
    {
        // A pressure that is still infinite after the loop means that no tip touched.
        float speed = float.NegativeInfinity, pressure = float.PositiveInfinity;
        foreach (var tip in tool.PaintingBrushes)
        {
            if (!tip.Touches(canvasAnchor, canvasCollider, out var dab, out float distance)) continue;

            bool isStroke = previousDatas.TryGetValue(tip, out var before);
            Use(tip.IsUsingSimpleColor ? tip.CurrentSimpleColor : Color.White, tip.CurrentTexture);
            // The tools share the steps in a whole division: with 8 steps, 3 tools get 2 each, and
            // 9 tools get 0, which means no joining.
            if (isStroke) JoinDabs(before, dab, tip.MaxInterpolationSteps / activeBrushControllers.Count);
            DrawDab(dab);
            Commit(tip.IsUsingSimpleColor);

            tempDatas[tip] = dab;
            // In metres per second, and squared below: 0.005 m in 0.01 s is 0.5 and counts as
            // 0.25. A new stroke has no way behind it and counts as 1.
            float way = isStroke ? Vector2.Distance(dab.Center, before.Center) / Time.Delta : 1f;
            (speed, pressure) = (MathF.Max(speed, way * way), MathF.Min(pressure, distance / tip.BrushRangeCheck));
        }
        if (float.IsFinite(pressure)) tool.DoBrushEffects(speed, pressure);
        else tool.StopBrushEffects();
    }

    private void Use(Color color, Texture texture) => (gpuPaint.Color, gpuPaint.FillTexture) = (color, texture);

    private void Commit(bool isSimpleColor)
    {
        gpuPaint.CommitToCanvas();
        StateChanged();
        OnStrokeMade(isSimpleColor);
    }

    private void JoinDabs(in Dab from, in Dab to, int steps)
    {
        if (steps <= 0) return;

        var way = to.Center - from.Center;
        // The longer side of the way, in pixels, sets the count. With 8 steps, a gap of 5.5 gives
        // 4 * 4 = 16, so 15 dabs; a gap under 2 gives none, and from 10 on it stays at 35, spaced
        // wider.
        float gap = MathF.Max(MathF.Abs(way.x / canvasDimensions.x) * CanvasRenderTexture.Width, MathF.Abs(way.y / canvasDimensions.y) * CanvasRenderTexture.Height);
        int count = DabsPerStep * (int)Math.Clamp(gap - 1f, 0f, steps + 1);
        // Both ends are left out: the last frame drew one, and Paint draws the other.
        for (int i = 1; i < count; i++) DrawDab(Dab.Lerp(from, to, i / (float)count));
    }

    private void DrawDab(in Dab dab)
    {
        // Cut to whole pixels, and the second radius follows from the cut first one: at a width of
        // 1024, radius 0.05 and roundness 0.5 give 51 and 25.
        gpuPaint.BrushRadiusX = (int)(dab.Radius * CanvasRenderTexture.Width);
        gpuPaint.BrushRadiusY = (int)(dab.Roundness * gpuPaint.BrushRadiusX);
        gpuPaint.BrushRotation = dab.Angle;
        gpuPaint.Paint(dab.Center.x / canvasDimensions.x, dab.Center.y / canvasDimensions.y);
    }

    public void Clear()
    {
        // A wipe raises no OnStrokeMade. It leaves previousDatas alone, so a tip on the canvas
        // goes on from its last dab.
        Use(Color.White, null);
        gpuPaint.Fill(new Rect(0f, 0f, 1f, 1f), opacity: 1f);
        gpuPaint.CommitToCanvas();
        StateChanged();
    }

    /// <summary>Lays paint on a band of the canvas, from the rectangle's lower edge to the top; 0 to 1.</summary>
    public void FillRectViaRoller(Rect areaToFill, PaintRoller roller, bool isOutline)
    {
        Use(roller.IsUsingSimpleColor ? roller.CurrentSimpleColor : Color.White, roller.CurrentTexture);
        gpuPaint.Fill(new Rect(areaToFill.x, areaToFill.y, areaToFill.width, 1f), opacity: 1f);
        // Unlike Clear, this counts as a stroke for OnStrokeMade.
        Commit(roller.IsUsingSimpleColor);
    }
}
