/*
 * Plays as somebody with only a mouse and a keyboard and checks what hands, camera, hosts and
 * hints make of it. Tests mostly fill Rig.Hands[1] through Take or world.Take, run a script
 * through Play and compare places, angles or the grabbed item. The numbers in a script are frames
 * counted from its start, and what is still due when Play returns happens during the next Step or
 * Run. Take leaves the left button down, so a thing stays held until a script or HoldButton lets
 * go. Tests about hints run inside AsLearner, which lends them a settings folder of their own.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Interaction;

/// <summary>What a player without a headset meets in the first minutes.</summary>
public sealed class MouseTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each case, so the rows of a theory don't share a world.
    /// </summary>
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Read from the camera at each use, so it moves with the player. A test that needs an earlier
    /// position has to keep it in a local, as ThePlayerDoesNotSwayBeforeWhatIsAlmostInReach does.
    /// </summary>
    private static Vector3 Eyes => Rig.HMDCamera.Transform.Position;

    /// <summary>Points at the nearest thing of a name for more than a second, and closes the hand.</summary>
    private PickupableItem Take(string scene, string name)
    {
        Resort.Open(scene);
        world.Step(90);
        var thing = FindNearest(name);
        // Remembers what stands upright within 2 m before the hand moves. An Up.y above 0.99 is a
        // tilt of less than about 8 degrees; below 0.9, more than about 26 degrees, counts as
        // fallen in the check further down.
        var standing = World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Transform.Up.y > 0.99f && Vector3.Distance(i.Transform.Position, Eyes) < 2f).ToArray();
        // Stops after 109 frames, one before the click is due. What has fallen by then was pushed
        // over by the approaching hand; the click itself comes during the five steps that follow.
        Play($"0: {{ mouse: {{ aim: {name} in: 30 }} }} 110: {{ mouse: {{ left: down }} }}", 109);
        Assert.DoesNotContain(standing, static i => i.Transform.Up.y < 0.9f);
        world.Step(5);
        // Compares the object and not its name, so another thing of the same name in the hand is a
        // failure.
        Assert.Equal(thing, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        return thing;
    }

    [Theory] // The hand takes what is under the pointer, and nothing falls on its way.
    [InlineData("Resort", "Tumbler")]
    [InlineData("Resort", "Carafe")]
    [InlineData("Resort", "Orange")] // out of the bowl
    [InlineData("Galley", "Ketchup")] // beside the mustard
    [InlineData("AtTheBuns", "TomatoSlice")] // past the ketchup
    [InlineData("Square", "TelephotoLens")]
    [InlineData("Square", "CameraTool")] // by its screen
    [InlineData("Geyser/AtTheLava", "Marshmallow")] // out of a bowl seen from the side
    public void TakesWhatThePointerIsOn(string scene, string name) => Take(scene, name);

    [Theory]
    [InlineData("Sandwich")]
    [InlineData("Lemon")]
    [InlineData("Mug")]
    public void WhoWantedToBeTallerStillTakesWhatLiesOnTheTable(string name)
    {
        Resort.Open("Resort");
        // The stored setting and the rig get the same factor, so that both agree on the player's
        // size while the hand reaches down.
        QuillfenVRStorage.Instance.SetPlayspaceScalar(1.25f);
        Rig.ApplyUniformScaling(1.25f);
        world.Step(60);
        var thing = FindNearest(name);
        world.Take(thing);
        world.Run(0.5f);
        Assert.Equal(thing, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Theory]
    [InlineData(5)]
    [InlineData(60)] // too long for a tap, too short for the hand to come to the mouth
    public void AShortPressIsABite(int frames)
    {
        var sandwich = Take("Resort", "Sandwich");
        Input.Keys.Report(Key.Space, true);
        world.Step(frames);
        Input.Keys.Report(Key.Space, false);
        world.Run(1.5f);
        // Exactly one is asked for: the tap of 5 frames must not be missed, and the press of 60
        // must not count twice. The 1.5 seconds before leave time for a second bite to show up.
        Assert.Equal(1, sandwich.WorldItem.GetPropertyItem<EdibleItem>().NumberOfBitesTaken);
    }

    [Theory]
    [InlineData(0f, true)]
    [InlineData(2f, false)] // pixels a frame
    public void WhoLeavesTheMouseAloneIsShownWhatBegins(float push, bool isSeen)
    {
        Resort.Open("Geyser");
        world.Step(60);
        // Lies to the side of the view and above it, at roughly 90 degrees from straight ahead.
        // The angle can only fall below 10 degrees if the view really turns there.
        var place = Eyes + (Rig.HMDCamera.Transform.Right * 5f) + (Vector3.Up * 3f);
        DesktopPlayer.Show(place);
        for (int i = 0; i < 200; i++)
        {
            // The sign changes with each frame, so the moves cancel out: +2 and -2 leave the
            // pointer where it was. The mouse is busy without turning the view by itself, and with
            // a push of 0 it rests.
            Input.Mouse.ReportMove(default, new Vector2(0f, i % 2 == 0 ? push : -push));
            world.Step();
        }
        Assert.Equal(isSeen, Vector3.Angle(Rig.HMDCamera.Transform.Forward, place - Eyes) < 10f);
    }

    [Theory] // what is seen of a thing, also where it is too thin to be solid
    [InlineData("Beach/Bucket", 0.34f)]
    [InlineData("Items/Basket", 0.3f)]
    [InlineData("Boatyard/OilCan", 0.19f)]
    public void AThingIsTakenByWhateverPartOfItIsSeen(string name, float height)
    {
        Resort.Open("OnTheLawn");
        world.Step(30);
        var eyes = Rig.CameraTransform;
        var thing = Assets.Load<PickupableItem>(name).Copy(eyes.ToWorldPoint(new(0f, -0.4f, 0.55f)), Rig.Origin.Rotation);
        // Nothing carries the thing in front of the eyes, so it would fall before the pointer gets
        // there.
        thing.Rigidbody.IsKinematic = true;
        world.PointAt(FarthestPart(thing, height), 50);
        world.HoldButton(true);
        world.Step(40);
        Assert.True(thing.IsCurrInHand);
    }

    /// <summary>The corner of its model that is farthest from its axis, as high as that.</summary>
    private static Vector3 FarthestPart(PickupableItem thing, float height)
    {
        var picture = thing.Get<MeshRenderer>();
        Vector3 found = default;
        // Looks only at corners within 0.01 of the wanted height and compares their distance from
        // the vertical axis, with y set to 0. Among equally distant corners the last one wins. If
        // no corner is at that height, the result is the model's origin.
        foreach (var corner in picture.Mesh.Positions)
            if (MathF.Abs(corner.y - height) < 0.01f && MathUtils.SetY(corner, 0f).Length >= MathUtils.SetY(found, 0f).Length) found = corner;
        // The mesh knows its corners in the model's own space, while the pointer needs a place in
        // the world.
        return picture.Transform.ToWorldPoint(found);
    }

    [Fact]
    public void WhoPointsIntoTheDistanceTakesNothingThatHappensToBeBesideTheHand()
    {
        Resort.Open("InMyBed"); // with the table over the guest's lap
        world.Step(60);
        // Aims 4 m ahead at a height of 1.5 m, well beyond the table, so that only nearness to the
        // hand could bring something into it.
        world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 1.5f, 4f)), 60);
        world.HoldButton(true);
        world.Run(1f);
        Assert.Null(Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Fact]
    public void WhatTheArmIsTooShortForIsTossedThere()
    {
        Resort.Open("InMyBathroom");
        var tub = Find<BathTubController>();
        world.Step(60);
        // The button goes down at frame 110 and stays down while the pointer moves on to the
        // stopper. It comes up at 300, long after that aim has ended at 210, so the hand has had
        // time to stretch as far as it can.
        Play("0: { mouse: { aim: BathBomb in: 60 } } 110: { mouse: { left: down } } 150: { mouse: { aim: Stopper in: 60 } } 300: { mouse: { left: up } }", 400);
        // One bomb near the tub is enough, whichever it is. Height is left out with SetY, because
        // how deep it has sunk doesn't matter.
        Assert.Contains(World.Current.Scenes.FindAll<BathBombController>(), b => MathUtils.SetY(b.Transform.Position - tub.Transform.Position, 0f).Length < 0.55f);
    }

    [Fact]
    public void WhatIsLetGoOverWaterFallsIntoIt()
    {
        Resort.Open("VEROdirav/AtThePool");
        world.Run(seconds: 2);
        var bomb = Find<BathBombController>("SunBathBomb");
        var pool = Find<PoolController>().Transform;
        world.Take(bomb);
        // The aim is above the pool's own origin, so the bomb has some way to fall after it is let
        // go.
        world.PutOn(pool.ToWorldPoint(new(0f, 0.4f, 0f)));
        world.Run(seconds: 0.5f);
        Assert.InRange(MathUtils.SetY(bomb.Transform.Position - pool.Position, 0f).Length, 0f, 0.7f);
    }

    [Fact]
    public void WhoSpinsRoundTakesAlongWhatTheyHold()
    {
        var lemon = Take("Resort", "Lemon");
        Play("0: { mouse: { push: [0 40] in: 20 } }", 60); // off the table
        // Read only after the lemon was lifted, so that a change of view during the lifting
        // doesn't count as part of the turn.
        var before = Rig.HMDCamera.Transform.Forward;
        // The push is a share of the picture's height, so that it doesn't depend on the
        // resolution.
        world.PushMouse(new(Rig.HMDCamera.PixelHeight * 0.1f, 0f), frames: 20);
        world.Step(70); // over what stands on the table
        Assert.InRange(Vector3.Angle(before, Rig.HMDCamera.Transform.Forward), 90f, 180f);
        // The view has turned by at least 90 degrees, so a lemon left behind at the table would be
        // far outside these 50 degrees.
        Assert.InRange(Vector3.Angle(Rig.HMDCamera.Transform.Forward, lemon.Transform.Position - Eyes), 0f, 50f);
    }

    [Fact]
    public void AFullMugStaysUprightOnAJourney()
    {
        var mug = Take("Resort", "Mug");
        Assert.InRange(Vector3.Angle(mug.Transform.Up, Vector3.Up), 0f, 10f);
        world.TravelTo("Beach");
        // Only the name is compared, so the test doesn't demand that it is the same object after
        // the journey.
        Assert.Equal("Mug", Rig.Hands[1].InteractionHandController.CurrGrabbedItem?.Name);
        Assert.InRange(Vector3.Angle(Rig.Hands[1].InteractionHandController.CurrGrabbedItem.Transform.Up, Vector3.Up), 0f, 10f);
    }

    [Fact]
    public void AClickBeforeTheHandIsThereCounts()
    {
        Resort.Open("Resort");
        world.Step(60);
        // The aim takes 20 frames and the click follows 2 frames later, while the hand is still on
        // its way. The remaining frames up to 75 are for its arrival.
        Play("0: { mouse: { aim: Juice in: 20 } } 22: { mouse: { left: down } }", 75);
        Assert.Equal("Juice", Rig.Hands[1].InteractionHandController.CurrGrabbedItem.Name);
    }

    [Fact]
    public void WhatFellIsPickedUpFromTheFloor()
    {
        Resort.Open("Resort/OnTheCourt");
        var disk = Find<PickupableItem>("Disk");
        foreach (float distance in new[] { 0.45f, 0.7f, 1f, 1.8f }) // the last is a few steps away
        {
            // Each round lays the same disk farther away, measured from where the player stands by
            // then.
            disk.Rigidbody.Position = Rig.Origin.ToWorldPoint(new(0f, 0.05f, distance));
            world.Run(0.7f);
            world.PointAt(disk.Transform.Position, 100);
            // Asked before the button goes down: the disk has to be marked as selected while the
            // player can still decide, not only once it is taken.
            Assert.True(disk.InteractableItem.IsSelected, $"Nothing shows that a click would get it from {distance} m");
            world.HoldButton(true);
            world.Step(110);
            Assert.Equal(disk, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
            Assert.InRange(Eyes.y - Rig.Origin.Position.y, 1f, 2f); // the player is up again
            // The disk must leave the hand here, or the next round would move a thing that is
            // still held.
            world.HoldButton(false);
        }
        var banana = Assets.Load<PickupableItem>("Items/Banana").Copy(Rig.Origin.ToWorldPoint(new(0.2f, 0.1f, 1.2f)), Quaternion.Identity);
        world.Run(1f);
        // Aims at the floor, 0.015 m aside and 0.035 m nearer than where the banana was dropped.
        // The pointer passes through the gap of its curve and still has to find it.
        world.PointAt(Rig.Origin.ToWorldPoint(new(0.215f, 0f, 1.165f)), 100); // through its bend
        world.HoldButton(true);
        world.Step(110);
        Assert.Equal(banana, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Fact]
    public void WhoLetsGoBeforeTheHandIsThereStillPutsThingsThere()
    {
        var lemon = Take("Resort", "Lemon");
        var place = Rig.Origin.ToWorldPoint(new(0.25f, 0.76f, 0.85f));
        world.PointAt(place, 14);
        // The release is reported after only 14 frames of pointing, before the hand has arrived.
        // The 100 frames after it let the hand finish its way and put the lemon down.
        Input.Mouse.Report(MouseControl.Left, false);
        world.Step(100);
        Assert.False(lemon.IsCurrInHand);
        Assert.InRange(Vector3.Distance(place, lemon.Transform.Position), 0f, 0.12f); // it rolls
    }

    [Fact]
    public void ThePlayerDoesNotSwayBeforeWhatIsAlmostInReach()
    {
        Resort.Open("Resort");
        var place = Rig.Origin.ToWorldPoint(new(0.2f, 0.8f, 1.5f));
        // 250 frames are for walking and reaching to come to an end; only then is the position of
        // the eyes taken as the measure.
        world.PointAt(place, 250);
        var eyes = Eyes;
        for (int i = 0; i < 10; i++)
        {
            world.PointAt(place, 3);
            // Compares with the one position from before the loop, so slow drift adds up. At 0.002
            // m a round the sixth would be 0.012 m off and fail, though no single step is large.
            Assert.InRange(Vector3.Distance(eyes, Eyes), 0f, 0.01f);
        }
    }

    [Fact]
    public void TheChimesRingSwingsWithThePointerAndNotOverThem()
    {
        Resort.Open("Resort/AtTheChimes");
        world.Step(90);
        // The name alone doesn't suffice to find this ring, so its parent is asked as well.
        var ring = World.Current.Scenes.FindAll<PickupableItem>().First(static i => i.Name == "Ring" && i.Transform.Parent.Name == "Chimes");
        // Measured while the ring still hangs untouched, so that the heights below are compared
        // with its rest and not with what the hand made of it.
        var place = MousePlayer.MiddleOf(ring);
        world.Take(ring);
        // From -0.15 to 0.15 the pointer crosses the middle, so the ring has to pass the chimes
        // and not just hang on one side of them.
        foreach (float aside in (float[])[-0.15f, 0.15f, -0.1f])
        {
            world.PointAt(place + (Rig.Origin.Right * aside), 60);
            // The lower limit fails a ring that sinks, the upper one a ring that is lifted over
            // the chimes to get past.
            Assert.InRange(MousePlayer.MiddleOf(ring).y - place.y, -0.1f, 0.12f);
        }
    }

    [Fact]
    public void ABrushPaintsAndLeavesItsNeighboursAlone()
    {
        Resort.Open("Resort/AtTheHats");
        world.Step(90);
        var neighbour = Find<PickupableItem>("LagoonBrush");
        // Taken before the hand goes for the brush beside it, so a push during the grab counts as
        // well as one on the way back.
        var place = neighbour.Transform.Position;
        PickupableItem[] animals = [Find<PickupableItem>("WoodFish"), Find<PickupableItem>("WoodBird")];
        // The colour of the unpainted fish is the measure for both animals.
        var bare = animals[0].Get<ColorableItem>().CurrentColor;
        world.Take(Find<PickupableItem>("SunBrush"));
        foreach (var animal in animals)
        {
            // The middle is read anew for each of the six aims, so the pointer follows an animal
            // that gives way under the brush.
            for (int i = 0; i < 6; i++) world.PointAt(animal.PhysicsItem.Middle, 10);
            Assert.NotEqual(bare, animal.Get<ColorableItem>().CurrentColor);
        }
        // Brings the brush back to where its neighbour stands, the likeliest moment to knock it
        // over.
        world.PointAt(place, 60);
        Assert.All(animals, static a => Assert.True(a.Transform.Up.y > 0.9f, $"{a.Name} lies on its side"));
        Assert.InRange(Vector3.Distance(place, neighbour.Transform.Position), 0f, 0.02f);
    }

    [Fact]
    public void ABrushThatIsLaidDownPaintsNothingOnItsWay()
    {
        Resort.Open("Resort/AtTheHats");
        world.Step(90);
        var (bird, fish) = (Find<PickupableItem>("WoodBird"), Find<PickupableItem>("WoodFish"));
        var bare = fish.Get<ColorableItem>().CurrentColor;
        world.Take(Find<PickupableItem>("SunBrush"));
        // Slightly above and to the right of the bird's middle, so that the brush touches the bird
        // before it is let go.
        world.PointAt(bird.PhysicsItem.Middle + new Vector3(0f, 0.02f, 0f) + (Rig.Origin.Right * 0.04f), 60);
        world.Step(20);
        world.HoldButton(false); // over the bird nothing can lie: it goes behind the fish
        world.Run(1f);
        // The painted bird proves that the brush had colour on it. Without this check a brush that
        // paints nothing at all would also leave the fish bare.
        Assert.NotEqual(bare, bird.Get<ColorableItem>().CurrentColor);
        Assert.Equal(bare, fish.Get<ColorableItem>().CurrentColor);
    }

    [Fact]
    public void ALiftedBrushStaysAtTheCanvas()
    {
        Resort.Open("Resort/AtTheEasel");
        world.Step(60);
        var brush = Find<PickupableItem>("PaintBrush");
        world.Take(brush);
        world.PointAt(Rig.Origin.ToWorldPoint(new(0f, 1.4f, 0.9f)), 80);
        var place = brush.Transform.Position;
        Play("0: { keys: { Space: down } }", 60);
        // At least 0.03 m shows that Space moved the brush at all; at most 0.12 m keeps it at the
        // canvas instead of bringing it to the eyes.
        Assert.InRange(Vector3.Distance(place, brush.Transform.Position), 0.03f, 0.12f);
    }

    [Fact]
    public void AScoopGoesOntoTheConeUnderThePointer()
    {
        Resort.Open("Overlook/AtTheIceCream");
        world.Step(60);
        var cone = Find<PickupableItem>("IceCone");
        var scoop = Find<PickupableItem>("VanillaScoop");
        world.Take(scoop);
        world.PutOn(cone.PhysicsItem.Middle);
        // Being the scoop's parent item is more than touching: a scoop that merely lies against
        // the cone has none and fails.
        Assert.Equal(cone.Get<AttachItem>(), scoop.Get<AttachItem>().ParentItem);
    }

    /// <summary>
    /// The script decides, not the aim alone: pointed at ThePip, the lemon goes to him, while the
    /// juice with E held down stays in the hand.
    /// </summary>
    [Theory] // thing, what the mouse does with it, where it is then
    [InlineData("Juice", "0: { mouse: { push: [0 60] in: 20 } }", "hand")] // before the host, who would like some
    [InlineData("Lemon", "0: { mouse: { aim: ThePip in: 20 } }", "ThePip")]
    [InlineData("Juice", "0: { mouse: { aim: ThePip in: 20 } keys: { E: down } }", "hand")]
    [InlineData("Lemon", "0: { mouse: { push: [0 300] in: 30 } } 60: { mouse: { push: [0 160] in: 8 } } 66: { mouse: { left: up } }", "ThePip")] // who catches it
    [InlineData("Lemon", "0: { mouse: { aim: ThePip in: 20 } } 125: { mouse: { push: [0 300] in: 8 } } 131: { mouse: { left: up } }", "ThePip")] // who had it before the throw
    [InlineData("StrawHat", "0: { mouse: { push: [-120 20] in: 30 } }", "hand")] // off its stand, sideways
    [InlineData("Mug", "0: { mouse: { push: [0 130] in: 20 } } 40: { mouse: { right: tap } }", "corner")] // the other hand's turn
    public void EndsWhereThePlayerMeans(string name, string script, string end)
    {
        var thing = Take("Resort", name);
        // Read after Take, since aiming at the thing may have turned the view. From here on it may
        // change by 1 degree at most.
        var view = Rig.HMDCamera.Transform.Rotation;
        Play(script, 200);
        var seen = Rig.HMDCamera.Transform.ToLocalPoint(thing.Transform.Position);
        // Asks for a parent first, so a thing that a host or a stand has isn't called dropped. For
        // the rest, the place in the camera's space decides: lower than 0.55 times its depth,
        // about 29 degrees below the middle of the view, is the corner. At a depth of 0.6 the
        // border is at -0.33, so -0.4 is in the corner and -0.2 in the hand.
        string place = thing.Get<AttachItem>() is { HasParent: true } item ? item.ParentItem.Name
            : !thing.IsCurrInHand ? "dropped"
            : seen.y < -0.55f * seen.z ? "corner" : "hand";
        Assert.Equal(end, place);
        Assert.InRange(Quaternion.Angle(view, Rig.HMDCamera.Transform.Rotation), 0f, 1f); // the eyes stay where they are
    }

    [Theory] // what is done before the host, to whom one has walked up, and whether he takes the bottle then
    [InlineData("", false)]
    [InlineData("0: { mouse: { push: [30 10] in: 10 } }", true)]
    [InlineData("0: { mouse: { left: up } }", true)]
    public void AHostTakesWhatIsOfferedAndNotWhatIsOnlyCarriedUpToHim(string script, bool isTaken)
    {
        var bottle = Take("BesideThePalm", "Lemonade");
        world.Run(2f);
        var host = Find<Bot>("ThePip");
        // Aims 0.3 m to the left of the host, so the pointer isn't on his middle while the player
        // gets ready to walk up.
        world.PointAt(host.Transform.Position + (Rig.HMDCamera.Transform.Right * -0.3f), 40);
        Play("0: { keys: { W: down } } 120: { keys: { W: up } }", 300);
        var sight = Rig.Get<DesktopPlayer>().LineOfSight;
        // A precondition for the rows: the line of sight already meets the host within 2 m. So the
        // row with the empty script shows that this alone doesn't hand the bottle over.
        Assert.True(host.Get<Collider>().Raycast(sight.origin, sight.direction, out _, 2f));
        Play(script, 150);
        Assert.Equal(isTaken, host.GetBelow<BotInventoryController>().GetCurrentContentsItems().Contains(bottle.WorldItem));
        // Together with the line before, this leaves two outcomes, his inventory or the player's
        // hand. A bottle that fell between them fails in all rows.
        Assert.Equal(!isTaken, bottle.IsCurrInHand);
    }

    [Theory]
    [InlineData("AtTheBar", "PartyCup", "TheSuds")] // across the galley
    [InlineData("Galley", "Ketchup", "PaperHat")] // which he wears
    public void AHostTakesWhatIsHeldTowardsHimFromAfarAndOverHisHat(string zone, string name, string aim)
    {
        var thing = Take(zone, name);
        Play($"0: {{ mouse: {{ aim: {aim} in: 60 }} }}", 300);
        // Both rows end with TheSuds, though the second aims at the hat: what a host wears counts
        // as the host. Without a parent the name is null and the comparison fails.
        Assert.Equal("TheSuds", thing.Get<AttachItem>().ParentItem?.Name);
    }

    [Fact]
    public void AHatLetGoOverItsHostIsOnHisHeadAgain()
    {
        Resort.Open("Beach/AtTheSandTable");
        world.Step(90);
        var hat = FindNearest("StrawHat");
        world.HoldButton(true);
        // The hat has to come off its host before the hand takes it, so that it doesn't belong to
        // two at once. The grab is made directly, as it isn't what is tested here.
        hat.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Rig.Hands[1].InteractionHandController.GrabGrabbable(hat);
        world.Step(60);
        Assert.True(hat.IsCurrInHand);
        Play("0: { mouse: { aim: TheDune in: 30 } } 60: { mouse: { left: up } }", 180);
        // Asks for the point and not only for the host, because a hat that he merely holds would
        // hang on another one.
        Assert.Equal("Hat", hat.Get<AttachItem>().ParentPoint?.Name);
    }

    [Theory]
    [InlineData("Hiking/OnTheTrail", "Duck", "TheHeath", 7f)]
    [InlineData("Mountain/AtTheIceTable", "ColorBottle", "TheFlake", 7f)] // far behind his board
    [InlineData("Beach/AtTheSunbed", "SunbathersGlasses", "TheToast", 3f)] // who lies there
    public void WhatIsHeldTowardsAHostIsBeforeHimAndLeavesHisFaceFree(string scene, string name, string host, float leastAside)
    {
        var thing = Take(scene, name).Transform;
        Play($"0: {{ mouse: {{ aim: {host} in: 30 }} }}", 120);
        var face = Find<Bot>(host).GetBelow<BotFaceController>().Transform.Position;
        // The thing may be at most 0.1 m farther from the eyes than the face, so it can't have
        // ended up behind the host.
        Assert.InRange(Vector3.Distance(Eyes, thing.Position), 0f, Vector3.Distance(Eyes, face) + 0.1f);
        // The lower limit keeps the thing off the line to the face, the upper one keeps it near
        // where the player looks. At a distance of 1 m, 7 degrees are about 0.12 m to the side.
        Assert.InRange(Vector3.Angle(face - Eyes, thing.Position - Eyes), leastAside, 45f);
    }

    [Theory] // what is done before, and while the other hand becomes the busy one and this one again
    [InlineData("Lemon", "0: { keys: { R: down } } 10: { mouse: { push: [120 0] in: 20 } } 40: { keys: { R: up } }", "0: { mouse: { right: tap } } 90: { mouse: { right: tap } }")]
    [InlineData("Juice", "", "0: { keys: { E: down } } 100: { mouse: { right: tap } } 110: { keys: { E: up } } 130: { mouse: { right: tap } }")] // while it pours
    public void AThingIsHeldAsBeforeOnceTheOtherHandWasBusy(string name, string before, string meanwhile)
    {
        var thing = Take("Resort", name).Transform;
        Play(before, 80);
        // Read after the first script, so in the row with R it is the turned position that has to
        // come back, not the one in which the lemon was taken.
        var held = thing.Rotation;
        Play(meanwhile, 220);
        Assert.InRange(Quaternion.Angle(held, thing.Rotation), 0f, 10f);
    }

    [Fact]
    public void AClickPutsDownWhatOneHandHoldsThoughTheOtherWasStillWaving()
    {
        var mug = Take("Resort", "Mug");
        // The first tap on the right gives the turn to the other hand. From then on the left
        // button works for that one: its release at 20 doesn't drop the mug, and the click at 100
        // makes the empty hand wave.
        Play("0: { mouse: { right: tap } } 20: { mouse: { left: up aim: ThePip in: 30 } } 100: { mouse: { left: tap } }", 130);
        Assert.True(mug.IsCurrInHand);
        // Makes sure that the wave is still going on, since the click in the next script is meant
        // to come close after it.
        Assert.True(Rig.Hands[0].InteractionHandController.Transform.Position.y > Rig.HMDCamera.Transform.Position.y - 0.25f); // it waves
        Play("0: { mouse: { right: tap } } 60: { mouse: { left: tap } }", 200);
        Assert.False(mug.IsCurrInHand);
    }

    [Fact]
    public void AClickGivesAHostWhatOneHandHeldWhileTheOtherWavedAtHim()
    {
        var mug = Take("Resort", "Mug");
        Play("0: { mouse: { right: tap } } 20: { mouse: { left: up aim: ThePip in: 30 } } 100: { mouse: { left: tap } }", 130);
        // Here 150 frames pass between changing hands and clicking. The mug must still be held
        // after them, so the change alone gives nothing away.
        Play("0: { mouse: { right: tap } }", 150);
        Assert.True(mug.IsCurrInHand);
        Play("0: { mouse: { left: tap } }", 150);
        // Anywhere below the host in the hierarchy will do, whichever of his points holds the mug.
        Assert.True(mug.Transform.IsBelow(Find<Bot>("ThePip").Transform));
    }

    [Fact]
    public void WhatTheOtherHandHoldsIsStillThereBeyondTheBay()
    {
        Take("Resort", "Juice");
        Play("0: { mouse: { right: tap } } 20: { mouse: { left: up } }", 40);
        world.TravelTo("Beach");
        // Proves that the journey took place; otherwise a glass still held at the old place would
        // pass the last check.
        Assert.Equal("Beach", World.Current.Scenes.Active.Name);
        Assert.Equal("Juice", Rig.Hands[1].InteractionHandController.CurrGrabbedItem?.Name);
    }

    [Fact]
    public void AGlassWaitsBesideTheOptionsAndIsBackUnderThePointerAfterThem()
    {
        var juice = Take("Resort", "Juice");
        // The same key opens the options in the first round and closes them in the second. The
        // glass stays in the hand both times, but it is in the right part of the picture, beyond
        // 0.65 of its width, only while they are open.
        foreach (bool isWaiting in new[] { true, false })
        {
            world.Press(Key.Escape);
            world.Run(1f);
            Play("0: { mouse: { left: up push: [0 20] } }", 60);
            Assert.Equal(juice, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
            Assert.Equal(isWaiting, Rig.HMDCamera.WorldToViewport(juice.Transform.Position).x > 0.65f);
        }
    }

    [Fact] // though it waited over it, to pour
    public void TheOtherHandTakesWhatTheGlassWasOver()
    {
        var juice = Take("Resort", "Juice");
        Play("0: { mouse: { aim: Sandwich in: 30 } } 80: { mouse: { right: tap } }", 140);
        Assert.Null(Rig.Hands[0].InteractionHandController.CurrGrabbedItem); // nobody has clicked there yet
        // The button is still down from taking the juice, so it has to come up before a new press
        // can count for the other hand.
        Play("0: { mouse: { left: up } } 30: { mouse: { left: down } }", 60);
        Assert.Equal(juice, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        Assert.Equal("Sandwich", Rig.Hands[0].InteractionHandController.CurrGrabbedItem.Name);
    }

    [Fact]
    public void WhoReachesForALeverDoesNotPushOverWhatItIsOn()
    {
        Take("Square", "LensCap");
        // There may be several boards; the one nearest to the eyes is watched.
        var board = World.Current.Scenes.FindAll<ClapperBoardController>().MinBy(static b => Vector3.Distance(b.Transform.Position, Eyes)).Transform;
        var place = board.Position;
        // The lens cap keeps one hand busy, so it is the other one that reaches for the clapper.
        // The button is up by then and stays up: reaching alone must not shift the board.
        Play("0: { mouse: { right: tap } } 10: { mouse: { left: up } } 50: { mouse: { aim: Clapper in: 40 } }", 150);
        Assert.InRange(Vector3.Distance(place, board.Position), 0f, 0.02f);
    }

    [Theory]
    [InlineData("Resort", "Juice")] // before the host, who would like some
    [InlineData("Resort", "Mug")]
    [InlineData("InMyLivingRoom", "Handheld")] // a step away
    public void WhoSipsAndLetsGoPutsItBack(string zone, string name)
    {
        Resort.Open(zone);
        world.Step(60);
        var drink = FindNearest(name);
        // Measured before the drink is taken, as this is where it has to return to.
        var place = drink.Transform.Position;
        world.Take(drink);
        Play("0: { keys: { Space: down } } 50: { keys: { Space: up } } 90: { mouse: { left: up } }", 230);
        // Needed beside the distance, because a drink that is still held close to its old place
        // would pass that check.
        Assert.False(drink.IsCurrInHand);
        Assert.InRange(Vector3.Distance(place, drink.Transform.Position), 0f, 0.06f);
    }

    [Theory] // how it lies, in degrees
    [InlineData(55, -50)]
    [InlineData(235, -50)]
    [InlineData(55, 50)]
    public void ABananaHeldToTheLipsIsBittenHoweverItWasTaken(int turn, int roll)
    {
        Resort.Open("Resort");
        world.Step(60);
        var banana = FindNearest("Banana");
        banana.Rigidbody.UseGravity = false; // as if it leant on other fruit
        banana.Rigidbody.MoveTo(Rig.Origin.ToWorldPoint(new(0.1f, 0.78f, 0.62f)), Quaternion.Euler(0f, turn, roll));
        world.Step(30);
        world.Take(banana);
        Play("0: { keys: { Space: down } }", 180);
        // Space stays down for all of the 180 frames, so more than one bite is possible. The test
        // only asks that there was one.
        Assert.NotEqual(0, banana.WorldItem.GetPropertyItem<EdibleItem>().NumberOfBitesTaken);
    }

    [Fact]
    public void WhoGoesOnPushingWithSomethingInTheHandLooksUp()
    {
        Take("Resort", "Lemon");
        var view = Rig.HMDCamera.Transform.Rotation;
        Play("0: { mouse: { push: [0 1500] in: 120 } }", 130);
        // The counterpart to EndsWhereThePlayerMeans, where a push of 300 must leave the view
        // alone. Five times as much, over 120 frames, has to turn it by at least 10 degrees.
        Assert.InRange(Quaternion.Angle(view, Rig.HMDCamera.Transform.Rotation), 10f, 180f);
    }

    [Fact]
    public void AHintComesWhenItAppliesAndOnlyUntilItWasDone()
    {
        AsLearner(() =>
        {
            Take("Resort", "Lemon");
            world.Run(1f);
            Assert.Equal("Eat", Shown());

            // Nothing lies over what somebody says.
            var hint = Rig.GetBelow<HandHints>().AllBelow<Engine.Layout>().Single();
            var whole = Rig.GetBelow<HandHints>().Get<Panel>().Size;
            // Shift is counted from the middle of the panel, so its share of the size plus 0.5
            // gives the place in the picture from 0 to 1: a shift of 200 on a width of 800 is
            // 0.75. As a function it can be asked again once the hint has moved.
            Vector2 Middle() => new((hint.Shift.x / whole.x) + 0.5f, (hint.Shift.y / whole.y) + 0.5f);
            var (before, captions) = (Middle(), CaptionManager.Instance);
            // The caption is placed exactly where the hint is now, so one of the two has to give
            // way.
            captions.AddCaption(new Caption(CaptionType.Speech, "One a day!", 0f, this) { LocalSourcePosition = Rig.HMDCamera.ViewportToWorld(new(before.x, before.y, 1f)) });
            world.Run(0.5f);
            var size = new Vector2(hint.Place.width / whole.x, hint.Place.height / whole.y);
            // Shows that a card really lies over the hint's former place. Otherwise the next check
            // would pass without the hint having moved.
            Assert.NotEqual(default, captions.GetBelow<CaptionHUDController>().FindCardOver(new(before - (size * 0.5f), size)));
            // The rectangle is 2 percent smaller than the hint, so that a card that only touches
            // its edge doesn't count as lying over it.
            Assert.Equal(default, captions.GetBelow<CaptionHUDController>().FindCardOver(new(Middle() - (size * 0.49f), size * 0.98f)));
            captions.RemoveCaptions(captions.GetActiveCaptionsBySpeaker(this));
            Play("0: { keys: { Space: down } } 60: { keys: { Space: up } }", 140);
            Assert.Null(Shown());
            world.HoldButton(false);
            Play("0: { mouse: { aim: Mug in: 30 } }", 110);
            Assert.Null(Shown()); // that mugs can be taken is known by now

            // What the other hand was left with isn't stuck there.
            var mug = FindNearest("Mug");
            world.Take(mug);
            // Changes hands while the mug is held and then releases the button, which leaves the
            // mug in a hand that isn't the active one.
            Play("0: { mouse: { right: tap } } 10: { mouse: { left: up } }", 20);
            world.PointAt(Eyes + Rig.HMDCamera.Transform.Forward + (2f * Vector3.Up), 90); // at nothing that the hand could take
            Assert.Equal("Return", Shown());
            Play("0: { mouse: { right: tap } }", 60);
            Assert.Equal("PutDown", Shown());
            Play("0: { mouse: { left: tap } }", 120);
            Assert.False(mug.IsCurrInHand);
            Assert.Null(Shown());
            world.PointAt(Eyes + Rig.HMDCamera.Transform.Forward + Vector3.Up, 60);
            Play("0: { keys: { S: down } } 200: { keys: { S: up } }", 210);
            Assert.Equal("Travel", Shown()); // where walking leads nowhere
            // Closing the links and opening them again shows that the hint follows the present
            // state: it goes when no way is open, and it isn't used up by having been shown once.
            TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(TeleportManager.Instance.CurrentZoneData, linksEnabled: false);
            world.Run(0.1f);
            Assert.Null(Shown()); // no way is open, as on the stage during an act
            TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(TeleportManager.Instance.CurrentZoneData, linksEnabled: true);
            world.Run(0.6f);
            Assert.Equal("Travel", Shown());
            world.Press(Key.Escape);
            world.Run(1f);
            Assert.Null(Shown()); // nothing lies over the options
        });
    }

    [Fact]
    public void AHintTellsThatCocoaIsPouredOverTheIce()
    {
        AsLearner(() =>
        {
            Take("Mountain/AtTheHotTub", "Cocoa");
            world.Run(1f);
            // Checked first, so that the later hint is known to come from where the cocoa is held
            // and not from the cocoa itself.
            Assert.Equal("Drink", Shown());
            world.PointAt(Find<GrabbableSlider>("Switch").Transform.Position, 90); // below the ice
            world.Run(0.5f);
            Assert.Equal("Pour", Shown());
        });
    }

    [Fact]
    public void AHintIsNotInTheWayOfWhoCarvesWithAPickThatTheHandKeeps()
    {
        AsLearner(() =>
        {
            Take("Mountain/AtTheIceTable", "IcePick");
            // Changes hands, releases the button and changes back, so the pick is in the active
            // hand with no button held.
            Play("0: { mouse: { right: tap } } 10: { mouse: { left: up } } 40: { mouse: { right: tap } }", 80);
            world.PointAt(MousePlayer.MiddleOf(Find<VoxelModel>("Sculpture")), 60);
            // The hint has to be there before E is used, or its absence at the end would prove
            // nothing.
            Assert.Equal("PutDown", Shown());
            Play("0: { keys: { E: down } } 5: { keys: { E: up } }", 100);
            Assert.Null(Shown());
        });
    }

    [Fact]
    public void AHintHidesNoPoseThatIsToBeCopied()
    {
        AsLearner(() =>
        {
            Take("Resort/OnTheLawn", "Dumbbell");
            world.Run(4f);
            Assert.Equal("Pose", Shown());
            var hint = Rig.GetBelow<HandHints>().AllBelow<Engine.Layout>().Single();
            // The upper edge of the hint as a height in the picture: its middle plus half its
            // height, as a share of the panel, plus 0.5. A hint 60 high and shifted by -200 on a
            // panel of 600 ends at about 0.217, so hands have to be above 0.267.
            float top = ((hint.Shift.y + (hint.Place.height * 0.5f)) / Rig.GetBelow<HandHints>().Get<Panel>().Size.y) + 0.5f;
            // The lower of the two hands is enough to check, as the other one is above it.
            foreach (var pose in Find<YogaNodeManager>().YogaPoseContainers)
                Assert.InRange(MathF.Min(HeightOf(pose.LeftNode), HeightOf(pose.RightNode)), top + 0.05f, 1f);
        });

        static float HeightOf(Transform hand) => Rig.HMDCamera.WorldToViewport(hand.Position).y;
    }

    [Theory]
    [InlineData("DiveSite", "Boatyard/AtTheCannon", "CannonBall", null)]
    [InlineData("Resort", "Resort/InTheCorner", "Lemon-4", "Eat")]
    public void AHintTellsHowAThingGetsToATarget(string scene, string place, string thing, string before)
    {
        AsLearner(() =>
        {
            Resort.Open(scene);
            world.GoTo(place);
            world.Take(FindNearest(thing));
            world.Run(1f);
            // In the row with null no hint may be shown yet; the lemon offers to be eaten until it
            // is held towards a target.
            Assert.Equal(before, Shown());
            world.PointAt(ThrowTarget.Targets.MinBy(static t => Vector3.Distance(t.Transform.Position, Eyes)).Transform.Position, 90);
            world.Run(0.5f);
            Assert.Equal("Throw", Shown());
        });
    }

    /// <summary>Somebody who knows no key yet.</summary>
    private static void AsLearner(Action play)
    {
        var home = Folders.Persistent;
        // Keeps the name of the new folder in a local as well, because the property is set back
        // before the folder is deleted.
        string folder = Folders.Persistent = Directory.CreateTempSubdirectory("learner").FullName;
        try
        {
            play();
        }
        finally
        {
            // The order matters: the settings are cleared while the temporary folder is still in
            // use, then the old one is put back, and only then is the temporary one deleted. The
            // finally block does this also when a check in the test throws.
            Settings.DeleteAll();
            Folders.Persistent = home;
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>
    /// Gives the name of the hint, or null if there is none. More than one at a time makes
    /// SingleOrDefault throw, so each call also checks that hints don't pile up.
    /// </summary>
    private static string Shown() => Rig.GetBelow<HandHints>().AllBelow<Engine.Layout>().SingleOrDefault()?.Name;

    [Fact]
    public void WhatIsSmallIsSeenInTheOpenHand()
    {
        var stone = Take("Forest/AtTheRiver", "Stone1");
        Play("0: { keys: { Space: down } }", 90);
        // The stone has to be nearer to the eyes than the hand is, or the hand would be in front
        // of it.
        Assert.True(Vector3.Distance(Eyes, stone.Transform.Position) < Vector3.Distance(Eyes, Rig.Hands[1].Transform.Position));
        Assert.InRange(Rig.HMDCamera.WorldToViewport(stone.Transform.Position).y, 0.15f, 0.7f);
    }

    [Theory]
    [InlineData(0f, 0.05f, false)] // its far half
    [InlineData(0f, 0.05f, true)] // once it lies there
    [InlineData(0.05f, 0f, false)] // close to its wall
    public void AnEggIsCrackedIntoThePan(float aside, float ahead, bool isLaidDown)
    {
        var egg = Take("AtTheStove", "Egg");
        var pan = Find<WorldItem>("FryingPan").Transform;
        // The offset is turned into the direction from the eyes to the pan, made level by SetY. So
        // aside is to the player's right and ahead is away from them: 0.05 ahead is the pan's far
        // half, wherever it stands.
        world.PointAt(pan.Position + (Quaternion.LookRotation(MathUtils.SetY(pan.Position - Eyes, 0f)) * new Vector3(aside, 0f, ahead)), 90);
        if (isLaidDown)
        {
            world.HoldButton(false);
            world.Run(1f);
            world.Take(egg);
            world.Step(30);
        }
        // Read after the egg may have been laid down and taken again, so only what the cracking
        // does to the pan is measured.
        var place = pan.Position;
        Play("0: { keys: { E: tap } }", 90);
        var white = Find<WorldItem>("RawEgg").Transform;
        Assert.InRange(Vector3.Distance(white.Position, pan.Position), 0f, 0.1f);
        Assert.InRange(white.Up.y, 0.9f, 1.01f); // it may lean on the wall
        Assert.InRange(Vector3.Distance(place, pan.Position), 0f, 0.005f); // it didn't push the pan away
    }

    [Theory]
    [InlineData(60f)]
    [InlineData(144f)]
    public void AnEggCracksRightWhereItWasTaken(float rate)
    {
        Take("AtTheStove", "Egg");
        world.DisplayRate = rate;
        Play("0: { keys: { E: tap } }");
        // Given in seconds and not in frames, so that the egg has the same time to crack at both
        // display rates.
        world.Run(1f);
        Assert.Contains(World.Current.Scenes.FindAll<WorldItem>(), static i => i.Name == "RawEgg");
    }

    [Fact]
    public void WhatHangsHighIsTakenFromCloserBelow()
    {
        Resort.Open("Resort");
        world.Step(30);
        var cord = Find<GrabbableSlider>("Bar").Get<GrabbableItem>();
        // Points at a place 0.475 below the middle of the cord in its own space. The 200 frames
        // let the player come closer first, as the hand has only 10 after the press.
        world.PointAt(cord.Transform.ToWorldPoint(new(0f, -0.475f, 0f)), 200);
        world.HoldButton(true);
        world.Step(10);
        Assert.Equal(cord, Rig.Hands[1].InteractionHandController.CurrGrabbedItem);
    }

    [Fact]
    public void ABookIsOpenWhileItIsBeforeTheEyes()
    {
        var book = Take("Resort", "IslandBook").Get<BookController>();
        // Ends one frame before Space is released, so the book is looked at while it is still held
        // up. The release comes in the 100 steps further down, after which it has to be shut.
        Play("0: { mouse: { push: [0 60] in: 20 } } 30: { keys: { Space: down } } 130: { keys: { Space: up } }", 129);
        Assert.Equal(1f, book.Openness);
        // A dot product of 0.85 allows about 32 degrees between the two directions.
        Assert.InRange(Vector3.Dot(book.Transform.Right, Rig.Head.Transform.Forward), 0.85f, 1f); // its pages face the reader
        Assert.InRange(Vector3.Dot(book.Transform.Up, Rig.Head.Transform.Up), 0.85f, 1f); // and their words aren't askew
        world.Step(100);
        Assert.Equal(0f, book.Openness);
    }

    [Fact]
    public void AKaleidoscopeIsLookedInto()
    {
        Resort.Open("Resort");
        world.Step(5);
        world.GoTo("Resort/AtTheRailing");
        var scope = World.Current.Scenes.FindAll<KaleidoscopeActivationController>().MinBy(static k => Vector3.Distance(k.Transform.Position, Rig.Head.Transform.Position));
        world.Take(scope);
        // Space is released only at 130, so after 90 frames the scope is still before the eyes.
        Play("0: { keys: { Space: down } } 130: { keys: { Space: up } }", 90);
        var eyepiece = ((IHasScreen)scope).Screen;
        var eyes = Rig.Head.Transform;
        // The direction runs from the eyes to the eyepiece, so 0 degrees means that the player
        // looks straight along the tube.
        Assert.InRange(Vector3.Angle(eyepiece.Forward, eyepiece.Position - eyes.Position), 0f, 5f);
        Assert.InRange(Vector3.Distance(eyepiece.Position, eyes.Position), 0.1f, 0.4f);
    }

    [Fact]
    public void TheHandDoesNotCoverTheScreenOfACamera()
    {
        var camera = Take("Square", "CameraTool");
        var hand = Rig.Hands[1].Get<AnimatedHandController>();
        // The release at 60 is still to come after these 50 frames. It falls into the 20 steps
        // between the two checks, so the hand is hidden first and back afterwards.
        Play("0: { keys: { Space: down } } 60: { keys: { Space: up } }", 50);
        Assert.True(hand.IsForcingHandToBeInvisible);
        world.Step(20);
        Assert.False(hand.IsForcingHandToBeInvisible);

        // Nor is it gone where a dance begins meanwhile.
        Play("0: { keys: { Space: down } } 60: { keys: { Space: up } }", 50);
        // Begins 10 frames before Space is due to be released, and the check follows after 2. So
        // the hand can only be visible again because of the dance.
        DesktopPlayer.StrikePoses(camera.Transform);
        world.Step(2);
        Assert.False(hand.IsForcingHandToBeInvisible);
        DesktopPlayer.StrikePoses(null);
    }

    [Fact]
    public void WhoHasFullHandsCanReadTheOrders()
    {
        Take("Galley", "Ketchup");
        Play("0: { mouse: { aim: OrderCard in: 30 } }", 120);
        var card = World.Current.Scenes.FindAll<OrderCardController>().MinBy(static c => Vector3.Distance(c.Transform.Position, Eyes));
        // At least 10 degrees keep what the hand holds off the card, and at most 30 keep the hand
        // from being sent far away.
        Assert.InRange(Vector3.Angle(card.Transform.Position - Eyes, Rig.Hands[1].InteractionHandController.GetGrabPointPos() - Eyes), 10f, 30f);
    }

    [Fact]
    public void AJourneyIsNoSpeedThatBreaksAPlate()
    {
        var plate = Take("Resort/AtTheBoard", "Plate");
        foreach (string place in new[] { "AtTheBuns", "AtTheBoard", "AtThePress" })
        {
            // Single throws if the zone can't be reached from here or its name isn't unique, so a
            // wrong route ends the test at once.
            TeleportManager.Instance.Teleport(TeleportManager.Instance.GetReachableZones().Single(z => z.Name == place), instant: true);
            for (int i = 0; i < 20; i++)
            {
                world.Step(1);
                // Checked after each single step, as a leap would show only for a moment. A hand
                // moved by 2 m within a sixtieth of a second would count as 120 m/s, ten times the
                // limit.
                Assert.InRange(Rig.Hands[1].InteractionHandController.GetCurrentObjectReleaseVelocity().Length, 0f, 12f);
            }
            world.Step(100);
        }
        Assert.True(plate.IsCurrInHand);
    }

    [Fact]
    public void ACameraComesToTheEyesWithoutSweepingATable()
    {
        Resort.Open("Resort");
        world.GoTo("Square/AtTheFountain");
        var camera = FindNearest("CameraTool");
        world.Take(camera);
        world.GoTo("Resort/AtThePostcards");
        var fruit = World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Name.StartsWith("Postcard", StringComparison.Ordinal)).ToArray();
        // The camera is laid down 0.1 m beside one of the postcards and then taken from there, so
        // its way to the eyes starts in the midst of them.
        world.PutOn(fruit.Single(static f => f.Name == "PostcardLemon").Transform.Position + new Vector3(-0.1f, 0f, 0f));
        world.Take(camera);
        Play("30: { keys: { Space: down } }", 130);
        Assert.True(camera.IsCurrInHand);
        // All of them have to stay at about the height of the table; one that was swept to the
        // floor is below 0.9.
        Assert.All(fruit, static f => Assert.InRange(f.Transform.Position.y, 0.9f, 1.2f));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(5)] // in the lower row
    public void ABrushGoesIntoTheSlotOneShowsIt(int slot)
    {
        var brush = Take("Studio", "SoftBrush");
        Play("0: { keys: { B: tap } }", 90);
        // Asked for only after B has brought the backpack out, as it is found through the shoulder
        // zone that awoke last.
        var backpack = BackpackShoulderZone.LastAwokenShoulderZone.Backpack;
        world.PointAt(backpack.Inventory[slot].Transform.Position, 110);
        world.HoldButton(false);
        world.Step(60);
        // An empty slot gives null instead of throwing, so the failure shows which name was
        // expected.
        Assert.Equal(brush.Name, backpack.Inventory[slot].FirstAttachedItem?.Name);
    }
}
