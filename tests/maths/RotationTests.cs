/*
 * Pins the conventions of Quaternion: the order of Euler turns, the range of angles read back, and
 * the agreement of looking, turning and multiplying with one another. One test compares
 * components; the others compare what a rotation does, since different angles can mean the same
 * rotation. LookAndTurn draws its directions after seeding SharedRandom, so a failing round can be
 * repeated.
 */
namespace Tidewick.Tests.MathsTests;

public class RotationTests
{
    /// <summary>
    /// The last row settles the order: x after z gives y = -0.5, while z after x would give +0.5.
    /// </summary>
    [Theory] // degrees about x, y, z; the quaternion
    [InlineData(180, 90, 0, 0.707107f, 0, -0.707107f, 0)]
    [InlineData(0, 90, 0, 0, 0.707107f, 0, 0.707107f)]
    [InlineData(90, 0, 90, 0.5f, -0.5f, 0.5f, 0.5f)]
    public void EulerTurnsAboutZThenXThenY(float x, float y, float z, float qx, float qy, float qz, float qw)
    {
        var q = Quaternion.Euler(x, y, z);
        // Compares the components themselves, so the negated quaternion fails here although it is
        // the same rotation.
        Assert.Equal(0f, Vector4.Distance(new(qx, qy, qz, qw), new(q.x, q.y, q.z, q.w)), 1e-5f);
    }

    [Fact]
    public void AnglesReadBackFrom0To360()
    {
        for (int x = -180; x <= 180; x += 15)
            for (int y = -180; y <= 180; y += 15)
                for (int z = -180; z <= 180; z += 15)
                {
                    var q = Quaternion.Euler(x, y, z);
                    var angles = q.EulerAngles;
                    // The angles may differ from those put in, as several triples mean one
                    // rotation; only the rotation has to come back.
                    Assert.True(Quaternion.Angle(q, Quaternion.Euler(angles)) < 0.1f, $"({x}, {y}, {z}) reads {angles}");
                    // The limit shuts out 360 itself, which rounding could otherwise produce from
                    // an angle just below zero.
                    for (int i = 0; i < 3; i++) Assert.InRange(angles[i], 0f, 359.9999f);
                }
        // Nearly straight up, where two axes become one, nothing may jump.
        foreach (float x in new[] { 89f, 89.9f, 89.99f, 90f, 90.01f, -89.95f })
            Assert.True(Quaternion.Angle(Quaternion.Euler(x, 30, 20), Quaternion.Euler(Quaternion.Euler(x, 30, 20).EulerAngles)) < 0.1f, $"{x}");
    }

    [Fact]
    public void LookAndTurn()
    {
        SharedRandom.Seed(5);
        for (int i = 0; i < 200; i++)
        {
            var (a, b) = (SharedRandom.OnSphere, SharedRandom.OnSphere);
            var look = Quaternion.LookRotation(a, b);
            Same(a, look * Vector3.Forward);
            Same(Vector3.ProjectOnPlane(b, a).Normalized, look * Vector3.Up);
            Same(b, Quaternion.FromTo(a, b) * a);
            // Between opposite directions the axis is not determined, but some half turn must
            // still be found.
            Same(-a, Quaternion.FromTo(a, -a) * a);

            var (p, q) = (SharedRandom.Rotation, SharedRandom.Rotation);
            float way = Quaternion.Angle(p, q);
            Assert.Equal(way * 0.25f, Quaternion.Angle(p, Quaternion.Slerp(p, q, 0.25f)), 0.1f);
            Assert.Equal(MathF.Min(10f, way), Quaternion.Angle(p, Quaternion.RotateTowards(p, q, 10f)), 0.1f);
            // No two rotations are more than 180 degrees apart, so a step of 181 must arrive.
            Assert.Equal(0f, Quaternion.Angle(q, Quaternion.RotateTowards(p, q, 181f)));
            // In a product the right-hand rotation acts first.
            Same(p * (q * a), p * q * a);
            Same(p * a, Matrix4x4.PositionRotationScale(default, p, Vector3.One).Vector(a));
        }
        // Forward and up coincide, so no upward direction is left to project; the look must still
        // go the right way.
        Same(Vector3.Up, Quaternion.LookRotation(Vector3.Up, Vector3.Up) * Vector3.Forward);
        Same(Vector3.Down, Quaternion.AngleAxis(90f, Vector3.Right) * Vector3.Forward);

        static void Same(Vector3 a, Vector3 b) => Assert.True(Vector3.Distance(a, b) < 1e-4f, $"{a} is not {b}");
    }
}
