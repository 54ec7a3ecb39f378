namespace QuillfenVR.UI;

/// <summary>An upright rectangle. Its right and upper edges lie outside, so that neighbours share no point.</summary>
public struct UIBounds(Vector2 min, Vector2 max)
{
    public Vector2 min = min, max = max;

    public UIBounds(Vector2 point) : this(point, point) { }

    /// <summary>The front of a box.</summary>
    public UIBounds(Bounds box) : this((Vector2)box.Min, (Vector2)box.Max) { }

    public readonly bool Contains(Vector2 point) => min.x <= point.x && point.x < max.x && min.y <= point.y && point.y < max.y;
    public readonly UIBounds Union(UIBounds other) => new(Vector2.Min(min, other.min), Vector2.Max(max, other.max));
    public readonly UIBounds Translate(Vector2 offset) => new(min + offset, max + offset);
    public readonly Vector2 CalculateSize() => max - min;
}
