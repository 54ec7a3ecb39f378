/*
 * Exercises water in two ways. One test has a mouse player open the basin's tap by its lever and
 * leave it running over a duck, and the other drops a duck and a sponge into the fountain's water.
 * xUnit builds the class anew for each test, so no water or wet object carries over, and Dispose
 * ends the world.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Food;

/// <summary>A guest with a mouse at the basin in their room.</summary>
public sealed class WashingTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void AMuddyDuckGetsCleanUnderTheTap()
    {
        Resort.Open("GuestRoom");
        world.GoTo("GuestRoom/InMyRoom");
        var basin = Find<DispenseFluidOnLever>("Washstand");
        var duck = Find<LiquidChangingItem>();
        var spout = basin.Transform.Find("Spout").Get<GravityDispensingItem>();
        Assert.False(spout.IsDispensing);

        world.Take(basin.Transform.Find("Handle/Grip"));
        world.PointAt(basin.Transform.ToWorldPoint(new(0f, 1.06f, 0.02f)), 60);
        world.HoldButton(false);
        world.Run(1.5f);
        Assert.True(spout.IsDispensing); // it stays as it was left
        Assert.InRange(spout.DispenseQuantityMLPerSecond, 60f, 320f);
        Assert.True(duck.Clean);

        // The handle still stands open here, so only the missing fluid can stop the spout, and one
        // step must be enough.
        spout.SetFluidToDispense(null); // the main is shut
        world.Step();
        Assert.False(spout.IsDispensing);
    }

    [Fact]
    public void WaterAnywhereCleansAndSoaks()
    {
        Resort.Open("Square");
        world.GoTo("Square/AtTheFountain");
        var water = Find<WorldItem>("FountainDuck").Transform.Position;
        var duck = SpawnUtils.SpawnFromTemplate(Assets.Load<LiquidChangingItem>("GuestRoom/MuddyDuck"), water + (Vector3.Down * 0.1f));
        var sponge = SpawnUtils.SpawnFromTemplate(Assets.Load<SpongeController>("GuestRoom/Sponge"), water + (Vector3.Up * 0.1f));
        world.Run(2f);
        Assert.True(duck.Clean);
        // The range starts above 1, so a sponge that stayed at a scale of 1 fails.
        Assert.InRange(sponge.Transform.LocalScale.x, 1.02f, 1.12f);
    }
}
