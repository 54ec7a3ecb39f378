/*
 * Hands the values authored on a placeholder to a bot in one Setup call, then applies optional
 * culling data. Init reads everything when it runs, so a change to the costume or replica switch
 * counts only if it is made before. Rename serves authoring and has no part in setting up.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Puts a bot up in a place, and says who it is.</summary>
public class BotPrefabIniter : ComponentTemplateIniter<Bot>
{
    [Authored] private BrainData brain;
    [Authored] private WorldItemData botWorldItem;
    [Authored] private UniqueObjectData botUniqueObject;
    [Authored] private BotCostumeData costume;
    [Authored] private bool instantCostumeChange;

    /// <summary>Off, the bot first turns to the player.</summary>
    [Authored] private bool isInitingWithTransformRotation;
    [Authored] private BotLowPerfCullingData cullingZoneData;
    [Authored] private bool useReplicaOptimization = true;

    public BrainData Brain => brain;
    public WorldItemData BotWorldItemData => botWorldItem;
    public UniqueObjectData BotUniqueObject => botUniqueObject;
    public BotCostumeData Costume => costume;
    public bool InstantCostumeChange { get => instantCostumeChange; set => instantCostumeChange = value; }
    public bool UseReplicaOptimization { get => useReplicaOptimization; set => useReplicaOptimization = value; }

    protected override void Init(Bot bot)
    {
        bot.Setup(
            brain, botWorldItem, botUniqueObject, costume, instantCostumeChange, useReplicaOptimization,
            isInitingWithTransformRotation ? Transform.Rotation : Quaternion.Identity);
        // Culling data is optional: without it the bot gets neither a distance override nor the
        // component that hides it.
        if (cullingZoneData == null) return;

        if (cullingZoneData.UseLODDistanceOverride) bot.SetLODDistanceOverride(cullingZoneData.LODDistanceOverride);
        // Zones matter here only on hardware below the standard level; elsewhere the component
        // isn't added.
        if (FenPlatformManager.IsPerformanceLevelBelowStandard) bot.Add<HideBotReplicaBasedOnCurrentZone>().SetZones(cullingZoneData.Zones);
    }

    /// <summary>Names the placeholder after its costume, for authors.</summary>
    public void Rename()
    {
        if (costume != null) SceneObject.Name = costume.Name;
    }
}
