using System.Buffers;
using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;

namespace Tidewick.Engine;

/// <summary>One value of a content file: a word or number, a list, or a map of named values.</summary>
/// <remarks>
/// The notation of all files under content/: like JSON, but words and names need no quotes, commas are optional,
/// numbers may start with a point, <c>//</c> starts a comment, and the outer braces of a file are left out.
/// <code>
/// Mug: { from: Items/Mug, at: [.3 .75 .7], turn: -35 }
/// </code>
/// A name may stand twice in a map; the order of names is kept.
/// </remarks>
public sealed class Sheet
{
    private static readonly Sheet[] NoItems = [];
    private static readonly KeyValuePair<string, Sheet>[] NoEntries = [];

    /// <summary>A text, the items of a list or the entries of a map: one place for all three, since there are hundreds of thousands of sheets.</summary>
    private readonly object content;

    private Sheet(object content, int line) => (this.content, Line) = (content, line);

    /// <summary>A map made by code.</summary>
    public static Sheet Map(IEnumerable<KeyValuePair<string, Sheet>> entries, int line = 0) => new(entries.ToArray(), line);
    public static Sheet List(IEnumerable<Sheet> items, int line = 0) => new(items.ToArray(), line);
    public static Sheet Word(string text, int line = 0, bool quoted = false) => new(text, line) { IsQuoted = quoted };

    /// <summary>Where the value starts in its file, from 1.</summary>
    public int Line { get; }
    public bool IsQuoted { get; private init; }
    public bool IsMap => content is KeyValuePair<string, Sheet>[];
    public bool IsList => content is Sheet[];

    /// <summary>The word, text or number as written; empty for lists and maps.</summary>
    public string Text => content as string ?? "";
    public IReadOnlyList<Sheet> Items => content as Sheet[] ?? NoItems;
    public IReadOnlyList<KeyValuePair<string, Sheet>> Entries => content as KeyValuePair<string, Sheet>[] ?? NoEntries;

    /// <summary>The value of a name in a map; null when it isn't there.</summary>
    public Sheet? this[string name]
    {
        get
        {
            foreach (var (key, value) in Entries)
                if (key == name) return value;
            return null;
        }
    }

    public bool TryNumber(out float number) => float.TryParse(Text, NumberStyles.Float, CultureInfo.InvariantCulture, out number);

    /// <summary>The number, or a fault that says where it is missing.</summary>
    public float Number => TryNumber(out float n) ? n : throw new SheetException(Line, $"'{this}' is not a number");

    public override string ToString() =>
        IsMap ? $"{{{string.Join(' ', Entries.Select(e => $"{e.Key}: {e.Value}"))}}}" : IsList ? $"[{string.Join(' ', Items)}]" : Text;

    /// <summary>Reads a file's text: a map, with or without its outer braces.</summary>
    /// <exception cref="SheetException">The text breaks the notation.</exception>
    public static Sheet Parse(string text) => new Reader(text).File();

    /// <summary>Reads one value, which starts in this line of its file.</summary>
    /// <exception cref="SheetException">The text breaks the notation.</exception>
    internal static Sheet ParseValue(string text, int line) => new Reader(text, line).Value();

    /// <summary>The names that a file's text has at its top, and where the value of each stands.</summary>
    /// <exception cref="SheetException">The text breaks the notation, as far as that can be seen.</exception>
    internal static List<BookPart> Outline(string text) => new Reader(text).Outline();

    private sealed class Reader(string text, int line = 1)
    {
        /// <summary>Lists and maps within each other. No file needs more, and endless ones would end the program.</summary>
        private const int MostLevels = 200;

        private static readonly SearchValues<char> Marks = SearchValues.Create("{}[]\"/\n");

        /// <summary>Words that were read lately, by their letters: the same few thousand make up
        /// nearly all content. Threads may overwrite each other's.</summary>
        private static readonly string?[] Words = new string[1 << 13];

        // What has been read of the lists and maps that are still open, the innermost last.
        private readonly List<Sheet> items = [];
        private readonly List<KeyValuePair<string, Sheet>> entries = [];
        private int at, depth;

        public Sheet File()
        {
            Skip();
            bool braces = Peek == '{';
            if (braces) at++;
            var file = new Sheet(Entries(braces ? '}' : '\0'), 1);
            Skip();
            return at >= text.Length ? file : throw Fault($"'{Peek}' stands after the end");
        }

        public List<BookPart> Outline()
        {
            var outline = new List<BookPart>();
            Skip();
            bool braces = Peek == '{';
            if (braces) at++;
            while (!Ends(braces ? '}' : '\0'))
            {
                string name = Name();
                Skip();
                var (start, startLine) = (at, line);
                Pass();
                outline.Add(new(name, start, at - start, startLine));
            }
            return outline;
        }

