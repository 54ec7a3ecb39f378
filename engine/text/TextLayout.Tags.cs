/*
 * Turns a text with tags into the list of letters that the line breaking and alignment then work
 * on. Read walks the text and, at each tag, line break and the end, hands the stretch before it to
 * Shape, which splits it by font face and scales the results. Open tags form a stack of styles
 * whose last entry holds for the text that follows. The list of letters is only added to here, so
 * it must be cleared before Read, and the format must have a font.
 */
using System.Globalization;
using System.Text;

namespace Tidewick.Engine;

// From characters to letters: tags, faces and where a line may end.
internal sealed partial class TextLayout
{
    /// <summary>No line starts with these, or ends with those.</summary>
    private const string NeverFirst = "、。，．・：；！？」』）】〕》〉”’ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ…,.!?:;)]}%", NeverLast = "「『（【〔《〈“‘([{$";

    private readonly List<Style> styles = [];

    // A picture that a tag asked for, kept until the text before it is shaped.
    private Letter? spriteTag;

    /// <summary>What tags change, and the tag that brought it in.</summary>
    private record struct Style(Tag Tag, float Size, Color Color, bool IsBold, float Rise, float Spacing);

    private enum Tag { None, Size, Color, Bold, Sprite, Rise, Spacing }

    private void Read(ReadOnlySpan<char> text, in TextFormat format)
    {
        styles.Clear();
        // The text's own style stays at the bottom: closing tags never remove it, so there is
        // always a current style.
        styles.Add(new Style(Tag.None, format.size, format.color, false, 0, 0));
        int start = 0;
        // Runs one step past the last character, so that the final stretch is shaped too.
        for (int i = 0; i <= text.Length; i++)
        {
            int tagLength = 0;
            bool isEnd = i == text.Length, isBreak = !isEnd && text[i] == '\n';
            if (!isEnd && !isBreak && !(format.readsTags && text[i] == '<')) continue;

            // Copied before TryTag changes the stack, because the stretch up to here still has the
            // old style.
            var before = styles[^1];
            // What is no tag stays in the current stretch and is shown with it.
            if (!isEnd && !isBreak && !TryTag(text[i..], i, in format, out tagLength)) continue;

            Shape(text, start, i, format.font!, in before);
            // A break is a letter without width; its size gives height to a line that holds
            // nothing else.
            if (isBreak) letters.Add(new Letter { character = i, size = before.Size, endsLine = true, isBlank = true });
            if (spriteTag is { } picture)
            {
                letters.Add(picture);
                spriteTag = null;
            }
            // Goes on behind the tag or the one character of a break. In "a<b>c" the tag at 1 is 3
            // long: start becomes 4, and the loop's own step brings i there from 3.
            start = i + Math.Max(tagLength, 1);
            i = start - 1;
        }
    }

    /// <summary>Adds a stretch of text in one style, face by face.</summary>
    private void Shape(ReadOnlySpan<char> text, int start, int end, Font font, in Style style)
    {
        while (start < end)
        {
            var face = FaceAt(text, start, font, out int length);
            int stop = start + length;
            while (stop < end && ReferenceEquals(FaceAt(text, stop, font, out length), face)) stop += length;
            int first = letters.Count;
            // Given the start, the face numbers characters within the whole text, which the
            // lookups below rely on.
            face!.Shape(text[start..stop], start, letters);
            for (int i = first; i < letters.Count; i++)
            {
                var letter = letters[i];
                char c = text[letter.character];
                letter.size = style.Size;
                letter.color = style.Color;
                letter.isBold = style.IsBold;
                // Boldness grows with the size, spacing does not: an advance of 0.5 at size 2 with
                // spacing 0.1 gives 1.1.
                letter.advance = ((letter.advance + (style.IsBold ? FlatMesh.Boldness : 0)) * style.Size) + style.Spacing;
                letter.shift = (letter.shift * style.Size) + new Vector2(0, style.Rise);
                letter.isBlank = c is ' ' or '\u3000' || char.IsControl(c);
                // A tab is as wide as the type's size; other control characters take no room.
                if (char.IsControl(c)) letter.advance = c == '\t' ? style.Size : 0;
                letter.canBreakAfter = CanBreakAfter(text, letter.character);
                letters[i] = letter;
            }
            start = stop;
        }
    }

    private static FontFace? FaceAt(ReadOnlySpan<char> text, int at, Font font, out int length)
    {
        Rune.DecodeFromUtf16(text[at..], out var rune, out length);
        return font.FaceFor(rune.Value);
    }

    private static bool CanBreakAfter(ReadOnlySpan<char> text, int at)
    {
        char c = text[at], next = at + 1 < text.Length ? text[at + 1] : '\n';
        // Asked before the forbidden characters, so a blank or dash allows a break whatever
        // follows.
        if (c is ' ' or '\u3000' or '-' or '\u2013' or '\u2014') return true;
        if (NeverFirst.Contains(next) || NeverLast.Contains(c)) return false;

        // Japanese and Chinese run without blanks; Korean has them.
        return IsIdeograph(c) || IsIdeograph(next);
    }

