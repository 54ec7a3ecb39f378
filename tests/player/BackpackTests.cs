/*
 * Drives the backpack through a simulated world, partly with mouse and keyboard and partly with
 * tracked or bare hands, and checks where things end up. Each test gets its own world with the
 * resort open, and Dispose ends it. Mouse tests toggle the backpack with B, aim with PointAt and
 * carry things with Take, PutOn and HoldButton. Hand tests describe poses in short scripts given
 * to Play, often through Reach. Nothing is finished at the call itself: the steps or seconds run
 * between two actions let hands, things and the backpack get where the next line expects them.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Player;

/// <summary>The backpack in the hands of somebody with a mouse, and of somebody with a headset.</summary>
public sealed class BackpackTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly MasterHMDAndInputController rig;

    public BackpackTests()
    {
        // The field initializer has already made the world when this runs. The rig is read once
        // the resort is open, and the tests rely on it staying the same through later journeys.
        Resort.Open("Resort");
        rig = Rig;
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Looked up anew at each use, because the shoulder zone hands out another backpack while the
    /// guest is at work. A test that has to compare the two must keep the first one in a local.
    /// </summary>
    private static BackpackController Backpack => BackpackShoulderZone.LastAwokenShoulderZone.Backpack;
    /// <summary>
    /// Index 1 is the right hand and 0 the left one.
    /// </summary>
    private InteractionHandController Right => rig.Hands[1].InteractionHandController;

    [Theory]
    [InlineData("Square/AtTheSnacks")]
    [InlineData("Square/AtTheKiosk")]
    public void ItsOptionsComeBeforeWhatStandsInTheWay(string zone)
    {
        world.GoTo(zone);
        world.Run(1f);
        world.Press(Key.Escape);
        world.Run(0.5f);
        var quit = Backpack.GetBelow<QuitButton>().Transform.Find("Quit");
        var eyes = rig.CameraTransform.Position;
        // The ray runs from the eyes towards the button and skips hands, head and grab triggers,
        // so its first hit is whatever a player would see in front of Quit.
        Assert.True(Physics.Raycast(eyes, (quit.Position - eyes).Normalized, out var hit, 2f, ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger")));
        // The button's own body is accepted separately, so a hit on it counts even where its
        // collider isn't below the backpack in the hierarchy.
        Assert.True(hit.Collider.Transform.IsBelow(Backpack.Transform) || hit.Body == quit.Get<Body>(), hit.Collider.Name);
        Assert.True(Backpack.CheckIsClearToDeploy());
    }

    [Fact]
    public void WhoBendsOverTheTableRisesBeforeIt()
    {
        var (book, eyes) = (Find<PickupableItem>("IslandBook"), rig.CameraTransform);
        book.Rigidbody.Position += (0.1f * eyes.Forward) - (0.12f * eyes.Right) + (0.02f * Vector3.Up); // at the table's far left
        world.Run(0.5f);
        world.PointAt(MousePlayer.MiddleOf(book), 150);
        world.Press(Key.B);
        world.Run(1f);
        Assert.True(DesktopPlayer.HasPaused);
        // Measured from where the eyes are after opening, not from where they were over the book,
        // so a camera that moves back on opening is taken into account.
        Assert.InRange(Vector3.Distance(Backpack.Transform.Position, eyes.Position), 0.5f, 0.9f);
        world.Press(Key.B);
        Assert.True(Backpack.IsStowed);
    }

    [Fact]
    public void TheMousePutsThingsInAndTakesThemOut()
    {
        var lemon = Find<PickupableItem>("Lemon");
        world.Take(lemon);
        world.Press(Key.B);
        Assert.True(Backpack.IsDeployedAndNotHeld);

        var slot = Backpack.Inventory[4];
        world.PointAt(slot.Transform.Position, 90);
        // Put together before the button is released, since the release may change both the
        // lemon's place and its candidate. If the slot stays empty, this tells how far off the
        // lemon was.
        string where = $"{lemon.Transform.Position} slot {slot.Transform.Position} best {lemon.WorldItem.GetPropertyItem<AttachItem>()?.BestParentCandidate}";
        world.HoldButton(false);
        Assert.True(slot.HasChildren, where);
        Assert.Equal(lemon, slot.FirstAttachedItem?.PickupableItem);

        // Closing hides the contents along with the backpack: the lemon stays in its slot but is
        // inactive until the next press.
        world.Press(Key.B);
        Assert.False(lemon.SceneObject.ActiveInHierarchy);
        world.Press(Key.B);
        world.Step(30);
        world.Take(lemon);
        // Closing this early is the risky moment, as the lemon could vanish with the backpack or
        // stay attached to the slot. It has to be in the hand only, active, and back at full size.
        world.Press(Key.B); // before it is pulled out
        world.Step(10);
        Assert.False(slot.HasChildren);
        Assert.Equal(lemon, Right.CurrGrabbedItem);
        Assert.True(lemon.SceneObject.ActiveInHierarchy);
        Assert.Equal(1f, lemon.Transform.LocalScale.x);
    }

    /// <summary>A click takes it and keeps it, but this was none.</summary>
    [Fact]
    public void WhoReadsACardOutOfItLetsGoWithTheButton()
    {
        world.Press(Key.B);
        world.Run(1f);
        world.Take(Find<PickupableItem>("CreditCard"));
        world.Run(0.4f);
        Assert.Equal("CreditCard", Right.CurrGrabbedItem?.Name);
        world.HoldKey(Key.Space, 0.7f);
        world.Run(0.4f);
        // Between the take and this release lie 0.4 seconds of rest, 0.7 with Space held and 0.4
        // more, 1.5 in all. That is too long for a click, so the card must not stay in the hand.
        world.HoldButton(false);
        world.Run(1.5f);
        Assert.Null(Right.CurrGrabbedItem);
    }

    [Theory] // held by its foot or its cover, each is nearer to another slot
    [InlineData("Juice")]
    [InlineData("IslandBook")]
    public void AThingGoesIntoTheSlotUnderThePointer(string name)
    {
        var thing = Find<PickupableItem>(name);
        world.Take(thing);
        world.Press(Key.B);
        world.Run(1f);
        world.PutOn(Backpack.Inventory[1].Transform.Position);
        // Slot 1 itself is checked, not merely that the thing is packed, since a neighbouring slot
        // would take it just as well.
        Assert.Equal(thing, Backpack.Inventory[1].FirstAttachedItem?.PickupableItem);
    }

    [Theory] // and where the face of each looks
    [InlineData("Photos/CameraPicture", 0f, -1f)]
    [InlineData("Beach/SeaMail", 0f, -1f)]
    [InlineData("Items/IslandBook", -1f, 0f)]
    [InlineData("Playground/AlarmClock", 0f, -1f)]
    public void WhatIsPrintedShowsItsFace(string template, float x, float z)
    {
        // Renamed so that Find returns this copy: the resort has an IslandBook of its own. It
        // appears one metre above the eyes, out of the way of the table.
        SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>(template), rig.CameraTransform.Position + Vector3.Up, Quaternion.Identity).Name = "Print";
        world.Press(Key.B);
        world.Run(0.3f);
        var print = Find<PickupableItem>("Print");
        Assert.True(Backpack.TryStowItem(print.WorldItem));
        world.Run(0.5f);
        // x and z give the local direction in which the printed side looks. For the book that is
        // (-1, 0, 0); turned into world space it may be at most 40 degrees off the line to the
        // eyes. An angle near 180 would mean that its back is shown.
        Assert.InRange(Vector3.Angle(print.Transform.ToWorldDirection(new(x, 0f, z)), rig.CameraTransform.Position - print.Transform.Position), 0f, 40f);
    }

    [Fact]
    public void WhatLiesOnTheTableIsPackedWhileItIsOpen()
    {
        world.Press(Key.B);
        world.Run(1f);
        var eyes = rig.CameraTransform.Position;
        var thing = Find<PickupableItem>("Sandwich");
        // Kept before the thing is moved, because the second half of the test has to bring it back
        // to this very spot with the backpack still open.
        var place = thing.Transform.Position;
        world.Take(thing);
        Assert.Equal(thing, Right.CurrGrabbedItem);
        // Taking something from the table must not make the player lean forward while the backpack
        // is open.
        Assert.InRange(Vector3.Distance(eyes, rig.CameraTransform.Position), 0f, 0.01f); // or it would hang too close before them
        world.PutOn(Backpack.Inventory[0].Transform.Position);
        Assert.Equal(thing, Backpack.Inventory[0].FirstAttachedItem?.PickupableItem);

        world.Take(thing);
        world.PutOn(place);
        Assert.InRange(Vector3.Distance(place, thing.Transform.Position), 0f, 0.1f);
    }

    [Theory]
    [InlineData("Items/Pot")] // with its lid
    [InlineData("Items/Juice")] // up to the same height
    [InlineData("Mountain/HockeyPuck")]
    [InlineData("Spectators/SelfieDrone")] // with what it films
    public void WhatIsTakenOutIsAsItWas(string template)
    {
        var thing = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>(template), rig.CameraTransform.Position + Vector3.Up, Quaternion.Identity);
        world.Step(3);
        // Counts the thing and the items below it, so a lid left behind in the slot would make the
        // later count smaller.
        int parts = thing.AllBelow<WorldItem>().Length;
        // A thing without a fluid container counts as 0 before and after, so the quantity matters
        // for the drink alone. Up to 0.1 may be lost on the way.
        float drink = thing.Get<FluidContainerController>()?.ParticleCollectionZone.GetTotalQuantity() ?? 0f;
        PackAndTakeOut(thing);
        Assert.True(thing.SceneObject.ActiveInHierarchy);
        Assert.Equal(parts, thing.AllBelow<WorldItem>().Length);
        Assert.Equal(drink, thing.Get<FluidContainerController>()?.ParticleCollectionZone.GetTotalQuantity() ?? 0f, 0.1f);
    }

    [Theory]
    [InlineData("Boatyard/FossilRock", "Ammonite")]
    [InlineData("Photos/PostCase", "Button")]
    public void WhatIsInAThingStaysInIt(string template, string part)
    {
        var thing = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>(template), rig.CameraTransform.Position + Vector3.Up, Quaternion.Identity);
        world.Step(3);
        // Items with another name get an infinite distance, so the nearest one whose name begins
        // with the part is chosen. Going by distance finds it even if it isn't below the thing in
        // the hierarchy.
        var inside = World.Current.Scenes.FindAll<WorldItem>().MinBy(i => i.Name.StartsWith(part) ? Vector3.Distance(i.Transform.Position, thing.Transform.Position) : float.PositiveInfinity);
        PackAndTakeOut(thing);
        Assert.InRange(Vector3.Distance(inside.Transform.Position, thing.Transform.Position), 0f, 0.2f);
        // A part held by a joint must still be joined to the same body after the trip, as being
        // near it could be chance. A part without a joint is judged by its distance alone.
        if (inside.TryGet(out Joint joint)) Assert.Equal(thing.Get<Body>(), joint.ConnectedBody);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // over the shoulder
    public void TheFruitInABowlIsPackedWithIt(bool isOpen)
    {
        world.Run(1f);
        var bowl = Find<PickupableItem>("Bowl").PhysicsItem;
        // Listed before packing, so that the checks at the end follow these four pieces and not
        // whatever lies in the bowl by then.
        var fruit = bowl.FindLoad().ToArray();
        Assert.Equal(4, fruit.Length);
        // B toggles, so it is pressed either before or after stowing, never both. In either case
        // the backpack is open when the hand takes the bowl, and the press after that closes it.
        if (isOpen) world.Press(Key.B);
        world.Step(60);
        Assert.True(Backpack.TryStowItem(bowl.WorldItem));
        world.Step(100);
        if (!isOpen) world.Press(Key.B);
        world.Step(30);
        Right.GrabGrabbable(bowl.GrabbableItem);
        world.Press(Key.B);
        world.Run(2f);
        Assert.True(bowl.IsBeingHeld);
        Assert.All(fruit, f => Assert.InRange(Vector3.Distance(f.Middle, bowl.Middle), 0f, 0.12f));
        // Things are shown smaller inside the backpack, so fruit that had missed the change back
        // would be found here by its scale.
        Assert.All(fruit, static f => Assert.Equal(1f, f.Transform.WorldScale.x, 0.001f));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // packed on arrival, before the mouse was moved
    public void AMouseSpillsNoFruitOnItsWayIntoItAndBackToTheTable(bool hasTravelled)
    {
        world.Run(1f);
        var bowl = Find<PickupableItem>("Bowl").PhysicsItem;
        var (fruit, place) = (bowl.FindLoad().ToArray(), bowl.Transform.Position);
        // Made level before it is normalized, so that half the bowl's depth along it leads from
        // the middle to the rim on the player's side without changing height. Aiming at the middle
        // itself could pick up a piece of fruit.
        var toEyes = MathUtils.SetY(rig.CameraTransform.Position - place, 0f).Normalized;
        world.PointAt(bowl.Middle + (toEyes * bowl.LocalBounds.extents.z), 110); // its rim, before the fruit
        world.HoldButton(true);
        world.Run(0.5f);
        if (hasTravelled)
        {
            // The button stays down all the while, so the bowl is carried through both journeys
            // and is still in the hand when the backpack opens.
            world.Travel("Resort/AtTheGames");
            world.Travel("Resort/AtTheTable");
        }
        world.Press(Key.B);
        world.Run(1f);
        world.PutOn(Backpack.Inventory[1].Transform.Position);
        Assert.Equal(bowl, Backpack.Inventory[1].FirstAttachedItem?.PhysicsItem);

        // The pointer goes back to the table while the backpack is closed. It therefore opens
        // again from that view, and the bowl has to be fetched from slot 1 rather than from right
        // under the pointer.
        world.Press(Key.B);
        world.PointAt(place, 60);
        world.Press(Key.B);
        world.Run(1f);
        world.Take(bowl);
        world.Press(Key.B);
        world.Run(1f);
        // The y of the up vector is the cosine of the tilt, so 0.98 lets the bowl lean by about 11
        // degrees.
        Assert.InRange(bowl.Transform.Up.y, 0.98f, 1f);
        world.PutOn(place);
        world.Run(1f);
        Assert.False(bowl.IsBeingHeld);
        // Each piece is measured against the bowl where it is now, so the fruit must have come
        // along and not stayed on the table or in the slot.
        Assert.All(fruit, f => Assert.InRange(Vector3.Distance(f.Middle, bowl.Middle), 0f, 0.12f));
    }

    [Fact]
    public void WhatIsPackedIsNotEaten()
    {
        var lemon = Find<PickupableItem>("Lemon");
        int bites = 0;
        rig.Head.Mouth.OnBiteTaken += _ => bites++;
        Assert.True(Backpack.TryStowItem(lemon.WorldItem));
        world.Press(Key.B);
        world.Step(30);
        for (int i = 0; i < 90; i++) // before the lips
        {
            // Shifts the whole backpack by the gap between lemon and mouth. With the mouth at (0,
            // 1.6, 0) and the lemon at (0.1, 1.5, 0.4) it moves by (-0.1, 0.1, -0.4). This is
            // repeated before each step, since a step may move either of them again.
            Backpack.GrabbableItem.Rigidbody.SetPose(Backpack.GrabbableItem.Rigidbody.Position + rig.Head.Mouth.Position - lemon.PhysicsItem.Middle, Backpack.Transform.Rotation);
            world.Step();
        }
        // Without this the count of zero would prove nothing, as the lemon might never have come
        // near the mouth.
        Assert.InRange(Vector3.Distance(rig.Head.Mouth.Position, lemon.PhysicsItem.Middle), 0f, 0.05f);
        Assert.Equal(0, bites);
    }

    /// <summary>Has the hand go to a place in the play space. Behind the shoulder is at [.2 1.5 -.25].</summary>
    private void Reach(string at, bool grip, int frames = 25)
    {
        // With two dollar signs only double braces are filled in, and single ones belong to the
        // script. The hand has the given number of frames to get there, and ten more steps let
        // things settle. Called with 1 for the place where the hand already is, this merely
        // changes the grip.
        Play($$"""0: { head: { at: [0 1.6 0] } right: { at: {{at}} in: {{frames}} grip: {{(grip ? "down" : "up")}} } }""");
        world.Step(frames + 10);
    }

    [Fact]
    public void AHandPullsItOutOverTheShoulderAndPutsItAway()
    {
        // The hand arrives open and closes only in the next call, as the grab has to happen behind
        // the shoulder and not on the way there.
        Reach("[.2 1.5 -.25]", grip: false);
        Reach("[.2 1.5 -.25]", grip: true, 1);
        Assert.Equal(Backpack.GrabbableItem, Right.CurrGrabbedItem);

        Reach("[.2 1.4 .5]", grip: true);
        Reach("[.2 1.4 .5]", grip: false, 1);
        Assert.True(Backpack.IsDeployedAndNotHeld);
        // A positive dot product means that the front is turned less than 90 degrees away from the
        // head, so the player sees the inside and not the back.
        Assert.True(Vector3.Dot(Backpack.Transform.Forward, rig.Head.Transform.Position - Backpack.Transform.Position) > 0f);

        // The way back takes three moves: grasp it where it hangs, carry it behind the shoulder
        // with the grip held, then let go there.
        Reach("[.2 1.4 .5]", grip: true, 1);
        Reach("[.2 1.5 -.25]", grip: true);
        Reach("[.2 1.5 -.25]", grip: false, 1);
        Assert.True(Backpack.IsStowed);
    }

    [Fact] // where a hand lets go of nothing until there is a floor
    public void WhoPullsItOutInTheDarkAndLetsGoHasAFreeHandOnArrival()
    {
        Reach("[.2 1.5 -.25]", grip: false);
        var arrival = Assets.Load<TeleportZoneData>("Boatyard/AtTheWorkshop");
        Assert.NotNull(MultiSceneController.Instance.DoSceneGroupTransition("DiveSite", optionalLinkedZoneData: arrival));
        // Stops as soon as the player counts as being at the arrival zone. The change of scene is
        // still going on then, which is the moment the test needs.
        world.RunUntil(() => TeleportManager.Instance.CurrentZoneData == arrival);
        Press("down");
        Assert.Equal(Backpack.GrabbableItem, Right.CurrGrabbedItem);
        Press("up");
        // Guards the timing: had the change ended already, this would be an ordinary release and
        // the test would show nothing about the dark.
        Assert.True(MultiSceneController.Instance.IsChangingScene);
        world.Run(2f);
        Assert.False(Right.IsGrabbableCurrInHand);

        void Press(string grip)
        {
            Play($$"""0: { head: { at: [0 1.6 0] } right: { at: [.2 1.5 -.25] grip: {{grip}} } }""");
            // One step for each change of grip, where Reach would take at least 11, so that both
            // changes fit in before the change of scene is over.
            world.Step();
        }
    }

    [Fact]
    public void ABareHandPutsItAwayByGoingOutOfSight()
    {
        // The fingers value makes this a bare hand: near 1 it is closed, at 0 it is open.
        Play("0: { head: { at: [0 1.6 0] } left: { fingers: .2 at: [-.2 1 .3] } right: { fingers: .9 at: [.2 1.3 .5] } }");
        world.Step(30);
        BackpackShoulderZone.LastAwokenShoulderZone.ForceGrab(Right);
        world.Step(20);
        Assert.Equal(Backpack.GrabbableItem, Right.CurrGrabbedItem);
        // A hand that the cameras lose reports itself as invalid and untracked. The right hand was
        // last seen in front of the body, so the backpack must be put away without any move to the
        // shoulder.
        Input.RightHand.ReportState(isValid: false, isTracked: false);
        world.Step(3);
        Assert.True(Backpack.IsStowed);
    }

    [Theory]
    [InlineData(true, .9f, true)]
    [InlineData(true, 0f, false)]
    [InlineData(false, .9f, true)]
    public void ABareHandThatComesBackClosedFromTheShoulderBringsIt(bool hadIt, float fingers, bool bringsIt)
    {
        // Written with the invariant culture, so that 0.9 keeps its point wherever the tests run.
        // The hand goes to the shoulder from frame 60 to 80, and from 160 on it is in front again
        // with the fingers under test.
        Play(FormattableString.Invariant($$"""
            0:   { head: { at: [0 1.6 0] } left: { fingers: .2 at: [-.2 1 .3] } right: { fingers: .9 at: [.2 1.3 .5] } }
            60:  { right: { at: [.25 1.55 -.05] in: 20 } }
            160: { right: { fingers: {{fingers}} at: [.2 1.3 .4] } }
            """));
        world.Step(50);
        if (hadIt) BackpackShoulderZone.LastAwokenShoulderZone.ForceGrab(Right);
        world.Step(50);
        // This is frame 100, with the hand at the shoulder. It stays lost until frame 158, two
        // frames before the script brings it forward, so it is back in time to be seen coming from
        // there.
        Input.RightHand.ReportState(isValid: false, isTracked: false);
        world.Step(58);
        Assert.False(Right.IsGrabbableCurrInHand);
        Input.RightHand.ReportState(isValid: true, isTracked: true);
        world.Step(40);
        // What counts is the closed hand: .9 brings the backpack whether or not it was held
        // before, and an open hand comes back empty even if it had been.
        Assert.Equal(bringsIt, Right.CurrGrabbedItem == Backpack.GrabbableItem);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ABareHandKeepsWhatTheBackpackHasNoRoomFor(bool isFull)
    {
        // Six things fill all the slots, so the apple finds none free. Apple-2 is another piece
        // than the Apple that is taken below.
        if (isFull)
            foreach (string name in (string[])["Banana", "Lemon", "Orange", "Mug", "Plate", "Apple-2"]) Assert.True(Backpack.TryStowItem(Find<WorldItem>(name)));
        Play("""
            0:   { head: { at: [0 1.6 0] } left: { fingers: .2 at: [-.2 1 .3] } right: { fingers: .9 at: [.2 1.3 .5] } }
            60:  { right: { at: [.25 1.55 -.05] in: 20 } }
            """);
        world.Step(50);
        var apple = Find<PickupableItem>("Apple");
        // Moved to the grab point first, so that the grab doesn't have to pull it across the room.
        apple.Transform.Position = Right.GetGrabPointPos();
        Right.GrabGrabbable(apple);
        world.Step(50);
        Assert.Equal(apple, Right.CurrGrabbedItem);
        Input.RightHand.ReportState(isValid: false, isTracked: false);
        world.Step(200);
        // The two outcomes exclude each other: with room the apple ends up in a slot, and without
        // room it is still in the lost hand after 200 steps and not in any slot.
        Assert.Equal(isFull, Right.CurrGrabbedItem == apple);
        Assert.Equal(!isFull, Backpack.Inventory.Any(s => s.HasChildren && s.FirstAttachedItem.WorldItem == apple.WorldItem));
    }

    [Fact]
    public void WhatIsLetGoOverTheShoulderIsKept()
    {
        string[] names = ["Lemon", "Apple", "Orange", "Mug", "Plate", "Banana", "Apple-2"];
        var captions = QuillfenVR.Audio.CaptionManager.Instance;
        // A library has to be chosen before anything is said, since the refusal is checked further
        // down by its caption.
        captions.SetSelectedCaptionLibraryData(captions.SelectedCaptionLibraryCollectionData.CaptionLibraries[0]);
        string read = "";
        captions.OnCaptionAdded += c => read += c.Text;
        foreach (string name in names)
        {
            Reach("[.2 1.5 -.25]", grip: true);
            var item = Find<PickupableItem>(name);
            item.Transform.Position = Right.GetGrabPointPos();
            // The item is put into the hand directly and then let go behind the shoulder. Slots
            // fill in that order, with Lemon in the first and Banana in the sixth, which leaves
            // none for Apple-2.
            Right.GrabGrabbable(item);
            world.Step(20);
            Reach("[.2 1.5 -.25]", grip: false, 1);
        }
        Assert.Equal(names[..6], Backpack.Inventory.Select(static s => s.FirstAttachedItem.Name));

        // There is no room for a seventh: it comes back.
        Assert.Contains("No room for that!", read, StringComparison.Ordinal);
        world.Step(60);
        Assert.True(Find<PickupableItem>("Apple-2").SceneObject.ActiveInHierarchy);
        // The question is about the kind of item, not this piece: Apple-2 lies outside, and the
        // Apple that was packed answers for it.
        Assert.True(BackpackController.DoesContainItem(Backpack.WorldItem, Find<PickupableItem>("Apple-2").WorldItem.Data, 1));

        // The same in another game.
        var state = Backpack.WorldItem.BuildWorldItemState(representsInstance: false);
        // The state was taken before this, and the slots are checked to be empty in between, so
        // whatever is found afterwards can only come from the state.
        Backpack.ClearInventory();
        world.Step();
        Assert.DoesNotContain(Backpack.Inventory, static s => s.HasChildren);
        state.ApplyStateToExistingWorldItem(Backpack.WorldItem);
        world.Step();
        // Compared by name and in order, as each thing must return to its own slot. Cutting at the
        // dash drops the number of a copy, as in Apple for Apple-2.
        Assert.Equal(names[..6].Select(static n => n.Split('-')[0]), Backpack.Inventory.Select(static s => s.FirstAttachedItem.Name));
    }

    [Fact]
    public void TheCameraLivesInThePocketsAtItsSides()
    {
        var square = Assets.Load<TeleportZoneData>("Square/AtTheFountain");
        TeleportManager.Instance.Teleport(square, instant: true);
        world.Run(3f);
        // Kept in a local, so that after the journeys the test can tell this very camera from a
        // new one.
        var camera = BackpackController.ExistingCamera;
        Reach("[.2 1.5 -.25]", grip: true);
        Right.GrabGrabbable(camera.Grabbable);
        world.Step(20);
        Reach("[.2 1.5 -.25]", grip: false, 1);
        // It hangs in its pocket and yet is inactive, because the closed backpack hides what it
        // holds.
        Assert.True(camera.AttachItem.HasParent);
        Assert.False(camera.SceneObject.ActiveInHierarchy);

        // It is one of a kind: the one in the square is gone.
        world.TravelTo("Beach");
        world.TravelTo("Resort", square);
        // The packed camera isn't among those found here, so any hit would be a second one that
        // the square had put out again.
        Assert.Empty(World.Current.Scenes.FindAll<CameraTool>());
        Assert.Equal(camera, BackpackController.ExistingCamera);

        world.Press(Key.B);
        // Taken off its pocket and left hanging in the air, the camera can get into the hand below
        // only if grabbing Call fetches it.
        camera.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        camera.Transform.Position = new(0f, 3f, 0f);
        Reach("[.2 1.3 .4]", grip: false);
        Assert.True(Backpack.IsDeployed);
        Right.GrabGrabbable(Backpack.AllBelow<GrabbableItem>().Last(static g => g.Name == "Call"));
        Assert.Equal(camera.Grabbable, Right.CurrGrabbedItem);
        var button = camera.Transform.Find("Button");
        Assert.True(button.LocalPosition.x < 0f); // in the right pocket, the left hand is on its way
        // Moving on with the grip held pulls the camera off its pocket, and that also puts the
        // backpack away.
        Reach("[.3 1.4 .6]", grip: true);
        Assert.False(camera.AttachItem.HasParent);
        Assert.True(Backpack.IsStowed);
        world.Step(30);
        // The side of the button tells for which hand the camera is set up. It was negative in the
        // pocket and turns positive once the right hand has held it for a while.
        Assert.True(button.LocalPosition.x > 0f);
        Assert.InRange(Vector3.Angle(camera.Transform.Forward, Right.Transform.Forward), 0f, 15f); // settled in the hand
    }

    [Theory] // right and up from the middle of its slot; the last one is in the next, which is empty
    [InlineData(0f, 0f, true)]
    [InlineData(0.04f, 0.04f, true)]
    [InlineData(-0.04f, 0.04f, true)]
    [InlineData(0.12f, 0f, false)]
    public void AClickAnywhereInASlotTakesWhatItHolds(float x, float y, bool isTaken)
    {
        var banana = Assets.Load<WorldItem>("Items/Banana").Copy(Vector3.Up * 3f, Quaternion.Identity);
        Assert.True(Backpack.TryStowItem(banana));
        world.Press(Key.B);
        world.Run(1f);
        // The first slot has its middle at (-0.12, -0.015) within Contents. An x of 0.12 adds up
        // to 0, which lies in the empty slot beside it, so that click must take nothing.
        world.PointAt(Backpack.Transform.Find("Contents").ToWorldPoint(new(-0.12f + x, -0.015f + y, -0.011f)), 110);
        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(1f);
        Assert.Equal(isTaken ? banana.GrabbableItem : null, Right.CurrGrabbedItem);
    }

    [Fact]
    public void TheMouseTakesTheCameraOutAndPutsItBack()
    {
        var camera = SpawnUtils.SpawnFromTemplate(Assets.Load<CameraTool>("Photos/CameraTool"));
        Backpack.ReturnCameraToPreferredSlot();
        world.Press(Key.B);
        world.Step(30);
        world.Take(camera.Get<PickupableItem>());
        // Pointing past the backpack with the camera in the hand is enough to put it away; no key
        // is pressed for it.
        world.PointAt(Backpack.Transform.ToWorldPoint(new(0.1f, 0.1f, 0.2f)), 60);
        Assert.True(Backpack.IsStowed);
        Assert.Equal(camera.Grabbable, Right.CurrGrabbedItem);

        world.Press(Key.B);
        world.Step(10);
        world.PointAt(Backpack.Transform.Find("Contents/RightPocket/RightCamera").Position, 120);
        // The release over the pocket is what attaches the camera. Should it miss, the message
        // gives both positions.
        world.HoldButton(false);
        world.Step(20);
        Assert.True(camera.AttachItem.HasParent, $"{camera.Transform.Position} {Backpack.Transform.Find("Contents/RightPocket/RightCamera").Position}");
    }

    [Fact]
    public void ItMayCloseJustAsTheCameraGoesIn()
    {
        var pocket = Backpack.Transform.Find("Contents/LeftPocket/LeftCamera").Get<AttachPoint>();
        // This closes the backpack from within the attach event, so ForceAttachTo is still at work
        // when the pocket is hidden.
        pocket.OnChildAttached += (_, _) => Backpack.Stow(force: true);
        var camera = SpawnUtils.SpawnFromTemplate(Assets.Load<CameraTool>("Photos/CameraTool"));
        world.Press(Key.B);
        camera.AttachItem.ForceAttachTo(pocket, playEffects: true, mute: false);
        Assert.True(Backpack.IsStowed);

        world.Press(Key.B);
        // In its pocket the camera is shown at 0.3 to 0.9 of its size. The early closing must
        // neither skip that nor leave a wrong scale behind, so it has to be exactly full size
        // again once detached.
        Assert.InRange(camera.Transform.WorldScale.x, 0.3f, 0.9f);
        camera.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.Equal(1f, camera.Transform.WorldScale.x, 0.001f);
    }

    /// <summary>Who has fished with the rod carries one along from then on.</summary>
    [Fact]
    public void AnEarnedToolHangsAtItsSide()
    {
        world.Press(Key.B);
        var loop = Backpack.GetToolSlot(ToolType.Grabber);
        // The loop exists from the start, but its tool appears only once the goal has been
        // reached.
        Assert.Null(loop.Item);
        Complete("DucksFished");
        world.Step(30);
        var rod = loop.Item.PickupableItem;
        world.Take(rod);
        world.PointAt(Backpack.Transform.ToWorldPoint(new(0.1f, 0.1f, 0.3f)), 60);
        // Compared as a pair, so that a failure shows both what the hand holds and whether the
        // backpack is put away.
        Assert.Equal((rod, true), (Right.CurrGrabbedItem, Backpack.IsStowed));

        // Put away, it is back in its loop, not among the lemons.
        Right.TryRelease(applyReleaseForces: false, forced: true);
        Assert.True(Backpack.TryStowItem(rod.WorldItem));
        Assert.True(loop.IsItemStowed);
        Assert.DoesNotContain(Backpack.Inventory, static s => s.HasChildren);

        // Lost, there is another one.
        rod.WorldItem.GetPropertyItem<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Press(Key.B);
        world.Step(5);
        Right.GrabGrabbable(loop.Transform.Find("Call").Get<GrabbableItem>());
        world.Step();
        // An engine object counts as false once it is destroyed, even though the variable still
        // refers to it. Calling for a new rod has to remove the old one, or there would be two.
        Assert.False(rod);
        Assert.Equal(loop.Item, Right.CurrGrabbedItem.WorldItem);
    }

    [Theory] // for which a click is enough, however long
    [InlineData("DucksFished", ToolType.Grabber, 5)]
    [InlineData("HoverCameraFound", ToolType.SpectatorCamera, 5)]
    [InlineData("SeenBeach", ToolType.WorldMap, 5)]
    [InlineData("SeenBeach", ToolType.WorldMap, 90)]
    public void ToolsHaveTheirOwnPlaces(string goal, ToolType type, int frames)
    {
        Complete(goal);
        world.Press(Key.B);
        world.Step(30);
        var tool = Backpack.GetToolSlot(type).Item.PickupableItem;
        world.PointAt(MousePlayer.MiddleOf(tool), 80);
        // The pointer isn't moved between the clicks: the first takes the tool and the second lets
        // it go. The backpack has to be put away after both.
        for (int click = 0; click < 2; click++)
        {
            world.HoldButton(true);
            // With 90 frames the button is held far longer than for a usual click, and the tool
            // must stay in the hand all the same.
            world.Step(frames);
            world.HoldButton(false);
            world.Run(1.5f);
            Assert.Equal((click == 0, true), (Right.CurrGrabbedItem == tool, Backpack.IsStowed));
        }
        Assert.True(tool.SceneObject.ActiveInHierarchy); // and isn't back in there
    }

    [Fact] // from the first time on, though it hung nowhere before
    public void TheHoverCameraStaysInTheAirWhereItIsLetGo()
    {
        Complete("HoverCameraFound");
        world.GoTo("Square/AtTheFountain");
        world.Press(Key.B);
        world.Step(30);
        var camera = Backpack.GetToolSlot(ToolType.SpectatorCamera).Item.PickupableItem;
        // In the first round the camera comes from its place on the backpack, in the second from
        // the air where it was left.
        for (int i = 0; i < 2; i++)
        {
            world.Take(camera);
            world.PointAt(rig.CameraTransform.Position + (9f * rig.CameraTransform.Forward) + (2f * Vector3.Up), 60);
            // Read just before the release. Plain gravity would pull it down by almost 5 metres in
            // the second that follows, so 0.1 shows that it hovers.
            var place = camera.Transform.Position;
            world.HoldButton(false);
            world.Run(1f);
            Assert.InRange(Vector3.Distance(place, camera.Transform.Position), 0f, 0.1f);
        }
    }

    [Fact]
    public void AToolHangsOnWhicheverBackpackIsOpen()
    {
        // The map comes from the first goal. The second is needed for the round at work, where the
        // backpack can't be used before the job has begun.
        Complete("SeenBeach", "StartedJob");
        for (int i = 0; i < 3; i++)
        {
            // Off, on and off again: the map has to move to the backpack for work and then return
            // to the first one.
            VEROdiravManager.Instance.SetDLCMode(i == 1);
            world.Press(Key.B);
            world.Step(30);
            Assert.True(Backpack.GetToolSlot(ToolType.WorldMap).IsItemStowed);
            world.Press(Key.B);
            world.Step(5);
        }
    }

    /// <summary>Once found, the camera can't be lost.</summary>
    [Fact]
    public void APocketMakesTheCameraAnew()
    {
        Assert.Null(BackpackController.ExistingCamera);
        Complete("CameraFound");
        world.Step();
        // Reaching the goal is not enough by itself here: the backpack is opened before the camera
        // is looked for in its pocket.
        world.Press(Key.B);
        world.Step(5);
        Assert.True(BackpackController.ExistingCamera.AttachItem.HasParent);

        // Detached with notice that it will be destroyed, so the pocket is free before the object
        // goes. After that only a new camera can get into the hand.
        BackpackController.ExistingCamera.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: true);
        EngineObject.DestroyNow(BackpackController.ExistingCamera.SceneObject);
        world.Step(5);
        Right.GrabGrabbable(Backpack.AllBelow<GrabbableItem>().Last(static g => g.Name == "Call"));
        Assert.Equal(BackpackController.ExistingCamera.Grabbable, Right.CurrGrabbedItem);
    }

    [Fact]
    public void APhotoInTheHandFindsFilmToHangOn()
    {
        var lemon = Find<PickupableItem>("Lemon");
        // Turned by 90 degrees about x to lie flat, and dropped from 0.1 above the lemon's place.
        // The lemon is hidden only after its position has been read, and then no longer lies
        // underneath.
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(lemon.Transform.Position + (0.1f * Vector3.Up), Quaternion.Euler(90f, 0f, 0f)).Get<PickupableItem>();
        lemon.SceneObject.SetActive(false);
        world.Run(1f);
        world.Take(photo);
        world.Press(Key.B);
        world.Step(40);
        var film = Backpack.Transform.Find("Contents/Stuff/Film/Out/Pull").Get<GrabbableSlider>();
        // Snap 1 is the film pulled out and 0 is the film rolled up. The photo in the hand makes
        // it come out on opening, and closing rolls it up again with the photo on it.
        Assert.Equal(1, film.CurrentSnapIndex);

        var slot = Backpack.Transform.Find("Contents/Stuff/Film/Row1/Photo2").Get<AttachPoint>();
        world.PointAt(slot.Transform.Position, 90);
        world.HoldButton(false);
        world.Step(20);
        Assert.Equal(photo, slot.FirstAttachedItem?.PickupableItem);
        Assert.True(BackpackController.DoesContainItem(Backpack.WorldItem, photo.WorldItem.Data, 1));
        world.Press(Key.B);
        Assert.Equal(0, film.CurrentSnapIndex);
    }

    [Fact]
    public void PhotosOnRolledUpFilmAreLoadedAndCleared()
    {
        var photo = Assets.Load<WorldItem>("Photos/CameraPicture").Copy();
        var pack = Backpack.Get<AttachItem>();
        // While the film is rolled up its places can't be found by name. Loading has to make them
        // reachable before it can hang a saved photo there.
        Assert.Null(pack.GetAttachPoint("Photo2"));
        pack.SerializedChildAttachments = [new()
        {
            ParentPointName = "Photo2",
            ChildPointName = "Middle",
            RelationDataName = "PhotoInFilm",
            ChildItemState = photo.BuildWorldItemState(representsInstance: true),
            AlignmentRotationalOffset = Quaternion.Identity,
        }];
        // Ends the loading by hand: the attachments assigned above are only data until this call
        // turns them into a photo on the film.
        pack.DeserializationCompleted();
        var slot = pack.GetAttachPoint("Photo2");
        Assert.True(slot.HasChildren);

        // Has to reach the film as well as the six slots, or one guest's photos would be left for
        // the next.
        Backpack.ClearInventory(); // for the next guest at a fair
        world.Step();
        Assert.False(slot.HasChildren);
    }

    [Fact]
    public void PhotosHangInThePlayersRoom()
    {
        world.GoTo("GuestRoom/InMyRoom");
        world.Run(3f);
        world.Step(30);
        var frame = Find<WorldItem>("Frame2");
        var photo = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Photos/CameraPicture"));
        Assert.True(Backpack.TryStowItem(photo));
        world.Press(Key.B);
        world.Step(30);
        world.Take(photo.PickupableItem);
        // Draws the photo out to the side first, so that it is clear of the backpack when the next
        // key press closes it.
        world.PointAt(Backpack.Transform.ToWorldPoint(new(0.5f, 0f, 0.1f)), 60);
        world.Press(Key.B);
        world.PointAt(frame.Transform.Position, 120);
        world.HoldButton(false);
        world.Step(30);
        Assert.True(frame.GetPropertyItem<AttachItem>().HasChildren, $"{photo.Transform.Position} {frame.Transform.Position}");
    }

    [Fact]
    public void BreakfastRidesAlongOnTheBedTable()
    {
        world.GoTo("GuestRoom/InMyRoom");
        world.Run(4f);
        // Found by what it does when grabbed, and then held through its grabbable part.
        var table = Find<TableItemsDuringGrabController>().Get<GrabbableItem>();
        var juice = Find<PickupableItem>("Juice");
        // The offset from the table, not the place in the room, is what must stay the same once
        // the table has moved.
        var before = juice.Transform.Position - table.Transform.Position;
        Right.GrabGrabbable(table);
        world.Step(5);
        // While the table is held its load hangs below it in the hierarchy and so shares its
        // motion. Letting go has to undo this, or the juice would stay tied to the table.
        Assert.Equal(table.Transform, juice.Transform.Parent);
        table.Get<GrabbableSlider>().SetNormalizedAxisValue(1f, true, true);
        Right.TryRelease(applyReleaseForces: false, forced: true);
        world.Run(1f);
        Assert.InRange(Vector3.Distance(before, juice.Transform.Position - table.Transform.Position), 0f, 0.05f);
        Assert.NotEqual(table.Transform, juice.Transform.Parent);
    }

    [Fact]
    public void ItsZipperShowsFromTheSecondTimeOn()
    {
        var zipper = Backpack.Transform.Find("Contents/Zipper").SceneObject;
        world.Press(Key.B);
        // The three presses open, close and open it again: the zipper is hidden the first time and
        // there the second.
        Assert.False(zipper.ActiveInHierarchy);
        world.Press(Key.B);
        world.Press(Key.B);
        Assert.True(zipper.ActiveInHierarchy);
    }

    [Fact]
    public void AZipperThatWasLeftHalfOpenIsClosedTheNextTime()
    {
        // Inactive ones are included, because the zipper is still hidden when it is looked up.
        var tab = Backpack.GetBelow<GrabbableSlider>(includeInactive: true);
        // An odd number of presses leaves the backpack open, here for the second time, when the
        // zipper can be seen. The two presses after the tab is moved close it and open it once
        // more.
        for (int i = 0; i < 3; i++) world.Press(Key.B);
        tab.SetNormalizedAxisValue(0.5f, true, true);
        world.Press(Key.B);
        world.Press(Key.B);
        Assert.Equal(0f, tab.NormalizedAxisValue, 0.001f);
    }

    [Theory] // it hangs from one hand, and the other one reaches into it
    [InlineData(0, "RightBuckle", "LeftBuckle")]
    [InlineData(1, "LeftBuckle", "RightBuckle")]
    public void ItIsBuckledAtTheFreeHand(int hand, string shown, string hidden)
    {
        BackpackShoulderZone.LastAwokenShoulderZone.ForceGrab(rig.Hands[hand].InteractionHandController);
        world.Step(3);
        // ActiveSelf reads the buckle's own switch, whatever its parents do. Held by the left
        // hand, index 0, the backpack shows the right buckle, and the other way round.
        Assert.True(Backpack.Transform.Find($"Contents/{shown}").SceneObject.ActiveSelf);
        Assert.False(Backpack.Transform.Find($"Contents/{hidden}").SceneObject.ActiveSelf);
    }

    [Fact]
    public void ItSaysWhenNobodyKnowsWhetherTheGuestIsAtWork()
    {
        // Without its manager the backpack can't ask whether the guest is at work. Opening must
        // report that and still go through.
        EngineObject.DestroyNow(VEROdiravManager.Instance);
        world.Press(Key.B);
        world.ExpectError("VEROdiravManager not found!");
        // The zipper is hidden at a first opening as long as the manager is there, so seeing it
        // now tells the two cases apart.
        Assert.True(Backpack.Transform.Find("Contents/Zipper").SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void ItComesAlongToAnotherPlace()
    {
        world.Press(Key.B);
        Assert.True(Backpack.IsDeployed);
        world.GoTo("Resort/AtTheGames");
        world.Step(30);
        // The journey itself puts it away. The next press must open it near the head at the new
        // place and not where it hung before.
        Assert.True(Backpack.IsStowed);
        world.Press(Key.B);
        Assert.InRange(Vector3.Distance(Backpack.Transform.Position, rig.Head.Transform.Position), 0.3f, 0.9f);
    }

    [Fact]
    public void TheMenuButtonBringsTheOptions()
    {
        // Holding the button does nothing yet: the options come when it is released.
        Press("down", 30);
        Assert.False(Backpack.IsDeployed);
        Press("up", 5);
        Assert.True(Backpack.IsDeployedAndNotHeld);
        Assert.Equal("OPTIONS", Backpack.AllBelow<Engine.Text>().First(static t => t.Name == "Label").Value);

        // The press that puts it away doesn't bring it back.
        Press("down", 60);
        Press("up", 5);
        Assert.True(Backpack.IsStowed);

        void Press(string menu, int frames)
        {
            Play($$"""0: { head: { at: [0 1.6 0] } left: { at: [0 1.5 .5] menu: {{menu}} } }""");
            world.Step(frames);
        }
    }

    [Fact]
    public void AtWorkItIsThereOnceTheJobHasBegun()
    {
        var lemon = Find<PickupableItem>("Lemon");
        // Kept because the property returns another backpack from the change of mode on. At the
        // end it must be this same one again, with the lemon still in it.
        var holidays = Backpack;
        Assert.True(holidays.TryStowItem(lemon.WorldItem));
        VEROdiravManager.Instance.SetDLCMode(true);
        Assert.True(Backpack.Transform.Find("Contents/Stuff/Badge").SceneObject.ActiveSelf);
        Assert.DoesNotContain(Backpack.Inventory, static slot => slot.HasChildren); // it is another one
        // Being at work isn't enough: the backpack for work exists but can't be used until the job
        // has begun.
        Assert.False(BackpackShoulderZone.IsBackpackUsable);
        Complete("StartedJob");
        Assert.True(BackpackShoulderZone.IsBackpackUsable);
        VEROdiravManager.Instance.SetDLCMode(false);
        Assert.Equal(holidays, Backpack);
        Assert.Contains(Backpack.Inventory, slot => slot.FirstAttachedItem?.PickupableItem == lemon);
        Assert.False(Backpack.Transform.Find("Contents/Stuff/Badge").SceneObject.ActiveSelf);
    }

    /// <summary>Its gesture is over before there is room.</summary>
    [Fact]
    public void ABareHandHoldsTheOptionsUntilThereIsRoom()
    {
        // At a height of .1 the hand is almost on the floor, where the backpack has no room to
        // open.
        Show("at: [-.2 .1 .4]", 20);
        Show("at: [-.2 .1 .4] menu: down", 3);
        Show("at: [-.2 .1 .4] menu: up", 60);
        // Press and release are both over, and the backpack waits: it is active but not deployed.
        // Raising the hand to 1.5 must be enough to open it, with no further press, and still on
        // the options rather than on the stuff.
        Assert.True(Backpack.SceneObject.ActiveInHierarchy);
        Assert.False(Backpack.IsDeployed);
        Show("at: [0 1.5 .45] in: 10 menu: up", 20);
        Assert.True(Backpack.IsDeployedAndNotHeld);
        Assert.False(Backpack.IsStuffMode);

        void Show(string hand, int frames)
        {
            Play($$"""0: { head: { at: [0 1.6 0] } left: { fingers: .9 {{hand}} } right: { fingers: .9 at: [.3 1 .2] } }""");
            world.Step(frames);
        }
    }

    [Fact]
    public void ItHangsOnItsHookInThePlayersRoom()
    {
        world.GoTo("GuestRoom/InMyRoom");
        world.Run(3f);
        var hook = Find<BackpackHook>();
        // In this room it hangs where it can be seen while it isn't in use, at most a centimetre
        // from the hook. Opening must bring it from there to the player.
        Assert.InRange(Vector3.Distance(hook.Transform.Position, Backpack.Transform.Position), 0f, 0.01f);
        world.Press(Key.B);
        Assert.InRange(Vector3.Distance(Backpack.Transform.Position, rig.Head.Transform.Position), 0.3f, 0.9f);
    }

    [Fact]
    public void ABusinessCardUnfoldsAndTheNextOneFollows()
    {
        world.Press(Key.B);
        world.Step(60);
        var holder = Backpack.GetBelow<BusinessCreditCardHolder>();
        var first = holder.GetBelow<BusinessCreditCard>();
        world.Take(first.Get<PickupableItem>());
        // Draws the card well away to the side of the backpack, which leaves it room to unfold and
        // the holder free for the next one.
        world.PointAt(Backpack.Transform.ToWorldPoint(new(-0.45f, 0.1f, 0.1f)), 100);
        var panels = first.AllBelow<BusinessCreditCardlet>();
        Assert.Equal(4, panels.Length);
        // Four panels make three gaps. Folded together they would lie closer than 0.03, and above
        // 0.075 they would have come apart.
        for (int i = 1; i < panels.Length; i++) Assert.InRange(Vector3.Distance(panels[i].Transform.Position, panels[i - 1].Transform.Position), 0.03f, 0.075f);

        // The holder must already have another card by now, and a different heading shows that it
        // isn't the same one dealt again.
        string heading = holder.GetBelow<BusinessCreditCard>().Transform.Find("Cardlet/Heading").Get<Engine.Text>().Value;
        Assert.NotEqual(first.Transform.Find("Cardlet/Heading").Get<Engine.Text>().Value, heading);
        Assert.False(Belongings.IsLasting(first.Get<WorldItem>())); // who quits with it in hand would find it blank, and for good
        world.HoldButton(false);
        world.Run(seconds: 3.2f); // it is laid down first
        // The comparison is true for a destroyed object: once let go, the card is removed instead
        // of being left lying about.
        Assert.True(first == null);
    }

    /// <summary>
    /// Stows the thing directly, opens the backpack, takes the thing out with the right hand and
    /// closes the backpack again. It has to be closed when this is called, since B toggles it.
    /// Afterwards the thing is in the hand, and the callers check that it is unchanged.
    /// </summary>
    private void PackAndTakeOut(WorldItem thing)
    {
        Assert.True(Backpack.TryStowItem(thing));
        world.Press(Key.B);
        world.Step(60);
        Right.GrabGrabbable(thing.PickupableItem);
        world.Press(Key.B);
        world.Step(10);
    }
}
