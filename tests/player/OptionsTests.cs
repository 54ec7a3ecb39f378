/*
 * Plays the options side of the backpack through mouse and keys in a real scene, then checks the
 * settings, the view and the backpack itself. The constructor points the game at an empty
 * temporary folder, opens the beach and pulls the options out, so a test starts with them in front
 * of the player and one press of B puts them away. Drag and Find do the handling by object name.
 * Dispose closes the world before it clears the settings and removes the folder.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Player;

/// <summary>The options side of the backpack, worked with a mouse.</summary>
public sealed class OptionsTests : IDisposable
{
    /// <summary>
    /// The old folder has to be read here, before the constructor overwrites it, or Dispose would
    /// have nothing to restore.
    /// </summary>
    private readonly string home = Folders.Persistent, folder = Directory.CreateTempSubdirectory("player").FullName;
    private readonly TestWorld world = new();
    private readonly MasterHMDAndInputController rig;

    public OptionsTests()
    {
        Folders.Persistent = folder;
        Settings.DeleteAll();
        ContinueSavedGame.Slot = 0;
        Resort.Open("Beach");
        rig = Rig;
        world.Step(30);
        // Open, away, open: an odd number of presses leaves the backpack out, and its second
        // opening is the one that has the zipper. The tab can then be pulled 0.35 along its own
        // right to reach the options.
        for (int i = 0; i < 3; i++) world.Press(Key.B); // its zipper is there from the second time on
        Drag(Find("Tab"), new Vector3(0f, -0.01f, -0.02f), Find("Tab").Transform.Right * 0.35f);
    }

    public void Dispose()
    {
        world.Dispose();
        Settings.DeleteAll();
        Folders.Persistent = home;
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Looked up anew at each use, so that after a journey to another scene it gives the shoulder
    /// zone that awoke last.
    /// </summary>
    private static BackpackController Backpack => BackpackShoulderZone.LastAwokenShoulderZone.Backpack;
    /// <summary>
    /// Single throws when no control has the name or when two share it, so a renamed control stops
    /// the test here and not in a later assertion.
    /// </summary>
    private static LimitedIndirectGrabbableController Find(string name) => Backpack.AllBelow<LimitedIndirectGrabbableController>().Single(i => i.Name == name);

    /// <summary>Takes something by a spot of its own, and pulls it so far through the world.</summary>
    private void Drag(Component thing, Vector3 spot, Vector3 way)
    {
        // The spot is in the thing's own space and is converted when the drag begins. A switch
        // that has already moved can therefore be gripped with the same numbers.
        var from = thing.Transform.ToWorldPoint(spot);
        world.PointAt(from, 80);
        world.HoldButton(true);
        Assert.True(rig.Hands[1].InteractionHandController.IsGrabbableCurrInHand, $"{thing.Name} is not in the hand");
        // The way is covered in thirty small steps, one frame each, so a pull of 0.12 moves 0.004
        // a frame. The hand then rests at the end for 20 frames before the button is let go.
        for (int i = 1; i <= 30; i++) world.PointAt(from + (way * i / 30f), 1);
        world.PointAt(from + way, 20);
        world.HoldButton(false);
    }

    [Fact]
    public void TheKnobChoosesALanguageAndTheGameRemembersIt()
    {
        Assert.Equal("English", Shown());
        world.PointAt(Find("Knob").Transform.Position, 80);
        world.HoldButton(true);
        // Half of 0.1 is a twentieth of the picture's height for 20 degrees, or 400 degrees for a
        // whole height. The loudness knob below goes by the same measure: a fifth of the height
        // makes 80.
        Input.Mouse.ReportMove(default, new(0.1f * rig.HMDCamera.PixelHeight * 0.5f, 0f)); // 20 degrees, clockwise
        world.Step(10);
        world.HoldButton(false);
        Assert.Equal("ja-JP", Settings.GetText(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY));
        Assert.StartsWith(CaptionManager.Instance.CurrentCultureInfo.NativeName, Shown());

        static string Shown() => Backpack.GetBelow<CaptionSelector>().Transform.Find("Language").Get<Engine.Text>().Value;
    }

    [Fact]
    public void WhoPutsThemAwaySeesWhatTheySawBefore()
    {
        world.Press(Key.B);
        world.Run(1f);
        var camera = rig.HMDCamera.Transform;
        world.PointAt(camera.Position + new Vector3(0f, -2f, 0.5f), 90);
        var before = camera.Forward;
        // The first Escape must turn the view by more than one degree towards the options, and the
        // second must bring it back to within one degree of where it was.
        foreach (bool areOpen in new[] { true, false })
        {
            world.Press(Key.Escape);
            world.Run(1.5f);
            Assert.Equal(areOpen, Vector3.Angle(before, camera.Forward) > 1f);
        }
    }

    [Fact]
    public void WhoAsksForThemOnTheWayHasThemBeforeTheEyesOnArrival()
    {
        world.Press(Key.B);
        // Scene links are passed over because the chosen zone must still be the current one at the
        // end of the test.
        var zone = TeleportManager.Instance.GetReachableZones().First(static z => z.PointType != TeleportZone.TeleportPointTypes.SceneLink);
        TeleportManager.Instance.Teleport(zone, instant: false);
        // Five frames only, so that Escape arrives while the teleport is still under way.
        world.Step(5);
        world.Press(Key.Escape);
        world.Run(3f);
        Assert.Equal(zone, TeleportManager.Instance.CurrentZone);
        Assert.True(Backpack.IsDeployed && !Backpack.IsStuffMode);
        var eyes = rig.HMDCamera.Transform;
        Assert.InRange(Vector3.Angle(eyes.Forward, Backpack.Transform.Position - eyes.Position), 0f, 25f);
    }

    [Fact]
    public void EscapeLeadsToTheOptionsAndOutOfTheGame()
    {
        world.Press(Key.B);
        Assert.False(Backpack.IsDeployed);
        world.Press(Key.Escape);
        Assert.True(Backpack.IsDeployed && !Backpack.IsStuffMode);
        var eyes = rig.HMDCamera.Transform.Position;
        Input.Keys.Report(Key.W, true);
        world.Step(60);
        Assert.InRange(Vector3.Distance(eyes, rig.HMDCamera.Transform.Position), 0f, 0.01f); // not into the backpack

        var before = rig.HMDCamera.Transform.Rotation;
        // Pointing alone must neither turn the view nor quit. Only holding the button down does,
        // which is why quitting is checked before and after it.
        world.PointAt(Backpack.AllBelow<PushableButton>().Single(static b => b.Name == "Quit").Transform.Position, 80);
        Assert.InRange(Quaternion.Angle(before, rig.HMDCamera.Transform.Rotation), 0f, 0.5f); // or the button would get away
        Assert.False(World.Current.IsQuitting);
        world.HoldButton(true);
        world.Run(1f);
        Assert.True(World.Current.IsQuitting);
    }

    [Fact]
    public void WhoLooksAtTheFloorSeesTheOptionsToo()
    {
        world.Press(Key.B);
        // Two picture heights are far more than needed, so the view ends near its lowest. A
        // forward y of -0.8 is about 53 degrees below the horizon.
        Input.Mouse.ReportMove(default, new(0f, -2f * rig.HMDCamera.PixelHeight));
        world.Step(30);
        Assert.InRange(rig.HMDCamera.Transform.Forward.y, -1f, -0.8f);
        world.Press(Key.Escape);
        world.Run(1f);
        AssertButtonsAreInView();
    }

    private void AssertButtonsAreInView()
    {
        foreach (var button in Backpack.AllBelow<PushableButton>())
        {
            // In the picture x and y run from 0 to 1, so an x of 1.1 is off to the right. The
            // depth is checked too, since a point behind the camera can have x and y within range.
            var seen = rig.HMDCamera.WorldToViewport(button.Transform.Position);
            Assert.True(seen.z > 0f && seen.x is > 0f and < 1f && seen.y is > 0f and < 1f, $"{button.Name} is out of the picture");
        }
    }

    [Fact]
    public void BeforeAWallTheyAreInViewToTheLastButton()
    {
        world.Press(Key.B);
        world.TravelTo("Summit");
        world.GoTo("Summit/OnTheWall");
        world.Press(Key.Escape);
        world.Run(1.5f);
        AssertButtonsAreInView();
    }

    [Fact]
    public void AHandThatWasLookedAtGoesBackWithoutPressingAnything()
    {
        world.HoldKey(Key.Q, 1f);
        // The hand needs time to go back after the key is released, and it's on that way that it
        // could brush against the quit button.
        world.Run(1.5f);
        Assert.False(World.Current.IsQuitting);
    }

    [Fact]
    public void ASwitchShowsThePlayerFromOutside()
    {
        Drag(Find("See"), new Vector3(0f, 0f, -0.03f), Vector3.Up * 0.12f);
        var views = SpectatorViewManager.Instance;
        Assert.True(views.ViewActive && ExternalCameraController.Instance.IsCapturing);
        world.Run(1f);
        var view = ExternalCameraController.Instance.Camera.Transform;
        // The outside camera has to face the player within 15 degrees and stand neither too close
        // nor too far off, whichever side it picks.
        Assert.InRange(Vector3.Angle(view.Forward, rig.CameraTransform.Position - view.Position), 0f, 15f);
        Assert.InRange(Vector3.Distance(view.Position, rig.CameraTransform.Position), 0.8f, 3f);

        Drag(Find("See"), new Vector3(0f, 0f, -0.03f), Vector3.Down * 0.12f);
        Assert.False(views.ViewActive || ExternalCameraController.Instance.IsCapturing);
    }

    [Fact]
    public void AKnobTurnsTheSoundDown()
    {
        world.PointAt(Find("Loudness").Transform.Position, 80);
        world.HoldButton(true);
        Input.Mouse.ReportMove(default, new(-0.4f * rig.HMDCamera.PixelHeight * 0.5f, 0f)); // 80 degrees back
        world.Step(10);
        world.HoldButton(false);
        Assert.InRange(World.Current.Sound.Volume, 0.2f, 0.8f);
        // The setting holds the knob's position and the volume is its square: a setting of 0.7
        // sounds at 0.49.
        Assert.Equal(World.Current.Sound.Volume, MathF.Pow(Settings.GetFloat(PlayersVolume.SettingKey), 2f), 0.001f);
    }

    [Fact]
    public void TheButtonsLiftThePlayer()
    {
        float eyes = rig.CameraTransform.Position.y;
        var up = Backpack.AllBelow<PushableButton>().First();
        world.PointAt(up.Transform.Position, 80);
        // Two presses make 0.05, so one lifts by 0.025. The frames after letting go give the
        // button time to come up, or the second press might not count.
        for (int i = 0; i < 2; i++)
        {
            world.HoldButton(true);
            world.Step(30);
            world.HoldButton(false);
            world.Step(40);
        }
        Assert.Equal(0.05f, rig.Get<FloorHeight>().Height, 0.001f);
        Assert.Equal(0.05f, Settings.GetFloat(FloorHeight.SettingKey), 0.001f);
        Assert.Equal(eyes + 0.05f, rig.CameraTransform.Position.y, 0.03f);
    }

    [Fact]
    public void ATallerPlayerIsPutIntoTheMiddleOfTheSameFloor()
    {
        rig.Get<FloorHeight>().Change(0.2f);
        rig.ApplyUniformScaling(1.25f);
        // Measured after both the height and the scale have changed, so the comparison below shows
        // only what recentring and teleporting do. Adding the floor height a second time would go
        // far beyond the 0.01 allowed.
        float eyes = rig.Get<DesktopPlayer>().UprightEyes.y;
        rig.Recenter();
        Assert.Equal(0.2f, rig.Get<FloorHeight>().Height, 0.001f);
        TeleportManager.Instance.Teleport(TeleportManager.Instance.CurrentZone, instant: true);
        world.Step(5);
        Assert.Equal(eyes, rig.Get<DesktopPlayer>().UprightEyes.y, 0.01f);
    }

    [Fact]
    public void TheSwitchMakesSmallPlayersTaller()
    {
        var player = rig.Get<DesktopPlayer>();
        // The offset is compared as a vector, in metres and unscaled: the backpack must rise as
        // far as the eyes do, not move away from them by a quarter.
        var offset = Backpack.Transform.Position - player.UprightEyes;
        Drag(Find("Switch"), new Vector3(0f, 0f, -0.036f), Vector3.Up * 0.08f);
        Assert.Equal(1.25f, rig.UniformScale);
        // It comes along with the eyes, which are 0.4 m higher.
        Assert.InRange((Backpack.Transform.Position - player.UprightEyes - offset).Length, 0f, 0.01f);
    }

    [Fact]
    public void WhereNobodyListensTheMouthKeepsStill()
    {
        var states = new List<bool>();
        rig.Head.Avatar.LipSyncStateChanged += states.Add;
        Drag(Find("Talk"), new Vector3(0f, 0f, -0.036f), Vector3.Up * 0.08f);
        // The order matters: the switch does turn lip sync on, and it goes off again by itself
        // before the drag is over. The switch has to fall back with it.
        Assert.Equal([true, false], states);
        Assert.False(((GrabbableHinge)Find("Talk")).IsActivated);
    }

    [Fact]
    public void TheDialPutsThePlayerBackIntoTheMiddle()
    {
        world.Click(Find("Dial"));
        world.Run(1f);
        Assert.True(Backpack.IsStowed);
        // Height is taken out, so only the distance across the floor counts.
        Assert.InRange(MathUtils.SetY(rig.Get<DesktopPlayer>().UprightEyes - TeleportManager.Instance.CurrentZone.Position, 0f).Length, 0f, 0.1f);
    }

    [Fact]
    public void ThereTheEyesTurnAheadAndNotThePlace()
    {
        world.Press(Key.B);
        world.Run(1f);
        world.PushMouse(new(60f, 0f), frames: 30);
        var ahead = TeleportManager.Instance.CurrentZone.Transform.Forward;
        Assert.True(IsAside(rig.Head.Transform));

        rig.Recenter();
        world.Step(10);
        // Both are checked, because turning the origin could also bring the head round to face
        // ahead, and the place would then have turned with it.
        Assert.False(IsAside(rig.Head.Transform) || IsAside(rig.Origin));

        bool IsAside(Transform looking) => Vector3.Angle(MathUtils.SetY(looking.Forward, 0f), ahead) > 5f;
    }

    [Fact]
    public void ADroppedBurritoIsBackWhenTheOptionsOpenAgain()
    {
        var burrito = Backpack.GetBelow<ExitBurrito>();
        world.PointAt(burrito.Transform.ToWorldPoint(new(0f, 0.06f, 0f)), 80);
        world.HoldButton(true);
        Assert.True(burrito.GrabbableItem.IsCurrInHand);
        world.Press(Key.B);
        Assert.True(Backpack.IsStowed);
        world.HoldButton(false); // the hand keeps it
        world.Run(0.5f);
        world.HoldButton(true);
        world.Step(5);
        world.HoldButton(false);
        world.Run(2f);
        // The variable still holds its reference, so only the type's own == operator can call it
        // null. Assert.Null would look at the reference and fail.
        Assert.True(burrito == null);
        Assert.Null(Backpack.GetBelow<ExitBurrito>(includeInactive: true)); // nobody sees it appear
        world.Press(Key.Escape);
        world.Run(0.5f);
        Assert.NotNull(Backpack.GetBelow<ExitBurrito>());
    }

    [Fact]
    public void WhoEatsTheBurritoLeavesAndFindsEverythingAgain()
    {
        var mug = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Items/Mug"));
        Assert.True(Backpack.TryStowItem(mug));
        SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Photos/CameraTool"));
        // Mug and camera are stowed before leaving so that the end of the test can look for both.
        Backpack.ReturnCameraToPreferredSlot();
        var burrito = Backpack.GetBelow<ExitBurrito>();
        world.PointAt(burrito.Transform.ToWorldPoint(new(0f, 0.06f, 0f)), 80);
        world.HoldButton(true);
        Assert.True(burrito.GrabbableItem.IsCurrInHand);
        world.HoldKey(Key.Space, 9f);
        world.HoldButton(false);
        world.Run(3f);
        Assert.Equal("TravelMuseum", World.Current.Scenes.Active.Name);
        Assert.True(Backpack.IsStowed);
        // The museum's backpack has to be empty: what was stowed stays behind with the saved game
        // and doesn't travel along.
        Assert.DoesNotContain(Backpack.Inventory, static s => s.HasChildren);

        world.TravelTo("Beach");
        Assert.Equal("Mug", Backpack.Inventory[0].FirstAttachedItem?.Name);
        // Single also fails if the journey has left a second camera, and the one found must be the
        // one the controller knows.
        Assert.Equal(BackpackController.ExistingCamera, Backpack.AllBelow<CameraTool>(includeInactive: true).Single());
    }
}
