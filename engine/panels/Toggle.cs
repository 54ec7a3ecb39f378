/*
 * Switches a state when a pointer is released on it, and shows it as a knob in a groove with
 * optional text to the left. IsOn changes at once and raises OnChanged, while Advance lets the
 * knob follow over the next frames. Draw takes the knob's place and the groove's colour from
 * Slide.
 */
namespace Tidewick.Engine;

/// <summary>A switch between on and off.</summary>
public sealed class Toggle : Pressable
{
    private const float Width = 46f, Height = 26f, Gap = 10f;

    // Set in the template.
    [Authored] private string text = "";
    [Authored] private bool isOn;

    private readonly PanelText writing = new();
    /// <summary>
    /// Null until the first Advance, so that a toggle that starts switched on shows its knob there
    /// at once instead of sliding over.
    /// </summary>
    private float? slide;

    /// <summary>The state has changed, by a pointer or by code.</summary>
    public event Action<bool>? OnChanged;

    public string Text { get => text; set => Change(ref text, value ?? ""); }

    public bool IsOn
    {
        get => isOn;
        set
        {
            if (isOn == value) return;

            isOn = value;
            Refresh();
            OnChanged?.Invoke(value);
        }
    }

    /// <summary>Where the knob is on its way from off (0) to on (1).</summary>
    private float Slide => slide ?? (isOn ? 1 : 0);

    internal override void Release(bool isInside)
    {
        if (isInside && IsUsable) IsOn = !isOn;
    }

    internal override bool Advance(float seconds)
    {
        float before = Slide;
        slide = Ease(before, isOn ? 1 : 0, seconds);
        // Ease settles exactly on its target once it is within 0.005, so the slide stops counting
        // as movement.
        return base.Advance(seconds) | slide != before;
    }

    internal override Vector2 MeasureContent(float width)
    {
        // The words get the width that groove and gap leave, as in Draw, so that both wrap alike.
        var words = text.Length > 0 ? writing.Measure(text, Look, 0, MathF.Max(width - Width - Gap, 0)) : Vector2.Zero;
        return new(words.x + Width + (text.Length > 0 ? Gap : 0), MathF.Max(words.y, Height));
    }

    internal override void Draw(PanelPainter painter)
    {
        var groove = new Rect(Place.x + Place.width - Width, Place.Center.y - (Height / 2), Width, Height);
        painter.Box(groove, Look.well, Warm(Color.Lerp(Look.faint, Look.accent, Slide)));
        // The knob's centre stays half a height from either end: 13 to 33 into the groove of 46.
        float side = Height + 2f + (Warmth * 2f), x = Maths.Lerp(groove.x + (Height / 2), groove.x + Width - (Height / 2), Slide);
        painter.Box(new Rect(x - (side / 2), groove.Center.y - (side / 2), side, side), Look.knob, Warm(Look.paper));
        var ink = Look.ink;
        ink.a *= Opacity;
        if (text.Length > 0) writing.Draw(painter, new Rect(Place.x, Place.y, Place.width - Width - Gap, Place.height), text, Look, 0, ink);
        DrawParts(painter);
    }
}
