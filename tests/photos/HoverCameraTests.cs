/*
 * Checks a placeable camera that stays in the air when let go and feeds the spectator view. The
 * constructor opens the Resort, goes to the fountain and finds the camera; the tests then hold,
 * click or switch it and compare three things: its own power, the view that SpectatorViewManager
 * has chosen, and the external camera that films. Several tests follow the handover between this
 * camera and the ordinary views, since turning one on or leaving it changes what the others show.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Photos;

/// <summary>The camera that hangs in the air over the Square's camera stand.</summary>
public sealed class HoverCameraTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly PlaceableSpectatorCamera camera;

    public HoverCameraTests()
    {
        Resort.Open("Resort");
        world.GoTo("Square/AtTheFountain");
        camera = Find<PlaceableSpectatorCamera>();
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Looked up at each use, as a field initializer would run before the constructor has opened
    /// the Resort.
    /// </summary>
    private static SpectatorViewManager Views => SpectatorViewManager.Instance;
    private static Camera Eye => ExternalCameraController.Instance.Camera;

    [Fact]
    public void ShowsWhoeverLetsGoOfIt()
    {
        world.Take(camera);
        world.Press(Key.E);
        Assert.True(camera.IsPowerOn && Views.ViewActive);
        world.Press(Key.R); // turns its lens to the player
        world.Run(0.5f);
        Assert.True(camera.IsSideScreenFlipped);

        world.HoldButton(false);
        // The camera gets a second to come to rest. From then on it may not move, which shows that
        // it does not fall.
        world.Run(1f);
        var place = camera.Transform.Position;
        world.Run(1f);
        Assert.InRange(Vector3.Distance(place, camera.Transform.Position), 0f, 0.001f);
        var head = Rig.CameraTransform.Position;
        Assert.InRange(Vector3.Angle(camera.Transform.Forward, head - place), 0f, 20f);

        camera.TurnCameraOff(instant: false);
        Assert.False(Views.ViewActive);
    }

    [Fact]
    public void AClickOnItsRedButtonSwitchesItWhereItHangs()
    {
        world.Take(camera);
        world.HoldButton(false);
        world.Run(1f);
        var place = camera.Transform.Position;
        // The first click must switch it on and the second off. The place is compared exactly, so
        // a click may not nudge the camera.
        foreach (bool isOn in (bool[])[true, false])
        {
            world.Click(camera.Transform.ToWorldPoint(new(0f, 0.0675f, 0f)));
            world.Run(0.5f);
            Assert.Equal((isOn, place), (camera.IsPowerOn, camera.Transform.Position));
        }
    }

    [Fact]
    public void ATrackedHandThatClosesAroundTheButtonTakesTheCamera()
    {
        Play("0: { right: { at: [.2 1.2 .4] } }");
        world.Step(10);
        var hand = Rig.Hands[1].InteractionHandController;
        // The button can be grabbed in its own right, but a tracked hand that closes on it must
        // end up holding the whole camera, with the power still off.
        hand.GrabGrabbable(camera.Transform.Find("Power").Get<GrabbableItem>());
        Assert.Equal((false, camera.Get<GrabbableItem>()), (camera.IsPowerOn, hand.CurrGrabbedItem));
    }

    [Fact]
    public void BroughtToTheFaceItShowsItsScreen()
    {
        world.Take(camera);
        world.Press(Key.E);
        world.Run(0.5f);
        // The key stays down during the run, which holds the camera at the face. In viewport
        // coordinates 0.5 is the middle, so the screen has to be close to the centre of the view.
        Input.Keys.Report(Key.Space, true);
        world.Run(1.5f);
        var seen = Rig.HMDCamera.WorldToViewport(camera.Screen.Position);
        Assert.InRange(seen.x, 0.4f, 0.6f);
        Assert.InRange(seen.y, 0.35f, 0.65f);

        Input.Keys.Report(Key.Space, false);
        world.Step(15); // let go on its way back, it stays in the air
        world.HoldButton(false);
        var place = camera.Transform.Position;
        world.Run(1f);
        // The limit is wider than in ShowsWhoeverLetsGoOfIt because the place is read at once
        // after letting go, with no time to settle.
        Assert.InRange(Vector3.Distance(place, camera.Transform.Position), 0f, 0.1f);
    }

    [Fact]
    public void ItsScreenIsOnTheSideAwayFromTheHand()
    {
        camera.TurnCameraOn();
        foreach (var hand in Rig.Hands)
        {
            hand.InteractionHandController.ReGrabGrabbable(camera.Get<PickupableItem>());
            Assert.Equal(hand.Handedness == Handedness.Left ? "Right" : "Left", camera.Screen.Parent.Name);
            // The hand has to be emptied before the next one takes the camera, so that each is
            // checked alone.
            hand.InteractionHandController.TryRelease(applyReleaseForces: false, forced: true);
        }
    }

    [Fact]
    public void WhoLeavesItBehindIsSeenAsBefore()
    {
        // Spectating is on before the camera takes over, so there is a view to fall back to.
        // Leaving must switch off the camera but not the view, which moves to the new zone.
        SpectatorInterfaceController.Instance.SetSpectating(true);
        camera.TurnCameraOn();
        world.GoTo("Square/AtTheKiosk");
        Assert.False(camera.IsPowerOn);
        Assert.True(Views.ViewActive);
        Assert.Equal(TeleportManager.Instance.CurrentZone, Views.CurrentViewPoint.TeleportZone);
    }

    [Fact]
    public void WhoGoesAwayIsSeenThereToo()
    {
        SpectatorInterfaceController.Instance.SetSpectating(true);
        // Here the whole scene changes, not just the zone, and filming must go on from a view
        // point of the new place.
        world.TravelTo("Beach");
        Assert.True(Views.ViewActive && ExternalCameraController.Instance.IsCapturing);
        Assert.Equal(TeleportManager.Instance.CurrentZone, Views.CurrentViewPoint.TeleportZone);
        SpectatorInterfaceController.Instance.SetSpectating(false);
        Assert.False(Views.ViewActive);
    }

    [Fact]
    public void SeesThroughTheLensOnIt()
    {
        // Differs from the 60 expected at the end, so that the last check proves a reset and not a
        // value that was never touched.
        Views.CameraFOV = 80f;
        camera.TurnCameraOn();
        float before = Eye.FieldOfView;
        var lens = Find<CameraLens>("FisheyeLens");
        lens.Get<AttachItem>().ForceAttachTo(camera.Transform.Find("Barrel/Mount").Get<AttachPoint>(), playEffects: false, mute: true);
        Assert.NotEqual(before, Eye.FieldOfView);
        var effect = ExternalCameraController.Instance.Transform.Find("Fisheye").SceneObject;
        Assert.True(effect.ActiveSelf);

        // Switching off has to take back both things the lens did, the effect and the angle,
        // though the lens stays mounted.
        camera.TurnCameraOff(instant: true);
        Assert.False(effect.ActiveSelf);
        Assert.Equal(before, Eye.FieldOfView);

        camera.SceneObject.SetActive(false);
        camera.SceneObject.SetActive(true); // as after a journey: it hears later than others who films
        camera.TurnCameraOn();
        Assert.NotEqual(before, Eye.FieldOfView);
        Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: true);
        Assert.Equal((false, 60f, 60f), (camera.IsPowerOn, Views.CameraFOV, Eye.FieldOfView)); // the eyes' own angle
    }

    [Fact]
    public void ALensMovesOnlyTheViewThatItIsBefore()
    {
        // Only a lens with an offset can show the mistake; one without would pass whatever
        // happened to the views.
        var lens = World.Current.Scenes.FindAll<CameraLens>().First(static l => l.LensOffset != Vector3.Zero);
        var nearBy = Views.GetViewFromOutside(TeleportManager.Instance.CurrentZone);
        // Both positions are taken before the lens is mounted. After the change of view the offset
        // may neither remain on the camera's view point nor have passed to the other.
        var before = (nearBy.Transform.LocalPosition, camera.GetBelow<SpectatorViewPoint>().Transform.LocalPosition);
        lens.Get<AttachItem>().ForceAttachTo(camera.Transform.Find("Barrel/Mount").Get<AttachPoint>(), playEffects: false, mute: true);
        camera.TurnCameraOn();
        Views.SetViewPoint(nearBy);
        Assert.False(camera.IsPowerOn);
        Assert.Equal(before, (nearBy.Transform.LocalPosition, camera.GetBelow<SpectatorViewPoint>().Transform.LocalPosition));
    }
}
