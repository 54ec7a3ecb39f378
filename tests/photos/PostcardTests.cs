/*
 * Hangs made-up photos on the board's slots and checks which ones it keeps, which it gives back
 * and what it remembers. Photo builds a picture whose metadata says what it shows, Hand attaches
 * it, and the world then has to run, because a slot judges only after a short delay. Tests that
 * run 0.3 seconds look at the verdict; those that stop after 0.1 seconds or three steps act before
 * it. Other tests ask the photo rules directly or spin the board with the mouse.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Photos;

/// <summary>The board on the terrace that wants photos.</summary>
public sealed class PostcardTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly PostcardHandInBoardController board;
    private readonly PostcardHandInSlotController[] slots;
    private readonly List<string> events = [];

    public PostcardTests()
    {
        Resort.Open("Resort");
        world.Step(5);
        board = Find<PostcardHandInBoardController>();
        // Inactive slots are included because slots[3] is not active until the board turns. Tests
        // address slots by their index here: the first three are filled at the start.
        slots = board.AllBelow<PostcardHandInSlotController>(includeInactive: true);
        // Subscribed only after the scene has opened and settled, so the list holds what the test
        // itself brings about.
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
    }

    public void Dispose() => world.Dispose();

    private static CameraPictureSubject Seen(string kind) => new() { WorldItemData = Assets.Load<WorldItemData>(kind) };

    /// <summary>
    /// No picture is rendered here. The metadata is written over the photo directly, so a test
    /// decides exactly which subjects it claims to show; calling it without arguments gives a photo
    /// of nothing.
    /// </summary>
    private static CameraPicture Photo(params CameraPictureSubject[] subjects)
    {
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(new Vector3(2f, 1.5f, 0f), Quaternion.Identity).Get<CameraPicture>();
        photo.OverrideMetadata(subjects, Vector3.Zero, "Resort", "AtTheTable", "At the table");
        return photo;
    }

    /// <summary>
    /// Success here only means that the photo hangs. Whether it is right comes out later, once the
    /// world has run.
    /// </summary>
    private static void Hand(CameraPicture photo, PostcardHandInSlotController slot) =>
        Assert.NotNull(photo.Get<AttachItem>().ForceAttachTo(slot.GetBelow<AttachPoint>(), playEffects: false, mute: true));

    [Fact]
    public void WhatIsFrozenCountsAsWhatItIs()
    {
        var apple = Assets.Load<SceneObject>("Items/Apple").Copy(new Vector3(2f, 1.5f, 1f), Quaternion.Identity).Get<WorldItem>();
        var block = Assets.Load<SceneObject>("Items/IceBlockWithItem").Copy(new Vector3(2f, 1.5f, 1f), Quaternion.Identity).Get<IceBlockWithItem>();
        block.Encase(apple);
        // The state is built after Encase, so it carries the apple inside the block. Built
        // earlier, it would describe a block without it.
        var photo = Photo(new CameraPictureSubject { WorldItemData = block.WorldItem.Data, State = block.WorldItem.BuildWorldItemState(representsInstance: true) });
        int Count(string kind) => new PostcardSubject().GetInstanceCountOfSubject(Assets.Load<WorldItemData>(kind), photo);
        // One photographed block counts once as an apple and once as a block, while a mug, which
        // is in neither, gives 0.
        Assert.Equal((1, 1, 0), (Count("Items/Apple"), Count("Items/IceBlockWithItem"), Count("Items/Mug")));
    }

    [Fact]
    public void KeepsTheRightPhotosAndGivesBackOthers()
    {
        var (wrong, right, another) = (Photo(Seen("Items/Apple")), Photo(Seen("Hosts/Pip")), Photo(Seen("Items/Mug"), Seen("Hosts/Pip")));
        Hand(wrong, slots[0]);
        world.Run(0.3f);
        // The slot lets go of a wrong photo by itself, and reports it with the event below.
        Assert.False(wrong.Get<AttachItem>().HasParent);
        Assert.Contains("DEACTIVATED:PostcardBoard", events);

        Hand(right, slots[0]);
        world.Run(0.3f);
        Assert.True(slots[0].ContainsCorrectPostcard);
        Assert.True(IsDone("PostcardOfPip"));
        Assert.Equal("OfPip", board.MostRecentCompletion.Name);

        // A wrong one over it changes nothing, a better one takes its place.
        Hand(wrong, slots[0]);
        world.Run(0.3f);
        // The wrong photo has been judged and dropped by now, and the earlier right one is back as
        // the slot's picture without being handed in again.
        Assert.Same(right, slots[0].GetAttachedPicture());
        Assert.True(slots[0].ContainsCorrectPostcard);
        Hand(another, slots[0]);
        world.Run(0.3f);
        Assert.Same(another, slots[0].GetAttachedPicture());
        // The replaced photo has to come loose, or two would share one slot.
        Assert.False(right.Get<AttachItem>().HasParent);
        Assert.Contains("USED:PostcardBoard", events);
    }

    [Fact]
    public void WhoLeavesAtOnceIsAnsweredOnReturn()
    {
        Hand(Photo(Seen("Hosts/Pip")), slots[0]);
        // Three steps are too few for a verdict, so the board goes inactive with the judgement
        // still open.
        world.Step(3);
        board.SceneObject.SetActive(false);
        world.Run(0.5f);
        // Time spent inactive does not count: half a second would otherwise have been plenty. The
        // verdict comes once the board is active again.
        Assert.False(slots[0].ContainsCorrectPostcard);
        board.SceneObject.SetActive(true);
        world.Run(0.5f);
        Assert.True(slots[0].ContainsCorrectPostcard);
    }

    [Fact]
    public void APhotoTakenOffAnotherIsNotJudged()
    {
        var (kept, wrong) = (Photo(Seen("Hosts/Pip")), Photo(Seen("Items/Apple")));
        Hand(kept, slots[0]);
        world.Run(0.3f);
        Hand(wrong, slots[0]);
        // Shorter than the delay, so the second photo is gone before the slot has judged it.
        world.Run(0.1f);
        wrong.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Run(0.3f);
        Assert.DoesNotContain("DEACTIVATED:PostcardBoard", events);
        Assert.Same(kept, slots[0].GetAttachedPicture());
        // After the interrupted exchange the slot must be ready for a further photo, with the
        // first one still counted.
        Assert.True(slots[0].GetBelow<AttachPoint>().Enabled);
    }

    [Fact]
    public void APhotoTakenBackAtOnceWasNeverShown()
    {
        var photo = Photo(Seen("Hosts/Pip"));
        Hand(photo, slots[0]);
        // Taken off within the delay, the photo must not complete the goal even though it is a
        // right one. Handing it in again starts a full delay, and then it counts.
        world.Run(0.1f);
        photo.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Run(0.5f);
        Assert.False(IsDone("PostcardOfPip"));
        Hand(photo, slots[0]);
        world.Run(0.3f);
        Assert.True(slots[0].ContainsCorrectPostcard);
    }

    [Fact]
    public void PhotosOfPhotosKnowTheLodge()
    {
        var taken = Photo();
        // The zone's name is read from its asset, so the photo carries the same identifier that
        // the lodge check compares.
        taken.OverrideMetadata([], Vector3.Zero, "Mountain", Assets.Load<QuillfenVR.Teleportation.TeleportZoneData>("Mountain/Mountain_LodgeFireplace").UniqueName, "In the lodge");
        var ofIt = PhotoOf(taken);
        Assert.Equal((true, false, false), Answers(taken));
        Assert.Equal((false, true, false), Answers(ofIt));
        // Each level of nesting answers to one question only: the photo from the lodge gives
        // (true, false, false), a photo of it (false, true, false), and a photo of that one
        // (false, false, true).
        Assert.Equal((false, false, true), Answers(PhotoOf(ofIt)));

        static CameraPicture PhotoOf(CameraPicture other)
        {
            var seen = Seen("Photos/CameraPicture");
            // The state of the inner photo travels within the subject. Calling PhotoOf on its own
            // result nests it once more.
            seen.State = other.WorldItem.BuildWorldItemState(representsInstance: false);
            return Photo(seen);
        }
        static (bool, bool, bool) Answers(CameraPicture photo) =>
            (
                CameraPicture.WasTakenInLodge(photo.WorldItem),
                CameraPicture.HasPictureOfLodgeSubject(photo.WorldItem),
                CameraPicture.HasPictureOfPictureOfLodgeSubject(photo.WorldItem));
    }

    [Fact]
    public void TurnsOnceItsMemoryIsLoggedAndComesBackFromASave()
    {
        Hand(Photo(Seen("Hosts/Pip")), slots[0]);
        // Two apples and a lemon in one photo: this slot looks at several subjects together, where
        // the other two are content with one.
        Hand(Photo(Seen("Items/Apple"), Seen("Items/Apple"), Seen("Items/Lemon")), slots[1]);
        Hand(Photo(Seen("Far/SnowPeak")), slots[2]);
        world.Run(0.3f);
        var memory = Assets.Load<GoalData>("Goals/GreetingsFromHere");
        Assert.True(memory.IsComplete);
        // Completing the goal does not turn the board yet. That waits until the watch has logged
        // the memory.
        Assert.False(slots[3].IsActive);

        TidewickWatchManager.Instance.MemoryGoalComplete(memory);
        // Long enough for the turn to end, as the hinge is expected within one degree of 180
        // below.
        world.Run(0.6f);
        Assert.Equal("OfUs", slots[3].Data.Name);
        Assert.Equal(["postcardshell", "postcardshellfar"], board.Transform.Find("Top").AllBelow<MeshRenderer>().Select(static r => r.Mesh.Name));
        Assert.Equal(180f, board.Transform.Find("Hinge").LocalRotation.EulerAngles.y, 1f);

        // Reading the property gives the saved form and writing it restores from that form, so
        // this line is a round trip without a file.
        board.AttachedPostcards = board.AttachedPostcards;
        world.Step(2);
        // Six slots in all: the three filled ones are restored as correct, the three that came
        // with the turn are still empty.
        Assert.Equal([true, true, true, false, false, false], slots.Select(static s => s.ContainsCorrectPostcard));
    }

    [Fact]
    public void IsSpunWithTheMouseAndStaysAsItWasLeft()
    {
        world.GoTo("Resort/AtThePostcards");
        var panel = board.GetBelow<GrabbableHinge>();
        // The point lies 0.34 to the side of the hinge's axis, which gives the pull a lever to
        // turn the panel with.
        world.PointAt(panel.Transform.ToWorldPoint(new Vector3(-0.34f, 0.1f, 0f)), 110);
        world.HoldButton(true);
        Assert.True(panel.IsHeld);

        // The near side comes along to the right, until it turns away: there the hand slips off.
        var push = new Vector2(Rig.HMDCamera.PixelHeight * 0.005f, 0f);
        // Each frame moves the mouse by 0.005 of the picture's height, so the path does not depend
        // on resolution. After 30 frames (15 percent) the panel is still held; after 60 (30
        // percent) it has slipped off.
        for (int frame = 0; frame < 60; frame++)
        {
            Input.Mouse.ReportMove(default, push);
            world.Step();
            if (frame == 29) Assert.True(panel.IsHeld);
        }
        Assert.False(panel.IsHeld);

        world.HoldButton(false);
        world.Run(1.2f);
        Assert.InRange(board.SpinAngle, 180f, 285f);
        // Read after 1.2 seconds without a hand on it, then compared after the board was switched
        // off and on, which must not reset the angle.
        float left = board.SpinAngle;
        board.SceneObject.SetActive(false);
        board.SceneObject.SetActive(true);
        world.Step(5);
        Assert.Equal(left, board.SpinAngle, 0.1f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OneWantsSomethingBitten(bool isBitten)
    {
        var apple = Assets.Load<SceneObject>("Items/Apple").Copy(Vector3.Up, Quaternion.Identity).Get<WorldItem>();
        if (isBitten) apple.GetPropertyItem<EdibleItem>().NumberOfBitesTaken = 1;
        var seen = Seen("Items/Apple");
        // The state is taken after the bite is set, since the photo knows only what the state
        // holds. The whole apple goes the same way and must be refused.
        seen.State = apple.BuildWorldItemState(representsInstance: false);
        Assert.Equal(isBitten, Assets.Load<PostcardData>("Terrace/OfABite").IsFulfilledBy(Photo(seen)));
    }
}
