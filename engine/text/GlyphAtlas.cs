using SkiaSharp;

namespace Tidewick.Engine;

/// <summary>Where a letter's picture is, and the rectangle it fills around the pen, in parts of the type's size.</summary>
internal readonly record struct GlyphPicture(Rect Uv, Rect Place);

/// <summary>All letters on one texture, each painted when it is first used.</summary>
/// <remarks>
/// A pixel tells how far it is from the letter's edge. So the edge is sharp however near one comes,
/// and moving it outwards makes the letter bolder.
/// </remarks>
internal static class GlyphAtlas
{
    /// <summary>Pixels from the edge to where the field of distances ends, on either side. The shader knows it too.</summary>
    public const int Reach = 6;

    private const int Side = 2048;

    private static readonly Dictionary<(FontFace, ushort), GlyphPicture> Pictures = [];
    private static readonly ShelfPacker Packer = new(Side, Side);
    private static readonly DistanceField Field = new();
    private static float[] distances = [];

    // Any material can show letters.
    static GlyphAtlas() => Shader.Globals.SetTexture("_Letters", Texture);

    public static Texture Texture { get; } = new(Side, Side, TextureFormat.R8) { Name = "Letters", Wrap = TextureWrap.Clamp };

    /// <summary>Grows when the atlas was full and has started anew: pictures handed out before are gone.</summary>
    public static int Version { get; private set; }

    public static GlyphPicture Get(FontFace face, ushort glyph)
    {
        if (!Pictures.TryGetValue((face, glyph), out var picture)) Pictures[(face, glyph)] = picture = Paint(face, glyph);
        return picture;
    }

    private static GlyphPicture Paint(FontFace face, ushort glyph)
    {
        using var outline = face.Outline(glyph);
        if (outline is null) return default;

        var box = outline.TightBounds;
        int left = (int)MathF.Floor(box.Left) - Reach, top = (int)MathF.Floor(box.Top) - Reach;
        int width = (int)MathF.Ceiling(box.Right) + Reach - left, height = (int)MathF.Ceiling(box.Bottom) + Reach - top;
        if (!Packer.TryPlace(width, height, out int x, out int y))
        {
            Clear();
            if (!Packer.TryPlace(width, height, out x, out y)) return default;
        }

        if (distances.Length < width * height) distances = new float[width * height];
        Field.Measure(outline, SKRectI.Create(left, top, width, height), Reach, distances);
        for (int row = 0; row < height; row++)
        {
            // The texture's rows run upwards.
            var line = Texture.Bytes.Slice(((y + height - 1 - row) * Side) + x, width);
            for (int column = 0; column < width; column++)
                line[column] = (byte)Math.Clamp(MathF.Round(127.5f + (distances[(row * width) + column] * 127.5f / Reach)), 0, 255);
        }
        Texture.Apply(x, y, width, height);
        float em = 1f / face.PixelsPerEm;
        const float side = 1f / Side;
        return new GlyphPicture(new Rect(x * side, y * side, width * side, height * side), new Rect(left * em, -(top + height) * em, width * em, height * em));
    }

    private static void Clear()
    {
        Version++;
        Pictures.Clear();
        Packer.Clear();
        Texture.Bytes.Clear();
    }
}
