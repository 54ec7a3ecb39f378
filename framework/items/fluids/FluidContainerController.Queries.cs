/*
 * Answers yes-or-no questions about a vessel's fill level, main fluid, mixture and temperature,
 * and changes nothing. The instance methods do the judging; the static ones find the vessel on an
 * item through Of and pass the question on. Fill level and main fluid come from state that
 * UpdateStateFromParticleCollectionZone refreshes, while mixture and temperature are put to the
 * collection zone at the time of the call. So between a change of contents and the next refresh,
 * the two kinds of answer can describe different moments.
 */
using QuillfenVR.Brain;

namespace QuillfenVR;

// What conditions and brains ask of a vessel. An item without one answers no to everything.
public partial class FluidContainerController
{
    /// <summary>
    /// The amount is a share from 0 to 1, and reaching it exactly counts: 500 ml in a 1000 ml
    /// vessel passes for 0.5 and fails for 0.6. The level is capped at 1, so an overfilled vessel
    /// still passes for 1 but none passes for more, while 0 passes even when empty.
    /// </summary>
    public bool ContainsFluidAmount(float fluidPercentage) => fluidPercentage <= fluidFullPercent;
    public bool ContainsFluidAmountAndTemperatureCorrect(float fluidPercentage, TemperatureComparisonType comparison, int temperature) =>
        ContainsFluidAmount(fluidPercentage) && IsTemperatureCorrect(comparison, temperature);
    /// <summary>
    /// The main fluid is kept when the vessel runs dry, so an emptied one still matches what it
    /// last held. Ask for an amount above 0 as well where that matters.
    /// </summary>
    public bool IsMajorityFluidCorrect(WorldItemData fluidData) => fluidData == CurrMajorityFluidData;
    public bool IsMajorityFluidAndTemperatureCorrect(WorldItemData fluidData, TemperatureComparisonType comparison, int temperature) =>
        IsMajorityFluidCorrect(fluidData) && IsTemperatureCorrect(comparison, temperature);
    /// <summary>
    /// Other fluids may be present too, and naming the same fluid twice needs only that one.
    /// </summary>
    public bool DoesContainTwoFluids(WorldItemData fluidDataOne, WorldItemData fluidDataTwo) => Contains(fluidDataOne) && Contains(fluidDataTwo);
    public bool DoesContainTwoFluidsAndTemperatureCorrect(WorldItemData fluidDataOne, WorldItemData fluidDataTwo, TemperatureComparisonType comparison, int temperature) =>
        DoesContainTwoFluids(fluidDataOne, fluidDataTwo) && IsTemperatureCorrect(comparison, temperature);
    public bool DoesContainThreeFluids(WorldItemData fluidDataOne, WorldItemData fluidDataTwo, WorldItemData fluidDataThree) =>
        DoesContainTwoFluids(fluidDataOne, fluidDataTwo) && Contains(fluidDataThree);
    /// <summary>
    /// One match is enough; an empty list gives no.
    /// </summary>
    public bool DoesContainAnyFluidFromList(WorldItemDataParameterList list) => Array.Exists(list.Datas, Contains);

    public static bool ContainsFluidAmount(WorldItem item, float fluidPercentage) =>
        Of(item) is { } container && container.ContainsFluidAmount(fluidPercentage);
    /// <summary>
    /// The negation stands inside the vessel check, so this isn't the plain opposite of
    /// ContainsFluidAmount: an item without a vessel fails both.
    /// </summary>
    public static bool ContainsLessThanFluidAmount(WorldItem item, float fluidPercentage) =>
        Of(item) is { } container && !container.ContainsFluidAmount(fluidPercentage);
    public static bool ContainsFluidAmountAndTemperatureCorrect(WorldItem item, float fluidPercentage, TemperatureComparisonType comparison, int temperature) =>
        Of(item) is { } container && container.ContainsFluidAmountAndTemperatureCorrect(fluidPercentage, comparison, temperature);
    public static bool IsMajorityFluidCorrect(WorldItem item, WorldItemData fluidData) =>
        Of(item) is { } container && container.IsMajorityFluidCorrect(fluidData);
    /// <summary>
    /// A vessel that has never held anything has no main fluid, so it counts as incorrect for any
    /// real fluid.
    /// </summary>
    public static bool IsMajorityFluidIncorrect(WorldItem item, WorldItemData fluidData) =>
        Of(item) is { } container && !container.IsMajorityFluidCorrect(fluidData);
    public static bool IsMajorityFluidAndTemperatureCorrect(WorldItem item, WorldItemData fluidData, TemperatureComparisonType comparison, int temperature) =>
        Of(item) is { } container && container.IsMajorityFluidAndTemperatureCorrect(fluidData, comparison, temperature);
    public static bool DoesContainTwoFluids(WorldItem item, WorldItemData fluidDataOne, WorldItemData fluidDataTwo) =>
        Of(item) is { } container && container.DoesContainTwoFluids(fluidDataOne, fluidDataTwo);
    public static bool DoesContainTwoFluidsAndTemperatureCorrect(
        WorldItem item, WorldItemData fluidDataOne, WorldItemData fluidDataTwo, TemperatureComparisonType comparison, int temperature) =>
        Of(item) is { } container && container.DoesContainTwoFluidsAndTemperatureCorrect(fluidDataOne, fluidDataTwo, comparison, temperature);
    public static bool DoesContainThreeFluids(WorldItem item, WorldItemData fluidDataOne, WorldItemData fluidDataTwo, WorldItemData fluidDataThree) =>
        Of(item) is { } container && container.DoesContainThreeFluids(fluidDataOne, fluidDataTwo, fluidDataThree);
    /// <summary>
    /// Unlike the any-of test, an empty list gives yes here, provided the item has a vessel.
    /// </summary>
    public static bool DoesContainAllFluidsInList(WorldItem item, WorldItemDataParameterList list) =>
        Of(item) is { } container && Array.TrueForAll(list.Datas, container.Contains);
    public static bool DoesContainAnyFluidFromList(WorldItem item, WorldItemDataParameterList list) =>
        Of(item) is { } container && container.DoesContainAnyFluidFromList(list);
    /// <summary>
    /// Each list needs its own match, but one fluid that stands in all three satisfies them all.
    /// </summary>
    public static bool DoesContainAnyFluidFromEachOfThreeLists(
        WorldItem item, WorldItemDataParameterList list1, WorldItemDataParameterList list2, WorldItemDataParameterList list3) =>
        Of(item) is { } container
        && container.DoesContainAnyFluidFromList(list1)
        && container.DoesContainAnyFluidFromList(list2)
        && container.DoesContainAnyFluidFromList(list3);

    private static FluidContainerController Of(WorldItem item) => item.GetPropertyItem<FluidContainerController>();

    /// <summary>
    /// Any trace above zero counts, however small its share.
    /// </summary>
    private bool Contains(WorldItemData fluidData) => particleCollectionZone.GetQuantityOfFluidOfTypeInContainer(fluidData) > 0f;

    /// <summary>
    /// The whole number is cast to a temperature category, so callers must pass that enum's value
    /// and not degrees.
    /// </summary>
    private bool IsTemperatureCorrect(TemperatureComparisonType comparison, int temperature) =>
        TemperatureManager.EvaluateTemperatureComparison(comparison, particleCollectionZone.TemperatureItem, (SimplifiedTemperatureType)temperature);
}
