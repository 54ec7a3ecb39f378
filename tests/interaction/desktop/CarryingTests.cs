/*
 * Carries things through furnished scenes with a simulated mouse, and checks that the hand keeps
 * them, that their neighbours stay put and that they end up where they should. A test opens a
 * scene, lets it run until things lie still, notes positions, and then chains calls such as Take,
 * PointAt, HoldButton and PutOn, which run frames themselves. Positions must be noted after the
 * settling and before the move under test, or the falling of things would be measured too. The
 * tests share nothing but the world, which is made anew for each.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>The mouse takes a thing on the terrace's table, carries it into and around what stands there, and puts it down.</summary>
public sealed class CarryingTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private static InteractionHandController Hand => Rig.Hands[1].InteractionHandController;

    /// <summary>
    /// Gives 0 for what holds no fluid, so that the same comparison of fullness works for a lemon
    /// and a mug.
    /// </summary>
    private static float FullnessOf(PickupableItem thing) => thing.TryGet(out FluidContainerController fluid) ? fluid.FluidFullPercent : 0f;

    [Theory] // the thing, how many frames each leg of its way takes, and where it goes
    [InlineData("Lemon", 25, "Bowl")]
    [InlineData("Lemon", 6, "Bowl")]
    [InlineData("Mug", 25, "Bowl")]
    [InlineData("Mug", 6, "Bowl")]
    [InlineData("Carafe", 25, "Bowl")]
    [InlineData("Carafe", 6, "Juice")]
    [InlineData("Plate", 25, "Bowl")]
    [InlineData("Plate", 8, "Juice")]
    [InlineData("IslandBook", 12, "Bowl")]
    public void IsCarriedPastThingsAndPutDown(string name, int frames, string past)
    {
        Resort.Open("Resort");
        // Keeps the hosts' inventories out of it, so that a thing which shifts on the table points
        // to the carried one.
        foreach (var host in World.Current.Scenes.FindAll<BotInventoryController>()) host.Enabled = false;
        world.Step(60);
        var (thing, obstacle) = (Find<PickupableItem>(name), Find<PickupableItem>(past));
        // Neighbours lie within 1 of the obstacle and above 0.7, which leaves out the floor. Those
        // within 0.12 of the thing lie on it and must travel along. ToArray is needed: the query
        // is lazy and would read the places only at the end, after everything has moved.
        var others = World.Current.Scenes.FindAll<PickupableItem>()
            .Where(i => i != thing && Vector3.Distance(i.Transform.Position, obstacle.Transform.Position) < 1f && i.Transform.Position.y > 0.7f)
            .Select(i => (Item: i, Place: i.Transform.Position, IsCarried: Vector3.Distance(i.Transform.Position, thing.Transform.Position) < 0.12f)).ToArray();
        // The plate is taken 0.1 beside its middle, where the sandwich lies; other things are
        // taken by their middle.
        world.PointAt(name == "Plate" ? thing.Transform.Position + new Vector3(0.1f, 0.02f, 0f) : thing.PhysicsItem.Middle, 110);
        world.HoldButton(true);
        Assert.Equal(thing, Hand.CurrGrabbedItem);

        var start = thing.Transform.Position;
        float full = FullnessOf(thing);
        var middle = obstacle.Transform.Position;
        // Goes on past the obstacle by 0.4 of the way to it: from 0 over 1 to 1.4.
        var beyond = middle + ((middle - start) * 0.4f);
        // Crosses the obstacle there and back, and comes down to the start from 0.1 above it.
        foreach (var place in new[] { middle, beyond, middle, start + new Vector3(0f, 0.1f, 0f), start })
        {
            world.PointAt(place, frames);
            Assert.True(thing == Hand.CurrGrabbedItem, $"{name} was lost at {thing.Transform.Position}");
        }
        // The quick legs can leave the hand behind the pointer, so it gets 90 frames to arrive
        // before the button goes up.
        world.PointAt(start, 90);
        world.HoldButton(false);
        world.Step(60);
        Assert.InRange(Vector3.Distance(start, thing.Transform.Position), 0f, 0.25f);
        Assert.Equal(full, FullnessOf(thing), 0.02f);
        // What lay on it still does, and the rest has stayed where it was.
        foreach (var (item, place, isCarried) in others)
            Assert.True(
                Vector3.Distance(item.Transform.Position, isCarried ? thing.Transform.Position : place) < 0.17f,
                $"{item.Name} was at {place} and is at {item.Transform.Position}");
    }

    /// <summary>It pressed the buttons there.</summary>
    [Fact]
    public void WhatAnArrivingGuestHoldsKeepsAwayFromWhatHappensToBeAhead()
    {
        Resort.Open("AtTheStrings");
        world.Step(60);
        var ukulele = FindNearest("Ukulele");
        world.Take(ukulele);
        world.Travel("Lounge/AtTheDecks");
        world.Run(2f);
        Assert.Equal(ukulele, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        // The local z is the distance ahead of the guest: the ukulele has to be in front of the
        // body, but no farther than 0.7.
        Assert.InRange(Rig.Origin.ToLocalPoint(MousePlayer.MiddleOf(ukulele)).z, 0.3f, 0.7f);
    }

    [Fact]
    public void ADieThatIsHeldOverAKeyDoesNotPressIt()
    {
        Resort.Open("InMyDressingRoom");
        world.Step(60);
        var keys = Find<ResortSafe>().Transform.Find("Panel");
        int pushes = 0;
        foreach (var button in keys.SceneObject.AllBelow<PushableButton>()) button.OnButtonPushed += _ => pushes++;
        // Looks for the die nearest to the safe, not to the player.
        world.Take(FindNearest("Die", keys.Position));
        // Leads the die from key to key, so it also passes over the gaps between them.
        foreach (string key in new[] { "Three", "Two", "One" }) world.PointAt(keys.Find(key).Position, 110);
        Assert.Equal(0, pushes);
    }

    /// <summary>It came down between them.</summary>
    [Fact]
    public void ACanThatIsLedOverTheFishTerminalPressesNoButton()
    {
        Resort.Open("Resort");
        world.GoTo("Market/AtTheCurios");
        var terminal = Find<InformationTerminalDisplay>();
        int pushed = 0;
        foreach (var button in terminal.AllBelow<PushableButton>()) button.OnButtonPushed += _ => pushed++;
        world.PointAt(Find<PickupableItem>("Can2").Transform.ToWorldPoint(new(0f, 0.03f, 0f)), 110); // not at its lid
        world.HoldButton(true);
        world.Run(0.5f);
        Assert.Equal("Can2", Hand.CurrGrabbedItem?.Name);
        // Positions along the terminal in its own space. The last leg sweeps back from 0.2 to
        // -0.15, across most of it in one go.
        foreach (float x in (float[])[-0.22f, -0.1f, 0.05f, 0.2f, -0.15f])
            world.PointAt(terminal.Transform.ToWorldPoint(new(x, 0.05f, -0.1f)), 60);
        Assert.Equal(0, pushed);
    }

    /// <summary>It took the butter along through the shelf.</summary>
    [Fact]
    public void AnAppleFromTheFridgeLeavesWhatLiesAboveIt()
    {
        Resort.Open("Resort");
        world.GoTo("Resort/BesideThePalm");
        world.Click(Find<GrabbableHinge>("FridgeDoor"));
        world.Run(2f);
        // Matches the name in the item's data, not that of the scene object. The array fixes the
        // places after the door has opened and before the apple is taken.
        var butter = World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.WorldItem.Data?.Name == "Butter").Select(static i => (Item: i, i.Transform.Position)).ToArray();
        world.Take(FindNearest("Apple", Find<Transform>("Fridge").Position));
        world.Run(1.5f);
        Assert.All(butter, static b => Assert.InRange(Vector3.Distance(b.Item.Transform.Position, b.Position), 0f, 0.08f));
    }

    [Fact]
    public void AMugBeforeItsTreeTurnsItsHandleAndKeepsItsCoffee()
    {
        Resort.Open("AtTheTable");
        world.Step(60);
        var mug = Find<PickupableItem>("Mug");
        world.Take(mug);
        float coffee = FullnessOf(mug);
        world.PointAt(Find<MeshRenderer>("MugTree").Bounds.center, 60);
        world.Step(60);
        Assert.InRange(mug.Transform.Up.y, 0.97f, 1f);
        // May lose a twentieth of the coffee at most, and must not gain any.
        Assert.InRange(FullnessOf(mug), coffee * 0.95f, coffee);
    }

    /// <summary>Where the hand was in the cabin, there is a bowl of fruit here.</summary>
    [Fact]
    public void WhoComesWithAConchLeavesTheFruitInItsBowl()
    {
        Resort.Open("Resort");
        world.Run(3f); // until it lies still
        // Only the banana that belongs to the terrace counts; Single fails if there is none or
        // more than one.
        var banana = World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "Banana" && i.Transform.Parent.Name == "Terrace").Transform;
        var place = banana.Position;
        world.GoTo("Resort/InTheCabin");
        world.Take(Find<PickupableItem>("Conch"));
        world.GoTo("Resort/AtTheTable");
        Assert.Equal("Conch", Hand.CurrGrabbedItem?.Name);
        Assert.InRange(Vector3.Distance(place, banana.Position), 0f, 0.01f);
    }

    [Fact]
    public void ARadioHeldAskewLeavesTheGlassBeforeItsEnd()
    {
        Resort.Open("Resort/InMyBed");
        world.Run(seconds: 1);
        var (radio, glass) = (FindNearest("Receiver"), FindNearest("Juice"));
        var place = glass.Transform.Position;
        world.Take(radio);
        world.PointAt(FindNearest("Plate").Transform.Position, 45);
        world.PointAt(FindNearest("TalkBook").Transform.Position, 75);
        Assert.Equal(radio, Hand.CurrGrabbedItem);
        Assert.InRange(Vector3.Distance(place, glass.Transform.Position), 0f, 0.05f);
    }

    [Fact]
    public void WhoLetsGoAtATablesEdgeMeansTheTable()
    {
        Resort.Open("Resort");
        foreach (var host in World.Current.Scenes.FindAll<BotInventoryController>()) host.Enabled = false;
        world.Step(60);
        var thing = Find<PickupableItem>("Mug");
        float top = thing.Transform.Position.y;
        world.Take(thing);
        var eyes = Rig.Head.Transform.Position;
        // The ray runs level, 0.015 below the height at which the mug stood, so it meets the side
        // of the table and not its surface. Letting go at that point must still set the mug on
        // top.
        var from = new Vector3(eyes.x, top - 0.015f, eyes.z);
        Assert.True(Physics.Raycast(from, Vector3.Forward, out var edge, 2f, LayerSettings.Mask("Default")));
        world.PutOn(edge.Point);
        world.Step(120);
        Assert.Null(Hand.CurrGrabbedItem);
        Assert.InRange(thing.Transform.Position.y, top - 0.02f, top + 0.05f);
    }

    [Theory] // where, what, and what it is carried over on its way
    [InlineData("Resort/AtTheBoard", "Plate", "Cheese")]
    [InlineData("Overlook", "Cookie", "Cookie-2")]
    [InlineData("Forest", "Cracker", "Marshmallow")] // one has to bend down for it
    public void LiesWhereThePointerWas(string place, string name, string past)
    {
        Resort.Open(place);
        foreach (var host in World.Current.Scenes.FindAll<BotInventoryController>()) host.Enabled = false;
        world.Run(seconds: 2);
        var thing = FindNearest(name);
        var start = thing.Transform.Position;
        world.Take(thing);
        world.PointAt(FindNearest(past).Transform.Position, 30);
        // The way back takes 90 frames against 30 for the way there, so that the hand has caught
        // up with the pointer when the button goes up.
        world.PointAt(start, 90);
        Assert.Equal(thing, Hand.CurrGrabbedItem);
        world.HoldButton(false);
        world.Step(60);
        Assert.InRange(Vector3.Distance(start, thing.Transform.Position), 0f, 0.05f);
    }

    /// <summary>
    /// Returns with the button still down and the plate still low, so callers lift it before they
    /// turn. The plate is taken 0.1 beside its middle because the sandwich lies there.
    /// </summary>
    private (PickupableItem Plate, PickupableItem Sandwich) TakePlateWithSandwich()
    {
        Resort.Open("Resort");
        foreach (var host in World.Current.Scenes.FindAll<BotInventoryController>()) host.Enabled = false;
        world.Step(60);
        var (plate, sandwich) = (Find<PickupableItem>("Plate"), Find<PickupableItem>("Sandwich"));
        world.PointAt(plate.Transform.Position + new Vector3(0.1f, 0.02f, 0f), 110);
        world.HoldButton(true);
        return (plate, sandwich);
    }

    [Fact]
    public void WhoTurnsAboutLosesNothingOffAPlate()
    {
        var (plate, sandwich) = TakePlateWithSandwich();
        world.PointAt(plate.Transform.Position + new Vector3(0f, 0.4f, 0f), 60);
        // The pushes add up: from 60 to -40 and back to 40, so the view swings to both sides of
        // where it began. The 50 frames after each let a late slide show.
        foreach (float push in (float[])[60f, -100f, 80f])
        {
            world.PushMouse(new(push, 0f), frames: 12);
            world.Step(50);
            Assert.Equal(plate, Hand.CurrGrabbedItem);
            Assert.True(
                Vector3.Distance(plate.Transform.Position, sandwich.Transform.Position) < 0.11f,
                $"The sandwich slid to {plate.Transform.ToLocalPoint(sandwich.Transform.Position)}");
        }
    }

    [Fact]
    public void APlateIsTurnedRoundAndNotOver()
    {
        var (plate, sandwich) = TakePlateWithSandwich();
        world.PointAt(plate.Transform.Position + new Vector3(0f, 0.4f, 0f), 60);
        world.Press(Key.R);
        world.Run(1f);
        // An upward part of 0.9 allows a tilt of about 26 degrees; a plate turned over would have
        // a negative one.
        Assert.True(plate.Transform.Up.y > 0.9f);
        Assert.True(Vector3.Distance(plate.Transform.Position, sandwich.Transform.Position) < 0.11f);
    }

    [Fact]
    public void ACardIsTurnedOver()
    {
        Resort.Open("Resort");
        world.GoTo("Playground/AtTheCards");
        var card = Find<PickupableItem>("Card3");
        world.Take(card);
        world.PointAt(card.Transform.Position + new Vector3(0f, 0.3f, 0f), 60);
        // Read after the lifting, because the card may have tilted on its way into the hand.
        var up = card.Transform.Up;
        world.Press(Key.R);
        world.Run(1f);
        // Comparing with the direction from before the key: -1 is fully turned over, and -0.8
        // still allows about 37 degrees short of it.
        Assert.InRange(Vector3.Dot(up, card.Transform.Up), -1f, -0.8f);
    }

    [Fact]
    public void APhotoThatLayIsUprightBeforeTheEyesWithEitherSide()
    {
        Resort.Open("Resort");
        // Turned by 90 degrees about x, the photo lies flat; it falls from 0.1 above the
        // sandwich's height and rests before it is taken.
        var photo = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Photos/CameraPicture"), FindNearest("Sandwich").Transform.Position + new Vector3(-0.2f, 0.1f, 0f), Quaternion.Euler(90f, 0f, 0f));
        world.Run(1f);
        world.Take(photo);
        // Each look holds Space for a second and then reads the side: 1 if the photo's forward
        // points the same way as the camera's, -1 if it points against it. The second press of R
        // has to bring the first side back.
        Assert.Equal((true, 1), Look());
        world.Press(Key.R);
        Assert.Equal((true, -1), Look());
        world.Press(Key.R);
        Assert.Equal((true, 1), Look());

        (bool IsUpright, int Side) Look()
        {
            world.Run(0.5f);
            world.HoldKey(Key.Space, 1f);
            return (photo.Transform.Up.y > 0.7f, MathF.Sign(Vector3.Dot(photo.Transform.Forward, Rig.CameraTransform.Forward)));
        }
    }

    /// <summary>Where a machine draws slowly, the hand goes farther from one frame to the next.</summary>
    [Theory]
    [InlineData(90)]
    [InlineData(25)]
    [InlineData(15)]
    public void ASandwichStaysOnThePlateThatIsLedAside(int framesPerSecond)
    {
        var (plate, sandwich) = TakePlateWithSandwich();
        // Lasts one second at any frame rate. The first half moves the mouse by 260 over the rate
        // in each frame, which comes to 130 at 90 frames, about 125 at 25 and 121 at 15; the rest
        // lets the plate come to a stop.
        for (int i = 0; i < framesPerSecond; i++)
        {
            Input.Mouse.ReportMove(default, new Vector2(i < framesPerSecond / 2 ? 260f / framesPerSecond : 0f, 0f));
            world.Step(1, 1f / framesPerSecond);
        }
        Assert.Equal(plate, Hand.CurrGrabbedItem);
        Assert.True(
            Vector3.Distance(plate.Transform.Position, sandwich.Transform.Position) < 0.11f,
            $"The sandwich slid to {plate.Transform.ToLocalPoint(sandwich.Transform.Position)}");
    }

    /// <summary>It would fit onto the front, which is turned away.</summary>
    [Fact]
    public void ALensCapIsLiftedOverTheCameraAndNotThroughItsBack()
    {
        Resort.Open("Resort/AtTheFountain");
        world.Step(100);
        var (camera, cap) = (Find<PickupableItem>("CameraTool"), Find<PickupableItem>("LensCap"));
        var start = camera.Transform.Position;
        world.PointAt(cap.PhysicsItem.Middle, 60);
        world.HoldButton(true);
        world.Step(10);
        Assert.Equal(cap, Hand.CurrGrabbedItem);
        // Moves for 45 frames, by -148.5 and 252 in all, and then holds still for 45, so that a
        // camera nudged late would show too.
        for (int i = 0; i < 90; i++)
        {
            Input.Mouse.ReportMove(default, i < 45 ? new Vector2(-3.3f, 5.6f) : default);
            world.Step();
        }
        Assert.InRange(Vector3.Distance(start, camera.Transform.Position), 0f, 0.01f);
    }

    [Fact]
    public void AJugGoesFromTheGlassToThePlateOverTheMugBetweenThem()
    {
        Resort.Open("Resort");
        world.Step(200);
        world.Take(Find<PickupableItem>("Carafe"));
        // Stops at the tumbler first, so that the straight way on to the plate leads across the
        // mug. That leg takes only 30 frames.
        world.PointAt(MousePlayer.MiddleOf(Find<PickupableItem>("Tumbler")), 60);
        world.Step(60);
        world.PointAt(Find<PickupableItem>("Plate").Transform.Position + new Vector3(0.1f, 0.01f, 0f), 30);
        world.Step(40);
        // At 0.99 the mug may lean by about 8 degrees at the most.
        Assert.InRange(Find<PickupableItem>("Mug").Transform.Up.y, 0.99f, 1f);
    }

    [Fact]
    public void WhatIsCarriedPastFurnitureDoesNotComeToTheFace()
    {
        Resort.Open("Resort");
        world.Step(60);
        world.Take(Find<PickupableItem>("Mug"));
        var eyes = Rig.HMDCamera;
        // The pushes come in pairs that nearly cancel out: 60 frames of -0.03 move by 1.8 picture
        // heights one way, and the next 60 back again.
        foreach (var push in (Vector2[])[new(-0.03f, -0.01f), new(0.03f, 0.01f), new(-0.02f, -0.01f), new(0.02f, 0.005f)]) // of the picture's height, in each frame
        {
            for (int i = 0; i < 60; i++)
            {
                Input.Mouse.ReportMove(default, push * eyes.PixelHeight);
                world.Step();
                // Asked in each frame, since the hand might come near the face only in passing.
                Assert.True(Vector3.Distance(eyes.Transform.Position, Hand.Transform.Position) > 0.25f, $"With a push of {push}, after {i} frames");
            }
        }
    }

    [Fact]
    public void AHandOnItsWayAsideWaitsForATrayThatLiesOnATable()
    {
        Resort.Open("DiveSite/AtTheMarbles");
        world.Run(seconds: 2);
        var tray = Find<PickupableItem>("CarryTray");
        world.Take(tray);
        // A press of two frames on the right button sends the hand aside; the frames after it are
        // the ones under test.
        Input.Mouse.Report(MouseControl.Right, true);
        world.Step(2);
        Input.Mouse.Report(MouseControl.Right, false);
        for (int i = 0; i < 180; i++)
        {
            world.Step();
            Assert.True(tray.IsCurrInHand, $"The tray was lost after {i} frames at {tray.Transform.Position}");
        }
    }

    [Fact]
    public void ATrayThatIsHeldAsideGoesOverWhatStandsThere()
    {
        Resort.Open("DiveSite/AtTheMarbles");
        world.Run(seconds: 2);
        world.Take(Find<PickupableItem>("CarryTray"));
        var origin = Rig.Origin;
        world.PointAt(origin.ToWorldPoint(new(-0.4f, 0.92f, 1.05f)), 90); // the globe is between there and the hand's place
        var globe = Find<PickupableItem>("SnowGlobe");
        // Noted only after the tray has been led behind the globe, so that just the move aside is
        // measured.
        var place = globe.Transform.Position;
        Input.Mouse.Report(MouseControl.Right, true);
        world.Step(2);
        Input.Mouse.Report(MouseControl.Right, false);
        world.Step(120);
        Assert.InRange(Vector3.Distance(place, globe.Transform.Position), 0f, 0.03f);
    }

    [Fact] // though it is made to touch things
    public void ABrushThatIsHeldAsideGoesOverWhatStandsThere()
    {
        Resort.Open("Resort/AtTheHats");
        world.Run(seconds: 1);
        var bird = Find<PickupableItem>("WoodBird");
        var place = bird.Transform.Position;
        world.Take(Find<PickupableItem>("MixingBrush"));
        Input.Mouse.Report(MouseControl.Right, true);
        world.Step(2);
        Input.Mouse.Report(MouseControl.Right, false);
        world.Step(120);
        Assert.InRange(Vector3.Distance(place, bird.Transform.Position), 0f, 0.03f);
    }

    [Theory] // where, what, the spot that one sees of it, and what settles in its place
    [InlineData("AtTheScales", "Shell1", -0.05f, 0.02f, 0f, "Starfish")]
    [InlineData("AtTheDecks", "SurfDisc", 0.11f, 0.01f, -0.06f, "WhaleDisc")]
    [InlineData("InTheOrchard", "CastleWindow", 0f, 0.05f, -0.05f, "CastleTower")]
    public void IsDrawnOutFromUnderOtherThings(string zone, string name, float x, float y, float z, string above)
    {
        Resort.Open($"Resort/{zone}");
        world.Run(seconds: 2);
        var (thing, other) = (Find<PickupableItem>(name), Find<PickupableItem>(above));
        var (lay, place) = (thing.Transform.Position, other.Transform.Position);
        // Worked out once, while the thing still lies there, because the same point in the world
        // serves later for putting it back.
        var spot = thing.Transform.ToWorldPoint(new(x, y, z));
        world.PointAt(spot, 90);
        world.HoldButton(true);
        Assert.Equal(thing, Hand.CurrGrabbedItem);
        world.PointAt(thing.Transform.Position + new Vector3(0f, 0.4f, 0f), 90);
        // Heights are set to 0 on both sides, so this measures only how far the upper thing slid
        // sideways.
        Assert.InRange(Vector3.Distance(MathUtils.SetY(place, 0f), MathUtils.SetY(other.Transform.Position, 0f)), 0f, 0.05f);
        // What lay on top may sink by the thickness of the thing drawn out and 0.02 more: for one
        // 0.05 high, by up to 0.07. It may hardly rise.
        Assert.InRange(other.Transform.Position.y - place.y, -thing.PhysicsItem.LocalBounds.Size.y - 0.02f, 0.01f);

        // Back there, it isn't thrown out by what has settled in its place.
        world.PutOn(spot);
        world.Run(seconds: 1);
        Assert.Null(Hand.CurrGrabbedItem);
        // It can come to rest up to 0.2 higher than before, since the other thing now lies in its
        // old place.
        Assert.InRange(thing.Transform.Position.y - lay.y, -0.05f, 0.2f);
        Assert.InRange(Vector3.Distance(MathUtils.SetY(thing.Transform.Position, 0f), MathUtils.SetY(lay, 0f)), 0f, 0.1f);
    }

    [Fact]
    public void AJarBroughtToTheFaceKeepsItsSweets()
    {
        Resort.Open("Resort/InMyRoom");
        world.Run(seconds: 2);
        var jar = Find<PickupableItem>("Jar");
        world.Take(Find<PickupableItem>("SweetJarLid"));
        // The lid goes 0.45 aside, so the jar is open when it is brought to the face.
        world.PutOn(jar.Transform.Position + new Vector3(0.45f, 0f, 0f));
        var eyes = Rig.Head.Transform.Position;
        // Points 0.07 from the jar's middle towards the eyes. SetY takes out the difference in
        // height first, so the shift is level.
        world.PointAt(MousePlayer.MiddleOf(jar) + (MathUtils.SetY(eyes - jar.Transform.Position, 0f).Normalized * 0.07f), 110);
        world.HoldButton(true);
        Assert.Equal(jar, Hand.CurrGrabbedItem);
        world.Run(seconds: 0.5f);
        world.HoldKey(Key.Space, 1.5f);
        world.Run(seconds: 1f);
        for (int i = 1; i <= 4; i++) Assert.InRange(Vector3.Distance(jar.Transform.Position, Find<PickupableItem>($"Sweet{i}").Transform.Position), 0f, 0.12f);
    }

    /// <summary>The bite turns it in the hand, which then carried it on its side.</summary>
    [Fact]
    public void ABittenSandwichIsUprightAgain()
    {
        Resort.Open("Resort");
        var sandwich = Find<PickupableItem>("Sandwich");
        world.Take(sandwich);
        world.HoldKey(Key.Space, 0.9f);
        world.Run(seconds: 1f);
        // Shows that the bite took place, without which an upright sandwich would prove nothing.
        Assert.True(EdibleItem.IsBitten(sandwich.WorldItem));
        Assert.InRange(sandwich.Transform.Up.y, 0.95f, 1f);
    }

    [Fact]
    public void WhatGetsCaughtBelowARimComesOut()
    {
        Resort.Open("Resort");
        world.GoTo("Market/AtTheScales");
        var crab = Find<PickupableItem>("CrabForSale");
        world.Take(crab);
        var origin = Rig.Origin;
        world.PointAt(origin.ToWorldPoint(new(-0.3f, 0.85f, 0.8f)), 100); // its claws are below the scales' pan now
        world.PointAt(origin.ToWorldPoint(new(-0.3f, 1.6f, 1.2f)), 100);
        // The hand is up at the new place by now; if the crab had stayed caught below the pan, the
        // two would be far apart.
        Assert.InRange(Vector3.Distance(Hand.GetGrabPointPos(), crab.Transform.Position), 0f, 0.12f);
    }

    [Fact]
    public void ARodComesAlongPastASignWhenOneTurnsRound()
    {
        Resort.Open("Forest/AtTheRiver");
        world.Step(60);
        world.Take(Find<PickupableItem>("Rod"));
        world.Step(40);
        world.PushMouse(new(20f, 0f), frames: 60);
        world.Run(seconds: 1.2f);
        var rig = Rig;
        // Sixty pushes of 20 make a long turn. If the sign held the rod back, the hand would be
        // left outside this range from the camera.
        Assert.InRange(Vector3.Distance(rig.HMDCamera.Transform.Position, Hand.GetGrabPointPos()), 0.3f, 0.65f);
    }

    [Fact]
    public void APaddleWithABallOnAStringStaysInTheHand()
    {
        Resort.Open("Resort/AtTheGames");
        world.Run(seconds: 2);
        var thing = Find<PickupableItem>("Paddle");
        var (start, eyes) = (thing.Transform.Position, Rig.Head.Transform.Position);
        var ahead = MathUtils.SetY(start - eyes, 0f).Normalized;
        // Up crossed with the level direction ahead gives a level vector to the side: for ahead
        // (0, 0, 1) it is (1, 0, 0), made 0.6 long.
        var aside = Vector3.Cross(Vector3.Up, ahead) * 0.6f;
        world.Take(thing);
        // Up, to both sides, far ahead, then 0.4 behind the eyes and 1.8 aside, and at last down
        // beside the body, so the string is pulled in very different directions.
        Vector3[] way =
        [
            start + (Vector3.Up * 0.25f), start - aside, start + aside,
            eyes + (ahead * 2f), eyes - (ahead * 0.4f) + (aside * 3f), eyes + (ahead * 0.45f) + Vector3.Down,
        ];
        foreach (var to in way)
        {
            for (int i = 0; i < 70; i++)
            {
                // Asks for one frame at a time, so that the hold is checked after each of them,
                // and the ball has time to swing once the pointer has arrived.
                world.PointAt(to, 1);
                Assert.True(thing == Hand.CurrGrabbedItem, $"The paddle was lost at {thing.Transform.Position} on the way to {to}");
            }
        }
    }

    /// <summary>Whatever is in the way: behind it the hand waits for what it holds.</summary>
    [Theory] // where, what, what it is dragged through, and how many frames that takes
    [InlineData("DiveSite/OnTheBoat", "OilCan", "Block", 4)]
    [InlineData("DiveSite/OnTheBoat", "OilCan", "Block", 30)]
    [InlineData("DiveSite/OnTheBoat", "RinseTub", "Block", 12)]
    public void StaysInTheHandBehindWhatStandsFirm(string place, string name, string obstacle, int frames)
    {
        Resort.Open(place);
        world.Run(seconds: 3);
        var thing = Find<PickupableItem>(name);
        world.Take(thing);
        var (start, middle) = (thing.Transform.Position, Find<MeshRenderer>(obstacle).Bounds.center);
        // The first place is as far behind the block as the start is before it, so the straight
        // line leads through its middle. Later ones go below it, over it and back.
        Vector3[] way =
        [
            middle + (middle - start), middle - (Vector3.Up * 0.5f), middle + ((middle - start) * 0.5f) + Vector3.Up,
            start, middle - (Vector3.Up * 0.5f), start + (Vector3.Up * 0.3f),
        ];
        foreach (var to in way)
        {
            world.PointAt(to, frames);
            // The hand may be cut off from the thing by the block after the pointer has arrived,
            // so the hold is checked for 70 more frames.
            for (int i = 0; i < 70; i++)
            {
                world.Step();
                Assert.True(thing == Hand.CurrGrabbedItem, $"{name} was lost at {thing.Transform.Position} on the way to {to}");
            }
        }
    }

    [Theory] // its size, and kilograms
    [InlineData(0.03f, 0.03f, 1.5f, 0.6f)]
    [InlineData(1.5f, 0.03f, 0.03f, 0.6f)]
    [InlineData(0.4f, 0.5f, 0.4f, 20f)]
    public void LargeThingsGoOverWhatStandsThere(float width, float height, float length, float kilograms)
    {
        Resort.Open("Resort");
        foreach (var host in World.Current.Scenes.FindAll<BotInventoryController>()) host.Enabled = false;
        world.Step(60);
        // Notes the things within 0.7 of a spot on the table before the large thing exists, so it
        // can't count as its own neighbour.
        var others = World.Current.Scenes.FindAll<PickupableItem>()
            .Where(static i => Vector3.Distance(i.Transform.Position, new(0.1f, 0.8f, -0.42f)) < 0.7f).Select(static i => (Item: i, Place: i.Transform.Position)).ToArray();
        // A copied spoon serves as the body for every case: its box and mass are replaced below to
        // make an upright or level rod, or a heavy crate.
        var thing = Assets.Load<PickupableItem>("Items/Spoon").Copy(new Vector3(0.3f, 1.35f, -1f), Quaternion.Identity);
        (thing.Get<BoxCollider>().Size, thing.Get<BoxCollider>().Center, thing.Rigidbody.Mass) = (new(width, height, length), default, kilograms);
        // Switched off and on after the box has changed, or the item would go on with the
        // measurements of the spoon.
        thing.PhysicsItem.Enabled = false;
        thing.PhysicsItem.Enabled = true; // measures itself
        world.Step(2);
        world.HoldButton(true);
        // The pointer wasn't aimed at the thing, so the press may have taken nothing or something
        // else; then the hand gets it directly. The button stays down to keep it there.
        if (Hand.CurrGrabbedItem != thing) Hand.GrabGrabbable(thing);
        world.Step(30);
        foreach (string past in (string[])["Juice", "Bowl", "Juice", "IslandBook"]) world.PointAt(Find<PickupableItem>(past).Transform.Position, 40);
        Assert.Equal(thing, Hand.CurrGrabbedItem);
        foreach (var (item, place) in others)
            Assert.True(Vector3.Distance(item.Transform.Position, place) < 0.1f, $"{item.Name} was at {place} and is at {item.Transform.Position}");
    }

    /// <summary>It broke on a hat stand, or stayed behind the mugs for good.</summary>
    [Theory]
    [InlineData(0.13f, 20)]
    [InlineData(0.27f, 12)]
    public void APlateComesAlongHoweverFastOneTurnsRoundWithIt(float secondsAhead, int frames)
    {
        Resort.Open("AtTheTable");
        world.Step(60);
        FindNearest("CaptainHat").SceneObject.SetActive(false);
        // Walking ahead for a different time in each case changes what the plate passes when the
        // player turns.
        world.HoldKey(Key.W, secondsAhead);
        world.Step(10);
        // Searches from 1 above the tray, so that the topmost plate of those on it is the nearest.
        var plate = FindNearest("DessertPlate", Find<Transform>("PlateTray").Position + Vector3.Up);
        world.Take(plate);
        world.Step(30);
        var juice = FindNearest("Juice").Transform.Position;
        // The remaining way is measured anew in each frame and divided by the frames left: a way
        // of 300 in 3 frames goes 100, then 200 / 2, then 100 / 1. The last push therefore makes
        // up for earlier deviations, and the divisor never reaches 0.
        for (int left = frames; left > 0; left--) world.PushMouse(Input.Mouse.PushTo(juice) / left, frames: 1);
        world.Run(1.5f);
        Assert.Equal(plate, Hand.CurrGrabbedItem);
        // Being held isn't enough: the plate must also be within 45 degrees of where the player
        // looks, and not left behind at the old side.
        Assert.InRange(Vector3.Angle(Rig.CameraTransform.Forward, plate.Transform.Position - Rig.CameraTransform.Position), 0f, 45f);
    }
}
