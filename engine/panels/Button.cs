namespace Tidewick.Engine;

/// <summary>Something to press. It may hold pictures and other pieces instead of a text.</summary>
public sealed class Button : Pressable
{
    private const float Side = 22f, Lip = 4f;

    private static readonly Color Shadow = new(0.1f, 0.15f, 0.2f, 0.35f);

    // Set in the template.
    [Authored] private string text = "";
    [Authored] private Color? color;
    [Authored] private bool isPlain;

    private readonly PanelText writing = new();

    /// <summary>Pressed and let go on the button.</summary>
    public event Action<Button>? OnClicked;

    /// <summary>How high its face stands, for who moves it; otherwise it sinks as it is pushed.</summary>
    public float? Height { get; set => Change(ref field, value); }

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
        // Pushed down, the face hides the lip it stands on; lifted, it throws a shadow.
        float lifted = MathF.Max(Stand - Lip, 0f);
        if (!isPlain && lifted > 0f) painter.Box(Place, Look.button, Shadow);
        if (!isPlain)
            painter.Box(new Rect(Place.x, Place.y + lifted, Place.width, Place.height - Lip + Stand - lifted), Look.button, Warm(color ?? Look.accent));
        if (text.Length > 0)
        {
            var ink = Look.onAccent;
            ink.a *= Opacity;
            writing.Draw(painter, Face, text, Look, 0, ink, TextAlign.Center, wraps: false);
        }
        DrawParts(painter);
    }

    private float Stand => Height ?? ((1f - Push) * Lip);
    private Rect Face => new(Place.x, Place.y + Stand, Place.width, Place.height - Lip);
}
