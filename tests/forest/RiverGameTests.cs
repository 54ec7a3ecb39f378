/*
 * Strikes a sign in the river with the paddle and watches what the river carries: ducks, pooled
 * stock and salmon. Each case starts at the riverside in a fresh world that has run for 2 seconds.
 * The tests then let the river flow for a while and compare counts, positions or parents with
 * those from before.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>Who hits a sign in the river with the paddle gets the river that it speaks of.</summary>
public sealed class RiverGameTests : IDisposable
{
    private readonly TestWorld world = new();

    public RiverGameTests()
    {
        Resort.Open("Forest/AtTheRiver");
        world.Run(2f);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheCalmSignBringsDucksAndStandsUpAgain()
    {
        var sign = world.FindAt<RaftingDifficultySelectionTarget>("River").First(static t => t.Name == "Calm");
        var disc = sign.Transform.Find("Disc");
        var ducks = world.FindAt<WorldItem>("River").Count(static i => i.Data?.Name == "Duck");
        world.Take(world.FindAt<PickupableItem>("River").First(static p => p.Name == "Paddle"));
        // Swings at the disc from alternate sides, first from x -0.5, then from +0.5, and stops as
        // soon as it is down. Eight misses fail the assertion below.
        for (int i = 0; i < 8 && disc.SceneObject.ActiveSelf; i++)
        {
            world.PointAt(disc.Position + new Vector3(0.5f * (i % 2 * 2 - 1), 0f, 0f), 20);
            world.PointAt(disc.Position, 12);
        }
        Assert.False(disc.SceneObject.ActiveSelf);

        world.Run(10f);
        // At least five more ducks than before the sign fell.
        Assert.True(world.FindAt<WorldItem>("River").Count(static i => i.Data?.Name == "Duck") > ducks + 4);

        world.Run(38f);
        Assert.True(disc.SceneObject.ActiveSelf);
    }

    [Fact]
    public void WhatTheRiverCarriesStaysTheRivers()
    {
        world.Run(20f);
        world.GoTo("Forest/AtTheFire");
        world.Run(1f);
        // Once the guest has left, none may be afloat. The line after it has to ask for inactive
        // ones as well, since that is how they wait in their pools.
        Assert.DoesNotContain(World.Current.Scenes.FindAll<RiverStock>(), static s => s.IsActive);
        Assert.All(World.Current.Scenes.FindAll<RiverStock>(includeInactive: true), static s => Assert.EndsWith("Pool", s.Transform.Parent.Name));
    }

    [Fact]
    public void SalmonGoUpTheRiver()
    {
        // Stores the positions now, to compare with each fish's own place 4 seconds later.
        var salmon = Salmon().ToDictionary(static f => f, static f => f.Transform.Position);
        Assert.NotEmpty(salmon);
        world.Run(4f);
        Assert.All(salmon, static s => Assert.True(s.Key.Transform.Position.x < s.Value.x || s.Key.Transform.Position.z < s.Value.z, "It drifts"));

        world.Run(30f);
        // New salmon follow those that have left, but they may not pile up either.
        Assert.InRange(Salmon().Count(), 1, 5);

        IEnumerable<FishController> Salmon() => world.FindAt<FishController>("River").Where(static f => f.Name == "RedSalmon" && f.IsActive);
    }
}
