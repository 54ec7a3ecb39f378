/*
 * Drives the desktop mouse through a TestWorld and checks what levers, dials, buttons and loose
 * things have done by the end. A test opens a zone, steps the world, looks its target up by name,
 * aims, presses and releases, and then runs the world on before it asserts, because the hand needs
 * frames to follow the pointer. FlyTo, Rush, Tap and ClickAndAtOncePress hold the gestures that
 * several tests share. They act on the global state behind Resort, World.Current, Rig and
 * Input.Mouse, so a zone has to be open before anything is looked up or aimed at.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Interaction;

/// <summary>What a short press of the mouse does to levers, dials, buttons, hosts and what lies ready.</summary>
public sealed class ClickingTests : IDisposable
{
    /// <summary>
    /// xUnit builds a new instance of the class for each case, so every row of data starts with a
    /// world of its own and Dispose ends it.
    /// </summary>
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Read anew at each use, so the nearest thing is the one nearest to where the guest stands at
    /// that moment, also after GoTo.
    /// </summary>
    private static Vector3 Eyes => Rig.HMDCamera.Transform.Position;

    [Theory] // and back again
    [InlineData("AtTheOven", "Door")]
    [InlineData("InMyBathroom", "Handle")] // of the tap
    [InlineData("AtTheGrill", "Dial")] // on and off
    public void AClickTakesWhatStandsAtOneEndToTheOther(string zone, string name)
    {
        Resort.Open(zone);
        world.Step(60);
        var thing = World.Current.Scenes.FindAll<GrabbableHinge>().Where(h => h.Name == name).MinBy(static h => Vector3.Distance(h.Transform.Position, Eyes));
        foreach (float end in (float[])[1f, 0f])
        {
            // A hinge that starts locked at its upper end has its goals turned round: 1 - 1 = 0
            // after the first click, and 1 - 0 = 1 after the second. Others go to 1 and then back
            // to 0.
            float goal = thing.InitialLock == LimitedIndirectGrabbableController.LockingPosition.Upper ? 1f - end : end;
            // The aim is done by 30 and the press lasts only from 90 to 98, so it is a click and
            // not a drag. The rest, up to 210, is for the hinge to reach its end.
            Play($"0: {{ mouse: {{ aim: {name} in: 30 }} }} 90: {{ mouse: {{ left: down }} }} 98: {{ mouse: {{ left: up }} }}", 210);
            Assert.Equal(goal, thing.NormalizedAxisValue, 0.05f);
            // A click moves the hinge without leaving it in the hand, otherwise the second round
            // would start with a hand that is already full.
            Assert.Null(Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        }
    }

    [Fact] // rolled out, its bar is right above the guest
    public void WhoRollsTheAwningInSeesItGo()
    {
        Resort.Open("Resort");
        world.Step(60);
        var awning = Find<ButtonMovesLever>().Transform;
        // Two presses with three seconds after each, so that the view is judged after the second
        // move and not the first.
        for (int i = 0; i < 2; i++)
        {
            world.Press(awning.Parent.Find("Push/BigButton"));
            world.Run(3f);
        }
        var seen = Rig.HMDCamera.WorldToViewport(awning.Find("Bar").Position);
        // x and y between 0 and 1 put the bar inside the picture. z has to be above 0 as well,
        // since a point behind the camera can also land within those bounds.
        Assert.True(seen is { x: > 0f and < 1f, y: > 0f and < 1f, z: > 0f }, $"It is at {seen}");
    }

    [Theory]
    [InlineData("AtTheBar", "Handle", "SodaGlass", 0f)] // the soda ran on
    [InlineData("AtTheLauncher", "Lever", "WhaleCake", 0f)]
    [InlineData("AtTheMagnets", "Plunger", "Ball", 1f)]
    public void WhatSpringsBackDoesSoAlsoForWhoTakesSomethingElseMeanwhile(string zone, string name, string other, float rest)
    {
        Resort.Open(zone);
        world.Step(60);
        var lever = World.Current.Scenes.FindAll<LimitedIndirectGrabbableController>().Where(h => h.Name == name).MinBy(static h => Vector3.Distance(h.Transform.Position, Eyes));
        var next = World.Current.Scenes.FindAll<PickupableItem>().Where(i => i.Name == other).MinBy(static i => Vector3.Distance(i.Transform.Position, Eyes));
        ClickAndAtOncePress(lever, next);
        // The end at which a lever rests differs: the plunger returns to 1, the other two to 0.
        Assert.Equal(rest, lever.NormalizedAxisValue, 0.01f);
    }

    [Theory] // before it has begun to move: the syrup ran on
    [InlineData("AtTheSweets")]
    [InlineData("AtTheBar")]
    public void AHandleThatSpringsBackStaysUpForWhoClicksElsewhereAsTheHandArrives(string zone)
    {
        Resort.Open(zone);
        world.Step(60);
        var handle = FindLever("Handle");
        var floor = Rig.Origin.ToWorldPoint(new(0f, 0f, 0.3f));
        FlyTo(MousePlayer.MiddleOf(handle));
        Tap();
        Rush(floor);
        // The wait ends at the first step in which the handle is held, so the tap below comes
        // before it has moved far. With the bound of 40 steps, a handle that is never reached
        // fails the assertion and does not hang the test.
        for (int i = 0; i < 40 && !handle.IsHeld; i++) world.Step();
        Assert.True(handle.IsHeld);
        // The pointer has been on the floor since Rush, so this click means nothing there. It must
        // not cut off the handle's way back to 0.
        Tap();
        world.Run(1.5f);
        Assert.Equal(0f, handle.NormalizedAxisValue, 0.01f);
    }

    [Fact]
    public void AKnobTurnsToItsEndAlsoForWhoPressesAButtonMeanwhile()
    {
        Resort.Open("InMyLivingRoom");
        world.Step(60);
        var television = World.Current.Scenes.FindAll<PushableButton>().First(static b => b.Name == "TvButton");
        // The knob is looked for beside the television's button and not beside the guest, as other
        // things may share its name.
        var volume = World.Current.Scenes.FindAll<GrabbableHinge>().Where(static h => h.Name == "Volume").MinBy(h => Vector3.Distance(h.Transform.Position, television.Transform.Position));
        // It starts at 1, so the click has to turn it down, and an end value of 0 cannot come from
        // a knob that never moved.
        volume.SetNormalizedAxisValue(1f);
        ClickAndAtOncePress(volume, television);
        Assert.Equal(0f, volume.NormalizedAxisValue, 0.01f);
    }

    /// <summary>It was left a little short of its end, or halfway.</summary>
    [Fact]
    public void AFaderGoesAllTheWayHoweverSoonOneClicksAgain()
    {
        Resort.Open("AtTheDecks");
        world.Step(60);
        var fader = Find<GrabbableSlider>("Drums");
        fader.SetNormalizedAxisValue(0f);
        world.PointAt(MousePlayer.MiddleOf(fader), 110);
        Tap();
        world.Step(4);
        // Only a few steps after the first click, while the fader is under way. Both have to
        // count, which brings it back to 0; if one were lost it would end at 1.
        Tap(); // there and back
        world.Run(1.5f);
        Assert.Equal(0f, fader.NormalizedAxisValue, 0.001f);

        Tap();
        world.PushMouse(new(0f, 40f), frames: 8);
        // Proves that the fader is still between its ends when the next click comes. Were it at
        // rest already, the last part would show nothing.
        Assert.InRange(fader.NormalizedAxisValue, 0.1f, 0.9f);
        // The mouse was pushed off the fader, so this click has no target. The move begun by the
        // click before has to finish at 1 all the same.
        Tap(); // at nothing
        world.Run(1.5f);
        Assert.Equal(1f, fader.NormalizedAxisValue, 0.001f);

        // Hides the class's own Tap within this test, and presses through HoldButton instead of
        // reporting to the mouse directly.
        void Tap()
        {
            world.HoldButton(true);
            world.HoldButton(false);
        }
    }

    [Theory]
    [InlineData("AtTheStove", "LeftDial", 2)] // while it settled, the hand closed on a pan beside it
    [InlineData("AtTheStove", "LeftDial", 2, 75f)] // the hand opens and closes from one frame to the next until it has hold
    [InlineData("Forest/AmongTheSigns", "Arrow", 2)] // the hand is still on its way
    [InlineData("AtMyMirror", "Pull", 3)]
    [InlineData("VEROdirav/AtTheStations", "Tuner", 1)] // its notch held the hand back
    public void EachClickMovesWhatHasNotchesByOne(string zone, string name, int clicks, float displayRate = 90f)
    {
        Resort.Open(zone);
        // Set before the first step, so that the whole case runs at this rate.
        world.DisplayRate = displayRate;
        world.Step(60);
        var dial = FindLever(name);
        // From notch 0 the index at the end equals the number of clicks: three clicks on Pull have
        // to give 3. Events are let through, so whatever listens to the dial hears of the reset
        // too.
        dial.SetSnapIndex(0, suppressEvents: false);
        world.PointAt(MousePlayer.MiddleOf(dial), 110);
        for (int i = 0; i < clicks; i++)
        {
            world.HoldButton(true);
            world.HoldButton(false);
            world.Step(10);
        }
        // The clicks come faster than the hand can carry them out, so the notch is read only after
        // two seconds, when those still waiting have had their turn.
        world.Run(2f);
        Assert.Equal(clicks, dial.CurrentSnapIndex);
    }

    /// <summary>
    /// One click takes a stove dial a third of the way and a fader on the decks all the way, hence
    /// the last number of each row.
    /// </summary>
    [Theory] // before the hand is at the first one, and when it has just come there
    [InlineData("AtTheStove", "LeftDial", "RightDial", 4, 1f / 3f)]
    [InlineData("AtTheStove", "RightDial", "LeftDial", 10, 1f / 3f)]
    [InlineData("AtTheDecks", "Drums", "Bass", 10, 1f)]
    public void TwoLeversThatAreClickedOneRightAfterTheOtherBothMove(string zone, string first, string second, int pause, float end)
    {
        Resort.Open(zone);
        world.Step(60);
        LimitedIndirectGrabbableController[] levers = [FindLever(first), FindLever(second)];
        foreach (var lever in levers) lever.SetNormalizedAxisValue(0f);
        // Both places are read before the first click, while the two levers still stand at 0.
        var places = Array.ConvertAll(levers, MousePlayer.MiddleOf);
        FlyTo(places[0]);
        Tap();
        world.Step(pause);
        // The pointer leaves for the second lever after only 4 or 10 more steps. The first has to
        // finish without it.
        Rush(places[1]);
        Tap();
        world.Run(2f);
        Assert.All(levers, l => Assert.Equal(end, l.NormalizedAxisValue, 0.01f));
    }

    [Theory] // each stands elsewhere after the first click
    [InlineData("AtTheDesk", "Forest", 0f)]
    [InlineData("VEROdirav/AtTheStations", "Tuner", 1f / 3f)]
    public void ASecondClickCountsWhereTheLeverWas(string zone, string name, float end)
    {
        Resort.Open(zone);
        world.Step(60);
        var lever = FindLever(name);
        lever.SetNormalizedAxisValue(0f);
        // Aimed once and then left alone. After 50 steps the lever has moved away from under the
        // pointer, and the second click must still be meant for it: the first lever goes there and
        // back to 0, while the tuner goes on and stands at a third after both.
        world.PointAt(MousePlayer.MiddleOf(lever), 110);
        for (int i = 0; i < 2; i++)
        {
            world.HoldButton(true);
            world.HoldButton(false);
            world.Step(50);
        }
        world.Run(1f);
        Assert.Equal(end, lever.NormalizedAxisValue, 0.01f);
    }

    /// <summary>As on a host. The second one came from a mouse that was left alone, and passed for another on the lever.</summary>
    [Fact]
    public void TwoClicksElsewhereLeaveTheLeverThatWasClickedBeforeAlone()
    {
        Resort.Open("AtTheStove");
        world.Step(60);
        var dial = FindLever("LeftDial");
        dial.SetSnapIndex(0, suppressEvents: false);
        // A spot 0.3 to the left of the dial, worked out before the click turns it.
        var counter = MousePlayer.MiddleOf(dial) - (Rig.Origin.Right * 0.3f);
        world.Click(MousePlayer.MiddleOf(dial));
        world.Step(20);
        world.PointAt(counter, 12);
        for (int i = 0; i < 2; i++)
        {
            Tap();
            world.Step(15);
        }
        world.Run(1f);
        // The one click on the dial gives notch 1. If either click on the counter counted for the
        // dial as well, it would stand at 2 or 3.
        Assert.Equal(1, dial.CurrentSnapIndex);
    }

    [Fact]
    public void WhatADoorHasJustUncoveredIsTakenAndNotTheDoor()
    {
        Resort.Open("BesideThePalm");
        world.Step(60);
        // The apple nearest to the fridge door, not to the guest, so that it is one from behind
        // that door.
        var apple = FindNearest("Apple", FindLever("FridgeDoor").Transform.Position);
        // The pointer is aimed at the apple, but the closed door is in the way and takes the
        // click. Once it has opened, the same pointer is on the apple without being moved.
        world.Click(apple);
        world.Step(10);
        // The button stays down here, so what is checked is what the hand has closed on during the
        // press.
        world.HoldButton(true);
        world.Step(60);
        Assert.IsType<PickupableItem>(Rig.Hands[1].InteractionHandController.CurrGrabbedItem, exactMatch: false);
    }

    /// <summary>The hand stayed above, before the cans on the next shelf.</summary>
    [Fact]
    public void WhatLiesUnderAShelfIsTakenFromTheFront()
    {
        Resort.Open("BesideThePalm");
        world.Step(60);
        var door = FindLever("FridgeDoor");
        var (apple, can) = (FindNearest("Apple", door.Transform.Position), FindNearest("SodaCan", door.Transform.Position));
        // Remembered before the door opens, to show at the end that the hand has not pushed the
        // can on its way to the apple.
        var stood = can.Transform.Position;
        world.Click(MousePlayer.MiddleOf(door));
        world.Run(1.5f);
        world.HoldButton(true);
        world.Step(60);
        Assert.Equal(apple, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        Assert.Equal(0f, Vector3.Distance(stood, can.Transform.Position), 0.01f);
    }

    /// <summary>As what stood behind a door, or the camera below its zoom. It was taken, and put back.</summary>
    [Theory]
    [InlineData("BesideThePalm", "FridgeDoor")]
    [InlineData("InMyKitchen", "Door")]
    [InlineData("AtTheBar", "Lid")]
    [InlineData("AtThePost", "Zoom")]
    public void ASecondClickMeansTheLeverAlsoIfItHasUncoveredSomethingToTake(string zone, string name)
    {
        Resort.Open(zone);
        world.Step(60);
        var lever = FindLever(name);
        world.Click(MousePlayer.MiddleOf(lever));
        world.Step(20);
        // Read once the first click has had 20 steps to work. The second has to take the lever a
        // full range away from here, for instance from 1 back to 0, which also fails if the first
        // click had left it halfway.
        float moved = lever.NormalizedAxisValue;
        Tap();
        world.Run(1.5f);
        Assert.Equal(1f, MathF.Abs(lever.NormalizedAxisValue - moved), 0.05f);
        // The second click falls on what the lever has uncovered, and an empty hand shows that
        // this was not picked up.
        Assert.Null(Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Fact]
    public void ASecondClickOnTheOpenPostboxOpensItAgainAndDoesNotLeadThroughTheGateBehindIt()
    {
        Resort.Open("AtThePost");
        world.Step(60);
        var lid = FindLever("Lid");
        // The lid is open at the start, so the first click shuts it and the second has to bring it
        // back to this value.
        float open = lid.NormalizedAxisValue;
        world.Click(lid.Get<Collider>().Bounds.center);
        world.Step(20);
        Tap();
        world.Run(1.5f);
        // A click that went past the lid to the gate would have changed the zone.
        Assert.Equal("AtThePost", TeleportManager.Instance.CurrentZone.Name);
        Assert.Equal(open, lid.NormalizedAxisValue, 0.05f);
    }

    [Theory] // the hand is still on its way
    [InlineData("DiveSite/AtTheRollerDoor", "Knob")]
    [InlineData("AtTheDesk", "LightLever")]
    public void AQuickClickOrDragMovesALeverWhereverThePointerIsByThen(string zone, string name)
    {
        Resort.Open(zone);
        world.Step(60);
        var lever = FindLever(name);
        lever.SetNormalizedAxisValue(0f);
        FlyTo(MousePlayer.MiddleOf(lever));
        Tap();
        // Moves the pointer off the lever within 10 frames of the click, before the hand has come.
        // The lever still has to go all the way to 1.
        world.PushMouse(new(-30f, 30f), frames: 10);
        world.Run(1.5f);
        Assert.Equal(1f, lever.NormalizedAxisValue, 0.01f);

        // Kept in the lever's own space, so that SpotAt can tell where this same point of it will
        // be at the lower limit.
        var spot = lever.Transform.ToLocalPoint(MousePlayer.MiddleOf(lever));
        FlyTo(MousePlayer.MiddleOf(lever));
        Input.Mouse.Report(MouseControl.Left, true);
        world.Step(2);
        // The drag is a single jump two steps after the press, to where the spot lies at the lower
        // limit. The lever stands at 1 by now and has to follow down to 0.4 or less.
        Input.Mouse.ReportMove(default, Input.Mouse.PushTo(lever.SpotAt(lever.LowerLimit, spot)));
        world.Run(0.7f);
        world.HoldButton(false);
        Assert.InRange(lever.NormalizedAxisValue, 0f, 0.4f);
    }

    [Theory]
    [InlineData("AtTheCameras", "Next", "Drone", 2)]
    [InlineData("AtTheDecks", "Record", "Stop", 2)] // which the finger passes
    [InlineData("AtMyDesk", "5", "8", 2)]
    [InlineData("InMyDressingRoom", "Two", "Three", 1)] // the guest has to bend towards it
    public void QuickClicksOnAButtonCountAlsoIfThePointerLeavesAtOnce(string zone, string name, string neighbour, int clicks)
    {
        Resort.Open(zone);
        world.Step(60);
        // Grouped by the parent's name, because that is what tells one button from the next.
        var buttons = World.Current.Scenes.FindAll<PushableButton>().ToLookup(static b => b.Transform.Parent.Name);
        PushableButton Nearest(string called) => buttons[called].MinBy(static b => Vector3.Distance(b.Transform.Position, Eyes));
        var button = Nearest(name);
        int pushes = 0, others = 0;
        button.OnButtonPushed += _ => pushes++;
        Nearest(neighbour).OnButtonPushed += _ => others++;
        // 0.01 back against the push direction, which is the side the finger comes from.
        FlyTo(button.Transform.Position - (button.PushDirection * 0.01f));
        for (int i = 0; i < clicks; i++)
        {
            // The pause stands only between clicks. After the last one the pointer leaves at once,
            // which is the case in question.
            if (i > 0) world.Step(36);
            Tap();
        }
        world.PushMouse(new(-30f, 30f), frames: 10);
        world.Run(1f);
        // Compared as a pair, so a press that lands on the neighbour fails the test even if the
        // count for the right button is correct.
        Assert.Equal((clicks, 0), (pushes, others));
    }

    [Theory]
    [InlineData(2)]
    [InlineData(3)]
    public void ClicksOnAButtonCountBeforeTheHandIsThere(int clicks)
    {
        Resort.Open("AtTheCameras");
        world.Step(60);
        var button = World.Current.Scenes.FindAll<PushableButton>().First(static b => b.Transform.Parent.Name == "Next");
        int pushes = 0;
        button.OnButtonPushed += _ => pushes++;
        FlyTo(button.Transform.Position - (button.PushDirection * 0.01f));
        // A click begins every 9 steps: 4 held, 1 after the release and 4 more. Even the third
        // comes after only 18, so the presses have to be remembered until the hand can make them.
        for (int i = 0; i < clicks; i++)
        {
            Tap();
            world.Step(4);
        }
        world.PushMouse(new(-30f, 30f), frames: 10);
        world.Run(2f);
        Assert.Equal(clicks, pushes);
    }

    [Theory] // with what the first hand holds still before the button
    [InlineData(null, 2)]
    [InlineData(null, 28)] // it is just on its way down
    [InlineData("SurfDisc", 2)]
    public void QuickClicksForTheOtherHandCountToo(string held, int pause)
    {
        Resort.Open("AtTheDecks");
        world.Step(60);
        var button = World.Current.Scenes.FindAll<PushableButton>().First(static b => b.Transform.Parent.Name == "Record");
        int pushes = 0;
        button.OnButtonPushed += _ => pushes++;
        // With null both hands start empty. Otherwise the first hand holds the thing before the
        // button while the other one has to press.
        if (held is not null) world.Take(FindNearest(held));
        world.PointAt(button.Transform.Position - (button.PushDirection * 0.01f), 110);
        for (int i = 0; i < 2; i++)
        {
            // The right mouse button works the other hand. The pause is either so short that the
            // hand is still on its way, or long enough to meet it while it presses.
            Play("0: { mouse: { right: tap } }", 3);
            world.Step(pause);
        }
        world.Run(2f);
        Assert.Equal(2, pushes);
    }

    /// <summary>A hand that leans towards it brushes it first: the finger left before it was all the way in.</summary>
    [Fact]
    public void AClickFromAStepAwaySwitchesTheTelevisionOn()
    {
        Resort.Open("AtMyTapes");
        world.Step(60);
        var button = Find<PushableButton>("TvButton");
        int pushes = 0;
        button.OnButtonPushed += _ => pushes++;
        world.Click(button.Transform.Position - (button.PushDirection * 0.01f));
        world.Run(1f);
        // Exactly one: a brush that counted by itself would make it two, and a finger that left
        // too soon none.
        Assert.Equal(1, pushes);
    }

    /// <summary>
    /// Many levers share a name, so the one nearest to the eyes is taken. MinBy gives null if none
    /// has the name, and the test then fails at its first use.
    /// </summary>
    private static LimitedIndirectGrabbableController FindLever(string name) =>
        World.Current.Scenes.FindAll<LimitedIndirectGrabbableController>().Where(l => l.Name == name).MinBy(static l => Vector3.Distance(l.Transform.Position, Eyes));

    /// <summary>Faster than the hand.</summary>
    private void FlyTo(Vector3 place)
    {
        // The pointer first rests in front of the guest for half a second, so that the hand starts
        // from there and is left behind when Rush crosses to the place in four frames.
        world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 1.7f, 1.5f)), 60);
        world.Run(0.5f);
        Rush(place);
    }

    /// <summary>
    /// Asks in each frame how far the pointer still has to be pushed, so each report makes up for
    /// what the one before left over, also when the view has turned meanwhile.
    /// </summary>
    private void Rush(Vector3 place)
    {
        for (int i = 0; i < 4; i++)
        {
            Input.Mouse.ReportMove(default, Input.Mouse.PushTo(place));
            world.Step();
        }
    }

    /// <summary>
    /// A click of five steps in all. The single step after the release lets the world see it before
    /// the caller moves the pointer or presses again.
    /// </summary>
    private void Tap()
    {
        Input.Mouse.Report(MouseControl.Left, true);
        world.Step(4);
        Input.Mouse.Report(MouseControl.Left, false);
        world.Step();
    }

    /// <summary>
    /// Clicks the lever, waits until the hand has it, and presses on something else while it is
    /// still moving. The left button is still down when this returns.
    /// </summary>
    private void ClickAndAtOncePress(LimitedIndirectGrabbableController lever, Component next)
    {
        world.PointAt(MousePlayer.MiddleOf(lever), 110);
        world.HoldButton(true);
        world.HoldButton(false);
        for (int i = 0; i < 40 && !lever.IsHeld; i++) world.Step();
        world.PointAt(MousePlayer.MiddleOf(next), 12);
        // A check on the test itself: the second press has to come while the lever is between its
        // ends, or the caller would learn nothing from where it comes to rest.
        Assert.InRange(lever.NormalizedAxisValue, 0.1f, 0.9f);
        world.HoldButton(true);
        world.Run(1.5f);
    }

    [Fact]
    public void AClickOnItsDialStartsTheOven()
    {
        Resort.Open("VEROdirav");
        world.Step(60);
        world.GoTo("VEROdirav/AtTheStations");
        var dial = World.Current.Scenes.FindAll<GrabbableHinge>().Where(static h => h.Name == "Dial").MinBy(static h => Vector3.Distance(h.Transform.Position, Eyes));
        bool hasBegun = false;
        // Listens before the click, since the lock is an event and would be missed by who asks for
        // it afterwards.
        dial.OnUpperLocked += (_, _) => hasBegun = true;
        Play("0: { mouse: { aim: Dial in: 30 } } 90: { mouse: { left: down } } 98: { mouse: { left: up } }", 210);
        Assert.True(hasBegun);
    }

    [Fact]
    public void AClickTurnsADialToItsNextNumberWhichIsReadThroughTheHand()
    {
        Resort.Open("DiveSite/AtTheRuin");
        world.Step(60);
        var dial = World.Current.Scenes.FindAll<GrabbableHinge>().Where(static h => h.Name == "Dial").MinBy(static h => Vector3.Distance(h.Transform.Position, Eyes));
        int number = dial.CurrentSnapIndex;
        world.Click(dial);
        world.Run(1f);
        Assert.Equal(number + 1, dial.CurrentSnapIndex);
        // Asked a second after the click, with the pointer still on the dial, which is when the
        // guest would read the number.
        Assert.Equal(1f, Rig.Hands[1].GetBelow<HandSkin>().Thinness);
    }

    [Fact]
    public void AClickTurnsADialToItsNextColour()
    {
        Resort.Open("InMyDressingRoom");
        world.Step(60);
        var dial = Find<ShirtChooserController>().GetBelow<ColorDial>();
        var colours = new List<int>();
        // Each notch is written down as it is reached, so the list shows a skipped, doubled or
        // reversed one, which the last value alone would not.
        dial.OnNextSnap += colours.Add;
        for (int i = 0; i < 3; i++) world.Click(dial.Transform.Find("Knob"));
        Assert.Equal([1, 2, 3], colours);
    }

    [Fact]
    public void AClickBetweenTwoLensesTakesTheGlassesAndDoesNotTurnTheirRack()
    {
        Resort.Open("VEROdirav");
        world.Step(60);
        world.GoTo("VEROdirav/AtTheRack");
        Find<GrabbedSpinner>("Tower").RigidbodyToSpin.Rotation = Quaternion.Euler(0f, 90f, 0f); // towards the guest
        // Gives the turned rack and what hangs on it a few steps to take their new places before
        // the glasses are looked up.
        world.Step(10);
        var glasses = FindNearest("LimeShades");
        world.Take(glasses);
        Assert.Equal(glasses, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Fact]
    public void AClickOnAChestsFrontOpensItsLid()
    {
        Resort.Open("AtTheGames");
        world.Step(60);
        var chest = Find<Transform>("Chest");
        // A point on the body of the chest and not on the lid, given in the chest's own space.
        world.Click(chest.ToWorldPoint(new(0.08f, 0.05f, -0.11f)));
        Assert.Equal(1f, chest.Find("Lid").Get<GrabbableHinge>().NormalizedAxisValue, 0.05f);
    }

    [Fact]
    public void AClickSpinsAWheel()
    {
        Resort.Open("AtTheGames");
        world.Step(60);
        var wheel = Find<GrabbableSpinner>("Wheel");
        Play("0: { mouse: { aim: Wheel in: 30 } } 90: { mouse: { left: down } } 98: { mouse: { left: up } }", 900);
        // Bounded on both sides: a click has to give the wheel a real spin, but not a wild one.
        Assert.InRange(wheel.RotationAngle, 500f, 940f);
    }

    [Fact]
    public void AClickBesideTheMiddleOfAButtonPressesItAloneAndOnceAlsoIfTheHandMovesOnOverItsSide()
    {
        Resort.Open("InMyDressingRoom");
        world.Step(60);
        var safe = Find<ResortSafe>().Transform;
        int pushes = 0;
        // One counter for all buttons of the panel, so a push on a neighbour makes it 2 just as a
        // second push on the same button does.
        foreach (var button in safe.Find("Panel").SceneObject.AllBelow<PushableButton>()) button.OnButtonPushed += _ => pushes++;
        world.PointAt(safe.Find("Panel/One/Button").ToWorldPoint(new(0.02f, 0f, -0.026f)), 120); // towards the next one
        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(0.7f);
        // Draws the hand away across the panel after the press, which is where it could touch the
        // button again from the side.
        world.PointAt(safe.Find("Door/Words").Position + (Vector3.Down * 0.1f), 60);
        world.Run(0.5f);
        Assert.Equal(1, pushes);
    }

    [Fact]
    public void AClickOnTheUpperRimOfAButtonInAWallPressesIt()
    {
        Resort.Open("AtTheDecks");
        world.Step(60);
        var button = World.Current.Scenes.FindAll<PushableButton>().First(static b => b.Transform.Parent.Name == "Stop");
        int pushes = 0;
        button.OnButtonPushed += _ => pushes++;
        world.Click(button.Transform.ToWorldPoint(new(0f, 0.03f, 0.02f)));
        Assert.Equal(1, pushes);
    }

    [Theory] // thin and outer ones, beside what a hand closes around
    [InlineData("AtTheGames", "Bolt", 0.07f, 0.01f, 0f)]
    [InlineData("AtTheLauncher", "Lever", 0.03f, 0.03f, 0.21f)]
    [InlineData("AtTheCurios", "Ram", -0.02f, 0.04f, 0f, 1.25f)]
    [InlineData("DiveSite/AtTheCube", "LampCord", 0f, 0.4f, 0f)]
    [InlineData("DiveSite/AtTheRollerDoor", "Up", 0f, 0.7f, 0f)]
    public void AClickOnAnySeenPartOfALeverMovesIt(string zone, string name, float x, float y, float z, float guestSize = 1f)
    {
        Resort.Open(zone);
        Rig.ApplyUniformScaling(guestSize);
        world.Step(60);
        var lever = FindLever(name);
        float before = lever.CurrentAxisValue, moved = 0f;
        // Keeps the largest way from the start and not the last value, so a lever that has sprung
        // back by the end still counts as moved.
        lever.OnAxisValueChanged += l => moved = MathF.Max(moved, MathF.Abs(l.CurrentAxisValue - before));
        world.Click(lever.Transform.ToWorldPoint(new(x, y, z)));
        world.Run(0.5f);
        // More than a fifth of the range is asked for: with a range of 90 that is over 18, so a
        // mere nudge does not pass.
        Assert.True(moved > lever.Range * 0.2f, $"{moved} of {lever.Range}");
    }

    [Fact]
    public void ThePointerFindsTheCeilingAndFromThereWhatLiesAtTheFeet()
    {
        Resort.Open("DiveSite/AtTheCube");
        world.Step(60);
        var button = Find<PushableButton>("CheckCube").Transform.Position;
        // The order matters: the pointer goes up first, and then has to find its way from the
        // ceiling down to the button.
        foreach (var place in new[] { button + (Vector3.Up * 2.5f), button })
        {
            world.PointAt(place, 200);
            // PushTo gives what is still missing to the place, so a length near 0 means that the
            // pointer has arrived.
            Assert.InRange(Input.Mouse.PushTo(place).Length, 0f, 5f);
        }
    }

    [Theory] // past what hangs in the air between them, but not through a wall behind that
    [InlineData(false)]
    [InlineData(true)]
    public void AClickIsAWaveToAHostAcrossThePond(bool isWalledOff)
    {
        Resort.Open("AtTheLilies");
        world.Step(60);
        var host = Find<Bot>("TheFacet").GetBelow<GazeTargetController>().Transform.Position;
        var way = (host - Eyes).Normalized;
        // The ball hangs 3 along the line of sight, a little below it, and is kinematic so that it
        // does not fall out of the way.
        Assets.Load<SceneObject>("Beach/Ball").Copy(Eyes + (way * 3f) + (Vector3.Down * 0.24f), Quaternion.Identity).Get<Body>().IsKinematic = true;
        // The wall stands at 4, behind the ball, so the click has to pass the one and stop at the
        // other.
        if (isWalledOff) new SceneObject("Wall", null, Eyes + (way * 4f)).Add<BoxCollider>().Size = new(0.5f, 3f, 0.5f);
        world.PointAt(host, 80);
        world.HoldButton(true);
        world.HoldButton(false);
        world.Step(70);
        // A wave is known by the height of the hand: less than 0.25 below the eyes. Behind the
        // wall it has to stay lower.
        Assert.Equal(!isWalledOff, Rig.Hands[1].InteractionHandController.Transform.Position.y > Eyes.y - 0.25f);
    }

    [Theory] // what waits to be taken, and is never put back; how high it lies then
    [InlineData("VEROdirav", "GigTicket", 0.8f)]
    [InlineData("InTheOrchard", "TreeApple", 0f)]
    public void AClickTakesWhatIsHandedOutAndTheNextPutsItDown(string place, string name, float height)
    {
        Resort.Open(place);
        world.Run(4f);
        var eyes = Rig.HMDCamera.Transform.Position;
        var thing = World.Current.Scenes.FindAll<PickupableItem>().Where(i => i.Name == name).MinBy(i => Vector3.Distance(i.Transform.Position, eyes));
        // Makes sure that the thing is still attached where it is handed out, so that the same
        // question after the click shows a change.
        Assert.True(thing.Get<AttachItem>().HasParent);
        world.PointAt(MousePlayer.MiddleOf(thing), 80);
        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(1.5f);
        Assert.False(thing.Get<AttachItem>().HasParent);
        Assert.Equal(thing, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);

        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(2f);
        Assert.Null(Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        // Measured from the guest's floor. The ticket may lie between 0.5 and 1.3, the apple
        // between -0.3 and 1.3.
        Assert.InRange(Rig.Origin.ToLocalPoint(thing.Transform.Position).y, height - 0.3f, 1.3f);
    }

    [Fact]
    public void WhoClicksTwiceOnAPileOfBreadHasTheSliceOnItAgain()
    {
        Resort.Open("AtTheBuns");
        world.Run(1f);
        // Only slices that are still attached to the tray, and of these the highest, since the
        // others lie beneath it.
        var slice = World.Current.Scenes.FindAll<PickupableItem>()
            .Where(static i => i.Get<AttachItem>() is { HasParent: true, ParentItem.Name: "BreadTray" })
            .MaxBy(static i => i.Transform.Position.y);
        var before = slice.Transform.Position;
        // Held for 3 seconds, the slice is let go again with the button. After 0.7 it stays in the
        // hand, and the last press, at once released and not aimed anew, puts it down.
        foreach (var (held, isTaken) in new[] { (3f, false), (0.7f, true), (0f, false) })
        {
            if (held > 0f) world.PointAt(MousePlayer.MiddleOf(slice), 80);
            world.HoldButton(true);
            world.Run(held);
            world.HoldButton(false);
            world.Run(1f);
            Assert.Equal(isTaken ? slice : null, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        }
        Assert.Null(Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        Assert.InRange(Vector3.Distance(slice.Transform.Position, before), 0f, 0.06f);
    }

    [Theory]
    [InlineData("Pancake")]
    [InlineData("Sausage")]
    public void AClickAnywhereOnAPileTakesWhatWasDraggedBackOntoIt(string kind)
    {
        Resort.Open("AtTheStove");
        world.Run(1f);
        var pile = World.Current.Scenes.FindAll<AttachPoint>().First(p => p is { Name: "Stack", AttachItem: { } tray } && tray.Name == kind + "Tray");
        // Read before anything is taken, so the pointer can come back to the same place once the
        // top of the pile is gone.
        var middle = MousePlayer.MiddleOf(pile.LastAttachedItem.PickupableItem);
        world.PointAt(middle, 80);
        world.HoldButton(true);
        world.Run(0.5f);
        var taken = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        world.PointAt(middle + (Rig.Origin.Right * 0.5f), 60);
        world.PointAt(middle, 60);
        world.HoldButton(false);
        world.Run(2f);
        Assert.Equal(taken, pile.LastAttachedItem.GrabbableItem);

        // Aims at the lowest one of the pile, yet the click has to take the one on top, which is
        // the one just put back.
        world.PointAt(MousePlayer.MiddleOf(pile.FirstAttachedItem.PickupableItem), 80);
        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(1f);
        Assert.Equal(taken, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Theory]
    [InlineData("CheeseTray")]
    [InlineData("Plates")]
    public void WhatLayOnTheCounterGoesOntoItsPileWhichGetsNoHigher(string tray)
    {
        Resort.Open("AtTheStove");
        world.Run(1f);
        var pile = World.Current.Scenes.FindAll<AttachPoint>().First(p => p is { Name: "Stack", AttachItem: { } item } && item.Name == tray);
        // With 5 on the pile, taking the top leaves 4 and it grows back to 5. Putting the top one
        // back must still give 5 and not 6.
        int height = pile.NumAttachments;
        var top = pile.LastAttachedItem.PickupableItem;
        var counter = MousePlayer.MiddleOf(top) + (Rig.Origin.Right * 0.4f);
        Drag(MousePlayer.MiddleOf(top), counter);
        world.Run(3f); // it has grown again
        Drag(MousePlayer.MiddleOf(top), MousePlayer.MiddleOf(pile.LastAttachedItem.PickupableItem));
        Assert.Equal((top, height), (pile.LastAttachedItem.PickupableItem, pile.NumAttachments));

        // Half a second lies between press and move, so that the hand has hold of the thing before
        // the pointer leaves. Both places are worked out by the caller before the drag begins.
        void Drag(Vector3 from, Vector3 to)
        {
            world.PointAt(from, 80);
            world.HoldButton(true);
            world.Run(0.5f);
            world.PointAt(to, 80);
            world.HoldButton(false);
            world.Run(2f);
        }
    }

    [Theory]
    [InlineData("Geyser/AtTheLava")]
    [InlineData("Summit/AtTheSkiRun")] // a step away
    [InlineData("AtTheLauncher")] // where a ball is caught between the machine and its table
    public void AClickOnAHeapTakesSomeOfItAndTheNextLetsGo(string zone)
    {
        Resort.Open(zone);
        world.Run(1f);
        var heap = World.Current.Scenes.FindAll<GrabbableSpawner>().MinBy(static s => Vector3.Distance(s.Transform.Position, Eyes));
        GrabbableItem taken = null;
        heap.OnSpawnGrab += (item, _) => taken = item;
        world.Click(MousePlayer.MiddleOf(heap.GetBelow<GrabbableItem>()));
        world.Run(1f);
        // Has to come before the comparison: if nothing was taken, null would equal the empty hand
        // and the test would pass.
        Assert.NotNull(taken);
        Assert.Equal(taken, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);

        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(3.5f);
        Assert.Null(Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Fact]
    public void WhoHasEatenWhatAClickTookTakesTheNextWithAClick()
    {
        Resort.Open("InTheOrchard");
        world.Run(4f);
        for (int i = 0; i < 2; i++)
        {
            // Looked up anew in each round and only among apples that still hang, as the one from
            // the round before has been destroyed.
            var apple = World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Name == "TreeApple" && i.Get<AttachItem>().HasParent)
                .MinBy(static i => Vector3.Distance(i.Transform.Position, Rig.CameraTransform.Position));
            world.Click(MousePlayer.MiddleOf(apple), 200);
            Assert.Equal(apple, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
            // Takes the apple out of the world while it is in the hand, without a release. The
            // hand has to be free for the next click all the same.
            EngineObject.DestroyNow(apple.SceneObject);
            world.Run(0.5f);
        }
    }

    [Theory] // with the other hand full
    [InlineData("AtTheSnacks", "SnackBag", "ChocolateCoin")] // the pointer passes the bag on its way
    [InlineData("AtTheBoard", "Mustard", "Ketchup")]
    [InlineData("VEROdirav", "Plug", "Orange")]
    public void AClickTakesWhatThePlayerSeesAndTheOtherHandKeepsItsThing(string place, string first, string second)
    {
        Resort.Open(place);
        world.Step(60);
        var (kept, wanted) = (FindNearest(first), FindNearest(second));
        world.Take(kept);
        world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 1.25f, 1f)), 60);
        Play("0: { mouse: { right: tap } } 5: { mouse: { left: up } }", 60);
        world.PointAt(MousePlayer.MiddleOf(wanted), 110);
        world.HoldButton(true);
        world.Step(60);
        // In the order of the hands: what was taken first stays in hand 1, and the later press
        // fills hand 0.
        Assert.Equal([wanted, kept], Rig.Hands.Select(static h => h.InteractionHandController.CurrGrabbedItem));
    }

    [Fact]
    public void TheFreeHandSpinsWhatTheOtherOneHolds()
    {
        Resort.Open("AtTheGears");
        world.Step(60);
        var fidget = FindNearest("FidgetSpinner");
        var arms = fidget.GetBelow<IndirectGrabbableSpinner>();
        world.Take(fidget);
        world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 1.25f, 1f)), 60);
        Play("0: { mouse: { right: tap } } 5: { mouse: { left: up } }", 60);
        // Aimed twice, with the position read again, because the first time makes the hand hold
        // the thing out and so moves the arm away from the pointer.
        for (int i = 0; i < 2; i++) world.PointAt(arms.Transform.Find("T1").Position, 100); // it is held out to who points at it
        world.Click(arms.Transform.Find("T1"));
        Assert.True(arms.overallSpinSpeed > 1f);
        // The click has to spin the arms and neither take the thing over nor make the hand let go
        // of it.
        Assert.True(fidget.IsCurrInHand);
    }
}
