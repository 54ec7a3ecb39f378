using System.Collections;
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

    /// <summary>On the way into the game nobody looks for garbage, and asking would end that. And who has chosen long pauses wants few of them, not smooth frames.</summary>
    private static bool IsGarbageLeftAlone => GCSettings.LatencyMode is GCLatencyMode.NoGCRegion or GCLatencyMode.Batch;

    /// <summary>Call it in the dark, a frame before a place is built: otherwise this pause comes in the middle of that.</summary>
    /// <param name="andOldLater">Also gives back what was kept for long, beside the game: a place that was left held much.</param>
    public static void CollectYoungGarbage(bool andOldLater = false)
    {
        if (IsGarbageLeftAlone) return;

        GC.Collect(1, GCCollectionMode.Forced, blocking: true);
        if (andOldLater) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>Returns memory that a journey has freed to the system, in pauses that nobody notices.</summary>
    /// <remarks>The runtime keeps it until young garbage has been collected twenty times, and a game that leaves hardly any would keep it for good.</remarks>
    public static IEnumerator GiveBackFreeMemory()
    {
        const float secondsForOldGarbage = 1f; // its collection began on the way
        const int collections = 25;
        yield return Wait.Seconds(secondsForOldGarbage);
        for (int i = 0; i < collections && !IsGarbageLeftAlone; i++)
        {
            GC.Collect(0, GCCollectionMode.Forced, blocking: true);
            yield return null;
        }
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
