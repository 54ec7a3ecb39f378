using QuillfenVR;

/// <summary>The oven of a counter with several sets, of which it is the first: it shuts when another one comes.</summary>
public class DLCPieOven : Component
{
    [Authored] private GrabbableHinge ovenDoorHinge;

    private GrabbableHinge foodStationModeHinge;

    protected override void OnCreated()
    {
        if (GetAbove<DLCFoodStationChooserReferences>() is { } station) foodStationModeHinge = station.ModeHinge;
    }

    protected override void OnEnabled()
    {
        if (foodStationModeHinge != null) foodStationModeHinge.OnSnapIndexSelected += ModeHinge_OnSnapIndexSelected;
    }

    protected override void OnDisabled()
    {
        if (foodStationModeHinge != null) foodStationModeHinge.OnSnapIndexSelected -= ModeHinge_OnSnapIndexSelected;
    }

    private void ModeHinge_OnSnapIndexSelected(GrabbableHinge hinge, int index)
    {
        if (index != 0) ovenDoorHinge.SetNormalizedAxisValue(1f);
    }
}
