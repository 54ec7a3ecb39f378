/*
 * Spawns galley machines and foods from templates into an empty test world and works them through
 * their components: hinges are set or locked, items are force-attached, and fluid drops go
 * straight into the impact zones. The constructor lays the ground that the templates stand on, and
 * Dispose ends the world after the test. In between, a test acts, steps or runs the world so that
 * the components can react, and then reads names, colors, scales or attachments. Machines and
 * foods come from Make, while Find picks up what a machine has produced by itself.
 */
using QuillfenVR;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Food;

/// <summary>The galley's machines, fed by nobody's hands.</summary>
public sealed class StationTests : IDisposable
{
    private readonly TestWorld world = new();

    /// <summary>
    /// xUnit builds a new instance for each test and each theory row, so no row sees another's
    /// items. The field initializer has already made the world when this body runs, and the five
    /// steps let the storage and the temperature area start before a test spawns anything.
    /// </summary>
    public StationTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Make<TemperatureSceneArea>();
        world.Step(5);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Without a position the thing lands at the origin, so tests with several loose things give
    /// them different places to keep them from overlapping at the start.
    /// </summary>
    private static T Make<T>(string template, Vector3 at = default) where T : class => SpawnUtils.SpawnFromTemplate<T>(Assets.Load<SceneObject>(template), at);

    // ---- waffles ----

    [Theory] // rows of cells from below, quads with a pocket's floor, cells that are left
    [InlineData("11 11", 4, 4)] // one pocket with cut corners
    [InlineData("1000 0000 0000 0000", 0, 1)]
    [InlineData("11 01", 4, 4)] // the missing corner is only cut
    [InlineData("0110 0110", 0, 4)] // no whole block: flat
    [InlineData("111111 111111 111111 111111 110111 111111", 32, 35)] // a hole stays, and takes its pocket along
    public void AWaffleHasAPocketInEachWholeBlock(string rows, int floors, int cells)
    {
        string[] lines = rows.Split(' ');
        var solid = new bool[lines[0].Length, lines.Length];
        // One index walks the whole grid: the remainder by the row length is x, the quotient is
        // the row. In "11 01", i = 2 gives x 0 in row 1, which is the '0'. The rows must be as
        // long as the first one.
        for (int i = 0; i < solid.Length; i++) solid[i % lines[0].Length, i / lines[0].Length] = lines[i / lines[0].Length][i % lines[0].Length] == '1';
        var skin = WaffleShape.Bake(solid, 1f, 0.3f, Color.White, Color.Black);

        // The skin looks outwards if it holds a volume.
        float volume = 0f;
        int lying = 0;
        for (int i = 0; i < skin.Quads.Length; i += 4)
        {
            var quad = Array.ConvertAll(skin.Quads[i..(i + 4)], c => skin.Positions[c]);
            // Each quad is split into triangles 0-1-2 and 0-2-3, and each triangle spans a signed
            // tetrahedron with the origin, a sixth of the triple product. Over a closed skin these
            // add up to its volume. With the winding turned round the sum would be negative and
            // miss the lower bound. Four cells must give 2.8 to 16.
            volume += (Vector3.Dot(quad[0], Vector3.Cross(quad[1], quad[2])) + Vector3.Dot(quad[0], Vector3.Cross(quad[2], quad[3]))) / 6f;
            // A pocket's floor is recognised by its depth alone: the four corners lie at exactly z
            // = 0.5.
            if (quad.All(static p => p.z == 0.5f)) lying++;
        }
        Assert.InRange(volume, cells * 0.7f, cells * 4f);
        // Blocks are two by two cells, counted from the grid's corner. Six by six cells make nine
        // blocks, the hole spoils one, and the eight left have four floor quads each, which is 32.
        // In "0110 0110" the four cells straddle two blocks, so neither gets a pocket.
        Assert.Equal(floors, lying);
        // The count is taken from the baked skin and not from the input, because baking may fill
        // cells: "11 01" goes in with three and comes out with four.
        Assert.Equal(cells, skin.Solid.Cast<bool>().Count(static s => s));
    }

