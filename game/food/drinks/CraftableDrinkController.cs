using QuillfenVR;

/// <summary>Knows the recipes. The first one that is made of exactly these things counts, in whatever order they came.</summary>
public class CraftableDrinkController : Component
{
    [Authored] private CraftableDrink[] availableDrinks = [];

    public CraftableDrink getDrink(List<WorldItemData> ingredients)
    {
        var sorted = Sorted(ingredients);
        return Array.Find(availableDrinks, drink => Sorted(drink.Ingredients).SequenceEqual(sorted));
    }

    private static IEnumerable<WorldItemData> Sorted(IEnumerable<WorldItemData> kinds) =>
        kinds.OrderBy(static k => k.ItemName, StringComparer.OrdinalIgnoreCase);
}
