/*
 * Teleports through the zones of two underwater scenes and checks that the master low-pass stays
 * below 3000 Hz in each. The zones share one world and are visited in turn, because SoundsDull
 * moves the guest itself.
 */
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Audio;

public sealed class UnderTheSeaTests
{
    private const float Deep = -5f; // metres

    [Theory]
    [InlineData("DiveSite", false)]
    [InlineData("SunkenShip", true)]
    public void ItSoundsDullWhereverOneStands(string place, bool isAllDeep)
    {
        using var world = new TestWorld();
        Resort.Open(place);
        world.Run(1f);
        // At the dive site only zones below -5 count, so one at -4 is left out; in the ship,
        // height doesn't matter.
        TeleportZone[] zones = [.. World.Current.Scenes.FindAll<TeleportZone>().Where(z =>
            z.PointType == TeleportZone.TeleportPointTypes.TeleportZone && z.SceneObject.Scene.Name == place && (isAllDeep || z.Transform.Position.y < Deep))];
        // Without any zones the next check would pass for nothing.
        Assert.NotEmpty(zones);
        Assert.Empty(zones.Where(z => !SoundsDull(z)).Select(static z => z.Name));

        bool SoundsDull(TeleportZone zone)
        {
            TeleportManager.Instance.Teleport(zone, instant: false);
            world.Run(2.5f);
            Assert.Equal(zone, TeleportManager.Instance.CurrentZone);
            return Mixer.Main.TryGet("MasterLowpassFreq", out float heard) && heard < 3000f;
        }
    }
}
