/// <summary>The scenes of the game by name.</summary>
public static class Scenes
{
    /// <summary>
    /// These are plain names without a layout suffix;
    /// SceneController.GetSceneNameWithLayoutAppendIfNeeded adds one where baked scenes are used.
    /// </summary>
    public const string LOADING = "Loading";
    public const string TRAVEL_MUSEUM = "TravelMuseum";
    public const string RESORT = "Resort";
    public const string DIVE_SITE = "DiveSite";
    public const string BEACH = "Beach";
    public const string FOREST = "Forest";
    public const string HIKING = "Hiking";
    public const string GEYSER = "Geyser";
    public const string MOUNTAIN = "Mountain";
    public const string VOID = "Void";
    public const string OVERLOOK = "Overlook";
    public const string SUMMIT = "Summit";
    public const string PSVRCALIBRATION = "PSVRCalibration";
    public const string SUNKEN_SHIP = "SunkenShip";
    public const string BLANK = "Blank";
    public const string QUEST_PRE_LOAD = "QuestPreLoad";
    public const string EMPTY = "Empty";
    public const string VERODIRAV = "VEROdirav";

    /// <summary>
    /// Built once from the constants above, in the order of their declaration. A new constant does
    /// not enter by itself: it must be added here too, or code that goes through the list will miss
    /// it.
    /// </summary>
    public static IReadOnlyList<string> SceneNames { get; } =
    [
        LOADING, TRAVEL_MUSEUM, RESORT, DIVE_SITE, BEACH, FOREST, HIKING, GEYSER,
        MOUNTAIN, VOID, OVERLOOK, SUMMIT, PSVRCALIBRATION, SUNKEN_SHIP, BLANK, QUEST_PRE_LOAD,
        EMPTY, VERODIRAV,
    ];
}
