/*
 * Fills, tilts, heats and saves vessels and checks the quantities, mixtures, temperatures and
 * weights that result. Add puts fluid straight into a vessel's ParticleCollectionZone, which keeps
 * a quantity for each kind; pouring is the work of the FluidContainerController and needs world
 * steps. A stream takes time to fall before it arrives in a vessel below. The static helpers work
 * on the current world, so a TestWorld must exist before they are called. Events are gathered in
 * one list, which a test clears when only later ones matter.
 */
using QuillfenVR;

namespace Tidewick.Tests.Items;

/// <summary>Vessels on an empty floor, and what runs from one into the other.</summary>
public sealed class FluidTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> events = [];

    public FluidTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Make<TemperatureSceneArea>();
        world.Make<BoxCollider>("Floor", new(0, -0.1f, 0)).Size = new(4, 0.2f, 4);
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
    }

    public void Dispose() => world.Dispose();

    private static SceneObject Make(string template, Vector3 at = default) => Assets.Load<SceneObject>($"Items/{template}").Copy(at, Quaternion.Identity);

    private static WorldItemData Fluid(string name) => Assets.Load<WorldItemData>($"Items/{name}");

    /// <summary>An empty mug that stays where it is put.</summary>
    private static FluidContainerController Mug(Vector3 at = default)
    {
        var mug = Make("GuestMug", at).Get<FluidContainerController>();
        // A kinematic body neither falls nor tips over, so a mug can hang in the air at whatever
        // tilt a test gives it.
        mug.Get<Body>().IsKinematic = true;
        return mug;
    }

    /// <summary>
    /// The fluid arrives at once, without a stream. The quantity is not capped here:
    /// AFullMugRunsOverByWhatIsTooMuch adds more than fits on purpose.
    /// </summary>
    private static void Add(FluidContainerController mug, string fluid, float quantity, float celsius = 21f) =>
        mug.ParticleCollectionZone.ApplyParticleQuantity(Fluid(fluid), Fluid(fluid).OverallColor, quantity, celsius);

    [Fact]
    public void TheFluidThatWasMoreThanHalfWhenItCameIsTheMainOne()
    {
        var mug = Mug();
        var zone = mug.ParticleCollectionZone;
        Add(mug, "Water", 60);
        Add(mug, "Coffee", 40);
        Assert.Equal(Fluid("Water"), zone.MajorityFluidData);
        // Coffee now has 70 of 130 ml, more than the half of 65, and takes over from water; with
        // 40 of 100 it did not.
        Add(mug, "Coffee", 30);
        Assert.Equal(Fluid("Coffee"), zone.MajorityFluidData);

        var taken = FluidImpactParticleManager.Instance.FetchPooledFluidImpactDetails();
        zone.RemoveParticleQuantity(13, taken);
        // Removal takes from each fluid by its share: 13 of 130 ml is a tenth, so 6 of the 60 ml
        // of water and 7 of the 70 ml of coffee.
        Assert.Equal([6f, 7f], taken.Fluids.ToArray().Select(f => MathF.Round(f.Quantity, 3)));
        // Asking for more than the 117 ml that remain empties the zone instead of failing or going
        // below zero.
        zone.RemoveParticleQuantity(1000, taken);
        Assert.Null(zone.MajorityFluidData);
        Assert.Equal(0, zone.GetTotalQuantity());
    }

    /// <summary>Where it hangs, it has no body, and then a new one.</summary>
    [Fact]
    public void AMugWeighsWhatIsInItWhereverItWasFilled()
    {
        var (mug, other) = (Mug(), Mug(Vector3.Right));
        var body = mug.Get<PhysicsItem>();
        // This mug is filled while it has no body, the other one while it has; the body restored
        // later must match the one that was there all along.
        body.RemoveRigidbody();
        Add(mug, "Coffee", 200f);
        Add(other, "Coffee", 200f);
        world.Step(2);
        body.RestoreRigidbody();
        var expected = other.Get<Body>();
        // Makes sure first that the coffee did change mass and centre. Otherwise two untouched
        // bodies with the same defaults would pass the comparison below.
        Assert.True(expected.Mass > 0.5f && expected.CenterOfMass.y > 0.02f);
        Assert.Equal((expected.Mass, expected.CenterOfMass, expected.MaxAngularSpeed), (body.PrimaryRigidbody.Mass, body.PrimaryRigidbody.CenterOfMass, body.PrimaryRigidbody.MaxAngularSpeed));
    }

    [Fact]
    public void WarmthMixesByVolume()
    {
        var mug = Mug();
        Add(mug, "Water", 100, 20);
        Add(mug, "Water", 100, 80);
        // (100 × 20 + 100 × 80) / 200 = 50.
        Assert.Equal(50, mug.ParticleCollectionZone.AvgTemperatureCelsius, 0.01f);
    }

    [Fact]
    public void AVesselHoldsTwentyFluidsAndThenLosesTrackOfTheSmallest()
    {
        var zone = Mug().ParticleCollectionZone;
        // The kinds have no names and are told apart only as objects.
        var kinds = Enumerable.Range(0, 21).Select(_ => new WorldItemData()).ToArray();
        // Number 4 gets 1.9 ml and is the smallest. When the 21st kind comes, number 4 gives up
        // its place and its 1.9 ml are spread over the 19 others, 0.1 ml each.
        for (int i = 0; i < 21; i++) zone.ApplyParticleQuantity(kinds[i], Color.White, i == 4 ? 1.9f : 10, 21);

        Assert.Equal(20, zone.ParticleQuantities.Count);
        // Nothing is lost: 19 × 10.1 plus 10 for the newcomer is 201.9.
        Assert.Equal(201.9f, zone.GetTotalQuantity(), 0.01f);
        Assert.Equal(0, zone.GetQuantityOfFluidOfTypeInContainer(kinds[4]));
        Assert.Equal(10.1f, zone.GetQuantityOfFluidOfTypeInContainer(kinds[0]), 0.001f);
    }

    [Theory] // degrees, seconds, what is left of a full mug then
    [InlineData(0, 1f, 1f, 1f)]
    [InlineData(30, 2f, 0.6f, 0.74f)]
    [InlineData(180, 0.3f, 0.5f, 0.6f)]
    [InlineData(180, 0.75f, 0f, 0f)]
    public void PoursWhatStandsOverTheRim(float tilt, float seconds, float least, float most)
    {
        var mug = Mug(Vector3.Up);
        Add(mug, "Water", mug.TotalContainerVolume);
        mug.Get<Body>().SetPose(Vector3.Up, Quaternion.AngleAxis(tilt, Vector3.Forward));
        world.Run(seconds);
        // Upright, nothing may be lost. At 30 degrees the mug keeps what lies below the rim, even
        // after 2 seconds. Upside down it still needs time: about half is left after 0.3 seconds
        // and nothing after 0.75.
        Assert.InRange(mug.FluidFullPercent, least - 0.001f, most + 0.001f);
    }

    [Fact]
    public void WhatLeavesOneMugArrivesInTheOneBelowWhenItHasFallen()
    {
        Mug(Vector3.Zero);
        // A tuple is evaluated from left to right, so both mugs exist when FindAll runs. The test
        // relies on its first entry being the mug made first, at the origin.
        var (upper, lower) = (Mug(new(0.06f, 1f, 0)), World.Current.Scenes.FindAll<FluidContainerController>()[0]);
        Add(upper, "Coffee", 300);
        // The upper mug stands 0.06 to the side, as the fluid leaves over the rim and not from the
        // middle.
        upper.Get<Body>().SetPose(new(0.06f, 1f, 0), Quaternion.AngleAxis(120, Vector3.Forward));
        // Drops the events of filling, so that those found below come from the pouring.
        events.Clear();
        world.Run(0.3f);
        // A fall of about 1 m takes √(2 / 9.81) ≈ 0.45 seconds. After 0.3 the upper mug is nearly
        // empty, yet nothing can have arrived.
        Assert.True(upper.FluidFullPercent < 0.2f && lower.ParticleCollectionZone.GetTotalQuantity() == 0);

        world.Run(1f);
        Assert.Equal(300, lower.ParticleCollectionZone.GetTotalQuantity(), 0.5f);
        Assert.Equal(Fluid("Coffee"), lower.CurrMajorityFluidData);
        Assert.Contains("FLUID_REMOVED_FROM:Coffee:GuestMug", events);
        Assert.Contains("FLUID_ADDED_TO:Coffee:GuestMug", events);
    }

    [Theory] // degrees that a pot leans towards its spout, and whether it pours from there
    [InlineData(40, true)]
    [InlineData(-40, false)]
    public void APotPoursFromItsSpoutUnlessItLeansAway(float tilt, bool isFromSpout)
    {
        var pot = Assets.Load<SceneObject>("Lookout/CocoaPot").Copy(Vector3.Up, Quaternion.AngleAxis(tilt, Vector3.Forward)).Get<FluidContainerController>();
        pot.Get<Body>().IsKinematic = true;
        world.Step(5);
        // The pot pours at either tilt, since GetBelow has to find a stream in both cases; only
        // the place where it starts differs.
        Assert.Equal(isFromSpout, Vector3.Distance(pot.GetBelow<FluidOverflowParticle>().Transform.Position, pot.Spout.Position) < 0.001f);
    }

    [Theory] // where it is poured 20 cm up, and how far it falls
    [InlineData(1.5f, 0.2f)]
    [InlineData(9f, 0f)]
    public void FallsOntoTheFloorAndSpraysApartWhereThereIsNone(float x, float distance)
    {
        var fall = new FluidParticleEmitCollisionInfo();
        // The mug only lends its emitter. The floor is 4 wide, so it ends at x = 2, and its top is
        // at y = 0: from 1.5 the fall is 0.2, while at 9 there is nothing to hit and the distance
        // is 0. The zone is null in both cases, as a bare floor collects nothing.
        Mug(new(-1, 0, 0)).Get<FluidParticleRaycastEmitter>().DispensingFluidQuantity(new(x, 0.2f, 0), Vector3.Down, null, null, fall);
        Assert.Equal((null, distance), (fall.zone, MathF.Round(fall.distanceToHit, 3)));
    }

    [Fact]
    public void AFullMugRunsOverByWhatIsTooMuch()
    {
        var mug = Mug();
        Add(mug, "Water", mug.TotalContainerVolume + 50);
        world.Step(2);
        Assert.Equal(mug.TotalContainerVolume, mug.ParticleCollectionZone.GetTotalQuantity(), 0.01f);
    }

    [Fact]
    public void FillsUpToALevelHoweverOftenItIsAsked()
    {
        var mug = Mug();
        // The 0.5 is a level to reach, as a share of the volume, and not an amount to add, so the
        // second call leaves the mug half full.
        for (int i = 0; i < 2; i++) mug.FillToAmount(Fluid("Water"), 0.5f, 40f);
        Assert.Equal(mug.TotalContainerVolume / 2f, mug.ParticleCollectionZone.GetTotalQuantity(), 0.1f);
        // Emptied first, so that the lower level is reached by filling.
        mug.Empty();
        mug.FillToAmount(Fluid("Water"), 0.25f, 40f);
        Assert.Equal(mug.TotalContainerVolume / 4f, mug.ParticleCollectionZone.GetTotalQuantity(), 0.1f);
    }

    [Fact]
    public void PoursOnInSightAfterItWasPutAway()
    {
        var mug = Mug(Vector3.Up);
        Add(mug, "Water", mug.TotalContainerVolume);
        mug.Get<Body>().SetPose(Vector3.Up, Quaternion.AngleAxis(100, Vector3.Forward));
        world.Step(5);
        // Switched off in the middle of pouring. The mug has to have a stream again after it
        // wakes, although it does not move or get filled anew.
        mug.SceneObject.SetActive(false);
        world.Step(5);
        mug.SceneObject.SetActive(true);
        world.Step(5);
        Assert.NotNull(mug.GetBelow<FluidOverflowParticle>());
    }

    [Fact]
    public void AListenerThatFailsCostsNoPourers()
    {
        var mug = Mug();
        // The listener throws on every impact in this zone, in the middle of the manager's work.
        mug.ParticleCollectionZone.Get<ParticleImpactZone>().OnAnyParticleAppliedUpdate += (_, _) => throw new InvalidOperationException("spilt");
        var impacts = FluidImpactParticleManager.Instance;
        for (int i = 0; i < 401; i++)
        {
            // Each round takes one set of details from the pool. If a failing listener kept it
            // from going back, every round would cost the pool one, and 401 rounds are there to
            // bring that to light.
            var drop = impacts.FetchPooledFluidImpactDetails();
            drop.zone = mug.ParticleCollectionZone.Get<ParticleImpactZone>();
            impacts.AddFluidImpact(drop);
            world.Step();
            // The failure has to be reported in each round, and must not break out of Step.
            world.ExpectError("spilt");
        }
    }

    [Theory]
    [InlineData("Water", "Splash")]
    [InlineData("Soda", "Fizz")]
    public void ArrivesAsTheFluidDoes(string fluid, string look)
    {
        var impacts = FluidImpactParticleManager.Instance;
        for (int i = 0; i < 2; i++) // one of two frames shows what arrives in it
        {
            var drop = impacts.FetchPooledFluidImpactDetails();
            drop.Add(Fluid(fluid), Color.White, 1f);
            impacts.AddFluidImpact(drop);
            world.Step();
        }
        // Single also shows that no other look has particles at the same time.
        Assert.Equal(look, Assert.Single(impacts.AllBelow<ParticleSystem>(), static p => p.Count > 0).Name);
    }

    [Theory] // what a damaged save says, and what there is then
    [InlineData(float.NaN, 0f)]
    [InlineData(float.PositiveInfinity, 0f)]
    [InlineData(-5f, 0f)]
    [InlineData(30f, 30f)]
    public void IgnoresQuantitiesThatCannotBe(float saved, float expected)
    {
        var mug = Mug();
        // The second entry names no fluid and must be left out too: the last case expects 30 ml,
        // not 40.
        mug.SerializedFluidQuantities = [new() { FluidData = Fluid("Water"), Quantity = saved }, new() { Quantity = 10f }];
        // Called by hand, because the quantities were set directly instead of being loaded.
        mug.DeserializationCompleted();
        Assert.Equal(expected, mug.ParticleCollectionZone.GetTotalQuantity(), 0.01f);
    }

    [Theory] // degrees that the water is heated to, degrees that it then has, millilitres that boil away: thin fluids lose nine tenths of 1 ml for each degree
    [InlineData(99.5f, 99.5f, 0f)]
    [InlineData(101f, 100f, 0.9f)]
    [InlineData(110f, 108.5f, 1.35f)]
    public void BoilsInsteadOfGettingHotter(float heated, float celsius, float lost)
    {
        var mug = Mug();
        Add(mug, "Water", 100);
        world.Step(3);
        mug.ParticleCollectionZone.TemperatureItem.ForceSetTemperature(heated);
        // The loss is the degrees given up times 0.9. From 101 the water drops by 1 to 100 and
        // loses 0.9 ml. From 110 it drops by just 1.5 to 108.5 and loses 1.35 ml, so one heating
        // does not bring it all the way down to 100.
        Assert.Equal(celsius, mug.ParticleCollectionZone.AvgTemperatureCelsius, 0.01f);
        Assert.Equal(100 - lost, mug.ParticleCollectionZone.GetTotalQuantity(), 0.01f);
    }

    [Fact]
    public void ContentsAreSaved()
    {
        var mug = Mug();
        Add(mug, "Water", 100);
        Add(mug, "Coffee", 20);
        world.Step();
        var state = mug.WorldItem.BuildWorldItemState(representsInstance: true);
        var copy = state.InstantiateItemFromSerializedInfo(Vector3.Up, Quaternion.Identity, null, true).GetPropertyItem<FluidContainerController>();
        // Compared as text, so the copy may hold objects of its own as long as kinds, amounts and
        // order agree.
        Assert.Equal(mug.SerializedFluidQuantities.Select(f => f.ToString()), copy.SerializedFluidQuantities.Select(f => f.ToString()));
        Assert.Equal(mug.FluidColor, copy.FluidColor);
    }

    /// <summary>
    /// The time is the positive root of height + speed · t + acceleration · t² / 2 = 0. From 1.03
    /// at rest that is √(2.06 / 9.81) = 0.4583. Without acceleration it is height over speed, 1 /
    /// 2, and what is pulled upwards from rest never lands, which gives infinity.
    /// </summary>
    [Theory] // height, acceleration, speed upwards, seconds
    [InlineData(1.03f, -9.81f, 0f, 0.4583f)]
    [InlineData(1f, -9.81f, 2f, 0.6993f)]
    [InlineData(1f, 0f, -2f, 0.5f)]
    [InlineData(1f, 0.2f, 0f, float.PositiveInfinity)]
    public void KnowsHowLongALiquidFalls(float height, float acceleration, float speed, float seconds) =>
        Assert.Equal(seconds, FluidParticleRaycastEmitter.GetTimeToParticleImpact(height, acceleration, speed), 0.0001f);

    [Fact]
    public void AJugThatRanDryIsFullAgainOnceItStands()
    {
        var jug = Make("Carafe").Get<FluidContainerController>();
        jug.SceneObject.Add<FilledAtRest>();
        world.Run(1f);
        jug.Empty();
        world.Run(1f);
        // One second after it ran dry the jug is still empty: refilling starts only after a wait.
        Assert.Equal(0f, jug.FluidFullPercent);
        world.Run(1.7f);
        // 2.7 seconds after it was emptied the jug is only partly full, so the level climbs bit by
        // bit.
        Assert.InRange(jug.FluidFullPercent, 0.1f, 0.7f);
        jug.SceneObject.SetActive(false); // the guest leaves for a while
        world.Run(0.1f);
        jug.SceneObject.SetActive(true);
        world.Run(4f);
        // Being switched off halfway must not end the refilling, which stops at 0.8 and not at the
        // brim.
        Assert.Equal(0.8f, jug.FluidFullPercent, 0.01f);
    }

    [Fact]
    public void AMugThatLeansAndIsFullToTheBrimSpillsNothingWhenItsPlaceWakes()
    {
        var mug = Mug(Vector3.Up);
        mug.Get<Body>().SetPose(Vector3.Up, Quaternion.AngleAxis(20f, Vector3.Forward));
        Add(mug, "Water", mug.TotalContainerVolume);
        world.Run(2f);
        float level = 0f;
        // Finds how much the leaning mug can hold: 1 ml is added at a time until the quantity no
        // longer rises, and level keeps the last amount that was reached.
        for (int i = 0; i < 30 && Quantity() > level; i++)
        {
            level = Quantity();
            Add(mug, "Water", 1f);
            world.Step(2);
        }
        // Brings the mug to 2 ml below that brim. With 200 measured and 200 inside, the amount is
        // -2, so this call takes fluid out.
        Add(mug, "Water", level - 2f - Quantity());
        world.Run(1f);
        level = Quantity();
        // Three rounds of sleeping and waking let a small spill at each waking add up beyond the
        // 0.1 ml allowed.
        for (int i = 0; i < 3; i++)
        {
            mug.SceneObject.SetActive(false);
            world.Step(5);
            mug.SceneObject.SetActive(true);
            world.Run(1f);
        }
        Assert.Equal(level, Quantity(), 0.1f);

        float Quantity() => mug.ParticleCollectionZone.GetTotalQuantity();
    }
}
