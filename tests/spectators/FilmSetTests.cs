/*
 * Plays through the filming equipment beside the court: the drone with its remote or gamepad, the
 * film camera with its desk, the key that switches views, and casting to a screen. The constructor
 * opens the sports scene at the cameras. Tests then act through the world's input or call the
 * controllers directly, and read the outcome mostly from Views, which decides whose picture is
 * shown. Many of them travel between zones, because what stays, follows or is given up then is the
 * hard part. Movements and delays need the world to run; where a test checks without a step, the
 * effect must be immediate.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Spectators;

/// <summary>Drone, film camera and desk beside the court.</summary>
public sealed class FilmSetTests : IDisposable
{
    private readonly TestWorld world = new();

    public FilmSetTests()
    {
        Resort.Open("Sports");
        world.GoTo("Spectators/AtTheCameras");
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Looked up at each use rather than kept, so it is the present instance after travelling, too.
    /// </summary>
    private static SpectatorViewManager Views => SpectatorViewManager.Instance;
    private static GamepadPilot Drone => Views.SpectatorDrone;

    /// <summary>
    /// Reports a control for some seconds and lets go. The two steps afterwards let the release be
    /// noticed, so that the next Hold counts as a new press.
    /// </summary>
    private void Hold(PadControl control, float value, float seconds)
    {
        Input.Pad.Report(control, value);
        world.Run(seconds);
        Input.Pad.Report(control, 0f);
        world.Step(2);
    }

    [Fact]
    public void WhoHoldsTheRemoteFliesWithMouseAndKeys()
    {
        var remote = Find<DroneRemote>();
        world.Take(remote);
        Assert.True(Views.ShowingDroneView && remote.IsSteering);
        // Noted before flying, since both change with the drone.
        var (start, ahead) = (Drone.Transform.Position, Drone.Transform.Forward);

        world.HoldKey(Key.W, 1f);
        // Only the way along the old heading counts, not drift to the side.
        Assert.InRange(Vector3.Dot(Drone.Transform.Position - start, ahead), 1.5f, 4f);
        float heading = Drone.Transform.EulerAngles.y;
        Input.RightHand.Controls.Report(HandControl.StickX, 1f); // as with a headset
        world.Run(1f);
        Input.RightHand.Controls.Report(HandControl.StickX, 0f);
        // Normalized because yaw wraps round: from 350 to 50 degrees the plain difference is -300,
        // the turn 60.
        Assert.InRange(MathF.Abs(AngleUtils.NormalizedAngle(Drone.Transform.EulerAngles.y - heading)), 50f, 80f);
        world.Press(Key.E);
        Assert.Single(World.Current.Scenes.FindAll<PickupableItem>(), static i => i.WorldItem.Data.Name == "DroneBall");

        Views.ToggleSpectatorDrone();
        Assert.False(remote.IsSteering);
        // With the drone out the key dropped a ball; with the drone away the same key calls it
        // back, as long as the remote is held.
        world.Press(Key.E);
        Assert.True(Views.ShowingDroneView && remote.IsSteering, "It has come back.");

        world.HoldButton(false);
        world.Run(1f);
        Assert.True(remote.Get<AttachItem>().HasParent, "It is back in its holder.");
        Assert.True(Views.ShowingDroneView, "It goes on filming.");
        world.GoTo("Sports/OnTheCourt");
        // A drone that the remote has brought out goes when the guest leaves, unlike one that was
        // toggled without it and follows along.
        Assert.False(Views.ViewActive || Views.IsDroneActive);
    }

    [Fact]
    public void WhoFliesOffDoesNotMeetTheirOwnHead()
    {
        Views.ToggleSpectatorDrone(); // as the desk's button does: it films the guest
        world.Take(Find<DroneRemote>());
        Assert.True(LooksAway());
        world.GoTo("Square/AtTheFountain");
        Assert.True(LooksAway());

        // Positive when the drone looks away from the guest's head: 1 m in front of the eyes and
        // looking straight on gives 1, looking back at them gives -1.
        static bool LooksAway() => Vector3.Dot(Drone.Transform.Forward, Drone.Transform.Position - Rig.CameraTransform.Position) > 0.5f;
    }

    [Fact]
    public void AnOnlookerFliesWithAPadThatThePlayerDoesNotNeed()
    {
        Views.ToggleSpectatorDrone();
        var start = Drone.Transform.Position;
        Hold(PadControl.LeftStickY, 1f, 0.5f);
        // Until the pad is declared free its sticks belong to the player, and the drone must
        // ignore them.
        Assert.False(Drone.Moved, "The player plays with it.");

        Drone.IsPadFree = true;
        world.Step();
        Hold(PadControl.RightBumper, 1f, 1f);
        Assert.InRange(Drone.Transform.Position.y - start.y, 0.5f, 3f);
        Hold(PadControl.LeftStickX, 1f, 12f);
        // Twelve seconds against the limit of its range: level distance from the zone ends between
        // 11 and 29 m. Height is taken out, as the bumper has just raised the drone.
        Assert.Equal(20f, Vector3.Distance(MathUtils.SetY(Drone.Transform.Position, 0f), MathUtils.SetY(TeleportManager.Instance.CurrentZone.Position, 0f)), 9f);

        Hold(PadControl.Action2, 1f, 0.05f);
        // This button puts the drone back, so that it counts as not moved.
        Assert.False(Drone.Moved);

        Hold(PadControl.Action4, 1f, 0.05f);
        Assert.Equal("AtTheCameras", Views.CurrentViewPoint.Transform.Parent.Name);
        Hold(PadControl.LeftStickX, 1f, 0.5f);
        // The drone can be flown even while a fixed view is shown.
        Assert.True(Drone.Moved);
        Hold(PadControl.Action4, 1f, 0.05f);
        Assert.True(Views.ShowingDroneView);
        Hold(PadControl.Action1, 1f, 0.05f);
        // Sending it away must also give the pad back to the player.
        Assert.False(Views.IsDroneActive || Input.Pad.IsLent);
    }

    [Fact]
    public void TheDroneComesAlongUnlessItIsNearAnyway()
    {
        Views.ToggleSpectatorDrone();
        world.GoTo("Sports/OnTheCourt");
        Assert.InRange(Vector3.Distance(Drone.Transform.Position, TeleportManager.Instance.CurrentZone.Position), 0f, 4f);

        // A nudge and a short wait, so that place is a spot of its own at which the drone has come
        // to rest.
        Drone.Fly(Vector3.Up, 0f, 0.1f);
        world.Run(0.5f);
        var place = Drone.Transform.Position;
        world.GoTo("Spectators/AtTheCameras");
        // The cameras are near the court, so the drone stays where it is; the Square is far, so it
        // follows.
        Assert.InRange(Vector3.Distance(place, Drone.Transform.Position), 0f, 0.1f);
        world.GoTo("Square/AtTheFountain");
        Assert.InRange(Vector3.Distance(Drone.Transform.Position, TeleportManager.Instance.CurrentZone.Position), 0f, 4f);
        Assert.True(Views.ShowingDroneView);
    }

    [Fact]
    public void ADroneThatWasSentAwayShowsNothing()
    {
        Views.ToggleSpectatorDrone();
        var eye = Views.CurrentViewPoint;
        Views.ToggleSpectatorDrone();
        // The view point was taken while the drone was out. Choosing it afterwards must fall back
        // to the player's eyes.
        Views.SetViewPoint(eye);
        Assert.True(Views.ShowingPlayerView);
    }

    [Fact]
    public void ADroneThatNobodyLooksThroughStaysOutUntilTheGuestTravels()
    {
        Views.ToggleSpectatorDrone();
        Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: true);
        Views.EnableShowSpectatorView(false);
        // Neither another view nor switching the picture off sends the drone away.
        Assert.True(Views.IsDroneActive);

        world.GoTo("Square/AtTheFountain");
        SpectatorInterfaceController.Instance.SetSpectating(true);
        // The drone's view returns with the picture, and the drone has come along to the new zone.
        Assert.True(Views.ShowingDroneView);
        Assert.InRange(Vector3.Distance(Drone.Transform.Position, TeleportManager.Instance.CurrentZone.Position), 0f, 4f);

        Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: true);
        world.TravelTo("Beach");
        // Travelling to another place while the player's own view is shown does end it.
        Assert.False(Views.IsDroneActive);
    }

    [Fact]
    public void WhoIsSeenFromOutsideIsInThePictureAtOnce()
    {
        world.GoTo("Sports/OnTheLawn"); // no spot to be seen from is set up there
        SpectatorInterfaceController.Instance.SetSpectating(true);
        var eye = Views.CurrentViewPoint.Transform;
        // No step has run since spectating began, so the view must already be aimed when it is
        // chosen, not turn there later.
        Assert.InRange(Vector3.Angle(eye.Forward, Rig.CameraTransform.Position - eye.Position), 0f, 10f);
    }

    [Fact]
    public void TheCameraFilmsAsLongAsItIsThere()
    {
        var (desk, camera) = (Find<FilmDesk>(), Find<SpectatorCameraController>());
        float before = Views.CameraFOV;
        var mark = desk.Transform.Parent.Find("Mark");
        camera.JumpTo(mark.Position, mark.Rotation);
        world.Run(1f);
        var lens = camera.GetBelow<SpectatorViewPoint>();
        // The place given to JumpTo is that of the lens, not of the camera's body.
        Assert.InRange(Vector3.Distance(mark.Position, lens.Transform.Position), 0f, 0.01f);
        Assert.Equal(lens, Views.CurrentViewPoint);
        Assert.Equal(SpectatorCameraController.DefaultFieldOfView, Views.CameraFOV);
        // An up vector of -0.9 means that the hinge has turned by more than 150 degrees.
        Assert.True(camera.Transform.Find("Hinge").Up.y < -0.9f, "Its screen has swung round to the player.");

        world.GoTo("Square/AtTheFountain");
        world.Run(1f);
        Assert.NotEqual(lens, Views.CurrentViewPoint);
        // Leaving the zone gives up both the view and the camera's field of view, and the earlier
        // angle returns.
        Assert.Equal(before, Views.CameraFOV);
    }

    [Fact]
    public void ItsSlidersShowWhatIsSetFromTheFirstVisitOn()
    {
        var near = Find<FilmDesk>().Transform.Find("Plate/Zoom").Get<GrabbableSlider>();
        foreach (float angle in (float[])[24f, 100f])
        {
            // The slider runs against the angle: 100 degrees is 0, 62 is 0.5 and 24 is 1. The
            // second round checks it after a journey, when it must show the angle set before.
            Assert.Equal((100f - SpectatorCameraController.FOV) / 76f, near.NormalizedAxisValue, 0.01f);
            // A click sends the slider to an end, first to 24 and then to 100.
            world.Click(near);
            world.Run(1f);
            Assert.Equal(angle, SpectatorCameraController.FOV, 0.5f);
            world.GoTo("Square/AtTheFountain");
            world.GoTo("Spectators/AtTheCameras");
        }
    }

    [Fact]
    public void TheCameraLeavesItsAngleToWhoTookOver()
    {
        var camera = Find<SpectatorCameraController>();
        Views.CameraFOV = 80f;
        camera.JumpTo(camera.Transform.Position, Quaternion.Identity);
        Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: true);
        float eyes = Views.CameraFOV;
        Assert.NotEqual(SpectatorCameraController.DefaultFieldOfView, eyes);
        // The camera no longer has the picture, so switching it off must not bring back an angle
        // of its own.
        camera.SceneObject.SetActive(false);
        Assert.Equal(eyes, Views.CameraFOV);
    }

    [Fact]
    public void ACameraThatWasLeftElsewhereComesWhenItIsCalled()
    {
        var (desk, camera) = (Find<FilmDesk>(), Find<SpectatorCameraController>());
        var mark = desk.Transform.Parent.Find("Mark");
        var eyes = Rig.CameraTransform;
        camera.JumpTo(eyes.Position + (eyes.Forward * 0.6f), mark.Rotation); // within reach
        world.Run(0.5f);
        world.Take(camera);
        // It travels in the hand and is let go in the Square, where it stays switched on.
        world.GoTo("Square/AtTheFountain");
        world.HoldButton(false);
        world.Run(0.5f);
        Assert.True(camera.IsActive && !camera.IsGrabbed);

        world.GoTo("Spectators/AtTheCameras");
        Assert.False(Views.ViewActive, "Nobody has called it yet.");
        camera.JumpTo(mark.Position, mark.Rotation);
        // A call fetches it from the other zone and gives it the picture at once, without a step
        // in between.
        Assert.True(camera.IsActive && Views.CurrentViewPoint == camera.GetBelow<SpectatorViewPoint>());
        Assert.InRange(Vector3.Distance(mark.Position, Views.CurrentViewPoint.Transform.Position), 0f, 0.01f);
    }

    [Fact]
    public void ItsScreenComesBeforeTheEyes()
    {
        var camera = Find<SpectatorCameraController>();
        var eyes = Rig.CameraTransform;
        camera.JumpTo(eyes.Position + (eyes.Forward * 0.6f), Find<FilmDesk>().Transform.Parent.Find("Mark").Rotation);
        world.Run(0.5f);
        world.Take(camera);
        // Holding the key brings the screen in line with the gaze, within 5 degrees.
        world.HoldKey(Key.Space, 1.5f);
        Assert.InRange(Vector3.Angle(eyes.Forward, camera.Screen.Position - eyes.Position), 0f, 5f);
        world.HoldButton(false);
    }

    [Fact]
    public void TheCameraDoesNotVanishIntoTheBackpack()
    {
        var (desk, camera) = (Find<FilmDesk>(), Find<SpectatorCameraController>());
        var mark = desk.Transform.Parent.Find("Mark");
        camera.JumpTo(mark.Position, mark.Rotation);
        // The backpack must refuse it, since a stowed camera would stop filming.
        Assert.False(BackpackShoulderZone.LastAwokenShoulderZone.Backpack.TryStowItem(camera.Get<WorldItem>()));
        Assert.True(camera.IsActive);
    }

    [Fact]
    public void AKeyShowsOneViewAfterTheOtherAndThenNone()
    {
        var seen = new List<string>();
        for (int i = 0; i < 3; i++)
        {
            world.Press(Key.V);
            // Whether there is a picture at all is asked first, so "none" doesn't depend on the
            // view point that is set.
            seen.Add(!Views.ViewActive ? "none" : Views.ShowingPlayerView ? "own eyes" : "from outside");
        }
        Assert.Equal(["from outside", "own eyes", "none"], seen);
    }

    [Fact]
    public void ScreensTuneInAfterAWhileAndWhoeverChangesTheirMindWins()
    {
        var casting = MRCCastingManager.Instance;
        int changes = 0;
        casting.IsCastingDidChange += _ => changes++;
        casting.StartCasting();
        casting.StopCasting();
        world.Run(3f);
        // Casting starts with a delay. Stopping within it cancels the start, and listeners hear of
        // neither.
        Assert.Equal((0, false), (changes, casting.IsCasting));

        casting.CastingResolution = new(1280f, 720f);
        casting.StartCasting();
        world.Run(2.5f);
        Assert.True(casting.IsCasting);
        casting.CastingResolution = new(640f, 360f); // not before the next cast
        // While a cast runs, both texture and property keep the size with which it began.
        Assert.Equal((1280, 1280f), (casting.CastingRenderTexture.Width, casting.CastingResolution.x));
        casting.StopCasting();
        world.Run(2.5f);
        // Two changes in all, one on and one off, and the texture is gone with the cast.
        Assert.Equal((2, null), (changes, casting.CastingRenderTexture));
    }
}
