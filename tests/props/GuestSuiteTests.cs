/*
 * Uses the props of the resort as a guest would and reads their state back. Each test goes to a
 * room, finds its props by component type or item name, and works them by physics, by code, by
 * mouse or with a tracked hand. The constructor opens the resort in a new world for each test case
 * and Dispose ends it, so nothing carries over. Within a test the order counts: later steps start
 * from what earlier ones left, and the waits give timers and movements time to finish.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.HandTracking;
using Tidewick.Tests.Interaction;
using Hands = QuillfenVR.HandTracking.HandTracking;

namespace Tidewick.Tests.Props;

/// <summary>Bathroom, kitchenette, dressing room and bed of the guest.</summary>
public sealed class GuestSuiteTests : IDisposable
{
    private readonly TestWorld world = new();

    public GuestSuiteTests() => Resort.Open("Resort");
    public void Dispose() => world.Dispose();

    /// <summary>
    /// Fails unless there is exactly one, so a prop that was doubled in the loaded scenes is
    /// noticed here, too.
    /// </summary>
    private static T One<T>() where T : Component => Assert.Single(World.Current.Scenes.FindAll<T>());
    /// <summary>
    /// May well be empty; callers add Single or an index where they rely on finding one.
    /// </summary>
    private static PickupableItem[] All(string name) => Array.FindAll(World.Current.Scenes.FindAll<PickupableItem>(), i => i.Name == name);
    private static PlayerAvatarController Avatar => Rig.Head.Avatar;

    private void Put(PickupableItem item, Vector3 place)
    {
        item.Rigidbody.SetPose(place, Quaternion.Identity);
        // Without this the item would carry the speed it had before on from its new place.
        item.Rigidbody.Velocity = item.Rigidbody.AngularVelocity = Vector3.Zero;
    }

    [Fact]
    public void TheTubFillsFloatsTakesOnColourAndDrains()
    {
        world.GoTo("Bathroom/InMyBathroom");
        var tub = One<BathTubController>().Transform;
        var water = tub.Get<FluidContainerController>();
        var surface = tub.Find("Surface");
        var foam = surface.Find("Foam").SceneObject;
        var (tap, drain) = (tub.Find("Handle").Get<GrabbableHinge>(), tub.Find("Drain").Get<GrabbableHinge>());
        Assert.False(foam.ActiveInHierarchy);

        tap.SetNormalizedAxisValue(1f);
        world.Run(6f);
        Assert.InRange(water.FluidFullPercent, 0.25f, 0.6f);
        Assert.True(foam.ActiveInHierarchy);
        float height = surface.Position.y;
        // The level is noted half a second after the tap is shut, so a late rise isn't taken for a
        // leak. From then on it may change by 0.01 at most in a whole second.
        tap.LockLower();
        world.Run(0.5f);
        float full = water.FluidFullPercent;
        world.Run(1f);
        Assert.Equal(full, water.FluidFullPercent, 0.01f);

        var soap = All("Soap").Single();
        Put(soap, surface.Position + (Vector3.Up * 0.05f));
        var bomb = All("BathBomb")[0];
        // The bomb hangs on something at first. It has to come off before Put moves it, or it
        // would still belong to its holder.
        bomb.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Put(bomb, surface.Position + new Vector3(0.2f, 0.05f, 0f));
        world.Run(2f);
        // The soap started 0.05 over the water and has had two seconds to sink, so being within
        // 0.05 of the old level means that it floats.
        Assert.InRange(soap.Transform.Position.y, height - 0.05f, height + 0.05f);
        Assert.True(soap.GetBelow<ParticleSystem>().IsPlaying);
        // The forced recalculation keeps a mix remembered from before the bomb out of this. Red
        // must then lead blue by more than 0.2.
        var color = water.ParticleCollectionZone.CalculateCombinedFluidColor(forceRecalculation: true);
        Assert.True(color.r > color.b + 0.2f);

        // It drains on for who comes back.
        drain.LockUpper();
        world.GoTo("GuestRoom/InTheCorridor");
        world.GoTo("Bathroom/InMyBathroom");
        world.Run(8f);
        Assert.Equal(0f, water.FluidFullPercent);
        Assert.False(foam.ActiveInHierarchy);

        // A forgotten tap is shut; whoever celebrates finds the tub full.
        drain.LockLower();
        tap.SetNormalizedAxisValue(0.5f);
        world.GoTo("GuestRoom/InTheCorridor");
        // The party begins while the guest is away and the drain is shut. Nobody waits for the tub
        // to fill afterwards, so its level has to be set on the way back in, not poured.
        PartyManager.Instance.SetPartyActive(true);
        world.GoTo("Bathroom/InMyBathroom");
        Assert.True(tap.IsLowerLocked);
        Assert.Equal(1f, water.FluidFullPercent, 0.02f);
    }

    [Fact]
    public void HairGrowsWhereItIsWetAndARazorTakesItOff()
    {
        world.GoTo("Bathroom/InMyBathroom");
        var bot = All("GrowBot").Single();
        var hair = bot.Transform.Find("Hair").SceneObject;
        var razor = All("Razor").Single();
        bot.Get<GrowBot>().GrowWithColor(Assets.Load<WorldItemData>("Items/Water").OverallColor);
        Assert.True(hair.ActiveInHierarchy);
        // Water has a colour as well, but growing hair with it must leave the bot in its default
        // one.
        Assert.Equal(bot.Get<ColorableItem>().DefaultColor, bot.Get<ColorableItem>().CurrentColor);

        TrackedPlayer.Hold(razor);
        Put(bot, razor.Transform.Position + (Vector3.Down * 0.1f));
        // Kinematic, so that the bot hangs 0.1 under the razor instead of falling away from it.
        bot.Rigidbody.IsKinematic = true;
        // Shaving takes a while: after half a second under the razor the hair is still there,
        // after one and a half it is gone.
        world.Run(0.5f);
        Assert.True(hair.ActiveInHierarchy);
        world.Run(1f);
        Assert.False(hair.ActiveInHierarchy);

        // The guest's own is next.
        var look = Avatar.CustomizationData;
        Avatar.ChangePart(Assets.Load<AvatarPartData>("Player/FullBeard"), destroyOldPart: true, saveChange: false);
        // The right hand is reported 0.14 below the head and 0.12 in front of it, about where a
        // chin is, with the grip held so that the razor isn't dropped.
        Input.Headset.Mover = static headset =>
        {
            headset.Head.Report(new(0f, 1.6f, 0f), Quaternion.Identity);
            headset.RightHand.Report(new(0f, 1.46f, 0.12f), Quaternion.Identity);
            headset.RightHand.Controls.Report(HandControl.Grip, true);
        };
        world.Run(2f);
        Assert.True(look.Wears(Assets.Load<AvatarPartData>("Player/NoBeard")));
    }

    /// <summary>Its middle gets wet, too, and the bottle came too low over that.</summary>
    [Fact]
    public void AFigureOverWhichAMousePoursStaysOnItsFeet()
    {
        world.GoTo("GuestRoom/InMyRoom");
        // The bottle stands in another room, so it is taken there first and carried along in the
        // hand.
        world.Take(All("ShampooBottle").Single());
        world.GoTo("Bathroom/InMyBathroom");
        var bot = All("GrowBot").Single();
        world.PointAt(bot.PhysicsItem.Middle, 90);
        world.HoldKey(Key.E, 2f);
        Assert.True(bot.Transform.Find("Hair").SceneObject.ActiveInHierarchy);
        // The y of the up vector is the cosine of the tilt, so 0.95 allows for about 18 degrees.
        Assert.InRange(bot.Transform.Up.y, 0.95f, 1f);
    }

    [Fact]
    public void ABrushTakesAnyPasteAndTheScaleTellsNothing()
    {
        world.GoTo("Bathroom/InMyBathroom");
        var brush = One<ToothbrushController>().PickupableItem;
        var paste = brush.Transform.Find("Paste").SceneObject;
        Assert.False(paste.ActiveInHierarchy);
        var tube = All("Paste").Single();
        tube.Rigidbody.IsKinematic = true;
        // Turned upside down and fixed 0.32 over the head of the brush, so that the paste falls
        // onto it.
        tube.Rigidbody.SetPose(brush.Transform.Find("Head").Position + (Vector3.Up * 0.32f), Quaternion.Euler(180f, 0f, 0f));
        world.Run(1f);
        Assert.True(paste.ActiveInHierarchy);

        var needle = One<BathroomScaleController>().Transform.Find("Needle");
        var before = needle.LocalRotation;
        Put(All("GrowBot").Single(), One<BathroomScaleController>().Transform.Position + (Vector3.Up * 0.1f));
        world.Run(1.2f);
        // The angle has no sign and no target: the needle only has to have moved by more than 60
        // degrees, whatever it points at.
        Assert.True(Quaternion.Angle(before, needle.LocalRotation) > 60f);
    }

    [Fact]
    public void AToothbrushGoesIntoTheMouthBristlesFirst()
    {
        world.GoTo("Bathroom/InMyBathroom");
        var brush = One<ToothbrushController>().PickupableItem;
        world.Take(brush);
        world.HoldKey(Key.Space, 1.5f);
        // Measured from the head of the brush, not from its middle, so a brush that came handle
        // first would be too far away.
        Assert.InRange(Vector3.Distance(brush.Transform.Find("Head").Position, Rig.Head.Mouth.Position), 0f, 0.03f);
    }

    [Fact]
    public void ACubeLetGoOverTheShutMachineIsCoffee()
    {
        world.GoTo("Kitchenette/InMyKitchen");
        var maker = One<CoffeeMakerController>().Transform;
        world.Take(Find<CoffeeCubeController>().Get<PickupableItem>());
        world.PointAt(maker.ToWorldPoint(new(0f, 0.43f, 0f)), 90); // the lid
        // Gives the cube in the hand time to arrive over the lid before it is let go.
        world.Step(30);
        world.HoldButton(false);
        world.Run(3.5f);
        // A spout that is enabled shows that the machine took the cube, although the test never
        // opened the lid itself.
        Assert.True(maker.Find("Spout").Get<GravityDispensingItem>().Enabled);
    }

    [Fact]
    public void AnythingMakesCoffeeAndTheFridgeHasMore()
    {
        world.GoTo("Kitchenette/InMyKitchen");
        var maker = One<CoffeeMakerController>().Transform;
        var (lid, loader, spout) = (maker.Find("Lid").Get<GrabbableHinge>(), maker.Find("Loader").Get<AttachPoint>(), maker.Find("Spout").Get<GravityDispensingItem>());
        lid.SetNormalizedAxisValue(0.9f);
        var cube = World.Current.Scenes.FindAll<CoffeeCubeController>().Single(static c => c.FluidToEmit.Name == "Latte");
        // Asserted at once, as a cube that was refused would otherwise only show later, as a spout
        // that stays dry.
        Assert.NotNull(cube.Get<AttachItem>().ForceAttachTo(loader, playEffects: false, mute: true));
        lid.LockLower();
        world.Run(1f);
        // Halfway through, the machine is busy: nothing pours yet, but the lid can't be grabbed. A
        // second later it pours and has used up the cube.
        Assert.False(spout.Enabled || lid.Grabbable.Enabled);
        world.Run(1f);
        Assert.True(spout.Enabled && !loader.HasChildren);
        Assert.Equal("Latte", spout.FluidToDispense.Name);

        // The next one waits its turn.
        Assert.NotNull(World.Current.Scenes.FindAll<CoffeeCubeController>().First().Get<AttachItem>().ForceAttachTo(loader, playEffects: false, mute: true));
        world.Run(6f);
        Assert.False(spout.Enabled);
        world.Run(8f);
        Assert.False(loader.HasChildren || spout.Enabled);
        Assert.Equal("Coffee", spout.FluidToDispense.Name);
        Assert.True(lid.Grabbable.Enabled);

        // The fridge brings back what was taken, and only that.
        var door = One<NanoBarController>().Transform.Find("Door").Get<GrabbableHinge>();
        // There is no jelly before the door has been opened. On this door 0 is open and the upper
        // lock is shut, the reverse of the machine's lid, which is shut by its lower lock.
        Assert.Empty(All("Jelly"));
        door.SetNormalizedAxisValue(0f);
        world.Run(0.5f);
        Put(All("Jelly").Single(), maker.Position + new Vector3(-0.7f, 0.1f, -0.15f));
        world.Run(2f);
        Assert.Contains(World.Current.Scenes.FindAll<AudioSourceHelper>(), static s => s.IsPlaying && s.Clip == Assets.Load<SoundClip>("Sounds/nano_first"));
        door.LockUpper();
        world.Run(0.5f);
        // With the door shut, only the jelly that was put outside is left. Opening it again fills
        // the gap, which makes two, while the cheese that nobody took is still one.
        Assert.Single(All("Jelly"));
        door.SetNormalizedAxisValue(0f);
        world.Run(0.5f);
        Assert.Equal(2, All("Jelly").Length);
        Assert.Single(All("Cheese"));

        // Left open, it shuts.
        world.GoTo("Square/AtTheFountain");
        world.Run(0.5f);
        world.GoTo("Kitchenette/InMyKitchen");
        world.Run(0.5f);
        // The fridge has nothing in it while it is shut, so missing cheese is the sign that the
        // door closed while the guest was away.
        Assert.Empty(All("Cheese"));
        door.SetNormalizedAxisValue(0f);
        world.Run(0.5f);
        Assert.Single(All("Cheese"));
    }

    [Fact]
    public void PacksHoldWhatTheirPlaceSays()
    {
        world.GoTo("Kitchenette/InMyKitchen");
        // Sorted by name, so the order in which the scene yields the bags doesn't matter.
        var kinds = World.Current.Scenes.FindAll<ChipBagController>().Select(static b => b.GetBelow<EdibleItem>().Name).Order();
        Assert.Equal(["Chip", "HotChip"], kinds);
        Assert.Equal(["BerryLoop", "HoneyLoop", "LeafLoop"], World.Current.Scenes.FindAll<MiniCerealController>().Select(static b => b.GetBelow<EdibleItem>().Name).Order());
        Assert.Equal(
            ["Peaches", "Peas", "StarSoup"],
            World.Current.Scenes.FindAll<CannedFoodController>().Select(static c => c.Get<GravityDispensingItem>().FluidToDispense.Name).Order());

        var can = World.Current.Scenes.FindAll<CanCrushController>().First(static c => c.IsActive);
        var flat = can.Transform.Find("Flat").SceneObject;
        // The same can serves for both speeds. The gentle fall comes first, because the can must
        // still be whole for it.
        foreach (var (speed, isFlat) in new[] { (2f, false), (9f, true) })
        {
            Put(can.PickupableItem, One<CoffeeMakerController>().Transform.Position + new Vector3(0f, -0.5f, -1.2f));
            // Has to follow Put, which sets the velocity to zero.
            can.PickupableItem.Rigidbody.Velocity = Vector3.Down * speed;
            world.Run(0.6f);
            Assert.Equal(isFlat, flat.ActiveInHierarchy);
        }
    }

    [Fact]
    public void TwoSafesKeepTheirSecrets()
    {
        world.GoTo("DressingRoom/InMyDressingRoom");
        var safe = One<WardrobeSafeController>().Transform;
        var door = safe.Find("Door").Get<GrabbableHinge>();
        var prize = safe.Find("Prize").Get<AttachPoint>();
        Open();
        prize.FirstAttachedItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        door.SetNormalizedAxisValue(0.3f);
        world.Run(0.3f);
        // On this safe the upper end is shut. Closing it with the prize gone must lock it again
        // and bring a new prize.
        door.LockUpper();
        world.Run(0.3f);
        Assert.True(door.IsRestricted && prize.HasChildren);
        prize.FirstAttachedItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        door.Restore(0.3f); // left open in a saved game, it is shut on a new prize
        world.Run(0.3f);
        // A lit key is what Open takes for a right one; a safe restored with its door open must
        // show all of them like that.
        Assert.All(safe.Find("Keys").AllBelow<PushableButton>(), static k => Assert.Equal(Assets.Load<Material>("DressingRoom/ButtonLit"), k.GetBelow<MeshRenderer>().SharedMaterial));
        door.LockUpper();
        world.Run(0.3f);
        Assert.True(door.IsRestricted && prize.HasChildren);

        var room = One<ResortSafe>().Transform;
        var hinge = room.Find("Door").Get<GrabbableHinge>();
        string Display() => room.Find("Door/Words").Get<Engine.Text>().Value;
        Enter("Two");
        // Switching the room's safe off and on must forget the Two just entered. If it were kept,
        // the next code would be full one key too early.
        room.SceneObject.SetActive(false);
        room.SceneObject.SetActive(true);
        Enter("One Three Two");
        Assert.Equal("Pass Set", Display());
        world.Run(1.1f);
        // The same three digits in another order, so this fails unless the order counts.
        Enter("One Two Three");
        Assert.Equal("Access Denied", Display());
        world.Run(1.1f);
        Enter("One Three Two");
        Assert.Equal("Access Granted", Display());
        Assert.False(hinge.IsLowerLocked);
        // Nearly shut is enough: from 0.02 the door must lock by itself, ask for a code again and
        // refuse the hand. Here the lower end is shut, unlike on the wardrobe safe.
        hinge.SetNormalizedAxisValue(0.02f);
        world.Run(1.2f);
        Assert.True(hinge.IsLowerLocked);
        Assert.Equal("Enter Code", Display());
        Assert.False(hinge.Grabbable.Enabled);
        hinge.Restore(0.6f); // left open in a saved game, it can be shut
        world.Step(2);
        Assert.True(hinge.Grabbable.Enabled);

        void Enter(string digits)
        {
            // Each word names a key under the panel, so "One Three Two" pushes three buttons in
            // that order.
            foreach (string digit in digits.Split(' ')) world.PushIn(room.Find($"Panel/{digit}/Button").Get<PushableButton>());
        }

        // By trying, as a guest does: a wrong one lets all of them up again.
        void Open()
        {
            var keys = safe.Find("Keys").AllBelow<PushableButton>();
            List<PushableButton> right = [], wrong = [];
            while (door.IsRestricted)
            {
                // Takes a key neither known to be right nor already tried at this place in the
                // code. First throws when none is left, so a safe that can't be opened fails the
                // test instead of looping forever.
                var next = keys.First(k => !right.Contains(k) && !wrong.Contains(k));
                world.PushIn(next);
                if (next.GetBelow<MeshRenderer>().SharedMaterial == Assets.Load<Material>("DressingRoom/ButtonLit"))
                {
                    right.Add(next);
                    // A key that was wrong at this place may be right at the next one, so all the
                    // others are open to trial again.
                    wrong.Clear();
                }
                else
                {
                    wrong.Add(next);
                    // The wrong key undid the start of the code, so that is entered again before
                    // the next try. With A and B known and C wrong, A and B are pushed here and
                    // then D is tried.
                    right.ForEach(world.PushIn);
                }
            }
        }
    }

    /// <summary>A pointer's hand lays it down straight, and would always win.</summary>
    [Fact]
    public void TheDieRollsHoweverItIsPutDown()
    {
        world.GoTo("DressingRoom/InMyDressingRoom");
        var die = One<D20Controller>().Transform;
        float level = die.Position.y;
        var tops = new HashSet<Vector3Int>();
        for (int seed = 0; seed < 6; seed++)
        {
            // A fixed seed for each throw makes the six results repeatable.
            SharedRandom.Seed(seed);
            world.Take(die.Get<D20Controller>());
            world.HoldButton(false); // it stays in the hand until the next click
            world.HoldButton(true);
            world.HoldButton(false);
            world.Run(3f);
            Assert.Equal(level, die.Position.y, 0.02f); // still on the dresser
            // World up, seen from the die, tells which side is on top. Doubling and rounding make
            // slight tilts equal: (0.02, 0.99, 0.01) becomes (0, 2, 0).
            tops.Add(Vector3Int.Round(2f * (die.Rotation.Inverse * Vector3.Up)));
        }
        // Six throws can't give more than six sides; fewer than three would mean that the die
        // hardly rolls.
        Assert.InRange(tops.Count, 3, 6);
    }

    [Fact]
    public void ShirtsToysAndTheNapClockDoWhatTheySay()
    {
        world.GoTo("DressingRoom/InMyDressingRoom");
        world.PointAt(One<ShirtChooserController>().Transform.Find("Garden/Shirt").Position, 150); // a step away
        world.HoldButton(true);
        world.HoldButton(false);
        world.Run(1f);
        Assert.True(Avatar.CustomizationData.Wears(Assets.Load<AvatarPartData>("Player/Dungarees")));

        var die = One<D20Controller>();
        Assert.InRange(die.Get<PickupableItem>().Rigidbody.Velocity.Length, 0f, 0.01f); // it has found a side to lie on
        Rig.Hands[1].InteractionHandController.GrabGrabbable(die.Get<PickupableItem>());
        die.SceneObject.SetActive(false); // as on the way to another place: it doesn't roll then
        die.SceneObject.SetActive(true);

        var bot = One<ToyBotController>();
        bot.PlayRandomVoiceClip();
        world.Step(2);
        Assert.True(bot.Transform.Find("Voice").Get<AudioSourceHelper>().IsPlaying);

        // The planets go round with the globe, and stay level.
        var (planets, globe) = (One<PrototypeFollowGrabbableRotation>().Transform, One<GlobeSpinner>().Transform.Parent.Find("Ball"));
        Assert.Equal(1f, planets.Up.y, 0.001f);
        var before = planets.Forward;
        globe.Rotate(new Vector3(0f, 90f, 0f));
        world.Step(4);
        // The globe was turned by 90 degrees about the vertical. Both numbers are rounded, so that
        // the turn and the upright axis can be compared exactly as a pair.
        Assert.Equal((90f, 1f), (MathF.Round(Vector3.Angle(before, planets.Forward)), MathF.Round(planets.Up.y, 2)));

        world.GoTo("GuestRoom/InMyBed");
        var clock = One<AlarmClockController>().Transform;
        string Words() => clock.Find("Words").Get<Engine.Text>().Value;
        Assert.StartsWith("Good Day", Words());
        // A cookie over the clock starts a nap of thirty seconds. It reads 0:30 four steps later,
        // and half a second past its end the bell has the ringing clip.
        Put(All("Cookie")[0], clock.Find("Above").Position);
        world.Step(4);
        Assert.Equal("0:30 Remaining", Words());
        world.Run(30.5f);
        Assert.True(clock.Find("Bell").Get<AudioSourceHelper>().Clip == Assets.Load<SoundClip>("Sounds/nap_rings"));
    }

    [Fact]
    public void AClickOnTheNapClocksButtonPressesItAndBesideItTakesTheClock()
    {
        world.GoTo("GuestRoom/InMyBed");
        var clock = One<AlarmClockController>().Transform;
        var place = clock.Position;
        foreach (string mode in (string[])["Mode: Sleep", "Mode: Awake"])
        {
            world.Click(clock.ToWorldPoint(new(0f, 0.112f, 0f)));
            world.Run(0.9f);
            Assert.Equal(mode, clock.Find("Mode").Get<Engine.Text>().Value);
            // The clock may have moved by 5 millimetres at most if a unit is a metre, so the click
            // pressed the button and didn't lift or shove the clock.
            Assert.InRange(Vector3.Distance(place, clock.Position), 0f, 0.005f);
        }
        world.Take(clock.Get<PickupableItem>());
        Assert.True(clock.Get<PickupableItem>().IsCurrInHand);
    }

    [Fact]
    public void TheFaceCabinetShowsOneThingAfterTheOther()
    {
        world.GoTo("DressingRoom/InMyDressingRoom");
        var cabinet = One<CustomizerSelector>().Transform;
        // A part counts as shown only if everything above it is active, too.
        bool Shows(string part) => cabinet.Find(part).SceneObject.ActiveInHierarchy;
        Assert.True(Shows("Skin"));
        Assert.False(Shows("Eyes") || Shows("Chooser") || Shows("Board"));

        Complete("SkinTurned", "EyesTurned");
        // The goals were completed by code, so the cabinet is told to catch up with them.
        One<CustomizerSelector>().RefreshAnimation(instant: false);
        world.Run(0.5f);
        Assert.True(Shows("Eyes") && Shows("Chooser"));

        Avatar.SetHairFlipped(true, saveChange: true); // yesterday
        var chooser = cabinet.Find("Chooser/Knob").Get<GrabbableSlider>();
        // Events are let through, so the cabinet hears of the move as if a hand had made it.
        chooser.SetSnapIndex(1, suppressEvents: false);
        world.Run(0.5f);
        Assert.True(Shows("Board") && Shows("Color") && Shows("Flip"));
        Assert.False(Shows("Skin") || Shows("Color2"));
        Assert.All(cabinet.Find("Color/Dial/Ring").Children.ToArray(), static bead => Assert.Equal(1f, bead.LocalScale.x, 0.01f));
        var grid = One<CustomizerDisplayGrid>();
        var scroll = cabinet.Find("Scroll/Knob").Get<GrabbableSlider>();
        // The knob travels by itself: it is half way after the half second above and at its end
        // after 1.5 more. Changing either wait breaks these checks.
        Assert.Equal(0.5f, scroll.NormalizedAxisValue, 0.05f);
        world.Run(1.5f);
        Assert.Equal(1f, scroll.NormalizedAxisValue, 0.01f); // it has shown that there is more
        scroll.SetNormalizedAxisValue(0f);
        // With the knob at 0 the list is at its end, so this point lies on the last part. Indices
        // start at 0, hence the count minus one.
        Assert.Equal(grid.GetTotalNumParts() - 1, grid.GetHoveredPart(grid.Transform.ToWorldPoint(new Vector3(0.01f, -0.25f, 0f))));
        grid.SetSelectedPartNum(6);
        world.Run(0.5f);
        Assert.True(Avatar.CustomizationData.Wears(Assets.Load<AvatarPartData>("Player/CrestHair")));
        Assert.True(Shows("Color2")); // a crest may have a colour of its own
        Assert.True(Avatar.GetHairFlipped()); // the lever was found as it was left
        cabinet.Find("Flip/Lever").Get<GrabbableHinge>().SetSnapIndex(1, suppressEvents: false);
        Assert.False(Avatar.GetHairFlipped());

        chooser.SetSnapIndex(2, suppressEvents: false);
        world.Run(0.5f);
        // The other choice puts its own parts, four of them, in the same grid, and the controls
        // that only hair needs must go.
        Assert.Equal(4, grid.GetTotalNumParts());
        Assert.False(Shows("Flip") || Shows("Color2"));
    }

    [Fact]
    public void ABareFingerChoosesTheHaircutThatItTouches()
    {
        world.GoTo("DressingRoom/InMyDressingRoom");
        Complete("SkinTurned", "EyesTurned");
        One<CustomizerSelector>().RefreshAnimation(instant: false);
        world.Run(0.5f);
        One<CustomizerSelector>().Transform.Find("Chooser/Knob").Get<GrabbableSlider>().SetSnapIndex(1, suppressEvents: false);
        world.Run(1f);
        var grid = One<CustomizerDisplayGrid>();
        var cell = grid.Transform.ToWorldPoint(new Vector3(0.3f, -0.06f, -0.03f));

        var hand = Rig.Origin.ToLocalPoint(cell);
        for (int i = 0; i < 3; i++) // nearer each time: the hand is led by its wrist
        {
            // Invariant formatting writes a decimal point in any culture; a decimal comma would
            // upset the list of coordinates.
            Play(FormattableString.Invariant($"0: {{ right: {{ fingers: 0 at: [{hand.x} {hand.y} {hand.z}] }} }}"));
            world.Run(0.3f);
            // Moves the wrist by the gap between cell and fingertip, both in the rig's space. If
            // the tip is 0.15 ahead of a wrist placed on the cell, the next round puts the wrist
            // 0.15 further back.
            hand += Rig.Origin.ToLocalPoint(cell)
                - Rig.Origin.ToLocalPoint(
                    Hands.GetFingerTipPose(HandSide.Right, HandFinger.Index, ProcessingStage.Final, HandCoordinateSpace.World).Position);
        }
        Assert.Equal(2, grid.SelectedPartNum);
        Assert.True(Avatar.CustomizationData.Wears(grid.Parts[2]));
    }

    [Fact]
    public void ABareHandTurnsTheColoursOfTheSkin()
    {
        world.GoTo("DressingRoom/InMyDressingRoom");
        var skin = Avatar.CustomizationData.SkinColorPalette;
        var knob = Rig.Origin.ToLocalPoint(One<CustomizerSelector>().Transform.Find("Skin/Dial/Knob").Position);
        var ahead = Rig.Origin.ToLocalDirection(One<CustomizerSelector>().Transform.Forward);
        // The cabinet's heading about the vertical, in degrees: 0 when it faces along z, 90 when
        // it faces along x.
        float turn = MathF.Atan2(ahead.x, ahead.z) * Maths.ToDegrees;
        // The hand stays 0.09 short of the knob, so that its fingers, not its wrist, are there
        // when they close.
        var hand = knob - (ahead * 0.09f);
        // The hand starts open, closes from 40 on and rolls by 80 degrees from 70 to 130. The grip
        // has to be finished before the roll begins, and the 140 steps outlast both.
        Play(FormattableString.Invariant($$"""
            0:  { right: { fingers: 0 at: [{{hand.x}} {{hand.y}} {{hand.z}}] turn: [0 {{turn}} 0] } }
            40: { right: { fingers: .9 in: 12 } }
            70: { right: { turn: [0 {{turn}} 80] in: 60 } }
            """));
        world.Step(140);
        Assert.Equal("Knob", Rig.Hands[1].InteractionHandController.CurrGrabbedItem?.Name);
        Assert.NotEqual(skin, Avatar.CustomizationData.SkinColorPalette);
    }

    [Fact]
    public void TheMouseTurnsTheColoursOfSkinAndEyes()
    {
        world.GoTo("DressingRoom/InMyDressingRoom");
        var cabinet = One<CustomizerSelector>().Transform;
        var look = Avatar.CustomizationData;
        var (skin, eyes) = (look.SkinColorPalette, look.VisorColorPalette);
        var told = new List<string>();
        // Subscribed before the first dial is touched, so that no event of the turning is missed.
        WorldEventsManager.Instance.OnEventOccurred += told.Add;
        foreach (string dial in (string[])["Skin", "Eyes"]) // the second one comes out once the first has been turned
        {
            world.Take(cabinet.Find($"{dial}/Dial/Knob"));
            world.PushMouse(new(10f, 0f), frames: 40);
            world.HoldButton(false);
            // The wait also lets the next dial come out before the loop reaches for it.
            world.Run(1f);
        }
        Assert.NotEqual(skin, look.SkinColorPalette);
        Assert.NotEqual(eyes, look.VisorColorPalette);
        Assert.Equal(look.VisorColorPalette, look.GlassesColorPalette); // frames go with the eyes
        Assert.Contains("AMOUNT_CHANGE:Customizer", told);
    }

    [Fact]
    public void OneTurnOfADialGivesANewGuestAnotherColour()
    {
        world.GoTo("DressingRoom/InMyDressingRoom");
        var look = Avatar.CustomizationData;
        var (skin, eyes) = (look.SkinColorPalette, look.VisorColorPalette);
        foreach (string dial in (string[])["Skin", "Eyes"])
        {
            // Only a click, with no mouse movement: that alone must count as a turn and change the
            // palette.
            world.Click(One<CustomizerSelector>().Transform.Find($"{dial}/Dial/Knob"));
            world.Run(1f);
        }
        Assert.True(One<CustomizerSkinVisor>().HasChangedSkin && One<CustomizerSkinVisor>().HasChangedVisor);
        Assert.NotEqual(skin, look.SkinColorPalette);
        Assert.NotEqual(eyes, look.VisorColorPalette);
    }

    [Fact]
    public void WhoBendsToADrawerBitesNothingOnTheWay()
    {
        world.GoTo("GuestRoom/InMyRoom");
        var drawer = One<CaptionDrawerController>().Get<GrabbableSlider>();
        world.PointAt(drawer.Transform.ToWorldPoint(new(0f, 0.07f, 0.04f)), 110);
        world.HoldButton(true);
        world.Step(60);
        var cake = All("WelcomeCake").Single();
        // The button is still down and the drawer in the hand while the cake is put just under the
        // mouth, where a bite would be likeliest.
        Put(cake, Rig.Head.Mouth.Position + (Vector3.Down * 0.05f));
        world.Step(5);
        Assert.Equal(0, cake.Get<EdibleItem>().NumberOfBitesTaken);
    }
}
