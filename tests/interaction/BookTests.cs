/*
 * Opens, locks, hands over and destroys books in the "Resort" scene, and checks how far they are
 * open and which hand holds what. HoldOpen gives the tests that call it one starting state: the
 * left hand has the book, the right hand its partly opened front cover. From there they act
 * directly on the hand controllers and the book, without another timeline. The last tests use keys
 * or set the openness themselves.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

public sealed class BookTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly BookController book;
    private readonly InteractionHandController left, right;

    public BookTests()
    {
        Resort.Open("Resort");
        World.Current.Scenes.FindAll<BotInventoryController>().ToList().ForEach(static host => host.Enabled = false); // who would take the book
        world.Step(30);
        book = Find<BookController>("IslandBook");
        var hands = Rig.Hands;
        (left, right) = (hands[0].InteractionHandController, hands[1].InteractionHandController);
    }

    public void Dispose() => world.Dispose();

    /// <summary>The left hand has lifted the book, the right one swings the front cover over and holds it there.</summary>
    private void HoldOpen()
    {
        Play("""
            0:   { left: { at: [-.57 .87 .9] } right: { at: [.5 1 .1] } }
            20:  { left: { grip: down } }
            30:  { left: { at: [-.5 1.15 .75] in: 40 } }
            75:  { right: { at: [-.36 1.17 .72] in: 30 } }
            110: { right: { grip: down } }
            120: { right: { at: [-.47 1.24 .72] in: 25 } }
            146: { right: { at: [-.62 1.17 .72] in: 25 } }
            """);
        // The last movement starts at frame 146 and takes 25, so it ends at 171 and 19 steps
        // remain. The cover must stay short of 1, so that the tests can tell a book that goes on
        // opening or closing from one that is held.
        world.Step(190);
        Assert.Equal(0, book.GetSideIndex(right.CurrGrabbedItem));
        Assert.InRange(book.Openness, 0.6f, 0.99f);
    }

    [Fact]
    public void OpensInTwoHandsAndItsPictureStandsUp()
    {
        HoldOpen();
        right.TryRelease(applyReleaseForces: false, forced: true);
        world.Run(1f);
        Assert.Equal(1f, book.Openness);
        Assert.Equal(1f, book.GetContent(1).Transform.Child(0).LocalScale.z);

        book.SetLocked(true);
        // No step lies between the lock and this check, so locking has to shut the book at once.
        Assert.Equal(0f, book.Openness);
        Assert.False(book.GetContent(1).SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void ALockedBookStaysShut()
    {
        HoldOpen();
        right.TryRelease(applyReleaseForces: false, forced: true);
        world.Step(3);
        Assert.InRange(book.Openness, 0.01f, 0.99f); // on its way
        book.SetLocked(true);
        // An opening already under way must not carry on after the lock, hence the further second.
        world.Run(1f);
        Assert.Equal(0f, book.Openness);
    }

    [Fact]
    public void ACoverThatIsCaughtStaysInTheHand()
    {
        HoldOpen();
        var cover = right.CurrGrabbedItem;
        right.TryRelease(applyReleaseForces: false, forced: true);
        book.OpenByItself(false);
        world.Step(3);
        book.UpdateSideGrabbabilities();
        right.GrabGrabbable(cover);
        world.Run(1f);
        // The closing begun by OpenByItself(false) has to stop when the cover is caught, or the
        // openness would fall out of this range.
        Assert.InRange(book.Openness, 0.6f, 0.99f);
    }

    [Fact]
    public void LettingGoOfTheBookLeavesItToTheHandOnItsCover()
    {
        HoldOpen();
        var page = book.GetContent(0).Transform;
        var before = page.Position;
        left.TryRelease(applyReleaseForces: false, forced: true);
        // The right hand held only the cover, and now holds the book itself.
        Assert.Equal(book.GrabbableItem, right.CurrGrabbedItem);

        // The book has turned over inside, and nobody sees it.
        Assert.InRange(Vector3.Distance(before, page.Position), 0f, 0.005f);
    }

    [Fact]
    public void ABookThatIsTurnedOverWhileItChangesHandsKeepsItsWeight()
    {
        HoldOpen();
        right.TryRelease(applyReleaseForces: false, forced: true);
        book.SwitchOpenSides();
        right.GrabGrabbable(book.GrabbableItem); // and the left hand turns it back, by the cover it still has
        Assert.Equal(0, book.GetSideIndex(left.CurrGrabbedItem));

        left.TryRelease(applyReleaseForces: false, forced: true);
        right.TryRelease(applyReleaseForces: false, forced: true);
        Assert.True(book.GrabbableItem.Rigidbody.UseGravity);
    }

    [Fact]
    public void ABookThatGoesAwayLeavesBothHandsFree()
    {
        HoldOpen();
        EngineObject.Destroy(book.SceneObject);
        world.Step(2);
        Assert.Null(left.CurrGrabbedItem);
        Assert.Null(right.CurrGrabbedItem);
    }

    [Fact]
    public void ComesBeforeTheEyesAlsoAtFourFramesASecond()
    {
        world.Take(book);
        Input.Keys.Report(Key.Space, true);
        // Forty steps of 0.25 make ten seconds. Motion that overshoots in such long steps would
        // miss the openness or the angle below.
        world.Step(40, seconds: 0.25f);
        Assert.Equal(1f, book.Openness);
        Assert.InRange(Vector3.Angle(book.Transform.Position - Rig.CameraTransform.Position, Rig.CameraTransform.Forward), 0f, 15f);
    }

    [Fact]
    public void WhoReadsWithBothHandsLikesWithTheUseKey()
    {
        world.GoTo("GuestRoom/InMyBed");
        world.Take(Find<PickupableItem>("SnapBook"));
        Input.Keys.Report(Key.Space, true);
        world.Run(1.5f);
        world.Press(Key.E);
        Assert.Equal("1", World.Current.Scenes.FindAll<BookSocialMediaPostController>().Single().Transform.Find("Likes/Number").Get<Engine.Text>().Value);
    }

    [Fact]
    public void EachOpeningHasAnotherFactWhichIsKept()
    {
        var facts = Find<BookController>("FactBook");
        var number = facts.GetBelow<BookFactNumberPageController>(includeInactive: true).Transform.Find("Number").Get<Engine.Text>();
        var seen = new List<string>();
        foreach (float openness in (float[])[0.15f, 0f, 0.5f, 0f, 0.5f, 0.15f, 0.5f, 0f, 0.5f])
        {
            facts.SetOpenness(openness);
            if (openness == 0.5f) seen.Add(number.Value);
        }
        // Closing fully moves on to the next fact, 0.15 does not: the third 0.5 comes after 0.15
        // only and shows 2 again, the fourth comes after 0 and shows 3.
        Assert.Equal(["1", "2", "2", "3"], seen);

        var page = facts.GetBelow<BookFactPageController>(includeInactive: true);
        page.Enabled = false; // put away while it was open
        page.Enabled = true;
        // Switching the page off and on counts as a new opening, although the openness is still
        // 0.5.
        Assert.Equal("4", number.Value);
    }
}