    [Fact]
    public void AWaffleRemembersWhatItWas()
    {
        var (waffle, apple) = (Make<WaffleItem>("Items/Waffle", new(0, 1, 0)), Make<WorldItem>("Items/Apple"));
        waffle.RenderItemToWaffle(apple, instant: false);
        // The name changes when the shaping is done, which ends the loop early. The limit of 500
        // steps turns a waffle that never finishes into a failed assertion instead of a hang.
        for (int i = 0; i < 500 && waffle.WorldItem.ItemName == "Waffle"; i++) world.Step(); // it is shaped meanwhile
        // The variable still holds its reference, so this asks the engine's own comparison, which
        // treats a destroyed object as null. Assert.Null would look at the bare reference and
        // fail.
        Assert.True(apple == null);
        Assert.Equal("Apple Waffle", waffle.WorldItem.ItemName);
        Assert.True(WaffleItem.WaffledItemIsWID(waffle.WorldItem, Assets.Load<WorldItemData>("Items/Apple")));
        Assert.InRange(waffle.Get<PhysicsItem>().LocalBounds.Size.x, 0.18f, 0.2f); // nothing is drawn here: all its cells are covered

        // Both ways of copying are covered, the live clone and the one rebuilt from saved state,
        // and both must keep the name as well as the cells.
        foreach (var copy in (WaffleItem[])[waffle.Clone(), waffle.WorldItem.CloneFromState().GetPropertyItem<WaffleItem>()])
        {
            world.Step(5);
            Assert.Equal("Apple Waffle", copy.WorldItem.ItemName);
            Assert.Equal(waffle.CellDatas, copy.CellDatas);
        }
    }

    [Fact]
    public void ACopyOfAWaffleNeedsNoNewPicture()
    {
        var waffle = Make<WaffleItem>("Items/Waffle", new(0, 1, 0));
        waffle.RenderItemToWaffle(Make<WorldItem>("Items/Apple"), instant: true);
        world.Step(5);
        // The single hit is the clone's own WorldItem. Inactive objects are searched too, since a
        // thing kept inside a waffle may be switched off, as the creature further down is.
        Assert.Single(waffle.Clone().AllBelow<WorldItem>(includeInactive: true)); // no other apple sits for it
    }

    [Theory] // thing, what it hangs on
    [InlineData("Theater/SeaQuiz", "Theater/CartridgeInStand")]
    [InlineData("Wardrobe/SunGlasses", "Wardrobe/GlassesOnNose")]
    public void AWaffleHangsWhereTheThingDid(string name, string relation)
    {
        var (waffle, thing, other) = (Make<WaffleItem>("Items/Waffle", new(0, 1, 0)), Make<WorldItem>(name, new(0, 2, 0)), Make<WaffleItem>("Galley/AppleWaffle", new(0, 3, 0)));
        world.Step(2);
        waffle.RenderItemToWaffle(thing, instant: true);
        var hanging = Assets.Load<AttachRelationData>(relation);
        // The waffle takes over the attach point of the thing it was made from. The ready-made
        // apple waffle is the counterpart: it came from something without this relation and must
        // have no such point.
        Assert.True(waffle.Get<AttachItem>().GetAttachPoint(hanging).SceneObject.ActiveInHierarchy);
        Assert.Null(other.Get<AttachItem>().GetAttachPoint(hanging));
        Assert.Equal("Apple Waffle", other.WorldItem.ItemName);
        if (name == "Theater/SeaQuiz") Assert.Equal(3, TriviaCartridge.Of(waffle.WorldItem).QuizData.Length);
    }

