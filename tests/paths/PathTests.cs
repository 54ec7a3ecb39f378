/*
 * Checks the geometry of lines, circles and splines, and what is built along them: tubes, troughs,
 * movers and colliders. Lines and splines are made in code through Make, while things with more
 * settings are written as a small template, loaded and copied. Positions on a path are given as an
 * alpha from 0 to 1. The expected numbers follow from the points, so they have to change together.
 */
using Corvane.Paths;
using BezierPath = Corvane.Paths.SplinePath;

namespace Tidewick.Tests.Paths;

public sealed class PathTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Only a LinePath takes the points; for other kinds of path they are ignored.
    /// </summary>
    private T Make<T>(params Vector3[] points) where T : PathBase, new()
    {
        var path = world.Make<T>();
        if (path is LinePath line) line.Points = points;
        return path;
    }

    [Fact]
    public void ALineGoesFromPointToPoint()
    {
        var line = Make<LinePath>(new(0, 0, 0), new(1, 0, 0), new(1, 0, 3));
        // Each stretch gets the same share of alpha however long it is. The first is 1 long and
        // the second 3, yet 0.5 is the corner between them and 0.25 the middle of the first.
        Assert.Equal(new(0.5f, 0, 0), line.GetPoint(0.25f));
        Assert.Equal(new(1, 0, 0), line.GetPoint(0.5f));
        Assert.Equal(new(0, 0, 3), line.GetVelocity(1f));
        Assert.Equal(4f, line.GetLength(), 1e-4f);
        // The nearest point is (1, 0, 1.5), half way along the second stretch: 0.5 + 0.25.
        Assert.Equal(0.75f, line.GetNearestAlpha(new(2, 0, 1.5f), 10), 0.01f);
        Assert.True(line.Clockwise);
        Assert.Equal(Vector3.Back, line.GetNormal(0.1f));

        line.Points = [.. line.Points.Reverse()];
        Assert.False(line.Clockwise);
        Assert.Equal(Vector3.Back, line.GetNormal(0.9f));

        line.SetLoop(true);
        // Closing the line adds a third stretch from (0, 0, 0) back to (1, 0, 3), and 5/6 is the
        // middle of it.
        Assert.Equal(new(0.5f, 0, 1.5f), line.GetPoint(5f / 6f));
    }

    /// <summary>
    /// The half circle ends at 180 degrees. 200 is 20 past that end and 160 from the start, so it
    /// goes to 1; 300 is 60 from the start and 120 from the end, so it goes to 0.
    /// </summary>
    [Theory] // degrees round the circle, of which there is half, and where that is on the path
    [InlineData(90f, 0.5f)]
    [InlineData(200f, 1f)]
    [InlineData(300f, 0f)]
    public void HalfACircleSendsStraysToItsNearerEnd(float degrees, float alpha)
    {
        world.WriteContent("Half.template", "CirclePath: { circleRadius: 2 fillAmount: .5 loop: yes }");
        var circle = Assets.Load<CirclePath>("Half").Copy();
        // The template asks for a loop, but half a circle cannot be closed.
        Assert.False(circle.Loop);
        Assert.True(circle.GetPoint(1f) == Vector3.Back * 2f);
        Assert.Equal(alpha, circle.GetNearestAlpha(Quaternion.AngleAxis(degrees, Vector3.Up) * Vector3.Forward * 3f, 1), 1e-4f);
    }

    [Fact]
    public void HandlesOfASplineFollowTheirNode()
    {
        var spline = Make<BezierPath>();
        // The second curve shares point 3 with the first, so points 2 and 4 are the handles on
        // either side of that node.
        spline.AddCurve();
        Assert.Equal(new(7, 0, 0), spline.GetPoint(1f));
        Assert.Equal(new(4, 0, 0), spline.GetPoint(0.5f));

        spline.SetControlPoint(3, new(4, 1, 0), moveGuides: true);
        Assert.Equal((new Vector3(3, 1, 0), new Vector3(5, 1, 0)), (spline.Points[2], spline.Points[4]));
        spline.SetControlPoint(4, new(4, 3, 0), moveGuides: false); // mirrored: the other goes down
        // The handle was put 2 above the node at (4, 1, 0), so its partner goes 2 below.
        Assert.Equal(new(4, -1, 0), spline.Points[2]);
        spline.SetControlPointMode(3, BezierControlPointMode.Aligned);
        spline.SetControlPoint(2, new(3, 1, 0), moveGuides: false); // in line, at its own distance
        // Point 4 was 2 away from the node and keeps that distance while it turns opposite to
        // point 2: 4 + 2 = 6.
        Assert.Equal(new(6, 1, 0), spline.Points[4]);
        spline.SetControlPointMode(3, BezierControlPointMode.Free);
        spline.SetControlPoint(2, Vector3.Zero, moveGuides: false);
        Assert.Equal(new(6, 1, 0), spline.Points[4]);
    }

    [Fact]
    public void TubesAndTroughsHaveARingEverySoManyMetres()
    {
        world.WriteContent("Tube.template", "Corvane.Paths.SplinePath: {} MeshRenderer: {} Corvane.Paths.PathMesh: { path: . }");
        var tube = Assets.Load<PathMesh>("Tube").Copy();
        var mesh = tube.Get<MeshRenderer>().Mesh;
        Assert.Equal(2 + (6 * 11), mesh.VertexCount);
        Assert.Equal(3.1f, mesh.Bounds.Size.x, 0.001f);
        Assert.InRange(mesh.Bounds.Size.y, 0.18f, 0.201f);
        tube.SetFillAmount(0f);
        // Even an empty tube keeps two rings. The mesh is read from the renderer again, as the
        // variable may still hold the earlier one.
        Assert.Equal(2 + (2 * 11), tube.Get<MeshRenderer>().Mesh.VertexCount);

        world.WriteContent("Trough.template", "Corvane.Paths.SplinePath: {} MeshRenderer: {} SlideMesh: { thickness: .02 }");
        var trough = Assets.Load<SlideMesh>("Trough").Copy();
        mesh = trough.Get<MeshRenderer>().Mesh;
        Assert.Equal((5 * 20) + (5 * 4) + 40, mesh.VertexCount);
        // What is seen and what is solid share one mesh.
        Assert.Same(mesh, trough.Get<MeshCollider>().Mesh);
    }

    [Fact]
    public void AMoverTurnsRoundAtTheEnds()
    {
        world.WriteContent("Mover.template", """
            inside: {
              Line: { LinePath: { points: [[0 0 0] [1 0 0]] } }
              Cart: { Body: { isKinematic: yes } PathMover: { path: ../Line rigidbody: . speed: 1 pauseAtEnds: yes pauseAtEndsTime: .5 } }
            }
            """);
        var cart = Assets.Load<SceneObject>("Mover").Copy().GetBelow<Body>();
        // It rests for 0.5 and then moves at 1 per second, so after 1.4 seconds it is at 0.9. It
        // arrives at 1.5, is still resting at 1.8, leaves at 2.0 and is on its way back at about
        // 0.6 after 2.4.
        world.Run(1.4f); // it rests at first
        Assert.Equal(0.9f, cart.Position.x, 0.03f);
        world.Run(0.4f);
        Assert.Equal(1f, cart.Position.x, 0.03f);
        world.Run(0.6f);
        Assert.InRange(cart.Position.x, 0.2f, 0.75f);
    }

    [Fact]
    public void CapsulesMakeTheFilledPartSolid()
    {
        world.WriteContent("Rail.template", "LinePath: { points: [[0 0 0] [5 0 0]] } Corvane.Paths.PathCollision: { path: . }");
        var rail = Assets.Load<PathCollision>("Rail").Copy();
        world.Step();
        Assert.Equal(4, rail.Colliders.Count);
        Assert.True(IsSolid(3.6f) && !IsSolid(4.9f)); // the last one ends where the filled part does, not before
        rail.SetFillAmount(0.5f);
        // The colliders follow the new amount at once, without a step in between.
        Assert.True(IsSolid(1.1f) && !IsSolid(1.8f));

        // A ray from above asks whether there is anything to hit, so nothing else solid may lie
        // below these places.
        static bool IsSolid(float x) => Physics.Raycast(new(x, 1, 0), Vector3.Down, out _);
    }
}