    private static bool IsIdeograph(char c) =>
        c is (>= '\u3000' and < '\u3130') or (>= '\u3400' and < '\uA000') or (>= '\uF900' and < '\uFB00') or (>= '\uFF00' and < '\uFFF0');

    /// <summary>Reads a tag, if this is one: <c>&lt;size=3&gt;</c>, <c>&lt;color=red&gt;</c>,
    /// <c>&lt;/b&gt;</c>. Everything else is shown as it stands.</summary>
    private bool TryTag(ReadOnlySpan<char> text, int character, in TextFormat format, out int length)
    {
        // Without a '>' this is 0, and "<>" gives 2; both are refused below, so there is at least
        // one character inside.
        length = text.IndexOf('>') + 1;
        if (length < 3) return false;

        var inside = text[1..(length - 1)];
        bool closes = inside[0] == '/';
        int equals = inside.IndexOf('=');
        var name = closes ? inside[1..] : equals >= 0 ? inside[..equals] : inside;
        var value = equals >= 0 ? inside[(equals + 1)..] : default;
        // Handles a blank before the equals sign: "sprite name=star" is first cut to "sprite
        // name", then becomes the name "sprite" with the value "name=star".
        if (name.IndexOf(' ') is > 0 and var blank)
        {
            name = name[..blank];
            value = inside[(blank + 1)..];
        }
        var tag = name switch
        {
            "size" => Tag.Size,
            "color" => Tag.Color,
            "b" => Tag.Bold,
            "sprite" => Tag.Sprite,
            "voffset" => Tag.Rise,
            "cspace" => Tag.Spacing,
            _ => Tag.None,
        };
        if (tag == Tag.None) return false;

        if (closes)
        {
            // Finds the innermost open tag of this kind and drops it with all opened after it, so
            // </b> also ends a size begun within the bold. A closing tag that matches nothing is
            // swallowed without effect.
            int opened = styles.Count - 1;
            while (opened > 0 && styles[opened].Tag != tag) opened--;
            if (opened > 0) styles.RemoveRange(opened, styles.Count - opened);
            return true;
        }
        // Starts from the current style, so nested tags add up. A value that can't be read falls
        // to the default case, and the tag is shown as text.
        var style = styles[^1] with { Tag = tag };
        switch (tag)
        {
            case Tag.Bold:
                style.IsBold = true;
                break;
            case Tag.Size when TryLength(value, style.Size, format.size, out float size):
                style.Size = size;
                break;
            case Tag.Rise when TryLength(value, style.Size, format.size, out float rise):
                style.Rise = rise;
                break;
            case Tag.Spacing when TryLength(value, style.Size, format.size, out float spacing):
                style.Spacing = spacing;
                break;
            case Tag.Color when TextColors.TryRead(value.Trim('"'), out var color):
                // A text that is half transparent keeps its tagged colours so too: 0.5 in the tag
                // and 0.5 in the format give 0.25.
                color.a *= format.color.a;
                style.Color = color;
                break;
            case Tag.Sprite when FindSprite(value) is { } sprite:
                // As high as the type and in the sprite's own proportions: 64 by 32 at size 2
                // becomes 4 wide. The lower limit prevents a division by zero.
                float height = style.Size, width = height * sprite.Size.x / MathF.Max(sprite.Size.y, 1e-6f);
                bool isTinted = value.Contains("tint=1", StringComparison.Ordinal);
                spriteTag = new Letter
                {
                    sprite = sprite, character = character, size = style.Size, advance = width, canBreakAfter = true,
                    color = isTinted ? style.Color : new Color(1, 1, 1, style.Color.a),
                };
                // A picture has no closing tag, so it leaves the stack as it is.
                return true;
            default:
                return false;
        }
        styles.Add(style);
        return true;
    }

    /// <summary>A length: plain, in parts of the size (em), or in percent of the whole text's size.</summary>
    private static bool TryLength(ReadOnlySpan<char> text, float current, float whole, out float length)
    {
        text = text.Trim('"');
        // With a current size of 2, "1.5em" is 3; with a whole size of 4, "50%" is 2.
        float factor = text.EndsWith("em") ? current : text.EndsWith("%") ? whole * 0.01f : 1f;
        bool isNumber = float.TryParse(text.TrimEnd("em%"), NumberStyles.Float, CultureInfo.InvariantCulture, out length);
        length *= factor;
        return isNumber;
    }

    /// <summary>Written <c>"Sheet" index=8</c> or <c>name</c>.</summary>
    private static Sprite? FindSprite(ReadOnlySpan<char> value)
    {
        // A plain word sets the path, index and name add a part to it: "Sheet" index=8 becomes
        // Sheet/8. Other words with an equals sign, such as tint=1, are passed over.
        string path = "";
        foreach (var range in value.Split(' '))
        {
            var word = value[range];
            if (word.StartsWith("index=")) path += $"/{word[6..]}";
            else if (word.StartsWith("name=")) path += $"/{word[5..].Trim('"')}";
            else if (!word.Contains('=')) path = word.Trim('"').ToString();
        }
        // With a name alone the path begins with a slash, which is taken off: name=star loads
        // "star".
        return Assets.Load<Sprite>(path.TrimStart('/'));
    }
}
