namespace Tidewick.Engine;

/// <summary>A texture that cameras and command lists draw into.</summary>
public sealed class RenderTarget : Texture
{
    private static readonly List<RenderTarget> Spare = [];

    private Surface? surface;

    public RenderTarget(int width, int height, int depthBits = 24, TextureFormat format = TextureFormat.Rgba8, int samples = 1, bool hasMipmaps = false)
        : base(width, height, format, hasMipmaps)
    {
        (DepthBits, Samples, Wrap) = (depthBits, samples, TextureWrap.Clamp);
    }

    /// <summary>From a file that says <c>size: [320 200]</c>.</summary>
    internal static RenderTarget Read(ContentFile file)
    {
        if (file.Sheet["size"] is { Items: [var width, var height] }) return new RenderTarget((int)width.Number, (int)height.Number);

        throw new SheetException(file.Sheet.Line, "a target needs its size: [width height]");
    }

    /// <summary>0 for none.</summary>
    public int DepthBits { get; }

    /// <summary>More than 1 smooths edges; the card may grant fewer.</summary>
    public int Samples { get; }

    /// <summary>Where command lists draw that name no target; null is the window.</summary>
    public static RenderTarget? Active { get; set; }

    /// <summary>Borrows a target for a short while, from those given back earlier where one fits. Its old picture may still be there.</summary>
    public static RenderTarget Borrow(int width, int height, int depthBits = 0, TextureFormat format = TextureFormat.Rgba8, int samples = 1)
    {
        int fitting = Spare.FindIndex(t => t.Width == width && t.Height == height && t.DepthBits == depthBits && t.Format == format && t.Samples == samples);
        if (fitting < 0) return new RenderTarget(width, height, depthBits, format, samples);

        var target = Spare[fitting];
        Spare.RemoveAt(fitting);
        return target;
    }

    public static void GiveBack(RenderTarget target)
    {
        const int mostSpare = 8;
        Spare.Add(target);
        if (Spare.Count <= mostSpare) return;

        Spare[0].Release();
        Spare.RemoveAt(0);
    }

    /// <summary>Frees the card's memory; the next use gets it back, empty.</summary>
    public void Release()
    {
        surface?.Dispose();
        surface = null;
    }

    public void Resize(int width, int height)
    {
        if ((width, height) == (Width, Height)) return;

        SetSize(width, height);
        Release();
    }

    /// <summary>Fetches the picture into <see cref="Texture.Bytes"/> and waits for it: slow, for single pictures only.</summary>
    public void Read()
    {
        if (WorldDrawing.Current?.Device is { } device) SurfaceOn(device).Read(Bytes);
    }

    internal Surface SurfaceOn(GraphicsDevice device)
    {
        if (surface is null || surface.Device != device) surface = new Surface(device, Width, Height, Format, DepthBits, Samples, HasMipmaps);
        return surface;
    }

    protected internal override void OnDestroyed() => Release();
}
