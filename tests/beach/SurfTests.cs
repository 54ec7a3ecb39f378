using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Beach;

/// <summary>Out where the waves begin.</summary>
public class SurfTests
{
    [Fact]
    public void WavesRollWhileSomebodyStandsOnTheBoard()
    {
        using var world = new TestWorld();
        Resort.Open("Beach/AtTheWater");
        foreach (int visit in new[] { 1, 2 })
        {
            world.GoTo("Beach/OnTheSurfboard");
            world.Run(seconds: 6);
            Assert.Equal(5, Waves());
            world.GoTo("Beach/AtTheHut");
            world.Run(seconds: 1);
            Assert.Equal((0, "AtTheHut"), (Waves(), TeleportManager.Instance.CurrentZoneData.UniqueName)); // and isn't drawn into the water
        }

        int Waves() =>
            world.Scenes.FindAll<Transform>().Count(static t => t.Name.StartsWith("SurfWave", StringComparison.Ordinal) && t.SceneObject.ActiveInHierarchy);
    }
}
