namespace QuillfenVR;

/// <summary>Lets all code say just <c>Rig</c>.</summary>
public static class PlayerRig
{
    /// <summary>The player's head, eyes and hands; none before they are there.</summary>
    public static MasterHMDAndInputController Rig => QuillfenVRStorage.Instance?.MasterHMDAndInputController;
}
