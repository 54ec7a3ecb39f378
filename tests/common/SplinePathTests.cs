/*
 * Checks the path that a spline's guides describe, and the optimised form that GetOptimizedPath
 * returns. PathOf lays out guides at the positions given by Guide, and the tests compare both
 * forms with those positions and with each other. The optimised path is kept once it has been
 * made, so guides moved later show in the spline alone.
 */
namespace Tidewick.Tests.Common;

public sealed class SplinePathTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(5)]
    public void LeadsFromTheFirstGuideToTheLast(int guides)
    {
        var spline = PathOf(guides);
        var path = spline.GetOptimizedPath();
        var (start, end) = (Guide(0), Guide(guides - 1));
        Assert.Equal(start, path.GetPoint(0f));
        Assert.Equal(end, path.GetPoint(1f));
        Assert.Equal(spline.GetSpline().Length, path.SplineLength, 0.02f);
        for (float p = 0.05f; p < 1f; p += 0.1f)
            Assert.True(Vector3.Distance(path.GetPoint(p), spline.GetSpline().PointAt(p)) < 0.02f);

        // Ahead of the end there is the end itself.
        Assert.Equal((end - path.GetPoint(0.995f)).Normalized, path.GetForward(0.995f));
        // Nothing lies ahead of 1, so the direction is the one from 0.99 to the end.
        Assert.Equal((end - path.GetPoint(0.99f)).Normalized, path.GetForward(1f));
        // Forward looks 0.01 ahead: from 0.5 that is the point at 0.51, and standing on it leaves
        // no direction, hence zero.
        Assert.Equal(Vector3.Zero, path.GetForward(path.GetPoint(0.51f), 0.5f));
    }

    [Fact]
    public void KeepsItsOptimisedFormWhenGuidesMove()
    {
        var spline = PathOf(5);
        var path = spline.GetOptimizedPath();
        spline.Transform.Find("SplineGuides").Child(0).Position = Vector3.Up * 3f;
        spline.ForceSplineUpdate();
        Assert.Equal(Vector3.Up * 3f, spline.GetSpline().PointAt(0f));
        Assert.Same(path, spline.GetOptimizedPath());
        Assert.Equal(Guide(0), path.GetPoint(0f));
    }

    [Fact]
    public void AnEmptyPathStaysWhereItIs()
    {
        var spline = world.Make<SplinePath>(at: Vector3.Up);
        Assert.True(spline.Transform.Find("SplineGuides"));
        Assert.Null(spline.GetSpline());
        Assert.Equal(Vector3.Up, spline.GetOptimizedPath().GetPoint(0.5f));
    }

    /// <summary>
    /// Guide 3 is (3, 1, 1.5); y alternates between 0 and 1, so three or more guides never lie on
    /// one line.
    /// </summary>
    private static Vector3 Guide(int i) => new(i, i % 2, i * 0.5f);

    private static SplinePath PathOf(int guides)
    {
        var thing = new SceneObject("Path");
        var parent = new SceneObject("SplineGuides", thing.Transform);
        for (int i = 0; i < guides; i++) _ = new SceneObject($"Guide-{i}", parent.Transform, Guide(i));
        // Added last, so that the guides are already in place when the component is created.
        return thing.Add<SplinePath>();
    }
}
