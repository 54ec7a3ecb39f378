/*
 * Follows things in the guest's hands through teleports, changes of scene and the end of a day.
 * Each must turn up once, with what lay in it, and either in sight and upright or where it was
 * taken. Tests of the next day share one save slot between two worlds: the first is opened for day
 * 0, has something taken and is saved and disposed, then the second is opened for day 1 and
 * searched. Some write this as two using blocks, others as a loop over the day, where variables
 * outside the loop carry positions into the second pass. Dispose deletes the save after each case.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Common;

/// <summary>Whoever goes elsewhere has there what the hand held here, with all that lay in it, and has it once.</summary>
public sealed class HeldContentsTests : IDisposable
{
    private const int Slot = 8;

    public void Dispose() => SaveLoadHelper.DeleteSaveState(Slot);

    /// <summary>
    /// Goes by the name of the item's data, not of its object, so renamed copies count too and
    /// items without data do not. Inactive things are included, since a hidden second copy would be
    /// a fault as well, while doomed ones are left out.
    /// </summary>
    private static PickupableItem[] FindAll(string kind) =>
        [.. World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true).Where(i => !i.SceneObject.IsDoomed && i.WorldItem.Data?.Name == kind)];

    [Fact]
    public void EggsStayInTheirBowl()
    {
        using (var world = SavedGame.Open("Geyser", Slot, day: 0, seconds: 2f))
        {
            // Counts the eggs of the whole scene before the bowl is taken, so that one doubled or
            // lost on the way shows when the guest comes back.
            int eggs = FindAll("Egg").Length;
            world.Take(FindNearest("Bowl"));
            world.Run(1f);
            Assert.Equal(2, CountEggsIn(Held()));
            world.Travel("Geyser/AtThePumps");
            world.Run(2f);
            Assert.Equal(2, CountEggsIn(Held()));
            world.TravelTo("Beach");
            Assert.Equal(2, CountEggsIn(Held()));
            world.TravelTo("Geyser");
            // The two eggs in the hand must not lie at their old place as well: the total has to
            // be what it was at the start.
            Assert.Equal((2, eggs), (CountEggsIn(Held()), FindAll("Egg").Length));
            world.TravelTo("Beach");
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open("Beach", Slot, day: 1, seconds: 3f))
        {
            Assert.Equal(2, FindAll("Egg").Length);
            // Other bowls may stand about, but exactly one may have two eggs.
            Assert.Single(FindAll("Bowl"), static b => CountEggsIn(b) == 2);
        }

        static PickupableItem Held() => Rig.Hands[1].InteractionHandController.CurrGrabbedItem as PickupableItem;
    }

    /// <summary>
    /// An egg is in the bowl if it is less than 0.15 from the bowl's position in any direction;
    /// neither contact nor parent is asked for.
    /// </summary>
    private static int CountEggsIn(PickupableItem bowl) => FindAll("Egg").Count(e => Vector3.Distance(e.Transform.Position, bowl.Transform.Position) < 0.15f);

    [Theory] // frames from setting out
    [InlineData(18)]
    [InlineData(30)]
    public void WhoLetsGoInTheDarkFindsItOnArrival(int frames)
    {
        using var world = new TestWorld();
        Resort.Open("Resort/AtTheTable");
        world.Run(2f);
        world.Take(FindNearest("Mug"));
        Assert.NotNull(TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("Resort/ToTheBeach"), instant: false));
        world.Step(frames);
        // Makes sure of the premise: after either number of frames the screen must be at least
        // partly dark when the button is let go.
        Assert.NotEqual(0f, Rig.ScreenFader.CurrentAlpha);
        world.HoldButton(false);
        // Both must hold, as the resort can be open while the group left behind is still the
        // current one.
        world.RunUntil(static () => Resort.IsOpen && MultiSceneController.Instance.CurrentSceneGroup.Name == "Beach");
        world.Run(3f);

        Assert.Null(Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        // The scene and the object's own name are asked for too, so other mugs of the same kind do
        // not count.
        var mug = Assert.Single(FindAll("Mug"), static m => m.SceneObject.Scene.Name == "Beach" && m.Name == "Mug");
        var seen = Rig.CameraTransform.ToLocalPoint(mug.Transform.Position);
        // In the camera's space z points ahead, so a thing 1 ahead may be up to 0.6 above or below
        // and 1 to either side. Both bounds fail for anything behind the eyes, as z is negative
        // there. An Up.y above 0.9 allows a tilt of about 25 degrees.
        Assert.True(MathF.Abs(seen.y) < 0.6f * seen.z && MathF.Abs(seen.x) < seen.z && mug.Transform.Up.y > 0.9f, $"It is at {seen}");
    }

    /// <summary>A balloon, a gondola or the island's map leads through no gate.</summary>
    [Fact]
    public void WhatWasPutDownStaysWhenTheGuestIsTakenElsewhere()
    {
        using var world = new TestWorld();
        Resort.Open("Resort/AtTheTable");
        world.Run(1f);
        world.TravelTo("Beach");
        world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Resort/AtTheTable")); // from now on it is a short way
        world.Take(FindNearest("Mug"));
        world.PointAt(Rig.CameraTransform.ToWorldPoint(new(-0.5f, -0.5f, 0.9f)), 20);
        world.HoldButton(false);
        world.TravelTo("Beach");
        // The mug was let go before the trip, so it must not follow as something still held would.
        Assert.DoesNotContain(FindAll("Mug"), static m => m.Name == "Mug" && m.SceneObject.Scene.Name == "Beach");
    }

    [Theory] // frames after arrival, with an unmoved mouse
    [InlineData(30)]
    [InlineData(100)]
    public void WhoLetsGoOnArrivalBreaksNothing(int frames)
    {
        using var world = SavedGame.Open("Geyser", Slot, day: 0, seconds: 2f);
        int eggs = FindAll("Egg").Length;
        var bowl = FindNearest("Bowl");
        world.Take(bowl);
        world.Run(1f);
        Resort.GoTo("AtThePumps");
        world.Step(frames);
        world.HoldButton(false);
        world.Run(3f);
        // The bowl is the very object found before the trip, not one searched for anew, so it must
        // have come through the teleport itself. The total shows that no egg was doubled.
        Assert.Equal((false, 2, eggs), (bowl.IsCurrInHand, CountEggsIn(bowl), FindAll("Egg").Length));
    }

    [Fact]
    public void ABowlDoesNotSlideOffABucketsRim()
    {
        using var world = new TestWorld();
        Resort.Open("Resort/AtTheTable");
        world.Run(1f);
        var (bowl, eyes) = (FindNearest("Bowl").PhysicsItem, Rig.CameraTransform);
        // Grips the bowl by the edge nearest to the guest: from its middle, level towards the
        // eyes, by half its depth. With extents.z at 0.1 the point is 0.1 nearer than the middle.
        world.PointAt(bowl.Middle + (MathUtils.SetY(eyes.Position - bowl.Middle, 0f).Normalized * bowl.LocalBounds.extents.z), 110);
        world.HoldButton(true);
        world.Run(0.5f);
        world.TravelTo("Beach");
        world.PointAt(FindNearest("Bucket").Transform.Position + (0.05f * eyes.Right), 200); // past its side
        world.HoldButton(false);
        world.Run(3f);
        // The bowl is searched for anew after the trip and known by its load: exactly one must
        // carry four things, so none may have fallen out.
        bowl = Assert.Single(FindAll("Bowl"), static b => b.PhysicsItem.FindLoad().Count() == 4).PhysicsItem;
        // An Up.y of 0.95 is a tilt of about 18 degrees; a bowl hanging over the rim would lean
        // further.
        Assert.InRange(bowl.Transform.Up.y, 0.95f, 1f);
    }

    [Theory] // where, with what, and whether the guest is on the way to the beach by then
    [InlineData("Resort/AtTheTable", "Carafe", "dark")]
    [InlineData("Resort/AtTheTable", "Carafe", "asleep")]
    [InlineData("Beach", "StrawHat", "")]
    public void WhoQuitsWithFullHandsSeesItTheNextDay(string place, string thing, string way)
    {
        using (var world = SavedGame.Open("Resort/AtTheTable", Slot, day: 0, seconds: 2f))
        {
            world.Take(FindNearest(thing));
            if (way == "") world.TravelTo(place);
            else
            {
                var teleports = TeleportManager.Instance;
                Assert.NotNull(teleports.Teleport(Assets.Load<TeleportZoneData>("Resort/ToTheBeach"), instant: false));
                // For "dark" this ends once the zone on the way is the current one. For "asleep"
                // it goes on until the object of the latest stay is inactive as well. Either way
                // the save falls into the middle of the trip.
                world.RunUntil(() => teleports.CurrentZone.Name == "ToTheBeach" && (way == "dark" || !teleports.LatestStay.SceneObject.ActiveInHierarchy));
            }
            SavedGame.Save(Slot);
        }
        // For a trip that was not finished, place is where the guest set out, so that is where the
        // thing must be seen.
        using (var world = SavedGame.Open(place, Slot, day: 1, seconds: 3f))
        {
            // Things below a Bot in the hierarchy are left out, as they are not what the guest
            // held.
            var found = Assert.Single(FindAll(thing), i => i.Name == thing && i.GetAbove<Bot>() is null);
            var (eyes, middle) = (Rig.CameraTransform, found.PhysicsItem.Middle);
            var seen = eyes.ToLocalPoint(middle);
            Assert.True(MathF.Abs(seen.y) < 0.6f * seen.z && MathF.Abs(seen.x) < seen.z && found.Transform.Up.y > 0.9f, $"It is at {seen}");
            foreach (float aside in (float[])[-0.7f, 0f, 0.7f])
            {
                // Aims at the middle and at 0.7 of half the width to either side, so with
                // extents.x at 0.1 at -0.07, 0 and 0.07. The first thing each ray meets must be
                // the item's own body; thus something standing before just one side of it fails
                // too.
                var spot = middle + (eyes.Right * aside * found.PhysicsItem.LocalBounds.extents.x);
                Assert.True(Physics.Raycast(eyes.Position, (spot - eyes.Position).Normalized, out var hit, 4f, ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger")));
                Assert.Equal(found.Rigidbody, hit.Body);
            }
        }
    }

    [Fact]
    public void WhatWasCaughtInTheAirLiesOnTheTableTheNextDay()
    {
        float onTable;
        using (var world = SavedGame.Open("Resort/AtTheTable", Slot, day: 0, seconds: 2f))
        {
            var carafe = FindNearest("Carafe");
            // Noted before the carafe is lifted, as this is the height at which it must be the
            // next day.
            onTable = carafe.Transform.Position.y;
            (carafe.Rigidbody.IsKinematic, carafe.Rigidbody.Position) = (true, carafe.Transform.Position + (0.07f * Vector3.Up));
            // The carafe is kinematic and does not fall, so it is still 0.07 above the table when
            // it is taken.
            world.Step(5);
            world.Take(carafe);
            Assert.True(carafe.IsCurrInHand);
            SavedGame.Save(Slot);
        }
        // At most 0.02 above its old height is allowed, so a carafe put back where it was caught,
        // 0.07 up, would fail.
        using (SavedGame.Open("Resort/AtTheTable", Slot, day: 1, seconds: 3f)) Assert.InRange(FindNearest("Carafe").Transform.Position.y - onTable, -0.01f, 0.02f);
    }

    /// <summary>On a table where there is one: neither at the feet, nor behind what stands there, nor both in one place.</summary>
    [Theory] // where, and with how many full hands
    [InlineData("Summit", "Summit/OnTheSkis", 1)]
    [InlineData("Beach", "Beach/OnTheSurfboard", 1)]
    [InlineData("Beach", "Beach/AtTheStones", 2)]
    [InlineData("Geyser", "Geyser/AtTheLava", 1)]
    public void WhatWasInTheHandsIsWithinReachTheNextDay(string scene, string zone, int number)
    {
        using (var world = SavedGame.Open(scene, Slot, day: 0, seconds: 1f))
        {
            world.GoTo(zone);
            // Counts from the end: 1 gives the last hand alone, 2 the last two.
            foreach (var hand in Rig.Hands[^number..])
            {
                var held = hand.InteractionHandController;
                // The copy is made at the grab point, so it is in the hand from the start and need
                // not be fetched.
                held.GrabGrabbable(Assets.Load<PickupableItem>("Items/Carafe").Copy(held.GetGrabPointPos(), Rig.Origin.Rotation));
            }
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open(scene, Slot, day: 1, seconds: 1f))
        {
            world.GoTo(zone);
            world.Run(2f);
            var eyes = Rig.CameraTransform;
            // Carafes that belong to the scene and stand further off do not count, but a brought
            // one that ended up beyond 2.5 is missing from the number and fails the test.
            PhysicsItem[] carafes = [.. FindAll("Carafe").Select(static c => c.PhysicsItem).Where(c => Vector3.Distance(c.Middle, eyes.Position) < 2.5f)];
            Assert.Equal(number, carafes.Length);
            Assert.All(carafes, c =>
            {
                var seen = eyes.ToLocalPoint(c.Middle);
                Assert.True(seen.z > 0.5f && MathF.Abs(seen.y) < 0.6f * seen.z && MathF.Abs(seen.x) < seen.z && seen.Length < 1.6f && c.Transform.Up.y > 0.9f, $"It is at {seen}");
                Assert.True(Physics.Raycast(eyes.Position, (c.Middle - eyes.Position).Normalized, out var hit, 4f, ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger")));
                // With two carafes one may stand before the other, so the ray may meet either;
                // anything else in the way fails.
                Assert.Contains(carafes, other => other.PrimaryRigidbody == hit.Body);
            });
        }
    }

    /// <summary>Neither behind the wall, nor beyond what keeps the guest from it, as the rail of a boat.</summary>
    [Theory]
    [InlineData("Summit", "OnTheWall", "Mug")]
    [InlineData("DiveSite", "OnTheBoat", "CaptainHat")]
    [InlineData("Geyser", "AtTheWaterfall", "CaptainHat")]
    [InlineData("Beach", "AtTheDolphins", "Mug")]
    [InlineData("Beach", "ByTheCastle", "CaptainHat")]
    public void WhatWasInTheHandCanBeTakenTheNextDay(string scene, string zone, string thing)
    {
        const string Name = "Brought";
        using (var world = SavedGame.Open(scene, Slot, day: 0, seconds: 1f))
        {
            world.GoTo(FindZone());
            var held = Rig.Hands[1].InteractionHandController;
            var brought = Assets.Load<PickupableItem>($"Items/{thing}").Copy(held.GetGrabPointPos(), Rig.Origin.Rotation);
            // The scene may have things of the same kind, so the name tells this one apart, on the
            // next day too.
            brought.Name = Name;
            held.GrabGrabbable(brought);
            SavedGame.Save(Slot);
        }
        using (var world = SavedGame.Open(scene, Slot, day: 1, seconds: 1f))
        {
            world.GoTo(FindZone());
            world.Run(2f);
            // It is not enough that the thing exists: it has to come into the hand by the same
            // Take that fetches things elsewhere in these tests.
            world.Take(Assert.Single(FindAll(thing), static i => i.Name == Name));
            Assert.Equal(Name, Rig.Hands[1].InteractionHandController.CurrGrabbedItem.Name);
        }

        // Searches the world that is current, so each half calls it for itself. Inactive zones are
        // included, and the name is without its scene.
        TeleportZoneData FindZone() => World.Current.Scenes.FindAll<TeleportZone>(includeInactive: true).First(z => z.Name == zone).TeleportZoneData;
    }

    /// <summary>Through some pictures a hand reaches, but nobody sees what lies behind them.</summary>
    [Theory]
    [InlineData("Beach", "AtTheCrabBoard", "Mug", "Figure")]
    [InlineData("Beach", "AtTheSandTable", "CaptainHat", "Gallows")]
    [InlineData("Geyser", "AtTheMachine", "CaptainHat", "Lid")]
    public void WhatWasInTheHandIsNotHiddenTheNextDay(string scene, string zone, string thing, string before)
    {
        using var world = new TestWorld();
        Resort.Open(scene);
        world.GoTo($"{scene}/{zone}");
        world.Run(1f);
        var hand = Rig.Hands[1].InteractionHandController;
        hand.GrabGrabbable(Assets.Load<PickupableItem>($"Items/{thing}").Copy(hand.GetGrabPointPos(), Rig.Origin.Rotation));
        world.Step(2);
        // Asks for the place where the held thing would be left, without saving or loading. Value
        // throws if there is none, so a place must be found.
        var (place, _) = Rig.Get<DesktopPlayer>().FindPlaceToLeave(hand).Value;
        Assert.All(World.Current.Scenes.FindAll<MeshRenderer>().Where(p => p.Name == before), picture =>
        {
            // The mesh is tested in the picture's own space, so both ends of the line of sight are
            // brought there first.
            var (eye, there) = (picture.Transform.ToLocalPoint(Rig.CameraTransform.Position), picture.Transform.ToLocalPoint(place));
            // The picture may be met beyond the place, but not between the eye and it.
            Assert.False(picture.Mesh.IsMetBy(new Ray(eye, there - eye), out float distance) && distance < Vector3.Distance(eye, there));
        });
    }

    /// <summary>It rises to the hand as soon as that has let go.</summary>
    [Fact]
    public void WhatWasLaidOnTheFireplaceAndTakenAgainIsThereTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Forest", Slot, day, seconds: 0.5f);
            world.GoTo("Forest/AtTheFire");
            world.Run(2f);
            if (day > 0)
            {
                var lies = Rig.Origin.ToLocalPoint(Find<CameraPicture>().Transform.Position);
                // Measured from the rig's origin: nearly straight ahead, 0.4 to 0.45 high and 0.9
                // to 1.2 away. The second pass ends after this check, so nothing is taken or saved
                // again.
                Assert.True(MathF.Abs(lies.x) < 0.1f && lies.y is > 0.4f and < 0.45f && lies.z is > 0.9f and < 1.2f, $"It is at {lies}");
                continue;
            }
            var hand = Rig.Hands[1].InteractionHandController;
            var photo = Assets.Load<PickupableItem>("Photos/CameraPicture").Copy(hand.GetGrabPointPos(), Quaternion.Identity);
            // The photo comes into the hand by a call and not by a click, so the button is
            // reported as down to match.
            Input.Mouse.Report(MouseControl.Left, true);
            hand.GrabGrabbable(photo);
            world.Run(1f);
            world.PutOn(Rig.Head.Transform.ToWorldPoint(new(0f, -0.5f, 1.2f)));
            world.Run(2f);
            world.Take(photo);
            // At the save the photo is held nearer and higher than where it lay, so finding it at
            // the hand's place the next day would not pass.
            world.PointAt(Rig.Head.Transform.ToWorldPoint(new(0f, -0.2f, 0.7f)), 30);
            world.Run(1f);
            SavedGame.Save(Slot);
        }
    }

    [Theory] // where the guest goes with it before that
    [InlineData("")]
    [InlineData("Forest/AtTheFire")]
    public void WhoQuitsWithTheFishingRodFindsItOnItsFork(string elsewhere)
    {
        Vector3 place;
        using (var world = SavedGame.Open("Forest/AtTheRiver", Slot, day: 0, seconds: 2f))
        {
            var rod = Find<GrabberTool>().Get<PickupableItem>();
            // Noted before the rod is taken; the mouse then moves the hand, so the rod is
            // elsewhere when the game is saved.
            place = rod.Transform.Position;
            world.Take(rod);
            world.PushMouse(new(6f, 4f), 30);
            if (elsewhere != "")
            {
                world.GoTo(elsewhere);
                // The guest returns before the save, so it is made near the fork, though the rod
                // has been away from it.
                world.GoTo("Forest/AtTheRiver");
            }
            SavedGame.Save(Slot);
        }
        using (SavedGame.Open("Forest/AtTheRiver", Slot, day: 1, seconds: 3f))
            Assert.InRange(Vector3.Distance(place, Find<GrabberTool>().Transform.Position), 0f, 0.05f);
    }

    [Theory]
    [InlineData("Stage/InTheFrontRow", "Hippo", "Crocodile")] // both hands are led together
    [InlineData("Stage/InTheFrontRow", "Crocodile", "Hippo")] // taken with the wrong hand, and out of that by the other
    [InlineData("Resort/AtTheTable", "Sandwich", "Plate")] // one hand is still over the place of both
    public void WhatWasInBothHandsIsWhereItWasTakenTheNextDay(string place, string first, string second)
    {
        // Lives outside the loop, since the first pass fills it and the second compares with it.
        var before = new Vector3[2];
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 0.5f);
            world.GoTo(place);
            world.Run(2f);
            var taken = day == 0 ? FindNearest(first) : FindNearest(first, before[0]);
            // On the first day the second thing is the one nearest to the first. On the next day
            // both are searched for around their old places, so a like thing elsewhere is not
            // mistaken for them.
            PickupableItem[] things = [taken, FindNearest(second, day == 0 ? taken.Transform.Position : before[1])];
            if (day == 1)
            {
                Assert.All(things.Zip(before), static t => Assert.InRange(Vector3.Distance(t.First.Transform.Position, t.Second), 0f, 0.03f));
                continue;
            }

            before = Array.ConvertAll(things, static t => t.Transform.Position);
            world.Take(things[0]);
            world.Run(0.7f);
            // Taking the first thing may have brought the second along. Only if it has not is
            // there a right click, after which the button is let go and the second thing is taken
            // by itself.
            if (!things[1].IsCurrInHand)
            {
                Input.Mouse.Report(MouseControl.Right, true);
                world.Step();
                Input.Mouse.Report(MouseControl.Right, false);
                world.HoldButton(false);
                world.Take(things[1]);
                world.Run(0.7f);
            }
            // Both must be in a hand at the save, or the next day would prove nothing about full
            // hands.
            Assert.All(things, static t => Assert.True(t.IsCurrInHand));
            SavedGame.Save(Slot);
        }
    }

    [Theory]
    [InlineData("Resort/AtTheTable", "StrawHat")] // on its stand
    [InlineData("Playground/AtTheBalloons", "PartyPopper")] // across another one
    [InlineData("Playground/OnTheMoon", "Star1")] // in the air
    [InlineData("Playground/OnTheMoon", "Duck")] // over what has it float
    [InlineData("Mountain/AtTheHotTub", "Book")] // a step away
    [InlineData("Mountain/AtTheHotTub", "Duck1")] // on the water
    [InlineData("GamesGarden/AtTheDice", "OtherDie")] // on felt
    [InlineData("Summit/OnTheSkis", "Cookie")] // on a horn's button
    [InlineData("Mountain/AtTheHotTub", "SalmonInIce")] // on the ground, from which it rises to the hand
    [InlineData("Boatyard/AtTheTins", "FloatStick")] // on a cord with another
    [InlineData("Playground/AtTheCards", "Card3")] // partly under another card
    [InlineData("Playground/InTheOrchard", "CastleTower")] // under a roof, which has fallen into its place
    public void WhatWasInTheHandIsWhereItWasTakenTheNextDay(string place, string name)
    {
        // A saved game is opened by its group, not by the scene in the place: Summit/OnTheSkis
        // gives Summit, Boatyard/AtTheTins gives DiveSite, and Playground/AtTheCards gives Resort.
        string scene = place.Split('/')[0], group = scene is "Mountain" or "Summit" ? scene : scene is "Boatyard" ? "DiveSite" : "Resort";
        var (before, holder) = (Vector3.Zero, "");
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open(group, Slot, day, seconds: 0.5f);
            world.GoTo(place);
            world.Run(2f);
            var thing = day == 0 ? FindNearest(name) : FindNearest(name, before);
            // Null if the thing cannot be attached or hangs on nothing.
            string hangsOn = thing.WorldItem.GetPropertyItem<AttachItem>()?.ParentItem?.Name;
            if (day == 0)
            {
                (before, holder) = (thing.Transform.Position, hangsOn);
                world.Take(thing);
                world.Run(0.1f);
                Assert.True(thing.IsCurrInHand);
                SavedGame.Save(Slot);
            }
            else
            {
                // Besides its place, what it hangs on must be the same, so a thing that hung free
                // must not be attached the next day, nor the other way round.
                Assert.Equal(holder, hangsOn);
                Assert.InRange(Vector3.Distance(thing.Transform.Position, before), 0f, 0.03f);
            }
        }
    }

    /// <summary>Who is small, or sits, has chosen so in the options.</summary>
    [Fact]
    public void AHeapIsAsItWasTheNextDayForWhoStandsHigher()
    {
        string[] heap = ["Apple", "Orange", "Banana", "Bowl"];
        Vector3[] before = [];
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 0.5f);
            world.GoTo("Resort/AtTheTable");
            world.Run(2f);
            if (day == 1)
            {
                // All four are checked, though just the orange was taken, as putting it back must
                // not push the others. A place off by the 0.08 of the changed height would be
                // beyond the 0.03 allowed.
                Assert.All(heap.Zip(before), static t => Assert.InRange(Vector3.Distance(FindNearest(t.First, t.Second).Transform.Position, t.Second), 0f, 0.03f));
                continue;
            }
            before = Array.ConvertAll(heap, static n => FindNearest(n).Transform.Position);
            // Comes after the places are noted and before the orange is taken, so the grab and the
            // save are both made at the new height.
            Rig.Get<FloorHeight>().Change(0.08f);
            world.Take(FindNearest("Orange"));
            world.Run(0.7f);
            SavedGame.Save(Slot);
        }
    }

    [Theory]
    [InlineData("GuestRoom/InMyRoom", "Lollipop", 2f)]
    [InlineData("Galley/AtTheBar", "PartyCup", 2f)]
    [InlineData("Square/AtTheSnacks", "Coin", 2f)]
    [InlineData("Square/AtTheSnacks", "Coin", 1.2f)] // the next one is on its way
    [InlineData("Square/AtTheSnacks", "Coin", 0.5f)]
    [InlineData("Square/AtTheSnacks", "Coin", 5f)] // the pile is full again
    [InlineData("Resort/AtTheStove", "Egg", 0.5f)]
    [InlineData("Resort/AtTheStove", "Egg", 5f)]
    [InlineData("Resort/AtTheStove", "Egg", 5f, true)]
    [InlineData("Resort/AtTheStove", "Ham", 5f)]
    [InlineData("Square/AtThePost", "Postcard", 0.2f)] // printed with a photo
    [InlineData("Square/AtThePost", "Postcard", 5f)]
    [InlineData("Playground/InTheOrchard", "TreeApple", 0.5f)] // it can't hang there again
    [InlineData("Playground/InTheOrchard", "TreeApple", 20f)]
    [InlineData("Forest/InTheGlade", "Raspberry", 0.5f)] // the next one grows elsewhere on the bush
    public void WhatWasTakenFromStockIsNotThereOnceMoreTheNextDayUnlessItHasChanged(string place, string name, float seconds, bool isHot = false)
    {
        int before = 0;
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open(place.StartsWith("Forest", StringComparison.Ordinal) ? "Forest" : "Resort", Slot, day, seconds: 0.5f);
            world.GoTo(place);
            world.Run(2f);
            // If 3 were there at first, an unchanged one must leave 3 the next day, as the stock
            // makes up for it. One that was heated is kept besides the stock, which gives 4.
            if (day > 0) Assert.Equal(isHot ? before + 1 : before, Count());
            else
            {
                // Counted before anything is taken, while the stock is still full.
                before = Count();
                var thing = FindNearest(name);
                world.Take(thing);
                if (isHot) thing.Get<TemperatureItem>().ForceSetTemperature(90f);
                world.PointAt(Rig.Head.Transform.ToWorldPoint(new(0f, -0.2f, 0.7f)), 30);
                // The wait decides how far the stock has come in replacing the thing when the game
                // is saved.
                world.Run(seconds);
                SavedGame.Save(Slot);
            }
        }

        // Goes by the object's name and sees active things alone, unlike FindAll above.
        int Count() => World.Current.Scenes.FindAll<PickupableItem>().Count(i => i.Name == name);
    }

    [Fact]
    public void AnAppleThatWasBittenOffItsTreeDoesNotHangInTheAirTheNextDay()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Resort", Slot, day, seconds: 0.5f);
            world.GoTo("Playground/InTheOrchard");
            world.Run(2f);
            if (day == 0)
            {
                world.Take(FindNearest("TreeApple"));
                // Holding the key is what gets the apple bitten; the search for a bitten one the
                // next day relies on it.
                world.HoldKey(Key.Space, 0.9f);
                world.Run(1f);
                SavedGame.Save(Slot);
                continue;
            }
            var bitten = World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "TreeApple" && EdibleItem.IsBitten(i.WorldItem));
            // Something must be within 0.15 below the apple's middle; if it hung in the air where
            // it grew, the ray would meet nothing.
            Assert.True(Physics.Raycast(bitten.PhysicsItem.Middle, Vector3.Down, out _, 0.15f));
        }
    }
}
