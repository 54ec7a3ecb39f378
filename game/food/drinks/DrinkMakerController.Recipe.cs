/*
 * Works out the drink from what the grind took in. GrindAsync calls NameDrink first, which adds
 * the contents of bags and vessels to grindFluids, takes the vessels away and returns the liquids.
 * PrepareSpout then mixes the colour and loads the dispenser from the same lists, so it must come
 * second. Both look ingredients up in overrides, where a kind without an entry stands for itself.
 */
using QuillfenVR;

// What the drink is called, looks like and is made of.
public partial class DrinkMakerController
{
    /// <summary>
    /// The last entry for a kind wins; null where there is none.
    /// </summary>
    private DrinkMakerOutputOverride OverrideOf(WorldItemData kind) => Array.FindLast(overrides, o => o.Ingredient == kind);

    /// <summary>The liquid that a kind gives.</summary>
    public WorldItemData GetDrinkifiedWID(WorldItemData kind) => OverrideOf(kind)?.OptionalFluidOutputOverride.Alive ?? kind;

    /// <summary>A slice gives what the whole would have given. Bread and cheese are slices of nothing else, and give themselves.</summary>
    public WorldItemData GetDrinkifiedWID(WorldItem item)
    {
        var kind = item.Data;
        if (item.GetPropertyItem<SandwichSliceItem>() != null && kind.ConsideredAsDatas is [var whole, ..]) kind = whole;
        return GetDrinkifiedWID(kind);
    }

    public string GetDrinkifiedName(WorldItemData kind) => OverrideOf(kind) is { OptionalDrinkifiedName: { Length: > 0 } name } ? name : kind.ItemFullName;

    /// <summary>
    /// A vessel answers for itself, and its ContentsItem is then not asked; a thing with neither
    /// gives an empty array.
    /// </summary>
    private static WorldItemData[] ContentsOf(WorldItem item) => item.GetPropertyItem<FluidContainerController>() is { } vessel
        ? [.. vessel.ParticleCollectionZone.ParticleQuantities.Select(static q => q.FluidData)]
        : item.GetPropertyItem<ContentsItem>()?.GetContentsRecursive() ?? [];

    private List<WorldItemData> NameDrink()
    {
        foreach (var item in grindItems)
        {
            var inside = ContentsOf(item);
            foreach (var kind in inside)
            {
                grindFluids.Add(kind);
                // The contents share 100 ml, however many they are: four kinds get 25 each. With
                // nothing inside the loop doesn't run, so there is no division by zero.
                grindFluidQuantities.Add(ContentsOfOne / inside.Length);
            }
        }
        var vessels = grindItems.FindAll(i => Array.IndexOf(dataToIgnore, i.Data) >= 0);
        List<WorldItemData> kinds = [.. grindItems.Except(vessels).Select(GetDrinkifiedWID), .. grindFluids.Select(GetDrinkifiedWID)];
        if (kinds.Count == 0) return kinds; // of an empty cup there is nothing to make: it comes back

        // Only after the check above, so that an empty cup can come back, and before PrepareSpout,
        // which counts 1000 ml for each item still listed.
        foreach (var vessel in vessels)
        {
            grindItems.Remove(vessel);
            Destroy(vessel.SceneObject);
        }
        // Two ingredients may give the same liquid: it is named once here, but stays twice in the
        // returned list.
        string[] words = [prefix.Length > 0 ? char.ToUpperInvariant(prefix[0]) + prefix[1..] : "", .. kinds.Distinct().Select(GetDrinkifiedName), suffix];
        statusLabel.Value = "Now Serving:\n" + string.Join(' ', words.Where(static w => w.Length > 0));
        return kinds;
    }

    private void PrepareSpout(List<WorldItemData> drink)
    {
        // Two items and 500 ml poured in make 2500, so each item counts as 1000 of 2500 in the
        // colour.
        float total = (OneItem * grindItems.Count) + grindFluidQuantities.Sum();
        // The builder is reused, and the last drink's colours would count again.
        colors.Clear();
        // An item that gives itself shows its own colour, one with an override that of its output.
        foreach (var item in grindItems)
            colors.AddColor(GetDrinkifiedWID(item.Data) is var fluid && fluid == item.Data ? item.OverallColor : fluid.OverallColor, OneItem, total);
        for (int i = 0; i < grindFluids.Count; i++) colors.AddColor(GetDrinkifiedWID(grindFluids[i]).OverallColor, grindFluidQuantities[i], total);

        fluidDispenser.SetFluidToDispense(null);
        fluidDispenser.SetFluidColorOverride(colors.GetCombinedResult());
        foreach (var kind in drink)
        {
            OnFluidDispensed(this, kind);
            fluidDispenser.AddMixedFluidTypeToDispense(kind);
        }
    }
}

/// <summary>What one ingredient becomes in a drink, and is called there.</summary>
public class DrinkMakerOutputOverride
{
    [Authored] private WorldItemData ingredient;
    [Authored] private string optionalDrinkifiedName = "";
    [Authored] private WorldItemData optionalFluidOutputOverride;

    public WorldItemData Ingredient => ingredient;
    public string OptionalDrinkifiedName => optionalDrinkifiedName;
    public WorldItemData OptionalFluidOutputOverride => optionalFluidOutputOverride;
}
