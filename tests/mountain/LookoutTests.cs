/*
 * Checks the weather tower: the storm machine and its frozen switch, the snowball game, the wheel
 * for day and night, the wind, the umbrella, the cocoa and the xylophone. The constructor opens
 * the Overlook and runs it for four seconds before each test. Most tests find their object by
 * name, act by a direct call or through the simulated mouse and keys, let time pass and then read
 * fog, title or positions. The game is followed by its title, which is "Duck!" as long as a round
 * lasts.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using QuillfenVR.Environment;

namespace Tidewick.Tests.Mountain;

/// <summary>The weather tower: its machine, its wheel and its game.</summary>
public sealed class LookoutTests : IDisposable
{
    private readonly TestWorld world = new();

    public LookoutTests()
    {
        Resort.Open("Overlook");
        world.Run(4f);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Reads the fog anew at each use; the smaller the number, the thicker the storm.
    /// </summary>
    private static float Fog => Find<EnvironmentFog>("Sea").FogEnd;

    private void Push(string name) => world.PushIn(Find<PushableButton>(name));

    [Fact]
    public void CocoaFreesTheControlsOfTheStorm()
    {
        Assert.Equal(420f, Fog);
        var handle = Find<GrabbableItem>("Switch");
        // The switch is frozen in, and can't be gripped until the ice has gone.
        Assert.False(handle.Enabled);

        var ice = Find<MeltByHotLiquid>("Ice").GetBelow<ParticleCollectionZone>();
        // Forty portions of 5 make 200 of cocoa, enough to melt the ice; the run that follows
        // gives the melting its time.
        for (int i = 0; i < 40; i++) ice.ApplyParticleQuantity(Assets.Load<WorldItemData>("Lookout/Cocoa"), Color.Black, 5f, 85f);
        world.Run(3.5f);
        Assert.True(handle.Enabled && IsDone("MeltTheIce"));

        Push("Power");
        Assert.Equal("OFF", Find<Engine.Text>("State").Value);
        // The fog doesn't jump, so five seconds pass before its end value is read.
        world.Run(5f);
        Assert.Equal(4000f, Fog);

        // Tamed, it leaves a view.
        Complete("TameTheStorm");
        Push("Power");
        world.Run(5f);
        // 3580 is the way from the clear 4000 to the storm's 420. A tamed storm goes 0.4 of it:
        // 4000 - 1432 = 2568.
        Assert.Equal(4000f - (0.4f * 3580f), Fog, 0.1f);
        Assert.True(Find<MeshRenderer>("Gauge").IsActive);

        // The game's own storm is a wild one, and only for the game.
        Push("Brave");
        world.RunUntil(() => Find<Engine.Text>("Title").Value == "Snowed in!");
        Push("Power");
        world.Run(5f);
        // After the lost game the machine must bring back the tamed storm with 2568, not the
        // game's own.
        Assert.Equal(4000f - (0.4f * 3580f), Fog, 0.1f);
    }

    [Fact]
    public void TheStormGoesOnForWhoComesBack()
    {
        Push("Brave");
        // Two seconds here and 1.5 after each of the two journeys make 5. A round begins at 0:14,
        // so the clock should show about 0:09 on return, had it neither stopped nor begun anew.
        world.Run(2f);
        foreach (string way in new[] { "Lookout/ToTheSquare", "Square/ToTheLookout" })
        {
            TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>(way), instant: true);
            world.Run(1.5f);
        }
        var (title, time) = (Find<Engine.Text>("Title"), Find<Engine.Text>("Time"));
        Assert.Equal("Duck!", title.Value);
        Assert.True(Find<ParticleSystem>("Snow").IsPlaying);
        // The texts are compared as strings, which works because both bounds and the time have the
        // same length.
        Assert.InRange(time.Value, "0:08", "0:12");
        world.RunUntil(() => title.Value == "Snowed in!");
    }

    [Theory]
    [InlineData(null)]
    [InlineData("Wardrobe/SunGlasses")]
    [InlineData("Items/StrawHat")]
    public void WhoKeepsTheHandOnTheButtonIsHitAllTheSame(string worn)
    {
        world.GoTo("Lookout/InTheStorm");
        if (worn is not null)
        {
            var player = Rig.Head.Get<PlayerPropertyItem>();
            // Things worn on the head must not keep the snowballs off, so the result is the same
            // with glasses, a hat or nothing.
            Assets.Load<AttachItem>(worn).Copy().ForceAttachTo(worn == "Items/StrawHat" ? player.HatAttachPoint : player.GlassesAttachPoint, playEffects: false, mute: true);
        }
        world.PointAt(Find<PushableButton>("Brave").Transform.Position, 60);
        // The button stays down for the whole round; nothing in this test lets go of it.
        world.HoldButton(true);
        var title = Find<Engine.Text>("Title");
        world.RunUntil(() => title.Value == "Duck!");
        // Any end of the round stops the wait, so that the next line can tell losing from holding
        // out.
        world.RunUntil(() => title.Value != "Duck!");
        Assert.Equal("Snowed in!", title.Value);
    }

    [Fact]
    public void TheWindTakesLightThingsAlong()
    {
        var plane = Assets.Load<WorldItem>("Boatyard/PaperPlane").Copy(Find<WindReceiverItemCollectionZone>("Stream").Transform.Position, Quaternion.Identity);
        var from = plane.Transform.Position;
        world.Run(0.8f);
        var way = plane.Transform.Position - from;
        // Both directions have length one, so more than 0.6 means that the plane flew within about
        // 53 degrees of the wind.
        Assert.True(Vector3.Dot(way.Normalized, Find<WindArea>("Gale").InternalWind.Normalized) > 0.6f);
        // The lower bound shows that the wind moves the plane at all, the upper one that it isn't
        // flung away.
        Assert.InRange(way.Length, 0.3f, 4f);
    }

    [Fact]
    public void TheWheelTurnsDayIntoNight()
    {
        var (wheel, look) = (Find<GrabbableHinge>("Wheel"), Find<SceneLook>("Look"));
        // Kept as the measure for both checks: night must be at most a third of it, and turning
        // back must restore it exactly.
        float noon = look.skyLight.y;
        wheel.SetNormalizedAxisValue(0f);
        Assert.Equal(TimeOfDay.Night, TimeOfDayManager.Instance.TimeOfDay);
        Assert.InRange(look.skyLight.y, 0f, noon / 3f); // by a bright moon
        wheel.SetNormalizedAxisValue(1f);
        Assert.Equal((TimeOfDay.Day, noon), (TimeOfDayManager.Instance.TimeOfDay, look.skyLight.y));
    }

    [Fact]
    public void WhoEvadesTheSnowballsHoldsOut()
    {
        // Whoever stands still is hit three times before the time is up.
        var (title, time) = (Find<Engine.Text>("Title"), Find<Engine.Text>("Time"));
        Push("Brave");
        Assert.Equal(("Duck!", "0:14"), (title.Value, time.Value));
        float seconds = 0f;
        // Counts the round in tenths of a second. It must end before the 14 seconds are up, but
        // not before 3.
        for (; title.Value == "Duck!"; seconds += 0.1f) world.Run(0.1f);
        Assert.Equal("Snowed in!", title.Value);
        Assert.InRange(seconds, 3f, 14f);

        // Gives the lost round time to clear away before the button starts another.
        world.Run(5f);
        Push("Brave");
        while (title.Value == "Duck!")
        {
            world.Step();
            // Destroys whatever can break after each step, so that no ball lives long enough to
            // hit the player. This stands for perfect evasion.
            foreach (var item in World.Current.Scenes.FindAll<BreakableItem>()) Engine.EngineObject.Destroy(item.SceneObject);
        }
        Assert.Equal("You held out!", title.Value);
        world.Run(2f);
        Assert.True(IsDone("StormHeldOut"));

        Push("Brave");
        // Holding out makes the next round longer: 29 seconds in place of 14.
        Assert.Equal(("Duck!", "0:29"), (title.Value, time.Value));
    }

    [Fact]
    public void WhoDucksSnowballsByMouseAndKeysHoldsOut()
    {
        world.GoTo("Lookout/InTheStorm");
        world.PointAt(Find<PushableButton>("Brave").Transform.Position, 60);
        // A short press of nine steps, given as raw mouse input, starts the game as a player
        // would.
        Input.Mouse.Report(MouseControl.Left, true);
        world.Step(9);
        Input.Mouse.Report(MouseControl.Left, false);
        world.Run(0.3f);
        var (title, eyes) = (Find<Engine.Text>("Title"), Rig.HMDCamera);
        Assert.Equal("Duck!", title.Value);

        // Each set holds a ball once, however many steps it flies, so the counts at the end are
        // numbers of balls.
        var (thrown, seen) = (new HashSet<Body>(), new HashSet<Body>());
        while (title.Value == "Duck!")
        {
            bool isNear = false;
            // Only breakable things that also have DestroyAfterTime are taken for thrown balls;
            // others in the scene are passed over.
            foreach (var ball in World.Current.Scenes.FindAll<BreakableItem>().Where(static b => b.TryGet(out DestroyAfterTime _)).Select(static b => b.Get<Body>()))
            {
                // A ball that has nearly stopped is no danger and would keep the player crouching.
                if (ball.Velocity.Length < 1f) continue;

                thrown.Add(ball);
                var place = eyes.WorldToViewport(ball.Position);
                // In viewport space the picture reaches from 0 to 1 both ways, and a positive z
                // lies before the eyes.
                if (place is { x: > 0f and < 1f, y: > 0f and < 1f, z: > 0f }) seen.Add(ball);
                // Less than 3 ahead is the time to duck, even if the ball is outside the picture.
                isNear |= place.z is > 0f and < 3f;
            }
            // Reported at every step, so the key also comes up again as soon as no ball is near.
            Input.Keys.Report(Key.LeftShift, isNear);
            world.Step();
        }
        Assert.Equal("You held out!", title.Value);
        Assert.InRange(thrown.Count, 8, 14);
        // Every ball must have been in the picture at some moment, or the player would have had no
        // chance to duck it.
        Assert.Equal(thrown.Count, seen.Count);
    }

    [Theory]
    [InlineData("Umbrella")]
    [InlineData("Shield")]
    public void WhoHoldsSomethingAgainstSnowballsHoldsOut(string name)
    {
        world.GoTo("Lookout/InTheStorm");
        world.Take(Find<PickupableItem>(name));
        Push("Brave");
        var title = Find<Engine.Text>("Title");
        var eyes = Rig.HMDCamera.Transform;
        while (title.Value == "Duck!")
        {
            var balls = World.Current.Scenes.FindAll<BreakableItem>()
                .Where(static b => b.TryGet(out DestroyAfterTime _) && b.Get<Body>().Velocity.Length > 1f)
                .Select(static b => b.Transform.Position);
            // Turns towards the nearest flying ball, which keeps the umbrella or shield between it
            // and the player. With no ball in the air the view goes to a fixed point. No other
            // call in the loop lets time pass, so PointAt has to do it.
            world.PointAt(balls.OrderBy(b => Vector3.Distance(b, eyes.Position)).FirstOrDefault(new Vector3(-8.5f, 2.2f, -4.7f)), 1);
        }
        Assert.Equal("You held out!", title.Value);
    }

    [Fact]
    public void AnUmbrellaThatOpensSweepsNothingOffTheBenchBesideIt()
    {
        world.GoTo("Lookout/OnTheDeck");
        var others = new[] { "Shield", "Bat" }.Select(static n => Find<PickupableItem>(n)).ToArray();
        // Places are noted before the umbrella is touched. Afterwards nothing may have moved more
        // than 5 centimetres.
        var places = others.Select(static o => o.Transform.Position).ToArray();
        var umbrella = Find<PickupableItem>("Umbrella");
        world.PointAt(MousePlayer.MiddleOf(umbrella), 110);
        world.HoldButton(true);
        world.Step(150);
        for (int i = 0; i < others.Length; i++) Assert.InRange(Vector3.Distance(places[i], others[i].Transform.Position), 0f, 0.05f);
    }

    [Theory]
    [InlineData("OnTheDeck", 0.15f)] // out of reach
    [InlineData("OnTheDeck", 0.5f)] // where it was taken
    [InlineData("InTheStorm", 0.15f)] // at hand
    [InlineData("InTheStorm", 0.5f)]
    [InlineData("InTheStorm", null)] // over the bench, on which it has no room
    public void AnUmbrellaGoesBackIntoItsStandAndSweepsNothingAwayMeanwhile(string zone, float? height)
    {
        world.GoTo($"Lookout/{zone}");
        var others = new[] { "CocoaPot", "Shield", "Bat" }.Select(static n => Find<PickupableItem>(n)).ToArray();
        var places = others.Select(static o => o.Transform.Position).ToArray();
        var (stand, umbrella) = (Find<AttachItem>("UmbrellaStand"), Find<PickupableItem>("Umbrella"));
        var canopy = umbrella.Transform.Find("Open");
        world.Take(umbrella);
        // Looks at the cocoa pot with the umbrella in hand, long enough for it to open. That is
        // where an open canopy could push things off the bench.
        world.PointAt(MousePlayer.MiddleOf(others[0]), 150);
        Assert.True(canopy.IsActive);

        // With a height the target lies that far above the stand. Without one it is the place of
        // the bat, third in the list.
        world.PutOn(height is { } up ? stand.Transform.Position + (Vector3.Up * up) : places[2]);
        world.Run(1f);
        // Wherever it was let go, the umbrella must end up closed in its stand.
        Assert.Equal(stand, umbrella.Get<AttachItem>().ParentItem);
        Assert.False(canopy.IsActive);
        for (int i = 0; i < others.Length; i++) Assert.InRange(Vector3.Distance(places[i], others[i].Transform.Position), 0f, 0.05f);
    }

    [Fact]
    public void TheXylophoneKnowsASongAboutRain()
    {
        var (xylophone, rain, mallet) = (Find<XylophoneController>("Bars"), Find<ParticleSystem>("Rain"), Find<XylophoneStickController>("Mallet"));
        var heard = new List<string>();
        xylophone.OnNoteHit += heard.Add;
        foreach (char bar in "CGEGGE")
        {
            // Checked before every stroke, so a song that is only partly played must not bring the
            // rain.
            Assert.False(rain.IsPlaying);
            xylophone.HitByMallet(xylophone.Transform.Find(bar.ToString()).Get<Collider>(), 3f);
            world.Run(0.25f);
        }
        Assert.True(rain.IsPlaying);
        // The rain is a passing one and has to stop by itself within this time.
        world.Run(15f);
        Assert.False(rain.IsPlaying);

        // A mallet that falls onto a bar strikes it.
        heard.Clear();
        // Falling 0.3 metres takes about a quarter of a second, so the run below is long enough
        // for the mallet to land.
        mallet.Get<Body>().Position = xylophone.Transform.Find("A").Position + new Vector3(0f, 0.3f, 0f);
        world.Run(0.6f);
        Assert.NotEmpty(heard);
    }

    [Fact]
    public void TheMouseThawsTheDesk()
    {
        // The cocoa is cold, as for a guest who has only just come, or who took his time.
        var (pot, handle) = (Find<PickupableItem>("CocoaPot"), Find<GrabbableItem>("Switch"));
        pot.Get<TemperatureItem>().ForceSetTemperature(21f);
        world.GoTo("Lookout/OnTheDeck");
        world.Take(pot);
        world.GoTo("Lookout/AtTheFan");
        world.PointAt(handle.Transform.Position, 100);
        // Holding the key pours. The cocoa must thaw the switch although it was just set to 21
        // degrees.
        world.HoldKey(Key.E, 3f);
        world.Run(3f);
        Assert.True(handle.Enabled);
    }

    [Fact]
    public void TheMousePlaysTheXylophone()
    {
        var (xylophone, mallet) = (Find<XylophoneController>("Bars"), Find<PickupableItem>("Mallet"));
        string heard = "";
        xylophone.OnNoteHit += note => heard += note;
        world.GoTo("Lookout/OnTheDeck");
        world.Take(mallet.Transform.Find("Head")); // by whichever end: it turns in the hand
        world.PointAt(xylophone.Transform.Position, 60);
        foreach (char bar in "GEGGE")
        {
            world.PointAt(xylophone.Transform.Find(bar.ToString()).Position, 35);
            Input.Keys.Report(Key.E, true);
            // The key is held for twelve steps on each bar. The comparison at the end allows no
            // missed, doubled or neighbouring note.
            world.Step(12);
            Input.Keys.Report(Key.E, false);
        }
        Assert.Equal("GEGGE", heard);
    }

    [Fact]
    public void TheNextKeyStaysWhereItWasSeen()
    {
        var keys = Find<XylophoneController>("Bars").Transform;
        world.GoTo("Lookout/OnTheDeck");
        world.PointAt(keys.Find("E").Position, 60);
        world.Run(0.7f);
        // Taken once, before the loop, so small movements from bar to bar would add up and be
        // noticed.
        var eyes = Rig.HMDCamera.Transform.Position;
        // Makes sure that the eyes have really left their upright place 1.6 above the origin;
        // otherwise staying still would prove nothing.
        Assert.True(Vector3.Distance(eyes, Rig.Origin.ToWorldPoint(new(0f, 1.6f, 0f))) > 0.2f); // the player bends
        foreach (float between in new[] { 0.05f, 0.1f, 0.15f, 0.2f })
        {
            world.PointAt(keys.ToWorldPoint(new(between, 0f, 0f)), 20);
            world.Run(0.7f);
            Assert.InRange(Vector3.Distance(eyes, Rig.HMDCamera.Transform.Position), 0f, 0.03f);
        }
    }

    [Fact]
    public void CocoaStaysHotAndDoesNotBoilAway()
    {
        var cocoa = Find<FluidContainerController>("CocoaPot");
        float amount = Amount();
        world.Run(20f);
        Assert.Equal(SimplifiedTemperatureType.SteamingHot, cocoa.Get<TemperatureItem>().GetSimplifiedTemperatureType());
        // The last number is a tolerance: at most 1 may be missing or added after twenty seconds.
        Assert.Equal(amount, Amount(), 1f);

        // A container can hold several fluids, so the amount is the sum of them, read anew at each
        // call.
        float Amount() => cocoa.SerializedFluidQuantities.Sum(static f => f.Quantity);
    }
}
