/*
 * Travels between places and checks which scene group is current at the end. One test takes a
 * reachable zone that links to the resort; the other goes from the guest room to VEROdirav.
 */
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Platform;

public sealed class WaysOutTests
{
    [Theory]
    [InlineData("Beach")]
    [InlineData("DiveSite")]
    [InlineData("Forest")]
    [InlineData("Hiking")]
    [InlineData("Overlook")]
    [InlineData("TravelMuseum")]
    [InlineData("VEROdirav")]
    public void AWayLeadsBackToTheResort(string place)
    {
        using var world = new TestWorld();
        Resort.Open(place);
        world.Step(30);
        var way = TeleportManager.Instance.GetReachableZones().First(static z => z.PointType == TeleportZone.TeleportPointTypes.SceneLink && z.LinkedSceneName == "Resort");
        TeleportManager.Instance.Teleport(way.TeleportZoneData, instant: false);
        // The first 30 steps are made in any case, as the teleport may not have begun when the
        // loop is entered. The cap of 400 ends a journey that never arrives, and the assertion
        // then reports it.
        for (int i = 0; i < 400 && (TeleportManager.Instance.IsTeleporting || !Resort.IsOpen || i < 30); i++) world.Step();
        Assert.Equal("Resort", MultiSceneController.Instance.CurrentSceneGroup.Name);
    }

    /// <summary>For a moment both places are there: each has a computer.</summary>
    [Fact]
    public void TheWayFromTheDeskToThePostIsFree()
    {
        using var world = new TestWorld(); // an error on the way fails the test
        Resort.Open("GuestRoom");
        world.Step(30);
        world.TravelTo("VEROdirav");
        Assert.Equal("VEROdirav", MultiSceneController.Instance.CurrentSceneGroup.Name);
    }
}
