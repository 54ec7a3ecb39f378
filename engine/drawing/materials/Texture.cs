using SkiaSharp;

namespace Tidewick.Engine;

public enum TextureFormat
{
    /// <summary>Red, green, blue, alpha, a byte each.</summary>
    Rgba8,

    /// <summary>One byte a pixel.</summary>
    R8,

    /// <summary>Four floats a pixel.</summary>
    RgbaFloat,

    /// <summary>One float a pixel, for measures.</summary>
    RFloat,
}

public enum TextureFilter { Nearest, Linear }

public enum TextureWrap { Repeat, Clamp }

/// <summary>A picture for surfaces. Its rows run from the bottom up, everywhere: in memory, in shaders and in read-backs.</summary>
public class Texture : Asset
{
    private const int MostPixelsRead = 1 << 25; // 128 MB

    private readonly Func<byte[]>? paint;
    private byte[]? bytes;

    public Texture(int width, int height, TextureFormat format = TextureFormat.Rgba8, bool hasMipmaps = true)
    {
        (Width, Height, Format, HasMipmaps) = (Math.Max(width, 1), Math.Max(height, 1), format, hasMipmaps);
    }

    /// <summary>Of pixels that nobody else needs: it keeps them instead of a copy. Red, green, blue, alpha, a byte each.</summary>
    public Texture(int width, int height, byte[] pixels) : this(width, height) => bytes = pixels;

    /// <summary>One that is painted when somebody first looks at it.</summary>
    internal Texture(int width, int height, Func<byte[]> paint) : this(width, height) => this.paint = paint;

    public int Width { get; private set; }
    public int Height { get; private set; }
    public TextureFormat Format { get; }

    /// <summary>Smaller copies, for a calm picture from afar.</summary>
    public bool HasMipmaps { get; }
    public TextureFilter Filter { get; set; } = TextureFilter.Linear;

    /// <summary>Below 0 takes the larger copy earlier: sharper, and less calm.</summary>
    public float MipmapBias { get; set; }
    public TextureWrap Wrap { get; set; } = TextureWrap.Repeat;

    /// <summary>The pixels in memory. After writing to them call <see cref="Apply()"/>.</summary>
    public Span<byte> Bytes => bytes ??= paint?.Invoke() ?? new byte[Width * Height * BytesPerPixel];

    public int BytesPerPixel => Format switch { TextureFormat.R8 => 1, TextureFormat.RgbaFloat => 16, _ => 4 };

    /// <summary>It is painted, or somebody has asked for <see cref="Bytes"/> and may have written there.</summary>
    internal bool HasPixels => bytes is not null || paint is not null;

    internal int Version { get; private set; } = 1;

    /// <summary>The copy on the graphics card.</summary>
    internal CardTexture? CardCopy { get; set; }

    /// <summary>What changed since the card took its copy, in pixels from the lower left corner.</summary>
    internal (int Left, int Bottom, int Right, int Top) ChangedArea { get; set; }

    /// <summary>Shows what was written to <see cref="Bytes"/>.</summary>
    public void Apply() => Apply(0, 0, Width, Height);

    /// <summary>Sends only a part to the card, which spares it the rest.</summary>
    public void Apply(int left, int bottom, int width, int height)
    {
        var (l, b, r, t) = ChangedArea;
        ChangedArea = r == 0 ? (left, bottom, left + width, bottom + height)
            : (Math.Min(l, left), Math.Min(b, bottom), Math.Max(r, left + width), Math.Max(t, bottom + height));
        Version++;
    }

    public Color GetPixel(int x, int y)
    {
        (x, y) = (Math.Clamp(x, 0, Width - 1), Math.Clamp(y, 0, Height - 1));
        var pixel = Bytes.Slice(((y * Width) + x) * BytesPerPixel, BytesPerPixel);
        if (Format == TextureFormat.R8) return new Color(pixel[0] / 255f, 0, 0);
        if (Format == TextureFormat.Rgba8) return new Color(pixel[0] / 255f, pixel[1] / 255f, pixel[2] / 255f, pixel[3] / 255f);

        if (Format == TextureFormat.RFloat) return new Color(BitConverter.ToSingle(pixel), 0, 0);

        return new Color(BitConverter.ToSingle(pixel), BitConverter.ToSingle(pixel[4..]), BitConverter.ToSingle(pixel[8..]), BitConverter.ToSingle(pixel[12..]));
    }

    /// <summary>Reads a PNG (or JPEG) file's content. One of a few kilobytes can promise gigabytes: nothing that large belongs to the game.</summary>
    public static Texture? FromPng(ReadOnlySpan<byte> file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        using var bitmap = codec is null || (long)codec.Info.Width * codec.Info.Height > MostPixelsRead
            ? null
            : SKBitmap.Decode(codec, new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        if (bitmap is null)
        {
            Log.Error("This is no picture that can be read");
            return null;
        }
        return FromBitmap(bitmap);
    }

    /// <summary>Four bytes a pixel, red first.</summary>
    internal static Texture FromBitmap(SKBitmap bitmap)
    {
        var texture = new Texture(bitmap.Width, bitmap.Height);
        CopyFlipped(bitmap.GetPixelSpan(), texture.Bytes, bitmap.Width * 4);
        return texture;
    }

    /// <summary>The picture in memory as the content of a PNG file.</summary>
    public byte[] ToPng()
    {
        var upright = new byte[Bytes.Length];
        CopyFlipped(Bytes, upright, Width * BytesPerPixel);
        var type = Format switch { TextureFormat.R8 => SKColorType.Gray8, TextureFormat.Rgba8 => SKColorType.Rgba8888, _ => SKColorType.RgbaF32 };
        using var image = SKImage.FromPixelCopy(new SKImageInfo(Width, Height, type, SKAlphaType.Unpremul), upright);
        using var png = image.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }

    /// <summary>A byte each: smaller copies of it can be made here.</summary>
    internal bool HasByteChannels => Format is TextureFormat.R8 or TextureFormat.Rgba8;

    private protected void SetSize(int width, int height)
    {
        (Width, Height) = (Math.Max(width, 1), Math.Max(height, 1));
        bytes = null;
    }

    protected internal override void OnDestroyed() => CardCopy?.Dispose();

    /// <summary>Turns rows from the bottom up into rows from the top down, or back.</summary>
    internal static void CopyFlipped(ReadOnlySpan<byte> from, Span<byte> to, int rowLength)
    {
        for (int row = 0; row * rowLength < from.Length; row++)
            from.Slice(row * rowLength, rowLength).CopyTo(to[(to.Length - ((row + 1) * rowLength))..]);
    }
}
