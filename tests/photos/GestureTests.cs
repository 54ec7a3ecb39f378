/*
 * Plays scripted hand and mouse movements into the Resort and checks what the gestures bring up: a
 * tool shelf drawn between two hands, and a picture frame held between them. Many tests skip the
 * gesture and call PlaceToolShelf and KillToolshelf directly, to follow what happens to tools and
 * other things as the shelf comes and goes. A second class saves the game between two days to
 * check that a camera taken off the shelf is not there twice.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Photos;

/// <summary>What two free hands can do in the air.</summary>
public sealed class GestureTests : IDisposable
{
    private readonly TestWorld world = new();

    public GestureTests()
    {
        Resort.Open("Resort");
        world.Run(0.5f);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void PulledApartTheyDrawAShelf()
    {
        var gesture = Find<GestureToolSelector>();
        var shelf = gesture.Transform.Find("Shelf").SceneObject;
        // The number before each colon is the frame of its step. The hands begin 0.08 apart with
        // open grips and close five frames after one another, so the gesture must not need both in
        // the same frame.
        const string Together = "0: { left: { at: [-.04 1.4 .4] grip: up } right: { at: [.04 1.4 .4] grip: up } } 20: { left: { grip: down } } 25: { right: { grip: down } }";
        // The hands end 0.3 apart here, which is too little. The next script takes them to 0.7,
        // and in both the movement is over before the grips open.
        Play(Together + " 40: { left: { at: [-.15 1.4 .4] in: 20 } right: { at: [.15 1.4 .4] in: 20 } } 70: { left: { grip: up } right: { grip: up } }", 1f);
        Assert.False(shelf.ActiveSelf); // not far enough

        Play(Together + " 40: { left: { at: [-.35 1.4 .4] in: 30 } right: { at: [.35 1.4 .4] in: 30 } } 80: { left: { grip: up } right: { grip: up } }", 1.5f);
        Assert.True(shelf.ActiveSelf);
        var glove = shelf.GetBelow<BoomerangDispenserTool>();
        Assert.NotNull(glove);

        gesture.KillToolshelf();
        Assert.False(glove.IsActive);
        // Placed twice without being put away between. The two places are 3 apart, so a glove left
        // behind at the first would fail the distance check.
        gesture.PlaceToolShelf(new(2f, 1f, 5f), new(2.6f, 1f, 5f));
        gesture.PlaceToolShelf(new(5f, 1f, 5f), new(5.6f, 1f, 5f));
        Assert.True(glove.IsActive);
        Assert.InRange(Vector3.Distance(glove.Transform.Position, shelf.Transform.Position), 0f, 0.4f);
    }

    [Fact]
    public void WhatLiesOnTheShelfComesAlong()
    {
        var gesture = Find<GestureToolSelector>();
        gesture.PlaceToolShelf(new(-.3f, 1.4f, .4f), new(.3f, 1.4f, .4f));
        // The point is given in the shelf's own coordinates, and the run after it lets the duck
        // settle there before the shelf goes.
        var duck = Assets.Load<PickupableItem>("Items/Duck").Copy(gesture.Transform.Find("Shelf").ToWorldPoint(new(0.17f, 0.02f, 0.05f)), Quaternion.Identity); // beside the tools
        world.Run(0.5f);
        gesture.KillToolshelf();
        Assert.False(duck.IsActive);
        world.GoTo("Square/AtTheQuay");
        gesture.PlaceToolShelf(new(5f, 1f, 5f), new(5.6f, 1f, 5f));
        Assert.True(duck.IsActive);
        Assert.InRange(Vector3.Distance(duck.Transform.Position, gesture.Transform.Find("Shelf").Position), 0f, 0.4f);
    }

    [Fact]
    public void WhatAHandWearsStaysOnItAsTheShelfGoes()
    {
        var gesture = Find<GestureToolSelector>();
        // The hand is moved first and its place read afterwards, so that the shelf appears around
        // it, a little lower, with the glove in reach.
        Play("0: { right: { at: [0 1.3 .4] } }", 0.2f);
        var hand = Rig.Hands[1].Transform.Position;
        gesture.PlaceToolShelf(hand - new Vector3(.3f, .1f, 0f), hand + new Vector3(.3f, -.1f, 0f));
        var glove = gesture.GetBelow<BoomerangDispenserTool>();
        Rig.Hands[1].InteractionHandController.GrabGrabbable(glove.Get<GrabbableItem>());
        world.Run(0.5f);
        gesture.KillToolshelf();
        Assert.True(glove.IsActive);
        Assert.NotNull(glove.CurrentUser);
    }

    [Fact]
    public void AClickThrowsTheBoomerangPastAHost()
    {
        var gesture = Find<GestureToolSelector>();
        gesture.PlaceToolShelf(new(5f, 1f, 5f), new(5.6f, 1f, 5f));
        var glove = gesture.GetBelow<BoomerangDispenserTool>();
        Rig.Hands[1].InteractionHandController.GrabGrabbable(glove.Get<GrabbableItem>());
        world.Run(0.5f);
        var (boomerang, host) = (glove.GetBelow<BoomerangController_Tool>(), World.Current.Scenes.FindAll<HandGestureListener>().First(static h => h.Name == "ThePip"));
        world.Click(host.Transform.Position);
        world.Run(0.5f);
        // At least 1 away shows that it has left the glove, at most 6 that it has not flown off
        // altogether.
        Assert.InRange(Vector3.Distance(boomerang.Transform.Position, glove.Transform.Position), 1f, 6f);

        // Taken off meanwhile, the glove goes to where its shelf is.
        gesture.KillToolshelf();
        // With the shelf put away, stowing hides the boomerang too. It must come back with the
        // next shelf, still below its glove.
        glove.Stow();
        Assert.False(boomerang.IsActive);
        gesture.PlaceToolShelf(new(5f, 1f, 5f), new(5.6f, 1f, 5f));
        world.Run(0.5f);
        Assert.Equal((glove, true), (boomerang.GetAbove<BoomerangDispenserTool>(), boomerang.IsActive));
    }

    /// <summary>
    /// The first script takes 40 frames, and the next two count from its end. For 50 and 46 the
    /// left button goes down at their frame 10 and the right one at 6; the pull starts only at 70.
    /// </summary>
    [Theory] // frames in which its buttons go down
    [InlineData(40, 50)]
    [InlineData(50, 50)]
    [InlineData(50, 46)]
    public void AMousePullsThemApartToo(int left, int right)
    {
        var shelf = Find<GestureToolSelector>().Transform.Find("Shelf").SceneObject;
        Play("0: { mouse: { push: [0 250] in: 20 } }", 40);
        Play($"{left - 40}: {{ mouse: {{ left: down }} }}");
        Play($"{right - 40}: {{ mouse: {{ right: down }} }} 70: {{ mouse: {{ push: [500 0] in: 40 }} }}", 1.8f);
        Assert.True(shelf.ActiveSelf);
        // Letting go of the buttons leaves the shelf standing, but neither hand may go on
        // grabbing.
        Play("0: { mouse: { left: up right: up } }", 0.3f);
        Assert.True(shelf.ActiveSelf);
        Assert.All(Rig.Hands, static h => Assert.False(h.InteractionHandController.IsGrabInputButton()));
    }

    /// <summary>
    /// The same two buttons draw a shelf elsewhere. Over something that can be picked up, the right
    /// hand takes it instead.
    /// </summary>
    [Fact]
    public void BothButtonsAtOnceTakeWhatLiesThere()
    {
        var banana = Find<PickupableItem>("Banana");
        world.PointAt(MousePlayer.MiddleOf(banana), 110);
        Play("0: { mouse: { left: down right: down } }", 1f);
        Assert.Equal(banana, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Fact]
    public void HeldLikeAFrameTheyGetOne()
    {
        var frame = Find<PolaroidFrame>();
        var words = frame.Transform.Parent.Find("OneHand").SceneObject;
        // The hands are at opposite corners but turned alike, which brings up only the hint.
        // Turning the right one by 180 degrees completes the frame, and turning it elsewhere hides
        // it again.
        Play("0: { left: { at: [-.2 1.4 .4] turn: [0 -90 0] } right: { at: [.2 1.6 .4] turn: [0 -90 0] } }", 0.5f);
        Assert.Equal((false, true), (frame.SceneObject.ActiveSelf, words.ActiveSelf)); // one of them has to turn over
        Play("0: { right: { turn: [180 -90 0] } }", 0.5f);
        Assert.Equal((true, false), (frame.SceneObject.ActiveSelf, words.ActiveSelf));
        Play("0: { right: { turn: [0 0 0] } }", 0.3f);
        Assert.False(frame.SceneObject.ActiveSelf);

        // Who turns a thing about in both hands frames nothing.
        Rig.Hands[0].InteractionHandController.GrabGrabbable(Assets.Load<PickupableItem>("Items/Apple").Copy(Rig.Hands[0].Transform.Position, Quaternion.Identity));
        Play("0: { right: { turn: [0 -90 0] } }", 0.3f);
        Assert.False(words.ActiveSelf);
    }
}

/// <summary>The day after.</summary>
public sealed class DrawnShelfTests
{
    private const int Slot = 4;

    [Fact]
    public void ACameraLeftSomewhereIsNotOnTheNextShelfAsWell()
    {
        try
        {
            // Day 0 takes the camera off the shelf and saves; day 1 opens that save and draws a
            // new shelf.
            for (int day = 0; day < 2; day++)
            {
                // Disposed at the end of each pass, after the save, so the second day starts in a
                // world of its own.
                using var world = SavedGame.Open("Resort", Slot, day, seconds: 0.5f);
                World.Current.Scenes.FindAll<GestureToolSelector>().Single().PlaceToolShelf(new(-.3f, 1.4f, .4f), new(.3f, 1.4f, .4f));
                // Single also fails on a second camera of that name, which is the duplicate looked
                // for. On day 1 the one camera must have no parent, as it was left.
                var camera = Assert.Single(World.Current.Scenes.FindAll<AttachItem>(), static i => i.Name == "ShelfCamera");
                Assert.Equal(day == 0, camera.HasParent);
                if (day > 0) break;

                camera.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
                camera.Transform.Position += new Vector3(0f, -0.3f, 0.3f);
                world.Run(1f);
                SavedGame.Save(Slot);
            }
        }
        finally
        {
            // Saves outlive the test, so the slot is emptied even when an assertion fails.
            SaveLoadHelper.DeleteSaveState(Slot);
        }
    }
}
