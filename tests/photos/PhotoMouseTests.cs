/*
 * Plays through what someone with mouse and keyboard does with photos, the camera and the
 * boomerang glove. Most tests go to a zone with OpenAt, point, hold or let go through the
 * TestWorld, give the movement time to finish and then check where things ended up. E takes a
 * picture or puts the glove away, R turns round what is held, and a right click changes hands.
 * Distances and angles are measured from Eyes, the head camera, which moves with the player, so a
 * place worked out from it holds only for that moment.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Photos;

/// <summary>Photos in the hand of a player with a mouse.</summary>
public sealed class PhotoMouseTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private static Transform Eyes => Rig.HMDCamera.Transform;

    private void OpenAt(string zone)
    {
        Resort.Open("Resort");
        world.Step(5);
        world.GoTo(zone);
    }

    [Theory] // where the player stands, and a place for photos there
    [InlineData("Resort/AtThePostcards", "Hinge/Front/Middle")]
    [InlineData("Resort/AtThePostcards", "Hinge/Back/Middle")]
    [InlineData("Square/AtThePost", "Slope/Middle")]
    public void PutsAPhotoWhereItBelongs(string zone, string place)
    {
        OpenAt(zone);
        // A photo for the back needs this memory completed first, and the second of waiting gives
        // the rack time to respond.
        if (place.Contains("Back"))
        {
            var memory = Assets.Load<GoalData>("Goals/GreetingsFromHere");
            GoalManager.Instance.CompleteGoal(memory);
            TidewickWatchManager.Instance.MemoryGoalComplete(memory);
            world.Run(1f);
        }
        // Matches part of the full path from the root, because names like Middle occur in more
        // than one place.
        var slot = World.Current.Scenes.FindAll<AttachPoint>().Select(static p => p.Transform).First(t => Path(t).Contains(place));
        // Half a unit ahead of the eyes and slightly to the right, turned as they are. Kinematic,
        // it stays there until it is picked up.
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(Eyes.Position + (Eyes.Rotation * new Vector3(0.05f, 0f, 0.5f)), Eyes.Rotation).Get<PickupableItem>();
        photo.Rigidbody.IsKinematic = true;
        world.PointAt(photo.Transform.Position, 60);
        world.HoldButton(true);
        Assert.True(photo.IsCurrInHand);
        world.PointAt(slot.Position, 90);
        world.HoldButton(false);
        world.Step(10);
        // If the photo hangs nowhere, the null makes the comparison fail instead of throwing.
        Assert.Equal(slot, photo.Get<AttachItem>().ParentPoint?.Transform);
    }

    [Fact]
    public void TheOtherHandHangsUpAPhotoOfWhatOnePointsAt()
    {
        OpenAt("Square/AtTheFountain");
        world.Take(Find<CameraTool>());
        world.GoTo("Resort/AtThePostcards");
        world.PointAt(Find<PickupableItem>("PostcardBanana").Transform.Position, 90);
        world.Press(Key.E);
        world.Run(1f);
        // The right click changes to the other hand. Letting go of the left button and the 60
        // steps then leave the camera waiting in the air, with the photo still in it.
        Input.Mouse.Report(MouseControl.Right, true);
        world.Step(5);
        Input.Mouse.Report(MouseControl.Right, false);
        world.HoldButton(false);
        world.Step(60);
        // The camera waits where its photo can be taken, also by who looks down at something else.
        var photo = Find<CameraTool>().GetBelow<CameraPicture>();
        world.PointAt(photo.Transform.Position, 60);
        world.HoldButton(true);
        world.Step(20);
        // The picture shows a banana, so this is the slot it belongs in. Single() also ensures
        // that there is just one such slot.
        var slot = World.Current.Scenes.FindAll<PostcardHandInSlotController>().Single(static s => s.Data.Name == "OfFruit");
        world.PointAt(slot.Transform.Position, 90);
        world.HoldButton(false);
        world.Run(1f);
        Assert.True(slot.ContainsCorrectPostcard);
    }

    [Fact] // to a place that is still to be built
    public void ACameraWithItsPhotoComesAlongInView()
    {
        OpenAt("Square/AtTheFountain");
        world.Take(Find<CameraTool>());
        world.Press(Key.E);
        world.Run(1f);
        world.TravelTo("Beach");
        // Looked up again after the journey, so the check is about the camera that is present at
        // the beach.
        var camera = Find<CameraTool>();
        Assert.True(camera.Grabbable.IsCurrInHand && camera.GetBelow<CameraPicture>());
        Assert.InRange(Vector3.Distance(camera.Transform.Position, Eyes.Position), 0f, 1f);
    }

    /// <summary>Without a pull first.</summary>
    [Theory]
    [InlineData("Resort/AtThePostcards")]
    [InlineData("Beach")]
    public void AHandThatGoesTakesThePhotoOutOfTheCameraThatWaits(string place)
    {
        OpenAt("Square/AtTheFountain");
        var camera = Find<CameraTool>();
        world.Take(camera);
        world.Press(Key.E);
        world.Run(1f);
        world.HoldButton(false);
        world.Run(0.5f);
        world.Take(camera.GetBelow<CameraPicture>());
        // The photo is in the hand's grasp but still sits in the camera, and this is the state in
        // which the player leaves.
        Assert.True(camera.GetBelow<CameraPicture>());
        // A slash marks a zone within the resort, reached by GoTo. A bare name is another place,
        // reached by TravelTo.
        if (place.Contains('/')) world.GoTo(place);
        else world.TravelTo(place);
        Assert.True(Rig.Hands[1].InteractionHandController.CurrGrabbedItem.TryGet(out CameraPicture _));

        // The camera is back in its place by the time one returns.
        if (!place.Contains('/')) return;
        world.GoTo("Square/AtTheFountain");
        Assert.False(camera.Get<IHangsInAir>().HangsInAir);
    }

    [Fact] // into which other things are thrown
    public void TheCameraStaysWhereTheFountainWasPhotographed()
    {
        OpenAt("Square/AtTheFountain");
        var camera = Find<CameraTool>();
        world.Take(camera);
        // The aim passes over the basin, which takes in things that are let go there. The camera
        // must instead stay within one unit of the eyes.
        world.PointAt(Find<BuoyancyFluidArea>("Basin").Transform.Position, 60);
        world.Press(Key.E);
        world.Run(1f);
        world.HoldButton(false);
        world.Run(1f);
        Assert.InRange(Vector3.Distance(Eyes.Position, camera.Transform.Position), 0f, 1f);
    }

    [Fact]
    public void AClickOnTheButtonOfTheCameraInTheAirTakesAPhoto()
    {
        OpenAt("Square/AtTheFountain");
        var camera = Find<CameraTool>();
        int photos = 0;
        camera.OnPictureTaken += (_, _, _) => photos++;
        world.Take(camera);
        world.PointAt(Eyes.Position + (Eyes.Forward * 6f), 60);
        world.HoldButton(false);
        world.Run(1f);
        var place = camera.Transform.Position;
        for (int i = 1; i <= 2; i++)
        {
            // Just above the button, so that the click meets it and not the body of the camera.
            world.Click(camera.Transform.Find("Button").Position + (Vector3.Up * 0.01f));
            world.Run(1f);
            // The position is compared as well: a click that grabbed or pushed the camera would
            // give the right count but fail here.
            Assert.Equal((i, place), (photos, camera.Transform.Position));
        }

        // Beside it, the camera is taken. Turned round, it has the button on the other side, also after a photo.
        world.Take(camera);
        Assert.True(camera.Grabbable.IsCurrInHand);
        world.Press(Key.R);
        world.Run(1f);
        world.Press(Key.E);
        world.Run(1f);
        Assert.Equal(3, photos);
        // Measured in the camera's own space, so that only the cap's side of the camera counts and
        // not which way the camera faces in the world. It has to agree with the zone that reacts
        // to the press.
        var cap = camera.Transform.ToLocalPoint(camera.Transform.Find("Button/Cap").Position);
        Assert.Equal(camera.Transform.Find("ButtonZone").LocalPosition.x, cap.x, 0.001f);
    }

    [Fact]
    public void ThrowsWithTheGloveAndTakesItOffAgain()
    {
        OpenAt("Square/AtTheQuay");
        var glove = Find<BoomerangDispenserTool>();
        var boomerang = glove.GetBelow<BoomerangController_Tool>().Transform;
        world.Click(glove);
        Assert.NotNull(glove.CurrentUser);
        world.PointAt(Eyes.Position + (Eyes.Forward * 6f) + (Vector3.Up * 2f), 60);
        // The glove is held out at some distance, not right in front of the face.
        Assert.True(Vector3.Distance(glove.Transform.Position, Eyes.Position) > 0.4f);
        world.Click(Eyes.Position + (Eyes.Forward * 6f), frames: 40);
        world.Run(1f);
        // Checked in mid-flight: the boomerang is away from the glove and within 15 degrees of
        // where the player looks.
        Assert.True(Vector3.Distance(boomerang.Position, glove.Transform.Position) > 2f);
        Assert.InRange(Vector3.Angle(boomerang.Position - Eyes.Position, Eyes.Forward), 0f, 15f);
        // Gives the boomerang two more seconds before the glove is put away.
        world.Run(2f);
        world.Press(Key.E);
        world.Step(5);
        Assert.True(glove.IsStowed);
        world.Run(1f);
        // With the glove off, the hand can pick things up again.
        Assert.True(Rig.Hands[1].InteractionHandController.IsInteractionActive);

        // Or by a click anywhere at its stand, over which it is held, and doesn't go by itself.
        var stand = glove.Transform.Position;
        // Clicks at the stand itself and at two heights below it, all of which must count as the
        // stand.
        foreach (float below in (float[])[0f, 0.3f, 0.6f])
        {
            world.Click(glove);
            // Looking away and back only points at the stand. The glove has to stay on until the
            // click that follows.
            world.PointAt(Eyes.Position + (Eyes.Forward * 6f), 40);
            world.PointAt(stand + (Vector3.Down * below), 60);
            Assert.NotNull(glove.CurrentUser);
            world.Click(stand + (Vector3.Down * below));
            Assert.True(glove.IsStowed);
        }
    }

    [Fact]
    public void LaysAPhotoDownWithTheSideUpThatWasSeen()
    {
        OpenAt("Resort/AtTheTable");
        // Turned like the eyes, the photo's forward axis leads away from the player, who therefore
        // sees its back side along that axis, where the picture is.
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(Eyes.Position + (Eyes.Rotation * new Vector3(0.05f, 0f, 0.5f)), Eyes.Rotation).Get<PickupableItem>();
        photo.Rigidbody.IsKinematic = true;
        world.PointAt(photo.Transform.Position, 60);
        world.HoldButton(true);
        var table = Find<PickupableItem>("Lemon").Transform.Position + new Vector3(0f, 0f, -0.2f);
        world.PutOn(table);
        world.Run(1f);
        // A value below -0.9 means that forward is within about 26 degrees of straight down, so
        // the picture lies face up.
        Assert.True(photo.Transform.Forward.y < -0.9f); // the picture is on the near side

        TakeAndTurnOver();
        world.PutOn(table);
        world.Run(1f);
        // Turned over once, the sign changes. The third time below it changes back, so the three
        // results are down, up, down.
        Assert.True(photo.Transform.Forward.y > 0.9f);

        // Also right where it lay.
        TakeAndTurnOver();
        world.HoldButton(false);
        world.Run(1f);
        Assert.True(photo.Transform.Forward.y < -0.9f);

        // Picks the photo up from wherever it lies and turns it, with half a second for the turn
        // to end. The caller still holds it and decides where it goes.
        void TakeAndTurnOver()
        {
            world.PointAt(photo.Transform.Position, 60);
            world.HoldButton(true);
            world.Press(Key.R);
            world.Run(0.5f);
        }
    }

    [Fact]
    public void TurnsRoundForASelfie()
    {
        OpenAt("Square/AtTheFountain");
        var camera = Find<CameraTool>();
        CameraPicture photo = null;
        camera.OnPictureTaken += (_, taken, _) => photo = taken;
        world.PointAt(camera.Transform.Position, 60);
        world.HoldButton(true);

        // What its button brushes against doesn't press it.
        Assets.Load<SceneObject>("Items/Lemon").Copy(camera.Transform.Find("ButtonZone").Position, Quaternion.Identity).Get<Body>().IsKinematic = true;
        world.Run(0.5f);
        Assert.Null(photo);

        // Noted before R, which turns the player as well as the camera.
        var ahead = Eyes.Forward;
        world.Press(Key.R);
        world.Run(1f);
        Assert.True(camera.IsPlayerSmilingAtCamera);
        // Below zero means turned by more than 90 degrees. The height is taken out of the old
        // direction, so looking up or down at first doesn't count.
        Assert.True(Vector3.Dot(Eyes.Forward, MathUtils.SetY(ahead, 0f)) < 0f);
        world.Press(Key.E);
        world.Run(0.5f);
        Assert.Equal("PlayerHead", photo.Subjects[0].WorldItemData.Name);

        // Let go, it stays in the air, and counts to three.
        photo = null;
        world.HoldButton(false);
        world.PointAt(camera.Transform.Position, 30);
        world.Press(Key.E);
        world.Run(1.5f);
        // Half the time has passed, so there must be no picture yet. After the other half, three
        // seconds in all, there must be one.
        Assert.Null(photo);
        world.Run(1.5f);
        Assert.NotNull(photo);

        // So it would on its way back from the face, whenever it is let go.
        world.HoldButton(true);
        world.HoldKey(Key.Space, 0.7f);
        var ring = camera.AllBelow<ParticleSystem>().First(static p => p.Name == "Hover");
        for (int i = 0; i < 30; i++)
        {
            // Checked after each single step, since one look at the end would miss a ring that
            // goes out for a moment.
            world.Step();
            Assert.True(ring.IsEmissionOn);
        }
    }

    [Theory] // "Turn round, and the camera, too."
    [InlineData(true, false, true)]
    [InlineData(true, true, true)]
    [InlineData(false, true, false)] // who wants what lies ahead behind them
    public void ASelfieShowsWhoAskedForIt(bool isAsked, bool turnsFirst, bool isWithIris)
    {
        OpenAt("Square/AtTheFountain");
        world.Run(2f);
        var camera = Find<CameraTool>();
        var iris = Find<Bot>("TheIris");
        world.Take(camera);
        world.PointAt(iris.Transform.Position, 90);
        // Only when asked does Iris play the action. The cases without it show that she isn't in
        // the picture merely for being near.
        if (isAsked) iris.PlayBotAction(null, Assets.Load<BotActionData>("Square/BothOfUs"), BotVoiceController.VOImportance.OverrideAllSpeakers);
        world.Run(1f);
        // A point on the far side of the player from Iris: if she is 2 units ahead, it lies 6
        // units behind.
        if (turnsFirst) world.PointAt(Eyes.Position + ((Eyes.Position - iris.Transform.Position) * 3f), 200);
        CameraPicture photo = null;
        camera.OnPictureTaken += (_, taken, _) => photo = taken;
        world.Press(Key.R);
        world.Run(1f);
        world.Press(Key.E);
        world.Run(1f);
        Assert.Contains(photo.Subjects, static s => s.WorldItemData.Name == "PlayerHead");
        // The player is in the picture in each case, while Iris and the goal Together depend on
        // each other: both or neither.
        Assert.Equal(isWithIris, photo.Subjects.Any(static s => s.WorldItemData.Name == "Iris"));
        Assert.Equal(isWithIris, Assets.Load<GoalData>("Goals/Together").IsComplete);
    }

    [Fact] // to whom this hand pointed before
    public void GivesAwayAPhotoThatTheOtherHandHasCaught()
    {
        OpenAt("Square/AtTheFountain");
        world.Run(2f);
        var iris = Find<Bot>("TheIris");
        var left = Rig.Hands[0].InteractionHandController;
        // The left hand points at Iris first and is then left, so that it has an old target when
        // the photo arrives. The camera goes into the right hand.
        UseOtherHand();
        world.PointAt(iris.Transform.Position, 90);
        UseOtherHand();
        world.Take(Find<CameraTool>());
        world.PointAt(iris.Transform.Position, 90);
        // After both presses the left hand holds a photo, though the player is still using the
        // right.
        for (int i = 0; i < 2; i++)
        {
            world.Press(Key.E);
            world.Run(1.5f);
        }
        Assert.True(left.CurrGrabbedItem.TryGet(out CameraPicture _));
        UseOtherHand();
        // Pointing at Iris afresh, with the hand that has the photo, is enough for her to take it.
        // No button is pressed.
        world.PointAt(iris.Transform.Position, 90);
        world.Run(1f);
        Assert.Null(left.CurrGrabbedItem.Alive);

        void UseOtherHand()
        {
            // A right click changes hands, and the steps after it give the new hand time to come
            // up.
            Input.Mouse.Report(MouseControl.Right, true);
            world.Step(5);
            Input.Mouse.Report(MouseControl.Right, false);
            world.Step(30);
        }
    }

    /// <summary>
    /// Builds the path from the root down by asking each parent first: a Middle below Front below
    /// Hinge gives Hinge/Front/Middle. Within this class the name hides the Path of System.IO.
    /// </summary>
    private static string Path(Transform at) => at.Parent == null ? at.Name : $"{Path(at.Parent)}/{at.Name}";
}
