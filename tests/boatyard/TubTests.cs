/*
 * Checks that what lies in a tub stays with it when the guest carries the tub through an instant
 * teleport. One world is driven in order: open the dive site, put a duck into the nearest tub,
 * take the tub, teleport, then measure the distance between the two again.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Boatyard;

public sealed class TubTests
{
    [Theory]
    [InlineData("Boatyard/AtTheScales")]
    [InlineData("Boatyard/ToTheSquare")]
    public void WhatFloatsInATubTravelsAlong(string place)
    {
        using var world = new TestWorld();
        Resort.Open("DiveSite/AtThePlanes");
        world.Run(1f);
        var tub = FindNearest("Tub");
        var duck = Assets.Load<PickupableItem>("Items/Duck").Copy(tub.Transform.ToWorldPoint(new(0f, 0.16f, 0f)), Quaternion.Identity);
        world.Run(2f);
        world.Take(tub);
        world.Run(0.5f);
        Assert.InRange(Vector3.Distance(duck.Transform.Position, tub.Transform.Position), 0f, 0.3f);

        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>(place), instant: true);
        // The square belongs to another scene group, so its opening is awaited; the other place
        // gets only the two seconds below.
        if (place.EndsWith("Square")) world.RunUntil(static () => Resort.IsOpen && MultiSceneController.Instance.CurrentSceneGroup.Name == "Resort");
        world.Run(2f);
        Assert.True(tub.IsCurrInHand && duck.IsActive);
        Assert.InRange(Vector3.Distance(duck.Transform.Position, tub.Transform.Position), 0f, 0.3f);
    }
}
