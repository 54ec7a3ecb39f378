/*
 * Pins the numeric conventions of the engine's maths: comparison limits, wrapping, signed angles,
 * damping, noise, random draws, colour conversion and ray hits. The tests call the static helpers
 * and value types directly and compare with hand-worked numbers, so a failure points at one
 * convention. The random tests share the global state of SharedRandom and seed it before drawing,
 * which makes their draws repeatable.
 */
namespace Tidewick.Tests.MathsTests;

public class MathsTests
{
    [Fact]
    public void LimitsAreTheSharedOnes()
    {
        // The lengths straddle 1e-5: == treats vectors closer than that as equal, so 9.9e-6 counts
        // as zero and 1.01e-5 does not.
        Assert.True(new Vector3(9.9e-6f, 0, 0) == Vector3.Zero);
        Assert.False(new Vector3(1.01e-5f, 0, 0) == Vector3.Zero);
        // A length of exactly 1e-5 is still too short to have a direction and gives zero; 1.1e-5
        // gives a full unit vector.
        Assert.Equal(Vector3.Zero, new Vector3(1e-5f, 0, 0).Normalized);
        Assert.Equal(Vector3.Right, new Vector3(1.1e-5f, 0, 0).Normalized);
        // Quaternion.Angle reads a turn of 0.1 degrees as exactly 0 but one of 0.2 as itself, so a
        // test that expects 0 can't see errors this small.
        Assert.Equal(0f, Quaternion.Angle(Quaternion.Identity, Quaternion.Euler(0.1f, 0, 0)));
        Assert.Equal(0.2f, Quaternion.Angle(Quaternion.Identity, Quaternion.Euler(0.2f, 0, 0)), 0.01f);
        // Vector3.Angle accepts far shorter vectors than Normalized does: 2e-15 still yields 90
        // degrees, and only around 1e-15 does it fall back to 0.
        Assert.Equal(0f, Vector3.Angle(Vector3.Up, new Vector3(9e-16f, 0, 0)));
        Assert.Equal(90f, Vector3.Angle(Vector3.Up, new Vector3(2e-15f, 0, 0)), 0.001f);
    }

    /// <summary>
    /// Negative values come in from the far end: with length 2, -0.5 repeats to 1.5, while there
    /// and back mirrors it to 0.5. The last row guards rounding: -1e-9 + 360 is 360 in a float, and
    /// a repeated value must read 0 there, not the length.
    /// </summary>
    [Theory] // value, length, repeated, there and back
    [InlineData(0.5f, 2f, 0.5f, 0.5f)]
    [InlineData(2.5f, 2f, 0.5f, 1.5f)]
    [InlineData(-0.5f, 2f, 1.5f, 0.5f)]
    [InlineData(-1e-9f, 360f, 0f, 0f)]
    public void NumbersWrap(float x, float length, float repeated, float pingPong)
    {
        Assert.Equal(repeated, Maths.Repeat(x, length), 1e-5f);
        Assert.Equal(pingPong, Maths.PingPong(x, length), 1e-5f);
    }

    /// <summary>
    /// The way is signed and at most half a turn: from -170 to 530 is 700 degrees, less two full
    /// turns leaves -20. Exactly opposite angles go the positive way, 180.
    /// </summary>
    [Theory]
    [InlineData(350f, 10f, 20f)]
    [InlineData(10f, 350f, -20f)]
    [InlineData(0f, 180f, 180f)]
    [InlineData(-170f, 530f, -20f)]
    public void AnglesGoTheShortWay(float from, float to, float way)
    {
        Assert.Equal(way, Maths.DeltaAngle(from, to), 1e-3f);
        // Both results count on from the start and aren't wrapped: -170 towards 530 gives -175,
        // not 185.
        Assert.Equal(from + (way / 4f), Maths.LerpAngle(from, to, 0.25f), 1e-3f);
        Assert.Equal(from + Math.Clamp(way, -5f, 5f), Maths.MoveTowardsAngle(from, to, 5f), 1e-3f);
    }

    [Fact]
    public void SignedAngleIsClockwiseSeenFromTheAxis()
    {
        Assert.Equal(90f, Vector3.SignedAngle(Vector3.Forward, Vector3.Right, Vector3.Up), 1e-3f);
        Assert.Equal(-90f, Vector3.SignedAngle(Vector3.Forward, Vector3.Left, Vector3.Up), 1e-3f);
        // In 2D the sign is the other way round: right to up, counter-clockwise with y upwards, is
        // positive.
        Assert.Equal(90f, Vector2.SignedAngle(Vector2.Right, Vector2.Up), 1e-3f);
    }

