/*
 * Checks how items turn to ice and come back. A chest with FreezeItemsIfBelowTemperature, a
 * ConvertToIceBlock component or a direct Encase puts an item into an IceBlockWithItem, and
 * MeltableItem.Melt lets it out again. The constructor opens the Overlook and runs it for a second
 * before each test, so that the chest can be found; Dispose ends that world. Time passes in a test
 * only through the world helper, so each check comes after the run or step that its effect needs.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>What the cold chest on the weather tower does.</summary>
public sealed class IceTests : IDisposable
{
    private readonly TestWorld world = new();

    public IceTests()
    {
        Resort.Open("Overlook");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    private static WorldItem Make(string template, Vector3 at) => SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>(template), at);
    /// <summary>
    /// Searches the scenes anew at each use, so a test that follows one block through its melting
    /// keeps it in a local.
    /// </summary>
    private static IceBlockWithItem[] Blocks => [.. World.Current.Scenes.FindAll<IceBlockWithItem>()];
    private static FreezeItemsIfBelowTemperature Chest => Find<FreezeItemsIfBelowTemperature>();

    [Fact]
    public void ThingsFreezeOneByOneAndThawAsTheyWere()
    {
        var inside = Chest.ItemZone.Transform.Position;
        var apple = Make("Items/Apple", inside + (Vector3.Right * 0.08f));
        // The bite marks this apple: it must show in the block's name, and again in the copy made
        // from saved state.
        apple.GetPropertyItem<EdibleItem>().TakeBite(null);
        Make("Items/Duck", inside + (Vector3.Left * 0.1f));
        Make("Wardrobe/Monocle", inside + (Vector3.Back * 0.1f));
        // The waits add up to 1.4, 2.4 and 4.4 seconds, with one, two and still two blocks, though
        // three things lie in the chest.
        world.Run(seconds: 1.4f);
        Assert.Single(Blocks);
        world.Run(seconds: 1f);
        Assert.Equal(2, Blocks.Length);
        world.Run(seconds: 2f);
        Assert.Equal(2, Blocks.Length); // ice doesn't freeze again, nor does glass at all

        // Found by its data, because the test doesn't fix whether the apple or the duck freezes
        // first.
        var block = Blocks.First(b => b.WorldItemDataOfItemWithin == apple.Data);
        Assert.Equal(
            ("Frozen Half Eaten Apple", false, true),
            (block.WorldItem.ItemName, apple.SceneObject.ActiveInHierarchy, IceBlockWithItem.HasEdibleItemInside(block.WorldItem)));

        // A saved block has the same apple in it.
        var copy = block.WorldItem.BuildWorldItemState(representsInstance: true).InstantiateItemFromSerializedInfo(new Vector3(0f, 3f, 0f), Quaternion.Identity);
        copy.Get<MeltableItem>().Melt(immediate: true);
        world.Step(2);
        // The variable still refers to the same block; it equals null because the engine object
        // was destroyed in melting.
        Assert.True(copy == null);
        // The original apple is still inside the first block, so it is left out by reference. What
        // remains must be a second apple with the same data, the one bite and the cold of the ice.
        Assert.Contains(World.Current.Scenes.FindAll<EdibleItem>(), e => e != apple.Get<EdibleItem>() && e.WorldItem.Data == apple.Data && e.NumberOfBitesTaken == 1 && e.WorldItem.GetPropertyItem<TemperatureItem>().TemperatureCelsius < -20f);

        block.Get<MeltableItem>().Melt(immediate: true);
        world.Step(2);
        // Here the very same apple returns, not a copy, and it must be usable again: active,
        // grabbable and moved by physics.
        Assert.True(apple.SceneObject.ActiveInHierarchy && apple.GrabbableItem.Enabled && !apple.Get<Body>().IsKinematic && block == null);
    }

    [Theory] // what lies between two crackers, and whether somebody has ordered it
    [InlineData("ChocolateSlab Marshmallow", true)]
    [InlineData("ChocolateSlab", false)]
    public void TheIceKnowsAFavouriteSandwich(string filling, bool isFavourite)
    {
        // Select is lazy, so the slices are made when the next line spreads them, once and from
        // the bottom up. Four of them lie at heights 3, 3.05, 3.1 and 3.15, and that order is the
        // order of the sandwich.
        var slices = $"Cracker {filling} Cracker".Split(' ').Select(static (s, i) => Make($"Forest/{s}", new(0f, 3f + (0.05f * i), 0f)).Get<SandwichSliceItem>());
        var sandwich = SandwichManager.Instance.CreateSandwichFromOrderedSlices([.. slices]);
        var block = Make("Items/IceBlockWithItem", new(0f, 4f, 0f));
        block.Get<IceBlockWithItem>().Encase(sandwich.WorldItem);
        Assert.Equal(isFavourite, IceBlockWithItem.HasEfficiencyBotsFavoriteSmore(block));
    }

    [Fact]
    public void AMouseIsEnough()
    {
        world.GoTo("Lookout/AtTheFan");
        world.Take(Find<WorldItem>("Apple"));
        world.PutOn(Chest.ItemZone.Transform.Position);
        world.Run(seconds: 2.5f);
        world.Take(Blocks.Single().WorldItem);
    }

    [Fact]
    public void AFrozenThingIsStillThereAfterAJourney()
    {
        // Counts inactive items too, since a frozen thing is inactive within its block. Ducks in
        // the Beach scene are left out, so that the journey there can't change the sum.
        static int Ducks() =>
            World.Current.Scenes.FindAll<WorldItem>(includeInactive: true)
                .Count(static i => i.Data != null && i.Data.Name == "Duck" && i.SceneObject.Scene?.Name != "Beach");
        int before = Ducks();
        Chest.TryFreezeItem(Make("Items/Duck", new Vector3(0.9f, 0.3f, -1.5f)));
        world.Run(seconds: 1f);
        world.TravelTo("Beach");
        world.TravelTo("Overlook");
        Assert.Equal("Duck", Blocks.Single().WorldItemDataOfItemWithin.Name);
        // One more than before: the frozen duck was neither lost on the way nor doubled by
        // loading.
        Assert.Equal(before + 1, Ducks());
    }

    [Fact]
    public void AHandKeepsWhatFreezesAndThawsInIt()
    {
        var hand = Rig.Hands[1].InteractionHandController;
        var apple = Make("Items/Apple", hand.Transform.Position);
        hand.ReGrabGrabbable(apple.GrabbableItem);
        // The chest is asked directly, so no waiting is needed: the block is in the hand when the
        // call returns.
        Assert.True(Chest.TryFreezeItem(apple));
        var block = Blocks.Single();
        Assert.Equal(block.GrabbableItem, hand.CurrGrabbedItem);
        world.Run(seconds: 2f);
        Assert.True(IsDone("FrozenSolid")); // it is remembered
        block.Get<MeltableItem>().Melt(immediate: true);
        // No step lies between melting and this check, so the hand must change over to the apple
        // within the call to Melt.
        Assert.Equal(apple.GrabbableItem, hand.CurrGrabbedItem);
    }

    [Fact]
    public void TheBackpackKeepsNoWater()
    {
        var backpack = BackpackShoulderZone.LastAwokenShoulderZone.Backpack;
        Play("0: { head: { at: [0 1.6 0] } right: { at: [.2 1.5 -.25] in: 20 grip: down } }");
        world.Step(30);
        var hand = Rig.Hands[1].InteractionHandController;
        var apple = Make("Items/Apple", hand.Transform.Position);
        hand.ReGrabGrabbable(apple.GrabbableItem);
        Chest.TryFreezeItem(apple);
        // A slow melt, unlike in the other tests. After twenty steps the block still has to be
        // melting, so that letting go drops a half-thawed block into the backpack. Three steps
        // later the slot must hold the apple itself, and no block may be left.
        Blocks.Single().Get<MeltableItem>().Melt(immediate: false);
        world.Step(20);
        Assert.True(Blocks.Single().IsMelting);
        Play("0: { right: { grip: up } }");
        world.Step(3);
        Assert.Equal(apple, backpack.Inventory[0].FirstAttachedItem?.WorldItem);
        Assert.Empty(Blocks);
    }

    [Fact]
    public void WhatStartsFrozenThawsForGood()
    {
        Make("Mountain/FrozenCookie", new(3f, 1.5f, 3f));
        world.Run(seconds: 0.2f);
        var block = Blocks.Single();
        Assert.Equal("Frozen Cookie", block.WorldItem.ItemName);
        WorldItem cookie = null;
        // The event hands over the thawed cookie before the block is destroyed, which gives the
        // test its only reference to it.
        block.OnItemReleasedPreDestroy += (_, released) => cookie = released;
        block.Get<MeltableItem>().Melt(immediate: true);
        // Both cookies get the same 0.2 seconds in which the template froze at the start. Neither
        // the thawed one nor a clone of its state may turn to ice again.
        var again = cookie.CloneFromState();
        world.Run(seconds: 0.2f);
        Assert.Empty(Blocks);
        Assert.True(again.SceneObject.ActiveInHierarchy);
    }

    /// <summary>A cookie freezes beside its neighbours, a monocle doesn't, and ice is ice.</summary>
    [Theory]
    [InlineData("Items/Cookie", true)]
    [InlineData("Wardrobe/Monocle", false)]
    [InlineData("Items/IceBlockWithItem", null)]
    public void OnlyWhatHasATemperatureFreezesWhenAsked(string kind, bool? freezes)
    {
        var shelf = new SceneObject("Shelf");
        var item = Make(kind, new(3f, 1.5f, 3f));
        // The parent lets the test see that the block takes the item's place in the hierarchy.
        item.Transform.SetParent(shelf.Transform);
        var frost = item.Add<ConvertToIceBlock>();

        var block = frost.ConvertToIce();
        // Null stands for a thing that is ice already: the call must give back that same block,
        // which yields null and matches. A different block would yield true and fail. For the
        // other kinds it only matters whether a block came back.
        Assert.Equal(freezes, freezes is null ? block.WorldItem == item ? null : true : block is not null);
        if (freezes is true) Assert.Equal((shelf.Transform, false), (block.Transform.Parent, block.Get<Body>().IsKinematic));
        // A second request gives nothing, whichever way the first one went.
        Assert.Null(frost.ConvertToIce());
    }

    [Fact]
    public void AFrozenPhotoInTheBackpackDoesNotLieAbout()
    {
        Play("0: { head: { at: [0 1.6 0] } right: { at: [.2 1.5 -.25] in: 20 grip: down } }");
        world.Step(30);
        var hand = Rig.Hands[1].InteractionHandController;
        var photo = Make("Photos/CameraPicture", hand.Transform.Position);
        hand.ReGrabGrabbable(photo.GrabbableItem);
        var block = ConvertToIceBlock.Freeze(photo, Assets.Load<IceBlockWithItem>("Items/IceBlockWithItem"), celsius: -25f);
        Play("0: { right: { grip: up } }");
        world.Step(3);
        Assert.True(block.WorldItem.GetPropertyItem<AttachItem>().HasParent);

        // Makes one photo more than the limit for loose ones, so a limit of 10 gives 11. They are
        // kinematic and a metre apart, so they stay where they are put while the limit is applied.
        for (int i = 0; i <= CameraToolManager.Instance.LoosePictureAndPaintingLimit; i++)
            Make("Photos/CameraPicture", new(40f + i, 5f, 0f)).Get<Body>().IsKinematic = true;
        world.Run(2f);
        Assert.True(block);
    }
}
