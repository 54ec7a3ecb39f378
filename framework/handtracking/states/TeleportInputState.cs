namespace QuillfenVR.HandTracking;

/// <summary>The open palm that points to another place.</summary>
public sealed class TeleportInputState : GestureState
{
    /// <summary>The hand has closed: off we go.</summary>
    public bool IsTeleportConfirmed { get; set; }

    public event Action TeleportConfirmed = delegate { };

    public void RaiseTeleportConfirmed()
    {
        IsTeleportConfirmed = true;
        TeleportConfirmed();
    }
}
