using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Teleportation;

/// <summary>Puts a bot up in a place, and says who it is.</summary>
public class BotPrefabIniter : ComponentTemplateIniter<Bot>
{
    [Authored] private BrainData brain;
    [Authored] private WorldItemData botWorldItem;
    [Authored] private UniqueObjectData botUniqueObject;
    [Authored] private BotCostumeData costume;
    [Authored] private bool instantCostumeChange;

    /// <summary>Otherwise the bot first turns to the player.</summary>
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
        bot.Setup(brain, botWorldItem, botUniqueObject, costume, instantCostumeChange, useReplicaOptimization, isInitingWithTransformRotation ? Transform.Rotation : Quaternion.Identity);
        if (cullingZoneData == null) return;

        if (cullingZoneData.UseLODDistanceOverride) bot.SetLODDistanceOverride(cullingZoneData.LODDistanceOverride);
        if (FenPlatformManager.IsPerformanceLevelBelowStandard) bot.Add<HideBotReplicaBasedOnCurrentZone>().SetZones(cullingZoneData.Zones);
    }

    /// <summary>Names the placeholder after its costume, for authors.</summary>
    public void Rename()
    {
        if (costume != null) SceneObject.Name = costume.Name;
    }
}

/// <summary>From where a bot can't be seen, and from how near it counts as near.</summary>
public class BotLowPerfCullingData : Asset
{
    [Authored] private TeleportZoneData[] zones = [];
    [Authored] private bool useLODDistanceOverride;
    [Authored] private float lodDistanceOverride = Bot.BOT_LOOK_AT_PLAYER_MAX_DIST;

    public TeleportZoneData[] Zones => zones;
    public bool UseLODDistanceOverride => useLODDistanceOverride;
    public float LODDistanceOverride => lodDistanceOverride;
}

/// <summary>Hides a bot's far copy while the player stands where it can't be seen anyway.</summary>
public class HideBotReplicaBasedOnCurrentZone : Component
{
    [Authored] private TeleportZoneData[] teleportZonesToMonitor = [];

    private Bot bot;

    public bool IsInZone { get; private set; }

    /// <summary>To be set before it first wakes.</summary>
    public void SetZones(TeleportZoneData[] zones) => teleportZonesToMonitor = zones;

    protected override void OnCreated() => bot = Get<Bot>();

    protected override void OnEnabled()
    {
        Hide(Array.IndexOf(teleportZonesToMonitor, TeleportManager.Instance.CurrentZoneData) >= 0);
        TeleportManager.Instance.OnTeleport += PlayerTeleported;
    }

    protected override void OnDisabled()
    {
        if (TeleportManager.Instance) TeleportManager.Instance.OnTeleport -= PlayerTeleported;
    }

    private void PlayerTeleported(TeleportZone to, TeleportZone from)
    {
        bool isInZone = Array.IndexOf(teleportZonesToMonitor, to.TeleportZoneData) >= 0;
        if (isInZone != IsInZone) Hide(isInZone);
    }

    private void Hide(bool hides)
    {
        IsInZone = hides;
        if (bot != null) bot.ForceHideReplica(hides);
        else Log.Error("Tried to change enabled state of a BotReplica, but no Bot component was found.", this);
    }
}
