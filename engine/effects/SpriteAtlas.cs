using SkiaSharp;

namespace Tidewick.Engine;

/// <summary>The texture that all sprites of content files share, so that whole panels and many effects are drawn in one go.</summary>
internal static class SpriteAtlas
{
    /// <summary>The side of the first picture, which has room for all that a guest sees at first, and of those that follow.</summary>
    private const int FirstSide = 1024, Side = 2048;

    /// <summary>Pixels around each picture that repeat its edge: what lies beyond stays out of its smaller copies.</summary>
    private const int Margin = 4;

    private static ShelfPacker packer = new(FirstSide, FirstSide);

    public static Texture Texture { get; private set; } = NewTexture(FirstSide);

    /// <summary>Copies a picture in and says where it lies.</summary>
    public static Rect Add(SKBitmap picture)
    {
        int innerWidth = picture.Width, innerHeight = picture.Height, width = innerWidth + (2 * Margin), height = innerHeight + (2 * Margin);
        if (!packer.TryPlace(width, height, out int x, out int y))
        {
            // Sprites made so far keep the old texture; new ones start another.
            Texture = NewTexture(Side);
            packer = new(Side, Side);
            if (!packer.TryPlace(width, height, out x, out y))
            {
                Log.Error($"A sprite of {innerWidth} x {innerHeight} pixels is too large: {Side - (2 * Margin)} is the most");
                return default;
            }
        }
        using var pixels = picture.PeekPixels();
        var from = pixels.GetPixelSpan<uint>();
        var to = System.Runtime.InteropServices.MemoryMarshal.Cast<byte, uint>(Texture.Bytes);
        for (int row = 0; row < height; row++)
        {
            var source = from.Slice(Math.Clamp(row - Margin, 0, innerHeight - 1) * innerWidth, innerWidth);
            var line = to.Slice(((y + height - 1 - row) * Texture.Width) + x, width);
            line[..Margin].Fill(source[0]);
            source.CopyTo(line[Margin..]);
            line[^Margin..].Fill(source[^1]);
        }
        Texture.Apply(x, y, width, height);
        return new Rect(x + Margin, y + Margin, innerWidth, innerHeight);
    }

    private static Texture NewTexture(int side) => new(side, side) { Name = "Sprites", Wrap = TextureWrap.Clamp };
}
