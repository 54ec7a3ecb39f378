/*
 * Builds a cup's label from its temperature and liquids, and rewrites it only when the words
 * change. Zone and temperature events lead to RecalculateName, which compares its result with
 * nameOfThing before it touches the text. The word for the temperature comes from
 * currentTempStyle, so Temperature_OnChange must store a new style there before it asks for the
 * name.
 */
using QuillfenVR;

/// <summary>Writes on a cup what is in it: "Cold Lime Soda Drink".</summary>
public class FluidCupNamer : Component
{
    [Authored] private ParticleCollectionZone fluidCollectionZone;

    /// <summary>Shorter words for some drinks.</summary>
    [Authored] private DrinkNameReplacer[] nameReplacers = [];
    [Authored] private TemperatureItem temperatureItem;
    [Authored] private Text label;

    /// <summary>Lays the label round the cup.</summary>
    [Authored] private CurvedLabel curveTextMod;

    /// <summary>
    /// Null until the first name is written, so that one is never skipped.
    /// </summary>
    private string nameOfThing;
    private SimplifiedTemperatureType currentTempStyle = SimplifiedTemperatureType.Cold;

    protected override void OnEnabled()
    {
        fluidCollectionZone.OnParticleQuantityUnitAdded += Zone_OnUnitAdded;
        fluidCollectionZone.OnParticlesBeingRemoved += Zone_OnRemoved;
        temperatureItem.OnInitComplete += Temperature_OnChange;
        temperatureItem.OnTemperatureChangeWholeUnit += Temperature_OnChange;
        // No event tells what was in the cup before it was enabled.
        RecalculateName();
    }

    protected override void OnDisabled()
    {
        fluidCollectionZone.OnParticleQuantityUnitAdded -= Zone_OnUnitAdded;
        fluidCollectionZone.OnParticlesBeingRemoved -= Zone_OnRemoved;
        temperatureItem.OnInitComplete -= Temperature_OnChange;
        temperatureItem.OnTemperatureChangeWholeUnit -= Temperature_OnChange;
    }

    private void Zone_OnUnitAdded(ParticleCollectionZone zone, WorldItemData fluid) => RecalculateName();

    private void Zone_OnRemoved(ParticleCollectionZone zone)
    {
        // Pouring out a part leaves the name as it is.
        if (zone.GetTotalQuantity() <= 0f) RecalculateName();
    }

    private void Temperature_OnChange(TemperatureItem item)
    {
        // Whole degrees that stay within one style change no word.
        if (item.GetSimplifiedTemperatureType() == currentTempStyle) return;

        currentTempStyle = item.GetSimplifiedTemperatureType();
        RecalculateName();
    }

    public string GetDrinkifiedName(WorldItemData fluid) => Array.Find(nameReplacers, r => r.Data == fluid)?.NameToReplace ?? fluid.ItemFullName;

    public void RecalculateName()
    {
        string name = "Empty";
        if (fluidCollectionZone.ParticleQuantities.Count > 0)
        {
            // Each word brings its own space, so Neutral with Milk and Coffee gives "Milk Coffee
            // Drink", with no gap in front.
            name = currentTempStyle switch { SimplifiedTemperatureType.Cold => "Cold ", SimplifiedTemperatureType.Neutral => "", _ => "Hot " };
            foreach (var entry in fluidCollectionZone.ParticleQuantities) name += GetDrinkifiedName(entry.FluidData) + " ";
            name += "Drink";
        }
        // Units arrive again and again during a pour; without this each would write and bend the
        // text anew.
        if (name == nameOfThing) return;

        label.Value = nameOfThing = name;
        WarpText();
    }

    public void WarpText()
    {
        if (curveTextMod != null) curveTextMod.Warp();
    }
}

/// <summary>What a drink is called on a cup.</summary>
public class DrinkNameReplacer
{
    [Authored] private WorldItemData data;
    [Authored] private string nameToReplace = "";

    public WorldItemData Data => data;
    public string NameToReplace => nameToReplace;
}
