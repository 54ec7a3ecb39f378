/*
 * Drives the guest room's door, which swings open while the corridor's teleport zone is focused
 * through an active link, and checks what that does to the sunglasses that move with it. The tests
 * focus the zone directly or point the mouse, run the world long enough for the swing, and then
 * compare an angle or a position with the one measured while shut. One of them writes a save,
 * which Dispose removes. The last follows a teleport by lift, with its sounds and its time in the
 * dark.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Platform;

/// <summary>Doors between two places.</summary>
public sealed class DoorTests : IDisposable
{
    private const int Slot = 3;

    private readonly TestWorld world = new();

    public void Dispose()
    {
        world.Dispose();
        // Runs after each test, also those that saved nothing, so deleting has to cope with an
        // empty slot.
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Fact]
    public void OpensForWhoPointsAtTheOtherSide()
    {
        Resort.Open("GuestRoom");
        world.Step(30);
        var corridor = TeleportManager.Instance.GetZoneByData(Assets.Load<TeleportZoneData>("GuestRoom/InTheCorridor"));
        var leaf = World.Current.Scenes.FindAll<Transform>().First(static t => t.Name == "Leaf" && t.Parent?.Name == "Door");
        // The leaf's local rotation is the identity while shut, so this is the opening angle in
        // degrees, whichever way the room itself faces.
        float Gap() => Quaternion.Angle(leaf.LocalRotation, Quaternion.Identity);

        corridor.StartFocus(activeLink: true);
        world.Run(1f);
        Assert.InRange(Gap(), 70f, 90f);

        // However long somebody looked.
        world.Run(2f);
        // The door has been held open for three seconds by now, and still has to close within 0.9:
        // the time spent looking must not add to the time it takes to shut.
        corridor.StopFocus();
        world.Run(0.9f);
        Assert.InRange(Gap(), 0f, 1f);

        // The same focus through an inactive link must leave the door shut.
        corridor.StartFocus(activeLink: false);
        world.Run(1f);
        Assert.InRange(Gap(), 0f, 1f);
    }

    [Fact]
    public void WhatLiesOnItsShelfStaysThereForWhoLeavesOrSavesWhileItStandsOpen()
    {
        Resort.Open("Resort");
        world.GoTo("GuestRoom/InMyRoom");
        world.Run(1f);
        var glasses = World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "SunGlasses" && i.SceneObject.ActiveInHierarchy).Transform;
        // Measured while the door is shut; each later distance in this test is taken from here.
        var place = glasses.Position;
        var corridor = TeleportManager.Instance.GetZoneByData(Assets.Load<TeleportZoneData>("GuestRoom/InTheCorridor"));
        corridor.StartFocus(activeLink: true);
        world.Run(1f);
        Assert.True(Vector3.Distance(place, glasses.Position) > 0.2f);
        // The guest leaves right after looking away, without first running the world until the
        // door has shut. On return the glasses must be within a centimetre of their place, not
        // where the open door had carried them.
        corridor.StopFocus();
        world.GoTo("Resort/AtTheStove");
        world.Run(1f);
        world.GoTo("GuestRoom/InMyRoom");
        world.Run(1f);
        Assert.InRange(Vector3.Distance(place, glasses.Position), 0f, 0.01f);

        // The next day, they would hang in the air.
        corridor.StartFocus(activeLink: true);
        world.Run(1f);
        Assert.True(Vector3.Distance(place, glasses.Position) > 0.2f);
        SavedGame.SaveInPause(Slot);
        // No time passes between the save and this check, so saving itself has to bring the
        // glasses back, not a door that closes later.
        Assert.InRange(Vector3.Distance(place, glasses.Position), 0f, 0.01f);

        // Who plays on still points at it.
        World.Current.TellPause(false);
        world.Run(1f);
        Assert.True(Vector3.Distance(place, glasses.Position) > 0.2f);
    }

    [Fact]
    public void TheMouseTakesWhatLiesOnItsShelf()
    {
        Resort.Open("Resort");
        world.GoTo("GuestRoom/InMyRoom");
        var glasses = World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "SunGlasses" && i.SceneObject.ActiveInHierarchy);
        world.PointAt(glasses.Transform.Position, 200); // across the door, which would open and take them along
        world.HoldButton(true);
        world.Run(1f);
        Assert.True(glasses.IsCurrInHand);
    }

    /// <summary>As it opens, the arms of the glasses on it come under the pointer: it trembled, ajar.</summary>
    [Fact]
    public void StaysOpenForWhoPointsAtIt()
    {
        Resort.Open("Resort");
        world.GoTo("GuestRoom/InMyRoom");
        var glasses = World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "SunGlasses" && i.SceneObject.ActiveInHierarchy).Transform;
        var shut = glasses.Position;
        world.PointAt(Rig.Origin.ToWorldPoint(new(-1.95f, 1.17f, -0.47f)), 60); // between them
        world.Run(2f);
        var open = glasses.Position;
        Assert.True(Vector3.Distance(open, shut) > 0.3f);
        world.Run(0.1f);
        // Compares exactly, without a tolerance: a door that still trembles would show even in the
        // smallest movement.
        Assert.Equal(open, glasses.Position);
    }

    [Fact]
    public void TheRoomIsALiftRideAway()
    {
        Resort.Open("GuestRoom");
        world.Step(30);
        var teleports = TeleportManager.Instance;
        var (room, square) = (teleports.CurrentZoneData, Assets.Load<TeleportZoneData>("Square/AtTheFountain"));
        var ride = teleports.GetLinkByDatas(room, square);
        // The same link sounds different from either end: down when leaving the room, up when
        // leaving the square.
        Assert.Equal("lift_down", Assert.Single(ride.SoundsFrom(room)).Name);
        Assert.Equal("lift_up", Assert.Single(ride.SoundsFrom(square)).Name);

        teleports.Teleport(square, instant: false);
        world.Run(ride.BlackScreenTime);
        // The zone must not change before the ride's dark time has passed, and has to within 0.4
        // seconds after it.
        Assert.Equal(room, teleports.CurrentZoneData);
        world.Run(0.4f);
        Assert.Equal(square, teleports.CurrentZoneData);
    }
}
