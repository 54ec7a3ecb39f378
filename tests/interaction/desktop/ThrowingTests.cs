/*
 * Plays scripted mouse and stick input against whole scenes and checks where thrown, dropped,
 * caught or picked up things end up. Each test opens a scene, lets it run briefly so that things
 * settle, looks up its objects by name and then acts through the test world: take, point, flick,
 * press or put down. Time advances only through calls such as Run and Step, so an assertion sees
 * the state that the last of them left. Positions are mostly worked out from the rig or the eyes,
 * which keeps the checks independent of where a scene places the guest.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>By mouse: how things get to where they lie, hang or swim out of an arm's easy reach.</summary>
public sealed class ThrowingTests : IDisposable
{
    /// <summary>
    /// xUnit builds a new instance of the class for each fact and each row of a theory, so every
    /// case starts with its own world and Dispose ends it before the next.
    /// </summary>
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("Low", "mouse: { push: [0 160] in: 10 }")]
    [InlineData("Low", "mouse: { push: [-120 110] in: 10 }")] // aslant
    [InlineData("High", "mouse: { push: [0 160] in: 10 }")] // 4 m up
    [InlineData("High", "mouse: { push: [0 160] in: 10 }", 60f)]
    [InlineData("Middle", "mouse: { push: [0 70] in: 10 }")] // weakly
    [InlineData("Low", "pad: { rightStickY: 1 }")]
    public void AFlickHitsWhatThePlayerPointedAt(string gong, string flick, float displayRate = 90f)
    {
        Resort.Open("Summit/AtTheClimbingWall");
        world.DisplayRate = displayRate;
        world.Run(0.5f);
        var flag = Find<FloatingTargets>("Cliff").Transform.Find(gong).Find("Flag").SceneObject;
        // The flag must start hidden, or the last assertion would pass without a hit.
        Assert.False(flag.ActiveSelf);
        var (thing, target) = (Find<GrabbableItem>("Scoop"), flag.Transform.Parent.Position);
        world.Take(thing);
        world.PointAt(target, 130);
        var eyes = Rig.HMDCamera.Transform;
        // In eye space the y of a unit vector tells how high something is seen. With the target at
        // 0.2, the held item must be at 0.1 or lower, so that it doesn't cover what is aimed at.
        AssertIsBelowTarget(thing.Transform);
        // One script serves the mouse and the pad rows: the flick begins at 0, and at 12 the
        // button goes up and the stick returns to zero, whichever of them was used.
        Play($"0: {{ {flick} }} 12: {{ mouse: {{ left: up }} pad: {{ rightStickY: 0 }} }}");
        world.Run(0.3f);
        // The item has left the hand by now, so the hand itself is measured: it must not swing up
        // into view after the throw.
        AssertIsBelowTarget(Rig.Hands[1].Transform);
        world.Run(0.9f);
        Assert.True(flag.ActiveSelf);

        // Hides nothing of it.
        void AssertIsBelowTarget(Transform held) =>
            Assert.InRange(eyes.ToLocalPoint(held.Position).Normalized.y, -1f, eyes.ToLocalPoint(target).Normalized.y - 0.1f);
    }

    [Theory]
    [InlineData(0f, 1.7f, -2.6f, true)] // at the guest
    [InlineData(0f, 1.7f, 2.6f, false)]
    [InlineData(0f, -1f, 0f, false)] // off a shelf, say
    public void APressCatchesWhatFliesAtTheGuest(float x, float y, float z, bool isCaught)
    {
        Resort.Open("Resort");
        world.Run(0.5f);
        var ball = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Playground/BouncyBall"), Rig.Origin.ToWorldPoint(new(-0.25f, 1.3f, 1.3f)));
        // Velocity is relative to the rig. At -2.6 the ball covers the 1.3 ahead of the guest in
        // about half a second; the opposite sign carries it away, and the third row only lets it
        // fall.
        ball.Get<Body>().Velocity = Rig.Origin.ToWorldVector(new(x, y, z));
        // The ball is already in flight when the button goes down, so the press has to pick out a
        // moving thing.
        world.Step(8);
        world.HoldButton(true);
        world.Step(25);
        Assert.Equal(isCaught, Rig.Hands[1].InteractionHandController.CurrGrabbedItem == ball.Get<GrabbableItem>());
    }

    [Theory]
    [InlineData("BallPopper", "BallPopper")] // a step away
    [InlineData("SunHat", "BouncyBall")] // on the head of who has thrown the ball
    public void APressTakesWhatIsUnderThePointerAndNotTheBallThatFliesPast(string pointedAt, string taken)
    {
        Resort.Open("Resort");
        world.Run(0.5f);
        var place = MousePlayer.MiddleOf(Find<PickupableItem>(pointedAt));
        world.PointAt(place, 110);
        var eyes = Rig.HMDCamera.Transform.Position;
        var way = (place - eyes).Normalized;
        // The ball starts 1.3 along the line of sight and 0.15 above it, close to the pointer but
        // not on it.
        var ball = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Playground/BouncyBall"), eyes + (way * 1.3f) + (Vector3.Up * 0.15f));
        // Dropping the height from the direction before normalizing keeps the level speed at 2.6,
        // however steeply the guest looks up or down.
        ball.Get<Body>().Velocity = (MathUtils.SetY(way, 0f).Normalized * -2.6f) + (Vector3.Up * 1.7f);
        world.Step(8);
        world.HoldButton(true);
        world.Run(1f);
        Assert.Equal(taken, Rig.Hands[1].InteractionHandController.CurrGrabbedItem?.Name);
    }

    [Fact]
    public void AFlickAtABasketThrowsIntoIt()
    {
        Resort.Open("Resort/InTheCorner");
        world.Run(4f); // until the host is there
        var goal = Assets.Load<GoalData>("Goals/IntoTheBasket");
        Assert.False(goal.IsComplete);
        world.FlickAt(Find<PickupableItem>("Lemon-4"), Find<MatchHeadHeight>("HighBasket").Transform.Find("Basket").ToWorldPoint(new(0f, 0.12f, 0f)));
        world.Run(2f);
        Assert.True(goal.IsComplete);
    }

    [Fact]
    public void ABallLetGoOverASingingMushroomBouncesOnIt()
    {
        Resort.Open("Forest/InTheMushroomRing");
        world.Run(0.7f);
        // The aim point lies 0.54 above the mushroom's own position and later serves as the lowest
        // height at which a bounce counts.
        var (ball, cap) = (Find<PickupableItem>("Ball1"), Find<MushroomBounce>("5").Transform.Position + (Vector3.Up * 0.54f));
        world.Take(ball);
        world.PointAt(cap, 130);
        // Letting go without a push makes the ball drop rather than fly off.
        Play("0: { mouse: { left: up } }");
        int bounces = 0;
        for (float before = 0f, i = 0; i < 120; i++)
        {
            world.Step(1);
            float speed = ball.Rigidbody.Velocity.y;
            // A bounce is a turn from falling to rising between two steps: -3 then 2 counts, -0.5
            // then 0.2 doesn't. The height check leaves out bounces off the ground beside the
            // mushroom.
            if (before < -1f && speed > 0f && ball.Transform.Position.y > cap.y) bounces++;
            before = speed;
        }
        Assert.True(bounces > 0);
    }

    [Fact]
    public void APaperPlaneFliesThroughTheRingThatOnePointedAt()
    {
        Resort.Open("DiveSite/AtThePlanes");
        world.Run(0.5f);
        var ring = Find<FloatingTargets>("Hoops").Transform.Find("Near");
        world.FlickAt(Find<PickupableItem>("PaperPlane"), ring.Find("Ring").Position);
        // Nothing runs after the flick, so the flight through the ring has to happen within
        // FlickAt.
        Assert.True(ring.Find("Flag").SceneObject.ActiveInHierarchy);
    }

    [Theory]
    [InlineData(-28)]
    [InlineData(28)]
    public void APaperPlaneFlickedAsideFliesThere(int push)
    {
        Resort.Open("DiveSite/AtThePlanes");
        world.Run(0.5f);
        var (plane, eyes) = (Find<PickupableItem>("PaperPlane"), Rig.HMDCamera.Transform);
        world.Take(plane);
        world.PointAt(eyes.ToWorldPoint(new(0f, 0f, 3f)), 80);
        world.PushMouse(new(push, 0f), frames: 4);
        world.HoldButton(false);
        world.Run(0.5f);
        // Multiplying by the sign lets one range serve both sides: pushed by -28 and ending at x =
        // -2, the plane gives 2. The upper bound rejects one that veers off too far.
        Assert.InRange(eyes.ToLocalPoint(plane.Transform.Position).x * MathF.Sign(push), 1f, 4f);
    }

    [Fact]
    public void AKiteRisesWhateverStandsBehindIt()
    {
        Resort.Open("Resort/AtTheGears");
        world.Run(0.5f);
        var kite = Find<KiteController>("Kite");
        world.FlickAt(kite, Find<Transform>("GearBoard").Position + Vector3.Up);
        Assert.True(kite.IsFlying);
    }

    /// <summary>The hand comes down to it faster than most pull.</summary>
    [Fact]
    public void AKiteStaysUpForWhoTakesItsHandleOffTheGroundUntilTheyPull()
    {
        Resort.Open("Resort/AtTheGears");
        world.Run(0.5f);
        var kite = Find<KiteController>("Kite");
        world.FlickAt(kite, Find<Transform>("GearBoard").Position + Vector3.Up);
        var handle = Find<KiteHandle>();
        world.Take(handle);
        world.PutOn(Rig.Origin.ToWorldPoint(new(0.4f, 0f, 0.6f)));
        world.Run(1f);
        var above = Rig.Origin.ToWorldPoint(new(0f, 2.2f, 1.5f));
        // Looking up first makes the hand travel down to the handle on the ground, and that
        // movement must not count as a pull.
        world.PointAt(above, 60);
        world.PointAt(MousePlayer.MiddleOf(handle), 110);
        world.HoldButton(true);
        world.Run(1f);
        Assert.Equal((true, true), (handle.Get<PickupableItem>().IsCurrInHand, kite.IsFlying));

        world.PointAt(above, 60);
        Assert.True(kite.IsFlying);
        // Only this quick push with negative y is the pull that brings the kite down; the look
        // back up before it must leave it flying.
        world.PushMouse(new(0f, -60f), frames: 8);
        Assert.False(kite.IsFlying);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AFlickFlipsTheBottleAndOnlyThatIsRemembered(bool flicks)
    {
        Resort.Open("Resort/AtTheGears");
        world.Run(0.5f);
        var bottle = Find<FlipBottle>("FlipBottle");
        // Read before the bottle is taken, so that the flick aims at where it stood.
        var place = bottle.Transform.Position;
        if (flicks) world.FlickAt(bottle, place);
        else
        {
            world.Take(bottle);
            world.HoldButton(false);
        }
        world.Run(3f);
        // Both rows let go of the bottle, but only the flicked one may be recorded.
        Assert.Equal(flicks, IsDone("BottleFlipped"));
    }

    [Fact]
    public void WhatFliesPastAHostIsNoGiftForHim()
    {
        Resort.Open("Resort");
        world.Run(1f);
        var (lemon, screen) = (Find<PickupableItem>("Lemon"), Find<Transform>("Television").Position);
        world.FlickAt(lemon, screen + (Vector3.Up * 0.8f));
        // Height is left out, so a lemon that has dropped to the floor near the screen passes,
        // while one stopped well short of it fails.
        Assert.InRange(MathUtils.SetY(lemon.Transform.Position - screen, 0f).Length, 0f, 1.3f);
    }

    [Fact]
    public void WhatIsTossedToTheGroundBeforeAHostIsNoGiftForHim()
    {
        Resort.Open("Resort/BesideThePalm");
        world.Run(4f); // until he would like something
        var eyes = Rig.HMDCamera.Transform.Position;
        var (bottle, host) = (Find<PickupableItem>("Lemonade"), Find<Bot>("ThePip").Transform);
        world.Take(bottle);
        // The ray starts 70% of the way from the eyes to the host: from eyes at 1.7 and a host at
        // 0 it begins at 0.51 and looks down for ground. A miss ends the test here, before the
        // point is used.
        Assert.True(Physics.Raycast(Vector3.Lerp(eyes, host.Position, 0.7f), Vector3.Down, out var ground, 3f, LayerSettings.Mask("Default")));
        world.PutOn(ground.Point);
        world.Run(1.5f);
        // Close to ground height means that the bottle lies there and is not in the host's hand.
        Assert.InRange(bottle.Transform.Position.y - ground.Point.y, -0.1f, 0.3f);
    }

    [Fact]
    public void AClickOnAHatInTheSnowStoopsForIt()
    {
        Resort.Open("Summit");
        world.Run(0.5f);
        var hat = Find<PickupableItem>("Hat");
        world.PointAt(hat.Transform.Position + (Vector3.Up * 0.08f), 100);
        world.HoldButton(true);
        world.Run(1.2f);
        Assert.True(hat.IsCurrInHand);
    }

    [Fact]
    public void AnEggGoesIntoTheSpringWhoseWaterOnePointsAt()
    {
        Resort.Open("Geyser");
        world.Run(0.5f);
        var egg = Find<PickupableItem>("Egg2");
        // The name alone may fit other surfaces, so the parent must match too. First throws if
        // there is none.
        var surface = World.Current.Scenes.FindAll<Transform>().First(static t => t.Name == "Surface" && t.Parent.Name == "EggSpring").Position;
        world.Take(egg);
        world.PutOn(surface);
        world.Run(2f);
        Assert.InRange(Vector3.Distance(egg.Transform.Position, surface), 0f, 0.3f);
    }
}
