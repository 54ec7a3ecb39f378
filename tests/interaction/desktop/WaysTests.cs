/*
 * Drives the desktop player with scripted keys and mouse moves and checks where that leads. A test
 * opens a place with Resort.Open, in nearly all cases lets some frames pass, then feeds input
 * through Play, Click, PointAt or raw mouse reports. The outcome is read from TeleportManager, the
 * active scene, the rig or the labels of TeleportGuide. These are reached through statics, so a
 * place must be open before anything in it is looked up. Keys pressed in one script stay down
 * until a later one lets them go, which several tests build on.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Interaction;

/// <summary>How a player with a mouse gets about: by steps, by signposts and gates, and by the travel key.</summary>
public sealed class WaysTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for every test case, rows of a theory included, so
    /// no case starts in a world that another has changed.
    /// </summary>
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Read anew at every use, so a value kept in a local can be compared with where the eyes are
    /// some frames later.
    /// </summary>
    private static Vector3 Eyes => Rig.HMDCamera.Transform.Position;

    /// <summary>
    /// A row that names the same place twice demands that a held key leads nowhere; the others
    /// demand the very next place and no further one.
    /// </summary>
    [Theory]
    [InlineData("Resort", Key.W, "AtTheRailing")]
    [InlineData("AtTheOven", Key.W, "AtTheOven")] // before open sea
    [InlineData("AtTheSweets", Key.W, "AtTheSweets")] // the quay's gates stand across the water
    [InlineData("VEROdirav", Key.W, "AtTheBoard")] // who leans over the counter stays on duty
    [InlineData("InMyRoom", Key.A, "AtMyMirror")] // past the backpack on its hook
    [InlineData("AtTheBar", Key.A, "AtTheBar")] // a step along the counter isn't one over the bridge
    public void WalkingOnLeadsToTheNextPlace(string from, Key key, string to)
    {
        Resort.Open(from);
        world.Step(30);
        // The doubled braces come out as single ones: for Key.W the script reads "0: { keys: { W:
        // down } }". Nothing lets the key go, so it is held for the full 260 frames.
        Play($"0: {{ keys: {{ {key}: down }} }}", 260);
        Assert.Equal(to, TeleportManager.Instance.CurrentZone.Name);
        var eyes = Eyes;
        world.Step(90);
        // The position was taken when the walk should be over. A player still gliding on, or
        // setting off again because the key is held, would fail here.
        Assert.Equal(eyes, Eyes); // until the next step
    }

    [Fact]
    public void WhoCarriesAPancakeToTheCounterDoesNotLeaveTheJob()
    {
        Resort.Open("VEROdirav/AtTheStations");
        world.Step(30);
        // The aim is reached at frame 60 and W goes down at 90, which leaves 310 frames of
        // walking, enough to get past the counter if nothing held the player there.
        Play("0: { mouse: { aim: Critic in: 60 } } 90: { keys: { W: down } }", 400);
        Assert.Equal("AtTheBoard", TeleportManager.Instance.CurrentZone.Name); // not through the gate behind it
    }

    [Fact]
    public void WhoWalksUpToABoardWithAHoleForTheirFaceStaysForThePhoto()
    {
        Resort.Open("Beach/AtTheCrabBoard");
        world.Step(30);
        Play("0: { keys: { W: down } }", 300);
        Assert.Equal("AtTheCrabBoard", TeleportManager.Instance.CurrentZone.Name);
        // Fails on no picture as well as on two, so one walk up to the board has to give exactly
        // one photo.
        Assert.Single(World.Current.Scenes.FindAll<CameraPicture>());
        // Holding the first press for 300 frames did not lead away. The key is let go for five
        // frames so that the second press is a new step, and that one must leave the board.
        Play("0: { keys: { W: up } } 5: { keys: { W: down } }", 200);
        Assert.NotEqual("AtTheCrabBoard", TeleportManager.Instance.CurrentZone.Name);
    }

    [Fact]
    public void WhoReachesOutOfAHoleForTheirFacePutsNoHeadIntoItsRim()
    {
        Resort.Open("Beach/AtTheCrabBoard");
        world.Step(30);
        Play("0: { keys: { W: down } } 60: { keys: { W: up } } 90: { mouse: { aim: Duck in: 60 } } 180: { mouse: { left: down } }", 300);
        // The null-conditional makes an empty hand fail as a wrong name instead of ending the test
        // with an exception.
        Assert.Equal("Duck", Rig.Hands[1].InteractionHandController.CurrGrabbedItem?.Name);
        Assert.Equal(0f, Rig.ScreenFader.ScreenFadeVisualController.FadeColor.a); // in a wall, the view gets dark

        // Nor does anybody climb through it to put the duck down.
        Play("0: { mouse: { push: [-300 60] in: 30 } } 40: { mouse: { left: up } }", 60);
        var eyes = Rig.HMDCamera.Transform;
        // The local eyes is the live transform, so its position has to be copied here. The button
        // went up at frame 40 of 60, and from now on one second may shift the view by 0.3 at most.
        var before = eyes.Position;
        world.Run(1f);
        Assert.False(FindNearest("Duck").IsCurrInHand);
        Assert.InRange(Vector3.Distance(before, eyes.Position), 0f, 0.3f);
    }

    [Fact]
    public void WhatWasSetOffElsewhereTurnsNoEyesOnArrival()
    {
        Resort.Open("Resort");
        world.Step(30);
        DesktopPlayer.Show(Eyes + (Rig.Origin.Right * 3f));
        world.GoTo("Resort/AtTheRailing");
        // Taken after the arrival, since going there may turn the player. What is measured is just
        // the turning of the 120 frames that follow, which a look still bound for the point shown
        // before would bring about.
        var ahead = Rig.Head.Transform.Forward;
        world.Step(120);
        Assert.InRange(Vector3.Angle(ahead, Rig.Head.Transform.Forward), 0f, 1f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(260)]
    public void NobodyWalksOverLavaBeforeThereIsAPath(int toTheRight)
    {
        Resort.Open("Geyser/AtTheLava");
        world.Step(30);
        // The push ends at frame 20 and W goes down at 80, so the view has come to rest before the
        // walk. With 0 the player walks straight ahead, with 260 after a turn to the right.
        Play($"0: {{ mouse: {{ push: [{toTheRight} 0] in: 20 }} }} 80: {{ keys: {{ W: down }} }}", 340);
        Assert.Equal("AtTheLava", TeleportManager.Instance.CurrentZone.Name);
    }

    [Fact]
    public void WhoWalksToTheCampDoesNotLeaveByItsGate()
    {
        Resort.Open("Forest/AmongTheSigns");
        world.Step(30);
        Play("0: { keys: { W: down } }", 300);
        // The camp itself is expected, so stopping short among the signs fails just as going on
        // through the gate does.
        Assert.Equal("AtTheFire", TeleportManager.Instance.CurrentZone.Name);
    }

    [Fact]
    public void ATableIsNotWalkedThrough()
    {
        Resort.Open("Resort");
        world.Step(30);
        Play("0: { keys: { W: down } }", 44);
        // Measured in the rig's own space. The lower bound shows that the player did step forward,
        // the upper one that the table stopped them.
        Assert.InRange(Rig.Origin.ToLocalPoint(Eyes).z, 0.2f, 0.3f);
    }

    [Fact]
    public void APodiumThatHasRisenIsNotWalkedThrough()
    {
        Resort.Open("OnTheStage");
        // The podium has to be up before the walk begins, hence more frames than a plain opening
        // gets elsewhere.
        world.Step(120);
        // A is held for 32 frames and W for the 44 after them; both change in the same frame, so
        // there is no pause between the two directions.
        Play("0: { keys: { A: down } } 32: { keys: { A: up W: down } }", 76);
        var podium = Find<TheaterTrackPayload>("Podium").Transform.Position;
        // Height is dropped, so this is the distance over the floor. Less than 0.2 would mean
        // standing in the podium, more than 0.5 never having come up to it.
        Assert.InRange(MathUtils.SetY(Eyes - podium, 0f).Length, 0.2f, 0.5f);
    }

    /// <summary>
    /// The first text is put between F going down at frame 0 and F going up at 70. Where it lets F
    /// go at 10, the press is a short one, and it takes a click to travel; otherwise the release at
    /// 70 travels to what is pointed at. Escape before either calls the journey off.
    /// </summary>
    [Theory] // while the key is down; where the player is then
    [InlineData("", "AtTheTable")]
    [InlineData("10: { keys: { F: up } } 20: { mouse: { push: [0 100] in: 20 } }", "AtTheTable")] // a short press only shows the places
    [InlineData("10: { keys: { F: up } } 20: { mouse: { push: [0 100] in: 20 } } 64: { mouse: { left: down } } 68: { mouse: { left: up } }", "ToTheBeach")]
    [InlineData("10: { keys: { F: up } } 20: { mouse: { push: [0 100] in: 20 } } 45: { keys: { Escape: down } } 50: { keys: { Escape: up } }", "AtTheTable")]
    [InlineData("20: { mouse: { push: [0 100] in: 20 } }", "ToTheBeach")]
    [InlineData("20: { mouse: { push: [0 100] in: 20 } } 50: { keys: { Escape: down } } 55: { keys: { Escape: up } }", "AtTheTable")]
    public void OnlyWhoPointsAtAPlaceGoesThere(string meanwhile, string zone)
    {
        Resort.Open("Resort");
        world.Step(90);
        string arrived = TeleportManager.Instance.CurrentZone.Name;
        // Starts out as the present zone and changes with a teleport, so "AtTheTable" at the end
        // means that none took place. Listening keeps the name of the zone that was chosen, even
        // if another scene has been opened by the time of the check.
        TeleportManager.Instance.OnTeleport += (to, _) => arrived = to.Name;
        Play($"0: {{ keys: {{ F: down }} }} {meanwhile} 70: {{ keys: {{ F: up }} }}", 100);
        Assert.Equal(zone, arrived);
        // None of the keys and clicks above may have opened the backpack as well.
        Assert.False(BackpackShoulderZone.LastAwokenShoulderZone.Backpack.IsDeployed);
    }

    [Fact]
    public void WaysBehindThePlayerAreNamedAtTheEdge()
    {
        Resort.Open("SunkenShip");
        world.Step(60);
        Play("0: { keys: { F: down } }", 30);
        // Comparing the sequences checks number and order too: exactly two labels, the left one
        // first. Single also demands that there is one guide and no more.
        Assert.Equal(["← To the square", "At the broken stern →"], World.Current.Scenes.FindAll<TeleportGuide>().Single().AllBelow<Label>().Select(static l => l.Text));
    }

    [Theory]
    [InlineData("Resort", "Signpost", "To the beach")]
    [InlineData("Resort", "SquareSignpost", "Square")]
    [InlineData("Resort/InTheCorridor", "Lift", "Square")] // to which the terrace's signpost leads, too
    public void TheNameOfAWayHangsOnItsSignpostOrDoor(string from, string signpost, string name)
    {
        Resort.Open(from);
        world.Step(60);
        Play("0: { keys: { F: down } }", 30);
        var label = Find<TeleportGuide>().AllBelow<Label>().Single(l => l.Text == name).GetAbove<Layout>();
        var board = Rig.HMDCamera.WorldToViewport(Find<TeleportScenery>(signpost).Transform.ToWorldPoint(new(0f, 1.4f, 0f)));
        // Shift counts from the middle of the panel, the viewport from its edge, so a label right
        // on its signpost has a share of board.x - 0.5. With the board at 0.7 it may lie between
        // 0.15 and 0.25 of the width.
        Assert.InRange(label.Shift.x / label.GetAbove<Panel>().Size.x, board.x - 0.55f, board.x - 0.45f);
    }

    [Theory] // how far one looks to the right, and down
    [InlineData("Forest", 90, 0)]
    [InlineData("Resort", 40, 30)]
    public void NamesOfWaysAreReadable(string place, int right, int down)
    {
        Resort.Open(place);
        world.Step(30);
        // Both turns run side by side and the shorter ends first: for 40 and 30 there are 40
        // rounds, and the last ten move sideways alone.
        for (int i = 0; i < Math.Max(right, down); i++)
        {
            Input.Mouse.ReportMove(default, new Vector2(i < right ? 14f : 0f, i < down ? -14f : 0f));
            world.Step(1);
        }
        Play("0: { keys: { F: down } }", 60);
        var names = Find<TeleportGuide>().AllBelow<Label>().Select(static l => l.GetAbove<Layout>()).ToArray();
        // With few or no names the checks below would pass without showing anything.
        Assert.True(names.Length > 5);
        // Half the panel, as shifts count from its middle. A name 40 high at a shift of 100
        // reaches up to 120, and that must stay within this half; the 0.1 leaves room for
        // rounding.
        var most = names[0].GetAbove<Panel>().Size * 0.5f;
        foreach (var name in names)
        {
            Assert.True(
                MathF.Abs(name.Shift.y) + (name.Place.Size.y * 0.5f) < most.y + 0.1f
                    && MathF.Abs(name.Shift.x) + (name.Place.Size.x * 0.5f) < most.x + 0.1f,
                $"{name.GetBelow<Label>().Text} is cut off");
            foreach (var other in names)
            {
                // Two boxes are clear of each other once their middles are half of both sizes
                // apart on one axis, be it x or y. Names 80 and 120 wide need 100 between their
                // middles.
                var (apart, room) = (name.Shift - other.Shift, (name.Place.Size + other.Place.Size) * 0.5f);
                Assert.True(
                    name == other || MathF.Abs(apart.x) >= room.x || MathF.Abs(apart.y) >= room.y,
                    $"{name.GetBelow<Label>().Text} lies over {other.GetBelow<Label>().Text}");
            }
        }
    }

    [Fact]
    public void NamesOfWaysStayWhereTheyAreWhenSomebodySpeaks()
    {
        Resort.Open("Resort/AtTheStove");
        foreach (var host in World.Current.Scenes.FindAll<BotInventoryController>()) host.SceneObject.SetActive(false); // they say this and that
        world.Step(30);
        Play("0: { keys: { F: down } }", 30);
        var names = Find<TeleportGuide>().AllBelow<Label>().Select(static l => l.GetAbove<Layout>()).ToArray();
        // The array keeps the shifts of this moment while names stays live. Left as a lazy query,
        // it would be read at the comparison and the shifts compared with themselves.
        var places = names.Select(static n => n.Shift).ToArray();
        var captions = CaptionManager.Instance;
        captions.AddCaption(
            new Caption(CaptionType.Speech, "All aboard for the beach, the square and the forest!", 0f, this)
            {
                LocalSourcePosition = Rig.HMDCamera.ViewportToWorld(new(0.3f, 0.7f, 1f)),
            });
        world.Run(1f);
        Assert.Equal(places, names.Select(static n => n.Shift));
        foreach (var (name, place) in names.Zip(places))
        {
            var whole = name.GetAbove<Panel>().Size;
            // Turns shift and size into shares of the view, where the middle is 0.5, because that
            // is how the captions' cards are measured. The rectangle below wants a corner, hence
            // the middle less half the size.
            var (middle, size) = (new Vector2((place.x / whole.x) + 0.5f, (place.y / whole.y) + 0.5f), new Vector2(name.Place.width / whole.x, name.Place.height / whole.y));
            // As names may not move aside, one that a card covers has to be switched off; one that
            // is still shown must have no card over it.
            Assert.True(
                !name.IsActive || captions.GetBelow<CaptionHUDController>().FindCardOver(new(middle - (size * 0.5f), size)) == default,
                $"{name.GetBelow<Label>().Text} lies under what is said");
        }
    }

    [Fact]
    public void NamesOfWaysLeaveANewMemoryAndTheViewFromOutsideFree()
    {
        Resort.Open("AtTheEasel");
        var memory = TidewickWatchManager.Instance.MemoryTrophyPrefab.Copy(Rig.HMDCamera.Transform.Position, Quaternion.Identity);
        memory.SetGoalData(Assets.Load<GoalData>("Goals/RangTheBell"));
        world.Run(0.5f);
        Assert.True(memory.HasAppeared);
        Play("0: { keys: { V: tap } } 5: { keys: { F: down } }", 60);
        var cards = CaptionManager.Instance.GetBelow<CaptionHUDController>().FindCardsBeforeEyes().ToArray();
        // Both the memory and the view from outside have to be up, or there would be nothing for
        // the names to keep clear of.
        Assert.Equal(2, cards.Length);
        // Names that are switched off can't cover anything and are left out; the check after this
        // makes sure that some are still shown.
        var names = Find<TeleportGuide>().AllBelow<Label>().Select(static l => l.GetAbove<Layout>()).Where(static n => n.IsActive).ToArray();
        Assert.NotEmpty(names);
        foreach (var name in names)
        {
            var whole = name.GetAbove<Panel>().Size;
            var middle = new Vector2((name.Shift.x / whole.x) + 0.5f, (name.Shift.y / whole.y) + 0.5f);
            var size = new Vector2(name.Place.width / whole.x, name.Place.height / whole.y);
            Assert.False(Array.Exists(cards, c => c.Overlaps(new(middle - (size * 0.5f), size))), $"{name.GetBelow<Label>().Text} lies over a card");
        }
    }

    [Theory]
    [InlineData("DiveSite/OnTheBoat", "At the workshop", "AtTheWorkshop")] // through the stern, which is a place, too
    [InlineData("Studio", "Square", "AtTheFountain")] // where the signs lead, and not to the edge that is nearest
    [InlineData("Square", "My room", "InMyRoom")]
    [InlineData("Resort", "My room", "InMyRoom")] // high over the terrace, and its mirror nearer
    public void ANameUnderThePointerIsWhereThePlayerGoes(string from, string title, string to)
    {
        Resort.Open(from);
        world.Step(60);
        world.PointAt(Find<TeleportZone>(to).Position, 200);
        Play("0: { keys: { F: down } }", 10);
        // Single throws if the title is missing or there twice, so there is no doubt which name is
        // meant.
        var name = Find<TeleportGuide>().AllBelow<Label>().Single(l => l.Text == title).GetAbove<Layout>();
        var player = Find<DesktopPlayer>();
        for (int i = 0; i < 60; i++)
        {
            // Steers by what is left of the way: a tenth of the gap per frame, measured anew each
            // time, so it still gets there if the name shifts. Shift is divided by the panel's
            // height and Pointer halved to bring both to one unit. A gap of 0.2 on a view 1000
            // pixels high gives a move of 20.
            Input.Mouse.ReportMove(default, ((name.Shift / name.GetAbove<Panel>().Size.y) - (player.Pointer * 0.5f)) * (Rig.HMDCamera.PixelHeight * 0.1f));
            world.Step();
        }
        Play("0: { keys: { F: up } }", 100);
        Assert.Equal(to, TeleportManager.Instance.CurrentZone.Name);
    }

    [Theory] // the boatyard and the reef each have a signpost to the square
    [InlineData("DiveSite/AtTheCapstan", "ToTheSquare")]
    [InlineData("DiveSite/OnTheSeaBed", "FromTheReef")]
    public void OfTwoWaysToOnePlaceTheNearerIsOffered(string place, string way)
    {
        Resort.Open(place);
        // Single fails if both ways are offered, and the name then tells whether it is the right
        // one of the two.
        Assert.Equal(way, TeleportManager.Instance.GetReachableZones().Single(static z => z.LinkedSceneName == "Resort").Name);
    }

    [Theory] // what is clicked on, where that leads
    [InlineData("Signpost/Words", "Beach")]
    [InlineData("Terrace/Television", "Resort")]
    public void AClickOnASignpostLeadsElsewhere(string thing, string place)
    {
        Resort.Open("Resort");
        world.Step(30);
        // "Signpost/Words" stands for parent and child. The child's name alone would not do, as
        // other signposts have Words of their own.
        string[] path = thing.Split('/');
        world.Click(World.Current.Scenes.FindAll<Transform>().First(t => t.Name == path[1] && t.Parent?.Name == path[0]).Position);
        world.Run(2f);
        Assert.Equal(place, World.Current.Scenes.Active.Name);
    }

    [Theory] // from where, on what, also far away and beside somebody
    [InlineData("AtTheTable", "SquareSignpost")]
    [InlineData("OnTheStage", "Galley")]
    [InlineData("OnTheStage", "Boatyard")]
    public void AClickOnASignpostLeadsToAPlaceNearby(string zone, string sign)
    {
        Resort.Open(zone);
        world.Step(30);
        world.Click(World.Current.Scenes.FindAll<Transform>().First(t => t.Name == "Words" && t.Parent?.Name == sign).Position);
        world.Run(2f);
        Assert.Equal("AtTheFountain", TeleportManager.Instance.CurrentZone.Name);
    }

    [Fact]
    public void GlassesAreNoObstacleBeforeASignpost()
    {
        Resort.Open("AtTheTable");
        // They sit before the eyes, where the way to the signpost begins, so a click that took
        // them for an obstacle would not get to the words.
        Find<AttachItem>("SunGlasses").ForceAttachTo(Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().GlassesAttachPoint, playEffects: false, mute: true);
        world.Step(30);
        world.Click(World.Current.Scenes.FindAll<Transform>().First(static t => t.Name == "Words" && t.Parent?.Name == "SquareSignpost").Position);
        world.Run(2f);
        Assert.Equal("AtTheFountain", TeleportManager.Instance.CurrentZone.Name);
    }

    [Fact]
    public void TheTravelKeyMeansASignpostThatIsPointedAtWhileItIsHeld()
    {
        Resort.Open("AtTheChimes");
        world.Step(60);
        Play("0: { keys: { F: down } }", 30);
        world.PointAt(World.Current.Scenes.FindAll<Transform>().First(static t => t.Name == "Words" && t.Parent?.Name == "GamesSignpost").Position, 60);
        // Checked while F is still down, so this is about what the key would lead to and not about
        // the journey.
        Assert.Equal("AtTheStones", TeleportManager.Instance.CurrentlyHighlightedZone.Name);
    }

    [Fact]
    public void OnlyWhoHasMovedTheMouseSinceTheyWereShownAGateMeansIt()
    {
        Resort.Open("Resort");
        world.Step(30);
        var words = World.Current.Scenes.FindAll<Transform>().First(static t => t.Name == "Words" && t.Parent?.Name == "Signpost").Position;
        // Turns the view to the words without a move of the mouse. The same click is then made
        // twice, and what differs is that PointAt moves the mouse before the second.
        DesktopPlayer.Show(words);
        world.Run(2f);
        Click();
        Assert.Equal("Resort", World.Current.Scenes.Active.Name);

        world.PointAt(words, 10);
        Click();
        Assert.Equal("Beach", World.Current.Scenes.Active.Name);

        // Presses for five frames, then leaves two seconds for a journey, so that staying is
        // checked after the same wait as leaving.
        void Click()
        {
            world.HoldButton(true);
            world.Step(5);
            world.HoldButton(false);
            world.Run(2f);
        }
    }

    [Theory] // to a place nearby, and to another scene
    [InlineData("Galley", "AtTheBoard", "Resort")]
    [InlineData("Boatyard", "AtTheCapstan", "DiveSite")]
    public void AClickThroughAGateLeadsThere(string gate, string zone, string scene)
    {
        Resort.Open("Resort");
        world.GoTo("Square/AtTheFountain");
        // Arch occurs under more than one gate, so the parent has to match too. The point clicked
        // on lies 1.5 up in the arch's own space.
        var opening = World.Current.Scenes.FindAll<Transform>().First(t => t.Name == "Arch" && t.Parent?.Name == gate);
        world.Click(opening.ToWorldPoint(new(0f, 1.5f, 0f)));
        world.Run(2f);
        // Both are compared because one gate stays within Resort while the other opens another
        // scene.
        Assert.Equal((zone, scene), (TeleportManager.Instance.CurrentZone.Name, World.Current.Scenes.Active.Name));
    }

    [Fact]
    public void WhoWavesAtSomebodyBeforeAnArchStays()
    {
        Resort.Open("AtTheFountain");
        world.Step(200);
        Play("0: { mouse: { aim: TheIris in: 30 } } 60: { mouse: { left: down } } 68: { mouse: { left: up } }", 200);
        Assert.Equal("AtTheFountain", TeleportManager.Instance.CurrentZone.Name);
    }

    [Theory] // from where, what is aimed at, that leads to
    [InlineData("GuestRoom/InMyRoom", "Door", "InTheCorridor")]
    [InlineData("GuestRoom/InTheCorridor", "Bathroom", "InMyBathroom")]
    [InlineData("GuestRoom/InTheCorridor", "Lift", "AtTheFountain")]
    [InlineData("Square/AtTheFountain", "Arch", "AtTheBoard")]
    public void TheTravelKeyAimsThroughDoorsAndGates(string from, string thing, string to)
    {
        Resort.Open("Resort");
        world.GoTo(from);
        // Name and target together pick the way, since a name such as Arch is not unique and
        // scenery may have no target.
        var way = World.Current.Scenes.FindAll<TeleportScenery>().First(s => s.Name == thing && s.Target?.Name == to);
        world.PointAt(way.Transform.ToWorldPoint(new(0f, 1.3f, 0f)), 80);
        // The script ends one frame after the key goes up; the journey itself falls into the two
        // seconds that follow.
        Play("0: { keys: { F: down } } 160: { keys: { F: up } }", 161); // until a door stands open
        world.Run(2f);
        Assert.Equal(to, TeleportManager.Instance.CurrentZone.Name);
    }

    [Theory] // when all names come up; frames for which the pointer rests there before
    [InlineData(0)]
    [InlineData(200)]
    public void WhoPointsAtAGateAndPressesTheTravelKeyGoesThroughIt(int rest)
    {
        Resort.Open("AtTheFountain");
        world.Step(100);
        var gate = World.Current.Scenes.FindAll<TeleportScenery>().First(static s => s.Target?.Name == "InTheFrontRow");
        world.PointAt(gate.Transform.ToWorldPoint(new(0f, 1.3f, 0f)), 80);
        world.Step(rest);
        // Forty frames count as holding the key, so letting go travels; a press of ten would just
        // show the names.
        Play("0: { keys: { F: down } } 40: { keys: { F: up } }", 41);
        world.Run(2f);
        Assert.Equal("InTheFrontRow", TeleportManager.Instance.CurrentZone.Name);
    }

    [Theory]
    [InlineData("GuestRoom/InMyRoom")] // high over the terrace
    [InlineData("Kitchenette/InMyKitchen")]
    public void InAHouseTheTravelKeyAimsThroughNoWall(string from)
    {
        Resort.Open("Resort");
        world.GoTo(from);
        Play("0: { keys: { F: down } }", 30);
        var teleports = TeleportManager.Instance;
        var places = new HashSet<string>();
        TeleportZone named = null;
        for (int i = 0; i < 300; i++)
        {
            // Sweeps the view round to the right while it goes up and down, 30 frames each way, so
            // 300 frames make five such waves and cover walls at several heights.
            Input.Mouse.ReportMove(default, new Vector2(30f, i % 60 < 30 ? 12f : -12f));
            world.Step();
            // A zone can also be highlighted because its name is under the pointer, which is
            // allowed through walls. Such a zone is left out, so what counts is aiming at the
            // place itself. The name compared is the one noted at the end of the frame before.
            if (teleports.CurrentlyHighlightedZone is { } aimedAt && aimedAt != named) places.Add(aimedAt.GetAbove<ScenePlace>().House);
            named = teleports.Named;
        }
        // Fails on a place in another house, and also if nothing was aimed at during the whole
        // sweep.
        Assert.Equal(["My room"], places);
        Assert.InRange(World.Current.Scenes.FindAll<TeleportGuide>().Single().AllBelow<Label>().Length, 5, 11);
    }

    [Fact]
    public void OutOfTheGamesRoomTheTravelKeyAimsThroughNoWall()
    {
        Resort.Open("Mountain/Mountain_GamesRoom");
        world.Step(30);
        Play("0: { keys: { F: down } }", 30);
        var teleports = TeleportManager.Instance;
        TeleportZone named = null;
        float farthestAside = 0f; // from its open side, which is behind one
        for (int i = 0; i < 300; i++)
        {
            Input.Mouse.ReportMove(default, new Vector2(30f, i % 60 < 30 ? 12f : -12f));
            world.Step();
            // The ray is turned into the rig's space and laid flat, so 0 degrees is straight out
            // of the open side and 180 is right into the wall ahead.
            if (teleports.CurrentlyHighlightedZone is { } aimedAt && aimedAt != named)
                farthestAside = MathF.Max(farthestAside, Vector3.Angle(MathUtils.SetY(Rig.Origin.ToLocalDirection(teleports.Aim.Ray.direction), 0f), Vector3.Back));
            named = teleports.Named;
        }
        // The lower bound fails if nothing was ever aimed at, as the value then stays 0; the upper
        // one fails once a place is aimed at beyond the edge of the opening.
        Assert.InRange(farthestAside, 10f, 52f);
    }
}
