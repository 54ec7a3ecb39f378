/*
 * Throws cards and balls and works the balloon finder in a corner of the playground, and checks
 * what sticks, scores or opens. Each test case gets its own world, opened and moved to the cards
 * by the constructor, so cards thrown in one are back for the next. Throws go through the
 * simulated mouse or set the ball's pose and velocity directly. Handlers are attached before the
 * throw, and results are read after time has run.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>Cards, a basket, flying hoops and the balloon finder, in a corner of the playground.</summary>
public sealed class ThrowingCornerTests : IDisposable
{
    private readonly TestWorld world = new();

    public ThrowingCornerTests()
    {
        Resort.Open("Playground");
        world.GoTo("Playground/AtTheCards");
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void AFlickedCardSticksUntilItIsTakenOrItsWallGoes()
    {
        var (card, straw) = (Find<PlayingCard>("Card2"), Find<Transform>("Straw"));
        world.FlickAt(card, straw.ToWorldPoint(new(0f, 1.24f, 0f)));
        Assert.True(card.Stuck);
        Assert.True(Vector3.Distance(card.Transform.Position, straw.ToWorldPoint(new(0f, 1.24f, 0f))) < 0.35f);

        // A grab must free the card at once: no time runs before the next check.
        Rig.Hands[0].InteractionHandController.GrabGrabbable(card.Get<PickupableItem>());
        Assert.False(card.Stuck);

        var other = Find<PlayingCard>("Card3");
        world.FlickAt(other, straw.ToWorldPoint(new(0f, 0.6f, 0f))); // up from below it
        Assert.True(other.Stuck);
        EngineObject.Destroy(straw.SceneObject);
        world.Run(1f);
        // The card must outlive its wall, so its existence is tested before its state. Had it been
        // destroyed along with the straw, the first half would fail.
        Assert.True(other && !other.Stuck);
    }

    [Theory]
    [InlineData("Card2", "Left")]
    [InlineData("Card2", "Middle")]
    [InlineData("Ball1", "Middle")]
    [InlineData("Ball1", "Left")]
    public void WhoThrowsAtAFlyingHoopHitsIt(string thing, string name)
    {
        var hoop = Find<Transform>("Hoops").Find(name).Get<HoopGoal>();
        bool isThrough = false;
        // Attached before the throw, as the ball or card may pass through while FlickAt is still
        // running.
        hoop.OnScored += _ => isThrough = true;
        world.FlickAt(Find<PickupableItem>(thing), hoop.Transform.Position);
        world.Run(1f);
        Assert.True(isThrough);
    }

    /// <summary>
    /// Searched anew at each use, so once a card has flown off the next call gives another.
    /// </summary>
    private static PlayingCard NearestCard => World.Current.Scenes.FindAll<PlayingCard>().MinBy(static c => Vector3.Distance(c.Transform.Position, Rig.HMDCamera.Transform.Position));

    [Fact]
    public void WhoHasThrownAllCardsFindsAnother()
    {
        var straw = Find<Transform>("Straw");
        for (int i = 1; i <= 6; i++)
        {
            world.FlickAt(NearestCard, straw.ToWorldPoint(new(0f, 1.24f, 0f)));
            world.Run(2f);
        }
        // After six throws at the straw a card must still be within reach; the thrown ones stick
        // too far away to count.
        Assert.True(Vector3.Distance(NearestCard.Transform.Position, Rig.HMDCamera.Transform.Position) < 1.5f);
    }

    [Fact]
    public void TheKnobsFindAllPlacesAndTheDiskBringsBalloons()
    {
        var finder = Find<BalloonGPSController>("Finder");
        var face = finder.Transform.Find("Face");
        // Each row names a cover and the position of both knobs, from 0 to 1, that opens it. The
        // cover must be closed first, or its opening would prove nothing.
        foreach (var (cover, across, up) in new[] { ("C1", 0.75f, 0.6f), ("C2", 0.25f, 0.8f), ("C3", 0.4f, 0.2f), ("C4", 0.85f, 0.15f) })
        {
            Assert.True(face.Find(cover).IsActive);
            face.Find("Across").Get<GrabbableHinge>().SetNormalizedAxisValue(across);
            face.Find("Up").Get<GrabbableHinge>().SetNormalizedAxisValue(up);
            // Called directly, so the cover must be gone without any time running.
            finder.CheckCoords();
            Assert.False(face.Find(cover).IsActive);
        }
        Find<FloppyDiskController>("RoutesDisk").GetBelow<AttachPoint>().ForceAttachTo(face.Find("Slot").Get<AttachPoint>(), playEffects: false, mute: true);
        world.Run(0.2f);
        // The balloons are recognised by a component that appears below the finder once the disk
        // is in its slot.
        Assert.True(finder.GetBelow<RandomizeMaterialOnSpawn>() != null);
    }

    [Fact]
    public void WhoTakesAKnobByItsMiddleTurnsItWithACalmHand()
    {
        var knob = Find<BalloonGPSController>("Finder").Transform.Find("Face/Up").Get<GrabbableHinge>();
        var spot = MousePlayer.MiddleOf(knob);
        world.PointAt(spot, 110);
        world.HoldButton(true);
        Assert.True(knob.IsHeld);
        float before = knob.CurrentAxisValue, most = 0f;
        for (int i = 1; i <= 12; i++)
        {
            // Draws the mouse left in steps of 5 mm, 60 mm in all after the twelfth.
            world.PointAt(spot - (Rig.HMDCamera.Transform.Right * (i * 0.005f)), 12);
            // The start value moves along with each pass, so this keeps the largest single jump
            // and not the whole turn.
            most = MathF.Max(most, MathF.Abs(knob.CurrentAxisValue - before));
            before = knob.CurrentAxisValue;
        }
        // The lower bound proves that the knob turns at all, the upper one that it doesn't leap
        // under a calm hand.
        Assert.InRange(most, 1f, 16f);
    }

    [Fact]
    public void BallsThatDropThroughBasketAndHoopsAreCelebrated()
    {
        var (under, ball) = (Find<PickupableItemCollectionZone>("Under"), Find<Transform>("CardCorner").Find("Ball1").Get<PickupableItem>());
        // Inactive ones are included because the confetti is off until someone scores. Of all with
        // that name, the one nearest to the basket is its own.
        var confetti = World.Current.Scenes.FindAll<ParticleSystem>(includeInactive: true)
            .Where(static p => p.Name == "Confetti")
            .MinBy(p => Vector3.Distance(p.Transform.Position, under.Transform.Position));
        // Starts 0.35 m below the zone and, at 5 m/s, has time to pass up through it within the
        // 0.35 s that Send runs.
        Send(new(0f, -0.35f, 0f), Vector3.Up * 5f);
        Assert.False(confetti.IsActive); // up through the ring is no art
        // Let go at rest 0.4 m above; at normal gravity it falls about 0.6 m in the same time, and
        // so through the zone.
        Send(new(0f, 0.4f, 0f), Vector3.Zero);
        Assert.True(confetti.IsActive);

        var hoop = Find<HoopGoal>("Middle");
        // Placed 0.3 m behind the hoop and sent along its axis, the ball covers up to 1.5 m in 0.3
        // s.
        ball.Rigidbody.SetPose(hoop.Transform.Position - (hoop.Transform.Forward * 0.3f), Quaternion.Identity);
        ball.Rigidbody.Velocity = hoop.Transform.Forward * 5f;
        world.Run(0.3f);
        Assert.Single(World.Current.Scenes.FindAll<Engine.Text>(), static t => t.Value == "Nice!");
        world.Run(1.8f);
        // The praise must also vanish again, about two seconds after the throw.
        Assert.DoesNotContain(World.Current.Scenes.FindAll<Engine.Text>(), static t => t.Value == "Nice!");

        void Send(Vector3 from, Vector3 velocity)
        {
            // Sets pose and velocity together, so nothing of the previous flight carries over into
            // this one.
            ball.Rigidbody.SetPose(under.Transform.Position + from, Quaternion.Identity);
            ball.Rigidbody.Velocity = velocity;
            world.Run(0.35f);
        }
    }
}
