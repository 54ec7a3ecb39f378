namespace QuillfenVR;

/// <summary>One place where the player can stand.</summary>
public class TeleportZone : Component;
