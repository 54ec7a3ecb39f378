namespace Tidewick.Engine;

/// <summary>A piece of a panel. Lengths are in points: a 720th of the window's height, or what a panel in the world says.</summary>
/// <remarks>Pieces on the objects below lie inside it, the later ones in front. An inactive object takes no room.</remarks>
public abstract class Element : Component
{
    // Set in the template.
    [Authored] private Vector2 size;
    [Authored] private Vector2 anchor = new(0.5f, 0.5f);
    [Authored] private Vector2 shift;
    [Authored] private bool fills;
    [Authored] private float grow;

    private protected readonly List<Element> Parts = [];
    private (int Pass, float Width, Vector2 Size) measured;

    private protected Element(bool fills = false) => this.fills = fills;

    /// <summary>Where a length is 0, the content decides.</summary>
    public Vector2 Size { get => size; set => Change(ref size, value); }

    /// <summary>Where it lies in the room it is given: (0, 0) is the lower left corner, (1, 1) the upper right one.</summary>
    public Vector2 Anchor { get => anchor; set => Change(ref anchor, value); }

    /// <summary>Moves it from there.</summary>
    public Vector2 Shift { get => shift; set => Change(ref shift, value); }

    /// <summary>Takes all the room across a layout's way; elsewhere, all the room there is.</summary>
    public bool Fills { get => fills; set => Change(ref fills, value); }

    /// <summary>Its share of what a layout has left over.</summary>
    public float Grow { get => grow; set => Change(ref grow, value); }

    /// <summary>Where it lies on the panel, whose middle is (0, 0). As of the last drawing.</summary>
    public Rect Place { get; private set; }

    /// <summary>The panel it belongs to, if any.</summary>
    public Panel? Panel { get; private set; }

    /// <summary>Grows whenever a panel is laid out anew.</summary>
    internal static int LayoutPass { get; set; }

    private protected PanelLook Look => Panel == null ? PanelLook.Standard : Panel.Look;

    protected internal override void OnEnabled()
    {
        Panel = GetAbove<Panel>(includeInactive: true);
        Refresh();
    }

    protected internal override void OnDisabled() => Refresh();

    protected internal override void OnParentChanged()
    {
        Refresh();
        Panel = GetAbove<Panel>(includeInactive: true);
        Refresh();
    }

    /// <summary>Has the panel laid out and drawn anew.</summary>
    protected void Refresh()
    {
        if (Panel != null) Panel.Refresh();
    }

    private protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;

        field = value;
        Refresh();
    }

    /// <summary>How large it wants to be in a room of this width.</summary>
    internal Vector2 Measure(float width)
    {
        // Layouts ask more than once; in a deep panel that would add up.
        if (measured.Pass == LayoutPass && measured.Width == width) return measured.Size;

        GatherParts();
        var content = size.x > 0 && size.y > 0 ? size : MeasureContent(size.x > 0 ? size.x : width);
        measured = (LayoutPass, width, new(size.x > 0 ? size.x : content.x, size.y > 0 ? size.y : content.y));
        return measured.Size;
    }

    /// <summary>Puts it into a room, where its anchor says.</summary>
    internal void ArrangeIn(Rect room)
    {
        var own = fills ? room.Size : Vector2.Min(Measure(room.width), new Vector2(MathF.Max(room.width, size.x), float.MaxValue));
        Arrange(new Rect(room.Min + Vector2.Scale(room.Size - own, anchor) + shift, own));
    }

    internal void Arrange(Rect place)
    {
        GatherParts();
        Place = place;
        ArrangeParts();
    }

    internal virtual Vector2 MeasureContent(float width)
    {
        var most = Vector2.Zero;
        foreach (var part in Parts) most = Vector2.Max(most, part.Measure(width));
        return most;
    }

    internal virtual void ArrangeParts()
    {
        foreach (var part in Parts) part.ArrangeIn(Place);
    }

    internal virtual void Draw(PanelPainter painter) => DrawParts(painter);

    private protected void DrawParts(PanelPainter painter)
    {
        foreach (var part in Parts) part.Draw(painter);
    }

    /// <summary>Drawn in front of everything else: open lists.</summary>
    internal virtual void DrawOnTop(PanelPainter painter)
    {
        foreach (var part in Parts) part.DrawOnTop(painter);
    }

    /// <summary>The frontmost piece at a point that answers to pointers.</summary>
    internal virtual Pressable? Find(Vector2 at)
    {
        for (int i = Parts.Count - 1; i >= 0; i--)
            if (Parts[i].Find(at) is { } found) return found;
        return null;
    }

    /// <summary>Turned by the wheel while the pointer is over it. False passes it on to what lies around.</summary>
    internal virtual bool Scroll(Vector2 at, float notches)
    {
        for (int i = Parts.Count - 1; i >= 0; i--)
            if (Parts[i].Place.Contains(at) && Parts[i].Scroll(at, notches)) return true;
        return false;
    }

    /// <summary>Lets movement go on. True while there is some.</summary>
    internal virtual bool Advance(float seconds)
    {
        bool isMoving = false;
        foreach (var part in Parts) isMoving |= part.Advance(seconds);
        return isMoving;
    }

    private void GatherParts()
    {
        Parts.Clear();
        foreach (var child in Transform.Children)
            if (child.SceneObject.Get<Element>() is { IsActive: true } part) Parts.Add(part);
    }
}
