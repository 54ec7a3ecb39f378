namespace QuillfenVR.Teleportation;

/// <summary>What may happen to a held item when the player goes elsewhere. Items without it take everything.</summary>
public class TeleportSettingsForItem : PropertyItem
{
    /// <summary>Crossing into another group of scenes, it may be destroyed and made anew from its saved state.</summary>
    [Authored] private bool isSafeToDestroyWhenCrossingSceneGroups = true;

    /// <summary>The hand may drop it when it can't go along.</summary>
    [Authored] private bool allowReleaseAsFallbackBehaviour = true;

    public static bool IsSafeToDestroyWhenCrossingSceneGroups(WorldItem item) =>
        item.GetPropertyItem<TeleportSettingsForItem>() is not { isSafeToDestroyWhenCrossingSceneGroups: false };

    public static bool AllowReleaseAsFallbackBehaviour(WorldItem item) =>
        item.GetPropertyItem<TeleportSettingsForItem>() is not { allowReleaseAsFallbackBehaviour: false };
}
