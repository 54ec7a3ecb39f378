/*
 * A press and release on the closed control puts it in Open, which holds at most one list at a
 * time. The panel then asks that list first for each pointer, and Find claims the point wherever
 * it lies. The next release picks the row under pointedAt, or just closes the list when there is
 * none. Find, Press and Drag keep pointedAt current for both that choice and the highlight in
 * DrawOnTop.
 */
namespace Tidewick.Engine;

/// <summary>Shows one of several choices, and all of them when it is pressed.</summary>
public sealed class DropDown : Pressable
{
    private const float RowHeight = 34f, Side = 12f, Arrow = 14f, ListEdge = 14f;

    // Set in the template.
    [Authored] private List<string> choices = [];
    [Authored] private int index;

    private readonly PanelText writing = new();
    private Vector2 pointedAt;

    /// <summary>The one whose list is open.</summary>
    internal static DropDown? Open { get; private set; }

    /// <summary>Another choice counts, by a pointer or by code.</summary>
    public event Action<int>? OnChanged;

    /// <summary>Fills the list anew. The choice stays at its place if there is one.</summary>
    public IReadOnlyList<string> Choices
    {
        get => choices;
        set
        {
            choices = [.. value];
            Refresh();
            // Clamps the old index to the new list: 4 with three choices becomes 2 and raises
            // OnChanged. If it still fits, the setter returns early, hence the Refresh before.
            Index = index;
        }
    }

    public int Index
    {
        get => index;
        set
        {
            // The inner Max keeps the upper bound at 0 for an empty list, as Clamp throws when it
            // is below the lower one.
            int next = Math.Clamp(value, 0, Math.Max(choices.Count - 1, 0));
            if (index == next) return;

            index = next;
            Refresh();
            OnChanged?.Invoke(next);
        }
    }

    public string Choice => index < choices.Count ? choices[index] : "";

    /// <summary>Below it, or as low as the panel reaches.</summary>
    private Rect List
    {
        get
        {
            float height = (choices.Count * RowHeight) + (ListEdge * 2);
            // Y grows upwards. Four choices need 164 points; from -250 the list would start at
            // -414, so a 720-point panel raises it to -360, over the control.
            return new(Place.x - 6, MathF.Max(Place.y - height, (Panel?.Size.y ?? 0f) * -0.5f), Place.width + 12, height);
        }
    }

    protected internal override void OnDisabled()
    {
        if (Open == this) Open = null;
        base.OnDisabled();
    }

    internal override void Release(bool isInside)
    {
        if (Open != this)
        {
            Open = isInside && IsUsable ? this : null;
            Refresh();
            return;
        }
        // Closed before Index is set, so handlers of OnChanged already find no open list.
        Open = null;
        int row = Row(pointedAt);
        if (row >= 0) Index = row;
        Refresh();
    }

    internal override void Press(Vector2 at) => pointedAt = at;
    internal override void Drag(Vector2 at) => pointedAt = at;

    /// <summary>While the list is open it takes every pointer: one elsewhere closes it.</summary>
    internal override Pressable? Find(Vector2 at)
    {
        if (Open != this) return base.Find(at);

        // Compared before pointedAt is overwritten, so only a change of row costs a redraw.
        if (Row(pointedAt) != Row(at)) Refresh();
        pointedAt = at;
        return this;
    }

    internal override Vector2 MeasureContent(float width)
    {
        float widest = 0;
        foreach (string choice in choices) widest = MathF.Max(widest, writing.Measure(choice, Look, 0, 0).x);
        return new(widest + (Side * 3) + Arrow, RowHeight + 4);
    }

    internal override void Draw(PanelPainter painter)
    {
        painter.Box(Place, Look.well, Warm(Look.faint));
        var ink = Look.ink;
        ink.a *= Opacity;
        writing.Draw(painter, new Rect(Place.x + Side, Place.y, Place.width - (Side * 3) - Arrow, Place.height), Choice, Look, 0, ink, wraps: false);
        if (Look.arrow != null) painter.Picture(new Rect(Place.x + Place.width - Side - Arrow, Place.Center.y - (Arrow / 2), Arrow, Arrow), Look.arrow, ink);
        DrawParts(painter);
    }

    internal override void DrawOnTop(PanelPainter painter)
    {
        base.DrawOnTop(painter);
        if (Open != this) return;

        painter.Box(List, Look.card, Look.paper);
        int over = Row(pointedAt);
        for (int i = 0; i < choices.Count; i++)
        {
            var row = new Rect(List.x + ListEdge, List.y + List.height - ListEdge - ((i + 1) * RowHeight), List.width - (ListEdge * 2), RowHeight);
            if (i == over) painter.Box(row, Look.well, Look.accent);
            writing.Draw(painter, new Rect(row.x + Side, row.y, row.width, row.height), choices[i], Look, 0, i == over ? Look.onAccent : Look.ink, wraps: false);
        }
    }

    /// <summary>
    /// Rows count from the top, as DrawOnTop places them; the clamp gives the edge strips to the
    /// first and last row.
    /// </summary>
    private int Row(Vector2 at) => List.Contains(at) ? Math.Clamp((int)((List.y + List.height - ListEdge - at.y) / RowHeight), 0, choices.Count - 1) : -1;
}
