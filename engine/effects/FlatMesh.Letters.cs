/*
 * Adds at most one quad for each letter to the lists that Quad fills, from the letter's own sprite
 * or its glyph in the atlas; the mesh shows them only after ClosePart and Finish.
 */
namespace Tidewick.Engine;

// Writing: each letter is a picture from the atlas of letters.
internal sealed partial class FlatMesh
{
    /// <summary>How far the edges of bold letters move out, in parts of the size.</summary>
    public const float Boldness = 0.018f;

    public void Letters(ReadOnlySpan<Letter> letters, Vector2 zero, float unit, in CornerColors? gradient = null)
    {
        foreach (ref readonly var letter in letters)
        {
            if (letter.isBlank) continue;

            int first = Count;
            if (letter.sprite is { } sprite)
            {
                // The sprite starts below the letter's place, by 0.6 of what the line height has
                // beyond the ascent.
                var corner = zero + ((letter.place + letter.shift - new Vector2(0, letter.size * (Font.LineHeight - Font.Ascent) * 0.6f)) * unit);
                Quad(new Rect(corner, new Vector2(letter.advance, letter.size) * unit), sprite.Newest.Uv, letter.color);
            }
            else if (letter.face is not null && GlyphAtlas.Get(letter.face, letter.glyph) is { Place.width: > 0 } picture)
            {
                var corner = zero + ((letter.place + letter.shift + (picture.Place.Min * letter.size)) * unit);
                Quad(
                    new Rect(corner, picture.Place.Size * (letter.size * unit)),
                    picture.Uv,
                    letter.color,
                    new Finish(1, letter.isBold ? Boldness * letter.face.PixelsPerEm / GlyphAtlas.Reach : 0));
            }
            // A glyph without a picture added no corners, so there is nothing to tint.
            if (gradient is not { } corners || Count == first) continue;

            // Taken after Quad, since a growing list may move its storage. The four corners follow
            // Quad's order, and the gradient starts anew on each letter.
            var colors = Colors[first..];
            (colors[0], colors[1], colors[2], colors[3]) =
                (colors[0] * corners.bottomLeft, colors[1] * corners.topLeft, colors[2] * corners.topRight, colors[3] * corners.bottomRight);
        }
    }
}
