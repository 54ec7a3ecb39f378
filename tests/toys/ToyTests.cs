/*
 * Tries out the popper, balloons, paddle and gears of the resort, mostly through simulated hands
 * and mouse. The constructor opens the resort, keeps the rig and lets 30 steps pass before each
 * test case. Scripted hand positions are relative to the rig's origin, so tests convert world
 * positions before they write a script. The steps run after each script are chosen to stop at the
 * moment that matters, such as between two presses.
 */
using System.Globalization;
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

public sealed class ToyTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly MasterHMDAndInputController rig;

    public ToyTests()
    {
        Resort.Open("Resort");
        rig = Rig;
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Counts the corks that exist now, not those ever fired, so a total holds only while the
    /// earlier ones are still there.
    /// </summary>
    private int Shots => World.Current.Scenes.FindAll<DestroyAfterTime>().Count(t => t.Name == "CorkBall");

    [Fact]
    public void ThePopperStaysInTheHandAndShootsOncePerPress()
    {
        var popper = Find<PickupableTool>("BallPopper");
        var rack = popper.Get<AttachItem>().ParentPoint;
        var hand = rig.Hands[1].InteractionHandController;
        var at = rig.Origin.ToLocalPoint(popper.Transform.Position);
        // The hand starts beside the popper, grips at step 20, lifts it from 30 to 60 and opens at
        // 65. The 80 steps below cover all of it.
        Play($$"""
            0: { right: { at: [{{at.x}} {{at.y + 0.12f}} {{at.z - 0.06f}}] } }
            20: { right: { grip: down } }
            30: { right: { at: [{{at.x}} 1.4 {{at.z - 0.3f}}] in: 30 } }
            65: { right: { grip: up } }
            """);
        world.Step(80);
        Assert.Same(popper, hand.CurrGrabbedItem);
        // The grip that picks it up must not fire, and opening the hand must not drop it.
        Assert.Equal(0, Shots);

        Play("5: { right: { grip: down } } 25: { right: { grip: up } } 35: { right: { grip: tap } }");
        // Stops at step 20, while the press of step 5 is still held: one shot, so it comes with
        // the press and holding doesn't repeat it. The tap at 35 adds the second.
        world.Step(20);
        Assert.Equal(1, Shots);
        world.Step(25);
        Assert.Equal(2, Shots);
        Assert.Same(popper, hand.CurrGrabbedItem);

        // Where it can't be put away, the hand gets rid of it all the same.
        rack.SceneObject.SetActive(false);
        // The same press and release that only fired before must now empty the hand, as the rack
        // is gone.
        Play("0: { right: { grip: down } } 5: { right: { grip: up } }");
        world.Step(10);
        Assert.Null(hand.CurrGrabbedItem);
    }

    [Theory] // metres ahead of the guest: a hand that comes from afar is fast
    [InlineData(0.8f, false)]
    [InlineData(1.9f, true)]
    public void ATiedBalloonBouncesUnderAHandAndPopsInABurstOfConfetti(float ahead, bool pops)
    {
        var post = Assets.Load<SceneObject>("Playground/TiedBalloon").Copy(rig.Origin.ToWorldPoint(new(0.3f, 0f, ahead)), Quaternion.Identity);
        var (balloon, confetti) = (post.GetBelow<StationaryBalloon>(), post.GetBelow<ParticleSystem>());
        world.Click(confetti);
        Assert.True(balloon.Get<ClipPlayer>().IsPlaying);
        // A bounce leaves the collider on; a pop turns it off and must show confetti at nearly
        // full size, not shrunk with the balloon.
        Assert.Equal((!pops, pops), (balloon.Get<SphereCollider>().Enabled, confetti.Count > 0 && confetti.Transform.WorldScale.x > 0.9f));
    }

    [Fact]
    public void ThePopperShootsAtEachClickAndNotWhenTheOtherHandTakesOver()
    {
        var popper = Find<PickupableTool>("BallPopper");
        // Taken off its rack and set down in front of the guest, so the mouse can reach it.
        popper.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        popper.Rigidbody.SetPose(rig.Origin.ToWorldPoint(new(0.1f, 0.9f, 0.5f)), Quaternion.Identity);
        world.Run(1f);
        world.Take(popper);
        // Releases the button that took the popper, so the first click below counts as a new
        // press.
        world.HoldButton(false);
        world.PointAt(rig.Origin.ToWorldPoint(new(0.1f, 2f, 4f)), 60);
        ClickTwice(MouseControl.Left);
        Assert.Equal(2, Shots);
        // Clicks of the other hand must leave the count at 2, and the popper must still answer to
        // the left button afterwards.
        ClickTwice(MouseControl.Right);
        Assert.Equal(2, Shots);
        ClickTwice(MouseControl.Left);
        Assert.Equal(4, Shots);

        void ClickTwice(MouseControl button)
        {
            for (int i = 0; i < 4; i++)
            {
                // Even passes press and odd ones release, five steps each, which makes two full
                // clicks.
                Input.Mouse.Report(button, i % 2 == 0);
                world.Step(5);
            }
        }
    }

    [Fact]
    public void TheBalloonFliesOnceItsCordIsAllTheWayDown()
    {
        world.GoTo("Playground/InTheBalloon");
        var cord = Find<HotAirBalloonController>().GetBelow<GrabbableSlider>();
        // Half way down isn't enough: two seconds later the guest must still be in the resort.
        cord.SetNormalizedAxisValue(0.5f);
        world.Run(2f);
        Assert.Equal("Resort", World.Current.Scenes.Active.Name);
        cord.LockLower();
        world.Run(4f);
        Assert.Equal("Overlook", World.Current.Scenes.Active.Name);
        // The lower end of the cord is 1 on its axis, and it must still be there after the
        // journey.
        Assert.Equal(1f, cord.NormalizedAxisValue);
    }

    [Fact]
    public void HitsInARowAreCounted()
    {
        var paddle = Find<PickupableItem>("Paddle");
        var ball = Find<Body>("PaddleBall");
        // The counter may be hidden until there is something to count, so inactive texts are
        // searched too. Its parent tells it from other texts.
        var counter = World.Current.Scenes.FindAll<Engine.Text>(includeInactive: true).First(t => t.Transform.Parent == paddle.Transform);
        var at = rig.Origin.ToLocalPoint(paddle.Transform.ToWorldPoint(new Vector3(0f, 0f, -0.1f)));
        Play($$"""
            0: { right: { at: [{{at.x}} {{at.y + 0.05f}} {{at.z - 0.05f}}] turn: 0 } }
            20: { right: { grip: down } }
            30: { right: { at: [{{at.x}} 1.4 {{at.z - 0.3f}}] in: 30 } }
            """);
        world.Step(75);
        Assert.True(paddle.IsCurrInHand);

        // Let fall from rest 0.25 m above the paddle, so the hits come from bouncing and not from
        // a throw.
        ball.Position = paddle.Transform.ToWorldPoint(new Vector3(0f, 0.25f, 0.05f));
        ball.Velocity = Vector3.Zero;
        world.Step(80);
        // A range, as the exact number of bounces isn't the point; at least 2 shows that counting
        // goes on after the first.
        Assert.InRange(int.Parse(counter.Value, CultureInfo.InvariantCulture), 2, 6);

        world.GoTo("Market/AtTheScales");
        world.Run(0.5f);
        Assert.True(ball.IsActive);
        // The ball must come along when the guest moves with the paddle in hand, and not stay
        // behind in the old place.
        Assert.InRange(Vector3.Distance(ball.Position, paddle.Transform.Position), 0f, 0.5f);
    }

    [Fact]
    public void InARingOfGearsEachTurnsOnce()
    {
        // Written before the first load, since the gears are made from this template.
        world.WriteContent("Ring/gears.templates", "Gear: { GearController: { pivot: . } }");
        GearController[] gears = [.. Enumerable.Range(0, 4).Select(static _ => Assets.Load<GearController>("Ring/Gear").Copy())];
        int[] turns = new int[4];
        for (int i = 0; i < 4; i++)
        {
            // Each handler needs its own copy. A for loop has a single variable, so all handlers
            // would otherwise see it as 4, outside the array.
            int gear = i;
            // The remainder closes the ring: gear 3 connects with (3 + 1) % 4 = 0.
            gears[i].ConnectWith(gears[(i + 1) % 4]);
            gears[i].OnTurned += (_, _) => turns[gear]++;
        }
        gears[0].TurnSystem(10f, null, isTracked: true);
        gears[0].TurnSystem(10f, null, isTracked: true);
        // Two turns of the system, so two per gear. In a ring the motion reaches a gear from both
        // sides, and a higher count would mean that it was passed on twice.
        Assert.Equal([2, 2, 2, 2], turns);
    }
}
