namespace Tidewick.Engine;

/// <summary>Writing on a panel. Tags work as in <see cref="Text"/>.</summary>
public sealed class Label : Element
{
    // Set in the template.
    [Authored] private string text = "";
    [Authored] private float textSize;
    [Authored] private Color? color;
    [Authored] private TextAlign align = TextAlign.Left;

    private readonly PanelText writing = new();

    public Label() : base(fills: true) { }

    public string Text { get => text; set => Change(ref text, value ?? ""); }

    /// <summary>The look's ink, until it is set.</summary>
    public Color? Color { get => color; set => Change(ref color, value); }

    /// <summary>The look's, until it is set.</summary>
    public Font? Font { get => writing.Font; set => writing.Font = value; }
    public TextAlign Align { get => align; set => Change(ref align, value); }

    internal override Vector2 MeasureContent(float width) => writing.Measure(text, Look, textSize, width);

    internal override void Draw(PanelPainter painter)
    {
        writing.Draw(painter, Place, text, Look, textSize, color ?? Look.ink, align);
        DrawParts(painter);
    }
}
