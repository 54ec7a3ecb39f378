/*
 * Feeds a detector with points along a drawn arc, one per world step, and checks whether it
 * reports a circle and which one.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

public sealed class HandMotionTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory] // degrees drawn, how much the hand wanders off the circle: is it one?
    [InlineData(200f, 0f, false)]
    [InlineData(330f, 0f, true)]
    [InlineData(900f, 0f, true)] // it forgets the first rounds
    [InlineData(330f, 0.25f, false)]
    public void KnowsACircleWhenAHandDrawsOne(float degrees, float wander, bool isCircle)
    {
        var detector = new CircularMotionDetector(minRadius: 0.08f, maxRadius: 0.6f, minDuration: 0.4f, maxDuration: 3f);
        // The fixed seed makes the wandering the same in each run.
        var (center, random) = (new Vector3(1f, 1.5f, 0.4f), new Random(4));
        for (float angle = 0f; angle <= degrees; angle += 4f)
        {
            // A wander of 0.25 spreads the radius from 0.075 to 0.325 m around the mean of 0.2.
            float radius = 0.2f + (wander * ((float)random.NextDouble() - 0.5f));
            detector.Step(center + (Quaternion.AngleAxis(angle, Vector3.Forward) * Vector3.Up * radius));
            // Time must pass between samples, since the detector has limits on duration.
            world.Step();
        }
        Assert.Equal(isCircle, detector.Confidence > 0.5f);
        if (!isCircle) return;

        Assert.InRange(Vector3.Distance(center, detector.DetectedCircle.Center), 0f, 0.06f);
        Assert.InRange(detector.DetectedCircle.Radius, 0.12f, 0.25f);
        // The sign matters too: a positive turn about Forward must give Forward, not its opposite.
        Assert.InRange(Vector3.Dot(detector.DetectedCircle.Axis, Vector3.Forward), 0.99f, 1.01f);
    }
}
