/*
 * Plays through the staff pier with a mouse: the deal machine, the pool and its flush, the glasses
 * rack, the rating tablet, the doors, the radio and the food stations. The constructor opens the
 * place and lets it run for three seconds, so tests start with things settled. A test then goes to
 * a station, points, holds or lets go of the button, gives the world time and looks at the
 * outcome. Several travel away and back, to see what a visit leaves behind.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Pier;

/// <summary>What stands about on the staff pier, as a guest with a mouse meets it.</summary>
public sealed class PierPropsTests : IDisposable
{
    private readonly TestWorld world = new();

    public PierPropsTests()
    {
        Resort.Open("VEROdirav");
        world.Run(seconds: 3);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Two listeners count into sealedDeals, so one deal makes 2. It has to be sealed by the fifth
    /// shake, not sooner, and the sixth may add nothing.
    /// </summary>
    [Fact]
    public void FiveShakesSealADealOnce()
    {
        var machine = Find<DealMaker>();
        int sealedDeals = 0, refusals = 0;
        _ = new BrainCallback_DealMakerFinished(null, (_, _) => sealedDeals++, machine);
        machine.OnDealFinished += _ => sealedDeals++;
        _ = new BrainCallback_DealMakerRejected(null, (_, _) => refusals++, machine);

        var hand = machine.Transform.Find("Yes").Get<GrabbableSlider>();
        // Worked out before the hand is taken, as the point would move along with it afterwards.
        var middle = hand.Transform.ToWorldPoint(new(0f, 0f, -0.16f));
        world.Take(hand);
        for (int i = 0; i < 6; i++)
        {
            Assert.Equal(i < 5 ? 0 : 2, sealedDeals);
            for (int again = 0; again < 2; again++) world.PointAt(middle + new Vector3(0f, i % 2 == 0 ? 0.16f : -0.16f, 0f), 25);
        }
        Assert.Equal((2, 0), (sealedDeals, refusals));

        machine.OfferNewDeal();
        for (int i = 0; i < 5; i++)
            for (int again = 0; again < 2; again++) world.PointAt(middle + new Vector3(0f, i % 2 == 0 ? 0.16f : -0.16f, 0f), 25);
        world.HoldButton(false);
        // The second deal adds only 1: one of the two listeners hears a single deal and no more.
        Assert.Equal(3, sealedDeals);

        world.Take(Find<AttachItem>("NoHand"));
        world.PointAt(machine.Transform.ToWorldPoint(new(0.3f, 1.2f, -0.6f)), 60);
        Assert.Equal((3, 1), (sealedDeals, refusals));
        world.HoldButton(false);
        // The refused hand doesn't stay on the machine, but coming to the rack puts one there
        // again.
        Assert.False(machine.GetBelow<AttachPoint>().HasChildren);
        world.GoTo("VEROdirav/AtTheRack");
        Assert.True(machine.GetBelow<AttachPoint>().HasChildren);

        machine.OnDealRejected += _ => refusals++;
        world.GoTo("VEROdirav/AtTheBoard");
        world.GoTo("VEROdirav/AtTheRack"); // takes the hand away, too
        // A hand that is cleared away on a change of station is no refusal, though two listeners
        // now count them.
        Assert.Equal(1, refusals);
    }

    /// <summary>
    /// The camera is neither held nor set down on anything, and a change of station may not switch
    /// it off.
    /// </summary>
    [Fact]
    public void ACameraInTheAirFilmsAtEachStation()
    {
        var camera = Assets.Load<PlaceableSpectatorCamera>("Spectators/HoverCamera").Copy(new Vector3(0f, 1.6f, 1f), Quaternion.Identity);
        camera.TurnCameraOn();
        world.GoTo("VEROdirav/AtTheRack");
        Assert.True(camera.IsPowerOn);
    }

    [Fact]
    public void WhatFloatsAtTheFarEndOfThePoolIsThereTheNextTime()
    {
        Find<PickupableItem>("Duck2").Rigidbody.Position = new(1.3f, 0.7f, -3.7f); // the current takes it there in the end
        world.Run(seconds: 3);
        world.TravelTo("Resort");
        world.TravelTo("VEROdirav");
        // Looked up anew after the trip. At this height it floats; a duck that was lost or sank
        // would be missing or lower.
        Assert.InRange(Find<PickupableItem>("Duck2").Transform.Position.y, 0.6f, 0.8f);
    }

    [Fact]
    public void TheFlushTakesLooseThings()
    {
        var pool = Find<PoolController>();
        var flusher = Find<PoolFlushController>();
        int flushes = 0;
        flusher.OnPoolFlushFinish += _ => flushes++;
        world.GoTo("VEROdirav/AtThePool");
        var inside = pool.GetBelow<PickupableItemCollectionZone>().CollectionList.ToLookup(static i => i.TryGet(out FishController _));
        // Copied into arrays, because the flush changes the zone's own list while the test still
        // needs to know who was in it.
        var (ducks, fish) = (inside[false].ToArray(), inside[true].ToArray());
        Assert.Equal((2, 2), (ducks.Length, fish.Length));
        Assert.All(ducks, d => Assert.InRange(d.Transform.Position.y, 0.55f, 0.75f));

        var grip = flusher.Transform.Find("Cistern/Lever/Grip");
        world.Take(grip);
        world.PointAt(grip.Position - new Vector3(0f, 0.3f, 0f), 60);
        world.HoldButton(false);
        world.Run(seconds: 3);
        // The references in the array can't change by themselves, so this asks whether the ducks
        // were destroyed. The fish have to survive the same flush.
        Assert.All(ducks, static d => Assert.True(d == null));
        Assert.All(fish, static f => Assert.True(f != null));
        // The loose things are gone before the flush as a whole is over; its end is reported only
        // in the next three seconds, and once.
        Assert.Equal(0, flushes);
        world.Run(seconds: 3);
        Assert.Equal(1, flushes);
    }

    /// <summary>
    /// Leaving cuts the flush short. On the return the water has to be back at its exact height and
    /// visible, and the gurgling off, without anyone letting the flush run to its end.
    /// </summary>
    [Fact]
    public void WhoLeavesWhileThePoolRunsOutFindsItFull()
    {
        var pool = Find<PoolFlushController>().Transform;
        var surface = pool.Find("Water/Surface");
        float full = surface.LocalPosition.y;
        pool.Find("Cistern/Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(0.3f);
        world.Run(seconds: 1);
        Assert.True(surface.LocalPosition.y < full - 0.05f);
        world.TravelTo("Resort");
        world.TravelTo("VEROdirav");
        Assert.Equal((true, full), (surface.SceneObject.ActiveInHierarchy, surface.LocalPosition.y));
        Assert.False(pool.Find("Water/Gurgle").SceneObject.ActiveSelf);
    }

    [Fact]
    public void TheFlushLeavesWhatIsInTheHand()
    {
        world.GoTo("VEROdirav/AtThePool");
        var hand = Rig.Hands[1].InteractionHandController;
        var duck = Find<PoolController>().GetBelow<PickupableItemCollectionZone>().CollectionList.Find(static i => !i.TryGet(out FishController _));
        Find<PoolFlushController>().Transform.Find("Cistern/Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(0.3f);
        // A duck shrinks as it is drawn down, so the first change of scale shows the moment to
        // grab it. The limit of 500 steps keeps a broken flush from hanging the test.
        for (int i = 0; i < 500 && duck.Transform.LocalScale.x == 1f; i++) world.Step();
        Assert.NotEqual(1f, duck.Transform.LocalScale.x); // it is on its way down
        world.HoldButton(true);
        hand.GrabGrabbable(duck);
        world.Run(seconds: 1);
        Assert.True(duck != null && duck.IsCurrInHand);
        // The grab has to undo the shrinking too, not only stop it.
        Assert.Equal(Vector3.One, duck.Transform.LocalScale);
    }

    /// <summary>
    /// The bombs are thrown at 0 and 1 s and overlap at 2 s. At 5.5 s only the second still counts,
    /// and at 6.5 s none does, so a bomb's colour ends by itself and doesn't take the other's with
    /// it.
    /// </summary>
    [Fact]
    public void ColorsRunOverThePool()
    {
        var pool = Find<PoolController>();
        var above = pool.Transform.Position + new Vector3(0f, 0.7f, 0f);
        var bomb = Throw("BathBomb");
        world.Run(seconds: 1);
        Throw("SunBathBomb");
        world.Run(seconds: 1);
        Assert.Equal(2, pool.BombHitNum);
        world.Run(seconds: 3.5f);
        Assert.Equal(1, pool.BombHitNum);
        Assert.True(bomb == null);
        world.Run(seconds: 1);
        Assert.Equal(0, pool.BombHitNum);

        PickupableItem Throw(string template) => SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("VEROdirav/" + template), above);
    }

    /// <summary>
    /// Three sets of glasses share the two faces of a turning tower, so a face has to be filled
    /// anew while it looks away. The gap left by the taken pair shows until its set comes round
    /// again.
    /// </summary>
    [Fact]
    public void TheRackNeverRunsOut()
    {
        world.GoTo("VEROdirav/AtTheRack");
        var rack = Find<InfiniteGlassesRack>();
        Assert.Equal("SunGlasses SandShades FamousShades LimeShades", Seen());
        var taken = Find<PickupableItem>("FamousShades");
        taken.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        taken.Transform.Position += new Vector3(0f, 0f, -1f);

        // Only changes are written down, so the order of the sets matters but not how long one
        // stays in view.
        var seen = new List<string> { Seen() };
        for (int i = 0; i < 30; i++)
        {
            world.Run(seconds: 1);
            if (Seen() is var now && now != seen[^1]) seen.Add(now);
        }
        string[] sets = ["SunGlasses SandShades FamousShades LimeShades", "LeafShades MintShades LagoonShades DeepShades", "NightShades GrapeShades CandyShades CherryShades"];
        Assert.Equal(["SunGlasses SandShades LimeShades", sets[1], sets[2], sets[0]], seen.Take(4));
        // One is the pair that was taken, the other its replacement.
        Assert.Equal(2, World.Current.Scenes.FindAll<WorldItem>().Count(static i => i.Name == "FamousShades"));

        // The face that looks at the guest.
        string Seen()
        {
            var tower = rack.Transform.Find("Tower");
            // The face is told by whether the tower's right side agrees with the rack's: a
            // positive product means less than a quarter turn, so the front. Empty hooks are left
            // out of the names.
            string face = Vector3.Dot(tower.Right, rack.Transform.Right) > 0f ? "Front" : "Back";
            return string.Join(' ', Enumerable.Range(1, 4).Select(i => tower.Find(face + i).Get<AttachPoint>().FirstAttachedItem?.Name).Where(static n => n is not null));
        }
    }

    [Fact]
    public void WhoSpinsTheRackSeesAllItsGlasses()
    {
        world.GoTo("VEROdirav/AtTheRack"); // from afar, half of them were hidden
        var tower = Find<InfiniteGlassesRack>().Transform.Find("Tower");
        world.PointAt(tower.ToWorldPoint(new(0f, 1.55f, 0f)), 110);
        var before = tower.Rotation;
        world.HoldButton(true);
        world.PointAt(tower.ToWorldPoint(new(0f, 1.55f, 0f)) + new Vector3(0.3f, 0f, 0f), 60);
        Assert.Equal("Tower", Rig.Hands[1].InteractionHandController.CurrGrabbedItem?.Name);
        Assert.True(Quaternion.Angle(before, tower.Rotation) > 10f);
        world.HoldButton(false);
        // Two faces with four glasses each, and turning the tower may leave none of them hidden.
        Assert.Equal(8, tower.AllBelow<OverrideLODOnAttach>().Count(static g => g.Get<MeshRenderer>().Enabled));
    }

    [Theory] // how the rack stands, and which arm of the glasses the mouse points at
    [InlineData(70f, -0.205f)]
    [InlineData(-70f, 0.205f)]
    public void GlassesComeOffTheirRackByTheirArms(float turn, float arm)
    {
        world.GoTo("VEROdirav/AtTheRack");
        Find<InfiniteGlassesRack>().Transform.Find("Tower").Rotation *= Quaternion.Euler(0f, turn, 0f);
        world.Step(2);
        var glasses = Find<PickupableItem>("LimeShades");
        // The point is worked out anew in each round, since the tower and its glasses may move
        // while the mouse is on the way.
        for (int i = 0; i < 22; i++) world.PointAt(glasses.Transform.ToWorldPoint(new(arm, 0f, -0.14f)), 5);
        world.HoldButton(true);
        Assert.Equal(glasses, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Fact]
    public void AThumbOnTheThirdStarLeavesThreeLit()
    {
        world.GoTo("VEROdirav/AtTheRack");
        var stars = Find<DLCTablet>().AllBelow<PushableButton>().ToArray();
        world.Press(stars[2]);
        world.Run(seconds: 0.5f);
        Assert.Equal("RatingShines RatingShines RatingShines RatingDark RatingDark", string.Join(' ', stars.Select(static s => s.Get<MeshRenderer>().SharedMaterial.Name)));
        // A pressed star has to come back out: 2 mm from rest is the most allowed.
        Assert.All(stars, static s => Assert.InRange(s.Transform.LocalPosition.z, -0.002f, 0.002f));

        // On the next visit the guest may think otherwise.
        world.TravelTo("Beach");
        // The same buttons are used after the trip, so they have to be reset and ready to press,
        // and a new rating has to replace the old one.
        world.TravelTo("VEROdirav");
        world.GoTo("VEROdirav/AtTheRack");
        world.Run(seconds: 1);
        Assert.All(stars, static s => Assert.True(s is { IsActive: true, IsAtRestingPosition: true }));
        world.Press(stars[4]);
        world.Run(seconds: 0.5f);
        Assert.Equal("RatingShines RatingShines RatingShines RatingShines RatingShines", string.Join(' ', stars.Select(static s => s.Get<MeshRenderer>().SharedMaterial.Name)));
        Assert.All(stars, static s => Assert.InRange(s.Transform.LocalPosition.Length, 0f, 0.002f));

        var box = Find<CaptchaController>();
        world.Press(box.GetBelow<PushableButton>());
        Assert.Equal("NotARobot", box.GetBelow<PushableButton>().Get<MeshRenderer>().SharedMaterial.Name);
    }

    [Fact]
    public void TheDoorsOpenForRobots()
    {
        var doors = Find<VEROdiravDoorsController>("Doors");
        var left = doors.Transform.Find("Left");
        // Closed, the left wing is at -0.425; open, it is 0.84 m further out.
        Assert.Equal(-0.425f, left.LocalPosition.x, 0.001f);
        var gig = World.Current.Scenes.FindAll<Bot>().First(static b => b.WorldItem.Data.Name == "Gig");
        gig.NestWithinObject(doors.Transform, 0f, Bot.NestTypes.LockPositionAndRotation);
        world.Run(seconds: 1);
        Assert.Equal(-1.265f, left.LocalPosition.x, 0.001f);
        // An object that is switched off gives no leave report, so the doors have to find out in
        // some other way that he is gone.
        gig.SceneObject.SetActive(false); // nobody has seen him leave
        world.Run(seconds: 1);
        Assert.Equal(-0.425f, left.LocalPosition.x, 0.001f);
    }

    [Fact]
    public void TheRadioHasAStationForEachNotch()
    {
        world.GoTo("VEROdirav/AtTheStations");
        var knob = Find<DLCMusicSelector>().Transform.Find("Tuner").Get<GrabbableSlider>();
        Assert.Equal("Please wait", MusicManager.Instance.CurrentSongCollection.CollectionName);
        world.Take(knob);
        // At 0.6 of the first notch's value the knob has to count as being there already, without
        // the full way.
        world.PointAt(knob.SpotAt(knob.SnapValues[1] * 0.6f, Vector3.Zero), 120);
        Assert.Equal(1, knob.CurrentSnapIndex); // the notch before doesn't hold it back

        // Given in the space of the knob's parent, as the knob itself moves with the hand.
        world.PointAt(knob.Transform.Parent.ToWorldPoint(new(0.2f, 0.17f, -0.15f)), 60);
        world.HoldButton(false);
        world.Run(seconds: 1);
        Assert.NotEqual("Please wait", MusicManager.Instance.CurrentSongCollection.CollectionName);
        Assert.Equal(Find<DLCMusicSelector>().Transform.Find("Name").Get<Engine.Text>().Value, MusicManager.Instance.CurrentSongCollection.CollectionName);
    }

    /// <summary>
    /// The mug is let go at a spot on the pot, not below the spout. It still has to end up where
    /// the soup runs into it, which the fill level shows.
    /// </summary>
    [Theory] // what of the pot the mug is let go at
    [InlineData(0f, 0.173f, -0.205f)] // the spout's lever
    [InlineData(-0.06f, 0.21f, -0.155f)] // its rim
    public void SoupIsWarmedAndPoured(float x, float y, float z)
    {
        world.GoTo("VEROdirav/AtTheStations");
        var pot = Find<SoupPotController>();
        // The nearest one, as there may be more mugs about.
        var mug = FindNearest("Mug", pot.Transform.Position).Get<FluidContainerController>();
        var grip = pot.Transform.Find("Spout/Grip");
        world.Take(mug);
        world.PutOn(pot.Transform.ToWorldPoint(new(x, y, z)));
        world.Run(seconds: 1);
        world.Take(grip);
        world.PointAt(grip.Position + pot.Transform.ToWorldDirection(new(0f, -0.06f, -0.14f)), 90);
        world.HoldButton(false);
        Assert.InRange(mug.FluidFullPercent, 0.1f, 1f);
        Assert.Equal("TomatoSoup", mug.CurrMajorityFluidData.Name);

        var station = Find<SoupStationController>();
        station.TogglePower(true);
        world.Run(seconds: 6);
        // Six seconds of heat have to warm it, but not much beyond the boiling point of water.
        Assert.InRange(pot.Get<TemperatureItem>().TemperatureCelsius, 25f, 101f);
    }

    [Fact]
    public void WhatFreezesIsLeftInPeaceUnderTheLid()
    {
        world.GoTo("VEROdirav/AtTheStations");
        var box = Find<IceBox>();
        SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Lemon"), box.Transform.ToWorldPoint(new(0f, 0.62f, 0f)));
        world.Run(seconds: 3);
        // Single also checks that the lemon was replaced by its block of ice and not joined by it.
        var ice = box.GetBelow<PickupableItemCollectionZone>().CollectionList.Single();
        Assert.Equal("IceBlockWithItem", ice.WorldItem.Data.Name);

        var lid = box.GetBelow<GrabbableSlider>();
        var above = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Lemon"), lid.Transform.ToWorldPoint(new(0f, 0.08f, 0f)));
        world.Run(seconds: 1);
        // At 1 the lid is closed. What lies under it is switched off, while the lemon on top, just
        // as close to the box, has to stay.
        lid.TweenToNormalizedAxisValue(1f, 0.3f);
        world.Run(seconds: 1);
        Assert.False(ice.SceneObject.ActiveInHierarchy);
        Assert.True(above && above.IsActive); // on the lid
        lid.TweenToNormalizedAxisValue(0f, 0.3f);
        world.Run(seconds: 1);
        Assert.True(ice.SceneObject.ActiveInHierarchy);
    }
}
