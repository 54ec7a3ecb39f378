/*
 * Checks two geometry helpers of SDFMeshUtils with fixed numbers: whether a triangle touches a
 * box, and how far along a ray a triangle is met.
 */
using QuillfenVR.Environment;

namespace Tidewick.Tests.Environment;

public class TrianglesInBoxesTests
{
    /// <summary>
    /// The second argument is half the size, so the cube runs from 0 to 2 on each axis: a triangle
    /// at x = 2 touches, one at 2.5 doesn't.
    /// </summary>
    private static readonly Bounds Box = new(Vector3.One, Vector3.One);

    [Theory]
    [InlineData(true, 2f, 0f, 0f, 2f, 2f, 0f, 2f, 0f, 2f)] // on a side
    [InlineData(true, -9f, 1f, -9f, 9f, 1f, -9f, 0f, 1f, 20f)] // right through
    [InlineData(false, 3f, 0f, 0f, 3f, 2f, 0f, 3f, 0f, 2f)]
    [InlineData(false, 9f, -3f, 1f, -3f, 9f, 1f, 9f, 9f, 1f)] // passes a corner, though its own box overlaps
    [InlineData(false, 2.5f, 1f, -9f, 2.5f, 1f, 9f, 9f, 1f, 0f)]
    public void KnowsWhetherTheyTouch(bool expected, float ax, float ay, float az, float bx, float by, float bz, float cx, float cy, float cz) =>
        Assert.Equal(expected, SDFMeshUtils.TriangleIntersectsBounds(new(ax, ay, az), new(bx, by, bz), new(cx, cy, cz), Box));

    [Theory]
    [InlineData(0f, 0f, -2f, true, 2f)]
    [InlineData(0f, 0f, 3f, false, -3f)] // it lies behind
    [InlineData(5f, 0f, -2f, false, 0f)]
    public void RaysMeetWhatIsAhead(float x, float y, float z, bool expected, float expectedDistance)
    {
        // Behind the start the distance is negative, here -3; beside the triangle it is 0.
        bool hits = SDFMeshUtils.RayTriangleIntersectDistance(
            new Ray(new(x, y, z), Vector3.Forward), new(-1f, -1f, 0f), new(1f, -1f, 0f), new(0f, 2f, 0f), out float distance, out _);
        Assert.Equal((expected, expectedDistance), (hits, distance));
    }
}
