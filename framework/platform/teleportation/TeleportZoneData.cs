namespace QuillfenVR.Teleportation;

/// <summary>The identity of a place to stand, across scenes and saves.</summary>
public class TeleportZoneData : UniqueObjectData
{
    [Authored] private string friendlyName = "";

    public string FriendlyName => string.IsNullOrEmpty(friendlyName) ? UniqueName : friendlyName;
}
