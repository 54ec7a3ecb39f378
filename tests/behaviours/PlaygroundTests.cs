using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Behaviours;

/// <summary>What a guest does with the toys of the playground, with a headset's hands.</summary>
public sealed class PlaygroundTests : IDisposable
{
    private readonly TestWorld world = new();

    public PlaygroundTests()
    {
        Resort.Open("Playground");
        world.Step(10);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ABallGoesFromTheMachineIntoTheWhaleAndBack()
    {
        Play("""
            0:   { left: { at: [-.43 .95 .3] } right: { at: [.4 1 .3] } }
            20:  { left: { at: [-.43 .85 .47] in: 20 } }
            +30: { left: { grip: down } }
            +15: { left: { at: [-.3 1.1 .4] in: 20 } }
            +25: { left: { at: [.1 1.2 .66] in: 30 } }
            +40: { left: { grip: up } }
            +20: { left: { at: [-.5 1 .2] in: 20 } right: { at: [.22 1.05 .56] in: 20 } }
            +30: { right: { grip: down } }
            +10: { right: { at: [.22 .78 .56] in: 30 } }
            +45: { right: { grip: up } }
            """);
        world.Step(200);
        var ball = Find<PickupableItem>("BouncyBall");
        Assert.Equal("Launcher", ball.Get<AttachItem>().ParentItem?.Name);
        Assert.False(IsDone("WhaleFed"));
        world.Run(5.5f);
        Assert.True(Place("Thanks/Balloons").SceneObject.ActiveSelf);
        var fromBowl = ball.Transform.Position - Bowl;
        Assert.True(new Vector2(fromBowl.x, fromBowl.z).Length < 0.2f && fromBowl.y is > 0.6f and < 0.9f, $"The ball is at {ball.Transform.Position}");
        Assert.True(ball.Enabled && ball.Transform.LocalScale == Vector3.One);
    }

    [Fact]
    public void ABrushPaintsWhatItsTipTouches()
    {
        var (brush, fish) = (Find<PickupableItem>("LagoonBrush"), Find<PickupableItem>("WoodFish"));
        var wood = fish.Get<ColorableItem>();
        world.GoTo("Playground/AtTheHats");
        Take(brush);
        MoveHeld(new(0, 0.2f, 0));
        var toFish = fish.Transform.Position + new Vector3(0, 0.08f, 0) - brush.Transform.Find("Tip/End").Position;
        MoveHeld(new(toFish.x, 0, toFish.z));
        Assert.Equal(Color.White, wood.CurrentColor);
        MoveHeld(new(0, toFish.y, 0));
        Assert.Equal(brush.Get<ColorPickerItem>().CurrentColor, wood.CurrentColor);
    }

    [Fact]
    public void AShakenGlobeSlowsTheWorldDownForAWhile()
    {
        var globe = Find<PickupableItem>("SlowGlobe");
        world.GoTo("Playground/AtTheChimes");
        Take(globe);
        MoveHeld(new(0, 0.15f, 0));
        Assert.Equal(1f, Time.Scale);
        for (int i = 0; i < 12; i++) MoveHeld(new(0, 0, i % 2 == 0 ? 0.14f : -0.14f), frames: 12);
        Assert.Equal(SimulationTimeManager.SLOMO_FACTOR, Time.Scale);
        float step = Time.StepLength;

        SimulationTimeManager.Instance.SetTimeIsSlowed(true, 1f); // makes it no shorter
        world.Run(5f);
        Assert.True(SimulationTimeManager.Instance.IsTimeSlowed);
        world.Run(4f);
        Assert.Equal(1f, Time.Scale);
        Assert.Equal(step, Time.StepLength * SimulationTimeManager.SLOMO_FACTOR, 6);

        // It doesn't leave the playground.
        var cushion = globe.Get<AttachItem>();
        world.GoTo("Playground/AtTheHats");
        Assert.False(globe.IsCurrInHand);
        Assert.Equal("GlobeCushion", cushion.ParentItem?.Name);
        Assert.True(StowableItem.IsStowBehaviour(globe.WorldItem, StowBehaviour.Unstowable));
    }

    [Fact]
    public void ACrankTurnsTheGearsAndPlaysATune()
    {
        world.GoTo("Playground/AtTheGears");
        var gears = World.Current.Scenes.FindAll<GearController>().ToDictionary(static g => g.Name);
        float small = 0, large = 0;
        int notes = 0;
        gears["G1"].OnTurned += (_, degrees) => small += degrees;
        gears["G2"].OnTurned += (_, degrees) => large += degrees;
        gears["G1"].GetAbove<PlayNoteInPitch>().onNotePlayed += _ => notes++;
        var grip = gears["G1"].Transform.Find("Grip");
        Reach(grip.Position);
        Grip(true);
        var hub = gears["G1"].Transform.Position;
        for (int i = 1; i <= 12; i++) ReachFor(hub + (Quaternion.Euler(0, 0, i * -30) * new Vector3(0, 0.11f, -0.085f)), frames: 10);
        Assert.InRange(MathF.Abs(small), 250f, 400f);
        Assert.Equal(-small * 0.073f / 0.16f, large, 1f);
        Assert.True(notes > 3);
    }

    [Fact]
    public void AMousePlayerLaunchesABallToo()
    {
        var hatch = Place("BallMachine/Hatch");
        world.PointAt(hatch.Position, 140);
        world.HoldButton(true);
        var ball = Find<PickupableItem>("BouncyBall");
        Assert.True(ball.IsCurrInHand);
        world.PutOn(Place("Launcher/Arm/Cup").Position);
        Assert.Equal("Launcher", ball.Get<AttachItem>().ParentItem?.Name);

        var lever = Place("Launcher/Lever");
        world.PointAt(lever.ToWorldPoint(new(0.035f, 0, 0.19f)), 120);
        world.HoldButton(true);
        Assert.True(lever.Get<GrabbableHinge>().IsHeld);
        world.PointAt(lever.Position + new Vector3(0, -0.25f, -0.15f), 90);
        world.HoldButton(false);
        world.Run(5.5f);
        Assert.InRange(Vector3.Distance(ball.Transform.Position, Bowl + new Vector3(0, 0.75f, 0)), 0f, 0.25f);
    }

    [Fact]
    public void TheMousePaintsShakesAndCranks()
    {
        world.GoTo("Playground/AtTheHats");
        var fish = Find<PickupableItem>("WoodFish");
        world.Take(Find<PickupableItem>("SunBrush"));
        world.PointAt(fish.Transform.Position + new Vector3(0, 0.07f, 0), 200);
        Assert.NotEqual(Color.White, fish.Get<ColorableItem>().CurrentColor);
        world.HoldButton(false);

        world.GoTo("Playground/AtTheGears");
        float turned = 0;
        var gear = Place("GearBoard/G1");
        gear.Get<GearController>().OnTurned += (_, degrees) => turned += degrees;
        world.PointAt(gear.Find("Grip").Position, 120);
        world.HoldButton(true);
        for (int i = 1; i <= 12; i++) world.PointAt(gear.Position + (Quaternion.Euler(0, 0, i * -30) * new Vector3(0, 0.11f, -0.085f)), 12);
        Assert.InRange(MathF.Abs(turned), 200f, 420f);
        world.HoldButton(false);

        world.GoTo("Playground/AtTheChimes");
        var globe = Find<PickupableItem>("SlowGlobe");
        world.Take(globe);
        var here = globe.Transform.Position;
        for (int i = 0; i < 14; i++) world.PointAt(here + new Vector3(0, 0.15f, i % 2 == 0 ? 0.35f : -0.35f), 14);
        Assert.True(SimulationTimeManager.Instance.IsTimeSlowed);
    }

    [Fact]
    public void ThingsAreFunToThrow()
    {
        world.GoTo("Playground/AtTheGears");
        var kite = Find<PickupableItem>("Kite");
        Stow(kite);
        Take(kite);
        MoveHeld(new(-0.1f, 0.5f, 0));
        MoveHeld(new(0, 0.35f, 0.1f), frames: 14, letsGo: true);
        world.Run(3f);
        Assert.True(kite.Get<KiteController>().IsFlying);
        Assert.True(kite.Transform.Position.y > Find<PickupableItem>("KiteHandle").Transform.Position.y + 1.5f, $"It flies at {kite.Transform.Position}");

        // Who catches it and lets go finds it on the ground.
        var hand = Rig.Hands[1].InteractionHandController;
        hand.GrabGrabbable(kite);
        world.Step(3);
        hand.TryRelease(applyReleaseForces: false, forced: true);
        Assert.True(kite.Rigidbody.UseGravity);

        // A bottle that lands on its foot: but only a spin counts.
        var bottle = Find<PickupableItem>("FlipBottle");
        Stow(bottle);
        var cheer = bottle.Transform.Find("Cheer").Get<ParticleSystem>();
        foreach (bool spins in new[] { false, true })
        {
            Reach(bottle.Transform.Position + new Vector3(0, 0.1f, -0.2f)); // from the side: a hand from above presses it into the table
            Take(bottle);
            MoveHeld(new(0, 0.25f, 0));
            if (spins) Play("0: { right: { turn: [160 0 0] in: 12 } }");
            world.Step(6);
            Grip(false);
            bottle.Rigidbody.SetPose(Place("GearTable").Parent.ToWorldPoint(new(0.9f, 0.79f, -3.3f)), Quaternion.Identity);
            (bottle.Rigidbody.Velocity, bottle.Rigidbody.AngularVelocity) = (Vector3.Zero, Vector3.Zero);
            int cheers = 0;
            for (int i = 0; i < 270; i++)
            {
                world.Step();
                if (cheer.Count > 0) cheers = 1;
            }
            Assert.Equal(spins ? 1 : 0, cheers);
        }
    }

    /// <summary>As in the backpack and out again: there it has no body, and then a new one.</summary>
    private void Stow(PickupableItem item)
    {
        item.PhysicsItem.RemoveRigidbody();
        world.Step(2);
        item.PhysicsItem.RestoreRigidbody();
    }

    [Fact]
    public void TheAnemonePullsInWhenTouchedAndComesOutAgain()
    {
        world.GoTo("Playground/AtTheHats");
        var anemone = Place("SeaBasin").Find("Anemone");
        var arms = anemone.Get<SkinnedMeshRenderer>();
        var above = anemone.Position + new Vector3(0, 0.5f, 0);
        Reach(above);
        Assert.Equal(0f, arms.BlendShapeWeight(0), 1f);
        Reach(anemone.Position + new Vector3(0, 0.12f, 0));
        world.Step(60);
        Assert.Equal(100f, arms.BlendShapeWeight(0), 1f);
        Reach(above);
        world.Step(90);
        Assert.Equal(100f, arms.BlendShapeWeight(0), 1f);
        world.Step(360);
        Assert.Equal(0f, arms.BlendShapeWeight(0), 1f);
    }

    [Fact]
    public void ThePuddingSinksUnderAHandWithItsCherryAndWobbles()
    {
        world.GoTo("Playground/AtTheChimes");
        var pudding = Place("Pudding");
        var (soft, top) = (pudding.Find("Soft"), pudding.Find("Top"));
        world.Step(90);
        Assert.True(top.Get<AttachPoint>().IsAttached);
        var above = pudding.Position + new Vector3(0, 0.5f, 0);
        Reach(above);
        world.Step(200);
        float stands = soft.LocalScale.y, height = top.Position.y;
        Reach(pudding.Position + new Vector3(0, 0.06f, 0));
        world.Step(20);
        Assert.True(soft.LocalScale.y < stands - 0.2f && top.Position.y < height - 0.03f);

        Reach(above);
        float least = 1f, most = 0f;
        for (int i = 0; i < 60; i++)
        {
            world.Step();
            (least, most) = (MathF.Min(least, soft.LocalScale.y), MathF.Max(most, soft.LocalScale.y));
        }
        Assert.True(most > least + 0.02f);
        world.Step(300);
        Assert.Equal(stands, soft.LocalScale.y, 0.01f);
        Assert.True(top.Get<AttachPoint>().IsAttached);
    }

    [Fact]
    public void TheHornHonksOnceForEachPress()
    {
        world.GoTo("Playground/AtTheGears");
        var horn = Place("AirHorn");
        int honks = 0;
        horn.Get<ICaptionTrigger>().OnBeganPlayingCaptionedAudio += (_, _) => honks++;
        for (int i = 0; i < 2; i++)
        {
            var above = horn.Position + new Vector3(0, 0.35f, 0);
            Reach(above);
            Assert.Equal(i, honks);
            Reach(horn.Find("Button").Position + new Vector3(0, -0.015f, -0.02f));
            world.Step(20);
            Assert.Equal(i + 1, honks);
            Reach(above);
        }
        var bubbles = horn.Find("Bubbles").Get<ParticleSystem>();
        Assert.False(bubbles.IsPlaying);

        horn.Get<Body>().IsKinematic = true;
        Assets.Load<SceneObject>("LilyPond/FishTank").Copy(horn.Position - new Vector3(0f, 0.6f, 0f), Quaternion.Identity);
        world.Step(20);
        Reach(horn.Find("Button").Position + new Vector3(0, -0.015f, -0.02f));
        Assert.True(bubbles.IsPlaying);
    }

    [Theory] // metres a second at the take-off, whether the head then falls freely, and whether that was a jump
    [InlineData(2f, true, true)]
    [InlineData(2f, false, false)] // only up on the toes
    [InlineData(.5f, true, true)] // a hop
    [InlineData(.27f, false, false)] // bends over a desk
    public void AJumpIsNotAStretch(float speed, bool falls, bool isJump)
    {
        int jumps = 0;
        new SceneObject("Jumps").Add<PlayerJumpDetector>().OnPlayerFinishedJump += (_, _) => jumps++;
        float height = 1.4f, velocity = 0f;
        for (int i = 0; i < 90; i++)
        {
            // A tenth of a second to push off.
            velocity = i < 9
                ? speed * (i + 1) / 9f
                : falls
                ? MathF.Max(velocity - (9.81f * TestWorld.Frame), -speed)
                : MathF.Max(velocity - (20f * TestWorld.Frame), 0f);
            if (height > 1.4f || i < 9) height += velocity * TestWorld.Frame;
            Play(FormattableString.Invariant($"0: {{ head: {{ at: [0 {height} 0] }} }}"));
            world.Step();
        }
        Assert.Equal(isJump ? 1 : 0, jumps);
    }

    [Fact]
    public void AGlowStickShinesInTheHand()
    {
        world.GoTo("Playground/AtTheChimes");
        var stick = Find<PickupableItem>("LagoonGlowStick");
        var light = stick.GetBelow<Light>();
        Assert.Equal("LagoonGlowStick", stick.WorldItem.Data.Name);
        Assert.False(light.Enabled);
        Take(stick);
        MoveHeld(new(0, 0.3f, 0));
        Assert.True(light.Enabled && light.Intensity > 0.8f);

        var sparks = stick.Transform.Find("Sparks").Get<ParticleSystem>();
        foreach (var (way, scrapes) in new[] { (-0.12f, false), (-0.25f, true), (0.25f, false) }) // over the table, and on it
        {
            MoveHeld(new(0, way, 0));
            world.Run(0.5f);
            Assert.True(sparks.IsPlaying == scrapes, $"{way}: {sparks.IsPlaying}");
        }

        var glow = Emission();
        Grip(false);
        world.Run(0.3f);
        Assert.False(light.Enabled);

        stick.Get<GlowStickController>().SetPower(true, immediate: true); // as one that comes along to another place
        Assert.Equal(glow, Emission());

        Color Emission() => stick.GetBelow<MeshRenderer>().SharedMaterial.GetColor("_EmissionColor");
    }

    [Fact]
    public void OnlyTheStickOpensThePaperFish()
    {
        world.GoTo("Playground/AtTheHats");
        var hook = Place("PinataPost/Hook").Get<AttachPoint>();
        var fish = hook.FirstAttachedItem;
        var brush = Find<PickupableItem>("SunBrush");
        brush.Rigidbody.SetPose(fish.Transform.Position + new Vector3(0, 0.1f, 0), Quaternion.Identity);
        world.Run(0.5f);
        Assert.False(fish == null);

        int sweets = World.Current.Scenes.FindAll<EdibleItem>().Length;
        var stick = Find<PickupableItem>("PinataStick");
        stick.Rigidbody.SetPose(fish.Transform.Position + new Vector3(0, 0.1f, 0), Quaternion.Identity);
        world.Run(0.5f);
        Assert.True(fish == null);
        Assert.Equal(sweets + 7, World.Current.Scenes.FindAll<EdibleItem>().Length);
        world.Run(11f);
        Assert.True(hook.HasChildren);
    }

    [Fact]
    public void WhoWalksOffWithTheStickFindsItOnItsStoolAgain()
    {
        world.GoTo("Playground/AtTheHats");
        var stick = Find<PickupableItem>("PinataStick");
        var place = stick.Transform.Position;
        world.Take(stick);
        world.PointAt(Find<PickupableItem>("Crown").Transform.Position, 60); // off its stool
        world.GoTo("Playground/AtTheGears");
        Assert.False(stick.IsCurrInHand);
        world.GoTo("Playground/AtTheHats");
        world.Run(3f);
        Assert.InRange(Vector3.Distance(stick.Transform.Position, place), 0f, 0.05f);
    }

    [Fact]
    public void WhatStandsStillFeelsABlow()
    {
        Place("Thanks/Balloons").SceneObject.SetActive(true);
        var balloon = Place("Thanks/Balloons/B1/Balloon");
        var leaves = Place("Trees/T1/Leaves");
        var ball = SpawnUtils.SpawnFromTemplate(Assets.Load<PickupableItem>("Playground/BouncyBall"));
        Throw(balloon.Position + new Vector3(0, 0.18f, -0.5f), new(0, 0, 1.5f));
        Assert.True(balloon.Get<SphereCollider>().Enabled); // it only bounces
        Throw(balloon.Position + new Vector3(0, 0.18f, -0.5f), new(0, 0, 6f));
        Assert.False(balloon.Get<SphereCollider>().Enabled);

        Assert.False(leaves.SceneObject.ActiveSelf);
        Throw(leaves.GetAbove<PFXOnHit>().Transform.Position + new Vector3(0, 1f, -0.8f), new(0, 0, 5f));
        Assert.True(leaves.SceneObject.ActiveSelf);

        void Throw(Vector3 from, Vector3 velocity)
        {
            ball.Rigidbody.SetPose(from, Quaternion.Identity);
            ball.Rigidbody.Velocity = velocity;
            world.Run(0.5f);
        }
    }

    [Fact]
    public void WhatIsLeftInTheMiddleStartsAfresh()
    {
        var (whale, mole, ball) = (Place("Whale/Look").Get<ClipPlayer>(), Place("Mole/Mole"), SpawnUtils.SpawnFromTemplate(Assets.Load<PickupableItem>("Playground/BouncyBall")));
        ball.Rigidbody.SetPose(Place("Whale/Hull").Position + new Vector3(0, 1.2f, 0.5f), Quaternion.Identity);
        Place("Mole/Sight").Get<GazeTargetController>().GazeStart(world.Make<GazeHeadController>(at: mole.Position));
        float hill = mole.Position.y;
        world.Run(0.8f);
        Assert.Equal("whalewinces", whale.Clip.Name);
        Assert.True(mole.Position.y > hill + 0.1f);

        EngineObject.DestroyNow(ball.SceneObject);
        world.GoTo("Resort/AtTheRailing");
        world.GoTo("Playground/AtTheLauncher");
        Assert.Equal("whalebobs", whale.Clip.Name);
        Assert.Equal(hill, mole.Position.y, 3);
    }

    [Fact]
    public void OneComesAndGoesWithACrownOn()
    {
        var head = Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().HatAttachPoint;
        var crown = Find<PickupableItem>("Crown").Get<AttachItem>();
        crown.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        crown.ForceAttachTo(head, playEffects: false, mute: true);
        foreach (string zone in (string[])["Square/ToTheBoatyard", "Boatyard/ToTheSquare", "Playground/AtTheLauncher"])
        {
            TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>(zone), instant: false);
            for (int i = 0; i < 400 && (TeleportManager.Instance.IsTeleporting || !Resort.IsOpen); i++) world.Step();
            world.Step(120);
            Assert.Equal("Crown", head.FirstAttachedItem?.Name);
        }
        Assert.Equal("AtTheLauncher", TeleportManager.Instance.CurrentZone.Name);
        Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), static i => i.Name == "Crown"); // the tree has none left
    }

    [Fact]
    public void WigglyKeepsItsTailInTheBackpack()
    {
        world.GoTo("Playground/AtTheChimes");
        var wiggly = Find<FloppyStabilizer>().Transform;
        var tail = wiggly.Find("P4");
        var place = tail.LocalPosition;
        Assert.True(BackpackShoulderZone.LastAwokenShoulderZone.Backpack.TryStowItem(wiggly.Get<WorldItem>())); // over the shoulder, into the closed one
        Play("0: { keys: { B: tap } }");
        world.Run(1.5f);
        Assert.True(wiggly.SceneObject.ActiveInHierarchy);
        Assert.InRange(Vector3.Distance(place, tail.LocalPosition), 0f, 0.05f);

        wiggly.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        wiggly.Position += Vector3.Up * 3f;
        world.Run(2f); // until it has fallen on something
        Assert.True(Vector3.Distance(place, tail.LocalPosition) > 0.02f);
    }

    [Fact]
    public void SmallPleasures()
    {
        var blast = Place("ConfettiPost/Blast").Get<ParticleSystem>();
        world.PointAt(Place("ConfettiPost/Push/Button").Position + new Vector3(0, 0.03f, 0), 200);
        world.HoldButton(true);
        world.Step(30);
        Assert.True(blast.Count > 20);
        world.HoldButton(false);

        world.Run(4f);
        var balloon = Place("FanCrate/Balloons").GetBelow<BreakableItem>();
        balloon.Break();
        Assert.False(balloon.SceneObject.ActiveSelf);

        world.GoTo("Playground/AtTheHats");
        var dandelion = Find<PickupableItem>("Dandelion");
        Take(dandelion);
        MoveHeld(new(0.1f, 0.3f, 0));
        Grip(false);
        world.Run(1f);
        Assert.True(dandelion == null);
        world.Run(5f);
        Assert.Equal("DandelionJar", Find<PickupableItem>("Dandelion").Get<AttachItem>().ParentItem?.Name);
    }

    [Fact]
    public void AStarClosesTheRingTower()
    {
        var tower = Place("RingTower").Get<AttachItem>();
        var (pile, tip) = (tower.GetAttachPoint("Pile"), tower.GetAttachPoint("Tip"));
        var (star, ring) = (Find<PickupableItem>("TowerStar").Get<AttachItem>(), Find<PickupableItem>("LeafRing").Get<AttachItem>());
        Assert.Equal([false, true], pile.AttachedPoints.Select(static p => p.AttachItem.PickupableItem.Enabled));
        Assert.NotNull(star.ForceAttachTo(tip, playEffects: false, mute: true));
        world.Run(0.6f);
        Assert.InRange(pile.Transform.Parent.LocalRotation.EulerAngles.y, 100f, 300f); // all goes round for joy
        Assert.False(star.PickupableItem.Enabled);
        world.Run(1f);
        Assert.True(star.PickupableItem.Enabled);
        Assert.Equal(0.022f + 0.07f, star.Transform.Position.y - tower.Transform.Position.y, 0.004f);
        Assert.Null(ring.ForceAttachTo(pile, playEffects: false, mute: true));
        Assert.DoesNotContain(pile.AttachedPoints, static p => p.AttachItem.PickupableItem.Enabled);

        star.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.NotNull(ring.ForceAttachTo(pile, playEffects: false, mute: true));
    }

    // ---- the guest ----
    private static Transform Place(string way) => World.Current.Scenes.Active.Roots[0].Transform.Find("Playground/Near/" + way);
    private static HandController Hand => Rig.Hands[1];
    private static Transform PlaySpace => Rig.Origin;

    private void Take(PickupableItem item)
    {
        Reach(item.PhysicsItem.Middle);
        Grip(true);
        Assert.True(item.IsCurrInHand, $"{item.Name} was not taken");
    }

    /// <summary>The middle of the grip goes there.</summary>
    private void Reach(Vector3 place) => ReachFor(place, frames: 30);

    private void ReachFor(Vector3 place, int frames) => MoveHeld(place - Hand.InteractionHandController.GetGrabPointPos(), frames);

    private void MoveHeld(Vector3 way, int frames = 40, bool letsGo = false)
    {
        var to = PlaySpace.ToLocalPoint(Hand.Transform.Position + way);
        Play(FormattableString.Invariant($"0: {{ right: {{ at: [{to.x} {to.y} {to.z}] in: {frames} }} }}"));
        if (letsGo)
        {
            world.Step(frames - 1);
            Grip(false);
        }
        else world.Step(frames + 4);
    }

    private void Grip(bool closed)
    {
        Play($"0: {{ right: {{ grip: {(closed ? "down" : "up")} }} }}");
        world.Step(5);
    }

    private static Vector3 Bowl => Place("CatchBowl").Position;
}