    [Fact]
    public void AWaffleOnAWaffleIsCopiedAsWhatItIs()
    {
        var nose = Make<WaffleItem>("Items/Waffle", new(0, 1, 0));
        nose.RenderItemToWaffle(Make<WorldItem>("Wardrobe/SunGlasses", new(0, 2, 0)), instant: true);
        var glasses = Make<WaffleItem>("Items/Waffle", new(0, 3, 0));
        glasses.RenderItemToWaffle(Make<WorldItem>("Wardrobe/ReadingGlasses", new(0, 2, 0)), instant: true);
        Assert.NotNull(glasses.Get<AttachItem>().ForceAttachTo(nose.Get<AttachItem>(), playEffects: false, mute: true));
        var copy = nose.Clone();
        // The two names must differ, or the next check could be met by the copy's own name instead
        // of that of the waffle attached to it.
        Assert.NotEqual(nose.WorldItem.ItemName, glasses.WorldItem.ItemName);
        Assert.Equal(glasses.WorldItem.ItemName, copy.Transform.AllBelow<WaffleItem>().Last().WorldItem.ItemName);
    }

    [Fact]
    public void AWaffledCreatureFreesItself()
    {
        var (waffle, creature) = (Make<WaffleItem>("Items/Waffle", new(0, 1, 0)), Make<WorldItem>("Items/Duck"));
        creature.SceneObject.Add<LivingThingController>();
        world.Step(2);
        waffle.RenderItemToWaffle(creature, instant: true);
        // A living thing is only switched off while it is in the waffle, where the apple above was
        // destroyed. That is why the same object can come back two seconds later.
        Assert.False(creature.SceneObject.ActiveInHierarchy);
        world.Run(2f);
        Assert.True(waffle == null);
        Assert.True(creature.SceneObject.ActiveInHierarchy);
    }

    [Theory]
    [InlineData("Waffle")]
    [InlineData("Pancake")]
    public void ItHasTheSameColorTheNextDay(string name)
    {
        var food = Make<WorldItem>($"Items/{name}", new(0, 1, 0));
        if (food.TryGet(out WaffleItem waffle)) waffle.RenderItemToWaffle(Make<WorldItem>("Items/Apple"), instant: true);
        else food.Get<PancakeItem>().SetWorldItemContents(Assets.Load<WorldItemData>("Items/BerryFluid"));
        // Taken before any dyeing or cooking, so that the cooked color can be held against it.
        var raw = food.OverallColor;
        Compare();
        food.Get<ColorableItem>().ChangeColor(Color.Blue);
        Compare();
        food.Get<CookableItem>().SetToCooked(playSound: false);
        Assert.NotEqual(raw, food.OverallColor);
        Compare();
        food.Get<ColorableItem>().ChangeColor(Color.Blue);
        Compare();
        Assert.Equal(Color.Blue, food.Get<ColorableItem>().CurrentColor);

        // Rebuilds the food from its saved state and compares both the visible color and the one
        // that was set. It runs on the plain, the dyed, the cooked and the again dyed food,
        // because cooking and dyeing both act on the color and either could be lost in saving.
        void Compare()
        {
            var copy = food.CloneFromState();
            world.Step(3);
            Assert.Equal((food.OverallColor, food.Get<ColorableItem>().CurrentColor), (copy.OverallColor, copy.Get<ColorableItem>().CurrentColor));
        }
    }

    // ---- pancakes ----

    [Fact]
    public void BatterMakesAPancakeThatGrowsOnlyOnThePlate()
    {
        Make<SceneObject>("Galley/Griddle");
        var catches = Find<ParticleImpactZone>("Catch");
        var (batter, berries) = (Assets.Load<WorldItemData>("Items/PlainFluid"), Assets.Load<WorldItemData>("Items/BerryFluid"));
        Pour(batter, 1);
        var pancake = Find<PancakeItem>();
        // A single drop is enough to start a pancake, and it starts at this radius. Later batter
        // widens it until the maximum is reached.
        Assert.Equal(0.04f, pancake.Radius, 0.001f);

        Pour(berries, 60); // the plate catches it: no berries on this one
        Assert.Equal(0.04f, pancake.Radius, 0.001f);
        Pour(batter, 90);
        Assert.Equal(0.07f, pancake.Radius, 0.001f);
        Pour(batter, 120);
        Assert.True(pancake.IsAtMaxRadius);
        // The pancake lies on the griddle for 271 frames in all, so it may be cooked by now. The
        // prefix is removed to make the check independent of that.
        Assert.Equal("Plain Pancake", pancake.WorldItem.ItemName.Replace("Cooked ", ""));

        // Hides the method of the same name in the class: it takes loaded fluid data and always
        // feeds the griddle's zone. One drop falls per step, so the frame count sets both the
        // amount and the time that passes.
        void Pour(WorldItemData fluid, int frames)
        {
            for (int i = 0; i < frames; i++)
            {
                var drop = new FluidImpactParticleManager.FluidImpactDetails();
                drop.Add(fluid, fluid.OverallColor, 1f);
                catches.ApplyFluidImpact(drop);
                world.Step();
            }
        }
    }

