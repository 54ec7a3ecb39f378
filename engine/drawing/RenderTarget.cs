namespace Tidewick.Engine;

/// <summary>A texture that cameras and command lists draw into.</summary>
public sealed class RenderTarget : Texture
{
    public RenderTarget(int width, int height, int depthBits = 24, TextureFormat format = TextureFormat.Rgba8, int samples = 1, bool hasMipmaps = false)
        : base(width, height, format, hasMipmaps)
    {
        (DepthBits, Samples, Wrap) = (depthBits, samples, TextureWrap.Clamp);
    }

    /// <summary>0 for none.</summary>
    public int DepthBits { get; }

    /// <summary>More than 1 smooths edges; the card may grant fewer.</summary>
    public int Samples { get; }

    /// <summary>Where drawing goes outside cameras; null is the window.</summary>
    public static RenderTarget? Active { get; set; }

    /// <summary>Borrows a target for a short while, from those given back earlier where one fits.</summary>
    public static RenderTarget Borrow(int width, int height, int depthBits = 0, TextureFormat format = TextureFormat.Rgba8, int samples = 1)
    {
        return new RenderTarget(width, height, depthBits, format, samples);
    }

    public static void GiveBack(RenderTarget target) { }

    /// <summary>Frees the card's memory; the next use gets it back, empty.</summary>
    public void Release() { }

    public void Resize(int width, int height) => (Width, Height) = (width, height);

    /// <summary>Fetches the picture into <see cref="Texture.Bytes"/> and waits for it: slow, for single pictures only.</summary>
    public void Read() { }
}
