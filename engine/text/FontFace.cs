using System.Collections.Concurrent;
using HarfBuzzSharp;
using SkiaSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Tidewick.Engine;

/// <summary>One font file: which letters it has, how they stand next to each other, and their outlines.</summary>
internal sealed class FontFace
{
    private static readonly ConcurrentDictionary<string, Lazy<FontFace?>> Open = [];
    private static readonly Feature[] NoFeatures = [];
    private static readonly Buffer Shaping = new();

    /// <summary>A face of so many letters draws Chinese characters, whose pictures must be smaller to find room together.</summary>
    private const int ManyLetters = 2000;

    private readonly SKData data; // the shaper reads on in it
    private readonly HarfBuzzSharp.Font shaper;
    private readonly SKFont outlines;
    private readonly float unit;

    private FontFace(SKData data, SKTypeface typeface)
    {
        this.data = data;
        using var blob = new Blob(data.Data, (int)data.Size, MemoryMode.ReadOnly);
        var face = new HarfBuzzSharp.Face(blob, 0);
        shaper = new HarfBuzzSharp.Font(face);
        shaper.SetFunctionsOpenType();
        unit = 1f / face.UnitsPerEm;
        PixelsPerEm = face.GlyphCount < ManyLetters ? 96 : 48;
        outlines = new SKFont(typeface, PixelsPerEm) { Hinting = SKFontHinting.None, Subpixel = true, LinearMetrics = true };
    }

    /// <summary>How finely its letters are painted.</summary>
    public int PixelsPerEm { get; }

    /// <summary>The face in a file, opened once; null for a file that is no font.</summary>
    public static FontFace? Load(string file) => Open.GetOrAdd(file, static file => new(() =>
    {
        // The system shows the file as memory: what nobody reads of it takes none.
        if (SKData.Create(file) is { } data && SKTypeface.FromData(data) is { } typeface) return new FontFace(data, typeface);

        Log.Error($"'{file}' is no font that can be read");
        return null;
    })).Value;

    public bool Has(int character) => shaper.TryGetNominalGlyph(character, out _);

    /// <summary>Adds the letters of a text that this face has, one after another on a line. Lengths are parts of the type's size.</summary>
    /// <param name="text">May end in the middle of a longer text, but not of a word.</param>
    /// <param name="firstCharacter">Where the text starts in the whole.</param>
    /// <param name="into">Takes the letters.</param>
    public void Shape(ReadOnlySpan<char> text, int firstCharacter, List<Letter> into)
    {
        Shaping.ClearContents();
        Shaping.AddUtf16(text);
        Shaping.GuessSegmentProperties();
        Shaping.Direction = Direction.LeftToRight;
        shaper.Shape(Shaping, NoFeatures);
        var glyphs = Shaping.GetGlyphInfoSpan();
        var places = Shaping.GetGlyphPositionSpan();
        for (int i = 0; i < glyphs.Length; i++)
        {
            into.Add(new Letter
            {
                face = this,
                glyph = (ushort)glyphs[i].Codepoint,
                character = firstCharacter + (int)glyphs[i].Cluster,
                advance = places[i].XAdvance * unit,
                shift = new(places[i].XOffset * unit, places[i].YOffset * unit),
            });
        }
    }

    /// <summary>In pixels of the atlas, y down; null for a blank.</summary>
    public SKPath? Outline(ushort glyph)
    {
        var path = outlines.GetGlyphPath(glyph);
        if (path is { IsEmpty: false }) return path;

        path?.Dispose();
        return null;
    }
}
