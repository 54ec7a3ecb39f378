/*
 * Tries the beach toys south of the castle: skipping stones, things laid or stuck in the sand, the
 * bottle with its letter, ants, the metal detector, the water gun and the snake. There is no
 * opening in the constructor because the tests need different zones; each opens its own, mostly
 * through OpenAt, before it looks anything up. Some tests steer with mouse and keys, others set
 * poses and velocities directly to get the same start each time. Physics and animation need time,
 * so the world is run before results are read.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Beach;

/// <summary>What lies to play with south of the castle.</summary>
public sealed class SouthShoreTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Call it before any Find. The half second lets the zone settle.
    /// </summary>
    private void OpenAt(string zone)
    {
        Resort.Open($"Beach/{zone}");
        world.Run(0.5f);
    }

    [Theory]
    [InlineData(9f, 0f, 5, 20)]
    [InlineData(9f, 70f, 1, 1)] // on its edge
    [InlineData(1.5f, 0f, 1, 1)]
    public void AFlatStoneSkipsWhenItIsFast(float speed, float tilt, int least, int most)
    {
        OpenAt("AtTheStones");
        var stone = Assets.Load<SkippableItem>("Forest/SkippingStone").Copy(new Vector3(6f, 0.6f, -12f), Quaternion.Euler(0f, 0f, tilt));
        // Stays 0 if the event never comes, which fails all three cases, as each asks for at least
        // one skip.
        int skips = 0;
        stone.OnFinishedSkipping += (_, count) => skips = count;
        stone.Get<Body>().Velocity = new(speed, 0f, 0f);
        world.Run(7f);
        Assert.InRange(skips, least, most);
    }

    [Theory]
    [InlineData("Items/Egg", 0.02f)]
    [InlineData("Items/Apple", 0.02f)]
    [InlineData("Items/Orange", 0.02f)]
    [InlineData("Beach/Ball", 0.25f)] // it may roll a little
    [InlineData("Forest/VinegarBottle", 0.02f, 90f)] // across the slope
    public void WhatIsPutDownOnTheSandLiesThere(string kind, float within, float tilt = 0f)
    {
        OpenAt("UnderThePalms");
        // Casts down from 1 above the rig's origin to learn where the sand is, so that the thing
        // can be placed relative to it.
        Assert.True(Physics.Raycast(Rig.Origin.ToWorldPoint(new(0.4f, 1f, 0.5f)), Vector3.Down, out var sand, 3f));
        var thing = Assets.Load<PickupableItem>(kind).Copy(sand.Point + (Vector3.Up * 0.04f), Quaternion.Euler(tilt, 0f, 0f)).Transform;
        world.Run(1f);
        // Noted after one second, so the short drop and the settling don't count, only creeping in
        // the three seconds after.
        var place = thing.Position;
        world.Run(3f);
        Assert.InRange(Vector3.Distance(place, thing.Position), 0f, within);
    }

    [Theory] // of what would topple by itself, near the angle at which it balances
    [InlineData("Kitchenette/FoodCan", 35f)]
    [InlineData("Wardrobe/MysteryBox", 40f)]
    [InlineData("Playground/FlipBottle", 40f)]
    [InlineData("Items/PepperMill", 20f)]
    [InlineData("Galley/CandyBox", 23f, 222f)]
    [InlineData("Galley/CandyBox", 23f, 296f)]
    [InlineData("Forest/BakingSodaBottle", 23f, 37f)]
    [InlineData("Square/RomanCandle", 9f)]
    public void NothingStaysOnItsRimInTheSand(string kind, float tilt, float heading = 20f)
    {
        OpenAt("UnderThePalms");
        Assert.True(Physics.Raycast(Rig.Origin.ToWorldPoint(new(0.4f, 1f, 0.5f)), Vector3.Down, out var sand, 3f));
        var turn = Quaternion.Euler(tilt, heading, 0f);
        var thing = Assets.Load<PickupableItem>(kind).Copy(sand.Point + (Vector3.Up * 0.3f), turn);
        // The copy starts well above the sand so that its bounds can be read in its tilted pose.
        // Triggers are left out, as they don't rest on anything.
        float lowest = thing.AllBelow<Collider>().Where(static c => !c.IsTrigger).Min(static c => c.Bounds.Min.y);
        // Moves the lowest point to 0.005 above the sand. With sand at 1.0 and the lowest point at
        // 1.2, the shift is 1.005 - 1.2 = -0.195, which leaves it at 1.005.
        thing.Rigidbody.SetPose(thing.Transform.Position + (Vector3.Up * (sand.Point.y + 0.005f - lowest)), turn);
        world.Run(3f);
        float leaning = Vector3.Angle(thing.Transform.Up, sand.Normal);
        // Measured against the slope: under 5 degrees it stands, over 75 it lies. One that stays
        // at 40, balanced on its rim, fails.
        Assert.True(leaning is < 5f or > 75f, $"It leans by {leaning} degrees");
    }

    [Theory]
    [InlineData("Square/RomanCandle")]
    [InlineData("Mountain/IcePick")]
    [InlineData("DiveSite/PipeSegment")]
    public void WhatIsStuckUprightIntoTheSandStands(string kind)
    {
        OpenAt("UnderThePalms");
        Assert.True(Physics.Raycast(Rig.Origin.ToWorldPoint(new(0.4f, 1f, 0.5f)), Vector3.Down, out var sand, 3f));
        var thing = Assets.Load<PickupableItem>(kind).Copy(sand.Point + (Vector3.Up * 0.015f), Quaternion.Identity);
        world.Run(3f);
        // Measured against the vertical, not against the sand's slope as in the test above.
        Assert.InRange(Vector3.Angle(thing.Transform.Up, Vector3.Up), 0f, 10f);
    }

    [Theory]
    [InlineData("Square/RomanCandle")]
    [InlineData("Playground/PartyCandle")]
    public void ACandleThatIsPutOntoTheSandStands(string kind)
    {
        OpenAt("UnderThePalms");
        Assert.True(Physics.Raycast(Rig.Origin.ToWorldPoint(new(0.1f, 1f, 1.4f)), Vector3.Down, out var sand, 3f));
        var candle = Assets.Load<PickupableItem>(kind).Copy(Rig.Origin.ToWorldPoint(new(0.15f, 1.2f, 0.5f)), Quaternion.Identity);
        // Kept from falling during the two steps before it is taken. It gets its physics back
        // while in the hand, so that it can drop and stand when put down.
        candle.Rigidbody.IsKinematic = true;
        world.Step(2);
        world.Take(candle);
        candle.Rigidbody.IsKinematic = false;
        world.PutOn(sand.Point);
        world.Run(4f);
        Assert.InRange(Vector3.Angle(candle.Transform.Up, Vector3.Up), 0f, 10f);
    }

    [Fact]
    public void TheBoardCountsTheFirstThrowOfAStoneFromElsewhere()
    {
        Resort.Open("Forest/AtTheRiver");
        var stone = Assets.Load<SkippableItem>("Forest/SkippingStone").Copy(Rig.Head.Transform.Position, Quaternion.Identity);
        stone.Get<Body>().IsKinematic = true;
        world.Run(0.5f);
        // Without this the stone would be left behind with the forest's scene when the world
        // travels.
        World.Current.Scenes.Keep(stone.SceneObject); // as in the backpack
        world.TravelTo("Beach");
        world.GoTo("Beach/AtTheStones");
        stone.Get<Body>().IsKinematic = false;
        // Thrown twice: the board must count the first throw of a stone it hasn't met, and the
        // next one too.
        for (int i = 0; i < 2; i++)
        {
            ThrowSlowly(stone);
            Assert.Equal("Last Throw:\n<size=86>1</size>", LastThrow);
        }
    }

    /// <summary>It was thrown into a pond, say, far from the board.</summary>
    [Fact]
    public void TheBoardCountsNoSkipsThatNobodySeesThere()
    {
        OpenAt("AtTheStones");
        var stone = Assets.Load<SkippableItem>("Forest/SkippingStone").Copy(new Vector3(6f, 0.6f, -12f), Quaternion.Identity);
        // Held in a variable, so that the same object can be switched on again.
        var board = Find<SkippingManager>("Board").SceneObject;
        board.SetActive(false);
        ThrowSlowly(stone);
        board.SetActive(true);
        // The throw made while the board was off must leave it at 0. The same throw with the board
        // on then gives 1, so the zero isn't due to the stone.
        Assert.Equal("Last Throw:\n<size=86>0</size>", LastThrow);
        ThrowSlowly(stone);
        Assert.Equal("Last Throw:\n<size=86>1</size>", LastThrow);
    }

    private static string LastThrow => Find<SkippingManager>("Board").Transform.Find("Last").Get<Engine.Text>().Value;

    /// <summary>
    /// The stone passes through a hand first, so that it counts as thrown. Pose and velocity are
    /// set after it has left the hand, the same each time; 1.5 is the speed that gives one skip in
    /// the theory above.
    /// </summary>
    private void ThrowSlowly(SkippableItem stone)
    {
        Rig.Hands[0].InteractionHandController.GrabGrabbable(stone.Get<PickupableItem>());
        stone.Get<PickupableItem>().LeaveHand();
        stone.Get<Body>().SetPose(new(6f, 0.6f, -12f), Quaternion.Identity);
        stone.Get<Body>().Velocity = new(1.5f, 0f, 0f);
        world.Run(3f);
    }

    [Fact]
    public void PullingTheCorkLetsTheMessageOut()
    {
        OpenAt("AtTheStones");
        var bottle = Find<MessageInABottleController>("Bottle");
        var cork = bottle.Transform.Find("Mouth").Get<AttachPoint>().AttachedPoints[0].AttachItem;
        Rig.Hands[0].InteractionHandController.GrabGrabbable(cork.GrabbableItem);
        cork.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        world.Run(0.5f);
        // The bottle is destroyed once the cork is out, so == gives true for a reference that was
        // never cleared. The cork has to outlive it.
        Assert.True(bottle == null);
        Assert.NotEmpty(Find<WrittenNote>("Letter").Words);
        Assert.True(cork);
    }

    [Fact]
    public void TheOtherHandPullsTheCorkAndTheLetterStaysWhereTheBottleWas()
    {
        OpenAt("AtTheStones");
        var bottle = Find<MessageInABottleController>("Bottle");
        var (left, right) = (Rig.Hands[0].InteractionHandController, Rig.Hands[1].InteractionHandController);
        var cork = bottle.Transform.Find("Mouth").Get<AttachPoint>().FirstAttachedItem.Transform;
        world.Take(bottle);
        world.PointAt(Rig.HMDCamera.Transform.ToWorldPoint(new Vector3(0f, 0f, 1f)), 60);
        // This click, followed by letting go of the left button, leaves the bottle in the right
        // hand, which frees the pointer for the cork.
        Input.Mouse.Report(MouseControl.Right, true);
        world.Step(5);
        Input.Mouse.Report(MouseControl.Right, false);
        world.HoldButton(false);
        world.Run(0.5f);
        // Aims anew at each of 90 steps, because the cork moves while the pointer nears it; one
        // aim at its first position would miss.
        for (int i = 0; i < 90; i++) world.PointAt(cork.Position, 1); // it comes to meet the pointer
        world.HoldButton(true);
        world.Run(0.5f);
        Assert.Equal(bottle, right.CurrGrabbedItem.Get<MessageInABottleController>());
        // Moving the pointer away pulls the cork out. It stays in the left hand, and the right one
        // holds the letter in place of the bottle.
        world.PointAt(Rig.HMDCamera.Transform.ToWorldPoint(new Vector3(0f, 0f, 1f)), 60);
        Assert.Equal(cork, left.CurrGrabbedItem.Transform);
        Assert.True(right.CurrGrabbedItem.Get<WrittenNote>());
    }

    [Fact]
    public void AntsFetchWhatLiesOnTheirPlate()
    {
        var apple = LayAppleBeforeAnts();
        world.Run(4f);
        // While it is carried, the apple is attached to another item. The ?. lets a missing attach
        // item fail the assertion instead of throwing.
        Assert.NotNull(apple.WorldItem.GetPropertyItem<AttachItem>()?.ParentItem); // on their backs
        world.Run(14f);
        Assert.True(apple == null);
        // The predicate uses the engine's conversion to bool, so only living controllers would
        // count.
        Assert.DoesNotContain(World.Current.Scenes.FindAll<AntCollectionController>(), static a => a);
    }

    [Fact]
    public void WhoLeavesTheAntsAtTheirMealFindsItWhole()
    {
        var apple = LayAppleBeforeAnts();
        // Stops as soon as the apple has shrunk to 0.7, or after 1800 steps. The range below fails
        // if it never shrank that far.
        for (int i = 0; i < 1800 && apple.Transform.LocalScale.x > 0.7f; i++) world.Step();
        Assert.InRange(apple.Transform.LocalScale.x, 0.5f, 0.7f);

        Find<AntHillController>("Ants").SceneObject.SetActive(false);
        // Read without another step: the apple is whole again the moment the ant hill is switched
        // off.
        Assert.Equal(1f, apple.Transform.LocalScale.x, 0.01f);
    }

    /// <summary>
    /// Opens the zone itself, so callers need no OpenAt. The apple goes under the ant hill's
    /// transient root and starts 0.04 below the plank's position.
    /// </summary>
    private EdibleItem LayAppleBeforeAnts()
    {
        OpenAt("AtTheDig");
        var plate = Find<EdibleItemCollectionZone>("Plank").Transform;
        return Assets.Load<EdibleItem>("Items/Apple")
            .Copy(plate.Position - new Vector3(0f, 0.04f, 0f), Quaternion.Identity, Find<AntHillController>("Ants").GetTransientSceneRoot());
    }

    [Fact]
    public void TheCarFindsMetalWhereTheRemoteSendsIt()
    {
        OpenAt("AtTheDig");
        var car = Find<MetalDetectorController>("Car");
        var sand = Find<MetalMiningAreaController>("Sand");
        var remote = Find<PickupableItem>("Remote");
        world.Take(remote);
        var start = car.Transform.Position;
        // Holding R while the mouse is pushed up moves the stick of the remote, which the speed
        // below shows.
        Play("0: { keys: { R: down } mouse: { push: [0 60] in: 20 } } 60: { keys: { R: up } }");
        world.Run(0.8f);
        Assert.InRange(remote.Get<MetalDetectorRCController>().ForwardSpeed, 0.3f, 1f);
        // Puts the metal under the car at each step, so finding it doesn't depend on the way the
        // car takes. After 80 such steps the counter must still show exactly 1.
        for (int i = 0; i < 80; i++)
        {
            sand.MetalObject.Position = car.Transform.Position;
            world.Step();
        }
        Assert.Equal("1", sand.Transform.Find("Counter").Find("Count").Get<Engine.Text>().Value);
        Assert.True(Vector3.Distance(start, car.Transform.Position) > 0.05f);
    }

    /// <summary>
    /// Each case gives a key and the direction in which the car should go, as parts along its own
    /// right and forward.
    /// </summary>
    [Theory]
    [InlineData("W", 0f, 1f)]
    [InlineData("S", 0f, -1f)]
    [InlineData("A", -1f, 0f)]
    [InlineData("D", 1f, 0f)]
    public void TheKeysThatWalkDriveTheCar(string key, float right, float ahead)
    {
        OpenAt("AtTheDig");
        var car = Find<MetalDetectorController>("Car").Transform;
        world.Take(Find<PickupableItem>("Remote"));
        world.Run(1f);
        var head = Rig.Head.Transform;
        var (start, stood) = (car.Position, head.Position);
        // Doubled braces stand for single ones in an interpolated string, so W gives "0: { keys: {
        // W: down } } 60: { keys: { W: up } }".
        Play($"0: {{ keys: {{ {key}: down }} }} 60: {{ keys: {{ {key}: up }} }}");
        world.Run(0.9f);
        // The dot product is the distance covered in the wanted direction. For A that is minus the
        // car's right, so driving the wrong way gives a negative number and fails.
        Assert.True(Vector3.Dot(car.Position - start, (car.Right * right) + (car.Forward * ahead)) > 0.05f);
        // The same keys must not walk the player while the remote is in the hand.
        Assert.InRange(Vector3.Distance(head.Position, stood), 0f, 0.1f);
    }

    [Theory]
    [InlineData(-0.75f, 0.26f, true)] // below the bed
    [InlineData(1f, -2.5f, false)] // taken along
    public void TheWaterGunComesBackFromBesideItsBed(float right, float ahead, bool comesBack)
    {
        OpenAt("AtTheSunbed");
        var gun = Find<PickupableItem>("WaterGun");
        var place = gun.Transform.Position;
        // Taken and let go first, so that the gun has left its place by hand before it is moved.
        world.Take(gun);
        Input.Mouse.Report(MouseControl.Left, false);
        world.Run(0.1f);
        gun.Rigidbody.SetPose(place + new Vector3(right, -0.45f, ahead), Quaternion.Identity);
        world.Run(2.5f);
        // One comparison serves both cases: within 0.4 of its place must be true for the gun
        // beside the bed and false for the one carried off.
        Assert.Equal(comesBack, Vector3.Distance(gun.Transform.Position, place) < 0.4f);
    }

    [Fact]
    public void TheWaterGunFillsUnderWaterOnly()
    {
        OpenAt("AtTheSunbed");
        var gun = Find<WaterGunController>();
        var (body, pump) = (gun.Get<Body>(), gun.Transform.Find("Pump").Get<GrabbableSlider>());
        // Keeps the gun where it is put, so that it neither sinks nor falls between the strokes.
        body.IsKinematic = true;
        Pump();
        Assert.Equal(0f, gun.PercentFilled);

        body.SetPose(new(0f, -1.2f, 40f), Quaternion.Identity); // out at sea
        world.Run(0.5f);
        Pump();
        float filled = gun.PercentFilled;
        Assert.InRange(filled, 10f, 100f);

        body.SetPose(new(0f, 3f, 40f), Quaternion.Identity);
        world.Run(0.5f);
        Pump();
        // Pumping above the water must use up at least 10. The check before ensures that filled is
        // 10 or more, so the upper bound can't fall below 0.
        Assert.InRange(gun.PercentFilled, 0f, filled - 10f);

        // A full stroke, to 0 and then to 1. Each wait is 0.6 for a movement of 0.5, so one has
        // ended before the next begins.
        void Pump()
        {
            foreach (float end in (float[])[0f, 1f])
            {
                pump.TweenToNormalizedAxisValue(end, 0.5f);
                world.Run(0.6f);
            }
        }
    }

    [Fact]
    public void TheSnakeComesFreeWhenTheFlutePlaysToItsFlowers()
    {
        OpenAt("AtTheSnake");
        var flute = Find<PickupableItem>("Flute");
        var snake = Find<PickupableItem>("Snake");
        Assert.False(snake.Enabled);
        world.Take(flute);
        var place = Find<SnakeCharmerController>("Place");
        var shown = new List<Transform>();
        var flowers = new[] { "Coral", "Sun", "Foam", "Berry" }.Select(place.Transform.Find).ToArray();
        // About 7.3 seconds at 90 steps each, time enough for the snake to show its flowers.
        for (int i = 0; i < 90 * 7.3f; i++)
        {
            world.Step();
            // A flower is noted when the snake comes within 0.2 of it, and only if it differs from
            // the last one noted, so lingering there for many steps counts once.
            if (flowers.FirstOrDefault(f => Vector3.Distance(f.Position, snake.Transform.Position) < 0.2f) is { } near
                && (shown.Count == 0 || shown[^1] != near))
            {
                shown.Add(near);
            }
        }
        Assert.Equal(3, shown.Count);
        // The flute repeats the flowers in the order shown, staying at each for a while before it
        // goes on.
        foreach (var flower in shown)
        {
            world.PointAt(flower.Position, 60);
            world.Run(0.9f);
        }
        world.Run(3f);
        Assert.True(snake.Enabled);
        Assert.False(snake.Rigidbody.IsKinematic);

        var end = flute.Transform.Find("End");
        foreach (var flower in flowers)
        {
            world.PointAt(flower.Position, 60);
            world.Run(0.5f);
            // Whatever flowers the snake picked, the flute held by the mouse must be able to hit
            // all four, so each is tested with a ray from its end.
            Assert.True(flower.Get<Collider>().Raycast(end.Position, end.Forward, out _, 5f), $"The flute misses {flower.Name}");
        }
    }

    [Fact]
    public void AnotherSnakeDancesToAnotherFlute()
    {
        OpenAt("AtTheSnake");
        // Both are destroyed, and the trip there and back has to bring a new pair. The snake below
        // is therefore looked up only after the return.
        foreach (string name in new[] { "Flute", "Snake" }) EngineObject.DestroyNow(Find<PickupableItem>(name).SceneObject);
        world.TravelTo("Overlook");
        world.TravelTo("Beach", Assets.Load<TeleportZoneData>("Beach/AtTheSnake"));
        world.Run(1f);
        var snake = Find<PickupableItem>("Snake");
        var home = snake.Transform.Position;
        Assert.False(snake.Enabled);
        world.Take(Find<PickupableItem>("Flute"));
        world.RunUntil(() => Vector3.Distance(home, snake.Transform.Position) > 0.5f);
    }

    [Fact]
    public void NoShapelessSnakeComesOutOfAnOlderGame()
    {
        OpenAt("AtTheSnake");
        var snake = Find<PickupableItem>("Snake");
        var memory = World.Current.Scenes.FindAll<PlaceMemory>().First(m => m.Covers(snake.Transform.Position));
        // Copied, so that the new ID below doesn't change the state of the living snake.
        var state = snake.WorldItem.BuildWorldItemState(representsInstance: true).Copy();
        state.SetID("Item");
        // Adds a second snake to the remembered loose items at the living one's place, converted
        // to the memory's own space. The items already remembered are kept.
        memory.LooseItems = [.. memory.LooseItems, new() { Item = state, Name = "Snake", Position = memory.Transform.ToLocalPoint(snake.Transform.Position), Rotation = Quaternion.Identity }];
        memory.DeserializationCompleted();
        // Single fails if the remembered snake has come out as another item, and Equal makes sure
        // that the one left is the snake from before.
        Assert.Equal(snake, World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "Snake"));
    }
}
