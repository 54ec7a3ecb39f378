namespace Tidewick.Engine;

/// <summary>Something to press. It may hold pictures and other pieces instead of a text.</summary>
public sealed class Button : Pressable
{
    private const float Side = 22f, Lip = 4f;

    // Set in the template.
    [Authored] private string text = "";
    [Authored] private Color? color;
    [Authored] private bool isPlain;

    private readonly PanelText writing = new();

    /// <summary>Pressed and let go on the button.</summary>
    public event Action<Button>? OnClicked;

    public string Text { get => text; set => Change(ref text, value ?? ""); }

    /// <summary>The look's accent, until it is set.</summary>
    public Color? Color { get => color; set => Change(ref color, value); }

    internal override void Release(bool isInside)
    {
        if (isInside && IsUsable) OnClicked?.Invoke(this);
    }

    internal override Vector2 MeasureContent(float width)
    {
        var content = text.Length > 0 ? writing.Measure(text, Look, 0, 0) : base.MeasureContent(width);
        return content + new Vector2(Side * 2, (Lip * 2) + 14f);
    }

    internal override void ArrangeParts()
    {
        foreach (var part in Parts) part.ArrangeIn(Face);
    }

    internal override void Draw(PanelPainter painter)
    {
        // Pushed down, the face hides the lip it stands on.
        if (!isPlain) painter.Box(new Rect(Place.x, Place.y, Place.width, Place.height - (Push * Lip)), Look.button, Warm(color ?? Look.accent));
        if (text.Length > 0)
        {
            var ink = Look.onAccent;
            ink.a *= Opacity;
            writing.Draw(painter, Face, text, Look, 0, ink, TextAlign.Center, wraps: false);
        }
        DrawParts(painter);
    }

    private Rect Face => new(Place.x, Place.y + Lip - (Push * Lip), Place.width, Place.height - Lip);
}
