/*
 * Records the drawing of its graphics in a command list and replays that until something makes it
 * stale. Adding, removing or switching a graphic, or getting another view, only sets a flag; the
 * next RenderOneFrame rebuilds the list before running it. Drawing and picking share one list
 * sorted by depth, read from opposite ends.
 */
namespace QuillfenVR.Computer;

/// <summary>A layer of pictures in a view. It lies around its own place, 640 pixels a metre.</summary>
public class ComputerGraphicsSurface : Component
{
    [Authored] private Vector2Int pixelDimensions = new(640, 480);

    /// <summary>Among the surfaces of a view; the highest is in front.</summary>
    [Authored] private int order;
    [Authored] private bool isAlwaysDirty;

    /// <summary>The farthest first.</summary>
    private readonly List<ComputerGraphic> graphics = [];
    private readonly CommandList commandBuffer = new("ComputerGraphicsSurface");
    private bool commandBufferNeedsRebuild = true;

    public Vector2Int PixelDimension => pixelDimensions;
    public Vector2 WorldDimensions => new Vector2(pixelDimensions.x, pixelDimensions.y) * ComputerGraphicsDevice.UNITS_PER_PIXEL;
    public int Order => order;
    public bool IsAlwaysDirty => isAlwaysDirty;
    public ComputerGraphicsView GraphicsView { get; private set; }

    public void SetDirty() => GraphicsView?.SetDirty();
    public void SetAlwaysDirty(bool value) => isAlwaysDirty = value;

    public void _SetView(ComputerGraphicsView view)
    {
        GraphicsView = view;
        commandBufferNeedsRebuild = true;
    }

    public void AddGraphic(ComputerGraphic graphic)
    {
        graphic._SetSurface(this);
        // Measured only here: a graphic that moves nearer or farther later keeps its place in the
        // order.
        graphic._SurfaceSpaceZ = Vector3.Dot(graphic.Transform.Position - Transform.Position, Transform.Forward);
        // Steps back past all that are nearer. Among depths 3, 2, 1 a new 2 lands behind the 1 and
        // after the old 2, so of equals the later is drawn later and picked first.
        int at = graphics.Count;
        while (at > 0 && graphics[at - 1]._SurfaceSpaceZ < graphic._SurfaceSpaceZ) at--;
        graphics.Insert(at, graphic);
        graphic.OnGraphicEnabled += GraphicSwitched;
        graphic.OnGraphicDisabled += GraphicSwitched;
        commandBufferNeedsRebuild = true;
    }

    public void RemoveGraphic(ComputerGraphic graphic)
    {
        // A graphic that isn't here keeps its link to its own surface.
        if (!graphics.Remove(graphic)) return;

        graphic.OnGraphicEnabled -= GraphicSwitched;
        graphic.OnGraphicDisabled -= GraphicSwitched;
        graphic._SetSurface(null);
        commandBufferNeedsRebuild = true;
    }

    /// <summary>The foremost at a point, 0 to 1 across the surface and up.</summary>
    public ComputerGraphic GetGraphicUnderPoint(Vector2 point)
    {
        // Puts 0.5 at the surface's origin: 640 pixels wide, x = 1 lies half a metre to the right.
        var place = Transform.ToWorldPoint(Vector2.Scale(point - new Vector2(0.5f, 0.5f), WorldDimensions));
        return graphics.FindLast(g => g.SceneObject.ActiveInHierarchy && g.ContainsPoint(place));
    }

    public void RebuildCommandBuffer()
    {
        commandBufferNeedsRebuild = false;
        commandBuffer.Clear();
        // With no view there is no texture to draw to, so the list stays empty until _SetView
        // marks it stale.
        if (GraphicsView is null) return;

        // For 640 by 480 pixels the projection spans -0.5 to 0.5 and -0.375 to 0.375, so the
        // surface just fills the texture.
        var half = WorldDimensions * 0.5f;
        commandBuffer.SetTarget(GraphicsView.Texture);
        commandBuffer.SetView(Transform.ToWorld.Inverse, Projections.Orthographic(-half.x, half.x, -half.y, half.y, -1f, 1f));
        foreach (var graphic in graphics)
            if (graphic.Renderer != null && graphic.Renderer.SceneObject.ActiveInHierarchy) commandBuffer.Draw(graphic.Renderer);
    }

    public void RenderOneFrame()
    {
        if (commandBufferNeedsRebuild) RebuildCommandBuffer();
        commandBuffer.Run();
    }

    protected override void OnCreated()
    {
        // Takes in hidden ones too, so that their switching on is heard later.
        foreach (var graphic in AllBelow<ComputerGraphic>(includeInactive: true)) AddGraphic(graphic);
    }

    protected override void OnFrame()
    {
        if (isAlwaysDirty) SetDirty();
    }

    private void GraphicSwitched(ComputerGraphic graphic)
    {
        // Inactive graphics aren't recorded, so a switch needs a new list as well as a new frame.
        commandBufferNeedsRebuild = true;
        SetDirty();
    }
}
