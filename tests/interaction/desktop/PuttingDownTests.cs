/*
 * Checks where things end up after the desktop player's mouse button lets go of them, and that
 * nothing falls, tips or breaks on the way. A typical test opens a place, takes a thing, points
 * somewhere or calls PutOn, runs the world on and then measures position, tilt or the slot the
 * thing is attached to. Take, Bring and BringAndLetGo share the opening steps, while TurnInHand
 * and LetGoOver drive the hand. Places are mostly given in the frame of Rig.Origin, as metres to
 * the right, up and ahead. The world has to run between release and measurement, because the hand
 * may still be carrying the thing when the button is already up.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Interaction;

/// <summary>What the mouse puts down stays where it was put, the way it should stand.</summary>
public sealed class PuttingDownTests : IDisposable
{
    /// <summary>
    /// The test framework creates a new instance for each test case, so each one gets its own
    /// world, and Dispose ends it.
    /// </summary>
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Opens the place, lets it settle for the given seconds and takes the nearest thing of that
    /// name. The button is still down on return, so the caller has to let go. After a journey the
    /// returned reference may no longer be what the hand holds; tests that travel with the thing
    /// ask the hand again.
    /// </summary>
    private PickupableItem Take(string place, string name, float after = 0.67f)
    {
        Resort.Open(place);
        world.Run(after);
        var thing = FindNearest(name);
        world.Take(thing);
        return thing;
    }

    [Fact]
    public void AnOrangeAtTheEdgeOfTheSillDoesNotRollOffTheBookBesideIt()
    {
        var orange = Take("AtMyWindow", "Orange");
        var place = Rig.Origin.ToWorldPoint(new(0f, 0.83f, 0.7f));
        world.PutOn(place);
        world.Run(1f);
        // The pointed spot is compared with the orange's own position, so the 12 cm have to cover
        // the size of the orange as well as any small roll.
        Assert.InRange(Vector3.Distance(place, orange.Transform.Position), 0f, 0.12f);
    }

    /// <summary>It balanced there until somebody pumped.</summary>
    [Fact]
    public void AnEggBroughtToAPumpIsNotPutOnItsHandle()
    {
        Take("Geyser/AtTheGeyser", "Egg1");
        world.GoTo("Geyser/AtTheMachine");
        world.GoTo("Geyser/AtTheGeyser");
        var egg = Rig.Hands[1].InteractionHandController.CurrGrabbedItem; // what travels is made anew
        var handle = Find<GrabbableSlider>("Handle").Transform.Position;
        world.PutOn(handle + (0.03f * Vector3.Up));
        world.Run(2.5f);
        Assert.True(egg); // whole
        // An egg left on the handle would be at about the handle's height or above it. The upper
        // bound lies 10 cm below the handle, and the lower one catches an egg that dropped out of
        // the scene.
        Assert.InRange(egg.Transform.Position.y, -0.1f, handle.y - 0.1f);
    }

    [Fact]
    public void APulledTicketDoesNotStandInItsMachineAgain()
    {
        var ticket = Take("VEROdirav", "GigTicket", after: 4f);
        // Ending the pull does not drop the ticket. It takes a further press and release, hence
        // up, down and up before the result is awaited.
        world.HoldButton(false);
        world.Run(0.7f); // what is handed out stays in the hand until the next click
        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(2f);
        Assert.False(ticket.IsCurrInHand);
        // The height is taken in the player's frame, so the band holds wherever in the world the
        // counter stands.
        Assert.InRange(Rig.Origin.ToLocalPoint(ticket.Transform.Position).y, 0.84f, 0.98f); // on the counter
    }

    [Theory]
    [InlineData("InMyRoom", "Lollipop", 0.45f, 1.07f, 0.88f)]
    [InlineData("AtMyTapes", "Cassette", 0.6f, 1f, 0.85f)]
    [InlineData("AtMyWindow", "Orange", 0.25f, 0.95f, 0.85f)] // beside a button
    public void WhatIsLetGoOnASlantedDeskLiesOnTheTableBesideIt(string from, string name, float right, float up, float ahead)
    {
        var thing = Take(from, name);
        world.GoTo("Spectators/AtTheCameras");
        world.PutOn(Rig.Origin.ToWorldPoint(new(right, up, ahead)));
        world.Run(2f);
        // The band ends at 0.9 while the pointed heights start at 0.95. The thing must therefore
        // have come down to a lower surface than the desk that was pointed at.
        Assert.InRange(Rig.Origin.ToLocalPoint(thing.Transform.Position).y, 0.75f, 0.9f);
    }

    [Theory]
    [InlineData("GigTicket", 0.12f, 0.08f, -0.03f)] // at one end of it
    [InlineData("Apple", 0f, 0.1f, 0.03f)] // on its edge
    public void WhatIsPutDownAtANameplateLiesThereAndDoesNotTipIt(string name, float right, float up, float ahead)
    {
        Resort.Open("VEROdirav");
        world.Run(4f);
        // The nameplate is spawned by the test and turned by 12 degrees, then given a second to
        // come to rest before anything is put near it.
        var plate = SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>("VEROdirav/Nameplate"), new Vector3(-0.25f, 0.86f, 0.35f)).Transform;
        plate.Rotation = Quaternion.AngleAxis(-12f, Vector3.Up);
        world.Run(1f);
        var thing = FindNearest(name);
        world.Take(thing);
        world.Run(1f);
        // The offsets are in the plate's own frame, so they follow its turn: 0.12 to the right is
        // near one end however the plate faces.
        world.PutOn(plate.ToWorldPoint(new(right, up, ahead)));
        world.Run(1.5f);
        // At least 0.99 means a tilt of at most about 8 degrees.
        Assert.InRange(plate.Up.y, 0.99f, 1f);
        // The apple is aimed 10 cm above the plate's origin but may end at most 5 cm above it, so
        // lying on top of the edge would not pass.
        Assert.InRange(thing.Transform.Position.y - plate.Position.y, -0.01f, 0.05f);
    }

    [Fact]
    public void ABalloonLetGoAtTheFrontOfAFullTableGoesBackIntoItsJar()
    {
        var balloon = Take("AtTheChimes", "CopyBalloon");
        var table = World.Current.Scenes.FindAll<MeshRenderer>().First(static r => r.Name == "ChimeTable").Transform.Position;
        // The direction from table to camera is flattened before it is normalized, so the offset
        // stays horizontal. With the camera at (0, 1.6, -0.9) from the table's origin, it becomes
        // (0, 0, -1), and the spot is (0, 0.75, -0.235) from that origin.
        world.PutOn(table + (MathUtils.SetY(Rig.CameraTransform.Position - table, 0f).Normalized * 0.235f) + (Vector3.Up * 0.75f)); // its rim
        world.Run(2f);
        Assert.True(balloon.Get<AttachItem>().HasParent);
        // The player records which rule chose the place, as a name followed by a colon. Checking
        // it shows that the balloon was sent to its jar by that rule and did not end up there by
        // chance.
        Assert.StartsWith("BackIntoItsSlot:", Rig.CameraTransform.GetAbove<DesktopPlayer>().WhyItWentThere);
    }

    [Fact]
    public void APinWithItsTipInARingOfTheMapStaysThere()
    {
        var pin = Take("Hiking", "RiverPin");
        var ring = World.Current.Scenes.FindAll<HikingMapPinAttachPoint>().Single(static p => p.Name == "River");
        // In the ring's own coordinates this is about 14 cm from its origin, the root of 0.07² +
        // 0.12². The pin must end within 5 cm, so it has to be drawn in and not merely stay where
        // it was aimed.
        world.PutOn(ring.Transform.ToWorldPoint(new(0.07f, 0.12f, 0f)));
        world.Run(1f);
        Assert.InRange(Vector3.Distance(ring.Transform.Position, pin.Transform.Position), 0f, 0.05f);
    }

    [Fact]
    public void AWateringCanDoesNotTakeRootAmongTheFlowersThatItWatered()
    {
        var can = Take("Forest/InTheGarden", "WateringCan");
        world.GoTo("Forest/AmongTheShrubs");
        // The can is still aimed at the bed when the button goes up, which is where a plant would
        // be set into it.
        world.PointAt(World.Current.Scenes.FindAll<FlowerStation>().Single().Transform.ToWorldPoint(new(0f, 0.7f, 0f)), 90);
        world.HoldKey(Key.E, 2f);
        world.HoldButton(false);
        world.Run(2f);
        Assert.False(can.IsCurrInHand);
        // A can that was planted would have gained a ShrubItem, so its absence is what tells the
        // two outcomes apart.
        Assert.Null(can.WorldItem.GetPropertyItem<ShrubItem>());
    }

    [Fact]
    public void AWateringCanIsNoShrubEitherOnceTheFlowerHasGrown()
    {
        // The blossom is planted first and the can fetched afterwards from another place, so the
        // can comes to a bed that is already taken.
        var blossom = Take("Forest/AmongTheShrubs", "SunBlossom");
        var bed = World.Current.Scenes.FindAll<FlowerStation>().Single().Transform.ToWorldPoint(new(0f, 0.7f, 0f));
        world.PutOn(bed);
        world.Run(2f);
        world.GoTo("Forest/InTheGarden");
        var can = FindNearest("WateringCan");
        world.Take(can);
        world.GoTo("Forest/AmongTheShrubs");
        world.PointAt(blossom.Transform.Position, 90);
        world.HoldKey(Key.E, 3f);
        world.HoldButton(false);
        world.Run(2f);
        // This makes sure that the watering worked: the blossom must have risen 0.2 to 0.6 above
        // the point where it was put. Without growth, the check on the can would say nothing about
        // a grown flower.
        Assert.InRange(blossom.Transform.Position.y - bed.y, 0.2f, 0.6f);
        Assert.False(can.IsCurrInHand);
        // The pattern is false for null too, so a can without any AttachItem passes just like one
        // that is attached to nothing.
        Assert.False(can.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true }, "It hangs in the bed, or on the machine beside that");
    }

    /// <summary>Though the hand holds it as a torch, and it stuck in its box.</summary>
    [Theory]
    [InlineData(0.12f, 0.95f, 0.85f, "Resort/AtTheStove")]
    [InlineData(0.1f, 0f, 0.4f, "Resort/AtTheStove")] // before the cupboard
    [InlineData(0.1f, 0f, 0.52f, "Resort/AtTheStove")] // right against it
    [InlineData(-0.2f, 0f, 1f, "Sports/OnTheLawn")]
    public void ACandleStandsOnItsFoot(float right, float up, float ahead, string place)
    {
        // The candle comes from its box by the fountain and is carried to another place, so
        // neither its old slot nor the way it is held may decide how it stands.
        Resort.Open("BehindTheFountain");
        world.Step(60);
        var candle = FindNearest("RomanCandle");
        world.Take(candle);
        world.GoTo(place);
        world.PutOn(Rig.Origin.ToWorldPoint(new(right, up, ahead)));
        world.Run(4f);
        Assert.InRange(Vector3.Angle(candle.Transform.Up, Vector3.Up), 0f, 10f);
        // The ray starts 1 cm above the candle's origin and is 3 cm long, so it finds only what is
        // within 2 cm below the origin. That relies on the origin being at the foot.
        Assert.True(Physics.Raycast(candle.Transform.Position + (Vector3.Up * 0.01f), Vector3.Down, out _, 0.03f), "It stands on nothing");
    }

    [Theory] // what else would fall into the river, beside its pot, or off its ledge
    [InlineData("Forest/AtTheRiver", "Rod")]
    [InlineData("BehindTheFountain", "RomanCandle")]
    [InlineData("AtTheEasel", "SoftBrush")]
    [InlineData("Beach/AtTheSunbed", "WaterGun")]
    [InlineData("Beach/AtTheSunbed", "SunbathersGlasses")]
    [InlineData("AtTheCameras", "Clapper")] // on a small table
    [InlineData("AtTheQuay", "GrabberTool")] // past the drone's stand
    [InlineData("AtTheQuay", "GrabberTool", true)]
    public void WhatIsOnlyClickedOnIsWhereItWas(string place, string name, bool isBroughtBack = false)
    {
        Resort.Open(place);
        world.Step(60);
        var thing = FindNearest(name);
        // Both are read before the thing is taken. The position is compared at the end, while the
        // middle is where the pointer goes when the thing is brought back.
        var (start, middle) = (thing.Transform.Position, MousePlayer.MiddleOf(thing));
        world.Take(thing);
        world.Step(15);
        // Here the thing really leaves its place and is led back to it, so the release must be
        // understood as putting it back even though it is no longer a plain click.
        if (isBroughtBack)
        {
            world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 1.2f, 1f)), 90);
            world.PointAt(middle, 150);
        }
        world.HoldButton(false);
        world.Run(1f); // later, some come back by themselves
        Assert.InRange(Vector3.Distance(start, thing.Transform.Position), 0f, 0.03f);
    }

    /// <summary>
    /// Takes the thing, holds it to the face for 1.5 seconds, waits and lets go. With the default
    /// of 0.06 seconds the button goes up almost together with the key, when the hand has hardly
    /// begun its way back; a longer wait lets it return first. The world does not run after the
    /// release, so the caller has to do that.
    /// </summary>
    private void TakeToFaceAndLetGo(PickupableItem thing, float after = 0.06f)
    {
        world.Take(thing);
        world.HoldKey(Key.Space, 1.5f);
        world.Run(after);
        world.HoldButton(false);
    }

    [Fact]
    public void ABookThatStuckOutFromUnderATableGetsThereFromBeforeIt()
    {
        Resort.Open("Resort/InMyBed");
        world.Run(0.67f);
        var (book, cookie) = (FindNearest("TalkBook"), FindNearest("Cookie"));
        // The cookie's place is kept as well, because a book pushed back under the table could
        // shove what lies beside it.
        var (lay, beside) = (book.Transform.Position, cookie.Transform.Position);
        TakeToFaceAndLetGo(book, after: 0.67f);
        world.Run(1.5f);
        Assert.InRange(Vector3.Distance(lay, book.Transform.Position), 0f, 0.01f);
        Assert.InRange(Vector3.Distance(beside, cookie.Transform.Position), 0f, 0.01f);
    }

    [Fact]
    public void AfterASipTheMugIsUnderItsSpoutAgainAndNotOnTheMachine()
    {
        Resort.Open("InMyKitchen");
        world.Step(60);
        var lid = Find<Transform>("Maker").Find("Lid").SceneObject.Get<Collider>();
        // The lid has to be open for the cube to go in and closed again before the coffee is made.
        // Its bounds are read anew for the second click, since the lid has moved by then.
        world.Click(lid.Bounds.center);
        world.Take(FindNearest("Cube"));
        world.PutOn(Find<Transform>("Loader").Position);
        world.Run(1f);
        world.Click(lid.Bounds.center);
        world.Run(6f);
        var mug = FindNearest("Mug");
        // The place is read after the six seconds for the coffee, so it is the filled mug that has
        // to return to it.
        var start = mug.Transform.Position;
        TakeToFaceAndLetGo(mug);
        world.Run(2f);
        Assert.InRange(Vector3.Distance(start, mug.Transform.Position), 0f, 0.03f);
    }

    [Theory] // which the mouse is on, and the button down for, before the hand has put down the first
    [InlineData("DiveSite/AtTheGeodes", "Geode", "RockHammer")]
    [InlineData("Forest/AtTheRiver", "Rod", "Stone2")]
    [InlineData("Geyser", "Bowl", "Duck")] // with eggs
    [InlineData("Resort/AtTheKiosk", "KioskMoustache", "KioskPipe")] // which is thinner than the pointer is exact
    public void WhoGoesOnToTheNextThingAtOnceLeavesTheFirstWhereItWas(string place, string name, string next)
    {
        Resort.Open(place);
        world.Step(60);
        var (thing, other) = (FindNearest(name), FindNearest(next));
        var start = thing.Transform.Position;
        world.Take(thing);
        world.Step(20);
        // Only the 20 frames of pointing lie between release and next press. The first thing is
        // still on its way then, so the press must not cut that short, nor be lost while the hand
        // is busy.
        world.HoldButton(false);
        world.PointAt(MousePlayer.MiddleOf(other), 20);
        world.HoldButton(true);
        world.Run(1.5f);
        // Both halves matter: the hand ends up with the second thing, and the first is within 3 cm
        // of where it was taken.
        Assert.Equal(other, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        Assert.InRange(Vector3.Distance(start, thing.Transform.Position), 0f, 0.03f);
    }

    [Fact] // that is over before the hand has put down what it holds
    public void AShortClickOnADoorRightAfterLettingGoOpensIt()
    {
        Take("AtTheOven", "Apple");
        var door = Find<GrabbableHinge>("Door");
        float before = door.NormalizedAxisValue;
        world.PointAt(Rig.Origin.ToWorldPoint(new(0.3f, 1f, 0.7f)), 30);
        // Only the input is reported here. The frames that follow are those of the pointing, so
        // the door is reached 12 frames after the release.
        Input.Mouse.Report(MouseControl.Left, false);
        world.PointAt(MousePlayer.MiddleOf(door), 12);
        world.HoldButton(true);
        // This holds the test to its case: if the hand were already empty, the click on the door
        // would be an ordinary one.
        Assert.NotNull(Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        world.HoldButton(false);
        world.Run(2f);
        // The change is taken without its sign, so the test holds whether the door was open or
        // closed at first. It must have gone through at least nine tenths of its range.
        Assert.InRange(MathF.Abs(door.NormalizedAxisValue - before), 0.9f, 1f);
    }

    [Fact]
    public void ACameraTakenByTheEndOfItsScreenLeavesTheLensesBesideItAlone()
    {
        Resort.Open("Square");
        world.Run(0.67f);
        var lens = Find<PickupableItem>("OldTimeyLens").Transform;
        var camera = Find<PickupableItem>("CameraTool");
        var before = lens.Position;
        // The pointer goes 5 cm to the right of the camera's middle as the player sees it, so the
        // hand closes near the end of the screen and close to the lenses.
        world.PointAt(MousePlayer.MiddleOf(camera) + (Rig.HMDCamera.Transform.Right * 0.05f), 60);
        world.HoldButton(true);
        world.Run(1f);
        Assert.True(camera.IsCurrInHand);
        Assert.InRange(Vector3.Distance(before, lens.Position), 0f, 0.02f);
    }

    [Fact]
    public void WhoLetsGoOverATrayAStepAwayTakesThatStep()
    {
        var slice = Take("AtTheBuns", "TomatoSlice");
        var cheese = Find<AttachItem>("CheeseTray").Transform.Position;
        // No walking key is pressed, so for the slice to get within 8 cm of the tray, the player
        // has to take the step unasked.
        world.PutOn(cheese);
        world.Run(1f);
        Assert.InRange(Vector3.Distance(cheese, slice.Transform.Position), 0f, 0.08f);
    }

    [Theory]
    [InlineData("Ham", "Plate")]
    [InlineData("Orange", "Bell")] // on which nothing stands
    public void WhatLiesBelowAPressIsReachedFromBeforeIt(string name, string pointedAt)
    {
        var thing = Take("AtThePress", name);
        // There may be several presses, so the one nearest to the eyes is used, which is the one
        // the player stands at.
        var press = World.Current.Scenes.FindAll<FoodDehydrator>().MinBy(static p => Vector3.Distance(p.Transform.Position, Rig.HMDCamera.Transform.Position)).Transform;
        world.PutOn(press.Find(pointedAt).Position);
        world.Run(1f);
        // The plate is the goal in both cases, also when the bell above it was pointed at.
        Assert.InRange(Vector3.Distance(press.Find("Plate").Position, thing.Transform.Position), 0f, 0.07f);
    }

    [Theory] // open, it lies right before the rack, on which there is room beside a slice of bread
    [InlineData(true, false)]
    [InlineData(true, true)]
    [InlineData(false, false)]
    public void OnlyAnOpenOvenGetsWhatIsLetGoOnItsDoor(bool isOpen, bool isUsed)
    {
        var apple = Take("AtTheOven", "Apple");
        var oven = World.Current.Scenes.FindAll<RecipeOven>().MinBy(static o => Vector3.Distance(o.Transform.Position, Rig.HMDCamera.Transform.Position)).Transform;
        // A used oven already has a slice of bread on its rack, so the apple has to find the room
        // beside it.
        if (isUsed) _ = Assets.Load<WorldItem>("Items/Bread").Copy(oven.Find("Rack").Position + (Vector3.Up * 0.02f), Quaternion.Identity);
        // For this hinge, 0 is open and 1 is closed. The half second afterwards lets the door
        // settle before its pane is used as the target.
        oven.Find("Door").Get<GrabbableHinge>().SetNormalizedAxisValue(isOpen ? 0f : 1f);
        world.Run(0.5f);
        world.PutOn(oven.Find("Door/Pane").ToWorldPoint(new(0f, 0.15f, 0f)));
        world.Run(1f);
        // The comparison works both ways: with an open door the apple must be within 20 cm of the
        // rack, and with a closed one it must not be.
        Assert.Equal(isOpen, Vector3.Distance(oven.Find("Rack").Position, apple.Transform.Position) < 0.2f);
        // At most 2 cm above the rack means that the apple lies on the rack itself and not on the
        // bread.
        if (isOpen) Assert.InRange(apple.Transform.Position.y - oven.Find("Rack").Position.y, 0f, 0.02f);
    }

    [Theory]
    [InlineData("Resort", "Mug", 0f, 0.9f, 1.2f)]
    [InlineData("Resort", "Mug", 0f, 1.4f, 3f)] // before the sea, high over the table
    [InlineData("Overlook", "Mug", 0.6f, 0.8f, 1.1f)]
    [InlineData("Overlook", "Mug", 0.98f, 0.8f, 0.82f)]
    [InlineData("Resort/InMyKitchen", "Mug", -0.25f, 1.27f, 0.94f)] // on the coffee machine's shoulder
    [InlineData("Resort/InMyKitchen", "Mug", 0.63f, 1.32f, 0.72f)] // at a door, high above the counter
    [InlineData("Mountain/AtTheSnowBar", "IceCone", 0f, 1.01f, 0.92f)] // in the snow
    [InlineData("Resort/AtTheTable", "Lemon", 0.61f, 0.75f, 0.9f)] // between the table and a pelican's beak
    [InlineData("AtTheEasel", "PaintBrush", 0.16f, 1.04f, 0.92f)] // along its narrow ledge
    [InlineData("AtTheEasel", "PaintBrush", 0.08f, 1f, 0.87f)] // before it
    [InlineData("AtTheEasel", "PaintBrush", 0.07f, 1.05f, 0.95f)] // on the canvas behind it
    [InlineData("AtTheEasel", "PaintBrush", -0.15f, 1.05f, 0.86f)] // on another one
    public void WhatIsLetGoAtTheEdgeOfATableStandsOnIt(string place, string name, float right, float up, float ahead)
    {
        var thing = Take(place, name);
        // The height at which the thing is held right after being taken stands in for the height
        // of its table. The second mug is aimed 1.4 up and 3 ahead, but must still end at most 0.3
        // below and 0.1 above this.
        float height = thing.Transform.Position.y;
        world.PutOn(Rig.Origin.ToWorldPoint(new(right, up, ahead)));
        world.Run(1f);
        Assert.InRange(thing.Transform.Position.y, height - 0.3f, height + 0.1f); // a brush was taken to its canvas
        // 0.98 allows about 11 degrees of tilt, so a thing that toppled or leans on something does
        // not pass.
        Assert.InRange(thing.Transform.Up.y, 0.98f, 1f);
    }

    [Theory] // from where the player stands: to the right, up and ahead
    [InlineData("Resort/InMyRoom", "Lollipop", 0.31f, 0.86f, 0.98f)] // on a little cake at the table's edge
    [InlineData("Resort/AtTheBuns", "Sausage", -0.4f, 1.02f, 0.72f)] // on a bottle
    [InlineData("Resort/AtThePostcards", "PostcardLemon", -1.23f, 0.66f, 0.85f)] // on the pelican, which takes it into its pouch
    [InlineData("Resort/AtTheBrass", "TallTrombone", 1.8f, 0f, 1.8f)] // on the planks behind the table, which has no room for it
    [InlineData("Geyser/AtTheMachine", "Whistle", 0f, 1.02f, 0.8f)] // on a slanted panel
    public void WhatWouldRollOffStaysOffTheFloor(string place, string name, float right, float up, float ahead)
    {
        var thing = Take(place, name);
        world.PutOn(Rig.Origin.ToWorldPoint(new(right, up, ahead)));
        world.Run(1.5f);
        // The band is the same for all cases, whatever height was pointed at. The trombone is
        // aimed at height 0, behind the table, and still has to end at 0.6 or higher.
        Assert.InRange(Rig.Origin.ToLocalPoint(thing.Transform.Position).y, 0.6f, 1.2f);
    }

    [Fact]
    public void TheEmptyHandLeavesAloneWhatItComesBackTo()
    {
        Resort.Open("VEROdirav/AtTheStations");
        // The lever is used before the batter is taken, so the hand has already worked at this
        // station when it comes to the bottle.
        world.Click(Find<LimitedIndirectGrabbableController>("Lever").Transform.Find("Grip").Position);
        world.Run(2f);
        world.Take(Find<PickupableItem>("Batter"));
        var syrup = Find<PickupableItem>("MapleSyrup").Transform;
        var stood = syrup.Position;
        // The target is in the syrup's own frame, near its upper part, so the hand lets go of the
        // batter right beside the bottle and could push it while withdrawing.
        world.PutOn(syrup.ToWorldPoint(new(0.02f, 0.12f, -0.02f)));
        world.Run(1f);
        Assert.InRange(Vector3.Distance(stood, syrup.Position), 0f, 0.02f);
    }

    [Fact]
    public void TheHandDoesNotWaitOverTheRimOfABowl()
    {
        var lemon = Take("Resort", "Lemon");
        world.PutOn(Rig.Origin.ToWorldPoint(new(0.13f, 0.7455f, 1.05f))); // below it
        // Twenty steps are all the hand gets. A hand that hovered over the rim, looking for a way
        // down, would still hold the lemon at the next line.
        world.Step(20);
        Assert.False(lemon.IsCurrInHand);
        // The lemon's middle has to be at the height of the table top, which shows that it was let
        // go low and not dropped from above the bowl.
        Assert.InRange(lemon.PhysicsItem.Middle.y, 0.74f, 0.8f);
    }

    [Theory] // from where the player stands: to the right, up and ahead
    [InlineData("Beach/AtTheSunbed", "SunCarafe", 0.28f, 0.48f, 0.84f, 0.05f)] // at its corner
    [InlineData("Resort", "Mug", 0.54f, 0.75f, 0.69f, 0.07f)] // past a glass
    [InlineData("Resort", "Tumbler", -0.2f, 0.77f, 0.63f, 0.3f)] // on the rim of a full plate
    [InlineData("Resort/AtTheBoard", "Ketchup", -0.15f, 0.92f, 0.75f, 0.07f)] // half on a tray
    [InlineData("Square", "FancyLens", 0.75f, 0.95f, 0.7f, 0.4f)] // on another one, among many
    [InlineData("Resort/AtTheBar", "SodaGlass", -0.14f, 0.97f, 0.79f, 0.03f)] // right under the tap
    [InlineData("Resort/AtTheBar", "Shaker", -0.14f, 1.02f, 0.79f, 0.2f)] // at a glass into which it doesn't fit
    [InlineData("Resort/AtTheBar", "PartyCup", -0.14f, 1.02f, 0.79f, 0.2f)] // nor does this, by a hair
    [InlineData("Resort/BesideThePalm", "Kettle", -0.83f, 0.905f, 0.5f, 0.05f)] // on the tea cart's little stove
    [InlineData("Resort/AtTheGrill", "MapleSyrup", 0.16f, 0.92f, 0.9f, 0.05f)] // which hangs where it could pour
    [InlineData("DiveSite/AtTheGeodes", "Geode", -0.56f, 0.94f, 0.72f, 0.07f)] // where the hand would push it off as it comes back
    public void StandsWhereItWasLetGo(string place, string name, float right, float up, float ahead, float within)
    {
        var thing = Take(place, name);
        // The tilt is taken as the thing is held, because not everything here is held exactly
        // upright. At the end it is compared with this value and not with 1.
        float upright = thing.Transform.Up.y;
        var spot = Rig.Origin.ToWorldPoint(new(right, up, ahead));
        world.PutOn(spot);
        world.Run(1f);
        var end = thing.PhysicsItem.Middle;
        // Sideways and vertical errors are judged apart. Setting the height of the end point to
        // that of the spot leaves the horizontal distance: an offset of (0.02, 0.05, -0.04) counts
        // as about 0.045 here, and its 0.05 of height is left to the next check.
        Assert.InRange(Vector3.Distance(MathUtils.SetY(end, spot.y), spot), 0f, within);
        // The range reaches further up than down because the middle of a standing thing lies above
        // the surface that was pointed at.
        Assert.InRange(end.y - spot.y, -0.1f, 0.15f);
        Assert.Equal(upright, thing.Transform.Up.y, 0.05f);
    }

    [Theory] // where each of them stood, a new one has grown meanwhile
    [InlineData("Mountain/AtTheSnowBar", "SnackStick")]
    [InlineData("Resort/BehindTheFountain", "Sparkler")]
    [InlineData("Resort/AtTheStove", "DessertPlate")]
    [InlineData("DiveSite/AtThePlanes", "PaperPlane")]
    [InlineData("Hiking/AtTheGate", "HerePin")]
    [InlineData("Resort/AtTheStove", "Egg")]
    [InlineData("Resort/AtTheBuns", "HotDogBun")]
    [InlineData("Resort/AtTheStove", "TomatoSlice")]
    [InlineData("Resort/AtTheStove", "TomatoSlice", 5)] // and not on the pancakes beside it
    public void WhatIsBroughtBackIsInItsSlotAgain(string place, string name, int seed = 1)
    {
        // The seed has to be set before the place opens, so that random choices made during
        // opening and growing repeat from run to run.
        SharedRandom.Seed(seed);
        Resort.Open(place);
        world.Run(0.67f);
        var item = FindNearest(name).Get<AttachItem>();
        // The slot is read while the thing is still attached to it; once it has been carried off,
        // its parent point would no longer tell.
        var (slot, stood) = (item.ParentPoint, MousePlayer.MiddleOf(item));
        world.Take(item);
        world.PointAt(stood + (Vector3.Up * 0.3f), 60);
        // Three seconds give the slot time to grow its replacement. The next line makes sure that
        // it did, so the thing comes back to a slot that is occupied.
        world.Run(3f);
        Assert.True(slot.HasChildren);
        world.PutOn(stood);
        world.Run(1f);
        Assert.Equal(slot, item.ParentPoint);
        // The count must be back at the slot's minimum, so the replacement has made way and the
        // two do not crowd the slot.
        Assert.Equal(slot.MinChildCount, slot.NumChildren);
    }

    [Theory] // right behind each, there is no room
    [InlineData("Resort/AtThePool", "Basketball")]
    [InlineData("Resort/AtThePool", "Basketball", 0f, 0.12f)] // from where it would roll onto the court
    [InlineData("Resort/AtTheGrill", "MapleSyrup")]
    [InlineData("Beach/ByTheCastle", "StumpStarfish")]
    [InlineData("Resort/AtTheDance", "PartyHat", 0.03f)] // over its stand
    [InlineData("Resort/OnTheMast", "MastPlane", 0f, -0.12f)] // below the edge of its shelf
    [InlineData("Resort/AtTheKiosk", "KioskMoustache", -0.06f)]
    [InlineData("Resort/AtThePool", "PoolDuck", 0.05f)] // on a narrow rim
    public void WhatIsLetGoWhereItLayLiesThereAgain(string place, string name, float beside = 0f, float behind = 0f)
    {
        Resort.Open(place);
        world.Run(4f);
        var thing = FindNearest(name);
        var (lay, middle) = (thing.Transform.Position, MousePlayer.MiddleOf(thing));
        world.Take(thing);
        // The direction from head to thing is flattened, and its cross product with up points to
        // the right. A positive beside is thus to the right and a negative one to the left; a
        // positive behind is farther from the player and a negative one nearer.
        var ahead = MathUtils.SetY(middle - Rig.Head.Transform.Position, 0f).Normalized;
        // The thing is first lifted 40 cm, so it has left its place before it is let go near it.
        world.PointAt(lay + (Vector3.Up * 0.4f), 60);
        world.PutOn(middle + (Vector3.Cross(Vector3.Up, ahead) * beside) + (ahead * behind));
        world.Run(1f);
        // The measure is taken from where the thing lay, not from the spot that was pointed at,
        // which is up to 12 cm away from it.
        Assert.InRange(Vector3.Distance(thing.Transform.Position, lay), 0f, 0.06f);
    }

    [Theory]
    [InlineData("Resort/AtTheTable", "Mug", 0f, 180f)]
    [InlineData("Resort/AtTheTable", "Mug", 10f, 101f)] // and tilted
    [InlineData("Resort/AtThePool", "PoolDuck", 0f, 180f)] // on a narrow rim
    [InlineData("Resort/AtTheCards", "Card3", 0f, 180f, true)]
    [InlineData("Resort/AtTheDance", "PartyHat", 0f, 0f)] // over its stand
    public void WhatWasTurnedLiesTurnedWhereItLay(string place, string name, float push, float degrees, bool isOver = false)
    {
        Resort.Open(place);
        world.Run(4f);
        var thing = FindNearest(name);
        // The rotation is kept before the thing is taken, so the angles at the end are measured
        // against how it lay and not against how the hand held it.
        var (lay, middle) = (thing.Transform.Rotation, MousePlayer.MiddleOf(thing));
        world.Take(thing);
        Input.Keys.Report(Key.R, true);
        // With a push, the mouse turns the thing while R is down, also a little vertically.
        // Without one, R is only held for four steps, a tap, for which most cases expect half a
        // turn.
        if (push > 0f) world.PushMouse(new(push, push / 4f), frames: 30);
        else world.Step(4);
        Input.Keys.Report(Key.R, false);
        world.Run(0.5f);
        world.HoldButton(false);
        world.Run(1.5f);
        Assert.InRange(Vector3.Distance(MousePlayer.MiddleOf(thing), middle), 0f, 0.02f);
        // The angle between two rotations is at most 180 degrees, so for half a turn only the
        // lower bound of 177 can fail.
        Assert.InRange(Quaternion.Angle(thing.Transform.Rotation, lay), degrees - 3f, degrees + 3f);
        // The dot product compares the thing's up with how it pointed before: near 1 it stands the
        // same way up, near -1 it has been flipped over like the card. The mug that was also
        // tilted must end near 1, so only its turn about the vertical remains.
        Assert.InRange(Vector3.Dot(thing.Transform.Up, lay * Vector3.Up), isOver ? -1.01f : 0.99f, isOver ? -0.99f : 1.01f);
    }

    [Fact]
    public void WhatIsOnItsHeadIsStoodUpWhereItIs()
    {
        Resort.Open("Resort/AtTheTable");
        world.Run(2f);
        var mug = FindNearest("Mug");
        // The mug is set 15 cm higher and upside down, so it drops onto its rim and stays that
        // way.
        mug.Rigidbody.SetPose(mug.Transform.Position + (Vector3.Up * 0.15f), Quaternion.AngleAxis(180f, Vector3.Forward));
        world.Run(2f);
        // Had the mug tipped over as it landed, the rest would test another case, so its being
        // upside down is checked before it is taken.
        Assert.InRange(mug.Transform.Up.y, -1.01f, -0.99f);
        world.Take(mug);
        Input.Keys.Report(Key.R, true);
        // The push has only a vertical part, so with R held the mug turns over, away from the
        // player or towards them, and not about its own upright axis.
        world.PushMouse(new(0f, 18f), frames: 30);
        Input.Keys.Report(Key.R, false);
        world.Run(0.5f);
        world.HoldButton(false);
        world.Run(1.5f);
        Assert.InRange(mug.Transform.Up.y, 0.99f, 1.01f);
    }

    [Theory] // to the right of where it lay
    [InlineData("Resort/AtTheTable", "BubblePipe", -0.05f)] // below a hat on its stand, where the hand doesn't get in
    [InlineData("Resort/InMyKitchen", "Peaches", -0.1f)] // on another tin
    [InlineData("Resort/AtTheStones", "Stick2", -0.05f)] // which the hand holds askew
    [InlineData("Overlook/AtTheFan", "Mallet", -0.05f)]
    public void WhatIsPutBesideItsPlaceDoesNotFall(string place, string name, float beside)
    {
        Resort.Open(place);
        world.Run(2f);
        var thing = FindNearest(name);
        var middle = MousePlayer.MiddleOf(thing);
        world.Take(thing);
        var right = Vector3.Cross(Vector3.Up, MathUtils.SetY(middle - Rig.Head.Transform.Position, 0f)).Normalized;
        world.PointAt(middle + (Vector3.Up * 0.3f), 60);
        // The thing has to be lifted away first, or the ray from its former middle could meet the
        // thing itself. The ray then finds the surface it stood on, which must be within 30 cm.
        Assert.True(Physics.Raycast(middle, Vector3.Down, out var ground, 0.3f));
        // The spot is on that surface, shifted sideways as the player sees it; all the cases have
        // negative values and so go to the left.
        world.PutOn(ground.Point + (right * beside));
        world.Run(1.5f);
        Assert.InRange(Vector3.Distance(MousePlayer.MiddleOf(thing), middle), 0f, 0.2f);
    }

    [Theory] // on a high table, one points past the foot of what stood there
    [InlineData("Resort/AtTheDesk", "HandsMug", 0.18f)]
    [InlineData("Resort/AtTheBar", "Shaker", 0.18f)]
    public void WhatIsPutBehindItsPlaceStandsThere(string place, string name, float behind)
    {
        var thing = Take(place, name);
        var stood = thing.Transform.Position;
        world.PointAt(stood + (Vector3.Up * 0.4f), 60);
        // Flattened and normalized, the direction of sight gives a horizontal step of 18 cm away
        // from the player, at the height of the thing's origin.
        world.PutOn(stood + (behind * MathUtils.SetY(Rig.Head.Transform.Forward, 0f).Normalized));
        world.Run(1f);
        // The lower bound shows that the thing was really moved and not simply returned to its
        // place, and the upper one that it stayed near.
        Assert.InRange(Vector3.Distance(thing.Transform.Position, stood), 0.08f, 0.35f);
    }

    [Fact]
    public void ABucketGoesOntoTheNextStumpThoughOnePointsPastItsOwn()
    {
        var bucket = Take("Beach/ByTheCastle", "Bucket");
        var stood = bucket.Transform.Position;
        // The bucket is led off its stump and past the next one before the release, so it is no
        // longer where it was taken.
        world.PointAt(Rig.Origin.ToWorldPoint(new(-0.48f, 1.3f, 2.16f)), 60);
        world.PutOn(Rig.Origin.ToWorldPoint(new(-0.43f, 0.77f, 1.41f)));
        world.Run(1f);
        // More than 30 cm from its old place rules out that the bucket was sent back to its own
        // stump.
        Assert.True(Vector3.Distance(bucket.Transform.Position, stood) > 0.3f);
    }

    [Theory]
    [InlineData("AtTheLilies", "LimeBait")]
    [InlineData("Forest/AtTheFire", "Swatter")] // a tool
    public void WhatIsBroughtBackDoesNotFall(string place, string name)
    {
        var thing = Take(place, name);
        var stood = thing.Transform.Position;
        world.PointAt(stood + (Vector3.Up * 0.3f), 150);
        world.PutOn(stood);
        world.Run(1f);
        // The height is held to 15 cm while the whole distance may be 40, so the thing may come to
        // lie somewhat to the side as long as it does not drop.
        Assert.InRange(thing.Transform.Position.y, stood.y - 0.15f, stood.y + 0.15f);
        Assert.InRange(Vector3.Distance(thing.Transform.Position, stood), 0f, 0.4f);
    }

    [Theory] // where one lets go: to the right, up and ahead
    [InlineData("AtMyTapes", "Cassette", 0.27f, 0.95f, 0.9f)] // among others
    [InlineData("AtTheDance", "Shades", -0.57f, 0.71f, 1.05f)] // farther than the arm is long
    [InlineData("AtThePost", "Airmail", 0f, 1.08f, 0.88f)] // on a slope, from which it would slide
    [InlineData("AtTheSnacks", "Coin", -0.1f, 1.3f, 0.9f)] // before a window, off a pile that has grown again
    [InlineData("Forest/AtTheTreeMachine", "Acorn", -0.34f, 0.88f, 0.63f)] // on a slanting panel, below which it would have room
    [InlineData("Resort/AtTheStrings", "Ukulele", 0.01f, 1.05f, 0.94f)] // on the keys of a piano
    [InlineData("Summit", "Glasses", 0f, 1.75f, 1.5f)] // before the sky
    [InlineData("Square", "LensCap", -0.2f, 0.88f, 0.76f)] // on a round cushion
    [InlineData("Square", "ShyFigure", 0.1f, 1.7f, 1.5f)] // there, and towards something to throw at
    [InlineData("Square", "ShyFigure", -0.3f, 2.1f, 1.5f)] // and from over the head
    [InlineData("Summit", "Glasses", 1.28f, 1.5f, 2.12f)] // at a host, on whose nose they would fit
    public void WhatWouldFallIsWhereItWas(string place, string name, float right, float up, float ahead)
    {
        var thing = Take(place, name, after: 3f); // a song that is heard for the first time fills all slots of the tapes
        // Start and end are both taken in the frame of Rig.Origin. A lasting step of the player
        // would therefore count as a displacement too, and has to stay within the 10 cm.
        var start = Rig.Origin.ToLocalPoint(thing.Transform.Position);
        // The thing is first held before the player for 90 frames, so the release at the next spot
        // follows a real move and cannot pass for a click.
        world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 1.2f, 1f)), 90);
        world.PutOn(Rig.Origin.ToWorldPoint(new(right, up, ahead)));
        world.Run(1f);
        Assert.InRange(Vector3.Distance(start, Rig.Origin.ToLocalPoint(thing.Transform.Position)), 0f, 0.1f);
    }

    /// <summary>The hand stayed at the holder with it, until it slipped.</summary>
    [Fact]
    public void WhatStoodInAHolderComesAlongWithWhoWalksOff()
    {
        var pick = Take("Mountain/AtTheIceTable", "IcePick");
        // The player walks off sideways and then ahead while the button stays down, which leads
        // the hand away from the holder.
        world.HoldKey(Key.A, 1.1f);
        world.HoldKey(Key.W, 0.7f);
        // Both are needed: a hand that slipped off would fail the first check, and a pick that was
        // held but still fixed in its holder would fail the second.
        Assert.Equal(pick, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        Assert.False(pick.Get<AttachItem>().IsAttached);
    }

    [Theory]
    [InlineData("Summit/AtTheTargets", "Slingshot", -0.34f, 0.75f, 0.7f)] // it can't stand
    [InlineData("Mountain/AtTheIceTable", "IcePick", -0.15f, 0.78f, 0.8f)] // nor this
    [InlineData("Beach/AtTheSnake", "Flute", 0.43f, 0.82f, 0.93f)] // between cookies
    [InlineData("Resort/AtTheBoard", "Critic", 0.32f, 1.14f, 1.27f)] // on a ledge; on its handle it would fall down behind that
    public void AToolLiesOnTheTableWhereItWasLetGo(string place, string name, float right, float up, float ahead)
    {
        var tool = Take(place, name);
        var spot = new Vector3(right, up, ahead);
        world.PutOn(Rig.Origin.ToWorldPoint(spot));
        world.Run(2f);
        // The spot is kept in the player's frame and compared there, so the tolerance of 15 cm
        // applies in all three directions at once.
        Assert.InRange(Vector3.Distance(spot, Rig.Origin.ToLocalPoint(tool.Transform.Position)), 0f, 0.15f);
    }

    [Theory]
    [InlineData("Square", "ClapperBoard", "CameraTool")]
    [InlineData("Resort/AtTheMagnets", "Red2", "Ball")]
    [InlineData("Resort/AtMyTapes", "SkateCartridge", "Cassette")] // off a slanting rack, onto the edge of a desk
    [InlineData("Resort/AtTheQuay", "GrabberTool", "BoomerangGlove")] // off two forks
    [InlineData("Overlook/AtTheFan", "Cookie-2", "Apple")] // which is round
    [InlineData("Overlook/OnTheDeck", "CocoaPot", "Mug")] // beside which it has no room, either
    public void WhatHasNoRoomWhereItIsLetGoDoesNotFall(string place, string name, string onto)
    {
        var thing = Take(place, name);
        float height = thing.Transform.Position.y;
        world.PutOn(FindNearest(onto).Transform.Position);
        world.Run(1.5f);
        // The thing may end up to 0.4 lower, which leaves room for a lower shelf or table nearby,
        // but not for the floor beneath a table of ordinary height.
        Assert.InRange(thing.Transform.Position.y, height - 0.4f, height + 0.2f);
    }

    [Fact]
    public void AnAppleWhereThePotStoodHasThePotBesideIt()
    {
        Resort.Open("Overlook/OnTheDeck");
        world.Run(1f);
        var pot = FindNearest("CocoaPot");
        var place = pot.Transform.Position;
        world.Take(pot);
        // The pot is held elsewhere before the apple is created, since the two would otherwise
        // overlap in the same spot.
        world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 1.2f, 1f)), 60);
        Assets.Load<PickupableItem>("Items/Apple").Copy(place + (Vector3.Up * 0.01f), Quaternion.Identity);
        world.Run(1f);
        // This points 3 cm above the pot's old origin, which is now inside the apple, so the pot
        // finds its own place taken.
        world.PutOn(place + (Vector3.Up * 0.03f));
        world.Run(2f);
        // At most 2 cm above its old height, the pot cannot be standing on the apple; at most 15
        // cm below it, it has not fallen to the floor.
        Assert.InRange(pot.Transform.Position.y, place.y - 0.15f, place.y + 0.02f);
        Assert.InRange(pot.Transform.Up.y, 0.95f, 1f);
    }

    [Theory]
    [InlineData("Geyser/AtThePumps", "Mug1", "Duck")] // over which it hangs as if to pour
    [InlineData("Geyser/AtTheGeyser", "Egg2", "Mug")] // off whose rim it rolls
    [InlineData("Geyser/AtTheGeyser", "Egg2", "Bowl")] // into which it still falls, on another one
    [InlineData("Beach/AtTheFruit", "RipeOrange", "Apple")] // of a full crate with a low front
    public void WhatIsLetGoOnASmallThingAtAnEdgeStaysOnTheTable(string place, string name, string onto)
    {
        var thing = Take(place, name, after: 1.3f);
        float height = thing.Transform.Position.y;
        world.PutOn(MousePlayer.MiddleOf(FindNearest(onto)));
        float lowest = height;
        // The lowest height is followed over 180 steps, so a fall is noticed even if the thing is
        // brought back up later. The loop stops as soon as the thing no longer exists, because its
        // position could not be read then.
        for (int i = 0; i < 180 && thing; i++, world.Step()) lowest = MathF.Min(lowest, thing.Transform.Position.y);
        // This comes before the check of the height, so a broken egg is reported as broken.
        Assert.True(thing, "It broke");
        Assert.InRange(lowest, height - 0.2f, height);
    }

    [Fact]
    public void WhatHoversStaysAboveTheThingUnderThePointer()
    {
        Resort.Open("Resort/AtTheTable");
        var camera = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Spectators/HoverCamera"), Rig.Origin.ToWorldPoint(new(0.1f, 1.4f, 0.5f)));
        world.Take(camera);
        world.PointAt(MousePlayer.MiddleOf(FindNearest("Juice")), 150);
        // The place is read after the camera has been led over the juice, while it is still held.
        // Letting go must leave it hovering there and not lower it to the table.
        var place = camera.Transform.Position;
        world.HoldButton(false);
        world.Run(1f);
        Assert.InRange(Vector3.Distance(place, camera.Transform.Position), 0f, 0.08f);
    }

    [Fact]
    public void MustardIsBackInItsPlaceOnceItIsOnTheBreadAtAPlatesRim()
    {
        var bread = Take("Resort/AtTheBoard", "Bread");
        // The bread is put down first, at the rim of a plate, and has a second to settle, because
        // the mustard is aimed at where it then lies.
        world.PutOn(Rig.Origin.ToWorldPoint(new(-0.05f, 0.94f, 0.66f)));
        world.Run(1f);
        var mustard = FindNearest("Mustard");
        var place = mustard.Transform.Position;
        world.Take(mustard);
        world.PointAt(bread.Transform.Position, 110);
        world.HoldKey(Key.E, 1.2f);
        // The button goes up while the pointer is still on the bread, so it is the mustard having
        // been used there that must send it home and not the pointer.
        world.HoldButton(false);
        world.Run(2f);
        Assert.InRange(Vector3.Distance(place, mustard.Transform.Position), 0f, 0.05f);
    }

    [Fact]
    public void GlassesDoNotCarryTheMugBetweenTheirArms()
    {
        Resort.Open("Summit");
        // FindLoad is asked directly, without any taking or moving, so the test depends on how
        // things lie when the place opens.
        Assert.Empty(FindNearest("Glasses").PhysicsItem.FindLoad());
    }

    [Fact]
    public void ATapeThatIsBroughtToAFullRecorderGoesBackToTheOthers()
    {
        Take("Resort/InMyLivingRoom", "SleepTape");
        var recorder = Rig.Origin.ToWorldPoint(new(-0.04f, 0.85f, 1.03f));
        // The first tape fills the recorder. The second is then let go at the very same point,
        // where it finds no free slot.
        world.PutOn(recorder);
        world.Run(1f);
        var second = Find<PickupableItem>("CrabTape");
        var start = second.Transform.Position;
        world.Take(second);
        world.PutOn(recorder);
        world.Run(1.5f);
        Assert.InRange(Vector3.Distance(start, second.Transform.Position), 0f, 0.1f);
    }

    [Theory] // from the rack, and from the bench on its other side
    [InlineData("FireLog", 0.98f, 0.5f, 0.9f)]
    [InlineData("FireLog", 1.05f, 0.42f, 0.95f)]
    [InlineData("Log", 0.98f, 0.5f, 0.9f)]
    [InlineData("Log", 0.95f, 0.45f, 0.73f)]
    public void ALogGoesIntoTheStoveWhereverInItOnePoints(string name, float right, float up, float ahead)
    {
        var log = Take("Mountain/Mountain_GamesRoom", name);
        world.PutOn(Rig.Origin.ToWorldPoint(new(right, up, ahead)));
        world.Run(1f);
        // The name is read through the slot the log is attached to. If the log merely lies in the
        // stove, the slot is null and the check fails.
        Assert.Equal("Stove", log.Get<AttachItem>().ParentPoint?.AttachItem.Name);
    }

    [Theory] // wherever one points at that, as at its foot
    [InlineData("Resort", "StrawHat", "HighStand")]
    [InlineData("Resort/AtTheHats", "Crown", "HatTree")]
    [InlineData("Mountain", "Beret", "CoatStand")]
    [InlineData("Resort", "GuestMug", "MugTree")]
    [InlineData("Resort/AtTheTable", "Mug", "MugTree")] // with coffee, which isn't for the mugs that hang there
    [InlineData("Forest/AtTheFire", "FireLog", "Fire")]
    public void WhatHasItsPlaceOnAThingGoesThere(string place, string name, string onto)
    {
        var thing = Take(place, name).Get<AttachItem>();
        world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 1.2f, 1f)), 90);
        // The thing must have left its first slot, or its being attached at the end could be left
        // over from before.
        Assert.False(thing.HasParent);
        // Several things may share the name, so the one nearest to the eyes is meant.
        var owner = World.Current.Scenes.FindAll<AttachItem>()
            .Where(i => i.Name == onto)
            .MinBy(static i => Vector3.Distance(i.Transform.Position, Rig.HMDCamera.Transform.Position));
        // The target is 5 cm above the owner's origin, which for a stand is down at its foot and
        // well away from the slots.
        world.PutOn(owner.Transform.Position + (Vector3.Up * 0.05f));
        world.Run(1f);
        Assert.Equal(owner, thing.ParentItem);
    }

    [Theory] // how far it is turned in the hand: degrees to the left, and away
    [InlineData("Resort/AtTheTable", "Mug", "MugTree", -90f, 0f)]
    [InlineData("Resort/AtTheTable", "Mug", "MugTree", 180f, 90f)]
    [InlineData("Resort/AtTheTable", "GuestMug", "MugTree", 0f, 180f)]
    [InlineData("Resort/AtThePost", "Postcard", "Mailbox", 180f, 0f)]
    [InlineData("Resort/AtThePost", "Postcard", "Mailbox", 180f, 90f)]
    public void WhatIsTurnedInTheHandFitsItsSlotAllTheSame(string place, string name, string onto, float left, float away)
    {
        var thing = Take(place, name, after: 1f).Get<AttachItem>();
        world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 1.3f, 1f)), 90);
        // The turn is made away from the slots, before the thing comes near one, so it arrives in
        // the turned pose.
        TurnInHand(left, away);
        var owner = World.Current.Scenes.FindAll<AttachItem>()
            .Where(i => i.Name == onto)
            .MinBy(static i => Vector3.Distance(i.Transform.Position, Rig.HMDCamera.Transform.Position));
        // The target is the first slot that is free and into which this thing has a valid
        // attachment. If there were none, First would throw and the test would fail here.
        world.PutOn(owner.AttachPoints.First(p => p.IsFreeToBeParent && thing.GetValidAttachmentToParentPoint(p) != null).Transform.Position);
        world.Run(1f);
        Assert.Equal(owner, thing.ParentItem);
    }

    [Fact]
    public void ACardTurnsRightWhereItWasTaken()
    {
        var card = Take("Resort/AtThePost", "Postcard", after: 1f).Transform;
        var way = card.Forward;
        TurnInHand(180f, 0f);
        // No angle between two directions exceeds 180 degrees, so what counts is the lower bound:
        // half a turn asked for must show as at least 130.
        Assert.InRange(Vector3.Angle(way, card.Forward), 130f, 180f);
    }

    [Fact]
    public void AUkuleleLetGoPastAPianoIsOnItsStandAgain()
    {
        var ukulele = Take("Resort/AtTheStrings", "Ukulele", after: 1f).Get<AttachItem>();
        // The stand is read while the ukulele, though already in the hand, still has it as its
        // parent.
        var stand = ukulele.ParentItem;
        // This points three metres ahead, past the piano and out of reach, so nothing there can
        // take the ukulele.
        world.PutOn(Rig.Origin.ToWorldPoint(new(0.3f, 0.9f, 3f)));
        world.Run(1f);
        Assert.Equal(stand, ukulele.ParentItem);
    }

    /// <summary>The hand is then before the figure, a little farther away than the arm reaches.</summary>
    [Fact]
    public void AMonocleHeldBackToFrontGetsOntoAFigure()
    {
        Resort.Open("Square");
        world.Run(1f);
        var figure = world.FindAt<ChangeRendererLayerOnAttach>("Square").Single().Get<AttachPoint>().FirstAttachedItem;
        var way = figure.Transform.Position - Rig.HMDCamera.Transform.Position;
        // The monocle is created at 40 percent of the way from the eyes to the figure and then
        // given to the hand, instead of being taken from somewhere.
        var monocle = Assets.Load<PickupableItem>("Wardrobe/Monocle").Copy(Rig.HMDCamera.Transform.Position + (way * 0.4f), Quaternion.Identity);
        Rig.Hands[1].InteractionHandController.GrabGrabbable(monocle);
        world.HoldButton(true);
        var eye = figure.Transform.Find("Look/RightEye").Position;
        // The turning is done 40 cm above the figure's eye, so the monocle cannot snap on before
        // it is back to front. Then it is led down to the eye.
        world.PointAt(eye + (Vector3.Up * 0.4f), 60);
        TurnInHand(180f, 0f);
        world.PointAt(eye, 150);
        world.PutOn(eye);
        world.Run(1f);
        Assert.Equal(figure, monocle.Get<AttachItem>().ParentItem);
    }

    /// <summary>
    /// Turns the held thing by about the given degrees, using R and the mouse. A push over the
    /// whole height of the picture stands for 240 degrees, spread over 20 frames: with a height of
    /// 1200 pixels, 180 degrees make 900 pixels, or 45 in each frame. The key has a step to take
    /// effect before the mouse moves, and stays down for half a second so that the turn can finish.
    /// </summary>
    private void TurnInHand(float left, float away)
    {
        Input.Keys.Report(Key.R, true);
        world.Step();
        world.PushMouse(new Vector2(left, away) / 240f * Rig.HMDCamera.PixelHeight / 20f, frames: 20);
        world.Run(0.5f);
        Input.Keys.Report(Key.R, false);
    }

    [Theory] // what was let go after being taken along to a place, or only clicked on; with the rule that has to answer for it
    [InlineData("Summit/AtTheFlag", "BigCarrot", null, "BackIntoItsSlot")]
    [InlineData("Resort/AtTheBoard", "Ham", "Bread", "IntoSlot")]
    [InlineData("Resort", "Lemon", null, "Back")]
    [InlineData("Forest/AtTheFire", "Marshmallow", "Cracker", "IntoSlot")] // onto which it falls
    [InlineData("Resort/AtTheBoard", "TomatoSlice", "Plate", "UnderPointer")]
    public void TheRuleIsNamedThatDecided(string place, string name, string onto, string rule)
    {
        Take(place, name);
        // Without a target, the thing is let go where it was taken, as by a click.
        if (onto is null) world.HoldButton(false);
        else world.PutOn(MousePlayer.MiddleOf(FindNearest(onto)));
        world.Run(1f);
        // The colon is part of what is compared, so the rule Back is not mistaken for
        // BackIntoItsSlot, which begins with the same letters.
        Assert.StartsWith($"{rule}:", Rig.CameraTransform.GetAbove<DesktopPlayer>().WhyItWentThere);
    }

    [Theory] // where one points: metres from the middle of the face, to its left and up
    [InlineData(0f, 0f)] // its nose
    [InlineData(0.06f, 0.05f)] // an eye
    [InlineData(-0.08f, -0.06f)]
    [InlineData(0.27f, 0.1f)] // just beside the head
    public void AHatGoesOntoASnowmanWhereverOnOrBesideHisFaceOnePoints(float left, float up)
    {
        var hat = Take("Summit", "Bobble");
        var snowman = World.Current.Scenes.FindAll<SnowHumanController>().MinBy(static s => Vector3.Distance(s.Transform.Position, Rig.HMDCamera.Transform.Position)).Transform;
        // The face is taken to be 1.16 above the snowman's origin and 0.15 in front of it; left
        // and up are added in his own frame. The last case is 0.27 to the side, where the pointer
        // misses the head and the hat must still go onto it.
        world.PutOn(snowman.ToWorldPoint(new(left, 1.16f + up, -0.15f)));
        world.Run(1f);
        Assert.True(hat.Get<AttachItem>().HasParent);
    }

    [Theory] // with one push of the mouse, to somebody towards whom the guest has to bend
    [InlineData("Summit/AtTheFlag", "Bobble", "BigCarrot")]
    [InlineData("BehindTheFountain", "FoundersHat", "Founder")]
    public void AHatLedToAFaceStaysOnTheHead(string place, string name, string pointedAt)
    {
        var hat = Take(place, name);
        var face = World.Current.Scenes.FindAll<WorldItem>()
            .Where(i => i.Name == pointedAt)
            .MinBy(static i => Vector3.Distance(i.Transform.Position, Rig.HMDCamera.Transform.Position)).Transform;
        // The founder's origin is not at his face, so a point one metre above it is used. The
        // carrot is a face's nose, so its own position will do.
        world.PointAt(pointedAt == "Founder" ? face.ToWorldPoint(new(0f, 1f, 0f)) : face.Position, 60);
        // The hat is held there for a second before the release, which gives the guest time to
        // bend over.
        world.Run(1f);
        world.HoldButton(false);
        world.Run(1.5f);
        Assert.True(hat.Get<AttachItem>().HasParent);
    }

    [Theory] // and how high it then lies: on the bench beside it, or back
    [InlineData("MatchBox", true, 0.52f)]
    [InlineData("MatchBox", false, 0.78f)]
    [InlineData("SunFirework", false, 0.84f)]
    public void WhatIsLetGoAtTheFoundersPedestalStaysOffTheFloor(string name, bool isBenchFree, float height)
    {
        var thing = Take("BehindTheFountain", name);
        // The hat that lies on the bench is moved 20 metres down, which frees the bench. Otherwise
        // it leaves no room there, and the thing has to go back.
        if (isBenchFree) Find<PickupableItem>("FoundersHat").Transform.Position += Vector3.Down * 20f;
        var founder = Find<WorldItem>("Founder").Transform;
        world.PointAt(founder.ToWorldPoint(new(0f, 0.15f, -0.25f)), 60);
        world.HoldButton(false);
        world.Run(2f);
        // The expected height is relative to the founder's origin, and 5 cm of tolerance is enough
        // to tell 0.52 for the bench from 0.78 for the old place.
        Assert.Equal(height, thing.Transform.Position.y - founder.Position.y, 0.05f);
    }

    [Theory] // metres from its muzzle, along the barrel
    [InlineData(0f)]
    [InlineData(-0.35f)]
    public void TheCannonShootsTheBallThatOnePutIntoIt(float pointedAt)
    {
        var ball = Take("DiveSite/AtTheCannon", "CannonBall-2");
        var cannon = Find<BallCannon>().Transform;
        // The muzzle's position is kept before the shot, as the point from which the flight is
        // measured.
        var muzzle = cannon.Find("Mount/Muzzle").Position;
        // The offset runs along the muzzle's own forward axis, so -0.35 is a point back along the
        // barrel and not in front of it.
        world.PutOn(cannon.Find("Mount/Muzzle").ToWorldPoint(new(0f, 0f, pointedAt)));
        world.Run(1f);
        Assert.True(ball.Get<AttachItem>().HasParent);
        cannon.Find("Trigger").Get<GrabbableHinge>().SetNormalizedAxisValue(1f);
        world.Run(0.5f);
        // Half a second after the trigger, the ball must be 2 to 6 metres away. A ball that only
        // rolled out would still be nearer.
        Assert.InRange(Vector3.Distance(muzzle, ball.Transform.Position), 2f, 6f);
    }

    [Fact]
    public void WhoBendsOverATableKnocksNothingOffWithTheirHead()
    {
        Resort.Open("Square");
        world.Run(0.67f);
        var lens = Find<PickupableItem>("FancyLens").Transform;
        var start = lens.Position;
        // The lemon is placed relative to the lens, lower and 78 cm beyond it, so that the player
        // has to lean over the table to take it.
        var lemon = Assets.Load<PickupableItem>("Items/Lemon").Copy(start + new Vector3(0.12f, -0.3f, 0.78f), Quaternion.Identity); // on the fountain's rim
        world.Run(0.5f);
        world.Take(lemon);
        world.Run(1f);
        // If the lemon had not been reached, the player might never have bent over, and the lens
        // lying still would prove nothing.
        Assert.True(lemon.IsCurrInHand);
        Assert.InRange(Vector3.Distance(start, lens.Position), 0f, 0.01f);
    }

    [Fact]
    public void WhatIsCaughtBehindAnOvenComesAlong()
    {
        var apple = Take("AtTheBlender", "Apple");
        var place = Rig.Origin.ToWorldPoint(new(-1.05f, 0.92f, 0.28f));
        world.PutOn(place);
        // This is measured right after PutOn, without running the world any further, so the apple
        // has to be at the spot by the time that call returns.
        Assert.InRange(Vector3.Distance(apple.Transform.Position, place), 0f, 0.3f);
    }

    [Fact]
    public void AnOrangeLetGoHighOverAnEggLeavesItWhole()
    {
        var orange = Take("VEROdirav/AtTheStations", "Orange");
        var egg = FindNearest("Egg");
        world.PointAt(egg.Transform.Position + new Vector3(0f, 0.6f, 0.2f), 150); // before the sea
        // The egg is moved to just below the orange at its own height, after the pointing has
        // ended. Whatever drops straight down from the hand would now hit it.
        egg.Transform.Position = MathUtils.SetY(orange.Transform.Position, egg.Transform.Position.y);
        world.Step(30);
        world.HoldButton(false);
        world.Run(1.5f);
        // The egg must still exist, and the orange may be at most 5 cm lower than it, so it must
        // not have fallen to the ground either.
        Assert.True(egg && orange.Transform.Position.y > egg.Transform.Position.y - 0.05f);
    }

    [Fact]
    public void AStoneWithSomethingInsideComesDownToTheTable()
    {
        var stone = Take("DiveSite/AtTheGeodes", "FossilRock");
        var table = Rig.Origin.ToWorldPoint(new(0.59f, 0.78f, 1f));
        world.PointAt(table, 150);
        // The button is never released. It is the held stone that has to come down to within 20 cm
        // of the table while it is pointed at.
        Assert.InRange(stone.Transform.Position.y - table.y, 0f, 0.2f);
    }

    [Fact]
    public void ACameraStandsUpright()
    {
        var camera = Take("Square", "CameraTool");
        world.PutOn(Rig.Origin.ToWorldPoint(new(0.45f, 0.87f, 0.75f)));
        Assert.InRange(camera.Transform.Up.y, 0.98f, 1f);
    }

    [Theory] // metres to the right, up and ahead
    [InlineData("InMyRoom", "Lollipop", 0.3f, 0f, 0.9f)]
    [InlineData("InMyBed", "Handset", 0.4f, 1.1f, 0.56f)] // it hung exactly upright
    [InlineData("AtTheChimes", "BellStriker", -0.3f, 0.81f, 0.6f)]
    public void NothingStandsOnAThinOrRoundEnd(string zone, string name, float right, float up, float ahead)
    {
        var thing = Take($"Resort/{zone}", name);
        world.PointAt(Rig.Origin.ToWorldPoint(new(right, up, ahead)), 150);
        Assert.True(Rig.TryGet(out DesktopPlayer player));
        var size = thing.PhysicsItem.LocalBounds.Size;
        // The longer of the two local axes, z or y, is taken as the length of the thing. With a
        // size of (0.05, 0.2, 0.04), that is up.
        var along = size.z > size.y ? Vector3.Forward : Vector3.Up;
        // The player is asked for its plan while the thing is still held; the second value is the
        // rotation it would be left in. Without a place the result has no value, and reading it
        // throws.
        var (_, leftForTomorrow) = player.FindPlaceToLeave(Rig.Hands[1].InteractionHandController).Value;
        // The height of the turned axis is the sine of its slope, so 0.1 means that the plan has
        // the thing lying within about 6 degrees of level.
        Assert.InRange((leftForTomorrow * along).y, -0.1f, 0.1f);

        world.HoldButton(false);
        world.Run(3f);
        Assert.False(thing.IsCurrInHand);
        // After it has really been put down, up to 0.4 is allowed, about 24 degrees, since it may
        // come to lean on something.
        Assert.InRange((thing.Transform.Rotation * along).y, -0.4f, 0.4f);
    }

    [Fact]
    public void ALollipopInItsRoundPaperStaysWhereItIsLetGo()
    {
        var lollipop = Take("Resort/InMyRoom", "Lollipop");
        var place = Rig.Origin.ToWorldPoint(new(-0.68f, 0.76f, 0.57f)); // from where it rolled off the back of the minibar
        world.PutOn(place);
        world.Run(2f);
        // The middle of the body is used and not the origin, which on a lollipop may be well away
        // from the round part.
        Assert.InRange(Vector3.Distance(place, lollipop.PhysicsItem.Middle), 0f, 0.1f);
    }

    [Fact]
    public void ASausageLetGoWhereThePansFarWallBeginsGoesIntoIt()
    {
        var sausage = Take("Resort/AtTheStove", "Sausage");
        var pan = FindNearest("FryingPan").Transform.Position;
        // Flattened and normalized, this points from the eyes past the pan, so the next line aims
        // 10 cm beyond its origin, at the far side.
        var away = MathUtils.SetY(pan - Rig.HMDCamera.Transform.Position, 0f).Normalized;
        world.PutOn(pan + (away * 0.1f) + (Vector3.Up * 0.0126f));
        world.Run(1f);
        Assert.InRange(Vector3.Distance(pan, sausage.Transform.Position), 0f, 0.1f);
    }

    [Fact]
    public void ADuckLetGoAtTheFarRimOfADishGoesIntoIt()
    {
        var duck = Take("Resort/BesideThePalm", "Duck-3");
        var dye = Find<DyeBath>("Coral").Transform.Position;
        var away = MathUtils.SetY(dye - Rig.HMDCamera.Transform.Position, 0f).Normalized;
        world.PutOn(dye + (away * 0.135f) + (Vector3.Up * 0.075f));
        world.Run(0.5f);
        // The duck is aimed 13.5 cm beyond the dish's origin and has to end within 10 cm of it, so
        // it must have been moved inwards from the rim.
        Assert.InRange(Vector3.Distance(dye, duck.Transform.Position), 0f, 0.1f);
    }

    [Fact]
    public void AHostWhoMakesRoomGetsTheHatBackOntoTheHead()
    {
        var hat = Take("Forest/InTheGarden", "PotHat");
        // The head is read while the hat is still attached to it, just after being taken. The face
        // is assumed to be 35 cm below the hat.
        var (head, face) = (hat.Get<AttachItem>().ParentItem, hat.Transform.Position + (Vector3.Down * 0.35f));
        world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 1.3f, 1f)), 90);
        // The hat must have come off by now, or the same parent at the end would prove nothing.
        Assert.False(hat.Get<AttachItem>().HasParent);
        world.PointAt(face, 45); // for longer, it would be an offer
        world.HoldButton(false);
        world.Run(2f);
        Assert.Equal(head, hat.Get<AttachItem>().ParentItem);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AHatWithoutRoomBesideAnotherGoesBackOntoItsStand(bool wasElsewhere)
    {
        var hat = Take("Resort/AtTheTable", "StrawHat");
        if (wasElsewhere)
        {
            // The hat goes on a journey and back. The hand is then asked for what it holds,
            // because the hat taken before is no longer the one in it, and the new one still has
            // to know its stand.
            world.TravelTo("Beach");
            world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Resort/AtTheTable"));
            hat = (PickupableItem)Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        }
        world.PutOn(MousePlayer.MiddleOf(FindNearest("CaptainHat")));
        world.Run(1.5f);
        // The parent is found by its name, since after a journey the stand may be a different
        // object from the one the hat was taken off.
        Assert.Equal("HighStand", hat.Get<AttachItem>().ParentItem?.Name);
    }

    [Theory] // also a step away, where it was
    [InlineData("Resort/AtTheTable", "StrawHat", 0.39f, 0.74f, 0.67f, "Resort/AtTheRailing")]
    [InlineData("Resort/AtTheTable", "Mug", 0.49f, 0.74f, 0.72f, "Resort/AtTheRailing")]
    public void WhoTravelsOnBeforeTheHandIsThereLeavesTheThingWhereTheyLetGoOfIt(string place, string name, float right, float up, float ahead, string next)
    {
        var thing = Take(place, name);
        var meant = Rig.Origin.ToWorldPoint(new(right, up, ahead));
        // The hand has had a single step since the release, so the thing is still on its way when
        // the journey begins.
        LetGoOver(meant);
        world.Travel(next);
        // The tolerance of 0.7 leaves room for the thing being set down near the meant place, but
        // not for its having come along.
        Assert.InRange(Vector3.Distance(meant, thing.Transform.Position), 0f, 0.7f);
    }

    [Fact]
    public void WhomTheGameTakesFarAwayBeforeTheHandIsThereLeavesTheThing()
    {
        var (mug, bowl) = (Take("Resort/AtTheTable", "Mug"), FindNearest("Bowl"));
        var meant = Rig.Origin.ToWorldPoint(new(0.49f, 0.74f, 0.72f));
        // Positions in the world cannot be compared after the journey, so the meant place is kept
        // relative to the bowl, which moves together with the table.
        var fromBowl = meant - bowl.Transform.Position; // the place itself is put away
        LetGoOver(meant);
        world.TravelTo("Beach");
        // What travels with the hand is made anew, so a mug that still exists under the old
        // reference has stayed behind.
        Assert.True(mug, "It came along");
        Assert.InRange(Vector3.Distance(fromBowl, mug.Transform.Position - bowl.Transform.Position), 0f, 0.1f);
    }

    /// <summary>
    /// Leads the hand over the place, lets it come to rest for 60 steps and releases the button,
    /// with a single step for that to be noticed. It returns before the thing has been put down,
    /// which is the moment its callers need.
    /// </summary>
    private void LetGoOver(Vector3 place)
    {
        world.PointAt(place, 150);
        world.Step(60);
        Input.Mouse.Report(MouseControl.Left, false);
        world.Step();
    }

    [Fact]
    public void AGlassLetGoOnTheBlendersTapComesRoundItFromTheFront()
    {
        var glass = Take("Resort/AtTheBlender", "SmoothieGlass", after: 1f);
        // Both are read while the glass still hangs in its slot: the spout is looked up under the
        // parent of that slot, and later the glass must have the very same slot as its parent
        // again.
        var (slot, tap) = (glass.Transform.Parent, glass.Transform.Parent.Parent.Find("Spout").Position);
        // The glass is first led well to the side and up, then onto the tap within 40 frames, so
        // it arrives from the side and not along the way it left.
        world.PointAt(tap + new Vector3(0.3f, 0.1f, 0.2f), 150);
        world.PointAt(tap, 40);
        world.HoldButton(false);
        world.Run(0.8f);
        Assert.Same(slot, glass.Transform.Parent);
    }

    /// <summary>Though it takes in what one puts into it.</summary>
    [Fact]
    public void AShakerLetGoOnTheFrontOfTheBarStandsOnTop()
    {
        var shaker = Take("Resort/AtTheBar", "Shaker", after: 1f);
        world.PutOn(Rig.Origin.ToWorldPoint(new(0f, 0.8f, 0.43f)));
        world.Run(1f);
        // The spot was at a height of 0.8, on the front of the bar; ending between 0.9 and 1 means
        // that the shaker was lifted onto the top.
        Assert.InRange(Rig.Origin.ToLocalPoint(shaker.Transform.Position).y, 0.9f, 1f);
    }

    /// <summary>Though it never came over the plate, where it would have learned that it can lie there.</summary>
    [Fact]
    public void ABottleLetGoOnTheWaffleIronsEdgeStandsOnItsPlate()
    {
        var bottle = Take("Resort/AtTheGrill", "MapleSyrup", after: 1f);
        var iron = Find<WaffleMaker>().Transform;
        world.PutOn(iron.ToWorldPoint(new(-0.16f, 0.06f, 0f)));
        world.Run(1f);
        // The bottle was aimed at the edge, 16 cm from the iron's origin, but must have the plate
        // itself as its parent.
        Assert.Same(iron.Find("Plate"), bottle.Transform.Parent);
    }

    [Theory]
    [InlineData("Carafe", 0f)]
    [InlineData("Carafe", 0.05f)]
    [InlineData("Mug", 0f)]
    [InlineData("Carafe", 0f, "Apple", "Apple-2", "Orange")] // the banana lies to one side
    public void WhatStandsGoesBesideTheFruitInABowl(string name, float right, params string[] eaten)
    {
        var (thing, bowl) = (Take("Resort/AtTheTable", name), FindNearest("Bowl"));
        // The named fruit is removed before the thing is let go, which leaves gaps in the bowl
        // where it might seem to fit.
        foreach (string fruit in eaten) EngineObject.Destroy(FindNearest(fruit).SceneObject);
        world.PutOn(bowl.Transform.Position + new Vector3(right, 0.06f, 0f));
        world.Run(1f);
        Assert.InRange(Vector3.Angle(thing.Transform.Up, Vector3.Up), 0f, 5f);
        // At least 20 cm from the bowl's origin means that the thing is out of the bowl, and at
        // most 40 that it stands right beside it.
        Assert.InRange(Vector3.Distance(thing.Transform.Position, bowl.Transform.Position), 0.2f, 0.4f);
    }

    [Theory] // over a full stump, over open ground, over a ledge, before things that hide the ground, and above a slope
    [InlineData("Mug", "Beach", null)]
    [InlineData("Sandwich", "Hiking", "Hiking/OnTheTrail")]
    [InlineData("Mug", null, "Resort/AtTheRailing")]
    [InlineData("Carafe", "Beach", "Beach/UnderThePalms")]
    [InlineData("Mug", "Summit", null)]
    public void WhatIsLetGoOnArrivalStandsInSightAndIsTakenAgain(string name, string group, string zone)
    {
        Take("Resort/AtTheTable", name);
        // Without a group, the player travels to the zone named; with one, to that group, and to a
        // particular zone of it only if one is given.
        if (group is null) world.Travel(zone);
        else world.TravelTo(group, zone is null ? null : Assets.Load<TeleportZoneData>(zone));
        // The thing is taken from the hand again, since the one picked up before the journey has
        // been replaced.
        var thing = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        Input.Mouse.ReportMove(default, new Vector2(2f, 1f)); // by the hand that lets go of the button
        world.HoldButton(false);
        world.Run(1.5f);
        var seen = Rig.CameraTransform.ToLocalPoint(thing.PhysicsItem.Middle);
        // In the camera's frame z is ahead, so the middle must be within 45 degrees to either side
        // and about 31 up or down. This also rules out a place behind the player, as no absolute
        // value is below a negative z.
        Assert.True(MathF.Abs(seen.y) < 0.6f * seen.z && MathF.Abs(seen.x) < seen.z, $"It is at {seen}");
        Assert.InRange(thing.Transform.Up.y, 0.95f, 1f);
        world.Take(thing);
        Assert.True(thing.IsCurrInHand);
    }

    [Theory] // there is room for one of them on the table, and for the other in the snow
    [InlineData("Cookie")]
    [InlineData("Glasses")]
    public void WhatIsLetGoTowardsTheSkyAfterAJourneyIsNotAtTheFeet(string name)
    {
        Take("Summit", name, after: 1f);
        world.TravelTo("Beach");
        world.TravelTo("Summit");
        var thing = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        // The pointer is led up to a height of 2.4, two metres ahead, where there is nothing to
        // put the thing on.
        world.PutOn(Rig.Origin.ToWorldPoint(new(-0.4f, 2.4f, 2f)));
        world.Run(1.5f);
        bool isInPicture = Rig.HMDCamera.WorldToViewport(thing.PhysicsItem.Middle) is { x: > 0f and < 1f, y: > 0f and < 1f, z: > 0f };
        // Either is enough: the thing is in the picture, or it is at least 0.7 above the player's
        // ground. Only one that is low and out of sight fails.
        Assert.True(isInPicture || Rig.Origin.ToLocalPoint(thing.Transform.Position).y > 0.7f);
        world.Take(thing);
        Assert.True(thing.IsCurrInHand);
    }

    [Theory] // beside it: far into the garden, and at the grass
    [InlineData(0.85f, 1.16f, 0.88f, true)]
    [InlineData(0.6f, 0.63f, 0.63f, false)]
    public void OnlyWhoPointsAtTheGrassBesideATablePutsThingsThere(float right, float up, float ahead, bool isOnTable)
    {
        var prism = Take("AtTheBeams", "Prism2");
        world.PutOn(Rig.Origin.ToWorldPoint(new(right, up, ahead)));
        world.Run(2f);
        // Heights above 0.9 count as on the table. The first spot points over the grass from high
        // up and must still keep the prism on the table, while the second, down at 0.63, must not.
        Assert.Equal(isOnTable, Rig.Origin.ToLocalPoint(prism.Transform.Position).y > 0.9f);
    }

    [Theory] // where one points at the ground, in metres to the right and ahead: it is farther than any arm is long
    [InlineData("InMyRoom", "Egg", -0.3f, 2.4f)]
    [InlineData("InMyRoom", "Mug", 0f, 1.8f)]
    [InlineData("OnTheCourt", "Egg", 0f, 2.2f)]
    [InlineData("Forest/InTheGlade", "Mug", -0.3f, 2.4f)]
    public void WhatIsLetGoOverTheGroundIsWholeAndInThePictureAndTakenAgain(string place, string name, float right, float ahead)
    {
        var thing = BringAndLetGo(place, name, right, ahead);
        // The thing has to be on the ground itself, so one that was put on a table on the way does
        // not pass.
        Assert.InRange(Rig.Origin.ToLocalPoint(thing.Transform.Position).y, -0.05f, 0.1f);
        TakeAgain(thing);
    }

    [Theory] // the same, past what stands there
    [InlineData("Beach/AtTheSandTable", "Egg", 0.43f, 2.46f)] // the hand hangs over the sand
    [InlineData("Mountain/AtTheHotTub", "Juice", 2.46f, 1.73f)] // and over a frozen fish
    [InlineData("VEROdirav/AtTheRack", "Egg", 0.49f, 1.84f)] // it touches something on its way
    [InlineData("Resort/AtTheSnacks", "Apple", -1.09f, 1.56f)] // behind a bag there is room, too
    [InlineData("Resort/BehindTheFountain", "Egg", 2.12f, 1.78f)] // it would topple off a post
    [InlineData("Resort/AtThePool", "Egg", -4.54f, 4.54f)] // the table below the hand is below the picture, too
    [InlineData("Resort/AtTheNotices", "StrawHat", -1.35f, 1.35f)] // only at the feet there is room for it
    [InlineData("VEROdirav/AtTheBoard", "Mug", -1.67f, 3.59f)] // it is there at once, which is no reason to spill
    [InlineData("Forest/InTheCanoe", "Mug", -2.32f, 2.76f)] // the canoe's floor is below the top of the river's box, but dry
    [InlineData("Forest/InTheCanoe", "StrawHat", 1.68f, 1.68f)] // it falls through the grip of a paddle, which is only there for hands
    [InlineData("DiveSite/AtTheWoodchipper", "Apple", -1.17f, 1.17f)] // past the rim of what would eat it
    [InlineData("Resort/AtTheOffice", "Egg", -1.91f, 2.28f)] // it rolls off a sloping plate
    [InlineData("Resort/AtTheMagnets", "Egg", 1.5f, 4.13f)] // and off a board with pins, though that has a rim all around
    [InlineData("Hiking/End", "Carafe", 0.7f, 1.92f)] // on a slope it tips over
    [InlineData("VEROdirav/AtTheBoard", "Mug", 1.12f, 3.08f)] // and so does a mug on the fruit in a crate
    [InlineData("Resort/AtTheLilies", "Carafe", 3.21f, 5.56f)] // a fish tank has walls of glass
    [InlineData("Beach/AtTheSunbed", "Juice", -1.67f, 1.67f)] // somebody lies there
    [InlineData("DiveSite/AtTheRuin", "Banana", 0.86f, 4.85f)] // the lid of a clam throws it off
    public void WhatIsLetGoTowardsAFloorOutOfReachIsWholeAndInThePicture(string place, string name, float right, float ahead) =>
        TakeAgain(BringAndLetGo(place, name, right, ahead));

    /// <summary>
    /// Gives the hand a fresh copy of an asset, in contrast to Take, which uses what is already in
    /// the scene. The copy therefore has no earlier place to go back to. It is created at the grab
    /// point with the button already down, and the caller has to let go.
    /// </summary>
    private PickupableItem Bring(string place, string thing)
    {
        Resort.Open(place);
        world.Run(0.67f);
        world.HoldButton(true);
        var brought = Assets.Load<PickupableItem>(thing).Copy(Rig.Hands[1].InteractionHandController.GetGrabPointPos(), Quaternion.Identity);
        Rig.Hands[1].InteractionHandController.GrabGrabbable(brought);
        return brought;
    }

    /// <summary>
    /// Brings a thing, leads it over a spot on the floor and lets go after 60 more steps of rest.
    /// It then checks that the thing is whole, has lost or gained at most 0.05 of its fill, and is
    /// in the picture, and returns it for further checks.
    /// </summary>
    private PickupableItem BringAndLetGo(string place, string name, float right, float ahead)
    {
        var thing = Bring(place, $"Items/{name}");
        world.PointAt(Rig.Origin.ToWorldPoint(new(right, 0f, ahead)), 150);
        world.Step(60);
        // Things that are no vessels have no such property. Their fill counts as 0 before and
        // after, so the check below passes for them.
        var drink = thing.WorldItem.GetPropertyItem<FluidContainerController>();
        float full = drink?.FluidFullPercent ?? 0f;
        world.HoldButton(false);
        world.Run(2.5f);
        // This comes first because a broken thing no longer exists, and the checks after it could
        // not read it.
        Assert.True(thing, "It broke");
        Assert.InRange(drink?.FluidFullPercent ?? 0f, full - 0.05f, full + 0.05f);
        AssertIsInPicture(thing);
        return thing;
    }

    [Fact]
    public void WhatLiesBetweenTheFeetIsShownWithANodAndNoTurn()
    {
        var ball = Bring("Resort/AtThePool", "Beach/Ball");
        world.PutOn(Rig.Origin.ToWorldPoint(new(-3.5f, 0f, 4.5f)));
        world.Run(2.5f);
        AssertIsInPicture(ball);
        // A nod turns the view about its right axis and leaves that axis where it is, while
        // turning round swings it. The angle between the two right axes therefore measures the
        // turn alone.
        Assert.InRange(Vector3.Angle(Rig.Origin.Right, Rig.HMDCamera.Transform.Right), 0f, 45f);
    }

    [Fact]
    public void WhoPutsSomethingDownAndLooksElsewhereIsNotTurnedBack()
    {
        var apple = Bring("Resort/AtTheBar", "Items/Apple");
        world.PointAt(Rig.Origin.ToWorldPoint(new(0.2f, 1f, 0.8f)), 60);
        world.HoldButton(false);
        // Three steps after the release the hand is still busy, and it is then that the player
        // looks away to the left.
        world.Step(3);
        world.PushMouse(new(-50f, 0f), frames: 20);
        // The direction is read after the push has ended, so any later change is the game's doing
        // and may be at most 5 degrees.
        var sight = Rig.HMDCamera.Transform.Forward;
        world.Run(2.5f);
        Assert.False(apple.IsCurrInHand);
        Assert.InRange(Vector3.Angle(sight, Rig.HMDCamera.Transform.Forward), 0f, 5f);
    }

    [Theory]
    [InlineData("Resort/AtTheCurios", "Punch", -2.51f, 2.11f)] // its own table is outside the picture by then
    [InlineData("Forest/AtTheTreeMachine", "Acorn-2", 4.12f, 4.92f)] // it lay at the very edge
    [InlineData("Resort/AtTheShuffleboard", "RedPuck", -4.27f, 3.59f)] // its tray takes none back
    public void WhatWasTakenHereAndIsLetGoTowardsAFloorFarAwayIsOnATableInThePicture(string place, string name, float right, float ahead)
    {
        var thing = Take(place, name);
        world.PutOn(Rig.Origin.ToWorldPoint(new(right, 0f, ahead)));
        world.Run(2f);
        // The pointer was on the floor, at height 0, yet the thing must end 0.7 to 1 above it,
        // which is the height of a table.
        Assert.InRange(Rig.Origin.ToLocalPoint(thing.Transform.Position).y, 0.7f, 1f);
        AssertIsInPicture(thing);
    }

    private void TakeAgain(PickupableItem thing)
    {
        world.Take(thing);
        Assert.True(thing.IsCurrInHand);
    }

    /// <summary>
    /// Within the picture, x and y lie between 0 and 1. The depth is checked too, because a point
    /// behind the camera can be projected to the same x and y.
    /// </summary>
    private static void AssertIsInPicture(PickupableItem thing) =>
        Assert.True(Rig.HMDCamera.WorldToViewport(thing.PhysicsItem.Middle) is { x: > 0f and < 1f, y: > 0f and < 1f, z: > 0f });

    [Fact]
    public void WhatAHostDoesNotTakeStandsInSight()
    {
        Take("Resort/AtTheTable", "Orange");
        world.TravelTo("Hiking");
        var orange = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        world.PutOn(Find<Transform>("TheHeath").Position);
        world.Run(1.5f);
        // The orange was aimed at a host who does not keep it. It must end between 0.5 and 1.3
        // above the player's ground, so not on the floor.
        Assert.InRange(Rig.Origin.ToLocalPoint(orange.Transform.Position).y, 0.5f, 1.3f);
    }

    [Fact]
    public void WhatWasBroughtToAStandThatIsTakenStandsOnSomethingNear()
    {
        Take("Beach/InTheShade", "PapasHat");
        world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Resort/AtTheTable"));
        var thing = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        // The spot is 20 cm above the stand's origin, where another hat already sits, so the one
        // brought along cannot go there.
        world.PutOn(Find<Transform>("LowStand").Position + (Vector3.Up * 0.2f)); // its hat
        world.Run(1.5f);
        Assert.InRange(Rig.Origin.ToLocalPoint(thing.Transform.Position).y, 0.5f, 1.1f);
        Assert.InRange(thing.Transform.Up.y, 0.95f, 1f);
    }

    [Fact]
    public void AHatBroughtToTheHeadStaysThere()
    {
        var hat = Take("Resort", "StrawHat");
        world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 0.8f, 0.8f)), 60);
        world.HoldKey(Key.Space, 1f);
        world.Run(0.5f);
        // The test never releases the button. The hand must be empty all the same, because the hat
        // went over to the head when Space brought it there.
        Assert.Null(Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        Assert.True(hat.Get<AttachItem>().HasParent);
        // The height tells the head from a stand: between 1.5 and 2 above the player's ground.
        Assert.InRange(Rig.Origin.ToLocalPoint(hat.Transform.Position).y, 1.5f, 2f);
    }

    /// <summary>Whose pointer is still where it was taken doesn't mean that place.</summary>
    [Fact]
    public void AHatLetGoOverTheHeadIsPutOn()
    {
        var hat = Take("Beach/InTheShade", "PapasHat");
        // Space is only tapped, and the pointer is not moved. The release 0.7 seconds later comes
        // while the pointer is still where the hat was taken, and must nevertheless put the hat
        // on.
        world.HoldKey(Key.Space, 0.02f);
        world.Run(0.7f);
        world.HoldButton(false);
        world.Run(0.5f);
        Assert.Equal("Hat", hat.Get<AttachItem>().ParentPoint?.Name);
    }

    [Fact]
    public void GlassesGoOnUnderAHat()
    {
        Resort.Open("Beach/InTheShade");
        world.Step(60);
        // The order matters: the hat is put on first, so the glasses have to find their place with
        // it already on the head.
        foreach (string name in new[] { "MamasHat", "PapasGlasses" })
        {
            var thing = FindNearest(name);
            TakeToFaceAndLetGo(thing);
            world.Run(0.5f);
            Assert.True(thing.Get<AttachItem>().HasParent, $"{name} is not worn");
        }
    }

    [Theory] // from its middle to the pointer, to the right and up
    [InlineData("Apple", -0.02f, -0.08f)]
    [InlineData("Tumbler", -0.02f, -0.09f)]
    public void WhatLiesAtAnEdgeIsNotKnockedOffByAClick(string name, float right, float up)
    {
        Resort.Open("AtTheStove");
        world.Step(60);
        // The thing is spawned at a point given in the kitchen's own frame, right at the edge of
        // its top, and has two seconds to settle before its place is read.
        var edge = Find<Transform>("Kitchen").ToWorldPoint(new(0f, 0.921f, -0.028f));
        var thing = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>($"Items/{name}"), edge);
        world.Run(2f);
        var place = thing.Transform.Position;
        // The pointer goes to the lower part of the thing and slightly to its left as the player
        // sees it, so the hand comes in low and close to the edge.
        world.PointAt(thing.PhysicsItem.Middle + (Rig.HMDCamera.Transform.Right * right) + (Vector3.Up * up), 110);
        world.HoldButton(true);
        world.Step(30);
        // A click that missed would leave the thing where it is and pass the last check without
        // testing anything.
        Assert.True(thing.IsCurrInHand);
        world.HoldButton(false);
        world.Run(2f);
        Assert.InRange(Vector3.Distance(place, thing.Transform.Position), 0f, 0.01f);
    }

    /// <summary>Its handle leaves it no room as it is held.</summary>
    [Fact]
    public void APanThatWasLedToThePlatesStandsBesideThem()
    {
        Resort.Open("AtTheStove");
        world.Step(60);
        var (pan, plate) = (FindNearest("FryingPan"), FindNearest("DessertPlate"));
        // The egg lies loose in the pan, so the last check can tell whether the pan was kept level
        // on its whole way.
        var egg = Assets.Load<WorldItem>("Items/RawEgg").Copy(pan.Transform.Position + (Vector3.Up * 0.02f), Quaternion.Identity);
        world.Run(0.5f);
        // The pointer takes the pan 25 cm from its origin, at the handle, so its middle is held
        // away from the pointer.
        world.PointAt(pan.Transform.ToWorldPoint(new(0.25f, 0.05f, 0f)), 110);
        world.HoldButton(true);
        world.Step(60);
        world.PointAt(MousePlayer.MiddleOf(plate), 200);
        // Only the horizontal distance counts. While it is held, the pan must hang over the
        // plates, within 20 cm of them.
        Assert.InRange(MathUtils.SetY(pan.Transform.Position - plate.Transform.Position, 0f).Length, 0f, 0.2f); // and not behind them
        world.HoldButton(false);
        world.Run(2f);
        // Once let go, the pan must be at least 20 cm to the side, so not on the plates, and at
        // most 60 cm, so still near them.
        Assert.InRange(MathUtils.SetY(pan.Transform.Position - plate.Transform.Position, 0f).Length, 0.2f, 0.6f);
        Assert.InRange(pan.Transform.Up.y, 0.99f, 1.01f);
        Assert.InRange(Vector3.Distance(egg.Transform.Position, pan.Transform.Position), 0f, 0.1f);
    }

    [Theory] // from the pan's middle, to the right and ahead
    [InlineData(0f, 0f)] // on the sausage
    [InlineData(0.04f, 0.04f)]
    [InlineData(0.08f, -0.04f)] // where the floor meets the wall
    public void AnEggFindsRoomInThePanBesideASausage(float right, float ahead)
    {
        Resort.Open("AtTheStove");
        world.Step(60);
        var (pan, egg) = (FindNearest("FryingPan").Transform, FindNearest("Egg"));
        _ = Assets.Load<WorldItem>("Items/Sausage").Copy(pan.Position + (Vector3.Up * 0.02f), Quaternion.Identity);
        world.Run(0.5f);
        world.Take(egg);
        // The rotation faces from the eyes to the pan along the ground, so right and ahead are
        // meant as the player sees them. (0.08, -0.04) is 8 cm to the right and 4 cm nearer, at 1
        // cm above the pan's origin.
        world.PointAt(pan.Position + (Quaternion.LookRotation(MathUtils.SetY(pan.Position - Rig.HMDCamera.Transform.Position, 0f)) * new Vector3(right, 0.01f, ahead)), 120);
        world.HoldButton(false);
        world.Run(2f);
        // The height is left out, since the egg may lie against the wall or the sausage; within 12
        // cm of the middle, it is in the pan.
        Assert.InRange(MathUtils.SetY(egg.Transform.Position - pan.Position, 0f).Length, 0f, 0.12f);
    }
}