        /// <summary>Goes to the end of a value without reading it, from one mark to the next: all content is passed over this way.</summary>
        private void Pass()
        {
            int depth = 0;
            do
            {
                int way = depth == 0 ? 0 : text.AsSpan(at).IndexOfAny(Marks);
                at = way < 0 ? text.Length : at + way;
                switch (Peek)
                {
                    case '{' or '[':
                        depth++;
                        at++;
                        break;
                    case '}' or ']' when depth > 0:
                        depth--;
                        at++;
                        break;
                    case '"':
                        PassQuoted();
                        break;
                    case '\n':
                        line++;
                        at++;
                        break;
                    case '/' when depth > 0:
                        if (IsBare(text[at - 1])) at++; // in the middle of a word
                        else if (at + 1 < text.Length && text[at + 1] == '/') Skip();
                        else at++;
                        break;
                    default:
                        PassBare();
                        break;
                }
            }
            while (depth > 0);
        }

        private void PassQuoted()
        {
            int start = line;
            for (at++; Peek != '"'; at++)
            {
                if (Peek == '\\') at++;
                if (at >= text.Length) throw new SheetException(start, "a closing quote is missing");
                if (text[at] == '\n') line++;
            }
            at++;
        }

        private char Peek => at < text.Length ? text[at] : '\0';

        public Sheet Value()
        {
            Skip();
            int start = line;
            switch (Peek)
            {
                case '{' or '[' when depth == MostLevels:
                    throw Fault($"more than {MostLevels} levels are open");
                case '{':
                    at++;
                    depth++;
                    var map = Entries('}');
                    depth--;
                    return new Sheet(map, start);
                case '[':
                    at++;
                    depth++;
                    int first = items.Count;
                    while (!Ends(']')) items.Add(Value());
                    depth--;
                    return new Sheet(TakeFrom(items, first), start);
                case '"':
                    return Sheet.Word(Quoted(), start, quoted: true);
                default:
                    return Sheet.Word(Bare(), start);
            }
        }

        private KeyValuePair<string, Sheet>[] Entries(char end)
        {
            int first = entries.Count;
            while (!Ends(end))
            {
                string name = Name();
                entries.Add(new(name, Value()));
            }
            return TakeFrom(entries, first);
        }

        private static T[] TakeFrom<T>(List<T> open, int first)
        {
            T[] taken = CollectionsMarshal.AsSpan(open)[first..].ToArray();
            open.RemoveRange(first, taken.Length);
            return taken;
        }

        private string Name()
        {
            string name = Peek == '"' ? Quoted() : Bare();
            Skip();
            if (Peek != ':') throw Fault($"a colon is missing after '{name}'");

            at++;
            return name;
        }

        private bool Ends(char end)
        {
            Skip();
            if (at >= text.Length) return end == '\0' ? true : throw Fault($"'{end}' is missing at the end");
            if (Peek != end) return false;

            at++;
            return true;
        }

        private string Bare()
        {
            int start = at;
            PassBare();
            var word = text.AsSpan(start, at - start);
            uint sum = (uint)word.Length;
            foreach (char letter in word) sum = (sum * 31) + letter;
            ref string? known = ref Words[(sum ^ (sum >> 13)) % Words.Length];
            return known is { } same && word.SequenceEqual(same) ? same : known = word.ToString();
        }

        private void PassBare()
        {
            int start = at;
            while (at < text.Length && IsBare(text[at])) at++;
            if (at == start) throw Fault(at < text.Length ? $"'{Peek}' can't stand here" : "a value is missing at the end");
        }

        private static bool IsBare(char letter) => !char.IsWhiteSpace(letter) && letter is not ('{' or '}' or '[' or ']' or ':' or ',' or '"');

        private string Quoted()
        {
            int start = line;
            var result = new StringBuilder();
            for (at++; Peek != '"'; at++)
            {
                if (at >= text.Length) throw new SheetException(start, "a closing quote is missing");
                if (Peek == '\n') line++;
                if (Peek != '\\')
                {
                    result.Append(Peek);
                    continue;
                }
                at++;
                if (Peek == 'u')
                {
                    if (at + 5 > text.Length || !int.TryParse(text.AsSpan(at + 1, 4), NumberStyles.HexNumber, CultureInfo.InvariantCulture, out int code))
                        throw Fault(@"\u needs four hexadecimal digits");
                    result.Append((char)code);
                    at += 4;
                    continue;
                }
                result.Append(Peek switch { 'n' => '\n', 't' => '\t', '"' or '\\' or '/' => Peek, _ => throw Fault($@"\{Peek} means nothing") });
            }
            at++;
            return result.ToString();
        }

        private void Skip()
        {
            for (; at < text.Length; at++)
            {
                if (text[at] == '\n') line++;
                else if (text[at] == '/' && at + 1 < text.Length && text[at + 1] == '/')
                {
                    while (at + 1 < text.Length && text[at + 1] != '\n') at++;
                }
                else if (!char.IsWhiteSpace(text[at]) && text[at] != ',') return;
            }
        }

        private SheetException Fault(string message) => new(line, message);
    }
}

/// <summary>A content file that can't be read, or a value in it that doesn't fit.</summary>
public sealed class SheetException(int line, string message) : Exception(message)
{
    public int Line { get; } = line;
}
