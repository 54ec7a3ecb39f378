namespace Tidewick.Engine;

/// <summary>A band through points, which always turns its broad side to the viewer.</summary>
public sealed class Line : FlatRenderer
{
    /// <summary>Metres a texture of the line's material runs before it starts anew.</summary>
    private const float TextureLength = 1f;

    // Set in the template.
    [Authored] private Vector3[] points = [Vector3.Zero, Vector3.Forward];
    [Authored] private float width = 0.02f;
    [Authored] private float endWidth = -1f;
    [Authored] private Color color = Color.White;
    [Authored] private Color? endColor;
    [Authored] private bool isLoop;
    [Authored] private bool isInWorld;

    /// <summary>How many points it has. New ones stand at zero.</summary>
    public int Count
    {
        get => points.Length;
        set
        {
            if (points.Length != value) Array.Resize(ref points, Math.Max(value, 0));
            IsStale = true;
        }
    }

    public Vector3 this[int point]
    {
        get => points[point];
        set
        {
            points[point] = value;
            IsStale = true;
        }
    }

    /// <summary>All points, in the object's space or (see <see cref="IsInWorld"/>) in the world.</summary>
    public ReadOnlySpan<Vector3> Points
    {
        get => points;
        set
        {
            Count = value.Length;
            value.CopyTo(points);
        }
    }

    /// <summary>Metres at both ends. Reads the start's.</summary>
    public float Width
    {
        get => width;
        set
        {
            Change(ref width, value);
            endWidth = -1;
        }
    }

    public float EndWidth { get => endWidth < 0 ? width : endWidth; set => SetWidths(width, value); }

    /// <summary>Colours both ends. Reads the start's.</summary>
    public Color Color
    {
        get => color;
        set
        {
            Change(ref color, value);
            endColor = null;
        }
    }

    public Color EndColor { get => endColor ?? color; set => SetColors(color, value); }

    /// <summary>The points stand in the world, wherever the object is.</summary>
    public bool IsInWorld { get => isInWorld; set => Change(ref isInWorld, value); }

    public void SetWidths(float start, float end)
    {
        Change(ref width, start);
        endWidth = end;
    }

    public void SetColors(Color start, Color end)
    {
        Change(ref color, start);
        endColor = end;
    }

    protected internal override Bounds LocalBounds
    {
        get
        {
            var bounds = Bounds.Around(points);
            bounds.extents += Vector3.One * (MathF.Max(width, endWidth) * 0.5f);
            return isInWorld ? bounds.Transformed(Transform.ToWorld.Inverse) : bounds;
        }
    }

    protected internal override void Emit(DrawList list, Material? replacement = null, int subMesh = -1)
    {
        if (points.Length < 2) return;

        if (IsStale) Build();
        Show(list, replacement, null, isInWorld ? Matrix4x4.Identity : Transform.ToWorld);
    }

    private void Build()
    {
        IsStale = false;
        Flat.Clear();
        int count = points.Length + (isLoop ? 1 : 0);
        float way = 0;
        for (int i = 0; i < count; i++)
        {
            var at = points[i % points.Length];
            var before = i > 0 || isLoop ? points[(i - 1 + points.Length) % points.Length] : at;
            var after = i < points.Length - 1 || isLoop ? points[(i + 1) % points.Length] : at;
            if (i > 0) way += Vector3.Distance(before, at);
            float share = i / (count - 1f);
            Flat.Rib(at, before, after, Maths.Lerp(width, EndWidth, share), Color.Lerp(color, EndColor, share), way / TextureLength, isFirst: i == 0);
        }
        Flat.ClosePart(0);
        Flat.Finish(LocalBounds);
    }
}
