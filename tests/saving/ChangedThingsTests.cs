/*
 * Changes a thing, makes it anew from its state and checks that the change is still there. Make
 * spawns a template in the empty "Void" scene, and MakeAnew copies a thing together with its
 * state, without a save file. Three tests handle a WorldItemState themselves, because it matters
 * there when the state is built or what it is applied to. Steps between making and checking give
 * the things time to settle.
 */
using Painting;
using QuillfenVR;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Saving;

/// <summary>A saved game makes things anew, and they are as the guest left them.</summary>
public sealed class ChangedThingsTests : IDisposable
{
    private readonly TestWorld world = new();

    public ChangedThingsTests() => Resort.Open("Void");

    public void Dispose() => world.Dispose();

    [Fact]
    public void AGloveStillFitsTheHandThatWoreIt()
    {
        var glove = Make<BoxingGlove>("SmugglersRock/BoxingGlove");
        glove.SetHandedness(Handedness.Right);
        // The right hand's glove is the mirrored one, so its look has a negative x scale. A copy
        // that forgot the hand would be positive.
        Assert.True(MakeAnew(glove).Transform.Find("Look").LocalScale.x < 0f);
    }

    [Fact]
    public void ABottleKeepsTheColourWithWhichItWasTaken()
    {
        var bottle = Make<IceSculptingColorBottle>("Mountain/ColorBottle");
        bottle.SetColorIndex(2);
        Assert.Contains(MakeAnew(bottle).AllBelow<MeshRenderer>(), static r => r.SharedMaterial?.Name == "GreenIce");
    }

    [Fact]
    public void ABrushHasTheSamePaintOnIt()
    {
        var brush = Make<PaintingBrushController>("Studio/PaintBrush");
        brush.PaintingBrushes[0].SetSimpleColorToUseForBrush(Color.Green, colorBrushTipToMatch: true);
        brush.StateChanged(); // as each save has it
        Assert.Equal(Color.Green, MakeAnew(brush).Get<PaintingBrushController>().PaintingBrushes[0].CurrentSimpleColor);
    }

    [Fact]
    public void ABrushStaysInTheLaunchersCupAndLetGoOnAnotherDayFliesBackToItsTray()
    {
        // Well away from the launcher, so that a brush that stays near the cup can't pass for one
        // that flew back.
        var tray = new Vector3(3f, 0f, 1f);
        var brush = Assets.Load<WorldItem>("Studio/SoftBrush").Copy(tray, Quaternion.Identity);
        var launcher = MakeLauncher();
        Assert.NotNull(launcher.GetBelow<AttachItemAssimilator>().Assimilate(brush).ForceAttachTo(launcher.GetAttachPoint("Cup"), playEffects: false, mute: true));
        FindInCup();
        var left = launcher.WorldItem.BuildWorldItemState(representsInstance: false);
        // The old launcher goes before the new one is made, so that only the state can bring the
        // brush back.
        EngineObject.DestroyNow(launcher.SceneObject);

        launcher = MakeLauncher();
        left.ApplyStateToExistingWorldItem(launcher.WorldItem);
        var taken = FindInCup();
        taken.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        taken.SceneObject.SetActive(false);
        taken.SceneObject.SetActive(true); // as when the guest comes by again
        world.Run(1.6f);
        Assert.InRange(Vector3.Distance(taken.Transform.Position, tray), 0f, 0.3f);

        // Uses the launcher variable itself, so after the reassignment it looks into the new one's
        // cup. The two seconds let the brush come to rest there first.
        AttachItem FindInCup()
        {
            world.Run(2f);
            var cup = launcher.GetAttachPoint("Cup");
            Assert.InRange(Vector3.Distance(cup.FirstAttachedItem.Transform.Position, cup.Transform.Position), 0f, 0.2f);
            return cup.FirstAttachedItem;
        }

        static AttachItem MakeLauncher() => SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Playground/Launcher"), 2f * Vector3.Back);
    }

    [Fact]
    public void AFossilStillFitsItsRockThatWasMadeSmall()
    {
        var (stand, rock) = (Make<AttachItem>("Terrace/ShrinkStand"), Make<WorldItem>("Boatyard/FossilRock"));
        Assert.NotNull(stand.GetBelow<AttachItemAssimilator>().Assimilate(rock).ForceAttachTo(stand.GetAttachPoint("Top"), playEffects: false, mute: true));
        world.Run(1f);
        var small = MakeAnew(stand).GetBelow<BreakableRock>();
        world.Run(1f);
        // The rock as a whole is small while the fossil keeps a local scale of 1. It shrinks
        // through its parent alone; shrunk once more by itself, it would no longer fit.
        Assert.InRange(small.Transform.WorldScale.x, 0.1f, 0.8f);
        Assert.Equal(1f, small.Transform.Find("Ammonite").LocalScale.x, 0.001f);
    }

