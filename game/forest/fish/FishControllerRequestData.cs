/*
 * Ties a goal to the species and colouring of a fish, authored in an asset and only read through
 * its getters.
 */
using QuillfenVR;

/// <summary>A fish that somebody would like to see.</summary>
public class FishControllerRequestData : Asset
{
    [Authored] private GoalData goalData;
    [Authored] private FishController.FishSpecies species;
    [Authored] private FishController.FishColoring coloring;

    public GoalData GoalData => goalData;
    public FishController.FishSpecies Species => species;
    public FishController.FishColoring Coloring => coloring;
}
