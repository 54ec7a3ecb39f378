/*
 * Tries the floppy drive, the item scanner with its delivery tube, and the item printer in the
 * guest room by moving items with the simulated mouse. The constructor opens the scene and goes to
 * the desk, so a test starts beside these devices. Carry takes an item and lets it go at a world
 * point; the devices then need simulated time before their results can be checked.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Computer;

/// <summary>What stands beside the computer in the guest room, used by somebody with a mouse.</summary>
public sealed class DeskServiceTests : IDisposable
{
    private readonly TestWorld world = new();

    public DeskServiceTests()
    {
        Resort.Open("GuestRoom");
        world.GoTo("GuestRoom/AtMyDesk");
    }

    public void Dispose() => world.Dispose();

    private void Carry(Component thing, Vector3 to)
    {
        world.Take(thing);
        world.PutOn(to);
    }

    [Fact]
    public void ADiskGoesInAndComesOut()
    {
        var drive = Find<FloppyDriveController>();
        var disk = World.Current.Scenes.FindAll<FloppyDiskController>().First(static d => d.DiskData.Name == "GullSongs");
        // The point is given in the drive's own space, so it holds wherever the drive stands; the
        // 0.3 seconds afterwards let the drive take the disk.
        Carry(disk, drive.Transform.ToWorldPoint(new Vector3(-0.012f, 0.025f, -0.15f)));
        world.Run(0.3f);
        Assert.Equal(disk, drive.CurrentDisk);
        world.Click(drive.Transform.Find("Eject/Button").Position);
        world.Run(1f);
        Assert.Null(drive.CurrentDisk);
        Carry(disk, drive.Transform.ToWorldPoint(new Vector3(0f, 0.1f, 0f)));
    }

    [Fact]
    public void RoomServiceBringsOneMore()
    {
        var scanner = Find<ItemScannerController>();
        var disk = World.Current.Scenes.FindAll<FloppyDiskController>().First(static d => d.DiskData.Name == "GullSongs");
        WorldItem delivered = null;
        // Keeps the item that comes out of the tube; if none came within the 5 seconds below,
        // delivered would still be null and the next check would throw.
        Find<RoomServiceTubeController>().OnItemDelivered += (_, item) => delivered = item;
        Carry(disk, scanner.Transform.ToWorldPoint(new Vector3(-0.02f, 0.05f, -0.02f)));
        world.Click(scanner.Transform.Find("Push/Button").Position);
        world.Run(5f);
        Assert.Equal("GullSongs", delivered.Get<FloppyDiskController>().DiskData.Name);
        Assert.NotNull(Origin.Of(disk.WorldItem));
        Assert.Null(Origin.Of(delivered)); // once the first one is gone, its place misses it
        Carry(delivered, scanner.Transform.ToWorldPoint(new Vector3(0.3f, 0.2f, 0f)));
    }

    [Fact]
    public void APrintedThingIsTaken()
    {
        var duck = Find<ItemPrinterController>().PrintFromPrefab(Assets.Load<SceneObject>("Items/Duck"));
        world.Run(3.2f);
        // Printing alone must not unlock the entry, so this is checked before the duck is taken.
        Assert.False(EncyclopediaManager.Instance.IsEntryUnlocked(duck.Data));
        Carry(duck, Find<FloppyDriveController>().Transform.ToWorldPoint(new Vector3(0.3f, 0.2f, 0f)));
        Assert.True(EncyclopediaManager.Instance.IsEntryUnlocked(duck.Data)); // what a hand has held can be read about
    }
}
