/*
 * Plays with the slingshot in a simulated resort and checks what a guest would notice: plates that
 * break, shots that land where aimed, fruit that is replaced or regains its size. The beach tests
 * share a world that the constructor opens and moves to the targets; xunit builds a new instance
 * for each test case, so no state carries over between them. The summit and forest tests open
 * worlds of their own. A test acts through keys, mouse and hands or calls the game directly, then
 * runs simulated time before it checks, since most effects need some.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Toys;

/// <summary>The slingshot on the beach.</summary>
public sealed class SlingshotTests : IDisposable
{
    private readonly TestWorld world = new();

    public SlingshotTests()
    {
        // The field initializer has already built the world when this runs, so the scene opens
        // into it. GoTo comes second, as the place lies in that scene.
        Resort.Open("Beach");
        world.GoTo("Beach/AtTheTargets");
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Looks the slingshot up again at each use, so after a scene change or a destroyed slingshot
    /// it gives the present one. A test that must follow one particular object keeps it in a local
    /// instead.
    /// </summary>
    private static SlingshotController Slingshot => Find<SlingshotController>();
    private static InteractionHandController LeftHand => Rig.Hands[0].InteractionHandController;

    [Fact]
    public void AMouseShootsThePlatesThatAppearWithIt()
    {
        // Inactive plates have to be included, because they stay hidden until the slingshot is
        // taken, as the next assertion checks. The array is fetched once and serves the whole
        // test.
        var plates = World.Current.Scenes.FindAll<SlingshotTarget>(includeInactive: true);
        Assert.All(plates, static p => Assert.False(p.IsActive));
        world.Take(Slingshot);
        world.Run(3f);
        Assert.All(plates, static p => Assert.Equal(1f, p.Opacity));

        // the nearest, and the farthest: once with a tap, once with the key held until the band is drawn; and one with an apple
        foreach (var (plate, secondsHeld, load) in ((string, float, string)[])[("BeachPlate1", 0.8f, null), ("BeachPlate5", 0.1f, null), ("BeachPlate2", 0.8f, "Items/Apple")])
        {
            // Without a load, holding the key must itself bring something into the left hand,
            // which the check below for a grabbed item proves. With one, the apple is already in
            // that hand when the key goes down.
            if (load != null) LeftHand.GrabGrabbable(SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>(load), LeftHand.GetGrabPointPos()));
            // The array was fetched before any plate broke, so the test of p itself skips those
            // that no longer exist before their goal is read.
            world.PointAt(Array.Find(plates, p => p && p.GoalOnBreak.Name == plate).Transform.Position, 90);
            Input.Keys.Report(Key.E, true);
            world.Run(secondsHeld);
            // Only the 0.8 s holds are checked halfway. The tap of 0.1 s ends before the band is
            // drawn, yet its plate must break too.
            if (secondsHeld > 0.5f)
            {
                Assert.NotNull(LeftHand.CurrGrabbedItem);
                Assert.False(Slingshot.Transform.Find("Acorns").SceneObject.ActiveSelf); // or the shot hits it
            }
            Input.Keys.Report(Key.E, false);
            // Time for the shot to fly and break the plate; the goal is read only afterwards.
            world.Run(2.3f);
            Assert.True(IsDone(plate), plate);
        }
    }

    [Fact]
    public void WhatMissesAPlateBurstsOnTheBoardBehindIt()
    {
        world.Take(Slingshot);
        world.Run(3f);
        var post = World.Current.Scenes.FindAll<Transform>().Single(static t => t is { Name: "Near", Parent.Name: "Posts" });
        foreach (var aside in (Vector3[])[Vector3.Right, Vector3.Up])
        {
            // Aims beside the plate and then above it, in the post's own space: 0.27 to the right
            // gives (0.27, 1.22, 0.07), 0.27 up gives (0, 1.49, 0.07).
            var ring = post.ToWorldPoint(new Vector3(0f, 1.22f, 0.07f) + (0.27f * aside));
            world.PointAt(ring, 90);
            world.HoldKey(Key.E, seconds: 0.8f);
            var end = Vector3.Zero;
            for (int i = 0; i < 100; i++)
            {
                world.Step();
                // Remembers where the shot was last seen. Once it has burst the list is empty, the
                // pattern no longer matches and the last position stays, which is the place of
                // impact.
                if (World.Current.Scenes.FindAll<SlingshottedItem>() is [var shot]) end = shot.Transform.Position;
            }
            Assert.InRange(Vector3.Distance(ring, end), 0f, 0.15f);
        }
    }

    [Theory]
    [InlineData("Beach")]
    [InlineData("Forest")]
    [InlineData("Summit")]
    public void WhoHasLostItFindsAnotherOnThePeg(string scene)
    {
        // The constructor has already opened the beach, so only the other scenes need a journey.
        if (scene != "Beach") world.TravelTo(scene);
        world.GoTo($"{scene}/AtTheTargets");
        EngineObject.DestroyNow(Slingshot.SceneObject);
        world.Run(1f);
        // This lookup can only find the replacement, as the old slingshot was destroyed at once.
        // Having a parent means that it hangs on an attach point and doesn't lie about loose.
        Assert.True(Slingshot.Get<AttachItem>().HasParent);
    }

    [Fact]
    public void ForOneHandItStaysInTheAirUntilTheOtherIsBack()
    {
        var slingshot = Slingshot;
        ShowLeftController(false);
        var right = Rig.Hands.Single(static h => h.Handedness == Handedness.Right).InteractionHandController;
        right.GrabGrabbable(slingshot.Get<PickupableItem>());
        world.Run(0.3f);
        // Grabbed and let go with the right hand while the left is missing, so the slingshot
        // starts the loop away from its peg.
        right.TryRelease(applyReleaseForces: true, forced: true);
        world.Run(0.5f);
        foreach (bool isWithOneHand in (bool[])[true, false])
        {
            // The controller comes or goes while the slingshot is inactive, so the slingshot has
            // to find out how many hands there are when it wakes, not from a change it witnesses.
            slingshot.SceneObject.SetActive(false); // the guest is elsewhere
            ShowLeftController(!isWithOneHand);
            slingshot.SceneObject.SetActive(true);
            world.Run(0.5f);
            Assert.Equal(isWithOneHand, slingshot.Get<PickupableItem>().Rigidbody.IsKinematic);
            // With one hand it must float and offer an active spawner. With two it falls freely,
            // and the pattern accepts a spawner that is inactive as well as none.
            Assert.Equal(isWithOneHand, slingshot.GetBelow<GrabbableSpawner>() is { IsActive: true });
        }

        void ShowLeftController(bool isThere)
        {
            Input.LeftHand.ReportState(isThere, isThere);
            world.Run(0.2f);
        }
    }

    [Fact]
    public void WhoHasHitAllPlatesIsShownTheWayToTheNext()
    {
        Assert.DoesNotContain(TeleportManager.Instance.GetReachableZones(), static z => z.LinkedSceneName == "Forest");
        for (int i = 1; i <= 5; i++) GoalManager.Instance.CompleteGoal(Assets.Load<GoalData>($"Goals/BeachPlate{i}"));
        world.Run(0.5f);
        // Single throws unless exactly one reachable zone leads to the forest, so this line also
        // checks that the five goals opened the way.
        TeleportManager.Instance.Teleport(TeleportManager.Instance.GetReachableZones().Single(static z => z.LinkedSceneName == "Forest").TeleportZoneData, instant: false);
        world.Run(5f);
        Assert.Equal(Assets.Load<TeleportZoneData>("Forest/AtTheTargets"), TeleportManager.Instance.CurrentZone.TeleportZoneData);

        // Whoever has hit them in all places remembers it, once.
        foreach (string plate in (string[])["ForestPlate1", "ForestPlate2", "ForestPlate3", "SnowPlate1", "SnowPlate2", "SnowPlate3"])
            Complete(plate);
        world.Run(2f);
        // Single fails on a second trophy as well as on none, which is the "once" of the comment
        // above.
        Assert.Equal("AllTargetsHit", World.Current.Scenes.FindAll<MemoryTrophy>().Single().GoalData.Name);
    }

    [Fact]
    public void MoreFruitComesForWhatWasThrownIntoTheSea()
    {
        world.Run(0.5f);
        var table = Slingshot.Transform.Position;
        var orange = NearestOrange();
        // The goal lies about 7.2 m from the table (6 across, 4 ahead), far outside the 1 m in
        // which the new orange must turn up.
        world.FlickAt(orange, table + new Vector3(6f, 0f, 4f));
        world.Run(3f);
        Assert.NotEqual(orange, NearestOrange());
        Assert.InRange(Vector3.Distance(NearestOrange().Transform.Position, table), 0f, 1f);

        // Measures from the table position captured at the start, so each call answers which
        // orange lies there now. That must be another object once the first is gone.
        PickupableItem NearestOrange() =>
            World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Name.StartsWith("Orange")).MinBy(i => Vector3.Distance(i.Transform.Position, table));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void FruitIsSmallInThePouchAndItselfAfterwards(bool isPutAway)
    {
        world.Take(Slingshot);
        var fruit = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Apple"), LeftHand.GetGrabPointPos());
        LeftHand.GrabGrabbable(fruit);
        Slingshot.TrySlingshotItem(fruit);
        world.Run(0.4f);
        // Compared as one tuple, so a failure shows size, edibility and stowing together. In the
        // pouch the fruit is smaller, can't be eaten and can't be stowed.
        Assert.Equal(
            (true, false, StowBehaviour.Unstowable),
            (fruit.Transform.LocalScale.x < 0.95f, fruit.Get<EdibleItem>().Enabled, StowableItem.GetStowBehaviour(fruit.WorldItem)));
        // Fruit can leave the pouch in two ways: the slingshot is put away with it, or the hand
        // lets it go. Both must undo all three changes.
        if (isPutAway) Slingshot.SceneObject.SetActive(false);
        else LeftHand.TryRelease(applyReleaseForces: false, forced: true);
        world.Run(1.5f);
        Assert.Equal((1f, true, StowBehaviour.InventoryItem), (fruit.Transform.LocalScale.x, fruit.Get<EdibleItem>().Enabled, StowableItem.GetStowBehaviour(fruit.WorldItem)));
    }
}

/// <summary>The slingshot on the summit, which hangs between two tables.</summary>
public sealed class SnowSlingshotTests
{
    [Fact]
    public void LetGoTowardsTheSnowItLiesOnATable()
    {
        using var world = new TestWorld();
        Resort.Open("Summit/AtTheTargets");
        world.Run(1f);
        var slingshot = Find<SlingshotController>();
        world.PointAt(slingshot.Transform.Position + (Vector3.Down * 0.06f), 110); // at its handle
        world.HoldButton(true);
        world.Run(0.6f);
        // Makes sure that the mouse really took it; otherwise a slingshot that never left its
        // place might pass for one that landed.
        Assert.True(slingshot.Get<PickupableItem>().IsCurrInHand);
        world.PutOn(new(0.7f, 0f, -10.3f));
        world.Run(1f);
        // The height tells a table from the snow: lying on the ground it would be below this
        // range.
        Assert.InRange(slingshot.Transform.Position.y, 0.6f, 1f);
    }
}

/// <summary>The slingshot in the forest: its fruit lies where a place beside it sleeps and wakes.</summary>
public sealed class SleepingFruitTests
{
    /// <summary>
    /// Opening, saving and deleting must all use the same slot, or the second day wouldn't load
    /// what the first one saved.
    /// </summary>
    private const int Slot = 4;

    [Fact]
    public void NoMoreComesForWhatOnlySleeps()
    {
        try
        {
            // Two days of two visits each: the fruit must neither double when the place wakes
            // again nor when a save is loaded.
            for (int day = 0; day < 2; day++)
            {
                using var world = SavedGame.Open("Forest", Slot, day, seconds: 0.5f);
                for (int visit = 0; visit < 2; visit++)
                {
                    world.Travel("Forest/AtTheTargets");
                    world.Run(2f);
                    var table = World.Current.Scenes.FindAll<RespawningItemArea>().Single().Transform.Position;
                    // Evaluated lazily, in the assertion below, and so before the guest travels
                    // on. The height limit leaves out whatever lies under the table top.
                    var fruit = World.Current.Scenes.FindAll<PickupableItem>()
                        .Where(i => Vector3.Distance(i.Transform.Position, table) < 1f && i.Transform.Position.y > table.y + 0.5f);
                    // Sorted, because the order of the search doesn't matter. Duplicates stay in,
                    // so a second apple makes the lists differ.
                    Assert.Equal(["Apple", "Lemon", "Orange"], fruit.Select(static f => f.WorldItem.Data.Name).Order());
                    world.Travel("Forest/AtTheFire");
                    world.Run(2f);
                }
                // Saved while the guest is at the fire, so the fruit is stored asleep.
                SavedGame.Save(Slot);
            }
        }
        finally
        {
            // Runs after a failed assertion too, so no save is left behind for a later run.
            SaveLoadHelper.DeleteSaveState(Slot);
        }
    }
}
