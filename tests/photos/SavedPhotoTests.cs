/*
 * Plays the same save slot in two worlds, one after the other, and checks that photos, verdicts
 * and frames survive between them. The first world is disposed before the second is made, so what
 * the second knows comes from the save. Enter chooses the slot and then opens the resort; Board
 * and Slots search anew, so they follow whichever world is current. Several tests quit or leave in
 * the middle of a delayed action, which must be finished on return.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Photos;

/// <summary>Photos are still there when the guest comes back the next day.</summary>
public sealed class SavedPhotoTests : IDisposable
{
    private const int Slot = 6;

    public void Dispose()
    {
        // The slot is static and would stay chosen for tests that run later, so it is reset as
        // well as the save being deleted.
        ContinueSavedGame.Slot = -1;
        SaveLoadHelper.DeleteSaveState(Slot);
    }

    [Fact]
    public void PostcardsFramesAndPrintsOutlastTheGame()
    {
        using (var world = new TestWorld())
        {
            Enter(world);
            var photo = Photo("Hosts/Pip");
            Assert.NotNull(photo.Get<AttachItem>().ForceAttachTo(Slots()[0].GetBelow<AttachPoint>(), playEffects: false, mute: true));
            Board().SpinAngle = 130f;
            // Time for the slot to accept the photo, so that its verdict is part of what is saved.
            world.Run(1.2f);
            Find<PictureFrame>().SetContents(photo, playEffect: false);
            world.Step(2);
            // Saved synchronously, because the world is disposed right after and an unfinished
            // save could be lost.
            SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
        }
        using (var world = new TestWorld())
        {
            Enter(world);
            Assert.Equal(130f, Board().SpinAngle, 0.1f);
            Assert.Equal([true, false, false], Slots()[..3].Select(static s => s.ContainsCorrectPostcard));
            Assert.Equal("Pip", Slots()[0].GetAttachedPicture().Subjects.Single().WorldItemData.Name);
            // Checks the pixels' size and not only the metadata: the picture itself must have come
            // back.
            Assert.Equal(900, Slots()[0].GetAttachedPicture().Texture.Width);
            Assert.Contains(Slots()[0].GetAttachedPicture().AllBelow<Engine.Text>(), static t => t.Value.Contains("Subject: Pip"));
            Assert.Equal(900, World.Current.Scenes.FindAll<PictureFrame>().Single().PictureTexture.Texture.Width);
        }
    }

    /// <summary>Unless somebody has taken it.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)]
    public void APictureBehindTheCrabBoardMakesRoomForTheNextDays(bool isTaken, int pictures)
    {
        // Day 0 makes the first picture and day 1 the next. Left alone, the first gives way and
        // one remains; once taken it stays, which makes two. Each world is disposed at the end of
        // its round.
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Beach/AtTheCrabBoard", Slot, day, seconds: 1f);
            // The zone is brought to the guest's head, which spares the test from bending down to
            // the hole.
            Find<BodyPartItemCollectionZone>("Hole").Transform.Position = Rig.Head.Transform.Position;
            world.Run(2f);
            var hand = Rig.Hands[1].InteractionHandController;
            // Holding it for two steps is enough to count as taken, even though it is let go again
            // before the save.
            if (isTaken && day == 0) hand.GrabGrabbable(Find<CameraPicture>().GrabbableItem);
            world.Step(2);
            if (isTaken && day == 0) hand.TryRelease(applyReleaseForces: false, forced: true);
            SavedGame.Save(Slot);
            if (day > 0) Assert.Equal(pictures, World.Current.Scenes.FindAll<CameraPicture>().Length);
        }
    }

    /// <summary>A slot looks at a photo for a moment before it says anything.</summary>
    [Fact]
    public void WhoQuitsAtOnceLearnsTheNextDayWhatTheBoardThinks()
    {
        using (var world = new TestWorld())
        {
            Enter(world);
            HangUp("Hosts/Pip", 0);
            world.Run(0.5f);
            HangUp("Items/Apple", 0); // over the right one
            HangUp("Items/Mug", 1);
            HangUp("Far/SnowPeak", 2);
            // A single step is far too short for the slots to judge, so the game ends with three
            // verdicts open.
            world.Step();
            World.Current.Quit();
        }
        using (var world = new TestWorld())
        {
            Enter(world);
            // Slot 0 gives the apple back and keeps Pip, slot 1 gives the mug back and is empty,
            // slot 2 accepts the peak.
            Assert.Equal([true, false, true], Slots()[..3].Select(static s => s.ContainsCorrectPostcard));
            Assert.Equal([1, 0, 1], Slots()[..3].Select(static s => s.GetBelow<AttachPoint>().NumAttachments));
            // Two photos on the board and two handed back: none of the four may be lost or
            // doubled.
            Assert.Equal(4, World.Current.Scenes.FindAll<CameraPicture>().Length);
            Assert.True(IsDone("PostcardOfThePeak"));
        }

        static void HangUp(string subject, int slot) =>
            Assert.NotNull(Photo(subject).Get<AttachItem>().ForceAttachTo(Slots()[slot].GetBelow<AttachPoint>(), playEffects: false, mute: true));
    }

    /// <summary>Pip takes the photo, has it in his hand, and only then puts it up.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.8f)]
    public void WhoQuitsBeforeTheGuestOfTheDayIsUpSeesItTheNextDay(float seconds)
    {
        using (var world = new TestWorld())
        {
            Enter(world);
            world.GoTo("Resort/AtThePostcards");
            world.RunUntil(static () => World.Current.Scenes.FindAll<CameraPicture>().Length > 0);
            // The two durations stop Pip at different moments, both before the frame is filled, as
            // the next check confirms.
            world.Run(seconds);
            Assert.Null(Find<PictureFrame>().PictureTexture);
            World.Current.Quit();
        }
        using (var world = new TestWorld())
        {
            Enter(world);
            Assert.NotNull(Find<PictureFrame>().PictureTexture);
            Assert.True(IsDone("GuestOfTheDay"));
            world.Run(8f);
            // Single also makes sure that finishing the interrupted scene did not leave a second
            // photo behind.
            Assert.True(Find<Bot>("ThePip").InventoryController.IsHoldingOut(World.Current.Scenes.FindAll<CameraPicture>().Single().WorldItem)); // a present
        }
    }

    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.8f)]
    public void WhoLeavesBeforeTheGuestOfTheDayIsUpSeesItOnReturn(float seconds)
    {
        using var world = new TestWorld();
        Enter(world);
        world.GoTo("Resort/AtThePostcards");
        world.RunUntil(static () => World.Current.Scenes.FindAll<CameraPicture>().Length > 0);
        world.Run(seconds);
        world.GoTo("Square/AtTheFountain");
        // Here the world goes on while the guest is elsewhere, and the frame must be filled on
        // arrival, with no further time to run.
        world.Run(3f);
        world.GoTo("Resort/AtThePostcards");
        Assert.NotNull(Find<PictureFrame>().PictureTexture);
    }

    private static void Enter(TestWorld world)
    {
        // The slot has to be chosen before the scene opens, since the opening is what continues
        // from it.
        ContinueSavedGame.Slot = Slot;
        Resort.Open("Resort");
        world.Run(1f);
    }

    private static PostcardHandInBoardController Board() => Find<PostcardHandInBoardController>();
    private static PostcardHandInSlotController[] Slots() => Board().AllBelow<PostcardHandInSlotController>(includeInactive: true);

    private static CameraPicture Photo(string subject)
    {
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(new Vector3(2f, 1.5f, 0f), Quaternion.Identity).Get<CameraPicture>();
        photo.CreateDynamic(new Vector3(2f, 1.5f, 0f), Quaternion.Identity, 58f);
        // Written after the picture is made, so that these subjects are the ones that count,
        // whatever the camera saw.
        photo.OverrideMetadata([new CameraPictureSubject { WorldItemData = Assets.Load<WorldItemData>(subject) }], Vector3.Zero, "Resort", "AtTheTable", "At the table");
        return photo;
    }
}
