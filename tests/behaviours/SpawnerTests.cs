/*
 * Checks spawners and breakables against small templates that each test writes into its own
 * TestWorld. The content has to be written before Assets.Load asks for it by name, and the
 * constructor makes the tracking manager before any test body runs. Delays are proved by adding up
 * simulated seconds: a test runs to just before a moment, looks, then runs past it and looks
 * again.
 */
using QuillfenVR;

namespace Tidewick.Tests.Behaviours;

public sealed class SpawnerTests : IDisposable
{
    private readonly TestWorld world = new();

    public SpawnerTests() => world.Make<WorldItemTrackingManager>();

    public void Dispose() => world.Dispose();

    [Fact]
    public void BreakablesComeAFewAtATimeAndAreUsedAgain()
    {
        world.WriteContent("Things.assets", "Bubble: { WorldItemData: {} }");
        world.WriteContent("Things.templates", """
            Bubble: { WorldItem: Bubble BreakableItem: { destroyOnBreak: no breaksFromCollision: no } }
            Blower: { at: [0 2 0] BreakableItemPooledSpawner: { breakableItemPrefab: Bubble poolCapacity: 3 lifeTime: 5 spawnRadius: .5
              randomSpawnRateRange: { minValue: 1 maxValue: 1 } useRandomScale: yes randomScaleRange: { minValue: 2 maxValue: 2 } } }
            """);
        var blower = Assets.Load<SceneObject>("Blower").Copy();
        BreakableItem[] Bubbles() => blower.AllBelow<BreakableItem>();

        world.Run(0.9f);
        Assert.Empty(Bubbles());
        // This makes 4.5 seconds. With one bubble a second, four were due, at 1, 2, 3 and 4, but
        // the pool holds three and the first lives until 6.
        world.Run(3.6f); // the fourth has to wait
        Assert.Equal(3, Bubbles().Length);
        Assert.All(Bubbles(), static b =>
        {
            // The blower hangs at a height of 2, so the spawn radius may scatter the bubbles
            // sideways but not up or down.
            Assert.Equal(2f, b.Transform.Position.y, 4);
            Assert.Equal(2f, b.Transform.LocalScale.x, 4);
            Assert.InRange(new Vector2(b.Transform.Position.x, b.Transform.Position.z).Length, 0f, 0.5f);
        });

        var broken = Bubbles()[1];
        broken.Break();
        // With destroyOnBreak off, a broken bubble goes back to the pool and its state is reset at
        // once.
        Assert.False(broken.Broken);
        Assert.Equal(2, Bubbles().Length);
        world.Run(0.7f); // at five seconds the next one comes, and is as fresh as any
        Assert.Equal(3, Bubbles().Length);
        world.Run(1.5f); // the first has lived its five seconds, and has come again
        Assert.Equal(3, Bubbles().Length);
        // Counting the inactive ones too shows that bubbles were reused: new copies would make
        // more than three.
        Assert.Equal(3, blower.AllBelow<BreakableItem>(includeInactive: true).Length);
    }

    [Fact]
    public void KindsOfOneTemplateHaveTheirOwnShapes()
    {
        world.WriteContent("Kinds.assets", "Cup: { WorldItemData: {} } BigCup: { WorldItemData: {} }");
        world.WriteContent("Cups.templates", """
            Cup: { WorldItem: Cup MeshRenderer: {} MeshReferencesController: { worldItem: . filtersToChange: [. .] } }
            MugHere: { ComponentTemplateSpawner: { templateIniter: . } MeshReferencesPrefabIniter: { baseTemplate: Cup widOverride: BigCup } }
            """);
        var cup = SpawnUtils.SpawnFromTemplate<MeshReferencesController>(Assets.Load<SceneObject>("MugHere"));
        Assert.Equal("BigCup", cup.Get<WorldItem>().Data.Name);

        var (own, other) = (new Mesh(), new Mesh());
        cup.Setup(null, [own, own]);
        // The template names two filters, so two meshes are the right number. The call with one
        // mesh must log an error and leave the earlier mesh in place.
        cup.Setup(null, [other]);
        world.ExpectError("1 meshes provided to MugHere (MeshReferencesController) but 2 were expected.");
        Assert.Same(own, cup.Get<MeshRenderer>().Mesh);
    }

    [Fact]
    public void ATakenThingIsReplacedAfterAWhile()
    {
        world.WriteContent("Pears.assets", "Pear: { WorldItemData: {} }");
        world.WriteContent("Pears.templates", """
            Pear: { Body: { isKinematic: yes } WorldItem: Pear PhysicsItem: { primaryRigidbody: . } PickupableItem: { physicsItem: . } }
            Dish: { SceneObjectTemplateSpawner: { template: Pear spawnOnAwake: no } ItemRespawner: {} }
            """);
        var dish = Assets.Load<ItemRespawner>("Dish").Copy();
        world.Step(2);
        var first = dish.LastItemSpawned;
        // A request made while the pear is still in its dish is dropped, not kept for later: the
        // pear leaves right afterwards, yet a second on there is no new one.
        dish.RespawnIfRequired(0.5f); // nobody has taken it
        first.Transform.Position += Vector3.Up;
        dish.LastItemRemovedFromContainer();
        world.Run(1f);
        Assert.Same(first, dish.LastItemSpawned);

        dish.RespawnIfRequired(0.5f);
        // At 0.4 of the 0.5 seconds nothing has changed; 0.2 more makes 0.6, and the new pear is
        // there.
        world.Run(0.4f);
        Assert.Same(first, dish.LastItemSpawned);
        world.Run(0.2f);
        Assert.NotSame(first, dish.LastItemSpawned);
    }

    [Fact]
    public void WhatHasLandedSoftlyIsSafeTheNextDayToo()
    {
        world.WriteContent("Pots.assets", "Pot: { WorldItemData: {} }");
        world.WriteContent("Pots.templates", """
            Pot: { at: [0 1 0] Body: {} BoxCollider: [.2 .2 .2] WorldItem: Pot PhysicsItem: { primaryRigidbody: . } BreakableItem: { breakThreshold: 50 onlyBreakOnFirstImpact: yes } }
            """);
        world.Make<BoxCollider>("Floor").Size = new(4f, 0.2f, 4f);
        var pot = Assets.Load<BreakableItem>("Pot").Copy();
        // Looks for any true value in the saved state instead of a field by name: none while the
        // pot is in the air, one after it has landed without breaking.
        Assert.DoesNotContain(true, Saved());
        world.Run(1f);
        Assert.Contains(true, Saved());

        IEnumerable<object> Saved() => pot.BuildPropertyItemState(typeof(BreakableItem)).Fields.Select(static f => f.Object);
    }
}
