/*
 * Puts a few beach props through their paces in a simulated world. xUnit builds a new instance for
 * each test, so the constructor opens the beach afresh and lets it settle for five steps. A test
 * then moves things by code or scripted input, runs time forward and looks at what came of it.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Beach;

/// <summary>What belongs to the beach.</summary>
public sealed class BeachToysTests : IDisposable
{
    private readonly TestWorld world = new();

    public BeachToysTests()
    {
        Resort.Open("Beach");
        world.Step(5);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ABucketOfSeaIsLivedIn()
    {
        var bucket = Find<PickupableItem>("Bucket");
        var minnows = bucket.Transform.Find("Minnows").SceneObject;
        Assert.False(minnows.ActiveSelf);
        bucket.Transform.Position = new Vector3(9f, -0.15f, 0f);
        world.Run(0.5f);
        Assert.True(minnows.ActiveSelf);
        bucket.Transform.Position = new Vector3(0f, 1f, -5f);
        world.Run(0.5f);
        Assert.False(minnows.ActiveSelf);
    }

    [Fact]
    public void TheTriggerPumpsTheWaterGun()
    {
        world.GoTo("Beach/AtTheSunbed");
        world.Take(Find<SuperSoaker>());
        Input.Keys.Report(Key.E, true);
        world.Run(0.2f);
        // After 0.2 seconds the pump has to be under way, so both ends of its travel, 0 and 1,
        // count as failure.
        Assert.InRange(Find<GrabbableSlider>("Pump").NormalizedAxisValue, 0.2f, 0.8f);
    }

    [Theory] // where one goes with a ball of sand in the hand, and whether it comes along
    [InlineData("Beach/AtTheWater", true)]
    [InlineData("Beach/ToTheTerrace", false)]
    public void SandStaysAtTheBeach(string zone, bool comesAlong)
    {
        var ball = Find<PickupableItem>("SandBall");
        var hand = Rig.Hands[1].InteractionHandController;
        Play("0: { right: { at: [.3 1.3 .4] grip: down } }");
        world.Step(20);
        hand.GrabGrabbable(ball);
        world.Step(5);
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>(zone), instant: true);
        world.Step(5);
        // Travel may destroy the ball, and the null check comes first so that a lost ball reads as
        // false.
        Assert.Equal(comesAlong, ball != null && ball.IsCurrInHand);
    }
}
