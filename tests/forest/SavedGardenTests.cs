/*
 * Checks that what was planted, caught, worn or changed is the same when a saved game is opened
 * again. Most tests run their body twice through OnTwoDays, each day in a new world on the same
 * save slot: day 0 sets something up and day 1 asserts that it is there. The body gets the number
 * of the day, so many assertions are written in terms of it. Others open and save the two worlds
 * themselves, or compare a thing with its clone. Looks and Plants turn what they find into text,
 * which makes two worlds comparable after the first is gone.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Forest;

/// <summary>What was planted one day grows there the next, and what was caught is judged.</summary>
public sealed class SavedGardenTests : IDisposable
{
    private const int Slot = 4;

    public void Dispose()
    {
        // The slot is static and would outlast this test; the next one must not continue this
        // game.
        ContinueSavedGame.Slot = -1;
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    /// <summary>The second day goes on with what the first one left.</summary>
    private static void OnTwoDays(string place, Action<int> play)
    {
        // Each world is disposed of at the end of its round, so nothing but the saved game reaches
        // the second day. Tests that never call Save count on the game being stored without it.
        for (int day = 0; day < 2; day++)
        {
            using var world = new TestWorld();
            // Has to be set before the resort opens, as opening is what loads the game.
            ContinueSavedGame.Slot = Slot;
            Resort.Open(place);
            world.Run(1f);
            play(day);
        }
    }

    [Fact]
    public void TheScaleJudgesAFishThatLiesThereFromYesterday()
    {
        OnTwoDays("Forest/River", day =>
        {
            var scale = Find<BrainControlledModule_RiverFishScale>();
            if (day == 0)
            {
                var fish = Assets.Load<WorldItem>("Forest/Trout").Copy(scale.FishAttach.Transform.Position, Quaternion.Identity);
                fish.Get<AttachItem>().ForceAttachTo(scale.FishAttach, playEffects: false, mute: true);
                // Saved in the same frame as the fish is attached, so the scale has had no time to
                // judge it. The verdict on day 1 must come from the loaded fish alone.
                SavedGame.Save(Slot);
            }
            else Assert.Equal((true, "WRONG\nBREED"), (scale.Transform.Find("Verdict").SceneObject.ActiveInHierarchy, scale.Transform.Find("Verdict").Get<Engine.Text>().Value));
        });
    }

    [Fact]
    public void PlantsShrubsAndBlossomsOutlastTheGame()
    {
        string[] before;
        using (var world = new TestWorld())
        {
            Resort.Open("Forest/Garden");
            world.Run(1f);
            var soil = Find<PlantPatchController>().PlantAttachPoint;
            var poppy = Put("Forest/Poppy", soil, -0.3f).Get<PlantableItem>();
            // Style and growth are set to values that Plants writes out, so losing either in the
            // save would show.
            poppy.SetStyle(4);
            poppy.SetGrowthInstantly(0.8f);

            var duck = Assets.Load<WorldItem>("Items/Duck").Copy(soil.Transform.ToWorldPoint(new(0.35f, 0f, 0f)), Quaternion.Identity);
            duck.Add<ShrubItem>();
            Assert.NotNull(duck.Get<AttachItem>().ForceAttachTo(soil, playEffects: false, mute: true));
            duck.Get<PlantableItem>().SetStyle(2);

            var rose = Put("Forest/RoseBlossom", Find<FlowerStation>().Transform.Find("Surface").Get<AttachPoint>(), 0.1f);
            world.Run(1f);
            var water = new FluidImpactParticleManager.FluidImpactDetails();
            water.Add(Assets.Load<WorldItemData>("Items/Water"), Color.White, 5f);
            // Waters the blossom sixty times, since its size is also part of what is compared.
            for (int i = 0; i < 60; i++) rose.GetBelow<ParticleImpactZone>().ApplyFluidImpact(water);
            before = Plants();
            // Three in the patch, namely the plant that it starts with, the poppy and the duck,
            // and the blossom on its stem.
            Assert.Equal(4, before.Length);
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Forest/Garden", Slot, day: 1, seconds: 1f))
        {
            Assert.Equal(before, Plants());
        }
    }

    [Fact]
    public void AnEmptyBoxStaysEmpty()
    {
        OnTwoDays("Forest/Garden", static day =>
        {
            var patch = Find<PlantPatchController>();
            // The patch begins with one plant, 1 - 0. After that was removed there must be 1 - 1 =
            // 0, so the starting plant may not be put in again on loading.
            Assert.Equal(1 - day, patch.NumPlants);
            patch.PlantAttachPoint.DestroyChildren(playEffects: false);
        });
    }

    /// <summary>The second one has yet to grow when the game is saved.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheVaseHasOneFlowerEachDay(bool isTakenAtLast)
    {
        for (int day = 0; day < 4; day++)
        {
            using var world = new TestWorld();
            SharedRandom.Seed(day); // of four kinds
            // The first day begins a new game; the later ones continue from the save of the day
            // before.
            if (day > 0) ContinueSavedGame.Slot = Slot;
            Resort.Open("Forest/Garden");
            world.Run(1f);
            var vase = Find<HoverSpawnController>("Vase").Transform.Find("Stand");
            // Exactly one within 0.1 of the stand: a loaded flower and a newly grown one together
            // would fail, and so would an empty vase.
            var flower = Assert.Single(world.FindAt<PlantableItem>("Garden"), p => Vector3.Distance(p.Transform.Position, vase.Position) < 0.1f);
            // Each day's flower is laid down 0.1 further along, so the ones taken earlier don't
            // collide when they are loaded. The save follows at once, while the vase is still
            // empty.
            if (isTakenAtLast) flower.PickupableItem.Rigidbody.SetPose(Rig.Origin.ToWorldPoint(new(0.4f, 0.3f, 0.1f * day)), Quaternion.Identity);
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void AMarshmallowWaitsOnItsStick()
    {
        OnTwoDays("Forest/AtTheFire", static day =>
        {
            var sticks = World.Current.Scenes.FindAll<Skewer>();
            var points = Array.ConvertAll(sticks, static s => s.Transform.Find("Point").Get<AttachPoint>());
            Assert.Equal(3, sticks.Length);
            // No stick has anything on it on day 0, and just the one on day 1.
            Assert.Equal(day, points.Count(static p => p.HasChildren));
            if (day == 0) Put("Forest/Marshmallow", points[0], 0f);
        });
    }

    [Fact]
    public void APotWithABlossomTakesNothingElse()
    {
        OnTwoDays("Forest/AmongTheShrubs", static day =>
        {
            var pots = World.Current.Scenes.FindAll<PlantingPot>();
            if (day == 0) Put("Forest/RoseBlossom", pots[0].Transform.Find("Middle").Get<AttachPoint>(), 0f);
            // A blossom in the middle switches the pot's soil off. That must be so at once on day
            // 0 and again after loading, and for this one pot only.
            Assert.Single(pots, static p => !p.Transform.Find("Soil").SceneObject.ActiveSelf);
        });
    }

    /// <summary>One pot is up when a game begins, the other waits below the counter.</summary>
    [Theory]
    [InlineData(0, "Daisies")]
    [InlineData(1, "Poppies")]
    public void APotKeepsWhatWasPlantedInIt(int row, string pot)
    {
        OnTwoDays("Forest/Garden", day =>
        {
            var chooser = Find<ToolChooser>("Chooser");
            chooser.RequestModeChange(row);
            // Gives the chooser time to bring the row up. The world isn't passed in here, so it is
            // stepped through World.Current.
            for (int i = 0; i < 500; i++) World.Current.Step(TestWorld.Frame);
            var soil = chooser.SelectedContents.Transform.Find(pot).Get<PlantDispenserController>().PlantAttachPoint;
            if (day == 0)
            {
                // Removes what the pot holds from the start, so that the tulip is the first item
                // there.
                soil.DestroyChildren(playEffects: false);
                Put("Forest/Tulip", soil, 0f);
                SavedGame.Save(Slot);
            }
            // Asserted on both days: on day 0 that planting worked, on day 1 that the pot's usual
            // flowers have not come back.
            Assert.Equal("Tulip", soil.FirstAttachedItem.WorldItem.Data.Name);
        });
    }

    [Fact]
    public void APinStaysInTheTrailsMap()
    {
        OnTwoDays("Hiking", static day =>
        {
            var hole = Find<HikingMapController>().Transform.Find("Peak").GetBelow<AttachPoint>();
            Assert.Equal(day == 1, hole.HasChildren);
            if (day == 0) Put("Hiking/PeakPin", hole, 0f);
        });
    }

    [Fact]
    public void TheTrailGoesOnWhereOneStoppedAndKeepsWhatLiesElsewhere()
    {
        OnTwoDays("Hiking/OnTheTrail", static day =>
        {
            var hike = Find<HikeController>();
            if (day == 0) Berry().ForceNumBitesTaken(1);
            // Day 0 walks to the pond. Day 1 goes south from wherever the game resumed, and only
            // from the pond does that lead to the crossroads, so the line below proves the saved
            // spot.
            hike.ChangeHikeSpot(Assets.Load<HikeSpotData>($"Hiking/{(day == 0 ? "AtThePond" : hike.CurrentHikeSpot.GetHikeSpotInDirection(HikeDirection.South).Name)}"));
            World.Current.Step(TestWorld.Frame);
            Assert.Equal(day == 0 ? "AtThePond" : "AtTheCrossroads", hike.CurrentHikeSpot.Name);
            // The bite was taken before the walk, so it must have been kept although the hike had
            // moved on to another spot.
            if (day == 1) Assert.Equal(1, Berry().NumberOfBitesTaken);

            static EdibleItem Berry() => Find<EdibleItem>("Berry1");
        });
    }

    [Fact]
    public void OfAllFishTheCaughtOneIsKept()
    {
        OnTwoDays("Forest/AtTheRiver", static day =>
        {
            var fish = World.Current.Scenes.FindAll<FishController>();
            Assert.True(fish.Length > 5);
            // Fish of the river carry a RiverStock. The one held on day 0 comes back without it,
            // so the count of such fish is 0 and then 1.
            Assert.Equal(day, fish.Count(static f => f.Get<RiverStock>() == null));
            if (day == 0) TrackedPlayer.Hold(fish[0].PickupableItem);
        });
    }

    [Fact]
    public void BlossomsComeBackWithTheirThing()
    {
        using var world = new TestWorld();
        Resort.Open("Forest/AmongTheShrubs");
        world.Run(1f);
        var stand = world.FindAt<Flowerizer>("Garden").Single();
        var mug = Assets.Load<AttachItem>("Items/Mug").Copy(stand.Transform.Position + Vector3.Up, Quaternion.Identity);
        // The stand has to take the mug in before it is attached; that is what makes the blossoms
        // grow on it.
        stand.GetBelow<AttachItemAllFacesAssimilator>().Assimilate(mug);
        Assert.NotNull(mug.ForceAttachTo(stand.GetBelow<AttachPoint>(), playEffects: false, mute: true));
        world.Run(1f);
        string[] blooms = Blooms(mug.WorldItem);
        Assert.True(blooms.Length > 8);
        string[] looks = Looks(mug.WorldItem);

        var copy = mug.WorldItem.CloneFromState();
        world.Run(1f);
        // The blossoms aren't sorted, so the copy must have them in the same order as well as in
        // the same places.
        Assert.Equal(blooms, Blooms(copy));
        Assert.Equal(looks, Looks(copy));
        // Switching the copy off and on must not colour its blossoms anew.
        copy.SceneObject.SetActive(false);
        copy.SceneObject.SetActive(true);
        world.Run(0.2f);
        Assert.Equal(looks, Looks(copy));

        // Setting even the style that it already has changes the colours, so loading can't restore
        // the looks by setting the style again.
        copy.Get<PlantableItem>().SetStyle(copy.Get<PlantableItem>().StyleIndex);
        Assert.NotEqual(looks, Looks(copy));
        copy.Get<PlantableItem>().SetStyle(2);
        string[] colored = Looks(copy);
        Assert.NotEqual(looks, colored);
        // A copy of the copy, to show that a style chosen later is kept in the state, too.
        var last = copy.CloneFromState();
        world.Run(0.2f);
        Assert.Equal(colored, Looks(last));

        static string[] Blooms(WorldItem item) =>
        [
            .. item.AllBelow<WorldItem>()
                .Where(static i => i.Data?.Name == "Bloom")
                .Select(static i => $"{i.SceneObject.Template} {i.Transform.LocalPosition:F3} {i.Transform.LocalScale.x:F3}"),
        ];
    }

    [Fact]
    public void WhatIsInBloomOnItsStandKeepsItsBlossomsAndTheirColourTheNextDay()
    {
        string[] looks;
        using (var world = SavedGame.Open("Forest/AmongTheShrubs", Slot, day: 0, seconds: 1f))
        {
            var stand = world.FindAt<Flowerizer>("Garden").Single();
            var mug = Assets.Load<AttachItem>("Items/Mug").Copy(stand.Transform.Position + Vector3.Up, Quaternion.Identity);
            stand.GetBelow<AttachItemAllFacesAssimilator>().Assimilate(mug);
            Assert.NotNull(mug.ForceAttachTo(stand.GetBelow<AttachPoint>(), playEffects: false, mute: true));
            world.Run(1f);
            // Chosen by hand before saving, so the next day must show this colour and not the one
            // that the stand gave.
            mug.Get<PlantableItem>().SetStyle(2);
            looks = Looks(mug.WorldItem);
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Forest/AmongTheShrubs", Slot, day: 1, seconds: 2f))
            Assert.Equal(looks, Looks(world.FindAt<Flowerizer>("Garden").Single().GetBelow<AttachPoint>().FirstAttachedItem.WorldItem));
    }

    [Theory]
    [InlineData("Items/Mug", "Soil")]
    [InlineData("Forest/RoseBlossom", "Middle")]
    public void APlantInABloomingPotLooksTheSameTheNextDay(string kind, string place)
    {
        // Lives outside the lambda, so the looks from day 0 are still there on day 1.
        string[] looks = null;
        OnTwoDays("Forest/AmongTheShrubs", day =>
        {
            var bloom = Find<Flowerizer>("BloomStand").GetBelow<AttachPoint>();
            if (day == 0)
            {
                var pot = World.Current.Scenes.FindAll<PlantingPot>()[0].AttachItem;
                // The pot itself goes into bloom first and only then gets its plant, so one plant
                // stands within another.
                Find<Flowerizer>("BloomStand").GetBelow<AttachItemAllFacesAssimilator>().Assimilate(pot);
                Assert.NotNull(pot.ForceAttachTo(bloom, playEffects: false, mute: true));
                for (int i = 0; i < 60; i++) World.Current.Step(TestWorld.Frame);
                var thing = Assets.Load<AttachItem>(kind).Copy(pot.Transform.Position + Vector3.Up, Quaternion.Identity);
                // Only what goes into the soil is taken in, made a shrub and given a style. The
                // blossom is simply attached in the middle.
                if (place == "Soil") pot.GetBelow<AttachItemAssimilator>().Assimilate(thing);
                thing.ForceAttachTo(pot.AttachPoints.First(p => p.Name == place), playEffects: false, mute: true);
                if (place == "Soil") thing.Add<ShrubItem>();
                for (int i = 0; i < 60; i++) World.Current.Step(TestWorld.Frame);
                if (place == "Soil") thing.Get<PlantableItem>().SetStyle(2);
                looks = LooksOfPlant();
                Assert.NotEmpty(looks);
            }
            Assert.Equal(looks, LooksOfPlant());

            bloom.SceneObject.SetActive(false);
            bloom.SceneObject.SetActive(true); // as when the guest comes by again
            Assert.Equal(1f, bloom.FirstAttachedItem.Transform.WorldScale.x, 0.001f); // the pot itself fitted

            string[] LooksOfPlant() =>
                [.. Looks(bloom.FirstAttachedItem.AttachPoints.First(p => p.Name == place).FirstAttachedItem.WorldItem).Where(static l => !l.StartsWith("FluidSurface")).Select(static l => l.Replace("(Clone)", ""))];
        });
    }

    /// <summary>Bent since it was opened: its straight shape must not show with the other.</summary>
    [Fact]
    public void ACapThatIsAShrubKeepsItsOneShape()
    {
        using var world = new TestWorld();
        Resort.Open("Forest/AmongTheShrubs");
        world.Run(1f);
        var cap = Assets.Load<WorldItem>("GuestRoom/FizzCap").Copy(Rig.Origin.Position + Vector3.Up, Quaternion.Identity);
        world.Run(0.1f);
        cap.Add<ShrubItem>();
        world.Run(0.5f);
        string[] looks = Looks(cap);
        // Looks writes the renderer's name, its mesh and its materials, so this is the renderer
        // Bent with the mesh bentcap in leaves. A straight cap showing as well would add another
        // line.
        Assert.Contains("Bent bentcap Leaves", looks);

        var copy = cap.CloneFromState();
        world.Run(0.5f);
        Assert.Equal(looks, Looks(copy));
    }

    [Fact]
    public void AWatchLeftInTheSoilIsBackOnTheWrist()
    {
        OnTwoDays("Forest/Garden", static day =>
        {
            var watch = TidewickWatchManager.Instance.ActiveWatch;
            Assert.True(watch.AttachItem.HasParent);
            if (day == 1) return;

            var soil = Find<PlantPatchController>().PlantAttachPoint;
            // Taken off first, so that it can be planted in the soil as a shrub. On day 1 it must
            // be attached again right after loading.
            watch.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            watch.Add<ShrubItem>();
            Assert.NotNull(watch.AttachItem.ForceAttachTo(soil, playEffects: false, mute: true));
        });
    }

    /// <summary>What shows of it, and in which material.</summary>
    private static string[] Looks(WorldItem item) =>
    [
        .. item.AllBelow<MeshRenderer>()
            .Where(static r => r.Enabled && r.Mesh != null)
            .Select(static r => $"{r.Name} {r.Mesh.Name} {string.Join(' ', r.SharedMaterials.Select(static m => m?.Name))}")
            .Order(),
    ];

    /// <summary>
    /// Sets a new item into an attach point without sound or effects. The x is in the point's own
    /// space, which lets several things share one bed, such as the poppy at -0.3 beside the duck at
    /// 0.35.
    /// </summary>
    private static AttachItem Put(string kind, AttachPoint into, float x)
    {
        var item = Assets.Load<AttachItem>(kind).Copy(into.Transform.ToWorldPoint(new(x, 0f, 0f)), Quaternion.Identity);
        item.ForceAttachTo(into, playEffects: false, mute: true);
        return item;
    }

    /// <summary>
    /// Describes the patch's plants in sorted order, then the flowers that sit on a stem, with what
    /// the stem stands in. Rounding to two decimals keeps tiny differences after loading from
    /// counting.
    /// </summary>
    private static string[] Plants() =>
    [
        .. Find<PlantPatchController>().Plants.Select(static p => $"{p.WorldItem.ItemName} {p.StyleIndex} {p.CurrentGrowth:F2} {p.Transform.LocalPosition:F2}").Order(),
        .. World.Current.Scenes.FindAll<FlowerItem>()
            .Where(static f => f.Get<AttachItem>().ParentItem is { } stem && stem.TryGet(out GardenFlowerStem _))
            .Select(static f => $"{f.WorldItem.ItemName} {f.Transform.WorldScale.x:F2} on {f.Get<AttachItem>().ParentItem.ParentItem.Name}"),
    ];
}
