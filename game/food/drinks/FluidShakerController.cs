using System.Text.RegularExpressions;
using QuillfenVR;

/// <summary>Once its lid is on, what is in it becomes a drink: a famous one, if somebody knows a recipe for it.</summary>
public partial class FluidShakerController : Component
{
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
        if (lidAttachPoint.HasChildren && IsInside(item)) Mix();
    }

    private void Mix()
    {
        var ingredients = shakerItems.CollectionList.FindAll(IsInside).ConvertAll(static i => i.WorldItem.Data);
        if (ingredients.Count == 0) return;

        if (shakerFluid.FluidFullPercent > 0f && shakerFluid.CurrMajorityFluidData is { } liquid) ingredients.Add(liquid);
        var recipes = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<CraftableDrinkController>(drinkControllerUniqueObject);
        SetDrink(recipes?.getDrink(ingredients) ?? new CraftableDrink(NameOf(ingredients), trashDrinkData));
    }

    /// <summary>What only touches the zone is no ingredient: neither the lid, nor a glass at the shaker's mouth or side.</summary>
    private bool IsInside(Component thing)
    {
        var place = thing.Transform.Position;
        return shakerItems.Get<Collider>().ClosestPoint(place) == place;
    }

    private static string NameOf(List<WorldItemData> ingredients) =>
        CapitalInside().Replace(string.Concat(ingredients.Select(static i => i.ItemFullName + " ")).Replace("_", ""), " ").TrimEnd();

    [GeneratedRegex(@"(?<=\w)(?=\p{Lu})")]
    private static partial Regex CapitalInside();
}
