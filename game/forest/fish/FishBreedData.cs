/*
 * Holds what is authored about one fish species: its name, its pictures, its food and the goal for
 * catching it. Code reads it through properties without setters; CaughtSubgoal hands out
 * catchSubgoal.
 */
using QuillfenVR;

/// <summary>What a board tells of a breed.</summary>
public class FishBreedData : Asset
{
    [Authored] private string fullName;
    [Authored] private FishController.FishSpecies species;
    [Authored] private WorldItemData dietItemData;
    [Authored] private Sprite breedGraphic, dietGraphic;
    [Authored] private GoalData catchSubgoal;

    public string FullName => fullName;
    public FishController.FishSpecies Species => species;
    public WorldItemData DietItemData => dietItemData;
    public Sprite BreedGraphic => breedGraphic;
    public Sprite DietGraphic => dietGraphic;
    public GoalData CaughtSubgoal => catchSubgoal;
}
