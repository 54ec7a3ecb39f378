/*
 * Keeps one set of hidden zones, hiddenZones, and switches the LOD controllers of the items there
 * to match. The settings for the zone where the player stands name the set. A teleport changes it
 * in two steps: before the move zones are just taken out, after it the full set for the
 * destination applies. Items that enter or leave a hidden playspace meanwhile are hidden or shown
 * one by one, and a scene group transition empties the set.
 */
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>What lies in some places isn't seen from another.</summary>
public class PlayspaceContentsHideSettings : Asset
{
    /// <summary>While the player stands here,</summary>
    [Authored] private TeleportZoneData teleportZone;

    /// <summary>the things in these places are hidden.</summary>
    [Authored] private TeleportZoneData[] teleportZonesToHide = [];

    public TeleportZoneData TeleportZone => teleportZone;
    public TeleportZoneData[] TeleportZonesToHide => teleportZonesToHide;
}

/// <summary>Hides the loose things in places that the player can't see, through their <see cref="LODController"/>s.</summary>
public class PlayspaceContentsHider : Component
{
    [Authored] private bool runOnLowPerformancePlatform = true, runOnHighPerformancePlatform;
    [Authored] private PlayspaceContentsHideSettings[] hideSettings = [];

    private TeleportZoneData[] hiddenZones = [];
    private bool isRunning;

    protected override void OnEnabled()
    {
        // Decided at enabling and kept, so that OnDisabled unsubscribes just when this subscribed,
        // even if the performance level reads differently by then.
        isRunning = FenPlatformManager.IsPerformanceLevelBelowStandard ? runOnLowPerformancePlatform : runOnHighPerformancePlatform;
        if (!isRunning) return;

        TeleportManager.Instance.OnWillTeleport += PlayerIsAboutToTeleport;
        TeleportManager.Instance.OnTeleport += PlayerFinishedTeleporting;
        ItemRetrievalManager.Instance.OnItemEnteredPlayspace += ItemEnteredPlayspace;
        ItemRetrievalManager.Instance.OnItemExitedPlayspace += ItemExitedPlayspace;
        MultiSceneController.Instance.OnSceneGroupTransitionBegan += SceneGroupTransitionBegan;
    }

    protected override void OnDisabled()
    {
        if (!isRunning) return;

        TeleportManager.Instance?.OnWillTeleport -= PlayerIsAboutToTeleport;
        TeleportManager.Instance?.OnTeleport -= PlayerFinishedTeleporting;
        MultiSceneController.Instance?.OnSceneGroupTransitionBegan -= SceneGroupTransitionBegan;
        ItemRetrievalManager.Instance?.OnItemEnteredPlayspace -= ItemEnteredPlayspace;
        ItemRetrievalManager.Instance?.OnItemExitedPlayspace -= ItemExitedPlayspace;
    }

    /// <summary>
    /// The first settings that name the zone win. A zone that none of them names hides nothing.
    /// </summary>
    private TeleportZoneData[] HiddenFrom(TeleportZone zone) =>
        Array.Find(hideSettings, s => s.TeleportZone == zone.TeleportZoneData) is { } settings ? settings.TeleportZonesToHide : [];

    /// <summary>What will be seen is there in time. What won't be seen stays until the player has left.</summary>
    private void PlayerIsAboutToTeleport(TeleportZone to, TeleportZone from) => HideOnly([.. hiddenZones.Intersect(HiddenFrom(to))]);
    /// <summary>
    /// Say A and B are hidden and the destination hides B and C. The step before the move leaves B,
    /// so A is shown; this one makes it B and C, so C is hidden and B isn't touched.
    /// </summary>
    private void PlayerFinishedTeleporting(TeleportZone to, TeleportZone from) => HideOnly(HiddenFrom(to));

    private void SceneGroupTransitionBegan(SceneGroupDefinition from, SceneGroupDefinition to) => HideOnly([]);

    /// <summary>What stays hidden isn't touched.</summary>
    private void HideOnly(TeleportZoneData[] zones)
    {
        var before = hiddenZones;
        hiddenZones = zones;
        foreach (var zone in before.Except(zones)) SetHidden(zone, false);
        foreach (var zone in zones.Except(before)) SetHidden(zone, true);
    }

    private static void SetHidden(TeleportZoneData data, bool hidden)
    {
        string what = $"Tried to {(hidden ? "hide" : "unhide")} zone {data.UniqueName}";
        // A zone or playspace that can't be found is logged and skipped, yet when hiding it stays
        // in hiddenZones, so items that enter the playspace later are still hidden.
        if (TeleportManager.Instance.GetZoneByData(data).Alive is not { } zone) Log.Error($"{what} but it is not registered");
        else if (ItemRetrievalManager.Instance.GetPlayspaceByTeleportZone(zone).Alive is not { } playspace)
            Log.Error($"{what} but playspace does not exist", zone);
        else
        {
            foreach (var item in playspace.ItemsInPlayspace)
                if (item != null) SetItemHidden(item.WorldItem, hidden);
        }
    }

    private void ItemEnteredPlayspace(WorldItem item, ItemRetrievalPlayspace playspace)
    {
        if (IsHidden(playspace)) SetItemHidden(item, true);
    }

    private void ItemExitedPlayspace(WorldItem item, ItemRetrievalPlayspace playspace)
    {
        // SetHidden reaches just the items that are in the playspace when it runs, so one that
        // leaves has to be shown here.
        if (IsHidden(playspace)) SetItemHidden(item, false);
    }

    private bool IsHidden(ItemRetrievalPlayspace playspace) =>
        playspace.AssociatedTeleportZone.Alive is { } zone && Array.IndexOf(hiddenZones, zone.TeleportZoneData) >= 0;

    /// <summary>What hangs on another item is seen with that one.</summary>
    private static void SetItemHidden(WorldItem item, bool hidden)
    {
        // The tests apply to hiding alone. An item that was attached, or a controller that was
        // switched off, after it was hidden must still be shown again.
        if (hidden && AttachItem.IsItemAttachedToParent(item)) return;

        foreach (var controller in item.SceneObject.All<LODController>())
            if (!hidden || controller.IsActive) controller.SetHidden(hidden);
    }
}