    [Theory] // seconds per frame; even frames as long as the whole way neither swing nor explode
    [InlineData(0.01f)]
    [InlineData(0.1f)]
    [InlineData(5f)]
    public void SmoothDampArrivesWithoutSwinging(float frame)
    {
        float x = 0f, speed = 0f, fastest = 0f;
        // Ten smoothing times, or nine frames if that is longer: with frames of 5 s the loop runs
        // to 45 s.
        for (float t = 0f; t < MathF.Max(3f, frame * 9f); t += frame)
        {
            float before = x;
            x = Maths.SmoothDamp(x, 1f, ref speed, 0.3f, topSpeed: 2f, seconds: frame);
            // The lower bound is the former position and the upper one the target, so both a step
            // back and an overshoot fail.
            Assert.InRange(x, before, 1f);
            fastest = MathF.Max(fastest, (x - before) / frame);
        }
        Assert.Equal(1f, x, 0.001f);
        Assert.InRange(fastest, 0f, 2f);

        // A target that moves on is followed at its speed, about the smoothing time behind.
        (x, speed) = (0f, 0f);
        // The target moves one unit a second and ends near 3; a lag of 0.3 leaves x near 2.7, with
        // speed equal to the target's.
        for (float t = 0f; t < 3f; t += 0.01f) x = Maths.SmoothDamp(x, t, ref speed, 0.3f, seconds: 0.01f);
        Assert.Equal(2.7f, x, 0.02f);
        Assert.Equal(1f, speed, 0.01f);
    }

    [Fact]
    public void NoiseIsSmoothAndFillsItsRange()
    {
        float least = 1f, most = 0f, sum = 0f;
        for (int i = 0; i < 40_000; i++)
        {
            // i % 200 picks the column and i / 200 the row of a 200 by 200 grid. Steps of 0.37 and
            // 0.41 spread the samples between whole coordinates, on both sides of zero.
            float x = -50f + (i % 200 * 0.37f), y = -50f + (i / 200 * 0.41f), n = Maths.Noise(x, y);
            Assert.Equal(n, Maths.Noise(x + 0.001f, y - 0.001f), 0.01f);
            (least, most, sum) = (MathF.Min(least, n), MathF.Max(most, n), sum + n);
        }
        Assert.Equal(0.5f, sum / 40_000, 0.01f);
        Assert.InRange(least, 0f, 0.12f);
        Assert.InRange(most, 0.88f, 1f);
        // At this point, whose coordinates are whole, the value must be the exact middle, without
        // tolerance.
        Assert.Equal(0.5f, Maths.Noise(-7f, 12f));
    }

    [Fact]
    public void RandomCanBeBorrowedAndGivenBack()
    {
        SharedRandom.Seed(1);
        // Taken before the next draw and put back after a reseed and two more draws, so the state
        // must be a value that later draws leave alone.
        var kept = SharedRandom.State;
        float next = SharedRandom.Value;
        // The name has four letters, so this is the same seed as the 4 below and must give the
        // same two draws.
        SharedRandom.Seed("Rose".Length);
        float[] flowers = [SharedRandom.Value, SharedRandom.Value];
        SharedRandom.State = kept;
        Assert.Equal(next, SharedRandom.Value);
        SharedRandom.Seed(4);
        Assert.Equal(flowers, new[] { SharedRandom.Value, SharedRandom.Value });
    }

