/*
 * Owns the texture and the order in which surfaces draw into it. Initialize must come before the
 * first RenderOneFrame, because the surfaces record the texture in their own command lists when
 * they render. SetDirty only raises a flag for the owner to read through IsDirty; rendering lowers
 * it, blackens the texture and runs the surfaces from back to front, while picking asks them from
 * front to back.
 */
namespace QuillfenVR.Computer;

/// <summary>A texture with surfaces drawn over each other. Its owner initialises it, renders it while it is dirty, and releases it.</summary>
public class ComputerGraphicsView(int pixelWidth = 640, int pixelHeight = 480)
{
    public delegate void RenderEventHandler(ComputerGraphicsView view);

    private readonly CommandList baseCommandBuffer = new("ComputerGraphicsView");

    /// <summary>The hindmost first.</summary>
    private readonly List<ComputerGraphicsSurface> surfaces = [];

    public event RenderEventHandler OnPreRenderer;
    public event RenderEventHandler OnPostRenderer;

    public Vector2Int PixelDimensions { get; } = new(pixelWidth, pixelHeight);
    public RenderTarget Texture { get; private set; }
    public bool IsDirty { get; private set; }
    public int LastRenderFrame { get; private set; }

    public void Initialize()
    {
        Texture = new RenderTarget(PixelDimensions.x, PixelDimensions.y, hasMipmaps: true) { Name = "ComputerGraphicsView" };
        baseCommandBuffer.Clear();
        baseCommandBuffer.SetTarget(Texture);
        baseCommandBuffer.ClearTarget(depth: true, color: true, Color.Black);
    }

    public void Release()
    {
        EngineObject.Destroy(Texture);
        Texture = null;
        baseCommandBuffer.Clear();
    }

    public void SetDirty() => IsDirty = true;
    public bool HasSurface(ComputerGraphicsSurface surface) => surfaces.Contains(surface);

    public void AddSurface(ComputerGraphicsSurface surface)
    {
        if (HasSurface(surface))
        {
            Log.Error("Cannot add graphics surface to the same view more than once.", surface);
            return;
        }
        // Equal orders keep their sequence: among 0, 1, 1, 5 a new 1 goes in at index 3, in front
        // of the other ones.
        int at = surfaces.Count;
        while (at > 0 && surfaces[at - 1].Order > surface.Order) at--;
        surfaces.Insert(at, surface);
        // Also makes the surface record its commands anew, for this view's texture.
        surface._SetView(this);
        SetDirty();
    }

    public void RemoveSurface(ComputerGraphicsSurface surface)
    {
        if (!surfaces.Remove(surface))
        {
            Log.Error("Cannot remove graphics surface from view without being added first.", surface);
            return;
        }
        surface._SetView(null);
        SetDirty();
    }

    public void RemoveAllSurfaces()
    {
        surfaces.Clear();
        SetDirty();
    }

    /// <summary>The foremost at a point, 0 to 1 across the view and up.</summary>
    public ComputerGraphic GetGraphicUnderPoint(Vector2 point)
    {
        // A surface with nothing there lets the one behind answer. Each gets the same fractions,
        // so 0 to 1 spans every surface whatever its pixel size.
        for (int i = surfaces.Count - 1; i >= 0; i--)
            if (surfaces[i].GetGraphicUnderPoint(point) is { } found) return found;
        return null;
    }

    public void RenderOneFrame()
    {
        OnPreRenderer?.Invoke(this);
        // Lowered after OnPreRenderer, so changes made there count for this frame, while a mark
        // set during drawing or in OnPostRenderer stays up for another.
        IsDirty = false;
        LastRenderFrame = Time.FrameCount;
        baseCommandBuffer.Run();
        foreach (var surface in surfaces) surface.RenderOneFrame();
        OnPostRenderer?.Invoke(this);
    }
}
