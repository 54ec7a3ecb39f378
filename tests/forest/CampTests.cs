/*
 * Plays through the camp with scripts for mouse and keys: lighting the fire, roasting and spearing
 * marshmallows, making sandwiches, putting the stick away, and using the swatter, the sprays and
 * the grill. The constructor opens the forest and lets it settle for a second, and xUnit repeats
 * that for each case. Scripts count in frames from their own start, and Play with a duration also
 * runs the world. Button and grip outlast a script, so a later Play goes on with whatever the hand
 * holds, which the tests read from Rig.Hands[1].
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

/// <summary>The camp fire, with nothing but a mouse.</summary>
public sealed class CampTests : IDisposable
{
    private readonly TestWorld world = new();

    public CampTests()
    {
        Resort.Open("Forest");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void RoastsAMarshmallow()
    {
        Play("5: { mouse: { push: [0 -90] in: 30 } } 40: { mouse: { push: [30 40] in: 5 } }", seconds: 0.6f);
        var fire = Find<Campfire>();
        Assert.False(fire.GetFireRenderers[0].Enabled);

        // The log is gripped at 60, lifted, and carried to the flames by frame 150. The button
        // goes up only at 190, which leaves the hand 40 frames to catch up with the pointer.
        Play("""
            0: { mouse: { aim: FireLog in: 30 } }
            60: { mouse: { left: down } }
            80: { mouse: { push: [0 60] in: 20 } }
            110: { mouse: { aim: Flames in: 40 } }
            190: { mouse: { left: up } }
            """, seconds: 2.4f);
        Assert.True(fire.GetFireRenderers[0].Enabled, "The log doesn't burn");

        // The button stays down from 60 on, so the stick is still held when it is pointed at the
        // marshmallow. That alone has to spear it, without another click.
        Play(
            "0: { mouse: { aim: RoastingStick in: 30 } } 60: { mouse: { left: down } } 80: { mouse: { push: [0 60] in: 20 } } 110: { mouse: { aim: Marshmallow in: 40 } }",
            seconds: 3.2f);
        var stick = Rig.Hands[1].InteractionHandController.CurrGrabbedItem.Get<AttachItem>();
        var marshmallow = stick.GetAttachPoint("Point").FirstAttachedItem.WorldItem;
        Assert.Equal("Marshmallow", marshmallow.Data.Name);

        // Eleven seconds have to fall between two limits: enough energy to cook the marshmallow,
        // but not enough to burn it. A change to either energy or to the fire's heat may call for
        // another duration.
        Play("0: { mouse: { push: [0 60] in: 20 } } 30: { mouse: { aim: Glow in: 40 } }", seconds: 11);
        var roast = marshmallow.Get<CookableItem>();
        Assert.True(roast.IsCooked && !roast.IsBurned, $"{roast.TotalCookingEnergyConsumed} of {roast.EnergyRequiredToCook}, {roast.EnergyRequiredToBurn} burns it");

        Assert.True(world.Scenes.FindAll<CampfireLightController>().Single().IsCampfireOn, "It is still day");

        Play("0: { keys: { Space: down } }", seconds: 2);
        // Nothing reassigns the local, so this comparison only holds if the engine treats a
        // destroyed object as equal to null.
        Assert.True(marshmallow == null, "It wasn't eaten");
    }

    [Theory] // seconds that one walks back
    [InlineData(0f)]
    [InlineData(0.6f)] // where the arm alone doesn't reach the fire
    public void TheStickReachesIntoTheFireFromAStepAway(float back)
    {
        var fire = Find<Campfire>();
        // Lights the fire directly, so that the case depends on the stick's reach and not on
        // carrying a log.
        fire.DoCampfireSetup();
        world.Take(FindNearest("RoastingStick"));
        if (back > 0f) world.HoldKey(Key.S, back);
        var flames = fire.Transform.Position + (0.8f * Vector3.Up);
        world.PointAt(flames, 120);
        var stick = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        // SetY flattens the difference, so only the horizontal distance of the tip from the fire's
        // middle counts. How high the tip is held over the flames doesn't matter.
        Assert.InRange(MathUtils.SetY(stick.Get<IWorksAtTip>().Tip.origin - flames, 0f).Length, 0f, 0.2f);
    }

    [Theory] // metres from its middle, as one sees it
    [InlineData(0.02f, 0f)]
    [InlineData(-0.02f, 0f)]
    [InlineData(0f, -0.02f)]
    public void TheStickTakesTheMarshmallowByWhicheverEdgeOnePointsAtIt(float right, float up)
    {
        // Several items bear this name. The highest is taken, as no other marshmallow lies above
        // it.
        var marshmallow = world.Scenes.FindAll<PickupableItem>().Where(static i => i.Name == "Marshmallow").MaxBy(static i => i.Transform.Position.y);
        world.Take(FindNearest("RoastingStick"));
        var point = Rig.Hands[1].InteractionHandController.CurrGrabbedItem.Get<AttachItem>().GetAttachPoint("Point");
        var eyes = Rig.HMDCamera.Transform;
        // The target is worked out anew for each frame, with the offset along the camera's own
        // axes, so it stays at the same edge as seen by the player even while the view turns. The
        // loop ends with the first catch, or after 180 frames.
        for (int i = 0; i < 180 && !point.HasChildren; i++) world.PointAt(MousePlayer.MiddleOf(marshmallow) + (right * eyes.Right) + (up * eyes.Up), frames: 1);
        // Comparing the item itself also rules out that a neighbour was speared instead.
        Assert.Equal(marshmallow.Get<AttachItem>(), point.FirstAttachedItem);
    }

    [Fact]
    public void WhoLeavesBeforeTheEveningFindsDayInTheRestOfTheWood()
    {
        var light = Find<CampfireLightController>();
        world.GoTo("Forest/AtTheRiver");
        // The same light does come on for a player who stays by the fire, so here it is the walk
        // to the river that must keep it off.
        light.TestLightOn(); // the ranger has heard of the log only now
        Assert.False(light.IsCampfireOn);
    }

    [Fact]
    public void TheNextLogLightsTheFireAfterAWalk()
    {
        var fire = Find<Campfire>();
        // The second round shows that a fire which went out during a walk can be lit again.
        for (int walk = 0; walk < 2; walk++)
        {
            fire.DoCampfireSetup();
            world.Step(2);
            Assert.True(fire.GetFireRenderers[0].Enabled);

            // The first stop leads away and the second back, so the fire is checked from beside it
            // and must be out even then.
            foreach (string zone in (string[])["InTheGarden", "AtTheFire"])
            {
                TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>($"Forest/{zone}"), instant: false);
                // The teleport isn't instant, so it needs time to finish before the next one
                // starts.
                world.Run(seconds: 2);
            }
            Assert.False(fire.GetFireRenderers[0].Enabled);
        }
    }

    [Fact]
    public void TheStickLeavesItsMarshmallowOnACracker()
    {
        // The copy gets a name of its own so that the script's aim finds it and not another
        // cracker, and it is kinematic so that it stays in the air where it was put.
        var cracker = Assets.Load<PickupableItem>("Forest/Cracker").Copy(new Vector3(0.05f, 0.9f, 0.7f), Quaternion.Identity);
        (cracker.Name, cracker.Rigidbody.IsKinematic) = ("Target", true);
        Play("""
            0: { mouse: { push: [-60 -90] in: 20 } }
            30: { mouse: { aim: RoastingStick in: 30 } }
            90: { mouse: { left: down } }
            110: { mouse: { push: [0 60] in: 20 } }
            140: { mouse: { aim: Marshmallow in: 40 } }
            """, seconds: 2.6f);
        var point = Rig.Hands[1].InteractionHandController.CurrGrabbedItem.Get<AttachItem>().GetAttachPoint("Point");
        // Kept now, because the stick's point no longer leads to the marshmallow once the cracker
        // has it.
        var marshmallow = point.FirstAttachedItem;
        Play("0: { mouse: { push: [0 60] in: 20 } } 30: { mouse: { aim: Target in: 40 } }", seconds: 2);
        Assert.NotNull(marshmallow.ParentItem.WorldItem.GetPropertyItem<SandwichItem>()); // with the cracker in it

        // The button is still down and the pointer still on the cracker, so the stick hovers where
        // it could spear the marshmallow again.
        world.Run(2f);
        Assert.False(point.HasChildren, "Who waits there has it on the stick again");
    }

    [Fact]
    public void ItDoesSoAtItsEdgeAndSweepsNothingOffThePlate()
    {
        world.Take(FindNearest("RoastingStick"));
        var point = Rig.Hands[1].InteractionHandController.CurrGrabbedItem.Get<AttachItem>().GetAttachPoint("Point");
        var marshmallow = world.Scenes.FindAll<PickupableItem>().Where(static i => i.Name == "Marshmallow").MaxBy(static i => i.Transform.Position.y);
        for (int i = 0; i < 180 && !point.HasChildren; i++) world.PointAt(MousePlayer.MiddleOf(marshmallow), frames: 1);
        var cracker = world.Scenes.FindAll<PickupableItem>().Where(static i => i.Name == "Cracker").MaxBy(static i => i.Transform.Position.y);
        // Measured before the stick comes near, so that the last check can tell whether the
        // cracker was pushed away.
        var plate = MousePlayer.MiddleOf(cracker);
        // Pointing 0.045 to the right of the middle brings the marshmallow to the cracker's edge,
        // where a push would be likeliest.
        world.PointAt(plate + (0.045f * Rig.HMDCamera.Transform.Right), 250);
        var made = cracker.Get<AttachItem>().ParentItem;
        // Without a sandwich there is no parent, and the conditional access lets the assertion
        // fail instead of throwing.
        Assert.NotNull(made?.WorldItem.GetPropertyItem<SandwichItem>());
        Assert.InRange(Vector3.Distance(plate, made.Transform.Position), 0f, 0.03f);
    }

    [Fact]
    public void AStickLetGoOverSomethingElseIsBackInItsHolder()
    {
        Play("""
            0: { mouse: { push: [-60 -90] in: 20 } }
            30: { mouse: { aim: RoastingStick in: 30 } }
            90: { mouse: { left: down } }
            110: { mouse: { push: [0 60] in: 20 } }
            140: { mouse: { aim: FireLog in: 40 } }
            """, seconds: 7f); // longer than a new one takes
        // Read while the button is down, because after the release the hand no longer leads to the
        // stick.
        var stick = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        Assert.Equal("RoastingStick", stick?.WorldItem.Data.Name);

        Play("0: { mouse: { left: up } }", seconds: 2f);
        Assert.Equal("StickHolder", stick.Get<AttachItem>().ParentItem?.WorldItem.Data.Name);
    }

    /// <summary>It comes upright out of its holder, and could be balanced on its end.</summary>
    [Theory]
    [InlineData("Beach/AtTheWater", "Conch")]
    [InlineData("Beach/UnderThePalms", "Tambourine")]
    public void AStickThatIsPutDownElsewhereDoesNotStandOnItsEnd(string place, string onto)
    {
        world.Take(FindNearest("RoastingStick"));
        // The stick has to come along in the hand, as it is put down only after the journey.
        world.TravelTo("Beach", Assets.Load<TeleportZoneData>(place));
        var stick = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        world.PutOn(MousePlayer.MiddleOf(FindNearest(onto)));
        world.Run(1.5f);
        Assert.False(stick.IsCurrInHand);
        // Forward.y is the sine of the stick's slope: 1 or -1 would be upright, and 0.5 allows 30
        // degrees, enough for lying across something uneven.
        Assert.InRange(stick.Transform.Forward.y, -0.5f, 0.5f);
    }

    /// <summary>Beside the table a mushroom is as high, and round.</summary>
    [Fact]
    public void AStickLetGoAtTheEdgeOfATableLiesOnItAndNotAgainstIt()
    {
        world.Take(FindNearest("RoastingStick"));
        world.Travel("Forest/InTheMushroomRing");
        var stick = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        // The table's edge is given as seen from the rig's origin, so it can only be worked out
        // after the journey has moved the rig.
        var edge = Rig.Origin.ToWorldPoint(new(-0.62f, 0.8f, 1.08f));
        world.PutOn(edge);
        world.Run(2f);
        Assert.False(stick.IsCurrInHand);
        // A slope of 0.2 is about 11 degrees, so a stick leaning against the table fails. The
        // height checked next rules out one that lies flat on the ground.
        Assert.InRange(stick.Transform.Forward.y, -0.2f, 0.2f);
        Assert.InRange(stick.Transform.Position.y - edge.y, -0.05f, 0.1f);
    }

    [Fact]
    public void TheSwatterCountsItsMosquitoes()
    {
        Play(
            "0: { mouse: { push: [900 -60] in: 60 } } 80: { mouse: { aim: Swatter in: 60 } } 180: { mouse: { left: down } } 200: { mouse: { push: [0 80] in: 20 } }",
            seconds: 2.6f);
        var swatter = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        Assert.Equal("Swatter", swatter?.Name);

        // The loop below reads this text again before each stroke and stops at the first hit. Its
        // targets go round: stroke 0 aims at M1, stroke 4 at M5 and stroke 5 at M1 again, so 30
        // strokes give each mosquito six chances.
        var count = swatter.GetBelow<Engine.Text>();
        // They dance: now and then one dodges several strokes.
        for (int i = 0; i < 30 && count.Value == "0"; i++) Play($"0: {{ mouse: {{ aim: M{1 + (i % 5)} in: 20 }} }}", seconds: 0.5f);
        Assert.NotEqual("0", count.Value);
    }

    [Fact]
    public void TheRepellentSpraysWhileItsTriggerIsPulled()
    {
        // The mouse button keeps the can in the hand, and E, pressed from frame 230 on, is its
        // trigger.
        Play("""
            0: { mouse: { push: [900 -60] in: 60 } }
            80: { mouse: { aim: Repellent in: 60 } }
            180: { mouse: { left: down } }
            200: { mouse: { push: [0 80] in: 20 } }
            230: { keys: { E: down } }
            """, seconds: 2.9f);
        var can = Find<RepellentSprayController>();
        Assert.True(can.GasParticles.IsPlaying);

        // Only the trigger is released, so the spray has to stop within 0.2 seconds although the
        // can is still held.
        Play("0: { keys: { E: up } }", seconds: 0.2f);
        Assert.False(can.GasParticles.IsPlaying);
    }

    [Theory]
    [InlineData(90f)]
    [InlineData(60f)]
    public void OneHandIsEnoughToPumpTheBugSprayer(float displayRate)
    {
        Play(
            "0: { mouse: { push: [900 -60] in: 60 } } 80: { mouse: { aim: Sprayer in: 60 } } 180: { mouse: { left: down } } 200: { mouse: { push: [0 80] in: 20 } }",
            seconds: 2.6f);
        var can = Find<BugSprayer>().Get<WorldItem>();
        // Taking the sprayer must not count as spraying, or the check at the end would prove
        // nothing about the pump.
        Assert.Equal((true, false), (can.PickupableItem.IsCurrInHand, BugSprayer.HasBeenSprayed(can)));

        // Changed only once the sprayer is in the hand, so the pump stroke is the one part that
        // depends on the rate.
        world.DisplayRate = displayRate;
        // A single tap has to do the whole stroke. Play has no duration here, so the tap only
        // happens during the following Run.
        Play("0: { keys: { E: tap } }");
        world.Run(0.5f);
        Assert.True(BugSprayer.HasBeenSprayed(can));
    }

    [Fact]
    public void OatcakesPileUpFromEitherSide()
    {
        // The cakes start 0.2 apart, at heights from 1 to 1.6, so they don't touch before they are
        // joined.
        var cakes = Enumerable.Range(0, 4).Select(static i => Assets.Load<AttachItem>("Forest/Oatcake").Copy(new Vector3(0f, 1f + (0.2f * i), 0f), Quaternion.Identity)).ToArray();
        world.Step(2);
        // Both cakes are sent to the same point of the lowest one, which has to line them up in
        // the order they came.
        cakes[1].ForceAttachTo(cakes[0].GetAttachPoint("Upper"), playEffects: false, mute: true);
        cakes[2].ForceAttachTo(cakes[0].GetAttachPoint("Upper"), playEffects: false, mute: true);
        world.Step(2);
        Assert.Equal([cakes[1], cakes[2]], cakes[0].GetAttachPoint("Upper").AttachedPoints.Select(static p => p.AttachItem));
        // Cake 2 lies two layers above cake 0. If both shared one place at the point, the distance
        // would be about half as long.
        Assert.InRange(Vector3.Distance(cakes[0].Transform.Position, cakes[2].Transform.Position), 0.02f, 0.035f);

        // The pile comes onto another, and still lies flat.
        cakes[0].ForceAttachTo(cakes[3].GetAttachPoint("Upper"), playEffects: false, mute: true);
        world.Step(30);
        // The range ..3 means cakes 0, 1 and 2. The new base lists the whole pile, from its lowest
        // cake up, and not just the cake that was attached.
        Assert.Equal(cakes[..3], cakes[3].GetAttachPoint("Upper").AttachedPoints.Select(static p => p.AttachItem));
        // The dot product of two unit vectors is 1 when they are parallel, and 0.99 allows a tilt
        // of about 8 degrees.
        Assert.All(cakes, c => Assert.InRange(Vector3.Dot(c.Transform.Up, cakes[3].Transform.Up), 0.99f, 1.01f));
    }

    [Fact]
    public void TheGrillSwingsOverTheFireWithItsLever()
    {
        var grill = Find<CampfireGrillController>();
        var (lever, arm) = (grill.GetBelow<GrabbableHinge>(), grill.Transform.Find("Arm"));
        Assert.InRange(arm.LocalEulerAngles.y, 117f, 119f);

        // Listening starts only after the grill has settled, so the list holds nothing from the
        // opening of the scene.
        var told = new List<string>();
        WorldEventsManager.Instance.OnEventOccurred += told.Add;
        // The axis runs against the arm's angle as one might read it: 0 stands for 0 degrees, and
        // 1 for the resting place at about 118.
        lever.SetNormalizedAxisValue(0f);
        world.Run(seconds: 1.5f);
        Assert.InRange(arm.LocalEulerAngles.y, -1f, 1f);

        lever.SetNormalizedAxisValue(1f);
        world.Run(seconds: 1.5f);
        Assert.InRange(arm.LocalEulerAngles.y, 117f, 119f);
        // Restoring must put the arm in place at once, since no time runs before the check. It
        // must also tell nobody, since the list below has room for just the two earlier swings.
        lever.Restore(0f); // the next day it is where it was, and has been for long
        Assert.InRange(arm.LocalEulerAngles.y, -1f, 1f);
        Assert.Equal(["ACTIVATED:Grill", "DEACTIVATED:Grill"], told.Where(static t => t.EndsWith(":Grill")));
    }

    [Fact]
    public void TheStumpShowsTheToolsAskedForLast()
    {
        world.Run(seconds: 2);
        var stump = Find<FoodStumpController>();
        var (sweet, savoury) = (stump.Transform.Find("Sweet").SceneObject, stump.Transform.Find("Savoury").SceneObject);
        Assert.True(sweet.ActiveSelf && !savoury.ActiveSelf);

        // The second request comes 0.3 seconds later, while the first change may still be under
        // way, and is itself replaced before a frame has passed. Only the last index may decide
        // what is shown.
        stump.SetTargetIndex(1);
        world.Run(seconds: 0.3f);
        stump.SetTargetIndex(0);
        stump.SetTargetIndex(1);
        world.Run(seconds: 3);
        Assert.True(savoury.ActiveSelf && !sweet.ActiveSelf);
    }

    [Fact]
    public void NothingFallsThroughTheGround()
    {
        // Casts five rays, at x from -0.43 to 0.37, each from 0.5 down to -0.5. A hit below -0.1
        // counts as a hole too, because then something deeper than the ground was struck.
        for (float x = -0.43f; x < 0.5f; x += 0.2f)
            Assert.True(world.Physics.Raycast(new Vector3(x, 0.5f, -0.3f), Vector3.Down, out var ground, 1f) && ground.Point.y > -0.1f, $"There is a hole at {x}");
    }
}
