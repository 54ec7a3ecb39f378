using System.Text;

namespace Tidewick.Engine;

/// <summary>A file that holds many assets: its text, and where in it each of them stands.</summary>
internal sealed class Book(ReadOnlyMemory<byte> text, BookPart[] parts)
{
    private const char ByteOrderMark = '\uFEFF';

    public ReadOnlyMemory<byte> Text => text;
    public BookPart[] Parts => parts;

    /// <exception cref="SheetException">The text breaks the notation, as far as that can be seen.</exception>
    public static Book Read(string file)
    {
        byte[] bytes = File.ReadAllBytes(file);
        string text = Encoding.UTF8.GetString(bytes);
        int first = text is [ByteOrderMark, ..] ? 1 : 0;
        var parts = Sheet.Outline(text[first..]);
        // Places in the text become places in the file: letters outside ASCII take more than a byte.
        int at = first, place = Encoding.UTF8.GetByteCount(text.AsSpan(0, first));
        var found = new BookPart[parts.Count];
        for (int i = 0; i < found.Length; i++)
        {
            var (name, start, length, line) = parts[i];
            place += Encoding.UTF8.GetByteCount(text.AsSpan(at, first + start - at));
            int size = Encoding.UTF8.GetByteCount(text.AsSpan(first + start, length));
            found[i] = new(name, place, size, line);
            (at, place) = (first + start + length, place + size);
        }
        return new Book(bytes, found);
    }

    /// <exception cref="SheetException">The text breaks the notation.</exception>
    public Sheet Read(BookPart part) => Sheet.ParseValue(Encoding.UTF8.GetString(text.Span.Slice(part.Start, part.Length)), part.Line);
}

/// <summary>One value at the top of a text, by its name, and the line where it starts.</summary>
internal readonly record struct BookPart(string Name, int Start, int Length, int Line);
