using QuillfenVR;

/// <summary>Names the point by which an item goes onto a costume.</summary>
public class BotInventoryCustomMountPosition : PropertyItem
{
    [Authored] private AttachPoint attemptToConnectPointToCostume;

    /// <summary>None for an item that doesn't say.</summary>
    public static AttachPoint GetPointMeantToAttachToCostume(WorldItem worldItem) =>
        worldItem.GetPropertyItem<BotInventoryCustomMountPosition>() is { } mount ? mount.attemptToConnectPointToCostume : null;
}
