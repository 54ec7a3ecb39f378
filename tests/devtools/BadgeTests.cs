/*
 * Uses the cheat tool to complete the camper's goal, then checks that a bot holds the right badge.
 */
using QuillfenVR;

namespace Tidewick.Tests.DevTools;

/// <summary>The developers' way to a ranger with badges.</summary>
public sealed class BadgeTests
{
    [Fact]
    public void TheRangerHoldsTheBadgeThatWasAskedFor()
    {
        using var world = new TestWorld();
        Resort.Open("DevTools");
        world.Run(1f);
        Find<ForestCompleteSubGoalCheatTool>().CompleteCamper();
        world.Run(1f);
        // Single also fails if the tool hands out a second badge.
        var badge = world.Scenes.FindAll<WorldItem>().Single(static i => i.Data?.Name == "ScoutBadge");
        // The data name is the general "ScoutBadge"; the template, or else the object's name,
        // tells which badge it is.
        Assert.Equal("CamperBadge", badge.SceneObject.Template ?? badge.Name);
        Assert.NotNull(badge.GetAbove<Bot>());
    }
}
