/*
 * Plays poses of head and hand and checks by height what rises from the floor and what sinks back.
 * The constructor opens the resort and lays out three lemons for each test, as xUnit makes a new
 * instance every time. The tests with an egg and a bowl first push the lemons away and put their
 * own things in that spot. Each test then lets the world run long enough for things to rise or
 * settle before it looks at them.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Retrieval;

/// <summary>Lemons on the floor before the player, who reaches down for them with an open hand.</summary>
public sealed class FloorHoverTests : IDisposable
{
    private const float HandHeight = 0.5f;

    private readonly TestWorld world = new();
    private readonly PickupableItem[] lemons;

    public FloorHoverTests()
    {
        Resort.Open("Resort");
        // Names that begin with Lemonade also begin with Lemon, so they are taken out before the
        // first three are picked.
        lemons = [.. World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Name.StartsWith("Lemon") && !i.Name.StartsWith("Lemonade")).Take(3)];
        // The row lies at x = 0.02, 0.11 and 0.20, so a higher index is farther from the hand,
        // which is played at x = -0.04. The expected order of true and false relies on this.
        for (int i = 0; i < lemons.Length; i++) lemons[i].Rigidbody.Position = new Vector3(0.02f + (0.09f * i), 0.02f, -1.15f);
        world.Run(1f);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// 0.3 lies between the floor, where lemons start at 0.02, and the hand at 0.5. The order is
    /// that of the lemons.
    /// </summary>
    private bool[] AreUp => [.. lemons.Select(static l => l.Transform.Position.y > 0.3f)];

    [Fact]
    public void TheTwoNearestComeUpAsLongAsThePlayerLooks()
    {
        Play($"0: {{ head: {{ at: [0 1.3 -.1] turn: [66 0 0] }} right: {{ at: [-.04 {HandHeight} .1] }} }}");
        world.Run(1.5f);
        Assert.Equal([true, true, false], AreUp);
        Assert.True(lemons[0].Transform.Position.y < HandHeight, $"The lemon is at {lemons[0].Transform.Position}");
        Assert.True(FloorItemHoverManager.Instance.IsItemBeingFloated(lemons[0].PhysicsItem));

        // Whoever looks elsewhere doesn't want them.
        Play("0: { head: { turn: [0 0 0] } }");
        world.Run(1f);
        Assert.Equal([false, false, false], AreUp);
    }

    [Fact]
    public void WhatWasUpWhenThePlayerLeftIsWholeOnReturn()
    {
        // Three metres on, the lemons can't be taken for the nearest things in place of the egg.
        foreach (var lemon in lemons) lemon.Rigidbody.Position += Vector3.Forward * 3f;
        var egg = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Egg"), new(0.02f, 0.02f, -1.15f));
        world.Run(1f);
        Play($"0: {{ head: {{ at: [0 1.3 -.1] turn: [66 0 0] }} right: {{ at: [-.04 {HandHeight} .1] }} }}");
        world.Run(1.5f);
        Assert.True(egg.Transform.Position.y > 0.3f, $"The egg is at {egg.Transform.Position}");
        world.GoTo("Square/AtTheFountain");
        world.Run(2f);
        // The head is level again before the return, so that nothing calls the egg up anew and it
        // has to be found on the floor.
        Play("0: { head: { turn: [0 0 0] } }");
        world.GoTo("Resort/AtTheTable");
        world.Run(1f);
        Assert.True(egg, "The egg broke");
        Assert.True(egg.Transform.Position.y < 0.1f, $"The egg is at {egg.Transform.Position}");
    }

    [Fact]
    public void ABowlComesUpAndDownWithItsEggsWhole()
    {
        foreach (var lemon in lemons) lemon.Rigidbody.Position += Vector3.Forward * 3f;
        var bowl = Make("Items/Bowl", new(0.02f, 0.02f, -1.15f));
        // The eggs start 0.04 to either side of the bowl's middle and 0.04 above it, about 0.057
        // away. The check allows 0.15, so they may roll a little but not fall out.
        PickupableItem[] eggs = [Make("Items/Egg", new(-0.02f, 0.06f, -1.15f)), Make("Items/Egg", new(0.06f, 0.06f, -1.15f))];
        world.Run(1f);
        Play($"0: {{ head: {{ at: [0 1.3 -.1] turn: [66 0 0] }} right: {{ at: [-.04 {HandHeight} .1] }} }}");
        world.Run(1.5f);
        Assert.True(bowl.Transform.Position.y > 0.3f, $"The bowl is at {bowl.Transform.Position}");
        AssertAreInIt();

        Play("0: { head: { turn: [0 0 0] } }");
        world.Run(1.5f);
        Assert.True(bowl.Transform.Position.y < 0.1f, $"The bowl is at {bowl.Transform.Position}");
        AssertAreInIt();

        // The egg itself is tested first, because a broken one is gone and has no position to
        // compare.
        void AssertAreInIt() => Assert.All(eggs, e => Assert.True(e && Vector3.Distance(e.Transform.Position, bowl.Transform.Position) < 0.15f));
        static PickupableItem Make(string template, Vector3 at) => SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>(template), at);
    }
}
