namespace Tidewick.Engine;

public enum LayoutWay { Down, Right }

/// <summary>Puts what lies inside it one after another, down or to the right, on a card if it has one.</summary>
public class Layout : Pressable
{
    // Set in the template.
    [Authored] private LayoutWay way;
    [Authored] private float gap = 10f;
    [Authored] private float padding;
    [Authored] private Sprite? back;
    [Authored] private Color? color;

    public float Gap { get => gap; set => Change(ref gap, value); }

    /// <summary>Free room at all edges.</summary>
    public float Padding { get => padding; set => Change(ref padding, value); }

    /// <summary>Stretched behind everything.</summary>
    public Sprite? Back { get => back; set => Change(ref back, value); }

    /// <summary>The colour of the back; the look's paper, until it is set.</summary>
    public Color? Color { get => color; set => Change(ref color, value); }

    private protected override bool TakesPointers => false;
    private protected Rect Inner => Shrink(Place);

    internal override Vector2 MeasureContent(float width)
    {
        var sum = Vector2.Zero;
        foreach (var part in Parts)
        {
            var wanted = part.Measure(width - (2 * padding));
            sum = way == LayoutWay.Down ? new(MathF.Max(sum.x, wanted.x), sum.y + wanted.y) : new(sum.x + wanted.x, MathF.Max(sum.y, wanted.y));
        }
        float gaps = gap * Math.Max(Parts.Count - 1, 0);
        return sum + (Vector2.One * (2 * padding)) + (way == LayoutWay.Down ? new(0, gaps) : new(gaps, 0));
    }

    internal override void ArrangeParts() => ArrangeIn(Inner, spreads: true);

    /// <param name="spreads">What is left over goes to the parts that grow.</param>
    private protected void ArrangeIn(Rect room, bool spreads)
    {
        float growth = 0, left = (way == LayoutWay.Down ? room.height : room.width) - (gap * Math.Max(Parts.Count - 1, 0));
        foreach (var part in Parts)
        {
            var wanted = part.Measure(room.width);
            growth += part.Grow;
            left -= way == LayoutWay.Down ? wanted.y : wanted.x;
        }
        float share = spreads && growth > 0 && left > 0 ? left / growth : 0, at = 0;
        foreach (var part in Parts)
        {
            var wanted = part.Measure(room.width);
            Rect cell;
            if (way == LayoutWay.Down)
            {
                float height = wanted.y + (share * part.Grow);
                cell = new Rect(room.x, room.y + room.height - at - height, room.width, height);
                at += height + gap;
            }
            else
            {
                float width = wanted.x + (share * part.Grow);
                cell = new Rect(room.x + at, room.y, width, room.height);
                at += width + gap;
            }
            Seat(part, cell, wanted);
        }
    }

    internal override void Draw(PanelPainter painter)
    {
        DrawBack(painter);
        DrawParts(painter);
    }

    private protected void DrawBack(PanelPainter painter) => painter.Box(Place, back, color ?? Look.paper);

    /// <summary>Gives a part its cell: all of it along the way; across it, what the part wants or all.</summary>
    private void Seat(Element part, Rect cell, Vector2 wanted)
    {
        if (!part.Fills && way == LayoutWay.Down)
            cell = new Rect(cell.x + ((cell.width - MathF.Min(wanted.x, cell.width)) * part.Anchor.x), cell.y, MathF.Min(wanted.x, cell.width), cell.height);
        else if (!part.Fills)
            cell = new Rect(cell.x, cell.y + ((cell.height - wanted.y) * part.Anchor.y), cell.width, wanted.y);
        part.Arrange(cell);
    }

    private Rect Shrink(Rect place) =>
        new(place.x + padding, place.y + padding, MathF.Max(place.width - (2 * padding), 0), MathF.Max(place.height - (2 * padding), 0));
}