    // ---- pies ----

    [Theory] // what was in the oven, and with a + on the last thing; what comes out of it, and what lies on top
    [InlineData("Apple Banana", "Pie", "AppleSlice BananaSlice AppleSlice", "A delicious Pie made of Apple and Banana.")]
    [InlineData("Bread TomatoSlice Ham", "Pizza Pie", "Ham Ham Ham", "A delicious Pizza Pie made of Ham")]
    [InlineData("Duck", "Pie", "", "A delicious Pie made of Duck")]
    [InlineData("Bread +TomatoSlice +Ham", "Pizza Pie", "Ham Ham Ham", "A delicious Pizza Pie made of Ham")]
    [InlineData("Bread +Ham", "Pie", "Bread Bread Bread", "A delicious Pie made of Sandwich")]
    public void TheOvenBakesWhatIsInIt(string ingredients, string name, string toppings, string description)
    {
        var oven = Make<RecipeOven>("Galley/Oven");
        PieSliceItem made = null;
        // Stays null until the oven announces a slice, which lets the test tell a bake in progress
        // from a finished one.
        oven.OnCreatedPieSlice += (_, slice) => made = slice;
        var (door, dial) = (oven.Transform.Find("Door").Get<GrabbableHinge>(), oven.Transform.Find("Dial").Get<GrabbableHinge>());
        world.Run(1.1f); // until then slices count as just let go of, and stick together
        float x = -0.24f;
        AttachPoint top = null;
        foreach (string ingredient in ingredients.Split(' '))
        {
            // The step is added before use, so three ingredients lie at x = -0.15, -0.06 and 0.03,
            // side by side on the oven floor.
            var item = Make<WorldItem>($"Items/{ingredient.TrimStart('+')}", new(x += 0.09f, 0.09f, 0));
            var slice = item.Get<SandwichSliceItem>();
            // A + joins this slice's bottom face to the top of the previous thing. The first
            // ingredient can't have one, as there is no top yet.
            if (ingredient[0] == '+') slice.BottomFaceAttachPoint.ForceAttachTo(top, playEffects: false, mute: true);
            world.Step(5);
            // Once slices are joined, the free top face belongs to the sandwich and no longer to
            // the single slice, so the sandwich is asked first. A food that can't be sliced into a
            // sandwich, such as the duck, leaves null here.
            top = item.GetAbove<SandwichItem>()?.TopFaceAttachPoint ?? slice?.TopFaceAttachPoint;
        }
        dial.LockUpper(); // with the door open nothing happens
        world.Step(20);
        Assert.False(dial.IsUpperLocked);

        // The door has to be shut before the dial is turned, since the dial springs back while it
        // is open.
        door.LockUpper();
        dial.LockUpper();
        // Nothing may be ready after four seconds, and the slice must be there after six.
        world.Run(4f);
        Assert.Null(made);
        world.Run(2f);
        // Bread, tomato and ham make a pizza whether they lie loose or stacked. Bread with ham
        // alone is no recipe and goes into the pie as one ingredient, a Sandwich.
        Assert.Equal(name, made.WorldItem.ItemName);
        Assert.Equal(description, made.WorldItem.ItemDescription);
        // The toppings are read in the order of the attach points. Two ingredients on three spots
        // start over: apple, banana, apple.
        Assert.Equal(
            toppings,
            string.Join(
                ' ',
                made.Get<AttachItem>().AttachPoints.Where(static p => p.Name.StartsWith("Spot") && p.HasChildren)
                    .Select(static p => p.FirstAttachedItem.Name)));
        Assert.All(
            made.AllBelow<AttachItem>().Where(static t => t.Name is "Ham" or "Bread"), // larger than the slice
            static t => Assert.InRange(t.Transform.WorldScale.x, 0.1f, 0.7f));
        // Splitting at the + as well gives the bare names. An ingredient may remain in the world
        // only as a topping, which has a parent; a loose one was not used up.
        Assert.DoesNotContain(World.Current.Scenes.FindAll<WorldItem>(), i => ingredients.Split(' ', '+').Contains(i.Name) && !i.GetPropertyItem<AttachItem>().HasParent);

        // Switching the oven off and on stands for leaving and coming back, after which its status
        // must be ready again.
        oven.SceneObject.SetActive(false); // the guest goes elsewhere
        oven.SceneObject.SetActive(true);
        Assert.Equal("READY", oven.Transform.Find("Status").Get<Engine.Text>().Value);
    }

