/*
 * Checks trading at the scales: the beam, the price of a crab, what counts as lying in a pan,
 * theft, and what is kept over journeys and saved days. Goods go into one pan and the offer into
 * the other, and the Deal button completes a trade, which shows in the owner of the item. Lay,
 * Move and Trade do these steps and let the physics settle where needed. TradeShopDaysTests runs
 * several days in a row on one save slot, each opening what the last one saved.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Props;

/// <summary>Trading on the market raft.</summary>
public sealed class TradeShopTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Equal sides give the middle, 0.5; 0 is all the way to the goods and 1 all the way to the
    /// offer. Three against two moves the beam by 0.375 to 0.125, while double the value, or
    /// anything against nothing, reaches the end.
    /// </summary>
    [Theory]
    [InlineData(0, 0, .5f)]
    [InlineData(2, 2, .5f)]
    [InlineData(3, 2, .125f)]
    [InlineData(2, 3, .875f)]
    [InlineData(4, 2, 0f)]
    [InlineData(1, 0, 0f)]
    [InlineData(0, 1, 1f)]
    public void TheBeamShowsWhoGivesMore(int buy, int sell, float target) => Assert.Equal(target, ValueScaleController.BeamTarget(buy, sell), 4);

    [Fact]
    public void ThreeShellsBuyACrabAndNotOneLess()
    {
        Resort.Open("Resort");
        world.GoTo("Market/AtTheScales");
        world.Run(0.5f);
        var crab = Find<PickupableItem>("CrabForSale");
        Lay(crab, "Goods");
        Lay(Find<PickupableItem>("Shell1"), "Offer");
        Lay(Find<PickupableItem>("Shell2"), "Offer");
        Trade();
        // Two shells do not pay for the crab, so this push must change nothing.
        Assert.Equal(ItemOwnerType.TradeShop, crab.GetItemOwnership());

        // The starfish serves as the third piece of the price, beside the two shells still in the
        // pan.
        var starfish = Find<PickupableItem>("Starfish");
        Lay(starfish, "Offer");
        Trade();
        Assert.Equal(ItemOwnerType.Player, crab.GetItemOwnership());
        world.Run(2.5f);
        // What was paid with is destroyed, and a destroyed engine object counts as false.
        Assert.False(starfish);
        // it comes with the first trade
        Assert.InRange(
            Vector3.Distance(Find<QuorController>("Fish").Transform.Position, TeleportManager.Instance.CurrentZone.Transform.Position), 0.9f, 2.2f);
        Assert.True(crab.Enabled);

        // What belongs to the shop pays for nothing, and comes back whole.
        var conch = Find<PickupableItem>("ConchForSale");
        // Measured before the conch is moved, as the height to which it must come back.
        float counter = conch.Transform.Position.y;
        Lay(conch, "Offer");
        world.Run(3f);
        Assert.InRange(conch.Transform.Position.y, counter - 0.05f, counter + 0.1f); // and not on the floor, nor on other goods
        Assert.True(conch.Enabled);
        Assert.False(conch.Rigidbody.IsKinematic);
        Assert.Empty(Find<ValueScalePlateController>("Offer").ItemsOnPlate);
    }

    [Theory] // the pan, and what the mouse lays into its middle, one after the other
    [InlineData("Goods", "KaleidoscopeForSale", "GlobeForSale")]
    [InlineData("Goods", "CrabForSale", "ConchForSale")]
    [InlineData("Goods", "GlobeForSale", "KaleidoscopeForSale")]
    [InlineData("Offer", "Starfish", "Shell1", "Shell2")]
    public void WhatIsLaidIntoAFullPanStaysThere(string pan, params string[] names)
    {
        Resort.Open("Resort");
        world.GoTo("Market/AtTheScales");
        world.Run(1f);
        var plate = Find<ValueScalePlateController>(pan);
        foreach (string name in names)
        {
            world.Take(Find<PickupableItem>(name));
            world.PutOn(plate.Transform.Position + new Vector3(0f, 0.02f, 0f));
            world.Run(1f);
        }
        // Both sides are sorted, because only the contents of the pan matter and not the order in
        // which it lists them.
        Assert.Equal(names.Order(), plate.ItemsOnPlate.Select(static i => i.Name).Order());
    }

    [Fact]
    public void WhatLiesInThePansIsThereOnReturn()
    {
        Resort.Open("Resort");
        world.GoTo("Market/AtTheScales");
        world.Run(0.5f);
        var crab = Find<PickupableItem>("CrabForSale");
        var pan = Find<ValueScalePlateController>("Goods");
        // The height of the empty pan, read before the crab goes in; the last check compares with
        // it.
        float level = pan.Transform.Position.y;
        Lay(crab, "Goods");
        world.Run(1.5f);
        // Read once the beam has had 1.5 seconds to settle, so that both values are at rest.
        var (lay, low) = (crab.Transform.Position, pan.Transform.Position.y);

        world.TravelTo("Mountain");
        world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Market/AtTheScales"));
        // The same crab and pan objects are used after the journey, so both must outlive it.
        Assert.InRange(Vector3.Distance(crab.Transform.Position, lay), 0f, 0.01f);
        Assert.Equal(low, pan.Transform.Position.y, 0.002f);
        Assert.Equal([crab], pan.ItemsOnPlate);

        // Nor is it put off once it is bought.
        crab.SetItemOwnership(ItemOwnerType.Player);
        world.TravelTo("Mountain");
        world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Market/AtTheScales"));
        Assert.Equal([crab], pan.ItemsOnPlate);

        // Without it the beam is level again.
        world.TravelTo("Mountain");
        // Destroyed while the guest is away, so the pan has to find out on their return that its
        // load is gone.
        EngineObject.DestroyNow(crab.SceneObject);
        world.TravelTo("Resort", Assets.Load<TeleportZoneData>("Market/AtTheScales"));
        Assert.Equal(level, pan.Transform.Position.y, 0.002f);
    }

    [Fact]
    public void WhatLiesUnderAPanIsNotWeighed()
    {
        Resort.Open("Resort");
        world.GoTo("Market/AtTheScales");
        world.Run(0.5f);
        var pan = Find<ValueScalePlateController>("Goods");
        // Twelve centimetres below the pan and off its middle: near enough to be weighed by
        // mistake.
        Move(Find<PickupableItem>("ConchForSale"), pan.Transform.Position + new Vector3(-0.14f, -0.12f, -0.17f));
        var crab = Find<PickupableItem>("CrabForSale");
        Lay(crab, "Goods");
        world.Run(1f);
        Assert.Equal([crab], pan.ItemsOnPlate);
    }

    [Fact]
    public void GoodsCarriedOffAreStolenUntilTheyAreBack()
    {
        var thefts = 0;
        Resort.Open("Resort");
        world.GoTo("Market/AtTheScales");
        world.Run(0.5f);
        // Counts only thefts from this shop, as other events pass through the same handler.
        WorldEventsManager.Instance.OnEventOccurred += e => thefts += e.Contains(WorldEvents.STOLE_ITEM_TRADESHOP) ? 1 : 0;
        var crab = Find<PickupableItem>("CrabForSale");
        var home = crab.Transform.Position;

        Move(crab, home + new Vector3(4f, 0f, 0f));
        Assert.Equal((ItemOwnerType.Stolen, 1), (crab.GetItemOwnership(), thefts));
        // The balance falls by 3, the same as the price in the trading test.
        Assert.Contains("Balance: -3$", Find<ShopSignController>("Balance").GetBelow<Engine.Text>().Value);
        Move(crab, home + new Vector3(0f, 0.1f, 0f));
        // Brought back, the crab belongs to the shop again, and the count stays at 1 because the
        // return is no second theft.
        Assert.Equal((ItemOwnerType.TradeShop, 1), (crab.GetItemOwnership(), thefts));

        // Who leaves the shop alone takes nothing along.
        world.GoTo("Resort/AtTheTable");
        world.Run(0.3f);
        // The guest is now far from the goods without having moved them, which must not count as
        // carrying them off.
        Assert.Equal((ItemOwnerType.TradeShop, 1), (crab.GetItemOwnership(), thefts));
    }

    /// <summary>
    /// Eight centimetres above the pan, so that the item drops into it during the run in Move.
    /// </summary>
    private void Lay(PickupableItem item, string pan) => Move(item, Find<ValueScalePlateController>(pan).Transform.Position + new Vector3(0f, 0.08f, 0f));

    private void Move(PickupableItem item, Vector3 place)
    {
        // Any speed left from before would carry the item away from its new place.
        item.Rigidbody.Velocity = Vector3.Zero;
        item.Transform.Position = place;
        world.Run(0.4f);
    }

    private void Trade() => world.PushIn(Find<PushableButton>("Deal"));
}

/// <summary>The shop on the following days.</summary>
public sealed class TradeShopDaysTests
{
    private const int Slot = 4;

    /// <summary>What was bought stays on the counter, and what went overboard is washed up beside its successor.</summary>
    [Fact]
    public void NothingIsTakenForNewGoods()
    {
        try
        {
            // Only day 0 changes anything. The later days load and must find the same three items,
            // so neither the successor of the conch nor the washed-up one multiplies or vanishes.
            for (int day = 0; day < 3; day++)
            {
                using var world = SavedGame.Open("Resort/AtTheScales", Slot, day, seconds: 1f);
                if (day == 0)
                {
                    Find<PickupableItem>("CrabForSale").SetItemOwnership(ItemOwnerType.Player);
                    // Moves the conch 8 metres away from the counter; the 4 seconds after it cover
                    // its return and the arrival of its successor.
                    Find<PickupableItem>("ConchForSale").Transform.Position += new Vector3(0f, 0f, -8f);
                    world.Run(4f);
                }
                // Only the crab carries its owner in its text, since the owner is of no concern
                // for the two conches. A new crab for sale would show up as a fourth entry.
                string[] goods = [.. World.Current.Scenes.FindAll<PickupableItem>().Where(static i => i.Name is "CrabForSale" or "ConchForSale")
                    .Select(static i => i.Name == "CrabForSale" ? $"{i.Name} of {i.GetItemOwnership()}" : i.Name).Order()];
                Assert.Equal(["ConchForSale", "ConchForSale", "CrabForSale of Player"], goods);
                SavedGame.Save(Slot);
            }
        }
        finally
        {
            SaveLoadHelper.DeleteSaveState(Slot);
        }
    }

    [Fact]
    public void APanHangsAtOnceAsLowAsItDid()
    {
        try
        {
            // Outside the loop, since the height from day 0 is the yardstick for day 1.
            float low = 0f;
            for (int day = 0; day < 2; day++)
            {
                // Day 1 gets only a tenth of a second, so that a pan which starts at the wrong
                // height and moves into place is caught on its way.
                using var world = SavedGame.Open("Resort/AtTheScales", Slot, day, seconds: day == 0 ? 1f : 0.1f);
                var crab = Find<PickupableItem>("CrabForSale");
                var pan = Find<ValueScalePlateController>("Goods");
                if (day == 0)
                {
                    crab.Transform.Position = pan.Transform.Position + new Vector3(0f, 0.08f, 0f);
                    world.Run(2f);
                    low = pan.Transform.Position.y;
                }
                Assert.Equal([crab], pan.ItemsOnPlate);
                Assert.Equal(low, pan.Transform.Position.y, 0.002f); // rising or sinking, it would throw out the crab
                SavedGame.Save(Slot);
            }
        }
        finally
        {
            SaveLoadHelper.DeleteSaveState(Slot);
        }
    }
}
