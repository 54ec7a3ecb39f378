/*
 * Plays through the beach's small tasks with the mouse: recycling a can, throwing the ball into
 * the sea, and carrying the ball and the bucket between places. Each test goes to a spot, waits
 * for things to settle, takes or throws something, and reads the outcome from a label, a goal or
 * the scene.
 */
using QuillfenVR;
using Tidewick.Tests.Guests;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Beach;

/// <summary>What a guest with a mouse does to earn a memory of the beach.</summary>
public sealed class BeachMemoryTests : IDisposable
{
    private readonly TestWorld world = new();

    public BeachMemoryTests() => Resort.Open("Beach");

    public void Dispose() => world.Dispose();

    [Fact]
    public void WhatIsLetGoOverTheBinFallsIn()
    {
        world.GoTo("Beach/ByTheCastle");
        world.Run(1f);
        var bin = Find<BeachTrashController>("RecyclingBin").Transform;
        // There are several cans of this name, so the one nearest to the bin is taken.
        world.Take(World.Current.Scenes.FindAll<LaidOutAtHome>().Where(static l => l.Name == "EmptyCan").MinBy(l => Vector3.Distance(l.Transform.Position, bin.Position)));
        // Lets go 0.7 above the bin and a little off its middle, so the can has to fall in by
        // itself.
        world.PutOn(bin.Position + new Vector3(0.15f, 0.7f, 0f));
        world.Run(0.5f);
        Assert.Equal("1 out of 8\n Recycled", bin.Find("Label").Get<Engine.Text>().Value);
    }

    [Fact]
    public void ABallThatRolledIntoTheSeaHasToBeThrownThere()
    {
        world.GoTo("Beach/AtTheWater");
        world.Run(2f);
        var ball = Find<PickupableItem>("Ball");
        ball.Rigidbody.SetPose(new(3.2f, 0.2f, -1f), Quaternion.Identity);
        world.Run(0.3f); // before it floats out of reach
        var goal = Assets.Load<GoalData>("Goals/BallInTheSea");
        // The ball is in the water by now, but nobody threw it, so the goal must still be open.
        Assert.False(goal.IsComplete);

        world.FlickAt(ball, new(8f, 0.5f, 3f));
        world.Run(4f);
        Assert.True(goal.IsComplete);
    }

    [Fact]
    public void ABallMayBeBroughtFromElsewhere()
    {
        world.GoTo("Beach/AtTheWater");
        world.Run(1f);
        world.Take(Find<PickupableItem>("Ball"));
        world.TravelTo("Resort");
        world.TravelTo("Beach");
        world.Run(1f);
        // Read before the button goes up, because the hand no longer holds the ball afterwards.
        var ball = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        world.HoldButton(false);
        ball.Rigidbody.SetPose(new(3.2f, 1f, 3f), Quaternion.Identity);
        // The ball is set above the beach and given a speed by hand, which takes the place of a
        // mouse throw.
        ball.Rigidbody.Velocity = new(0f, 1f, 4f);
        world.Run(4f);
        Assert.True(Assets.Load<GoalData>("Goals/BallInTheSea").IsComplete);
    }

    [Fact]
    public void TheBucketMayStayInTheResort()
    {
        world.GoTo("Beach/AtTheSandTable");
        world.Run(1f);
        world.Take(Find<PickupableItem>("Bucket"));
        world.TravelTo("Resort");
        // The bucket must have come along in the hand; only then does letting go leave it behind
        // in the Resort.
        Assert.Equal("Bucket", Rig.Hands[1].InteractionHandController.CurrGrabbedItem?.Name);
        world.HoldButton(false);
        world.Run(1f);
        world.TravelTo("Beach");
        Assert.Empty(HangingBrains.Find());
    }
}
