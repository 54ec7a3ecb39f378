/*
 * Shows on a cupcake what it was made of. SetIngredients stores the two kinds, which are saved
 * with the item, and Refresh turns them into materials and a bite color. Refresh also runs at the
 * start, after loading and after a bite, so the looks follow from the stored kinds and the number
 * of bites.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A cupcake is dressed by what it is made of: its cup by one ingredient, its topping by another.</summary>
public class CupcakeController : PropertyItem
{
    public class IngredientMaterialPair
    {
        [Authored] private WorldItemData ingredientData;
        [Authored] private Material material;

        public WorldItemData IngredientData => ingredientData;
        public Material Material => material;
    }

    [Authored] private IngredientMaterialPair[] cupMaterialPairs = [], flowerMaterialPairs = [];
    [Authored] private EdibleItem edible;
    [Authored] private MeshRenderer[] cupRenderers = [], toppingsRenderers = [];

    [Authored, SaveAndLoad] private WorldItemData cupIngredientData;
    [Authored, SaveAndLoad] private WorldItemData flowerIngredientData;

    protected override void OnStarted() => Refresh();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        edible.OnBiteTaken += Edible_OnBiteTaken;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        edible.OnBiteTaken -= Edible_OnBiteTaken;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // The saved kinds are in their fields by now, so the looks can be made from them.
        Refresh();
    }

    private void Edible_OnBiteTaken(EdibleItem eaten, MouthController mouth) => Refresh();

    public void SetIngredients(WorldItemData cup, WorldItemData topping)
    {
        (cupIngredientData, flowerIngredientData) = (cup, topping);
        Refresh();
        StateChanged();
    }

    /// <summary>
    /// With a topping and no bites yet, the bite color is the topping's; otherwise it is the
    /// cupcake's own.
    /// </summary>
    private void Refresh()
    {
        Dress(cupRenderers, cupMaterialPairs, cupIngredientData);
        Dress(toppingsRenderers, flowerMaterialPairs, flowerIngredientData);
        // The first bite takes the topping.
        edible.SetBiteEffectColorOverride((flowerIngredientData != null && edible.NumberOfBitesTaken == 0 ? flowerIngredientData : WorldItem.Data).OverallColor);
    }

    private static void Dress(MeshRenderer[] renderers, IngredientMaterialPair[] pairs, WorldItemData ingredient)
    {
        // With no ingredient, or one without a pair, the renderers keep the material they have. If
        // a kind has two pairs, the first counts.
        if (ingredient == null || Array.Find(pairs, p => p.IngredientData == ingredient) is not { } pair) return;

        foreach (var renderer in renderers) renderer.SharedMaterial = pair.Material;
    }
}
