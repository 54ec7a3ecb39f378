namespace Corvane.Paths;

/// <summary>How a node's two handles hang together: not at all, in one line, or as mirror images.</summary>
public enum BezierControlPointMode { Free, Aligned, Mirrored }

/// <summary>A smooth path through nodes. Each has a handle on either side, towards which the path leaves it.</summary>
/// <remarks>
/// Points come in this order: node, its outgoing handle, the next node's incoming handle, that node, and so on.
/// On a loop the last node is a copy of the first.
/// </remarks>
public class SplinePath : PathBase
{
    [Authored] private Vector3[] points = [];
    [Authored] private BezierControlPointMode[] modes = [];

    /// <summary>The points in the object's own space.</summary>
    public Vector3[] Points
    {
        get
        {
            if (points is not { Length: > 0 }) Reset();
            return points;
        }
    }

    /// <summary>One for each node.</summary>
    public BezierControlPointMode[] Modes
    {
        get
        {
            if (modes is not { Length: > 0 }) modes = [.. Enumerable.Repeat(BezierControlPointMode.Mirrored, CurveCount + 1)];
            return modes;
        }
    }

    public int ModeCount => Modes.Length;
    public int ControlPointCount => Points.Length;
    public int CurveCount => (ControlPointCount - 1) / 3;

    // ---- the path ----
    private (int First, float T) CurveAt(float alpha)
    {
        if (alpha >= 1f) return (ControlPointCount - 4, 1f);

        float at = Maths.Clamp01(alpha) * CurveCount;
        return ((int)at * 3, at - (int)at);
    }

    public override Vector3 GetPoint(float alpha)
    {
        if (ControlPointCount < 4) return Vector3.Zero;

        var (i, t) = CurveAt(alpha);
        return Transform.ToWorldPoint(BezierUtils.GetPoint(points[i], points[i + 1], points[i + 2], points[i + 3], t));
    }

    public override Vector3 GetVelocity(float alpha)
    {
        if (ControlPointCount < 4) return Vector3.Zero;

        var (i, t) = CurveAt(alpha);
        return Transform.ToWorldVector(BezierUtils.GetFirstDerivative(points[i], points[i + 1], points[i + 2], points[i + 3], t));
    }

    public override Vector3 GetDirection(float alpha) => GetVelocity(alpha).Normalized;

    /// <summary>Level with the object's right side; where the path runs along that, up.</summary>
    public override Vector3 GetNormal(float t) =>
        Vector3.Cross(Transform.Right, GetDirection(t)).Normalized is var normal && normal != Vector3.Zero ? normal : Transform.Up;

    public override float GetLength()
    {
        const int Chords = 100;
        float length = 0f;
        var last = GetPoint(0f);
        for (int i = 1; i <= Chords; i++)
        {
            var next = GetPoint((float)i / Chords);
            length += Vector3.Distance(last, next);
            last = next;
        }
        return length;
    }

    public override float GetNearestAlpha(Vector3 position, int iterations) => SearchNearestAlpha(position, iterations * ControlPointCount);
    public Vector3 GetNearestSplinePoint(Vector3 position, int numIterations) => GetPoint(GetNearestAlpha(position, numIterations));

    // ---- its points ----
    public virtual void Reset()
    {
        points = [new(1f, 0f, 0f), new(2f, 0f, 0f), new(3f, 0f, 0f), new(4f, 0f, 0f)];
        modes = [BezierControlPointMode.Mirrored, BezierControlPointMode.Mirrored];
    }

    public Vector3 GetControlPointLocal(int index) => Points[index];
    public Vector3 GetControlPoint(int index) => Transform.ToWorldPoint(Points[index]);
    public void SetControlPoint(int index, Vector3 point, bool moveGuides) => SetControlPointLocal(index, Transform.ToLocalPoint(point), moveGuides);

    public void SetControlPointLocal(int index, Vector3 point, bool moveGuides)
    {
        bool isNode = index % 3 == 0;
        if (isNode && moveGuides)
        {
            var way = point - Points[index];
            if (Beside(index, 1) is { } outgoing) points[outgoing] += way;
            if (Beside(index, -1) is { } incoming) points[incoming] += way;
        }
        Points[index] = point;
        if (isNode && Loop && (index == 0 || index == points.Length - 1)) points[0] = points[^1] = point;
        EnforceMode(index);
        ChangePath();
    }

    /// <summary>A node's handle on one side; null where the path ends.</summary>
    private int? Beside(int node, int side)
    {
        int last = ControlPointCount - 1, handle = node + side;
        if (handle >= 0 && handle <= last) return handle;

        return Loop ? (handle < 0 ? last - 1 : 1) : null;
    }

    public BezierControlPointMode GetControlPointMode(int index) => Modes[(index + 1) / 3];

    public void SetControlPointMode(int index, BezierControlPointMode mode)
    {
        int node = (index + 1) / 3;
        Modes[node] = mode;
        if (Loop && (node == 0 || node == modes.Length - 1)) modes[0] = modes[^1] = mode;
        EnforceMode(index);
    }

    /// <summary>Puts the handle across the node from a point where the node's mode wants it.</summary>
    public void EnforceMode(int index)
    {
        int node = (index + 1) / 3 * 3;
        var mode = GetControlPointMode(index);
        int side = index <= node ? -1 : 1;
        if (mode == BezierControlPointMode.Free || Beside(node, side) is not { } guide || Beside(node, -side) is not { } enforced) return;

        var across = points[node] - points[guide];
        if (mode == BezierControlPointMode.Aligned) across = across.Normalized * Vector3.Distance(points[node], points[enforced]);
        if (points[enforced] == points[node] + across) return;

        points[enforced] = points[node] + across;
        ChangePath();
    }

    public virtual void AddCurve()
    {
        var last = Points[^1];
        modes = [.. Modes, BezierControlPointMode.Mirrored];
        points = [.. points, last + Vector3.Right, last + (Vector3.Right * 2f), last + (Vector3.Right * 3f)];
        EnforceMode(points.Length - 4);
        Close();
    }

    public virtual void RemoveCurve()
    {
        if (CurveCount == 0) return;

        modes = Modes[..^1];
        points = Points[..^3];
        Close();
    }

    private void Close()
    {
        if (!Loop || CurveCount == 0) return;

        points[^1] = points[0];
        modes[^1] = modes[0];
        EnforceMode(0);
    }
}
