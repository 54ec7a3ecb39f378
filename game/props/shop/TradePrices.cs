/*
 * Finds an item's worth by searching an authored list, with one shared worth for whatever isn't
 * listed.
 */
using QuillfenVR;

/// <summary>What things are worth in a trade.</summary>
public class TradePrices : Asset
{
    public class Price
    {
        public WorldItemData Item;
        public int Worth;
    }

    [Authored] private Price[] prices = [];
    [Authored] private int worthOfAllElse = 1;

    public int WorthOf(WorldItemData item)
    {
        // The first match wins, so a later duplicate has no effect.
        foreach (var price in prices)
            if (price.Item == item) return price.Worth;
        return worthOfAllElse;
    }
}
