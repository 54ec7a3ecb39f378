/*
 * Checks the item printer, the scanner with its delivery tube, and the floppy drive by running
 * them in a simulated world. The constructor opens the guest room and copies one set of
 * peripherals, and each test finds its device below that copy. Tests order something, let
 * simulated time pass, then look at state, events and positions. Switching the desk off halfway
 * recurs throughout, because a device has to leave its item in a usable state when it is
 * interrupted.
 */
using QuillfenVR;
using static FloppyDiskController;

namespace Tidewick.Tests.Computer;

/// <summary>What stands beside the computer.</summary>
public sealed class PeripheralTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly SceneObject desk;

    public PeripheralTests()
    {
        Resort.Open("GuestRoom");
        desk = Assets.Load<SceneObject>("Computer/Peripherals").Copy(new Vector3(0f, 20f, 0f), Quaternion.Identity);
    }

    public void Dispose() => world.Dispose();

    private static SceneObject Template(string path) => Assets.Load<SceneObject>(path);

    private T Piece<T>() where T : Component => desk.GetBelow<T>();

    /// <summary>
    /// The body is made kinematic before the world moves on, so physics cannot carry the item off
    /// the spot where a test needs it.
    /// </summary>
    private WorldItem Place(string template, Vector3 at)
    {
        var item = Template(template).Copy(at, Quaternion.Identity).Get<WorldItem>();
        item.Get<Body>().IsKinematic = true;
        world.Step(3);
        return item;
    }

    [Fact]
    public void ThePrinterMakesOneThingAfterAnother()
    {
        var printer = Piece<ItemPrinterController>();
        var finished = new List<WorldItem>();
        printer.OnPrintingFinished += (_, item) => finished.Add(item);

        var shell = printer.PrintFromPrefab(Template("Beach/Shell"), static item => item.Name = "Mine");
        Assert.Equal(("Mine", true), (shell.Name, printer.IsPrintingItem));
        // A second order during a print gives null and is not queued; the list of finished items
        // further down therefore holds the shell alone.
        Assert.Null(printer.PrintFromPrefab(Template("Items/Apple")));
        // Taken right after the order, this is the starting place of a print. Later prints are
        // measured from it too, so printer and desk must not move.
        var from = shell.Transform.Position;
        world.Run(seconds: 3.1f);
        Assert.False(printer.IsPrintingItem);
        Assert.InRange(Vector3.Distance(shell.Transform.Position, from), 0.18f, 0.26f);
        Assert.Equal([shell], finished);

        var apple = printer.PrintFromPrefab(Template("Items/Apple"));
        world.Step(5);
        // Starting the next print has to let go of the finished shell, which nobody took away.
        Assert.False(shell.GetPropertyItem<AttachItem>().HasParent);
        printer.Enabled = false; // half an apple is none
        world.Step();
        // The comparison uses == and not Assert.Null, so that the item's own equality can answer
        // for a destroyed object that the variable still refers to.
        Assert.True(apple == null);
        printer.Enabled = true;
        Assert.False(printer.IsPrintingItem);

        var unseen = printer.PrintFromPrefab(Template("Items/Apple"));
        world.Step(5);
        desk.SetActive(false); // who ordered it has gone away
        world.Step();
        desk.SetActive(true);
        Assert.False(printer.IsPrintingItem);
        // Unlike disabling the printer, switching off the whole desk completes the order: the
        // apple lies as far out as the shell did after a full print.
        Assert.InRange(Vector3.Distance(unseen.Transform.Position, from), 0.18f, 0.26f);

        var taken = printer.PrintFromPrefab(Template("Items/Apple"));
        world.Step(5);
        // Once detached, the apple no longer belongs to the printer, so the interruption that
        // follows must not destroy it although its print had not ended.
        taken.GetPropertyItem<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        desk.SetActive(false);
        world.Step();
        Assert.False(taken == null);
    }

    [Fact]
    public void WhatLiesUnderTheScannerComesDownTheTube()
    {
        var (scanner, tube, button) = (Piece<ItemScannerController>(), Piece<RoomServiceTubeController>(), desk.Transform.Find("Scanner/Push/Button").Get<PushableButton>());
        WorldItem delivered = null;
        tube.OnItemDelivered += (_, item) => delivered = item;
        var sign = desk.Transform.Find("Scanner/Sign").Get<Engine.Text>();

        button.LockUpper();
        world.Run(seconds: 2);
        // Nothing has been placed yet, so this request must end with a question on the sign and an
        // idle tube.
        Assert.Equal(("One more of what?", false), (sign.Value, tube.IsDeliveringItem));

        // The spot is given in the scanner's own space and converted, so it stays right wherever
        // the desk stands.
        var plate = scanner.Transform.ToWorldPoint(new Vector3(-0.02f, 0.04f, 0.005f));
        var duck = Place("Items/Duck", plate);
        // The colour differs from the template's state on purpose: finding red again on the
        // delivered duck shows that the item's state is passed on, not just its kind.
        duck.Get<ColorableItem>().ChangeColor(Color.Red);
        scanner.ScanItem();
        world.Run(seconds: 2);
        Assert.True(tube.IsDeliveringItem);
        world.Run(seconds: 3);
        Assert.Equal(("Duck", Color.Red, Vector3.One), (delivered.Data.Name, delivered.Get<ColorableItem>().CurrentColor, delivered.Transform.LocalScale));
        Assert.True(delivered.GrabbableItem.Enabled);
        // Place made the scanned duck kinematic, and the delivered one must not inherit that, or
        // it would hang where it is.
        Assert.False(delivered.Get<Body>().IsKinematic);
        Assert.InRange((delivered.Transform.Position - tube.Transform.Position).Length, 0f, 0.3f); // on its cushion

        // The first duck is lifted a metre out of the way, then its state is sent down the tube
        // directly, without the scanner.
        delivered.Transform.Position += Vector3.Up;
        tube.DeliverItem(delivered.BuildWorldItemState(representsInstance: true));
        world.Run(seconds: 0.3f);
        // The item has to be fetched from the carrier while it is still travelling, because the
        // delivery event has not handed it over yet.
        var another = tube.Transform.Find("Carrier").GetBelow<WorldItem>();
        desk.SetActive(false); // who ordered it has gone away
        world.Step();
        desk.SetActive(true);
        world.Run(seconds: 1);
        // An interrupted delivery is finished at once: full size, grabbable and near the tube, not
        // stuck halfway.
        Assert.Equal((Vector3.One, true), (another.Transform.LocalScale, another.GrabbableItem.Enabled));
        Assert.InRange((another.Transform.Position - tube.Transform.Position).Length, 0f, 0.3f);

        foreach (string unique in (string[])["Player/Backpack", "Core/HandFollower"]) Assert.False(ItemPrinterController.CanMake(Template(unique)));
    }

    [Fact]
    public void TheDriveKeepsMendsAndReturnsDisks()
    {
        var drive = Piece<FloppyDriveController>();
        var happened = new List<string>();
        drive.OnDiskInserted += (_, disk) => happened.Add("in");
        drive.OnDiskEjected += (_, disk) => happened.Add("out");
        drive.OnDiskWriteFinished += (_, disk) => happened.Add("written");
        drive.OnDiskWriteCanceled += (_, disk, data) => happened.Add("cancelled");
        var disk = SpawnUtils.SpawnFromTemplate<FloppyDiskController>(Template("Computer/SongDisk"), desk.Transform.Position + Vector3.Up);
        Assert.Equal(("GullSongs", DiskRepairState.Broken), (disk.DiskData.Name, disk.RepairState));

        // Without acceptance the drive does not count the disk as its own. It is detached again so
        // that the next attachment starts afresh.
        drive.ForceAttachDisk(disk, accept: false);
        Assert.Null(drive.CurrentDisk);
        disk.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        disk.AttachItem.ForceAttachTo(drive.Transform.Find("Slot").Get<AttachPoint>(), playEffects: true, mute: false); // as a hand does
        // Ejecting during insertion must do nothing. The disk is still current after 0.6 seconds,
        // and the event list below has its single "out" at the very end.
        drive.EjectDisk(); // still on its way in
        world.Run(seconds: 0.6f);
        Assert.Equal((disk, false), (drive.CurrentDisk, disk.GrabbableItem.Enabled));

        drive.WriteToDisk(Assets.Load<FloppyDiskData>("Computer/OldJokes"), ejectOnSuccess: false);
        // Stopping at once gives "cancelled" and leaves the disk inside, so the second write can
        // start without another insertion.
        drive.StopWritingToDisk();
        drive.WriteToDisk(Assets.Load<FloppyDiskData>("Computer/OldJokes"), ejectOnSuccess: true);
        world.Run(seconds: 1f);
        // Writing replaces the data and also turns the broken disk into a patched one.
        Assert.Equal(("OldJokes", DiskRepairState.Patched), (disk.DiskData.Name, disk.RepairState));
        Assert.Equal(["in", "cancelled", "written", "out"], happened);
        Assert.Equal((null, true), (drive.CurrentDisk, disk.GrabbableItem.Enabled));

        // The last write ejected the disk, so this call meets an empty drive and has to answer
        // with a warning, not an exception.
        drive.WriteToDisk(null, ejectOnSuccess: false);
        Assert.Contains(world.Warnings, static w => w.Contains("no disk detected"));

        // Switched off halfway, it lets go.
        disk.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        disk.AttachItem.ForceAttachTo(drive.Transform.Find("Slot").Get<AttachPoint>(), playEffects: true, mute: false);
        world.Step(5);
        desk.SetActive(false);
        desk.SetActive(true);
        // No step lies between switching off and this check, so the release has to happen during
        // the switch itself.
        Assert.Equal((null, true), (drive.CurrentDisk, disk.GrabbableItem.Enabled));
        world.Step(30);
        Assert.Equal(0f, drive.GetBelow<PushableButton>().NormalizedOffset, 0.05f); // there is nothing to eject
    }
}
