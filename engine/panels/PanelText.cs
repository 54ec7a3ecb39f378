/*
 * Lays out a control's text in the look's type and hands the letters to the painter; measuring and
 * drawing share one layout, so Layout holds whatever was laid last.
 */
namespace Tidewick.Engine;

/// <summary>A control's writing: measured, then drawn into the place it got.</summary>
internal sealed class PanelText
{
    public TextLayout Layout { get; } = new();

    /// <summary>Takes the place of the look's font.</summary>
    public Font? Font { get; set; }

    public Vector2 Measure(string text, PanelLook look, float size, float width)
    {
        Layout.Lay(text, Format(look, size, look.ink, width));
        return Layout.Bounds.Size;
    }

    /// <summary>Returns where the layout's zero lies.</summary>
    public Vector2 Draw(
        PanelPainter painter, Rect place, string text, PanelLook look, float size, Color color,
        TextAlign align = TextAlign.Left, bool readsTags = true, bool wraps = true)
    {
        var format = Format(look, size, color, wraps ? place.width : 0);
        (format.align, format.readsTags) = (align, readsTags);
        Layout.Lay(text, in format);
        // The zero lies on the edge or middle that the text is aligned to: in a place that starts
        // at x 10 and is 100 wide, centred text has it at 60. Its height is the place's middle, to
        // suit TextRise.Middle.
        var zero = new Vector2(place.x + (place.width * align switch { TextAlign.Left => 0, TextAlign.Center => 0.5f, _ => 1f }), place.Center.y);
        painter.Text(Layout, zero);
        return zero;
    }

    /// <summary>
    /// A size of 0 or less stands for the look's own.
    /// </summary>
    private TextFormat Format(PanelLook look, float size, Color color, float width) => new()
    {
        font = Font != null ? Font : look.font != null ? look.font : Wording.Font,
        size = size > 0 ? size : look.textSize,
        color = color,
        rise = TextRise.Middle,
        room = width,
        readsTags = true,
        lineSpacing = 1f,
    };
}