    [Fact]
    public void APieKnowsTheIceCreamOnIt()
    {
        var pie = Make<PieSliceItem>("Items/PieSlice");
        foreach (string flavour in (string[])["Vanilla", "Strawberry", "Mint", "Chocolate"])
        {
            var scoop = Make<AttachItem>($"Lookout/{flavour}Scoop", new(0f, 0.5f, 0f));
            world.Step(5);
            scoop.ForceAttachTo(pie.Transform.Find("IceCream").Get<AttachPoint>(), playEffects: false, mute: true);
            Assert.True(PieSliceItem.DoesContainIceCream(pie.WorldItem), flavour);
            // The scoop is taken off again so that the next flavour finds the spot empty, and so
            // that the answer is seen to follow what is attached now.
            scoop.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            Assert.False(PieSliceItem.DoesContainIceCream(pie.WorldItem));
        }
    }

    [Theory]
    [InlineData(0.14f, -0.24f)] // on the rack, before the oven
    [InlineData(0.12f, -0.44f)] // on the door
    public void WhatLiesOnRackOrDoorGoesInWithThem(float height, float ahead)
    {
        var oven = Make<RecipeOven>("Galley/Oven");
        var door = oven.Transform.Find("Door").Get<GrabbableHinge>();
        world.Run(0.5f);
        var apple = Make<WorldItem>("Items/Apple", new(0, height, ahead));
        world.Run(1f);
        // The door closes in small steps, about fifty, so that physics can carry the apple along.
        // The value stays below 1 in the loop, and LockUpper does the last bit.
        for (float shut = 0f; shut < 1f; shut += 0.02f)
        {
            door.SetNormalizedAxisValue(shut);
            world.Step();
        }
        door.LockUpper();
        world.Run(0.5f);
        Assert.InRange(apple.Transform.Position.z, -0.12f, 0.15f);
        Assert.InRange(apple.Transform.Position.y, 0.1f, 0.2f);
        // Whatever moved the apple inwards must have let go of it, so that it lies free in the
        // oven.
        Assert.Null(apple.Transform.Parent);
    }

    // ---- slices ----

    [Theory] // food, its slice, and whether any food is left
    [InlineData("Orange", "OrangeSlice", true)]
    [InlineData("Duck", "MysteryPatty", false)]
    public void EachPullAtTheSlicerMakesASlice(string food, string slice, bool isLeft)
    {
        var (slicer, item) = (Make<SliceMakerMachine>("Galley/Slicer"), Make<WorldItem>($"Items/{food}", new(0, 0.5f, 0)));
        var lever = slicer.Transform.Find("Lever").Get<GrabbableHinge>();
        LayOn(slicer, item);
        int cuts = 0;
        slicer.OnSliceMade += (_, _) => cuts++;
        for (int i = 0; i < 2; i++) // the first slice is in the way of a second one
        {
            // A cut needs the lever pulled fully and brought back, with time for the machine to
            // follow each way.
            lever.SetNormalizedAxisValue(1f);
            world.Step(30);
            lever.SetNormalizedAxisValue(0f);
            world.Step(40);
        }
        Assert.Equal(1, cuts);
        Assert.Equal(slice, slicer.Transform.Find("Out").Get<AttachPoint>().FirstAttachedItem.Name);
        Assert.Equal(isLeft, item != null);
    }

