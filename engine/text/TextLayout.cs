using System.Runtime.InteropServices;

namespace Tidewick.Engine;

public enum TextAlign { Left, Center, Right }

public enum TextRise { Top, Middle, Bottom }

/// <summary>One letter or inline picture and its place in a laid-out text.</summary>
internal struct Letter
{
    public FontFace? face;
    public Sprite? sprite;
    public ushort glyph;

    /// <summary>Its first character's number in the text as it was given, tags included.</summary>
    public int character;

    /// <summary>Way to the next letter, and the letter's own shift. In parts of the size until the text is laid out.</summary>
    public float advance;
    public Vector2 shift;

    /// <summary>The pen's place on the baseline.</summary>
    public Vector2 place;
    public float size;
    public Color color;
    public bool isBold, isBlank, endsLine, canBreakAfter;
}

/// <summary>How a whole text is set. Lengths are in the caller's unit.</summary>
internal struct TextFormat
{
    public Font? font;
    public float size;
    public Color color;
    public TextAlign align;
    public TextRise rise;

    /// <summary>How wide lines may be; 0 is no limit.</summary>
    public float room;

    /// <summary>How high the lines may be together in another language; 0 is as high as what is written.</summary>
    public float height;
    public bool readsTags;
    public float lineSpacing;

    /// <summary>It stands on a board, which was made for the words as they are written: in another language they take hardly more room.</summary>
    public bool keepsWidth;

    /// <summary>What is too long for the room and the height is set smaller.</summary>
    public bool shrinks;
}

/// <summary>Sets text in lines: fonts, tags, wrapping, alignment. Kept by its owner and used again, it makes no garbage.</summary>
/// <remarks>Places have their zero at the text's anchor: the edge, or the middle, that it is aligned to.</remarks>
internal sealed partial class TextLayout
{
    private const float MostWider = 1.15f, Smaller = 0.9f;
    private const int TriesToFit = 6, TriesForALine = 3;

    private readonly List<Letter> letters = [];
    private readonly List<Line> lines = [];
    private bool isWordCut;

    private readonly record struct Line(int First, int End, float Width, float Ascent, float Height);

    public ReadOnlySpan<Letter> Letters => CollectionsMarshal.AsSpan(letters);
    public int LineCount => lines.Count;

    /// <summary>The box around all lines; empty without text.</summary>
    public Rect Bounds { get; private set; }

    public void Lay(ReadOnlySpan<char> text, in TextFormat format)
    {
        string? words = null;
        var translated = format;
        if (format.readsTags && Wording.TryFind(text, out words)) translated.font = Wording.Font;
        if (format.shrinks)
        {
            TryFit(words ?? text, translated, TriesToFit, format.room, format.height, int.MaxValue);
            return;
        }
        if (words is null)
        {
            Set(text, in format);
            return;
        }
        if (!format.keepsWidth)
        {
            Set(words, in translated);
            return;
        }
        Set(text, in format);
        float mostWidth = format.room > 0 ? format.room : MathF.Max(Bounds.width * MostWider, Bounds.width + format.size);
        float mostHeight = MathF.Max(Bounds.height, format.height) + (format.size * 0.01f);
        // Rather a little smaller than with a word on a line of its own.
        if (!TryFit(words, translated, TriesForALine, mostWidth, float.PositiveInfinity, LineCount)) TryFit(words, translated, TriesToFit, mostWidth, mostHeight, int.MaxValue);
    }

    private bool TryFit(ReadOnlySpan<char> text, TextFormat format, int tries, float mostWidth, float mostHeight, int mostLines)
    {
        for (; ; format.size *= Smaller)
        {
            Set(text, in format);
            if (Bounds.width <= mostWidth && Bounds.height <= mostHeight && LineCount <= mostLines && !isWordCut) return true;
            if (tries-- == 0) return false;
        }
    }

    private void Set(ReadOnlySpan<char> text, in TextFormat format)
    {
        letters.Clear();
        lines.Clear();
        isWordCut = false;
        Bounds = default;
        if (format.font == null || format.font.FaceCount == 0) return;

        Read(text, in format);
        Break(format.room, format.lineSpacing);
        Align(in format);
    }

    /// <summary>Cuts the letters into lines.</summary>
    private void Break(float room, float spacing)
    {
        int first = 0, breakAfter = -1;
        float width = 0, widthAtBreak = 0;
        for (int i = 0; i < letters.Count; i++)
        {
            ref readonly var letter = ref Letters[i];
            if (letter.endsLine)
            {
                EndLine(i + 1, width);
                continue;
            }
            if (room > 0 && width + letter.advance > room * 1.0001f && !letter.isBlank && i > first)
            {
                // A word longer than a line is cut anywhere.
                if (breakAfter < first) (breakAfter, widthAtBreak, isWordCut) = (i - 1, width, true);
                i = breakAfter;
                EndLine(breakAfter + 1, widthAtBreak);
                continue;
            }
            width += letter.advance;
            if (!letter.canBreakAfter) continue;

            breakAfter = i;
            // Blanks at the end of a line take no room.
            widthAtBreak = letter.isBlank ? width - letter.advance : width;
        }
        if (first < letters.Count || (first > 0 && Letters[^1].endsLine)) EndLine(letters.Count, width);

        void EndLine(int end, float lineWidth)
        {
            // An empty last line is as high as the break before it.
            float size = end > first ? 0 : Letters[^1].size;
            for (int i = first; i < end; i++) size = MathF.Max(size, Letters[i].size);
            float height = size * Font.LineHeight * spacing;
            // More room between lines goes above them.
            lines.Add(new Line(first, end, lineWidth, height - (size * (Font.LineHeight - Font.Ascent)), height));
            first = end;
            width = 0;
        }
    }

    private void Align(in TextFormat format)
    {
        float height = 0, widest = 0;
        foreach (var line in lines) (height, widest) = (height + line.Height, MathF.Max(widest, line.Width));
        float top = format.rise switch { TextRise.Top => 0, TextRise.Middle => height * 0.5f, _ => height }, y = top;
        foreach (var line in lines)
        {
            float x = Left(line.Width, format.align);
            foreach (ref var letter in CollectionsMarshal.AsSpan(letters)[line.First..line.End])
            {
                letter.place = new(x, y - line.Ascent);
                x += letter.advance;
            }
            y -= line.Height;
        }
        Bounds = new Rect(Left(widest, format.align), top - height, widest, height);

        static float Left(float width, TextAlign align) => align switch { TextAlign.Left => 0, TextAlign.Center => width * -0.5f, _ => -width };
    }
}
