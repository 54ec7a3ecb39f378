/*
 * Builds a small scene from text and moves its bodies by hand, to check that a collection zone
 * forgets an item whose rigidbody was taken away and given back while it was inside. The egg first
 * rides in the bowl as its child without a body, then gets free, and both leave one after the
 * other.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

public sealed class ZoneTests
{
    /// <summary>Else a hand that put down a full bowl would find no room beside it, anywhere, and press no button.</summary>
    [Theory] // the egg gets its body back inside the zone, or on its way out
    [InlineData(true)]
    [InlineData(false)]
    public void WhatWasCarriedInABowlLeavesByItself(bool isInside)
    {
        using var world = new TestWorld();
        world.WriteContent("Thing.asset", "WorldItemData: {}");
        // The zone reaches 0.5 to each side of the origin, so bowl and egg start inside it, and a
        // position of 5 is outside. Without gravity they stay where they are put.
        world.WriteContent("Table.scene", """
            Managers: { WorldItemTrackingManager: {} ManagerBaseCollectionZone: {} }
            Zone: { BoxCollider: { size: [1 1 1] isTrigger: yes } BaseCollectionZone: {} }
            Bowl: { Body: { useGravity: no } WorldItem: Thing PhysicsItem: { primaryRigidbody: . } BoxCollider: [.1 .1 .1] }
            Egg: { at: [0 .2 0] Body: { useGravity: no } WorldItem: Thing PhysicsItem: { primaryRigidbody: . } BoxCollider: [.1 .1 .1] }
            """);
        var scene = world.Scenes.Active = world.Scenes.Load("Table");
        var zone = Find<BaseCollectionZone>();
        var (bowl, egg) = (Find<PhysicsItem>("Bowl"), Find<PhysicsItem>("Egg"));
        egg.RemoveRigidbody();
        egg.Transform.SetParent(bowl.Transform);
        world.Step(4);
        // Without a body of its own the egg counts as part of the bowl, so the zone lists the bowl
        // alone.
        Assert.Equal([bowl], zone.ActivePhysicsItemsTriggerInfo.Select(static e => e.PhysicsItem));

        egg.Transform.SetParent(null);
        egg.RestoreRigidbody();
        // These two steps let the zone meet the egg as an item of its own before the bowl leaves.
        if (isInside) world.Step(2);
        bowl.PrimaryRigidbody.Position = new Vector3(5f, 0f, 0f);
        world.Step(2);
        if (isInside) Assert.Equal([egg], zone.ActivePhysicsItemsTriggerInfo.Select(static e => e.PhysicsItem));
        egg.PrimaryRigidbody.Position = new Vector3(0f, 5f, 0f);
        world.Step(2);
        Assert.False(zone.DoesContainAnyActivePhysicsItems);
    }
}
