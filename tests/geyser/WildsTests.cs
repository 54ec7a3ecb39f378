/*
 * Checks how closed ways in the geyser scene are opened, and how its lava and waterfall treat what
 * gets into them. Over the lava, stones have to bridge the gap before the link between the two
 * zones opens, and the host walks out on them; at the fall, all molten rocks have to be doused.
 * IsOpen asks the teleport manager for such a link, and HitLava makes stones directly, without any
 * snow. The constructor starts at the lava, and tests run the world on for seconds to give the
 * host time to walk.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Geyser;

/// <summary>The ways that have to be opened: over the lava, and up the waterfall.</summary>
public sealed class WildsTests : IDisposable
{
    private readonly TestWorld world = new();

    public WildsTests()
    {
        Resort.Open("Geyser/AtTheLava");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    private static bool IsOpen(string from, string to) =>
        TeleportManager.Instance.IsLinkBetweenZonesActive(Assets.Load<TeleportZoneData>($"Geyser/{from}"), Assets.Load<TeleportZoneData>($"Geyser/{to}"));

    /// <summary>
    /// x and z count from the lava's middle in its own space; z runs across, from the near bank
    /// below 0 to the far one above.
    /// </summary>
    private static void HitLava(float x, float z)
    {
        var lava = Find<LavaSurface>("Lava");
        lava.AddStoneAtPoint(lava.Transform.ToWorldPoint(new Vector3(x, 0f, z)));
    }

    [Fact]
    public void StonesAllTheWayAcrossTheLavaOpenItOnceTheHostIsOver()
    {
        var lava = Find<LavaSurface>("Lava");
        for (int i = 0; i < 9; i++) HitLava(0.05f * i, -0.4f); // the same stone grows
        Assert.Single(lava.LavaStones);
        HitLava(2f, 0.4f); // off the way
        world.Run(seconds: 8);
        // There are two stones, but the one at x = 2 lies off the way, so the host waits on the
        // first and the link stays shut.
        Assert.False(IsOpen("AtTheLava", "AcrossTheLava"));
        var ember = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(Assets.Load<UniqueObjectData>("Geyser/TheEmber"));
        Assert.InRange(MathUtils.SetY(ember.Transform.Position - lava.LavaStones[0].Transform.Position, 0f).Length, 0f, 0.2f);

        // Real snow falls here from 0.8 above, so the third stone also shows that a snowball's
        // contact makes one.
        Assets.Load<WorldItem>("Lookout/Snowball").Copy(lava.Transform.ToWorldPoint(new Vector3(0f, 0.8f, 0.4f)), Quaternion.Identity);
        world.Run(seconds: 12);
        Assert.Equal(3, lava.LavaStones.Count);
        Assert.True(IsOpen("AtTheLava", "AcrossTheLava"));
    }

    [Theory] // to the right and ahead
    [InlineData(-0.35f, 2.2f)] // beyond the marshmallows
    [InlineData(0.1f, 1.6f)]
    public void ASnowballLetGoOverTheLavaMakesAStoneThere(float right, float ahead)
    {
        world.GoTo("Geyser/AtTheLava");
        world.Run(1f);
        var origin = Rig.Origin;
        world.PointAt(origin.ToWorldPoint(new(0.55f, 1.05f, 0.6f)), 110); // the heap of snow
        world.HoldButton(true);
        var spot = origin.ToWorldPoint(new(right, 0.05f, ahead));
        world.PutOn(spot);
        world.Run(1f);
        Assert.InRange(Vector3.Distance(spot, Assert.Single(Find<LavaSurface>("Lava").LavaStones).Transform.Position), 0f, 0.4f);
    }

    [Fact]
    public void SnowThatIsMeantForTheLavaIsNotForTheHostBeforeIt()
    {
        world.GoTo("Geyser/AtTheLava");
        HitLava(0f, -0.5f);
        world.Run(4f); // she comes onto that stone
        var origin = Rig.Origin;
        world.PointAt(origin.ToWorldPoint(new(0.55f, 1.05f, 0.6f)), 110);
        world.HoldButton(true);
        world.PointAt(origin.ToWorldPoint(new(0f, 0.05f, 2.6f)), 60); // right under her
        world.Run(1.5f); // taking aim
        world.HoldButton(false);
        world.Run(1f);
        // One stone from HitLava, one from the snow: if the host had caught it, there would be
        // just the first.
        Assert.Equal(2, Find<LavaSurface>("Lava").LavaStones.Count);
    }

    [Theory] // of the lava's middle, towards the other bank
    [InlineData(-0.6f)]
    [InlineData(0.6f)]
    public void WhatFallsIntoTheLavaComesBack(float ahead)
    {
        var lava = Find<LavaSurface>("Lava");
        var cookie = Assets.Load<WorldItem>("Items/Cookie").Copy(lava.Transform.ToWorldPoint(new(0.9f, 0.6f, ahead)), Quaternion.Identity);
        world.Run(seconds: 3);
        // After three seconds the cookie must still be within the lava, and after twelve near the
        // guest, even when it fell in on the far half.
        Assert.InRange(lava.Transform.ToLocalPoint(cookie.Transform.Position).z, -1.1f, 1.1f);
        world.Run(seconds: 9);
        Assert.InRange(Vector3.Distance(cookie.Transform.Position, Rig.Origin.Position), 0f, 1.3f);
    }

    /// <summary>Near a stone, snow only lets that one grow: that must not leave a gap that nobody can close.</summary>
    [Theory]
    [InlineData(-0.45f, 0.5f)]
    [InlineData(-0.66f, -0.01f, 0.66f)]
    [InlineData(0f, -0.7f, 0.7f)]
    [InlineData(0.3f, 0.95f, -0.32f)]
    public void StonesWithoutAGapBetweenThemAreAPath(params float[] places)
    {
        foreach (float z in places) HitLava(0f, z);
        // Each hit must make its own stone, not feed a neighbour. The closest pair in the cases is
        // 0.62 apart (0.3 and -0.32), the widest gap is 0.95 (-0.45 and 0.5), and both must work.
        Assert.Equal(places.Length, Find<LavaSurface>("Lava").LavaStones.Count);
        world.Run(seconds: 12);
        Assert.True(IsOpen("AtTheLava", "AcrossTheLava"));
    }

    [Fact]
    public void WhoLeavesBeforeTheHostIsOverFindsTheBridgeLater()
    {
        var path = Find<LavaStonePath>("StonePath");
        var bridge = path.Transform.Find("Bridge");
        float sunk = bridge.Position.y;
        foreach (float z in (float[])[-0.66f, 0.01f]) HitLava(0f, z);
        // Switched off before any time has run, so the host can't have crossed. Within four
        // seconds of coming back, the bridge must have risen by more than 0.1 and the link be
        // open.
        path.SceneObject.SetActive(false);
        world.Step(10);
        path.SceneObject.SetActive(true);
        world.Run(seconds: 4);
        Assert.True(IsOpen("AtTheLava", "AcrossTheLava") && bridge.Position.y > sunk + 0.1f);
    }

    [Fact]
    public void TheStepsAreFreeOnceAllRocksAreCold()
    {
        var rocks = World.Current.Scenes.FindAll<MoltenRock>().ToArray();
        foreach (var rock in rocks)
        {
            // Asked before each rock is doused, so the way must stay shut until the last one. Two
            // splashes go on each, and the link must open without a further step of the world.
            Assert.False(IsOpen("AtTheWaterfall", "OnTheFall"));
            var water = rock.GetBelow<ParticleImpactZone>();
            var drops = new FluidImpactParticleManager.FluidImpactDetails();
            drops.Add(Assets.Load<WorldItemData>("Items/Water"), Color.White, 1f);
            water.ApplyFluidImpact(drops);
            water.ApplyFluidImpact(drops);
        }
        Assert.True(IsOpen("AtTheWaterfall", "OnTheFall"));
    }

    [Theory]
    [InlineData("AtTheLava", "AcrossTheLava", "StonePath")]
    [InlineData("AtTheWaterfall", "OnTheFall", "MoltenRocks")]
    public void WhatBarsAWayLightsUpForWhoPointsAtIt(string here, string there, string bar)
    {
        world.GoTo($"Geyser/{here}");
        // Calls the focus itself in place of pointing; activeLink: false says that the way is
        // still closed.
        TeleportManager.Instance.GetZoneByData(Assets.Load<TeleportZoneData>($"Geyser/{there}")).StartFocus(activeLink: false);
        Assert.True(Find<TeleportEnvironmentConnection>(bar).IsBeingHighlighted);
    }

    [Fact]
    public void AMugUnderTheWaterfallIsFull()
    {
        var fall = Find<WaterfallOverlayManager>("Waterfall");
        var mug = Assets.Load<WorldItem>("Items/Mug").Copy(fall.Transform.Find("Inside").Position, Quaternion.Identity);
        world.Step(10);
        Assert.Equal(1, fall.GetBelow<PickupableItemCollectionZone>().Count);
        Assert.True(mug.GetPropertyItem<FluidContainerController>().FluidFullPercent > 0.5f);
    }

    [Fact]
    public void WhoWalksOnPutsTheirHeadIntoTheFall()
    {
        world.GoTo("Geyser/AtTheWaterfall");
        world.HoldKey(Key.W, 0.7f);
        // Bounds is a box along the world's axes, so the camera is tested against that and not the
        // collider's exact shape.
        Assert.True(Find<WaterfallOverlayManager>("Waterfall").Transform.Find("Inside").Get<Collider>().Bounds.Contains(Rig.HMDCamera.Transform.Position));
    }

    [Fact]
    public void ADuckThatWasLeftOnTheFloorDoesntEndBehindTheFall()
    {
        world.GoTo("Geyser/AtTheWaterfall");
        var duck = Find<WorldItem>("Bather").Transform;
        duck.Position = Rig.Origin.ToWorldPoint(new(0.8f, 0.05f, 0.1f));
        world.Run(seconds: 1);
        world.GoTo("Geyser/AtTheLava");
        world.Run(seconds: 4);
        // z is measured from the fall's own origin: up to -0.2 is still before it, and a duck
        // carried behind would come out above that.
        Assert.InRange(Find<WaterfallOverlayManager>("Waterfall").Transform.ToLocalPoint(duck.Position).z, -2f, -0.2f);
    }

    [Fact]
    public void ADuckComesOverTheFallIntoTheBasin()
    {
        world.GoTo("Geyser/AtTheWaterfall");
        // The seed fixes the random draws from here on, so that the unlucky bounce can't come by
        // chance.
        SharedRandom.Seed(1); // one of twenty bounces out of it
        var basin = Find<WaterfallItemReplacerHandler>("FromTheRiver").Transform.Parent.Find("Basin").ToWorldPoint(new Vector3(0f, 0.78f, 0f));
        WorldItem[] Ducks() =>
            [.. World.Current.Scenes.FindAll<WorldItem>().Where(i => i.Data?.Name == "Duck" && Vector3.Distance(i.Transform.Position, basin) < 0.3f)];
        for (int i = 0; i < 2; i++)
        {
            world.Run(seconds: 4);
            EngineObject.Destroy(Assert.Single(Ducks()).SceneObject); // the next one comes by itself
        }
    }

    [Theory]
    [InlineData("AtTheLava", "AcrossTheLava")]
    [InlineData("AtTheWaterfall", "OnTheFall")]
    public void WhoIsOverThereAlreadyGetsBack(string near, string far)
    {
        Assert.False(IsOpen(near, far));
        // GoTo puts the guest there although the link is shut; arriving must open it, or there
        // would be no way back.
        world.GoTo(Assets.Load<TeleportZoneData>($"Geyser/{far}"));
        Assert.True(IsOpen(near, far));
    }
}
