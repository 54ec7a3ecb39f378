/*
 * Bundles a number and a list of item kinds into one argument of a brain effect, declared first as
 * two requirements and later filled from the brain's inputs.
 */
using QuillfenVR.Brain;

/// <summary>Some kinds of items, and the place that they are for.</summary>
public class IndexWithWorldItemDataParameterList : ICustomBrainArgument
{
    /// <summary>
    /// Requirement and lookup both go by these names, so the two must agree.
    /// </summary>
    private const string Place = "index", Kinds = "World Item Data Parameter List";

    public int Index { get; private set; }
    public WorldItemDataParameterList WIDParameterList { get; private set; }

    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info) =>
        new(new(Place, typeof(int)), new(Kinds, typeof(WorldItemDataParameterList)));

    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running) =>
        (Index, WIDParameterList) = (inputs.GetValueFromProvider<int>(effect, Place, running), inputs.GetValueFromProvider<WorldItemDataParameterList>(effect, Kinds, running));
}
