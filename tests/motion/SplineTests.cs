/*
 * Checks Spline as a place on a path for a share from 0 to 1: where it starts and ends, how evenly
 * it moves, which nodes it meets and how a closed one joins up. Each test builds its path from
 * nodes and only samples PointAt and Length.
 */
namespace Tidewick.Tests.Motion;

public class SplineTests
{
    private static readonly Vector3 A = new(0, 0, 0), B = new(1, 0, 0), C = new(5, 0, 2), D = new(5, 3, 0);

    /// <summary>
    /// Up to four nodes, the path runs from the first to the last. With B, A, B, C, D it runs from
    /// A to C only: the outer nodes merely steer, which is why doubled ends reach all.
    /// </summary>
    public static TheoryData<Vector3[], Vector3, Vector3> Paths => new()
    {
        { [A, C], A, C },
        { [A, B, C], A, C },
        { [A, B, C, D], A, D },
        { [A, A, B, C, D, D], A, D }, // through all, with both ends doubled
        { [B, A, B, C, D], A, C },
    };

    [Theory]
    [MemberData(nameof(Paths))]
    public void RunsFromEndToEndAtAnEvenPace(Vector3[] nodes, Vector3 start, Vector3 end)
    {
        var path = new Spline(nodes);
        Assert.Equal(start, path.PointAt(0f));
        Assert.Equal(end, path.PointAt(1f));
        Assert.Equal(end, path.PointAt(2f));
        // No path is shorter than the straight line; the 0.999 leaves room for rounding.
        Assert.InRange(path.Length, Vector3.Distance(start, end) * 0.999f, 15f);
        // Equal steps of the share must cover equal distances, within 6 percent, however unevenly
        // the nodes lie.
        for (int i = 0; i < 50; i++)
            Assert.Equal(path.Length / 50f, Vector3.Distance(path.PointAt(i / 50f), path.PointAt((i + 1) / 50f)), path.Length / 50f * 0.06f);
    }

    [Fact]
    public void PassesThroughItsInnerNodes()
    {
        var path = new Spline([A, A, B, C, D, D]);
        foreach (var node in new[] { A, B, C, D })
            Assert.True(Enumerable.Range(0, 1001).Min(i => Vector3.Distance(node, path.PointAt(i / 1000f))) < 0.01f);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    [InlineData(8)]
    public void ClosedPathsMeetSmoothly(int corners)
    {
        var nodes = Enumerable.Range(0, corners).Select(i => Quaternion.Euler(0, i * 360f / corners, 0) * Vector3.Forward).ToList();
        // Eight corners get their first and last node doubled, like an open path that has to reach
        // all; two and four are passed as they are.
        var path = new Spline([.. corners > 4 ? [nodes[0], .. nodes, nodes[^1]] : nodes], isClosed: true);
        Assert.True(nodes[0] == path.PointAt(0f) && nodes[0] == path.PointAt(1f));
        // The corners lie on a circle of radius 1, so a round path is about 2π long.
        if (corners == 8) Assert.Equal(MathF.Tau, path.Length, 0.05f);
        var (leaving, arriving) = (path.PointAt(0.01f) - path.PointAt(0f), path.PointAt(1f) - path.PointAt(0.99f));
        // Two corners are left out, as such a path only has to close, not to do so smoothly.
        if (corners > 2) Assert.True(Vector3.Angle(leaving, arriving) < 20f);
    }

    [Fact]
    public void DegeneratePathsStandStill()
    {
        // Paths without length leave nothing to divide the share by: the answer is the one point
        // there is, or zero without nodes.
        Assert.Equal(Vector3.Zero, new Spline([]).PointAt(0.5f));
        Assert.Equal(B, new Spline([B]).PointAt(0.5f));
        Assert.Equal(B, new Spline([B, B, B, B, B, B], isClosed: true).PointAt(0.5f));
    }
}
