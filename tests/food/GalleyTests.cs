/*
 * Plays a guest in the open-air kitchen who builds sandwiches, fills orders, bakes, blends and
 * makes waffles. The constructor opens the kitchen and lets 60 steps pass, and each test then goes
 * to the station it needs. Most steps are done by mouse: Take picks a thing up, PutOn or PointAt
 * with HoldButton(false) puts it down or lets go. Where the way there is not the point, a test
 * sets positions, hinges or attachments directly. Time must run between an action and its check,
 * as the results come about over several steps.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Food;

/// <summary>A guest with a mouse in the open-air kitchen.</summary>
public sealed class GalleyTests : IDisposable
{
    private readonly TestWorld world = new();

    public GalleyTests()
    {
        Resort.Open("Galley");
        world.Step(60);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheMouseBuildsATallSandwichAndEatsIt()
    {
        var plate = Find<WorldItem>("Plate").Transform.Position;
        foreach (string tray in "BreadTray HamTray CheeseTray LettuceTray TomatoTray BreadTray".Split(' '))
        {
            // The first attach point of a tray holds the slice that can be taken, and the last one
            // attached is the one on top.
            world.Take(Find<AttachItem>(tray).AttachPoints[0].LastAttachedItem);
            world.PutOn(plate);
        }
        var sandwich = world.FindAt<SandwichItem>("Galley").Single();
        // The slices are listed in the order in which they were laid on, which differs from the
        // alphabetical order used for unordered things elsewhere.
        Assert.Equal("Bread Ham Cheese Lettuce TomatoSlice Bread", string.Join(' ', sandwich.GetAllSlices().Select(static s => s.Name)));
        Assert.InRange(Vector3.Distance(plate, sandwich.Transform.Position), 0f, 0.12f);

        world.Take(sandwich);
        // Taken from the hand that holds the sandwich now, so the test does not assume which hand
        // that is.
        var fist = sandwich.GrabbableItem.CurrInteractableHand.HandController.GetBelow<FingerCurl>().Transform;
        for (int bites = 2; bites <= 3; bites++)
        {
            Play("0: { keys: { Space: down } }");
            // Holds the key until the count is reached: the first round passes at two bites, the
            // second at three. The key is then let go, so the sandwich can be examined half eaten.
            world.RunUntil(() => sandwich.WorldItem.GetPropertyItem<EdibleItem>().NumberOfBitesTaken >= bites);
            Play("0: { keys: { Space: up } }");
            world.Step(60);
            var palm = fist.ToWorldPoint(new(0f, -0.02f, 0.03f));
            // Measures from the palm to the nearest mesh bounds, in each mesh's own space. What is
            // left must stay within 0.02 of the palm, so the sandwich has to move up in the hand
            // as it is eaten.
            Assert.InRange(sandwich.AllBelow<MeshRenderer>().Min(r => MathF.Sqrt(r.Mesh.Bounds.DistanceSquared(r.Transform.ToLocalPoint(palm)))), 0f, 0.02f);
        }
        Play("0: { keys: { Space: down } }");
        world.Run(4f);
        // With the key held to the end nothing is left, and the comparison is true for a destroyed
        // object.
        Assert.True(sandwich == null);
    }

    /// <summary>The back of the hand would hide all of it.</summary>
    [Fact]
    public void AHotDogLiesOpenInTheHand()
    {
        var bun = Find<PickupableItem>("HotDogBun");
        world.Take(bun);
        world.PointAt(bun.Transform.Position + new Vector3(0f, 0.5f, 0f), 90);
        // The up axis of the hand must lean at least 60 degrees from the vertical, as the cosine
        // of 60 degrees is 0.5; otherwise the back of the hand would lie over the bun.
        Assert.InRange(bun.CurrInteractableHand.HandController.GetBelow<FingerCurl>().Transform.Up.y, -1f, 0.5f);
    }

    [Fact]
    public void WhatLooksLikeTheOrderCounts()
    {
        var bread = Find<AttachItem>("BreadTray").AttachPoints[0].LastAttachedItem;

        // Neither is on bread; and what lies elsewhere was made by others.
        _ = Assets.Load<SceneObject>("Items/HamSandwich").Copy(bread.Transform.Position + new Vector3(0f, 1f, 30f), Quaternion.Identity);
        var slices = Array.ConvertAll(
            ["Pancake", "Waffle", "Ham"],
            s => SpawnUtils.SpawnFromTemplate<SandwichSliceItem>(Assets.Load<SceneObject>($"Items/{s}"), bread.Transform.Position + Vector3.Up));
        world.Step();
        // Joining two slices makes a sandwich above them in the hierarchy; the steps that follow
        // let it form, since the ham is attached to that sandwich's top.
        slices[1].BottomFaceAttachPoint.ForceAttachTo(slices[0].TopFaceAttachPoint, playEffects: true, mute: true);
        world.Step(5);
        slices[2].BottomFaceAttachPoint.ForceAttachTo(slices[0].GetAbove<SandwichItem>().TopFaceAttachPoint, playEffects: true, mute: true);
        world.Step(5);
        Assert.False(IsDone("OrderedHamSandwich") || IsDone("OrderedWaffleSandwich"));
        // Removed at once, so this stack cannot play a part in the checks that follow.
        EngineObject.DestroyNow(slices[0].GetAbove<SandwichItem>().SceneObject);

        world.Take(Find<AttachItem>("HamTray").AttachPoints[0].LastAttachedItem);
        world.PutOn(bread.Transform.Position);
        Assert.Equal("Bread Ham", string.Join(' ', bread.GetAbove<SandwichItem>().GetAllSlices().Select(static s => s.Name)));
        Assert.True(IsDone("OrderedHamSandwich"));

        // Merely hovering 0.2 above the bread, the waffle must not complete the order; only
        // attaching it does.
        var waffle = SpawnUtils.SpawnFromTemplate<SandwichSliceItem>(Assets.Load<SceneObject>("Items/Waffle"), bread.Transform.Position + (Vector3.Up * 0.2f));
        Assert.False(IsDone("OrderedWaffleSandwich"));
        waffle.BottomFaceAttachPoint.ForceAttachTo(bread.GetAbove<SandwichItem>().TopFaceAttachPoint, playEffects: true, mute: true);
        world.Step(5);
        // The stack is now bread, ham and waffle, so the ham in between does not keep the waffle
        // order from counting.
        Assert.True(IsDone("OrderedWaffleSandwich"));
    }

    [Fact]
    public void TheMouseCooksAnOrderAndTheBoardMovesOn()
    {
        // Start of the simulated time; the three orders together must take no more than 60 seconds
        // of it.
        float began = Time.Now;
        var board = Find<OrderBoardController>("OrderBoard");
        // The same card objects are kept for the whole test; after the change of level they show
        // new orders and lose their ticks.
        var cards = board.AllBelow<OrderCardController>();
        string Level() => board.Transform.Find("Level").Get<Engine.Text>().Value;
        bool IsTicked(int card) => cards[card].Transform.Find("Tick").SceneObject.ActiveSelf;
        Assert.Equal("Beginner", Level());
        Assert.False(IsTicked(0));

        var plate = Find<WorldItem>("Plate").Transform.Position;
        foreach (string tray in (string[])["BreadTray", "LettuceTray", "HamTray"])
        {
            world.Take(Find<AttachItem>(tray).AttachPoints[0].LastAttachedItem);
            world.PutOn(plate);
        }
        Assert.True(IsTicked(0));
        Assert.False(IsTicked(1));

        world.GoTo("Galley/AtTheBuns");
        world.Run(1.5f); // the bread box opens for the guest
        var box = Find<BreadBoxController>("BreadBox").Transform;
        // The last item attached to the stack is the bun that can be taken.
        var bun = box.Find("Buns/Stack").Get<AttachPoint>().LastAttachedItem;
        world.Take(bun);
        world.PutOn(box.ToWorldPoint(new(-0.1f, 0f, -0.25f)));
        world.Take(Find<AttachItem>("SausageTray").AttachPoints[0].LastAttachedItem);
        world.PutOn(bun.Transform.Position);
        Assert.True(IsTicked(1));

        world.GoTo("Galley/AtTheGrill");
        var griddle = Find<PancakeMaker>("Griddle").Transform;
        var batter = Find<WorldItem>("Batter").Transform;
        // The batter's place is noted before it is lifted, to see later that it goes back there
        // when let go over the griddle.
        var (place, pancake) = (batter.Position, griddle.Find("Plate").Get<AttachPoint>());
        world.Take(batter);
        world.PointAt(griddle.Position, 90);
        // Holding the key pours the batter; the time after letting go gives the pancake its chance
        // to be done before it is taken from the plate.
        world.HoldKey(Key.E, 3f);
        world.HoldButton(false);
        world.Run(1.5f);
        Assert.InRange(Vector3.Distance(place, batter.Position), 0f, 0.05f); // not on the pancake
        world.Take(pancake.LastAttachedItem);
        // Ticked only after the pancake has been taken off the griddle.
        Assert.True(IsTicked(2));
        Assert.InRange(Time.Now - began, 0f, 60f);
        world.Run(1.2f); // the last tick is seen before the cards change
        Assert.Equal("Intermediate", Level());
        Assert.Equal("Waffle", cards[0].OrderData.Name);
        Assert.False(IsTicked(0));

        // Completes the remaining levels without cooking, to reach the state in which the board
        // has no card left to show.
        Complete("SecondOrders", "LastOrders", "MasterOrders", "SpecialOrders");
        world.Run(1.2f);
        Assert.Equal("Complete", Level());
        Assert.DoesNotContain(cards, static c => c.SceneObject.ActiveSelf);
    }

    [Fact]
    public void TheMouseBakesAPie()
    {
        world.GoTo("Galley/AtTheOven");
        var oven = Find<RecipeOven>("Oven").Transform;
        var (door, dial, rack) = (oven.Find("Door").Get<GrabbableHinge>(), oven.Find("Dial").Get<GrabbableHinge>(), oven.Find("Rack"));
        world.Take(Find<WorldItem>("Apple"));
        world.PutOn(rack.Position);
        // Takes the door by its handle and aims at a point in the oven's own space. The high, near
        // point shuts the door, the low one further out in front opens it; the half second lets it
        // swing to its end.
        void Swing(float height, float ahead)
        {
            world.Take(door.Transform.Find("Handle"));
            world.PointAt(oven.ToWorldPoint(new(0f, height, ahead)), 90);
            world.HoldButton(false);
            world.Run(0.5f);
        }
        Swing(0.45f, -0.1f);
        // The upper end of the door's hinge is the shut one, and it must lock there before the
        // dial is turned.
        Assert.True(door.IsUpperLocked);
        world.Take(dial);
        // Sixty moves of 6, one in each step, add up to 360 sideways; spread out like this, the
        // dial follows as it would a real hand.
        for (int i = 0; i < 60; i++)
        {
            Input.Mouse.ReportMove(default, new(6f, 0f));
            world.Step();
        }
        world.HoldButton(false);
        world.Run(6.5f);
        Assert.Equal("DONE", oven.Find("Status").Get<Engine.Text>().Value);

        Swing(-0.1f, -0.6f);
        var pie = Find<PieSliceItem>();
        // In the oven's space the front lies towards negative z, so this range means that the pie
        // stands before the oven and can be reached.
        Assert.InRange(oven.ToLocalPoint(pie.Transform.Position).z, -0.4f, -0.15f); // it has come out
        world.Take(pie);
        Assert.Equal("Pie", pie.WorldItem.ItemName);
    }

    [Fact]
    public void ClicksBakeACookie()
    {
        world.GoTo("Galley/AtTheOven");
        var oven = Find<RecipeOven>("Oven").Transform;
        var dough = Find<PickupableItem>("Dough1");
        // Set just above the rack without the mouse, as this test is about the clicks on the door
        // and the dial.
        dough.Rigidbody.Position = oven.Find("Rack").Position + (Vector3.Up * 0.02f);
        world.Run(0.5f);
        // The door is clicked first: with an open door the dial goes back. The wait in Click lets
        // the door finish shutting before the dial is turned.
        Click(oven.Find("Door/Handle"));
        Click(oven.Find("Dial").Get<GrabbableHinge>());
        world.Run(6f);
        Assert.Equal("DONE", oven.Find("Status").Get<Engine.Text>().Value);
        Assert.Contains(oven.Find("Inside").Get<PickupableItemCollectionZone>().CollectionList, static i => i.WorldItem.Data.Name == "Cookie");

        void Click(Component thing)
        {
            world.Click(thing);
            world.Run(1.3f);
        }
    }

    /// <summary>Let go just short of its end, it falls into it without a hand.</summary>
    [Fact]
    public void WithItsDoorOpenTheOvensDialGoesBack()
    {
        world.GoTo("Galley/AtTheOven");
        var dial = Find<RecipeOven>("Oven").Transform.Find("Dial").Get<GrabbableHinge>();
        // Only 0.004 from its upper end, the dial would catch there if the door were shut; with
        // the door open it must be back at its lower end within five steps.
        dial.SetNormalizedAxisValue(0.996f);
        world.Step(5);
        Assert.True(dial.IsLowerLocked, $"It stands at {dial.NormalizedAxisValue}");
    }

    /// <summary>Half on the door, it comes along.</summary>
    [Fact]
    public void AMugAtTheCornerOfTheOvensDoorIsNotShutIntoItsWall()
    {
        world.GoTo("Galley/AtTheOven");
        var oven = Find<RecipeOven>("Oven").Transform;
        var mug = Assets.Load<PickupableItem>("Items/Mug").Copy(oven.ToWorldPoint(new(0.26f, 0.09f, -0.28f)), Quaternion.Identity);
        world.Run(1f);
        world.Click(oven.Find("Door/Handle"));
        world.Run(1.3f);
        var (x, _, z) = oven.ToLocalPoint(mug.Transform.Position);
        // The box is the side wall's space in the oven's coordinates. Being outside it in one
        // direction is enough, so the mug may be pushed away or carried along.
        Assert.False(x is > 0.21f and < 0.32f && z is > -0.2f and < 0.22f, $"It is at {x:F2}, {z:F2}");
    }

    [Fact]
    public void WhoLeavesTheBlenderMeanwhileFindsTheFruitAndNoneOfItsDrink()
    {
        world.GoTo("Galley/AtTheBlender");
        var blender = Find<BlenderController>("Blender");
        var (jug, banana) = (blender.GetBelow<ParticleCollectionZone>(), Find<WorldItem>("Banana"));
        banana.Transform.Position = blender.Transform.ToWorldPoint(new(0f, 0.3f, 0f));
        blender.Transform.Find("Dial").Get<GrabbableHinge>().SetNormalizedAxisValue(1f);
        // More than 100 in the jug means that blending is well under way when the blender is
        // switched off.
        world.WaitFor(() => jug.GetTotalQuantity() > 100f);
        blender.SceneObject.SetActive(false);
        world.Step();
        // Both are checked together: the banana must still exist and the jug must be empty, so
        // leaving cannot yield fruit and drink at once.
        Assert.Equal((true, 0f), ((bool)banana, jug.GetTotalQuantity()));
    }

    [Fact]
    public void TheMouseTakesFruitOutThroughTheBlendersJug()
    {
        world.GoTo("Galley/AtTheBlender");
        var banana = Find<PickupableItem>("Banana");
        world.Take(banana);
        world.PutOn(Find<BlenderController>("Blender").Transform.ToWorldPoint(new(0f, 0.38f, -0.09f)));
        world.Run(1f);
        world.Take(banana);
        // The banana lies behind the jug's front when it is taken again, so the jug must not catch
        // the mouse in its place.
        Assert.True(banana.IsCurrInHand);
    }

    [Fact]
    public void TheMouseMakesASmoothie()
    {
        world.GoTo("Galley/AtTheBlender");
        var blender = Find<BlenderController>("Blender");
        var (jug, glass) = (blender.Get<FluidContainerController>(), Find<FluidContainerController>("SmoothieGlass"));
        var banana = Find<WorldItem>("Banana");
        world.Take(banana);
        world.PutOn(blender.Transform.ToWorldPoint(new(0f, 0.38f, -0.09f))); // the jug's front
        world.Run(0.5f);
        // Let go at the front of the jug at 0.38, the banana has to come to rest lower and inside;
        // the next check asks the zone itself whether it counts as inside.
        Assert.InRange(blender.Transform.ToLocalPoint(banana.Transform.Position).y, 0.2f, 0.38f); // and not across the rim
        Assert.Contains(blender.Transform.Find("Inside").Get<PickupableItemCollectionZone>().CollectionList, static i => i.Name == "Banana");

        world.Take(blender.Transform.Find("Dial").Get<GrabbableHinge>());
        for (int i = 0; i < 60; i++)
        {
            Input.Mouse.ReportMove(default, new(6f, 0f));
            world.Step();
        }
        world.HoldButton(false);
        world.Run(3f);
        // The drink is named by the fluid that makes up most of the jug, after three seconds of
        // blending.
        Assert.Equal("Banana", jug.CurrMajorityFluidData.Name);

        var handle = blender.Transform.Find("Handle").Get<GrabbableHinge>();
        world.Take(handle);
        world.PointAt(blender.Transform.Find("Spout").Position, 60);
        // Checked while the handle is still held, to show that the mouse tips the jug by at least
        // a fifth of its way.
        Assert.InRange(handle.NormalizedAxisValue, 0.2f, 1f);
        world.HoldButton(false);
        world.Run(1f);
        Assert.Equal("Banana", glass.CurrMajorityFluidData.Name);
        Assert.InRange(glass.FluidFullPercent, 0.3f, 1f);
    }

    [Fact]
    public void TheMouseWafflesTheDuck()
    {
        world.GoTo("Galley/AtTheGrill");
        var iron = Find<WaffleMaker>("WaffleIron");
        // The three waffles on show are remembered, so that the new one can be told from them
        // later.
        var onShow = world.FindAt<WaffleItem>("Galley");
        Assert.Equal(3, onShow.Length);

        world.Take(world.FindAt<PickupableItem>("Galley").Single(static i => i.Name == "Duck"));
        world.PutOn(iron.Transform.Find("Plate").Position);
        var lid = iron.Transform.Find("Lid").Get<GrabbableHinge>();
        world.Take(lid);
        world.PointAt(iron.Transform.Position, 90);
        // The lid has to lock at its shut end before it is let go; the second after that gives the
        // iron time to bake.
        Assert.True(lid.IsUpperLocked);
        world.HoldButton(false);
        world.Run(1f);
        world.Take(lid);
        world.PointAt(iron.Transform.ToWorldPoint(new(0f, 0.7f, 0.3f)), 90);
        world.HoldButton(false);
        // Leaving out those on show must give exactly one waffle, made of the duck.
        var waffle = Assert.Single(world.FindAt<WaffleItem>("Galley").Except(onShow));
        Assert.Equal("Duck Waffle", waffle.WorldItem.ItemName);

        // Those on show stand until somebody takes one.
        var shown = onShow.Single(static w => w.WorldItem.ItemName == "Banana Waffle");
        world.WaitFor(() => shown.Get<PhysicsItem>().AllColliders.Count > 0); // another thread bakes it
        world.Take(shown);
        world.PutOn(iron.Transform.ToWorldPoint(new(-.3f, 0f, -.1f)));
        // Close to the iron's own height means that the waffle lies on the counter, neither fallen
        // through nor hanging in the air.
        Assert.InRange(shown.Transform.Position.y - iron.Transform.Position.y, -0.02f, 0.1f);
    }

    [Fact]
    public void TheMouseTakesABunAndAsksForBread()
    {
        world.GoTo("Galley/AtTheBuns");
        world.Run(1.5f); // it opens for the guest
        var box = Find<BreadBoxController>("BreadBox");
        // Joins the names of the groups that are active, so the result also shows if two were open
        // at once.
        string Open() => string.Join(' ', "Buns Bread Waffles".Split(' ').Where(g => box.Transform.Find(g).SceneObject.ActiveSelf));
        Assert.Equal("Buns", Open());
        world.Take(box.Transform.Find("Buns/Stack").Get<AttachPoint>().LastAttachedItem);
        world.PutOn(box.Transform.ToWorldPoint(new(-.1f, 0f, -.25f)));

        var bar = box.Transform.Find("Bar").Get<GrabbableSlider>();
        world.Take(bar);
        // Draws the bar 0.08 along its own x axis, which is enough to go from the buns to the
        // bread.
        world.PointAt(bar.Transform.ToWorldPoint(new(.08f, 0f, 0f)), 60);
        world.HoldButton(false);
        world.Run(1.5f);
        Assert.Equal("Bread", Open());
    }

    [Fact]
    public void AShakenMillGivesPepper()
    {
        var mill = Find<ShakingController>("PepperMill");
        var hand = Rig.Hands[1];
        int shakes = 0;
        mill.OnShakeDetected += _ => shakes++;
        Play("0: { right: { at: [.2 1.3 .3] grip: down } }");
        world.Run(0.5f);
        // The mill is moved to the hand before it is grabbed, and the check below makes sure that
        // being moved and gripped does not count as a shake.
        mill.Transform.Position = hand.Transform.Position;
        hand.InteractionHandController.GrabGrabbable(mill.Get<PickupableItem>());
        world.Run(0.5f);
        Assert.Equal(0, shakes);

        // Four strokes of 0.3 up and down, each in 10 and each starting when the one before has
        // ended.
        Play("""
            0: { right: { at: [.2 1.6 .3] in: 10 } }
            +10: { right: { at: [.2 1.3 .3] in: 10 } }
            +10: { right: { at: [.2 1.6 .3] in: 10 } }
            +10: { right: { at: [.2 1.3 .3] in: 10 } }
            """);
        world.Run(0.45f);
        // A range, because the number of shakes found in four strokes is not fixed; none at all or
        // more than six fails.
        Assert.InRange(shakes, 1, 6);
        Assert.InRange(mill.Transform.Find("Grains").Get<ParticleSystem>().Count, 10, 150);
    }
}
