using System.Runtime;
using QuillfenVR.Audio;
using QuillfenVR.Brain;
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Clears up after scenes that are gone.</summary>
public static class GameUtils
{
    public static void CleanupForSceneChange()
    {
        CoreSystemsUpdater.ClearManagers();
        UniqueObjectManager.Instance.RemoveExpiredEntries();
        MusicManager.Instance?.IsMasterMusicEnabled = true;
    }

    /// <summary>Call it in the dark, a frame before a place is built: otherwise this pause comes in the middle of that.</summary>
    /// <param name="andOldLater">Also gives back what was kept for long, beside the game: a place that was left held much.</param>
    public static void CollectYoungGarbage(bool andOldLater = false)
    {
        // On the way into the game nobody looks for garbage, and asking would end that. And who has chosen long pauses wants few of them, not smooth frames.
        if (GCSettings.LatencyMode is GCLatencyMode.NoGCRegion or GCLatencyMode.Batch) return;

        GC.Collect(1, GCCollectionMode.Forced, blocking: true);
        if (andOldLater) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>Brings the player back to the start: empty hands, in the middle of the world.</summary>
    public static void CleanupAllSystems()
    {
        TeleportManager.Instance.CancelTeleport();
        Rig.Origin.SetToDefaultPosRotScale();
        BrainManager.Instance.CancelAllExecution();
        CoreSystemsUpdater.ClearManagers();
        foreach (var hand in Rig.Hands)
        {
            hand.InteractionHandController.TryRelease(applyReleaseForces: true, forced: true);
            if (hand.InteractionHandController.HandWorldItem.Alive is { } item) ToolUser.StowToolInHand(item);
        }
        UniqueObjectManager.Instance.RemoveExpiredEntries();
    }
}
