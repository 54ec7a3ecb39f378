using System.Text.RegularExpressions;
using QuillfenVR;

/// <summary>Once its lid is on, what is in it becomes a drink: a famous one, if somebody knows a recipe for it.</summary>
public partial class FluidShakerController : Component
{
    private const float LidThickness = 0.01f;

    [Authored] private AttachPoint lidAttachPoint;
    [Authored] private PickupableItemCollectionZone shakerItems;
    [Authored] private FluidContainerController shakerFluid;
    [Authored] private UniqueObjectData drinkControllerUniqueObject;
    [Authored] private WorldItemData trashDrinkData;
    [Authored] private Text shakerText;
    [Authored] private GravityDispensingItem pouringController;

    private CraftableDrink drink;

    protected override void OnEnabled()
    {
        lidAttachPoint.OnChildAttached += Lid_OnAttached;
        lidAttachPoint.OnChildDetached += Lid_OnDetached;
        shakerItems.OnPropertyItemEntered += Items_OnEntered;
        SetDrink(lidAttachPoint.HasChildren ? drink : null);
    }

    protected override void OnDisabled()
    {
        lidAttachPoint.OnChildAttached -= Lid_OnAttached;
        lidAttachPoint.OnChildDetached -= Lid_OnDetached;
        shakerItems.OnPropertyItemEntered -= Items_OnEntered;
    }

    public void SetDrink(CraftableDrink drink)
    {
        this.drink = drink;
        shakerText.Value = drink?.FriendlyDrinkName ?? "";
        if (drink is not null) pouringController.SetFluidToDispense(drink.DrinkResult);
        pouringController.Enabled = drink is not null;
    }

    private void Lid_OnDetached(AttachPoint point, Attachment attachment) => SetDrink(null);

    private void Lid_OnAttached(AttachPoint point, Attachment attachment) => Mix();

    /// <summary>In a saved game the lid may be on before it is known what lies under it.</summary>
    private void Items_OnEntered(PickupableItem item)
    {
        if (lidAttachPoint.HasChildren) Mix();
    }

    private void Mix()
    {
        var ingredients = shakerItems.CollectionList.FindAll(i => HeightOf(i) < HeightOf(lidAttachPoint) - LidThickness).ConvertAll(static i => i.WorldItem.Data);
        if (ingredients.Count == 0) return;

        if (shakerFluid.FluidFullPercent > 0f && shakerFluid.CurrMajorityFluidData is { } liquid) ingredients.Add(liquid);
        var recipes = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<CraftableDrinkController>(drinkControllerUniqueObject);
        SetDrink(recipes?.getDrink(ingredients) ?? new CraftableDrink(NameOf(ingredients), trashDrinkData));
    }

    /// <summary>The lid itself is no ingredient, nor is the glass that the shaker pours into.</summary>
    private float HeightOf(Component thing) => Transform.ToLocalPoint(thing.Transform.Position).y;

    private static string NameOf(List<WorldItemData> ingredients) =>
        CapitalInside().Replace(string.Concat(ingredients.Select(static i => i.ItemFullName + " ")).Replace("_", ""), " ").TrimEnd();

    [GeneratedRegex(@"(?<=\w)(?=\p{Lu})")]
    private static partial Regex CapitalInside();
}
