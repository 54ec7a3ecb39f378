using QuillfenVR.Saving;

/// <summary>A surface that is painted on the graphics card. Dabs and fills gather in a mask; a commit lays the paint wherever the mask is set.</summary>
public class GPUPaint : Component
{
    private static readonly PropertyName SmoothWidth = "_SmoothWidth", Opacity = "_Opacity", Area = "_Rect", MaskTex = "_MaskTex", FillTex = "_FillTex", ClearColor = "_ClearColor";

    // Set in the template.
    [Authored] private int pixelWidth = 512, pixelHeight = 256;
    [Authored] private int brushRadiusX = 8, brushRadiusY = 8;
    [Authored] private float brushRotation;

    /// <summary>The soft edge of the brush, in pixels.</summary>
    [Authored] private int brushSmoothWidth = 4;
    [Authored] private float brushOpacity = 1f;
    [Authored] private Color color = Color.Red; // linear
    [Authored] private Texture fillTexture;

    private readonly CommandList strokes = new("Strokes");
    private readonly Material brush = new(Assets.Load<Shader>("Shaders/PaintDab")),
        fill = new(Assets.Load<Shader>("Shaders/PaintFill")),
        blend = new(Assets.Load<Shader>("Shaders/PaintBlend"));
    private RenderTarget canvas, mask, white;
    private SaveableTexture saveableTexture = NoPainting;
    private bool isPainted; // since it was last kept

    private static SaveableTexture NoPainting => new() { NamePrefix = "Easel" };

    public int BrushRadiusX { get => brushRadiusX; set => brushRadiusX = value; }
    public int BrushRadiusY { get => brushRadiusY; set => brushRadiusY = value; }

    /// <summary>How the brush is turned, in degrees.</summary>
    public float BrushRotation { get => brushRotation; set => brushRotation = value; }

    /// <summary>Takes a colour as one sees it, and tells how much light that is.</summary>
    public Color Color { get => color; set => color = value.Linear; }

    /// <summary>Paints with a picture, tinted by the colour; null paints the colour alone.</summary>
    public Texture FillTexture { get => fillTexture; set => fillTexture = value; }
    public RenderTarget CanvasRenderTexture => canvas;

    /// <summary>A copy of the canvas as it is now, for the saved game. Writing it brings an old painting back.</summary>
    public SaveableTexture SaveableTexture
    {
        get
        {
            if (canvas != null) KeepPainting();
            return saveableTexture;
        }
        set
        {
            saveableTexture = value ?? NoPainting;
            CopyTextureToCanvas(value?.Texture);
        }
    }

    protected override void OnEnabled()
    {
        (canvas, mask, white) = (MakeTarget(pixelWidth, pixelHeight, Color.White), MakeTarget(pixelWidth, pixelHeight, Color.Black), MakeTarget(1, 1, Color.White));
        ResetStrokes();
        if (TryGet(out Painting.Drawing drawing)) drawing.SetCanvasRenderTexture(canvas);
        CopyTextureToCanvas(saveableTexture.Texture);
    }

    protected override void OnDisabled()
    {
        if (isPainted) KeepPainting();
        foreach (var target in (RenderTarget[])[canvas, mask, white]) Destroy(target);
        canvas = null;
    }

    private void KeepPainting()
    {
        var copy = new RenderTarget(pixelWidth, pixelHeight, depthBits: 0) { Name = "GPUPaintCanvas" };
        Copy(canvas, copy);
        saveableTexture.SetTexture(copy);
        isPainted = false;
    }

    private static RenderTarget MakeTarget(int width, int height, Color clearTo)
    {
        var target = new RenderTarget(width, height, depthBits: 0);
        ClearRenderTexture(target, clearTo);
        return target;
    }

    public static void ClearRenderTexture(RenderTarget target, Color to)
    {
        var steps = new CommandList("Clear");
        steps.SetTarget(target);
        steps.ClearTarget(depth: false, color: true, to);
        steps.Run();
    }

    /// <summary>Clears a target by painting over it, where it can't be cleared.</summary>
    public static void ClearRenderTextureManual(RenderTarget target, Color to)
    {
        var paint = new Material(Assets.Load<Shader>("Shaders/ClearColor"));
        paint.SetColor(ClearColor, to);
        var steps = new CommandList("ClearRenderTexture()");
        steps.SetTarget(target);
        steps.SetView(Matrix4x4.Identity, Projections.Orthographic(-0.5f, 0.5f, -0.5f, 0.5f, -0.5f, 0.5f));
        steps.Draw(Picture.Sheet, Matrix4x4.Identity, paint);
        steps.Run();
    }

    private static void Copy(Texture from, RenderTarget to, Material through = null)
    {
        var steps = new CommandList("Paint");
        steps.Copy(from, to, through);
        steps.Run();
    }

    public void CopyTextureToCanvas(Texture picture)
    {
        if (picture != null && canvas != null) Copy(picture, canvas);
    }

    /// <summary>Queues a dab at a place on the canvas, 0 to 1 from its lower left corner.</summary>
    public void Paint(float x, float y)
    {
        brush.SetFloat(SmoothWidth, brushSmoothWidth);
        brush.SetFloat(Opacity, brushOpacity);
        var place = Matrix4x4.PositionRotationScale(
            new(x * pixelWidth, y * pixelHeight, 1f), Quaternion.Euler(0f, 0f, brushRotation), new(2f * brushRadiusX, 2f * brushRadiusY, 1f));
        strokes.Draw(Picture.Sheet, place, brush);
    }

    /// <summary>Marks a part of the canvas, 0 to 1, for the next commit.</summary>
    public void Fill(Rect area, float opacity)
    {
        fill.SetVector(Area, new(area.x, area.y, area.x + area.width, area.y + area.height));
        fill.SetFloat(Opacity, opacity);
        strokes.Cover(fill);
        strokes.Run();
        ResetStrokes();
    }

    public void CommitToCanvas()
    {
        isPainted = true;
        strokes.Run();
        ResetStrokes();
        blend.SetTexture(MaskTex, mask);
        blend.SetTexture(FillTex, fillTexture != null ? fillTexture : white);
        blend.Color = color.Gamma; // the canvas shows what it holds
        var painted = RenderTarget.Borrow(pixelWidth, pixelHeight);
        Copy(canvas, painted, blend);
        Copy(painted, canvas);
        RenderTarget.GiveBack(painted);
        ClearRenderTexture(mask, Color.Black);
    }

    private void ResetStrokes()
    {
        strokes.Clear();
        strokes.SetTarget(mask);
        strokes.SetView(Matrix4x4.Identity, Projections.Orthographic(0f, pixelWidth, 0f, pixelHeight, 0f, 10f));
    }
}