    [Fact]
    public void TheSlicerFreesWhatIsFrozen()
    {
        var (slicer, duck, ice) = (
            Make<SliceMakerMachine>("Galley/Slicer"),
            Make<WorldItem>("Items/Duck", new(0, 0.5f, 0)),
            Make<IceBlockWithItem>("Items/IceBlockWithItem", new(0, 0.5f, 0)));
        ice.Encase(duck);
        LayOn(slicer, ice.WorldItem);
        slicer.Transform.Find("Lever").Get<GrabbableHinge>().SetNormalizedAxisValue(1f);
        world.Run(5f);
        // The ice is destroyed and the duck itself survives, so here the slicer opens the block
        // instead of cutting its content.
        Assert.True(ice == null && duck.IsActive);
    }

    /// <summary>
    /// Foods need not come with the relation that the slicer's plate asks for. Assimilate returns
    /// an attach item that has it, and this is what goes on the plate.
    /// </summary>
    private void LayOn(SliceMakerMachine slicer, WorldItem item)
    {
        world.Step(5);
        AttachItemAssimilator.Assimilate(item, [Assets.Load<AttachRelationData>("Galley/OnSlicer")], AttachItemAssimilationMode.NeedsAllRelations)
            .ForceAttachTo(slicer.Transform.Find("Plate").Get<AttachPoint>(), playEffects: false, mute: true);
    }

    // ---- drinks ----

    [Fact]
    public void TheBlenderMakesADrinkOfAnything()
    {
        var blender = Make<BlenderController>("Galley/Blender");
        var (jug, dial) = (blender.Get<FluidContainerController>(), blender.Transform.Find("Dial").Get<GrabbableHinge>());
        var orange = Make<WorldItem>("Items/Orange", new(0, 0.26f, 0));
        world.Run(1f);
        // With the dial at rest the orange must stay whole and the jug empty, so what follows is
        // the dial's doing.
        Assert.True(orange != null);
        Assert.Equal(0f, jug.FluidFullPercent);

        dial.SetNormalizedAxisValue(1f);
        world.Run(1f);
        Assert.InRange(jug.FluidFullPercent, 0.05f, 0.2f);
        world.Run(1.5f);
        Assert.True(orange == null);
        Assert.Equal("Orange", jug.CurrMajorityFluidData.Name);
        Assert.Equal(1250f, jug.ParticleCollectionZone.GetTotalQuantity(), 1f);

        // The dial is still turned up, so the blender starts on the apple at once. Half a second
        // leaves it partly blended.
        var apple = Make<WorldItem>("Items/Apple", new(0, 0.26f, 0));
        world.Run(0.5f);
        blender.SceneObject.SetActive(false); // the guest leaves
        world.Step(2);
        // Leaving in the middle must undo what blending did to the apple: it has its full size and
        // can be grabbed again.
        Assert.Equal(Vector3.One, apple.Transform.LocalScale);
        Assert.True(apple.GrabbableItem.Enabled);
    }

    // ---- hot dogs and packets ----

    private void Pour(ParticleImpactZone zone, string fluid, int frames)
    {
        var kind = Assets.Load<WorldItemData>($"Items/{fluid}");
        for (int i = 0; i < frames; i++)
        {
            var drop = new FluidImpactParticleManager.FluidImpactDetails();
            drop.Add(kind, kind.OverallColor, 1f);
            zone.ApplyFluidImpact(drop);
            world.Step();
        }
    }

