/*
 * Tries the toys at the mushroom ring: a volcano, the balls and the singing mushrooms. The
 * constructor opens the scene and runs it for a second, so things have settled before a test notes
 * a position. Outcomes are read after set spans of time, so the lengths of the runs belong to what
 * is tested.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Forest;

public sealed class ToysTests : IDisposable
{
    private readonly TestWorld world = new();

    public ToysTests()
    {
        Resort.Open("Forest/MushroomRing");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void AVolcanoWantsBoth()
    {
        var volcano = Find<VolcanoDiorama>();
        var (mouth, lava) = (volcano.GetBelow<ParticleImpactZone>(), volcano.GetBelow<ParticleSystem>());
        void Pour(string fluid)
        {
            var drop = new FluidImpactParticleManager.FluidImpactDetails();
            drop.Add(Assets.Load<WorldItemData>($"Forest/{fluid}"), Color.White, 40f);
            mouth.ApplyFluidImpact(drop);
        }

        // Vinegar alone must bring no lava, yet must still count half a second later when the soda
        // arrives. The lava then starts within 0.2 seconds and is gone three seconds on.
        Pour("Vinegar");
        world.Run(seconds: 0.5f);
        Assert.Equal(0, lava.Count);
        Pour("BakingSoda");
        world.Run(seconds: 0.2f);
        Assert.NotEqual(0, lava.Count);
        world.Run(seconds: 3);
        Assert.Equal(0, lava.Count);
    }

    [Theory] // metres from the ring at which it is let go, and whether it comes to lie on its table
    [InlineData(0f, true)]
    [InlineData(7f, false)]
    public void AThrownBallOfTheRingComesHomeUnlessItWasTakenAlong(float away, bool comesHome)
    {
        var ball = Find<PickupableItem>("Ball1");
        var home = ball.Transform.Position;
        TrackedPlayer.Hold(ball);
        // Moved while held, so the release happens at the new spot; the throw is set after
        // LeaveHand and so acts on a free ball.
        ball.Transform.Position += new Vector3(0f, 0f, away);
        ball.LeaveHand();
        ball.Rigidbody.Velocity = new(0f, 2f, 4f);
        world.Run(2f);
        // Without this, a ball that had never left would pass as one that came home.
        Assert.True(Vector3.Distance(home, ball.Transform.Position) > 5f);
        world.Run(13f); // and nothing takes it away from there
        Assert.Equal(comesHome, Vector3.Distance(home, ball.Transform.Position) < 0.1f);
    }

    [Fact]
    public void ABallBouncesOffAMushroomAndMakesItSing()
    {
        var mushroom = Find<MushroomBounce>("4");
        string heard = null;
        mushroom.Get<PlayNoteInPitch>().onNotePlayed += note => heard = note;
        var ball = Assets.Load<WorldItem>("Playground/BouncyBall").Copy(mushroom.Transform.Position + (Vector3.Up * 1.6f), Quaternion.Identity);
        // Long enough to fall and strike, short enough that the ball is still rising when its
        // speed is read.
        world.Run(seconds: 0.6f);
        Assert.Equal("F", heard);
        Assert.True(ball.Get<Body>().Velocity.y > 0.5f);
    }

    [Fact]
    public void AClickMakesAMushroomSing()
    {
        string heard = "";
        foreach (string name in (string[])["5", "6", "2", "8"])
        {
            var mushroom = Find<MushroomBounce>(name);
            // The handlers share one string, so it keeps the order of the clicks: G, A, D and C2.
            // A mushroom that sang twice would show as well.
            mushroom.Get<PlayNoteInPitch>().onNotePlayed += note => heard += note;
            world.Click(mushroom.Transform.Position + (Vector3.Up * 0.54f));
        }
        Assert.Equal("GADC2", heard); // the last two are a step away
    }
}
