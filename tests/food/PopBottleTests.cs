/*
 * Shakes a bottle with mouse pushes until its cork flies, then checks that the open bottle only
 * loses pressure. The constructor opens the scene and goes to the bar before it looks for the
 * bottle the test works on.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Food;

/// <summary>A capped bottle of lemonade in the hands of somebody who can't leave it alone.</summary>
public sealed class PopBottleTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly CarbonatedBottleController bottle;

    public PopBottleTests()
    {
        Resort.Open("Galley");
        world.GoTo("Galley/AtTheBar");
        bottle = Find<CarbonatedBottleController>();
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void AMousePlayerShakesItUntilTheCorkFlies()
    {
        world.Take(bottle);
        world.PointAt(bottle.Transform.Position + new Vector3(0f, 0.35f, 0f), 60);
        Assert.Equal(0f, bottle.Pressure);

        var mouth = bottle.Transform.Find("Mouth").Get<AttachPoint>();
        var cork = mouth.FirstAttachedItem;
        float before = 0f;
        for (int i = 0; i < 8 && mouth.HasChildren; i++)
        {
            // Read before the push, so that after the loop it holds the pressure with which the
            // last shake began. Had the first shake popped the cork, it would be 0 and fail the
            // range below.
            before = bottle.Pressure;
            Shake(frames: 10, i % 2 == 0 ? 45f : -45f);
        }
        Assert.False(mouth.HasChildren);
        Assert.InRange(before, 0.5f, 1f); // it took some shaking
        world.Step(5);
        Assert.True(cork.Rigidbody.Velocity.Length > 2f);

        // Open, it foams itself out, and can't be shaken any more.
        float open = bottle.Pressure;
        for (int i = 0; i < 4; i++) Shake(frames: 10, i % 2 == 0 ? 45f : -45f);
        // Four shakes of 10 frames make 40, at a loss of a quarter per unit of time; any pressure
        // gained by shaking would break the sum.
        Assert.Equal(open - (40 * TestWorld.Frame / 4f), bottle.Pressure, 0.03f);
        Assert.Contains(bottle.AllBelow<ParticleSystem>(), static f => f.Name == "Foam" && f.IsPlaying);
    }

    private void Shake(int frames, float pixels) => world.PushMouse(new(pixels, 0f), frames);
}