    [Fact]
    public void SauceStaysOnASausageInABun()
    {
        var (bun, sausage) = (Make<HotdogBunController>("Items/HotDogBun"), Make<AttachItem>("Items/Sausage", new(0, 0.5f, 0)));
        world.Step(5);
        // The bun catches sauce only with a sausage in it, so the zone wakes up when the sausage
        // is attached.
        Assert.False(bun.Transform.Find("Catch").SceneObject.ActiveInHierarchy);
        sausage.ForceAttachTo(bun.Transform.Find("Sausage").Get<AttachPoint>(), playEffects: false, mute: true);
        world.Step(5);
        // Ketchup comes twice with mustard in between, yet one splat of each is expected: a second
        // helping joins the first.
        foreach (string fluid in "KetchupFluid MustardFluid KetchupFluid".Split(' ')) Pour(bun.Transform.Find("Catch").Get<ParticleImpactZone>(), fluid, 25);
        Assert.Equal("Ketchup Mustard", string.Join(' ', World.Current.Scenes.FindAll<HotdogSplatController>().Select(static s => s.WorldItem.ItemName).Order()));
        Assert.EndsWith("Hot Dog", bun.WorldItem.ItemName);
        Assert.Equal("A delicious Sausage, Ketchup, and Mustard Hot Dog", bun.WorldItem.ItemDescription);
        Assert.True(SandwichStatePropertyItem.HasCorrectNumberOfItems(bun.WorldItem, 4));

        var ring = Make<WorldItem>("Items/Pineapple_Slice", new(0f, 0.5f, 0f));
        Assert.False(SandwichStatePropertyItem.ContainsPineapple(bun.WorldItem));
        bun.Transform.Find("Reach").Get<AttachItemAssimilator>().Assimilate(ring).AttachItem
            .ForceAttachTo(bun.Transform.Find("Toppings").Get<AttachPoint>(), playEffects: false, mute: true);
        Assert.True(SandwichStatePropertyItem.ContainsPineapple(bun.WorldItem));

        var cheese = Make<AttachItem>("Items/Cheese", new(0f, 0.5f, 0f));
        bun.Transform.Find("Reach").Get<AttachItemAssimilator>().Assimilate(cheese.WorldItem)
            .ForceAttachTo(bun.Transform.Find("Toppings").Get<AttachPoint>(), playEffects: true, mute: true);
        // The cheese was attached with effects, so it gets time to settle before its size is
        // measured.
        world.Step(30);
        Assert.InRange(cheese.Transform.WorldScale.x, 0.3f, 0.9f);
        // The cheese is fitted to the bun by scaling, and the sauce must not be scaled along with
        // it.
        Assert.All(World.Current.Scenes.FindAll<HotdogSplatController>(), static s => Assert.Equal(1f, s.Transform.WorldScale.x, 0.01f));

        // The sauce goes with the sausage: once that is taken out, no splat may remain.
        sausage.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Step(2);
        Assert.Empty(World.Current.Scenes.FindAll<HotdogSplatController>());
    }

    [Theory]
    [InlineData("Items/Packet", "Apple")]
    [InlineData("Items/Parcel", "Duck")]
    [InlineData("Items/Parcel", "Ham")] // can be cooked, the parcel can't
    public void WaterBringsBackWhatIsInAPacket(string template, string name)
    {
        var (packet, item) = (Make<DehydratedFoodItem>(template), Make<WorldItem>($"Items/{name}", new(0, 0.5f, 0)));
        world.Step(5);
        packet.PackFood(item);
        world.Step(5);
        Assert.StartsWith("Dehydrated", packet.WorldItem.ItemName);
        Assert.NotNull(packet.AllBelow<Tidewick.Engine.Picture>()[0].SharedMaterial.MainTexture);
        Assert.False(item.SceneObject.ActiveInHierarchy);

        Pour(packet.Transform.Find("Catch").Get<ParticleImpactZone>(), "Water", 3);
        world.Step(2);
        // The packet is used up, and the very object that was packed comes back, since packing had
        // only switched it off.
        Assert.True(packet == null);
        Assert.True(item.SceneObject.ActiveInHierarchy);
    }
}
