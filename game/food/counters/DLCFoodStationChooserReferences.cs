using QuillfenVR;

/// <summary>Tells the machines of a counter with several sets which lever changes them.</summary>
public class DLCFoodStationChooserReferences : Component
{
    [Authored] private GrabbableHinge modeHinge;

    public GrabbableHinge ModeHinge => modeHinge;
}
