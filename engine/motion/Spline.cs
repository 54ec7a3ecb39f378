namespace Tidewick.Engine;

/// <summary>A smooth path, walked at an even pace.</summary>
/// <remarks>
/// Two nodes make a line. Three or four make an arc from the first to the last, which the ones between only pull at.
/// Five or more make a path through all but the first and the last, which give the direction at the ends.
/// A closed path is a ring; with five or more nodes, the two at the ends are left out of it.
/// </remarks>
public sealed class Spline
{
    private const int StepsPerSegment = 32;

    private readonly Vector3[] nodes;
    private readonly bool isClosed;
    private readonly float[] lengthAt; // along the path, at each step

    public Spline(ReadOnlySpan<Vector3> nodes, bool isClosed = false)
    {
        this.isClosed = isClosed;
        this.nodes = (isClosed && nodes.Length > 4 ? nodes[1..^1] : nodes).ToArray();
        lengthAt = new float[(Segments * StepsPerSegment) + 1];
        var last = Raw(0f);
        for (int i = 1; i < lengthAt.Length; i++)
        {
            var next = Raw((float)i / StepsPerSegment);
            lengthAt[i] = lengthAt[i - 1] + Vector3.Distance(last, next);
            last = next;
        }
    }

    /// <summary>The whole way, in metres.</summary>
    public float Length => lengthAt[^1];

    private int Segments => isClosed ? nodes.Length : nodes.Length > 4 ? nodes.Length - 3 : 1;

    /// <summary>The point so much of the way along, 0 to 1.</summary>
    public Vector3 PointAt(float progress)
    {
        float along = Maths.Clamp01(progress) * Length;
        int after = Array.BinarySearch(lengthAt, along);
        if (after >= 0) return Raw((float)after / StepsPerSegment);

        after = ~after;
        float share = (along - lengthAt[after - 1]) / (lengthAt[after] - lengthAt[after - 1]);
        return Raw((after - 1 + share) / StepsPerSegment);
    }

    /// <summary>The point at so many segments, which can differ in length.</summary>
    private Vector3 Raw(float at)
    {
        int segment = Math.Clamp((int)at, 0, Math.Max(Segments - 1, 0));
        float t = at - segment, u = 1f - t;
        if (isClosed && nodes.Length > 1)
            return Through(Ring(segment - 1), Ring(segment), Ring(segment + 1), Ring(segment + 2), t);

        return nodes.Length switch
        {
            0 => default,
            1 => nodes[0],
            2 => nodes[0] + ((nodes[1] - nodes[0]) * t),
            3 => (nodes[0] * (u * u)) + (nodes[1] * (2f * u * t)) + (nodes[2] * (t * t)),
            4 => (nodes[0] * (u * u * u)) + (nodes[1] * (3f * u * u * t)) + (nodes[2] * (3f * u * t * t)) + (nodes[3] * (t * t * t)),
            _ => Through(nodes[segment], nodes[segment + 1], nodes[segment + 2], nodes[segment + 3], t),
        };

        Vector3 Ring(int place) => nodes[(place + nodes.Length) % nodes.Length];
    }

    /// <summary>From b to c, leaving b in the direction from a to c and reaching c in that from b to d.</summary>
    internal static Vector3 Through(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) =>
        b + (((c - a) + (((a * 2f) - (b * 5f) + (c * 4f) - d + (((b - c) * 3f + d - a) * t)) * t)) * (t * 0.5f));
}
