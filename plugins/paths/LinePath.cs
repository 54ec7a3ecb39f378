namespace Corvane.Paths;

/// <summary>Straight lines from point to point, each as much of the way as any other.</summary>
public class LinePath : PathBase
{
    private static readonly Vector3[] FirstPoints = [new(1f, 0f, 0f), new(2f, 0f, 0f)];

    [Authored] private Vector3[] points = [];

    /// <summary>The points in the object's own space. To change one, set the array again.</summary>
    public Vector3[] Points
    {
        get
        {
            if (points is not { Length: > 0 }) Reset();
            return points;
        }
        set
        {
            if (points == value) return;

            points = value;
            RecalculateClockwise();
            ChangePath();
        }
    }

    public int PointCount => Points.Length;

    /// <summary>Which way it goes round, as seen from above.</summary>
    public bool Clockwise { get; private set; }
    private int Segments => Math.Max(Loop ? PointCount : PointCount - 1, 1);

    protected override void OnCreated() => RecalculateClockwise();

    public void Reset() => Points = [.. FirstPoints];
    public void AddPoint() => Points = Closed([.. Points, Points[^1] + Vector3.Right]);
    public void RemovePoint() => Points = Closed(Points[..^1]);

    private Vector3[] Closed(Vector3[] edited)
    {
        if (Loop && edited.Length > 0) edited[^1] = edited[0];
        return edited;
    }

    public void RecalculateClockwise()
    {
        float sum = 0f;
        for (int i = 0; i < PointCount; i++)
        {
            var before = Points[i == 0 ? PointCount - 1 : i - 1];
            sum += (before.x - Points[i].x) * (Points[i].z + before.z);
        }
        Clockwise = sum > 0f;
    }

    private (Vector3 From, Vector3 To, float Share) SegmentAt(float alpha)
    {
        float at = Maths.Clamp01(alpha) * Segments;
        int from = Math.Min((int)at, Segments - 1);
        return (Points[from], Points[(from + 1) % PointCount], at - from);
    }

    public override Vector3 GetPoint(float alpha)
    {
        var (from, to, share) = SegmentAt(alpha);
        return Transform.ToWorldPoint(Vector3.Lerp(from, to, share));
    }

    public override Vector3 GetVelocity(float alpha)
    {
        var (from, to, _) = SegmentAt(alpha);
        return Transform.ToWorldVector(to - from);
    }

    public override Vector3 GetDirection(float alpha) => GetVelocity(alpha).Normalized;

    /// <summary>Always to the same side, whichever way round the path runs.</summary>
    public override Vector3 GetNormal(float t) => Vector3.Cross(Vector3.Up, GetDirection(t)).Normalized * (Clockwise ? 1f : -1f);

    /// <summary>From the first point to the last; the line that closes a loop doesn't count.</summary>
    public override float GetLength()
    {
        float length = 0f;
        for (int i = 1; i < PointCount; i++) length += Transform.ToWorldVector(Points[i] - Points[i - 1]).Length;
        return length;
    }

    public override float GetNearestAlpha(Vector3 position, int iterations) => SearchNearestAlpha(position, iterations * PointCount);
    public Vector3 GetNearestPathPoint(Vector3 position, int numIterations) => GetPoint(GetNearestAlpha(position, numIterations));
}
