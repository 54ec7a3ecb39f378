/*
 * Plays through sparks, fuses and fireworks in the "Square" scene and checks what comes of them.
 * xUnit makes a new instance for each test, so the constructor opens the scene in a fresh
 * TestWorld, and Dispose ends that world. Some tests hang single things in the empty air with Put
 * and Place and move them by hand; others go to the bench and act as a guest with a mouse or two
 * hands. Simulated time passes in calls on the world, so a test makes a change, lets time run, and
 * then reads the result.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Sparks;

/// <summary>What is lit at the bench behind the fountain, and what lights up with it.</summary>
public sealed class SparksTests : IDisposable
{
    private readonly TestWorld world = new();

    public SparksTests()
    {
        Resort.Open("Square");
        world.Step(5);
    }

    public void Dispose() => world.Dispose();

    /// <summary>High above the sea, where nothing else is.</summary>
    private static T Put<T>(string template, float x, float y = 0f) where T : Component
    {
        var thing = SpawnUtils.SpawnFromTemplate<T>(Assets.Load<SceneObject>($"Square/{template}"), Place(x, y));
        // Kinematic, so that it hangs where it was put instead of falling to the sea; a template
        // without a Body is left as it is.
        if (thing.Get<Body>() is { } body) body.IsKinematic = true;
        return thing;
    }

    private static Vector3 Place(float x, float y = 0f) => new(300f + x, 200f + y, 0f);

    /// <summary>
    /// Counts the contacts whose line is switched on. An effect with its line off isn't counted, so
    /// 0 here doesn't mean that there are no effects.
    /// </summary>
    private static int Lines => World.Current.Scenes.FindAll<ConductiveContactEffect>().Count(static e => e.GetBelow<Line>().Enabled);

    [Fact]
    public void SkinIsCleanAgainAfterEachHandWasSooty()
    {
        var skin = Rig.Hands.Select(static h => h.InteractionHandController.GetBelow<ColorableItem>()).ToArray();
        var clean = skin[0].CurrentColor;
        skin[0].PingPongColor(Color.Black, duration: 1f, holdTime: 2f);
        world.Run(1.2f);
        // The second hand starts 1.2 s after the first, so that their fades overlap. At 2.4 s both
        // are within their hold time and black; 3.3 s later the second is 4.5 s in, past its fade,
        // hold and fade back (1 + 2 + 1).
        skin[1].PingPongColor(Color.Black, duration: 1f, holdTime: 2f);
        world.Run(1.2f);
        Assert.All(skin, s => Assert.Equal((Color.Black, clean), (s.CurrentColor, s.LastingColor))); // which is saved
        world.Run(3.3f);
        Assert.All(skin, s => Assert.Equal(clean, s.CurrentColor));
    }

    [Fact]
    public void PowerGoesThroughWhatTouches()
    {
        var source = Put<ConductiveObject>("Flame", -1f);
        var chain = new[] { Put<ConductiveObject>("Flame", 0.03f), Put<ConductiveObject>("Flame", 0.06f) };
        // A flame is a source by itself. Without this the links would have power from the start,
        // and it couldn't be told whether any came through the contact.
        foreach (var link in chain) link.SetIsSource(false);
        world.Step(5);
        Assert.Equal(0, Lines);

        int news = 0;
        foreach (var link in chain) link.OnPoweredStateChanged += (_, _) => news++;
        source.Transform.Position = Place(0f);
        world.Step(10);
        Assert.All(chain, static c => Assert.True(c.HasPower && !c.IsSource));
        // One change for each link when the power comes, and one more for each when it goes, which
        // makes 4 below. A link that flickered would push the count higher.
        Assert.Equal(2, news);
        Assert.Equal(4, Lines);

        source.Transform.Position = Place(-1f);
        world.Step(10);
        Assert.All(chain, static c => Assert.False(c.HasPower));
        Assert.Equal(4, news);
        Assert.Equal(0, Lines);

        // Those that vanish together leave no spark behind.
        EngineObject.Destroy(chain[0].SceneObject);
        EngineObject.Destroy(chain[1].SceneObject);
        world.Step(5);
        Assert.Empty(World.Current.Scenes.FindAll<ConductiveContactEffect>());
    }
    /// <summary>In the player's own words: a sparkler at the spark, then a rocket at the sparkler.</summary>
    [Fact]
    public void AMousePlayerLightsARocketWithASparkler()
    {
        world.GoTo("Square/BehindTheFountain");
        var bench = Find<ConductiveObject>("Coil");
        var sparkler = bench.Transform.Parent.GetBelow<Sparkler>();
        world.Take(sparkler);
        world.PointAt(bench.End.origin, 100);
        Assert.Equal(ExplosiveState.Lit, sparkler.State);

        var rocket = bench.Transform.Parent.GetBelow<Firework>();
        Vector3 start = rocket.Transform.Position, burst = default;
        // The place is noted while the rocket still exists: by the time of the asserts it is
        // destroyed and can't be asked any more.
        rocket.OnExplosion += r => burst = r.Transform.Position;
        // Given in the rocket's own space, so that the sparkler finds the spot however the rocket
        // stands on the bench.
        world.PointAt(rocket.Transform.ToWorldPoint(new(0f, 0.17f, -0.026f)), 100);
        Assert.Equal(ExplosiveState.Lit, rocket.State);
        world.PointAt(bench.Transform.Position + new Vector3(0.8f, 0.4f, 0.5f), 30);
        world.Run(seconds: 5f);
        // The variable still holds a reference, so only the engine's own == can tell that the
        // object is destroyed; Assert.Null would look at the reference and fail.
        Assert.True(rocket == null);
        Assert.True(Vector3.Distance(burst, start) > 5f && burst.y > start.y + 2f, $"It flew from {start} to {burst}");
        Assert.True(sparkler.Get<GrabbableItem>().IsCurrInHand);
    }

    [Fact]
    public void WaterPutsAFuseOutForAWhile()
    {
        var rocket = Put<Firework>("Firework", 0f);
        var body = rocket.Get<Body>();
        var flame = Put<ConductiveObject>("Flame", 1f);
        Light();
        world.Run(seconds: 1.5f);
        Assert.Equal(ExplosiveState.Lit, rocket.State);

        var fountain = World.Current.Scenes.FindAll<BuoyancyFluidArea>().Single(static a => a.Transform.Parent.Name == "Fountain").Transform.Position;
        // The flame goes away first, or it could light the fuse again as soon as the rocket is
        // back at its old place.
        flame.Transform.Position = Place(1f);
        body.IsKinematic = false;
        body.SetPose(fountain + new Vector3(0.6f, 0.45f, 0f), Quaternion.Euler(90f, 0f, 0f));
        world.Run(seconds: 1f);
        Assert.Equal(ExplosiveState.Unlit, rocket.State);

        // What was left of the fuse is left.
        body.IsKinematic = true;
        body.SetPose(Place(0f), Quaternion.Identity);
        world.Step(10);
        Light();
        Assert.Equal(ExplosiveState.Lit, rocket.State);
        // Earlier the rocket was still Lit after 1.5 s of burning. Now 1 s is enough to get past
        // that, which shows that the fuse went on from where the water stopped it and didn't start
        // anew.
        world.Run(seconds: 1f);
        Assert.Equal(ExplosiveState.Reacting, rocket.State);

        // Put away and taken out again, it goes on, and it bursts only once.
        int bursts = 0;
        // Subscribed before the rocket is put away, so that a burst during the 3 s of absence
        // would be counted too. The two calls to ExplodeImmediately must then add up to a single
        // one.
        rocket.OnExplosion += _ => bursts++;
        rocket.SceneObject.SetActive(false);
        world.Run(seconds: 3f);
        rocket.SceneObject.SetActive(true);
        world.Step(2);
        Assert.Equal(ExplosiveState.Reacting, rocket.State);
        rocket.ExplodeImmediately();
        rocket.ExplodeImmediately();
        world.Run(seconds: 3f);
        Assert.Equal(1, bursts);

        // Holds the flame 0.12 above the rocket's origin for 10 steps and leaves it there. Whoever
        // needs it gone has to move it.
        void Light()
        {
            flame.Transform.Position = Place(0f, 0.12f);
            world.Step(10);
        }
    }

    [Fact]
    public void ACandleFiresEightTimesAndIsEmpty()
    {
        var candle = Put<RomanCandleController>("RomanCandle", 0f);
        // The flame stays at this height for the whole test and so lights the candle without a
        // hand.
        var flame = Put<ConductiveObject>("Flame", 0f, 0.285f);
        int most = 0;
        for (int second = 0; second < 20; second++)
        {
            world.Run(seconds: 1f);
            // Looks once a second and keeps the highest number of bursts that were active
            // together.
            most = Math.Max(most, World.Current.Scenes.FindAll<RomanCandleBurstController>().Length);
        }
        Assert.InRange(most, 3, 8);
        Assert.Empty(World.Current.Scenes.FindAll<RomanCandleBurstController>()); // all back in the pool
        Assert.True(candle && flame.IsSource);
        // Inactive ones are included, as the pooled bursts are switched off and the search above
        // doesn't see them. The check is on the difference: 8 go with the candle, whatever else
        // the scene holds.
        int before = World.Current.Scenes.FindAll<RomanCandleBurstController>(includeInactive: true).Length;
        EngineObject.Destroy(candle.SceneObject);
        world.Step(2);
        Assert.Equal(before - 8, World.Current.Scenes.FindAll<RomanCandleBurstController>(includeInactive: true).Length);
    }

    [Fact]
    public void OnePushFiresTheWholeRack()
    {
        var rack = Find<BrainControlledModule_FireworkRack>();
        var rockets = rack.AllBelow<Firework>();
        int bursts = 0;
        // The first rocket is left out because it is destroyed next, and its replacement has no
        // handler either. Of the three in the rack, just two can therefore be counted.
        foreach (var rocket in rockets[1..]) rocket.OnExplosion += _ => bursts++;
        EngineObject.Destroy(rockets[0].SceneObject); // there will be another one
        world.Step(3);
        var button = rack.Transform.Parent.GetBelow<PushableButton>();
        // Works the button without a hand: it is locked for 20 steps and then let go.
        button.LockUpper();
        world.Step(20);
        button.Unlock();
        Assert.Equal(2, bursts);
        world.Run(seconds: 6f);
        Assert.Equal(3, rack.AllBelow<Firework>().Length);
    }
    [Fact]
    public void AMatchBurnsAsLongAsItIsHeld()
    {
        world.GoTo("Square/BehindTheFountain");
        // Chosen by the name two levels up, so that a match kept elsewhere isn't taken by mistake.
        var match = World.Current.Scenes.FindAll<Match>().First(static m => m.Transform.Parent.Parent.Name == "Matches");
        Assert.False(Match.IsLit(match.WorldItem));
        world.Take(match);
        Assert.True(Match.IsLit(match.WorldItem));
        // The conductive part is there only while the match burns, as the Null check at the end
        // shows, so it is looked up afresh each time and not kept.
        Assert.True(match.GetBelow<ConductiveObject>().IsSource);
        world.HoldButton(false);
        world.Run(1f); // it is laid down
        Assert.False(Match.IsLit(match.WorldItem));
        Assert.Null(match.GetBelow<ConductiveObject>());
    }

    [Fact]
    public void AHeldMatchBoxOpensForTheOtherHand()
    {
        world.GoTo("Square/BehindTheFountain");
        var box = Find<MatchBox>();
        var drawer = box.Transform.Find("Drawer");
        // The right hand moves to the box, grips it and carries it to the middle, while the left
        // waits aside. The times add up to 90 (20 + 30 + 10, and 30 for the last move), within the
        // 110 steps that follow.
        Play("""
            0:   { left: { at: [-.6 1.2 .2] } right: { at: [-.44 .95 .7] } }
            +20: { right: { at: [-.59 .81 .64] in: 20 } }
            +30: { right: { grip: down } }
            +10: { right: { at: [0 1.2 .5] in: 30 } }
            """);
        world.Step(110);
        Assert.True(box.Get<PickupableItem>().IsCurrInHand);
        Assert.Equal(0f, drawer.LocalPosition.z);

        // The left hand comes within 0.1 of the held box, which slides the drawer out by 0.095.
        // Once the hand is back at its first place, the drawer must be shut completely.
        Play("0: { left: { at: [-.1 1.2 .5] in: 20 } }");
        world.Step(60);
        Assert.Equal(0.095f, drawer.LocalPosition.z, 4);
        Play("0: { left: { at: [-.6 1.2 .2] in: 20 } }");
        world.Step(60);
        Assert.Equal(0f, drawer.LocalPosition.z);
    }

    [Fact]
    public void AHeldMatchBoxOpensForTheHandThatFollowsAPointer()
    {
        world.GoTo("Square/BehindTheFountain");
        var box = Find<MatchBox>();
        world.Take(box);
        // Letting go of the button usually lays a thing down, as with the match above. After this
        // click with the right button the box stays in the hand, which leaves the pointer free for
        // the other one.
        Input.Mouse.Report(MouseControl.Right, true);
        world.Step(4);
        Input.Mouse.Report(MouseControl.Right, false);
        world.HoldButton(false);
        world.Run(0.5f);
        Assert.True(box.Get<PickupableItem>().IsCurrInHand);
        // The box's place is read again in each round, as it moves with the hand that holds it.
        for (int i = 0; i < 4; i++) world.PointAt(box.Transform.Position, 60); // the hand sinks as the guest looks down
        Assert.Equal(0.095f, box.Transform.Find("Drawer").LocalPosition.z, 4);
    }

    [Fact]
    public void ABangerOpensTheJettyForGood()
    {
        var (jetty, goal) = (Assets.Load<TeleportZoneData>("Square/AtTheJettysEnd"), Assets.Load<GoalData>("Goals/JettyOpened"));
        world.GoTo("Square/BehindTheFountain");
        Assert.False(IsOpen());

        var gate = Find<ExplosiveAttachPoint>();
        var banger = Find<ExplosiveObject_Legacy>("Banger");
        world.Take(banger);
        world.PointAt(Find<ConductiveObject>("Coil").End.origin, 100);
        world.FlickAt(banger, gate.GetBelow<AttachPoint>().Transform.Position);
        world.Run(seconds: 1.5f);
        // The ?. turns a banger that didn't stick into a plain mismatch of names instead of an
        // exception.
        Assert.Equal("Gate", banger.Get<AttachItem>().ParentItem?.Name);
        // Sticking to the gate isn't enough: the way opens with the bang, in the 6 s that follow.
        Assert.False(IsOpen());
        world.Run(seconds: 6f);
        Assert.True(banger == null && gate == null);
        Assert.True(IsOpen() && GoalManager.Instance.IsGoalCompleted(goal));
        world.GoTo("Square/AtTheJettysEnd");

        // A copper rod leads the spark to a bulb.
        var bulb = Find<ElectricityPoweredObject>();
        var rod = Find<ConductiveObject>("Rod").Get<Body>();
        Assert.Null(bulb.GetBelow<Light>());
        rod.SetPose(bulb.Transform.Position + new Vector3(-0.15f, 0.02f, 0.03f), Quaternion.Euler(0f, 12f, 0f));
        world.Step(20);
        Assert.NotNull(bulb.GetBelow<Light>());
        rod.SetPose(rod.Position + new Vector3(0f, 0.02f, -0.1f), Quaternion.Identity);
        world.Step(10);
        Assert.Null(bulb.GetBelow<Light>());

        // On the other side it turns a fan.
        var fan = Find<ElectricityPoweredAnimator>().Transform;
        Assert.False(Turns());
        rod.SetPose(fan.Position + new Vector3(0.14f, 0.02f, 0.02f), Quaternion.Identity);
        world.Step(20);
        Assert.True(Turns());

        // Lets 5 steps pass and compares the blades before and after, so calling it moves the
        // world on. More than 1 degree counts as turning.
        bool Turns()
        {
            var before = fan.Find("Blades").LocalRotation;
            world.Step(5);
            return Quaternion.Angle(before, fan.Find("Blades").LocalRotation) > 1f;
        }

        // Asks from the zone where the player stands now, so it speaks of the way from the bench
        // only as long as the player is there.
        bool IsOpen() => TeleportManager.Instance.IsLinkBetweenZonesActive(TeleportManager.Instance.CurrentZoneData, jetty);
    }
}
