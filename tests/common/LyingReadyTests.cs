using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Common;

/// <summary>What lies ready where a guest arrives for the first time.</summary>
public sealed class LyingReadyTests
{
    /// <summary>What begins within a table or bench leaps out of it, the higher the faster the display is, and may roll off.</summary>
    [Theory]
    [InlineData("Beach")]
    [InlineData("Mountain")]
    [InlineData("Overlook")]
    [InlineData("Resort")]
    [InlineData("Summit")]
    [InlineData("Summit/AtTheSkiRun")]
    [InlineData("VEROdirav")]
    public void NothingLeapsUp(string place)
    {
        using var world = new TestWorld();
        Resort.Open(place);
        world.DisplayRate = 240f;
        var teleports = TeleportManager.Instance;
        var (seen, leaps) = (new HashSet<PickupableItem>(), new List<string>());
        foreach (var zone in teleports.GetReachableZones().Select(static z => z.TeleportZoneData).Prepend(teleports.CurrentZoneData).ToArray())
        {
            teleports.Teleport(zone, instant: true);
            var items = World.Current.Scenes.FindAll<PickupableItem>().Where(i => i.Rigidbody is { IsKinematic: false } && i.GetTransientSceneRoot() != i.Transform.Parent && seen.Add(i)).ToArray();
            float[] heights = Array.ConvertAll(items, static i => i.Transform.LocalPosition.y);
            world.Run(0.25f);
            for (int i = 0; i < items.Length; i++)
                if (items[i] && items[i].Transform.LocalPosition.y > heights[i] + 0.02f) leaps.Add($"{items[i].Name} at {zone.Name}");
        }
        Assert.Empty(leaps);
    }
}