    [Fact]
    public void RandomDrawsAreEven()
    {
        SharedRandom.Seed(0);
        const int draws = 60_000;
        var dice = new int[6];
        var (ball, shell, disc) = (Vector3.Zero, Vector3.Zero, Vector2.Zero);
        int inInnerHalf = 0;
        for (int i = 0; i < draws; i++)
        {
            // The upper bound is exclusive for whole numbers: a 6 would fall outside the array and
            // throw.
            dice[SharedRandom.Range(0, 6)]++;
            Assert.InRange(SharedRandom.Range(-0.1f, 0.3f), -0.1f, 0.3f);
            var inside = SharedRandom.InsideSphere;
            if (inside.Length < 0.5f) inInnerHalf++;
            // Adding each draw divided by their count leaves the mean, which comes near zero
            // unless the draws lean to one side.
            ball += inside / draws;
            Assert.Equal(1f, SharedRandom.OnSphere.Length, 1e-5f);
            shell += SharedRandom.OnSphere / draws;
            disc += SharedRandom.InsideCircle / draws;
        }
        // 60,000 draws over six faces make 10,000 each; the band allows 4 percent either way.
        Assert.All(dice, count => Assert.InRange(count, 9_600, 10_400));
        // A ball of half the radius holds 0.5³ = 0.125 of the volume. Drawing the radius evenly
        // would put half of the points there.
        Assert.Equal(0.125f, inInnerHalf / (float)draws, 0.01f);
        Assert.True(ball.Length < 0.02f && shell.Length < 0.02f && disc.Length < 0.02f);
        // A span of one value has one answer even at the lowest int, and an empty range returns
        // its bound instead of throwing.
        Assert.Equal(int.MinValue, SharedRandom.Range(int.MinValue, int.MinValue + 1));
        Assert.Equal(3, SharedRandom.Range(3, 3));
    }

    [Fact]
    public void ColorsKeepTheirHue()
    {
        // Grey and black have no hue of their own, yet must survive the way there and back as
        // well.
        foreach (var color in new[] { Color.Red, Color.Yellow, new Color(0.2f, 0.7f, 0.4f), new Color(0.3f, 0.1f, 0.9f), Color.Grey, Color.Black })
        {
            var (h, s, v) = color.ToHsv();
            Assert.True(color == Color.FromHsv(h, s, v), $"{color} came back as {Color.FromHsv(h, s, v)}");
            Assert.True(Vector4.Distance(color, color.Linear.Gamma) < 1e-4f);
        }
        Assert.Equal((1f / 3f, 1f, 1f), Color.Green.ToHsv());
        // 0.2140 is the sRGB curve at one half: ((0.5 + 0.055) / 1.055)^2.4.
        Assert.Equal(0.2140f, Color.Grey.Linear.r, 0.0001f);
    }

    [Fact]
    public void RaysMeetBoxesAndPlanes()
    {
        // The second argument is the half size: the box spans 4 to 6 in z. The hit at 4 with a
        // direction of length 3 shows that distance is in units of length, not in multiples of the
        // direction.
        var box = new Bounds(new Vector3(0, 0, 5), Vector3.One);
        Assert.True(box.Intersects(new Ray(Vector3.Zero, Vector3.Forward * 3f), out float distance));
        Assert.Equal(4f, distance, 1e-5f);
        Assert.False(box.Intersects(new Ray(Vector3.Zero, Vector3.Back), out _));
        Assert.False(box.Intersects(new Ray(new Vector3(1.1f, 0, 0), Vector3.Forward), out _));
        // A ray that starts inside meets the box at once, at distance 0.
        Assert.True(box.Intersects(new Ray(box.center, Vector3.Up), out distance));
        Assert.Equal(0f, distance);

        // The negative scale would swap least and most if the extents were merely multiplied. Each
        // of the eight corners is scaled, turned and moved by hand and must lie within, give or
        // take rounding.
        var turned = box.Transformed(Matrix4x4.PositionRotationScale(Vector3.Up, Quaternion.Euler(0, 90, 45), new Vector3(1, -2, 1)));
        foreach (float x in new[] { -1f, 1f })
            foreach (float y in new[] { -1f, 1f })
                foreach (float z in new[] { 4f, 6f })
                    Assert.True(turned.Grown(1e-4f).Contains(Vector3.Up + (Quaternion.Euler(0, 90, 45) * new Vector3(x, -2 * y, z))));

        // The normal is given with length 2 but must be brought to 1: the point at height 3 is 2
        // above the plane at height 1, where a raw normal would say 4.
        var floor = new Plane(Vector3.Up * 2f, new Vector3(7, 1, 7));
        Assert.Equal(2f, floor.DistanceTo(new Vector3(0, 3, 0)), 1e-5f);
        Assert.True(floor.Intersects(new Ray(new Vector3(0, 3, 0), Vector3.Down), out distance));
        Assert.Equal(2f, distance, 1e-5f);
        Assert.False(floor.Intersects(new Ray(new Vector3(0, 3, 0), Vector3.Up), out distance));
    }
}
