/*
 * At start, looks up the entry for the current hardware and passes its hold points to the
 * AutoOrientPickupable.
 */
namespace QuillfenVR;

/// <summary>Where an item is held, by the controller that the player has.</summary>
public class PlatformDependentAutoOrient : Component
{
    public class PlatformAutoOrientSettings
    {
        public HardwareType hardwareType;
        public Transform orientToPoint;
        public Transform optionalOrientToLeftHandPoint;
    }

    [Authored] private AutoOrientPickupable autoOrientPickupable;
    [Authored] private PlatformAutoOrientSettings[] platformOrientSettings = [];

    protected override void OnStarted()
    {
        var hardware = FenPlatformManager.GetCurrentHardware();
        // The first matching entry counts. Without a match the pickupable keeps the points it
        // already has.
        if (Array.Find(platformOrientSettings, s => s.hardwareType == hardware) is { } own)
            autoOrientPickupable.SetOrientToPoint(own.orientToPoint, own.optionalOrientToLeftHandPoint);
    }
}