    [Fact]
    public void TheStripOfAChipBagStillLooksLikeTheBag()
    {
        var bag = Make<WorldItem>("Kitchenette/HotChips");
        var strip = bag.AllBelow<ColorableItem>().Single(static c => c.Name == "BagTab");
        // Makes sure the strip has a colour of its own, or the comparison at the end would prove
        // little.
        Assert.NotEqual(Color.White, strip.CurrentColor);
        // Torn off first, so that the copy is of the strip alone and can't get its colour from a
        // bag above it.
        strip.WorldItem.GetPropertyItem<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.Equal(strip.CurrentColor, MakeAnew(strip).Get<ColorableItem>().CurrentColor);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ABottleHasTheSameCapOnIt(bool isBent)
    {
        var bottle = Make<AttachItem>("GuestRoom/FizzBottle");
        if (isBent)
        {
            var cap = bottle.GetAttachPoint("Mouth").FirstAttachedItem;
            // A cap that has been off once goes back on bent. The steps let the bottle notice each
            // change before the next.
            cap.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            world.Step(2);
            Assert.NotNull(cap.ForceAttachTo(bottle.GetAttachPoint("Mouth"), playEffects: false, mute: true));
            world.Step(2);
        }
        var anew = MakeAnew(bottle);
        // The second round comes after switching the copy off and on, which must not exchange the
        // cap.
        for (int visit = 0; visit < 2; visit++)
        {
            world.Step(2);
            // The bent cap is there in both cases and only its being active differs, hence the
            // search among inactive ones.
            Assert.Equal(isBent, anew.AllBelow<Transform>(includeInactive: true).Single(static t => t.Name == "Bent").SceneObject.ActiveInHierarchy);
            anew.SceneObject.SetActive(false);
            anew.SceneObject.SetActive(true);
        }
    }

    [Fact]
    public void ASandwichIsAsThick()
    {
        var slices = Array.ConvertAll((string[])["Bread", "Ham", "Bread"], s => Make<SandwichSliceItem>($"Items/{s}"));
        var sandwich = SandwichManager.Instance.CreateSandwichFromOrderedSlices(slices);
        world.Step(2);
        var anew = MakeAnew(sandwich);
        world.Step(2);
        Assert.Equal(Heights(sandwich.WorldItem), Heights(anew));

        // Heights are in the item's own space, so the place of the copy doesn't matter, and
        // rounded to four places, so tiny differences in floats don't either.
        static float[] Heights(WorldItem item) => [.. item.GetPropertyItem<SandwichItem>().GetAllSlices()
            .Select(s => MathF.Round(item.Transform.ToLocalPoint(s.Middle).y, 4))];
    }

    [Fact]
    public void ASnowballFromASmallHeapIsAsLargeAsAny()
    {
        var heap = Make<GrabbableSpawner>("Mountain/SnowPile");
        heap.Transform.LocalScale *= 0.75f;
        var hand = Rig.Hands[0].InteractionHandController;
        hand.GrabGrabbable(heap.GetBelow<GrabbableItem>());
        world.Step(2);
        Assert.Equal("Snowball", hand.CurrGrabbedItem.Name);
        // The heap is at 0.75, so a snowball that took over its scale would fail here.
        Assert.Equal(1f, hand.CurrGrabbedItem.Transform.WorldScale.x, 3);
    }

    [Fact]
    public void ACopyComesFromNowhereAndShowsTheThingAsItWas()
    {
        var pot = Make<WorldItem>("Items/Pot");
        var lid = pot.Get<AttachItem>().AttachPoints.First(static p => p.HasChildren).FirstAttachedItem.WorldItem;
        foreach (var part in (WorldItem[])[pot, lid]) Origin.Set(part, part.Name);
        // Copied before the lid is knitted, so this state must stay without it when the pot's own
        // is built again two lines on. Hence 0 knits here and 1 for the other two copies.
        var scanned = pot.BuildWorldItemState(representsInstance: true).Copy();
        lid.Add<KnitItem>().SetKnitColor(Color.Red);
        pot.BuildWorldItemState();
        foreach (var (copy, knits) in new[] { (scanned.InstantiateItemFromSerializedInfo(), 0), (pot.CloneFromState(), 1), (MakeAnew(pot.Get<AttachItem>()), 1) })
        {
            world.Step();
            // Pot and lid both had an origin set above. Exactly two items are expected in each
            // copy, both with none.
            Assert.Equal([null, null], copy.AllBelow<WorldItem>().Select(Origin.Of));
            Assert.Equal(knits, copy.AllBelow<KnitItem>().Length);
        }
    }

    [Fact]
    public void WhatWasPackedStaysAsItWasForWhoQuitsOnTheWay()
    {
        var (camera, brush) = (Make<WorldItem>("Player/OwnHoverCamera"), Make<WorldItem>("Studio/PaintBrush"));
        brush.Transform.SetParent(camera.Transform);
        WorldItemState[] packed = [camera.BuildWorldItemState(representsInstance: true), brush.BuildWorldItemState(representsInstance: true)];
        // Noted before quitting, as the number that the packed state must still have after the
        // brush is gone and dirty items are rebuilt.
        int behaviours = packed[1].PropertyItemStates.Length;
        World.Current.Quit();
        EngineObject.DestroyNow(camera.SceneObject);
        // The camera took the brush with it as its child, so the rebuild meets destroyed things.
        // What was packed may not change through that.
        WorldItemTrackingManager.Instance.RebuildDirtyWorldItems(maxTimeToSpend: 1f);
        Assert.Equal("OwnHoverCamera", packed[0].UniqueName);
        Assert.Equal(behaviours, packed[1].PropertyItemStates.Length);
    }

    /// <summary>
    /// One step is made before the thing is handed over, so that tests don't change it in the frame
    /// in which it was spawned.
    /// </summary>
    private T Make<T>(string template) where T : Component
    {
        var thing = SpawnUtils.SpawnFromTemplate<T>(Assets.Load<SceneObject>(template), Vector3.Up);
        world.Step();
        return thing;
    }

    /// <summary>
    /// Copies the whole item to which the behaviour belongs, with its state. It makes no step, so
    /// callers that need the copy settled step the world themselves.
    /// </summary>
    private static WorldItem MakeAnew(PropertyItem thing) =>
        thing.WorldItem.InstantiateCopy(Vector3.Up, Quaternion.Identity, parent: null, includeState: true);
}
