/*
 * Rides the car from the lodge to the summit and checks what becomes of the guest and of things
 * that lie in it or are held on the way. Completing WarmLodge brings the car down, which takes
 * between 2 and 6.2 seconds; after that its zone is open and its lever starts the ride. Most tests
 * begin at that point, through GetIn. Places in the moving car are compared in its own space.
 * Tests that save use slot 4, open it in a second world once the first is disposed of, and then
 * delete it.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Mountain;

public sealed class GondolaTests
{
    [Fact]
    public void ItComesWhenTheLodgeIsWarmAndGoesToTheSummit()
    {
        using var world = new TestWorld();
        Resort.Open("Mountain");
        world.GoTo("Mountain/AtTheSnowBar");
        var cart = Find<ClipPlayer>("Cart").Transform;
        Assert.False(IsOpen());
        Assert.False(IsOpen("Mountain/ToTheSummit")); // nor does any other way lead up
        Assert.True(cart.Position.y > 10f);

        Complete("WarmLodge");
        var island = Find<Island>();
        // Two seconds aren't enough for the car to come; the 42 tenths after them make 6.2
        // seconds, the wait that GetIn uses too. The height over the ground is checked every
        // tenth, since the path could dip between its ends.
        for (int i = 0; i < 20; i++)
        {
            world.Run(0.1f);
            AssertAboveGround();
        }
        Assert.False(IsOpen());
        for (int i = 0; i < 42; i++)
        {
            world.Run(0.1f);
            AssertAboveGround();
        }
        Assert.True(IsOpen());
        Assert.True(IsOpen("Mountain/ToTheSummit"));
        Assert.InRange(cart.Position.y, 0f, 0.2f);

        world.GoTo("Mountain/InTheGondola");
        var grip = cart.Find("Lever/Grip");
        world.Take(grip);
        world.PointAt(cart.Find("Lever").ToWorldPoint(new(0f, 0.02f, 0.16f)), 60);
        world.HoldButton(false);
        world.Run(3.5f);
        // A point 40 m ahead of the guest's eyes and level with them, in the island's own space.
        // SetY flattens the direction of view, so that looking up or down doesn't change the
        // result. The point must be more than 10 m above the ground there.
        var (x, height, z) = island.Transform.ToLocalPoint(Rig.CameraTransform.Position + (MathUtils.SetY(Rig.CameraTransform.Forward, 0f).Normalized * 40f));
        Assert.True(height - island.HeightAt(x, z) > 10f, "The guest sees nothing of the island.");
        for (int i = 0; i < 600 && MultiSceneController.Instance.CurrentSceneGroup.Name != "Summit"; i++) world.Step();
        Assert.Equal("Summit", MultiSceneController.Instance.CurrentSceneGroup.Name);

        void AssertAboveGround()
        {
            var (x, height, z) = island.Transform.ToLocalPoint(cart.Position);
            Assert.True(height > island.HeightAt(x, z), $"{cart.Position} is below the ground");
        }
        static bool IsOpen(string zone = "Mountain/InTheGondola") =>
            TeleportManager.Instance.IsLinkBetweenZonesActive(Assets.Load<TeleportZoneData>(zone), Assets.Load<TeleportZoneData>("Mountain/AtTheSnowBar"));
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)] // travels to the hotel while the car is on its way
    [InlineData(true, true)] // and quits there
    public void WhatLiesOnItsPlatformLiesOnItsFloorOnceItIsThere(bool travels, bool quits)
    {
        const int slot = 4;
        var kinds = new[] { ("Mug", -0.5f, 0.3f), ("Banana", 0.5f, -0.3f), ("Spoon", 0f, 0f), ("Lemon", 0.97f, 0.2f), ("Tumbler", -0.3f, -0.95f) }; // two where its walls come down
        // Not a using, because quitting puts a second world in its place; the finally block
        // disposes of the one that is current.
        var world = new TestWorld();
        try
        {
            Resort.Open("Mountain");
            world.GoTo("Mountain/AtTheSnowBar");
            var station = Find<GondolaController>().Transform;
            // The copy is named after its kind, as FindNearest looks for it by that name later,
            // also after travel or loading.
            foreach (var (kind, x, z) in kinds) Assets.Load<PickupableItem>($"Items/{kind}").Copy(station.ToWorldPoint(new(x, 0.06f, z)), Quaternion.Identity).Name = kind;
            world.Run(1f);
            world.GoTo("Mountain/Mountain_LodgeFireplace");
            Complete("WarmLodge");
            // After 2 seconds the car is still coming when the guest travels off; after 6.2 it has
            // arrived.
            world.Run(travels ? 2f : 6.2f);
            if (travels) world.TravelTo("Resort");
            if (quits)
            {
                SavedGame.Save(slot);
                world.Dispose();
                world = SavedGame.Open("Mountain", slot, day: 1, seconds: 2f);
            }
            else if (travels) world.TravelTo("Mountain");
            world.GoTo("Mountain/InTheGondola");
            world.Run(1f);
            station = Find<GondolaController>().Transform;
            Assert.All(kinds, kind =>
            {
                var (x, y, z) = station.ToLocalPoint(MousePlayer.MiddleOf(FindNearest(kind.Item1, station.Position)));
                // The Lemon began at x 0.97 and the Tumbler at z -0.95, both outside these ranges,
                // so they must have been moved inwards. Things were put down at a height of 0.06
                // and must now lie higher, on the car's floor.
                Assert.InRange(x, -0.95f, 0.95f);
                Assert.InRange(y, 0.09f, 0.18f);
                Assert.InRange(z, -0.9f, 0.9f);
            });
        }
        finally
        {
            world.Dispose();
            SaveLoadHelper.DeleteSaveState(slot);
        }
    }

    /// <summary>Its spring pulls it back between two frames, however long they are.</summary>
    [Fact]
    public void AMousePullsItsLeverAllTheWayAlsoAt60FramesASecond()
    {
        using var world = GetIn();
        var lever = Find<ClipPlayer>("Cart").Transform.Find("Lever").Get<GrabbableHinge>();
        world.Take(lever.Transform.Find("Grip"));
        world.DisplayRate = 60f;
        for (int i = 0; i < 60 && !lever.IsActivated; i++)
        {
            // The way still to go is worked out anew for each step and cut to a length of 25, so
            // that the pull spreads over several frames and the spring can act between them.
            Input.Mouse.ReportMove(default, Vector2.ClampLength(Input.Mouse.PushTo(lever.Transform.ToWorldPoint(new(0f, 0.02f, 0.16f))), 25f));
            world.Step();
        }
        Assert.True(lever.IsActivated);
    }

    [Theory]
    [InlineData(0.68f, 0.93f, -0.74f, true)]
    [InlineData(-0.2f, 0.02f, -0.4f, false)]
    public void WhatOneLetsGoOfOnTheWayComesAlongAndIsStillThereLater(float x, float y, float z, bool quits)
    {
        const int slot = 4;
        var spot = new Vector3(x, y, z);
        using (var world = GetIn())
        {
            var cart = Cart();
            var cocoa = Find<GondolaController>().Transform.Find("Provisions/Cocoa").Get<PickupableItem>();
            world.Take(cocoa);
            world.PointAt(cart.ToWorldPoint(spot), 150);
            // The lever is set directly, as the hand is busy with the cocoa.
            cart.Find("Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f, true, true);
            world.Run(0.8f);
            Assert.InRange(Rig.Hands[1].InteractionHandController.CalcSmoothedObjectVelocity().Length, 0f, 0.3f); // in a headset it would fly off
            world.HoldButton(false);
            world.Run(1f);
            // At the station the car stands no higher than 0.2, so above 2 it is on its way.
            Assert.True(cart.Position.y > 2f);
            Assert.InRange(Vector3.Distance(spot, cart.ToLocalPoint(cocoa.Transform.Position)), 0f, 0.1f);
            if (quits) SavedGame.Save(slot);
            else
            {
                // Without quitting, the ride goes on to the summit, and the guest leaves that by
                // Summit/ToTheLodge before the cocoa is looked for.
                world.WaitFor(static () => MultiSceneController.Instance.CurrentSceneGroup.Name == "Summit");
                world.Run(3f);
                world.Travel("Summit/ToTheLodge");
                AssertIsThere();
            }
        }
        if (!quits) return;

        using (SavedGame.Open("Mountain", slot, day: 1, seconds: 2f)) AssertIsThere();
        SaveLoadHelper.DeleteSaveState(slot);

        static Transform Cart() => Find<GondolaController>().Transform.Find("Cart");
        // Cart() is called anew, so the spot is measured in the car of the world now open and not
        // in one found earlier.
        void AssertIsThere() => Assert.Contains(World.Current.Scenes.FindAll<PickupableItem>(), i => i.Name == "Cocoa" && Vector3.Distance(spot, Cart().ToLocalPoint(i.Transform.Position)) < 0.1f);
    }

    [Fact]
    public void WhatLiesInItCanBeTakenOnTheWay()
    {
        using var world = GetIn();
        var cocoa = Find<GondolaController>().Transform.Find("Provisions/Cocoa").Get<PickupableItem>();
        var hat = Find<GondolaController>().Transform.Find("Provisions/Bobble");
        var cart = Find<GondolaController>().Transform.Find("Cart");
        var before = cart.ToLocalPoint(hat.Position);
        world.PointAt(MousePlayer.MiddleOf(cocoa), 110);
        cart.Find("Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f, true, true);
        world.Run(0.2f);
        Input.Mouse.Report(MouseControl.Left, true);
        // Aimed again step by step, as the cocoa moves along with the car while the button is
        // down.
        for (int i = 0; i < 120; i++) world.PointAt(MousePlayer.MiddleOf(cocoa), 1);
        Assert.True(cocoa.IsCurrInHand);
        Assert.InRange(Vector3.Distance(before, cart.ToLocalPoint(hat.Position)), 0f, 0.03f);
    }

    /// <summary>Below a ledge, nothing lies on the car's front: one means the ledge. A hand that hung lower than it should got stuck under that.</summary>
    [Fact]
    public void WhatOneTakesOnTheWayGoesOntoALedge()
    {
        using var world = GetIn();
        var cocoa = Find<GondolaController>().Transform.Find("Provisions/Cocoa").Get<PickupableItem>();
        var cart = Find<GondolaController>().Transform.Find("Cart");
        cart.Find("Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f, true, true);
        for (int i = 0; i < 40; i++) world.PointAt(MousePlayer.MiddleOf(cocoa), 1);
        Input.Mouse.Report(MouseControl.Left, true);
        world.Run(1.1f);
        Assert.True(cocoa.IsCurrInHand);

        // Aims at a height of 0.4 in the car, under the ledge; the cocoa has to end up on top,
        // between 0.92 and 0.94.
        for (int i = 0; i < 40; i++) world.PointAt(cart.ToWorldPoint(new(0.7f, 0.4f, -0.9f)), 1);
        world.HoldButton(false);
        world.Run(0.6f);
        Assert.False(cocoa.IsCurrInHand);
        Assert.InRange(cart.ToLocalPoint(cocoa.Transform.Position).y, 0.92f, 0.94f);
    }

    [Theory]
    [InlineData("Summit/AtTheFlag", 0f)]
    [InlineData("Mountain/AtTheSnowBar", 1.5f)] // who gets out on the way
    public void WhoLeavesItWithSomethingInHandArrivesWithItThere(string destination, float secondsAboard)
    {
        using var world = GetIn();
        world.Take(Find<GondolaController>().Transform.Find("Provisions/Cocoa").Get<PickupableItem>());
        world.Run(0.5f);
        float before = FromHand();
        Find<GondolaController>().Transform.Find("Cart/Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f, true, true);
        // With 0 the guest stays aboard until the ride itself ends in the summit's zone.
        if (secondsAboard > 0f)
        {
            world.Run(secondsAboard);
            TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>(destination), instant: false);
        }
        // The zone's name is what follows the slash: Summit/AtTheFlag gives AtTheFlag. Without a
        // slash IndexOf would give -1 and the whole text would remain. Waiting for the scene
        // change to end as well keeps the checks below from running in the middle of it.
        world.WaitFor(() => TeleportManager.Instance.CurrentZoneData.Name == destination[(destination.IndexOf('/') + 1)..] && !MultiSceneController.Instance.IsChangingScene);
        for (int i = 0; i < 100; i++)
        {
            world.Step();
            Assert.InRange(FromHand(), 0f, before + 0.1f);
        }
        Assert.InRange(Vector3.Distance(Rig.Origin.Position, TeleportManager.Instance.CurrentZone.Position), 0f, 0.005f);

        // On the summit, the cocoa is another one.
        static float FromHand() => Vector3.Distance(Rig.Hands[1].Transform.Position, Rig.Hands[1].InteractionHandController.CurrGrabbedItem.Transform.Position);
    }

    /// <summary>The game is saved when one leaves the car, on its way up.</summary>
    [Fact]
    public void WhatLiesInItIsStillThereWhenTheGameBreaksOffAtTheSummit()
    {
        const int slot = 4;
        (string Name, Vector3 Place)[] before;
        using (var world = GetIn())
        {
            // World positions, taken while the car stands at the station. The save comes on the
            // way up, yet the things must be found at these places when the game is opened again.
            before = [.. Find<GondolaController>().Transform.Find("Provisions").AllBelow<PickupableItem>().Select(static i => (i.Name, i.Transform.Position))];
            Assert.NotEmpty(before);
            SaveStateManager.Instance.SetSaveStateIndex(slot);
            // Once a save is done the handler sets the index to -1, which ends the wait below.
            SaveStateManager.Instance.OnGameSaved += static () => SaveStateManager.Instance.SetSaveStateIndex(-1);
            Find<GondolaController>().Transform.Find("Cart/Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f, true, true);
            world.WaitFor(static () => SaveStateManager.Instance.SaveStateIndex < 0);
        }
        using (SavedGame.Open("Mountain", slot, day: 1, seconds: 2f))
        {
            foreach (var (name, place) in before)
                Assert.Contains(World.Current.Scenes.FindAll<PickupableItem>(), i => i.Name == name && Vector3.Distance(i.Transform.Position, place) < 0.05f);
        }
        SaveLoadHelper.DeleteSaveState(slot);
    }

    /// <summary>A world in which the car has come, and the guest stands in it.</summary>
    private static TestWorld GetIn()
    {
        // The caller disposes of this world. WarmLodge has to be complete before the wait, and the
        // wait over before GoTo, because the car's zone isn't open until the car has come.
        var world = new TestWorld();
        Resort.Open("Mountain");
        Complete("WarmLodge");
        world.Run(6.2f);
        world.GoTo("Mountain/InTheGondola");
        return world;
    }
}
