/*
 * Checks how items are rated from their data alone, and how the scanner reports in a scene what it
 * is shown. The scene tests subscribe to OnItemScanned first, then move hands or mouse, let time
 * pass and look at what was reported.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>The critic, and how it counts stars.</summary>
public sealed class StarScannerTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("abc", 5)]
    [InlineData("", 1)]
    public void ANameDecidesTheStars(string name, int stars) => Assert.Equal(stars, StarRatedItem.GetStarRatingOfWID1To5(new WorldItemData { Name = name }));

    [Fact]
    public void WhatWasJudgedKeepsItsStars() => Assert.Equal(2, StarRatedItem.GetStarRatingOfWID1To5(Assets.Load<WorldItemData>("Items/Fork")));

    [Fact]
    public void ItNamesWhatItSees()
    {
        Resort.Open("Galley");
        world.Step(20);
        var critic = Find<StarScanner>();
        // Keeps every report, since other things may be scanned on the way; the hand only has to
        // be among them.
        List<(WorldItemData, int)> seen = [];
        critic.OnItemScanned += (kind, stars) => seen.Add((kind, stars));

        // The right hand closes its grip before it rises, and the left hand comes last.
        Play("""
            0: { right: { at: [.34 1.0 .48] in: 20 } }
            +30: { right: { grip: down } }
            +10: { right: { at: [.2 1.4 .3] in: 20 } }
            +30: { left: { at: [.17 1.49 .58] in: 20 } }
            """);
        world.Run(seconds: 2);
        Assert.Contains((Assets.Load<WorldItemData>("Galley/PlayersHand"), 4), seen);
    }
    [Fact]
    public void TheMouseShowsItWhatItPointsAt()
    {
        Resort.Open("AtTheBoard");
        world.Step(20);
        var critic = Find<StarScanner>();
        // Holds only the latest name. It isn't cleared between foods, but a leftover such as Ham
        // can't pass for Cheese, so each round needs a new report.
        string seen = null;
        critic.OnItemScanned += (kind, _) => seen = kind.Name;
        world.Take(critic);
        foreach (string food in (string[])["Ham", "Cheese", "Lettuce", "TomatoSlice", "Ketchup"])
        {
            Play($"0: {{ mouse: {{ aim: {food} in: 20 }} }}");
            world.Run(seconds: 1.5f);
            Assert.StartsWith(food, seen);
        }
    }
}
