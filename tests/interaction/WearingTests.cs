/*
 * Puts hats, glasses, monocles and a moustache onto the attach points of the player's head or a
 * host's face, and checks what hangs there afterwards. Some tests go the whole way by scripted
 * mouse and Space key; others attach the item directly to reach their starting state and script
 * only the step in question. In these scripts Space brings the hand to the face, and the order in
 * which Space and the left button go down and up decides whether something is put on or taken off.
 * The constructor steps the Resort scene 60 frames first.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>What goes onto faces: the player's own, and those of hosts.</summary>
public sealed class WearingTests : IDisposable
{
    private readonly TestWorld world = new();

    public WearingTests()
    {
        Resort.Open("Resort");
        world.Step(60);
    }

    public void Dispose() => world.Dispose();

    private static PlayerPropertyItem Player => Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>();
    /// <summary>
    /// Gives null when nothing hangs on the point, and otherwise the name of its first item only.
    /// </summary>
    private static string WornOn(AttachPoint point) => point.FirstAttachedItem is { } worn ? worn.Name : null;

    [Fact]
    public void TheMouseWearsAMoustacheAndTakesItOffAgain()
    {
        // The button goes up at 200 while Space is still down until 210, so the moustache is let
        // go at the face.
        Play(
            "0: { mouse: { aim: FalseMoustache in: 40 } } 110: { mouse: { left: down } } 130: { keys: { Space: down } } 200: { mouse: { left: up } } 210: { keys: { Space: up } }",
            230);
        Assert.Equal("FalseMoustache", WornOn(Player.MouthAttachPoint));

        // Here Space comes first and the hand is empty, so the button at 60 closes the hand on
        // what is worn.
        Play("0: { keys: { Space: down } } 60: { mouse: { left: down } } 80: { keys: { Space: up } }", 160);
        Assert.Null(WornOn(Player.MouthAttachPoint));
    }

    [Fact]
    public void AClickTakesGlassesOffIntoTheHandAndTheNextOnePutsThemDown()
    {
        var glasses = Find<AttachItem>("SunGlasses");
        glasses.ForceAttachTo(Player.GlassesAttachPoint, playEffects: false, mute: true);
        // The pointer rests on the lemon, yet with Space down the click has to take the glasses.
        // The button is up again from 130, so they stay in the hand without being held by it.
        Play("0: { mouse: { aim: Lemon in: 40 } } 60: { keys: { Space: down } } 120: { mouse: { left: down } } 130: { mouse: { left: up } } 150: { keys: { Space: up } }", 240);
        Assert.True(glasses.PickupableItem.IsCurrInHand);

        Play("0: { mouse: { aim: Mug in: 40 } } 90: { mouse: { left: down } } 100: { mouse: { left: up } }", 260);
        Assert.False(glasses.PickupableItem.IsCurrInHand);
        Assert.InRange(glasses.Transform.Position.y, 0.7f, 1f); // and not on the floor
    }

    /// <summary>While it leaves the player's sight, no hand can take it.</summary>
    [Theory]
    [InlineData("SunGlasses", true, false)]
    [InlineData("SunGlasses", false, true)] // with a saved game
    [InlineData("Monocle", true, false)]
    public void WhatIsPutOnFadesAndWhatComesBackHasFaded(string thing, bool isPutOn, bool hasFaded)
    {
        var point = thing == "Monocle" ? Player.LeftMonocleAttachPoint : Player.GlassesAttachPoint;
        // The effects make the difference: with them the fading has only just begun after three
        // frames, and without them the item counts as faded from the start.
        var worn = Find<AttachItem>(thing).ForceAttachTo(point, playEffects: isPutOn, mute: true);
        world.Step(3);
        Assert.Equal(hasFaded, worn.ParentPoint.Get<AttachPointPlayerHeadgearModifier>().GetChildGrabbability(0, worn.ChildPoint));
    }

    [Fact]
    public void WhoTakesOffAHatDoesNotTakeWhatThePointerIsOn()
    {
        var hat = Find<AttachItem>("CaptainHat");
        hat.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        hat.ForceAttachTo(Player.HatAttachPoint, playEffects: false, mute: true);
        // Space goes down only 10 frames before the button, so hat and lemon both offer themselves
        // to the click.
        Play("0: { mouse: { aim: Lemon in: 40 } } 100: { keys: { Space: down } } 110: { mouse: { left: down } } 200: { keys: { Space: up } }", 220);
        Assert.True(hat.PickupableItem.IsCurrInHand);
    }

    [Theory]
    [InlineData(9)] // only tapped
    [InlineData(110)]
    public void AHatComesFromItsStandRightOntoTheHead(int frames)
    {
        // The entry with a plus sign counts from the one before it: Space goes up at 139 or at
        // 240, in both cases before the button does at 250.
        Play($$"""
            0: { mouse: { aim: StrawHat in: 40 } }
            110: { mouse: { left: down } }
            130: { keys: { Space: down } }
            +{{frames}}: { keys: { Space: up } }
            250: { mouse: { left: up } }
            """, 260);
        Assert.Equal("StrawHat", WornOn(Player.HatAttachPoint));
    }

    [Fact]
    public void WhoTriesOnTheNextHatHasTheLastOneInTheHand()
    {
        world.GoTo("Playground/AtTheHats");
        var (crown, cap) = (Find<AttachItem>("Crown"), Find<AttachItem>("PropellerCap"));
        crown.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        crown.ForceAttachTo(Player.HatAttachPoint, playEffects: false, mute: true);
        world.Take(cap);
        // The cap in the hand goes onto the head that already wears the crown, so the two must
        // change places.
        Play("0: { keys: { Space: down } } 90: { keys: { Space: up } }", 150);
        Assert.Equal("PropellerCap", WornOn(Player.HatAttachPoint));
        Assert.True(crown.PickupableItem.IsCurrInHand);
    }

    [Fact]
    public void ASecondMonocleIsForTheOtherEye()
    {
        var (first, second) = (Find<AttachItem>("Monocle").WorldItem.Copy().GetPropertyItem<AttachItem>(), Find<AttachItem>("Monocle"));
        first.ForceAttachTo(Player.LeftMonocleAttachPoint, playEffects: false, mute: true);
        world.Take(second);
        // Tries presses of 6, 9, 12 and so on up to 117 frames until the monocle stays on. After
        // each try the first one must still be on its eye.
        for (int frames = 6; !second.HasParent && frames < 120; frames += 3) // who lets go of the key too early tries again
        {
            Play($"0: {{ keys: {{ Space: down }} }} {frames}: {{ keys: {{ Space: up }} }}", frames + 30);
            Assert.Equal(first, Player.LeftMonocleAttachPoint.FirstAttachedItem);
        }
        Assert.True(second.HasParent);
    }

    [Theory]
    [InlineData("AtTheTable", 0.3f)] // by its top
    [InlineData("AtTheTable", 0.1f)]
    [InlineData("AtThePostcards", 0.2f)] // a step away
    public void AHatGoesBackOntoTheStandThatIsPointedAt(string zone, float height)
    {
        world.GoTo($"Resort/{zone}");
        var (hat, stand) = (Find<AttachItem>("StrawHat"), Find<AttachItem>("HighStand"));
        world.PointAt(MousePlayer.MiddleOf(hat), 110);
        world.HoldButton(true);
        world.Step(40); // the step there
        world.PointAt(stand.Transform.Position + new Vector3(-0.3f, 0.4f, 0f), 80);
        // Makes sure that the hat has really left, since the last check would also pass for one
        // that had hung on the stand all along.
        Assert.False(hat.HasParent);
        world.PutOn(stand.Transform.ToWorldPoint(Vector3.Up * height));
        world.Run(0.5f);
        Assert.Equal(stand, hat.ParentItem);
    }

    [Fact]
    public void PipWearsWhatTheMouseHoldsToHisFace()
    {
        // Laid within reach of the host, so that one script can take it and lead it to his face
        // without a walk.
        Find<AttachItem>("FalseMoustache").Transform.Position = new Vector3(0.22f, 0.8f, -0.46f); // on the table before him
        Play("0: { mouse: { aim: FalseMoustache in: 40 } } 110: { mouse: { left: down } } 130: { mouse: { aim: ThePip in: 50 } } 260: { mouse: { left: up } }", 330);
        Assert.Equal("FalseMoustache", WornOn(World.Current.Scenes.FindAll<Bot>().Single(static b => b.Name == "ThePip").MouthAttachPoint));
    }

    [Fact]
    public void AMonocleMakesRoomForGlassesAndGivesThemTheirSizeBack()
    {
        Find<AttachItem>("Monocle").ForceAttachTo(Player.LeftMonocleAttachPoint, playEffects: false, mute: true);
        var glasses = Find<AttachItem>("SunGlasses");
        glasses.ForceAttachTo(Player.GlassesAttachPoint, playEffects: false, mute: true);
        world.Run(1.5f);
        // Putting on the glasses must have pushed the monocle off its eye, without any call that
        // detaches it.
        Assert.Equal((null, "SunGlasses"), (WornOn(Player.LeftMonocleAttachPoint), WornOn(Player.GlassesAttachPoint)));
        Assert.True(Player.GlassesAttachPoint.Transform.Find("Tint").SceneObject.ActiveInHierarchy);
        Assert.InRange(glasses.Transform.WorldScale.x, 0.5f, 0.6f);

        glasses.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // Checked without a frame in between: size and tint go back at the moment of detaching,
        // not over time.
        Assert.InRange(glasses.Transform.WorldScale.x, 0.99f, 1.01f);
        Assert.False(Player.GlassesAttachPoint.Transform.Find("Tint").SceneObject.ActiveInHierarchy);
    }
}
