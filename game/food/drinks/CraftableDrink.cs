using QuillfenVR;

/// <summary>A recipe for the shaker: things, and the liquid that most of the drink is made of.</summary>
public class CraftableDrink : Asset
{
    [Authored] private string friendlyDrinkName = "";
    [Authored] private List<WorldItemData> ingredients = [];

    /// <summary>What the shaker pours then.</summary>
    [Authored] private WorldItemData drinkResult;

    public CraftableDrink() { }
    public CraftableDrink(string name, WorldItemData result) => (friendlyDrinkName, drinkResult) = (name, result);

    public string FriendlyDrinkName => friendlyDrinkName;
    public IReadOnlyList<WorldItemData> Ingredients => ingredients;
    public WorldItemData DrinkResult => drinkResult;
}
