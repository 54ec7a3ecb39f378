/*
 * Pushes the snooze button in the guest's room on two nights of one world, and notes the zone 4
 * seconds after each push and again 30 seconds later. The first night must lead to the moon and
 * back, while the second must leave the guest in the room.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Brain;

public sealed class SleepTests
{
    [Fact]
    public void WhoSleepsInTheirRoomDreamsOfTheMoonOnce()
    {
        using var world = new TestWorld();
        Resort.Open("GuestRoom");
        world.Run(1f);
        var snooze = World.Current.Scenes.FindAll<PushableButton>().Single(static b => b.Get<WorldItem>().Data.Name == "SnoozeButton").Get<WorldItem>();
        var zones = new List<string>();
        for (int night = 0; night < 2; night++)
        {
            snooze.Report(WorldEvents.BUTTON_PUSHED);
            world.Run(4f);
            zones.Add(TeleportManager.Instance.CurrentZone.Name);
            world.Run(30f);
            zones.Add(TeleportManager.Instance.CurrentZone.Name);
        }
        Assert.Equal(["OnTheMoon", "InMyRoom", "InMyRoom", "InMyRoom"], zones);
    }
}
