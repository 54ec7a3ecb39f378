/*
 * Checks how a snowball behaves by itself: when it can be eaten, how two merge, and what it leaves
 * on a face. Throw spawns each ball in the air with a given velocity, and several tests switch
 * gravity off so that it flies straight. Positions are taken from the guest's eyes, since the face
 * is what gets hit.
 */
using QuillfenVR;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Mountain;

public sealed class SnowballTests : IDisposable
{
    private readonly TestWorld world = new();

    public SnowballTests() => Resort.Open("Overlook");

    public void Dispose() => world.Dispose();

    private static Transform Eyes => Rig.HMDCamera.Transform;

    private static SnowballController Throw(Vector3 from, Vector3 velocity)
    {
        var ball = SpawnUtils.SpawnFromTemplate<SnowballController>(Assets.Load<SceneObject>("Lookout/Snowball"), from);
        ball.PhysicsItem.PrimaryRigidbody.Velocity = velocity;
        return ball;
    }

    [Fact]
    public void NobodyEatsItInFlight()
    {
        var (thrown, still) = (Throw(new(0f, 9f, 0f), new(0f, 3f, 0f)), Throw(new(1f, 9f, 0f), Vector3.Zero));
        still.PhysicsItem.PrimaryRigidbody.UseGravity = false;
        world.Run(0.2f);
        Assert.Equal((false, true), (thrown.Get<EdibleItem>().Enabled, still.Get<EdibleItem>().Enabled));
        // Thrown up at 3, it still does about 1 after 0.2 seconds and almost nothing after 0.3.
        world.Run(0.1f); // at its highest it is slow
        Assert.True(thrown.Get<EdibleItem>().Enabled);
    }

    [Fact]
    public void TwoBecomeOneBetweenTheHandsAndBurstLarge()
    {
        SnowballController[] balls = [Throw(Eyes.Position + (Eyes.Forward * 0.5f), Vector3.Zero), Throw(Eyes.Position + (Eyes.Forward * 0.8f), Vector3.Zero)];
        for (int i = 0; i < 2; i++) Rig.Hands[i].InteractionHandController.GrabGrabbable(balls[i].PickupableItem);
        world.Run(0.5f);
        // The balls were held 0.3 apart; bringing them to 0.08 makes them merge.
        balls[0].PhysicsItem.PrimaryRigidbody.Position = balls[1].PhysicsItem.PrimaryRigidbody.Position + new Vector3(0f, 0.08f, 0f);
        world.Run(0.5f);
        // The merged one survives and the other is destroyed, which counts as false. Either may be
        // the one that stays.
        var one = Assert.Single(balls, static b => b);
        Assert.Equal(1.5f, one.Transform.LocalScale.x, 0.01f);

        Assert.Equal(1.5f, one.WorldItem.CloneFromState().Transform.LocalScale.x, 0.01f); // also the next day
        // It has to leave the hand before it is placed and thrown at the face from 1 away, 0.2
        // seconds at a speed of 5.
        one.PickupableItem.LeaveHand();
        one.PhysicsItem.PrimaryRigidbody.UseGravity = false;
        one.PhysicsItem.PrimaryRigidbody.SetPose(Eyes.Position + Eyes.Forward, Quaternion.Identity);
        one.PhysicsItem.PrimaryRigidbody.Velocity = Eyes.Forward * -5f;
        world.Run(0.5f);
        Assert.False(one);
        Assert.Single(World.Current.Scenes.FindAll<ParticleSystem>(), static p => p.Name == "SnowBlast");
    }

    [Theory]
    [InlineData(1f, 1)]
    [InlineData(-1f, 0)]
    public void OnlyAFaceKeepsSomeOfIt(float side, int expected)
    {
        // The sign turns place and velocity together, so the ball flies at the head both times:
        // from the front with 1, from behind with -1. It bursts in both cases.
        var ball = Throw(Eyes.Position + (Eyes.Forward * side), Eyes.Forward * (side * -3f));
        ball.PhysicsItem.PrimaryRigidbody.UseGravity = false;
        world.Run(0.6f);
        Assert.False(ball);
        Assert.Equal(expected, World.Current.Scenes.FindAll<SnowballFaceSplatController>().Length);
        world.Run(3.2f);
        // Inactive ones are searched too, so a trail merely switched off would fail here.
        Assert.DoesNotContain(World.Current.Scenes.FindAll<Trail>(includeInactive: true), static t => t.Name == "Trail");
    }
}
