namespace Tidewick.Engine;

/// <summary>A band that follows its object through the world and fades behind it.</summary>
[Order(Frame = 1000)]
public sealed class Trail : FlatRenderer
{
    private const int MostPoints = 128;

    // Set in the template.
    [Authored] private float seconds = 0.5f;
    [Authored] private float width = 0.05f;
    [Authored] private float endWidth;
    [Authored] private Color color = Color.White;
    [Authored] private Color? endColor;
    [Authored] private float spacing = 0.02f;

    // A ring: the newest point follows the object until it is far enough from the one before.
    private readonly (Vector3 At, float Born)[] points = new (Vector3, float)[MostPoints];
    private int newest = -1, count;
    private float clock;

    /// <summary>How long the trail is, in time.</summary>
    public float Seconds { get => seconds; set => seconds = value; }

    /// <summary>Metres at the object.</summary>
    public float Width { get => width; set => width = value; }
    public Color StartColor { get => color; set => color = value; }

    /// <summary>The start's colour faded out, until it is set.</summary>
    public Color EndColor { get => endColor ?? new Color(color.r, color.g, color.b, 0); set => endColor = value; }

    /// <summary>New parts appear behind the object; without, the trail runs out.</summary>
    public bool IsEmitting { get; set; } = true;

    /// <summary>Forgets the way so far, as after a jump.</summary>
    public void Clear() => (count, IsStale) = (0, true);

    protected internal override Bounds LocalBounds
    {
        get
        {
            if (count == 0) return default;

            var bounds = new Bounds(Point(0).At, Vector3.Zero);
            for (int i = 1; i < count; i++) bounds.Encapsulate(Point(i).At);
            bounds.extents += Vector3.One * (MathF.Max(width, endWidth) * 0.5f);
            return bounds.Transformed(Transform.ToWorld.Inverse);
        }
    }

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        Clear();
    }

    protected internal override void OnLateFrame()
    {
        clock += Time.Delta;
        while (count > 0 && clock - Point(count - 1).Born > seconds) count--;
        if (IsEmitting) Follow(Transform.Position);
        IsStale = true;
    }

    protected internal override void Emit(DrawList list, Material? replacement = null, int subMesh = -1)
    {
        if (count < 2) return;

        if (IsStale) Build();
        Show(list, replacement, null, Matrix4x4.Identity);
    }

    /// <summary>From the newest (0) to the oldest.</summary>
    private ref (Vector3 At, float Born) Point(int age) => ref points[(newest - age + MostPoints) % MostPoints];

    private void Follow(Vector3 at)
    {
        // The last stretch grows until it is long enough; standing still adds nothing.
        if (count < 2 || (Vector3.Distance(Point(1).At, Point(0).At) > spacing && Point(0).At != at))
        {
            newest = (newest + 1) % MostPoints;
            count = Math.Min(count + 1, MostPoints);
        }
        Point(0) = (at, clock);
    }

    private void Build()
    {
        IsStale = false;
        Flat.Clear();
        for (int i = 0; i < count; i++)
        {
            float age = seconds > 0 ? Maths.Clamp01((clock - Point(i).Born) / seconds) : 0;
            var before = Point(Math.Max(i - 1, 0)).At;
            var after = Point(Math.Min(i + 1, count - 1)).At;
            Flat.Rib(Point(i).At, before, after, Maths.Lerp(width, endWidth, age), Color.Lerp(color, EndColor, age), age, isFirst: i == 0);
        }
        Flat.ClosePart(0);
        Flat.Finish(LocalBounds);
    }
}
