/*
 * Drags signs onto posts and pins onto a map, clicks posters off, strokes a bear and puts a disk
 * back into a gate. There is no shared setup beyond the world: each test opens its scene and lets
 * it run for a second before looking anything up. Hang does the whole drag, and IsDone then tells
 * whether the goal was reached. Mending the disk is the one step done by a direct call and not by
 * the mouse.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>What hangs on posts and boards, with nothing but a mouse.</summary>
public sealed class SignsByMouseTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Searches by the name in the item's data, not by that of the scene object, and skips inactive
    /// items. First throws if none is left.
    /// </summary>
    private static AttachItem Item(string kind) => World.Current.Scenes.FindAll<AttachItem>().First(i => i.IsActive && i.WorldItem.Data.Name == kind);

    /// <summary>
    /// The button stays down from Take until HoldButton(false), so the item must be over the place
    /// before the release; the half second after it lets the item attach and the goal be noted.
    /// </summary>
    private void Hang(string kind, AttachPoint place)
    {
        world.Take(Item(kind));
        world.PointAt(place.Transform.Position, 180);
        world.HoldButton(false);
        world.Run(0.5f);
    }

    [Fact]
    public void ASignGoesOntoItsPost()
    {
        Resort.Open("Forest/Signs");
        world.Run(1f);
        Hang("SlipSign", Find<WarningSignPostController>("Peels").Get<AttachItem>().AttachPoints[0]);
        Assert.True(IsDone("SlipSigned"));
        Hang("ToadstoolSign", Find<WarningSignPostController>("Toadstools").Get<AttachItem>().AttachPoints[0]);
        Assert.True(IsDone("ToadstoolSigned"));
        Hang("BearSign", Find<WarningSignPostController>("Tracks").Get<AttachItem>().AttachPoints[0]); // off its wrong post, and round the player
        Assert.True(IsDone("BearSigned"));
    }

    [Fact]
    public void PostersAreTornOff()
    {
        Resort.Open("Forest/Signs");
        world.Run(1f);
        // ToArray fixes the list before the first click, since the posters go inactive as the loop
        // runs.
        foreach (var poster in World.Current.Scenes.FindAll<BreakableItem>().Where(static b => b.WorldItem.Data.Name == "BearPoster").ToArray())
        {
            world.Click(poster.Transform.Position, frames: 150);
            Assert.False(poster.IsActive);
        }
    }

    [Theory]
    [InlineData("Nose")]
    [InlineData("Belly")]
    public void TheBearIsStroked(string where)
    {
        Resort.Open("Forest/Signs");
        world.Run(1f);
        var zone = Find<BodyPartItemCollectionZone>(where);
        world.PointAt(zone.Transform.Position, 200);
        // Read while the pointer still rests on the zone; no button is pressed, as a hand within
        // the zone is enough.
        Assert.NotEmpty(zone.DetectedHandControllers);
    }

    [Fact]
    public void PinsGoOntoTheMap()
    {
        Resort.Open("Hiking");
        world.Run(1f);
        var map = Find<HikingMapController>();
        // Place and pin share a name: "Woods" takes the item "WoodsPin" to the map's child
        // "Woods".
        foreach (string place in (string[])["Woods", "River", "Peak"]) Hang(place + "Pin", map.Transform.Find(place).Get<AttachItem>().AttachPoints[0]);
        Assert.True(IsDone("MapComplete"));
    }

    [Fact]
    public void TheDiskGoesBackIntoTheGate()
    {
        Resort.Open("Hiking");
        world.Run(1f);
        var gate = Find<BrainControlledModule_HikingGate>();
        world.Take(gate.AllBelow<GrabbableItem>().First(static g => g.Name == "Bar")); // whoever pulls at it breaks it
        world.HoldButton(false);
        world.Run(3f);
        Assert.Equal(BrainControlledModule_HikingGate.GateState.Broken, gate.State);
        var disk = Find<FloppyDiskController>();
        var slot = gate.GetBelow<FloppyDriveController>().Transform;
        world.Take(disk);
        // The disk waits above the slot while it is mended, and goes down to it only afterwards,
        // because a disk that is still broken does not open the gate.
        world.PointAt(slot.Position + Vector3.Up * 0.3f, 60);
        disk.SetRepairState(FloppyDiskController.DiskRepairState.Patched);
        world.PointAt(slot.Position, 160);
        world.HoldButton(false);
        world.Run(3f);
        Assert.Equal(BrainControlledModule_HikingGate.GateState.Open, gate.State);
    }
}
