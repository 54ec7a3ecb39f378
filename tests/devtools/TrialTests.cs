using QuillfenVRTools;

namespace Tidewick.Tests.DevTools;

public sealed class TrialTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheNearestSpotLiesBetweenTheEnds()
    {
        foreach (var (point, nearest) in ((Vector3, Vector3)[])[(new(1f, 5f, 0f), new(1f, 0f, 0f)), (new(9f, 1f, 0f), new(2f, 0f, 0f)), (new(-1f, 0f, 3f), default)])
            Assert.Equal(nearest, MathTest.ProjectPointLineClamped(default, new(2f, 0f, 0f), point));
        Assert.Equal(Vector3.One, MathTest.ProjectPointLineClamped(Vector3.One, Vector3.One, default));
    }

    [Fact]
    public void AChildMeetsItsTargetFaceToFace()
    {
        var target = new SceneObject("target", null, new(1f, 2f, 3f)).Transform;
        target.Rotation = Quaternion.Euler(20f, 50f, 10f);
        var child = new SceneObject("child", new SceneObject("parent", null, Vector3.Left).Transform, Vector3.Up).Transform;
        child.LocalRotation = Quaternion.Euler(0f, 70f, 30f);
        CalculateSyncOffsetTest.OrientParent(target, child);
        Assert.Equal(0f, Vector3.Distance(target.Position, child.Position) + Vector3.Distance(target.Forward, -child.Forward) + Vector3.Distance(target.Up, child.Up), 0.001f);
    }

    [Fact]
    public void MainColorsDiffer()
    {
        Color red = new(1f, 0f, 0f), rosy = new(1f, 0.4f, 0f), blue = new(0f, 0f, 1f), lone = new(0f, 1f, 0f);
        List<Color> samples = [blue, blue, red, red, red, rosy, rosy, lone];
        Assert.Equal([red, blue], ColorAnalysis.Choose(samples, 5));
        Assert.Equal([red], ColorAnalysis.Choose(samples, 1));
    }
}
