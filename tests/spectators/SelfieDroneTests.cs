/*
 * Tests the flying camera through a whole visit: taken from its stand, let go in the air, carried
 * along when the player changes places, and put back. The constructor opens the resort and goes to
 * the quay where the drone stands, and LetFly does the take-off. The spectator view is checked
 * together with the drone, because it should be active while the drone films and end when
 * spectating stops or the drone is home.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Spectators;

/// <summary>The drone on its stand at the Square's quay.</summary>
public sealed class SelfieDroneTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly SpectatorDroneController drone;

    public SelfieDroneTests()
    {
        Resort.Open("Resort");
        world.GoTo("Square/AtTheQuay");
        drone = Find<SpectatorDroneController>();
    }

    public void Dispose() => world.Dispose();

    private static SpectatorViewManager Views => SpectatorViewManager.Instance;
    private static Transform Head => Rig.CameraTransform;

    /// <summary>Takes it off its stand, and leaves it in the air.</summary>
    private void LetFly()
    {
        world.Take(drone);
        world.PointAt(Head.Position + (Head.Forward * 1.2f), 40);
        world.HoldButton(false);
        world.Run(1f);
    }

    [Fact]
    public void FilmsThePlayerFromWhereItWasLetGo()
    {
        Assert.False(Views.ViewActive);
        LetFly();
        Assert.True(Views.ViewActive && drone.IsListening);
        // The place is taken after LetFly's second in the air, so what remains may only be
        // hovering: 0.03 at most in another second.
        var place = drone.Transform.Position;
        world.Run(1f);
        Assert.InRange(Vector3.Distance(place, drone.Transform.Position), 0f, 0.03f);
        var eye = Views.CurrentViewPoint.Transform;
        Assert.InRange(Vector3.Angle(eye.Forward, Head.Position - eye.Position), 0f, 5f);

        world.Take(drone);
        Assert.True(drone.Get<PickupableItem>().IsCurrInHand);
    }

    [Fact]
    public void OnlyTouchedItFilmsAndComesAlong()
    {
        world.Take(drone);
        // Let go at once, without a move: a mere touch must be enough to start it.
        world.HoldButton(false);
        world.Run(0.5f);
        Assert.True(Views.ViewActive);

        world.GoTo("Stage/OnTheStage");
        Assert.True(Views.ViewActive && !drone.Get<AttachItem>().HasParent);
        Assert.InRange(Vector3.Distance(drone.Transform.Position, Head.Position), 1f, 4f);
        Assert.False(drone.Get<Body>().IsKinematic || drone.Get<Body>().UseGravity);
    }

    [Fact]
    public void FindsHomeFromAfar()
    {
        // Read before the flight, as filming may change the angle; ending it from afar has to give
        // this one back and put the drone away.
        float angle = Views.CameraFOV;
        LetFly();
        world.GoTo("Stage/OnTheStage");
        SpectatorInterfaceController.Instance.SetSpectating(false);
        world.Run(0.5f);
        Assert.Equal((false, angle), (drone.IsActive, Views.CameraFOV));

        world.GoTo("Square/AtTheQuay");
        Assert.True(drone.Get<AttachItem>().HasParent && !Views.ViewActive);
        LetFly();
        Assert.True(Views.ViewActive);
    }

    [Fact]
    public void FliesWhereItsScreenIsHeldOut()
    {
        LetFly();
        var before = drone.Transform.Position;
        world.Take(drone.Monitor);
        Assert.True(drone.Monitor.IsHeld);
        // Holding the screen 2 ahead and 0.8 to the left while E is down makes the drone travel.
        // The last check then wants it at rest a second after the key is released.
        world.PointAt(Head.Position + (Head.Forward * 2f) + (Head.Right * -0.8f), 40);
        world.HoldKey(Key.E, 2f);
        Assert.InRange(Vector3.Distance(before, drone.Transform.Position), 1.2f, 4f);
        world.Run(1f);
        Assert.InRange(drone.Get<Body>().Velocity.Length, 0f, 0.1f);
    }

    [Fact]
    public void ComesAlongUntilItIsToStay()
    {
        LetFly();
        world.GoTo("Stage/OnTheStage");
        Assert.True(drone.IsActive && Views.ViewActive && drone.Monitor.IsActive);
        // Until it is told otherwise, the drone takes up view 0 that the environment keeps for the
        // player's new zone.
        Assert.InRange(
            Vector3.Distance(
                drone.TrackingReferencePoint.Position,
                SpectatorDroneEnvironment.Instance.GetZoneView(TeleportManager.Instance.CurrentZoneData, 0).Transform.Position),
            0f,
            0.1f);

        world.GoTo("Square/AtTheQuay");
        // In manual mode a change of zone must not move it at all, hence the exact comparison.
        drone.SetMode(SpectatorDroneMode.Manual, force: false);
        var place = drone.Transform.Position;
        world.GoTo("Square/AtTheFountain");
        Assert.Equal(place, drone.Transform.Position);
        Assert.True(Views.ViewActive);
    }

    [Fact]
    public void ItsScreenComesAlong()
    {
        LetFly();
        foreach (string zone in new[] { "Square/AtTheFountain", "Resort/AtTheStove", "Stage/OnTheStage", "Square/AtTheFountain" })
        {
            world.Travel(zone);
            world.Run(1f);
            Assert.True(drone.Monitor.IsActive, zone);
            Assert.InRange(Vector3.Distance(drone.Monitor.Transform.Position, Head.Position), 0.3f, 1f);
        }
    }

    [Fact]
    public void KeepsBesideWhatAGameShows()
    {
        LetFly();
        world.GoTo("Sports/AtTheBasket");
        var board = Find<BasketballGameController>().GetBelow<KeptClear>().Transform;
        // Half-way between head and board is the worst place, right in the line of sight.
        // SnapToGoal puts the drone there at once, and it then has to make way by itself.
        drone.SetVantage(Vector3.Lerp(Head.Position, board.Position, 0.5f));
        drone.SnapToGoal();
        Assert.InRange(AwayFromSight(), 0f, 0.1f);
        world.Run(2f);
        Assert.InRange(AwayFromSight(), 0.4f, 1.5f);
        world.Run(1f);
        Assert.InRange(drone.Get<Body>().Velocity.Length, 0f, 0.1f);

        // The cross product with a unit vector gives the distance from the line of sight: 0.5
        // beside it gives 0.5, however far along.
        float AwayFromSight() => Vector3.Cross(drone.TrackingReferencePoint.Position - Head.Position, (board.Position - Head.Position).Normalized).Length;
    }

    [Fact]
    public void ShowsWhatTheHandCameraSeesUntilThatIsPutAway()
    {
        LetFly();
        var (eye, hand) = (ExternalCameraController.Instance, CameraToolManager.Instance.ActiveCameraTool);
        float angle = eye.Camera.FieldOfView;
        hand.IsDeployed = true;
        // The external camera takes over both target and angle from the hand's camera, and returns
        // to the drone's view point with the angle it had.
        Assert.Equal((hand.ExternalCamera.Transform, hand.ExternalCamera.FieldOfView), (eye.Target, eye.Camera.FieldOfView));
        hand.IsDeployed = false;
        Assert.Equal((drone.GetBelow<SpectatorViewPoint>().Transform, angle), (eye.Target, eye.Camera.FieldOfView));
    }

    [Fact]
    public void SleepsOnItsStandAndWhileAnotherCameraFilms()
    {
        LetFly();
        Find<PlaceableSpectatorCamera>().TurnCameraOn();
        Assert.False(drone.Enabled);
        // The view stays active because the other camera now films; the drone itself is back on
        // its stand.
        Assert.True(Views.ViewActive && drone.Get<AttachItem>().HasParent);

        world.Take(drone);
        world.PushMouse(new(6f, 4f), 30); // off its stand
        Assert.True(drone.IsActive);
        world.Run(1f);
        drone.Get<AttachItem>()
            .ForceAttachTo(
                World.Current.Scenes.FindAll<AttachPoint>().Single(static p => p.Transform.Parent.Name == "DroneStand"),
                playEffects: false,
                mute: true);
        Assert.False(drone.Enabled || Views.ViewActive || drone.Monitor.IsActive);
    }
}
