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
        int width = picture.Width + (2 * Margin), height = picture.Height + (2 * Margin);
        if (!packer.TryPlace(width, height, out int x, out int y))
        {
            // Sprites made so far keep the old texture; new ones start another.
            Texture = NewTexture(Side);
            packer = new(Side, Side);
            if (!packer.TryPlace(width, height, out x, out y))
            {
                Log.Error($"A sprite of {picture.Width} x {picture.Height} pixels is too large: {Side - (2 * Margin)} is the most");
                return default;
            }
        }
        using var pixels = picture.PeekPixels();
        var from = pixels.GetPixelSpan<uint>();
        var to = System.Runtime.InteropServices.MemoryMarshal.Cast<byte, uint>(Texture.Bytes);
        for (int row = 0; row < height; row++)
        {
            int source = Math.Clamp(row - Margin, 0, picture.Height - 1) * picture.Width;
            var line = to.Slice(((y + height - 1 - row) * Texture.Width) + x, width);
            for (int column = 0; column < width; column++) line[column] = from[source + Math.Clamp(column - Margin, 0, picture.Width - 1)];
        }
        Texture.Apply(x, y, width, height);
        return new Rect(x + Margin, y + Margin, picture.Width, picture.Height);
    }

    private static Texture NewTexture(int side) => new(side, side) { Name = "Sprites", Wrap = TextureWrap.Clamp };
}
